/*
 * Checks that buffs, blows and the movements of figures agree with each other. Buffs are compared
 * within their group, hurt types against the two known ones, and skills in SkillsData against the
 * movement they play, with its length and events. checkSkillMotions() gathers the skill names
 * while it does so and then uses them to judge TB_skilldata, so its two loops have to stay in this
 * order.
 */
#include "src/base/NumberHelpers.h"
#include "src/tables/check/Subjects.h"

namespace game {
namespace {

void checkBuffGroups(Content& content) {
    std::map<int, const BuffRow*> groups;
    for (const BuffRow& buff : content.tables.TB_Buff) {
        // emplace() changes nothing when the group is already there, so this is the first buff of
        // the group, and that buff is compared with itself. If the first one is the odd one out,
        // the others are told.
        const BuffRow& first = *groups.emplace(buff.group_id, &buff).first->second;
        content.expect(buff.buff_type == first.buff_type && buff.trigger_type == first.trigger_type,
                       "TB_Buff", buff.buff_id,
                       "buffs of one group have to agree in buff_type and trigger_type");
    }
}

void checkHurtTypes(Content& content) {
    using Hurt = SkilldataRow::Hurt_typeIs;
    const auto expectKnown = [&](int type, std::string_view table, const engine::Key& row) {
        content.expect(type == Hurt::physical || type == Hurt::magic, table, row,
                       "hurt_type is neither physical nor magic");
    };
    const Tables& tables = content.tables;
    for (const auto& row : tables.TB_skilldata)
        expectKnown(row.hurt_type, "TB_skilldata", row.skillId);
    for (const auto& row : tables.TB_skillhurt)
        expectKnown(row.hurt_type, "TB_skillhurt", row.skillId);
    for (const auto& row : tables.TB_flyprop)
        expectKnown(row.hurt_type, "TB_flyprop", row.flypropId);
}

void checkComponents(Content& content, const SkillsDataRow& row, const std::string& skill,
                     int frames) {
    // at() throws for an unknown skill, so the caller has to pass a name that this row has.
    for (const auto& [armature, components] : row.skills.at(skill).components) {
        for (const ComponentSpawn& component : components) {
            // Frames count from 0: in a movement of 30 frames a start at 29 passes and one at 30
            // is told.
            content.expect(component.startFrame < frames, "SkillsData", row.armature,
                           skill + ": " + armature + " starts after the movement has ended");
            const std::string prop = "2500" + component.id;
            // An effect needs no row in TB_flyprop; anything else needs the one whose id is 2500
            // followed by its own digits.
            content.expect(
                component.isEffect || content.tables.TB_flyprop.has(engine::Key(prop).whole()),
                "SkillsData", row.armature, skill + ": there is no " + prop + " in TB_flyprop");
        }
    }
}

void checkSkillMotions(Content& content) {
    std::set<std::string> names;
    for (const SkillsDataRow& row : content.tables.SkillsData) {
        for (const auto& [name, skill] : row.skills) {
            // The names are shared by all figures, so two figures with a skill of the same name
            // are told.
            content.expect(names.insert(name).second, "SkillsData", row.armature,
                           name + " stands twice");
            const auto* movement = content.movement(row.armature, skill.roleAttr.action);
            content.expect(movement != nullptr, "SkillsData", row.armature,
                           name + ": there is no movement " + skill.roleAttr.action);
            // What follows needs the frames and events of the movement, so one complaint about the
            // missing movement has to do.
            if (movement == nullptr) continue;
            // The frames are keys of moves and have to be turned into whole numbers before the
            // movement can be asked for its event there.
            for (const auto& [frame, _] : skill.roleAttr.moves) {
                content.expect(
                    movement->hasEventAt("movestart", whole(engine::Value(frame))), "SkillsData",
                    row.armature,
                    name + ": no way can start at frame " + frame + " of " + skill.roleAttr.action);
            }
            checkComponents(content, row, name, movement->frames);
        }
    }
    // A name may be missing from SkillsData as long as some figure has a movement called so.
    for (const SkilldataRow& row : content.tables.TB_skilldata) {
        content.expect(names.contains(row.name) || content.anyFigureCan(row.name), "TB_skilldata",
                       row.skillId, row.name + " is neither in SkillsData nor a movement");
    }
}

}  // namespace

void checkSkills(Content& content) {
    checkBuffGroups(content);
    checkHurtTypes(content);
    checkSkillMotions(content);
}

}  // namespace game
