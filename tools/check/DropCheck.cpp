/*
 * Checks that what is given away exists: drops, the awards of bosses and guild contests, and the
 * look of things lying on the ground. Prizes go through checkPrizes, which knows items and
 * equipment, while a drop may be a soul as well.
 */
#include "tools/check/Subjects.h"

namespace game {
namespace {

void checkPrizes(Content& content, const auto& row, const char* field,
                 const std::vector<PipeText>& prizes) {
    for (const PipeText& prize : prizes) {
        // The first number is the id. An entry without numbers counts as 0, so it is complained of
        // unless one of the two tables has a row 0.
        const std::int64_t id = prize.numbers.empty() ? 0 : prize.numbers.front();
        content.expect(content.tables.TB_propsItem.has(id) || content.tables.TB_equipment.has(id),
                       row, field, "items or pieces of equipment",
                       "there is no " + std::to_string(id));
    }
}

}  // namespace

void checkDrops(Content& content) {
    const Tables& tables = content.tables;
    for (const DropRow& drop : tables.TB_drop) {
        // A drop may name nothing at all, which is no mistake.
        if (drop.itemRefIds.numbers.empty()) continue;
        const std::int64_t item = drop.itemRefIds.numbers.front();
        content.expect(tables.TB_propsItem.has(item) || tables.TB_equipment.has(item) ||
                           tables.TB_soul.has(item),
                       drop, "itemRefIds", "an item, a piece of equipment or a soul",
                       "there is no " + std::to_string(item));
    }
    for (const WorldbossServerRow& boss : tables.TB_worldbossServer)
        checkPrizes(content, boss, "award", boss.award);
    for (const GuildbloodRow& contest : tables.TB_guildblood) {
        checkPrizes(content, contest, "tax_award", contest.tax_award);
        for (const GuildRound& round : contest.rounds) {
            // Winners and losers are checked alike, and a mistake is told at the row of the
            // contest, under the field rounds.
            for (const auto& side : {round.win, round.lose}) {
                for (const GuildReward& place : side)
                    checkPrizes(content, contest, "rounds", place.item);
            }
        }
    }
    for (const DropItemBehaviorRow& kind : tables.TB_dropItemBehavior) {
        const auto& [look, action] = kind.selfArmatureRes;
        const ArmatureRow* figure = tables.TB_armature.find(look);
        // Without an action the look is the path of a picture; with one it is the id of a figure,
        // which must exist and have that movement.
        const bool isThere =
            action.empty()
                ? content.files.exists(look)
                : figure != nullptr && content.movement(figure->armature, action) != nullptr;
        content.expect(isThere, kind, "selfArmatureRes", "a picture or a movement of a figure",
                       "there is no " + look + (action.empty() ? "" : " " + action));
    }
}

}  // namespace game
