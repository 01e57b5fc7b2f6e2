/*
 * Holds the frames in which a figure's boxes strike against the rows of the skills and projectiles
 * that use them. Each figure's motions are joined with the skills by name, and the projectiles
 * that its motions spawn are looked up from there. Both ways lead through strikesOf, which turns
 * the boxes of an action into plain frame numbers, and then to the same rule about repeated hits.
 * Skills known to UltimateSkill have to keep an order of events besides.
 */
#include <optional>

#include "src/tables/Ultimates.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Frames, counted from 0, in which a movement strikes.
struct Strikes {
    // A set, so two tracks that strike in the same frame count as one, and the first blow is
    // simply its beginning.
    std::set<int> frames{};
    bool hasBody = false;
};

// An action without boxes gives no frames and no body, the same as one that never strikes, so
// callers need no case for it.
Strikes strikesOf(const Tables& tables, const std::string& armature, const std::string& action) {
    const ActionBoxes* boxes = boxesOf(tables, armature, action);
    if (boxes == nullptr) return {};
    Strikes strikes{.hasBody = !boxes->bbox.empty()};
    for (const HitBox& track : boxes->abox) {
        for (const auto& [frame, box] : track.frames) {
            // The tables count frames from 1, the events they are compared with from 0: a box at
            // frame 5 strikes in 4.
            if (box.valid) strikes.frames.insert(frame - 1);
        }
    }
    return strikes;
}

/// What skills and projectiles have in common.
template <class Row>
void checkStriker(Content& content, const Row& row, const Strikes& strikes) {
    // Without a striking frame or any hurt there is nothing to repeat.
    if (strikes.frames.empty() || row.hurt_number == 0) return;
    // A written perDamageCount is enough, even one of 0: that row says outright that it means to
    // hit in each frame. Only a row that leaves it out and has no damageCD either is held to a
    // single striking frame.
    const bool isLimited =
        content.isWritten(&row, "perDamageCount") || row.damageCount > 0 || row.damageCD > 0;
    content.expect(isLimited || strikes.frames.size() == 1, row, "perDamageCount",
                   "a number of hits, 0 for one in each frame",
                   "it would hit in each of " + std::to_string(strikes.frames.size()) + " frames");
}

void checkProjectile(Content& content, const std::string& armature, const ComponentSpawn& spawn) {
    const FlypropRow* row = projectileOf(content.tables, spawn);
    // Effects and unknown ids give no row, and a spawn without an action has no boxes to look at.
    if (row == nullptr || spawn.action.empty()) return;
    const Strikes strikes = strikesOf(content.tables, armature, spawn.action);
    content.expect(!strikes.frames.empty(), *row, "", "a figure that strikes",
                   armature + " does not in " + spawn.action);
    // Asked only of projectiles that can be hit; the others may lack a body.
    content.expect(strikes.hasBody || !row->isCanBeHit, *row, "isCanBeHit",
                   "a figure with a body to be shot down",
                   armature + " has none in " + spawn.action);
    checkStriker(content, *row, strikes);
}

void checkUltimate(Content& content, const SkilldataRow& skill, const Content::Movement& movement,
                   const Strikes& strikes) {
    const UltimateSkill* known = UltimateSkill::find(skill.skillId);
    if (known == nullptr) return;
    const auto& [id, isFirst, screen, action] = *known;
    const auto expect = [&](bool holds, const std::string& right, const std::string& wrong) {
        content.expect(holds, skill, "name", right, wrong);
    };
    const std::optional<int> pause = movement.frameOf("pause");
    // The first kind of ultimate shows its screen at the pause itself, the other kind at the later
    // event no1. From here on both are judged by this one frame.
    const std::optional<int> show = isFirst ? pause : movement.frameOf("no1");
    expect(pause.has_value(), "a movement with an event pause", "it has none");
    // An empty optional is less than any frame, so a missing no1 fails here too. If only the pause
    // is missing, this holds and the line above alone complains.
    expect(isFirst || show > pause, "a movement with an event no1 after pause", "it has none");
    // The first blow must fall strictly earlier: with the event at frame 12, a blow at 11 will do
    // and one at 12 will not. Without the event this is skipped, as its absence has been noted
    // already.
    expect(!show || (!strikes.frames.empty() && *strikes.frames.begin() < *show),
           std::string("a blow before the event ") + (isFirst ? "pause" : "no1"), "there is none");
    expect(!isFirst || content.tables.TB_sound.has(UltimateSkill::Sound),
           "its sound, " + std::to_string(UltimateSkill::Sound) + " of TB_sound", "there is none");
    content.expect(skill.other.size() == 3, skill, "other", "three steps",
                   "there are " + std::to_string(skill.other.size()));

    const Content::Movement* shown = content.movement(screen, action);
    // The null test has to come first, since the others read the movement.
    expect(shown != nullptr && shown->frameOf("no1") && shown->frameOf("no3"),
           std::string("a movement ") + action + " of " + screen + " with the events no1 to no3",
           "there is none");
}

void checkBlow(Content& content, const SkilldataRow& skill, const std::string& armature,
               const SkillMotion& motion) {
    const Content::Movement* movement = content.movement(armature, motion.roleAttr.action);
    // All that follows reads the movement's events or its loop, so a skill whose figure lacks it
    // is passed over here.
    if (movement == nullptr) return;
    content.expect(!movement->loops || skill.time, skill, "time",
                   "a time to end after, since its movement loops", "there is none");
    content.expect(skill.supportHitback.empty() || movement->frameOf("hitback"), skill,
                   "supportHitback", "a movement with an event hitback",
                   motion.roleAttr.action + " has none");
    const Strikes strikes = strikesOf(content.tables, armature, motion.roleAttr.action);
    checkStriker(content, skill, strikes);
    checkUltimate(content, skill, *movement, strikes);
}

}  // namespace

// A skill that several figures have is checked with each of them, because their movements and
// boxes may differ. The Content drops a complaint that comes out word for word the same.
void checkBlows(Content& content) {
    for (const SkillsDataRow& figure : content.tables.SkillsData) {
        for (const SkilldataRow& skill : content.tables.TB_skilldata) {
            const auto motion = figure.skills.find(skill.name);
            if (motion != figure.skills.end())
                checkBlow(content, skill, figure.armature, motion->second);
        }
        for (const auto& [_, motion] : figure.skills) {
            for (const auto& [armature, spawns] : motion.components) {
                for (const ComponentSpawn& spawn : spawns)
                    checkProjectile(content, armature, spawn);
            }
        }
    }
}

// Null if either the figure or the action is unknown. The result points into the tables and lives
// as long as they do.
const ActionBoxes* boxesOf(const Tables& tables, const std::string& armature,
                           const std::string& action) {
    const ActionBoxDataRow* figure = tables.ActionBoxData.find(armature);
    if (figure == nullptr || !figure->actions.contains(action)) return nullptr;
    return &figure->actions.at(action);
}

const FlypropRow* projectileOf(const Tables& tables, const ComponentSpawn& spawn) {
    if (spawn.isEffect) return nullptr;
    // The digits are joined as text, not added: the id 12 asks for row 250012.
    return tables.TB_flyprop.find(engine::Key("2500" + spawn.id).whole());
}

}  // namespace game
