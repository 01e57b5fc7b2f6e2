/*
 * Answers questions about skills by joining two tables: the skill row gives a name, and the name
 * leads to the motion with its moves and components. The constructor builds the index by name that
 * the lookups go through. `getFrameInfo` hands out component ids, and `getSkillComponentData`
 * takes them apart again to find the same component, so the two must agree on format and counting.
 * Rows are returned as pointers or references into the tables, components as copies.
 */
#include "src/rules/fight/SkillDataMgr.h"

#include <algorithm>
#include <utility>

#include "engine/base/Errors.h"
#include "src/tables/Marks.h"

namespace game {

namespace {

/// The number that a text is written as; nothing for any other text.
std::optional<int> numberIn(std::string_view text) {
    // -1 stands for a text that is no number, so negative numbers are refused with it. The range
    // test keeps the cast from changing a number too large for an int.
    const std::int64_t number = engine::Key(text).whole(-1);
    if (number < 0 || !std::in_range<int>(number)) return std::nullopt;
    return static_cast<int>(number);
}

std::optional<int> flypropIdOf(const ComponentSpawn& spawn) {
    if (spawn.id.empty() || spawn.id == "0") return std::nullopt;
    // The digits are joined as text, not added: "12" becomes 250012. The test above keeps an empty
    // id or "0" from turning into a row number of its own.
    return numberIn("2500" + spawn.id);
}

SkillComponentData componentOf(const std::string& armature, const ComponentSpawn& spawn) {
    const auto scale = static_cast<float>(spawn.scale);
    // When a component is marked both bottom and top, bottom wins. The one scale serves both axes.
    return {.armature = armature,
            .action = spawn.action,
            .id = flypropIdOf(spawn),
            .zOrder = spawn.isBottom ? SkillComponentData::BelowRoles
                      : spawn.isTop  ? SkillComponentData::AboveRoles
                                     : SkillComponentData::AmongRoles,
            .position = spawn.position,
            .moveData = {spawn.moveTime, {spawn.xDistance, spawn.yDistance, spawn.zDistance}},
            .rotation = spawn.rotation,
            .findRadius = spawn.findRadius,
            .scale = {scale, scale},
            .isEffect = spawn.isEffect,
            .isBindRole = spawn.isBindRole,
            .isCurTarget = spawn.isCurTarget,
            .isBack = spawn.isBack,
            .isFollow = spawn.isFollow,
            .isYCurve = spawn.isYCurve,
            .isZCurve = spawn.isZCurve,
            .isVertical = spawn.isVertical,
            .isHitBehind = spawn.isHitBehind};
}

std::optional<MoveData> moveAtFrame(const SkillMotion* entry, int frame) {
    if (entry == nullptr) return std::nullopt;
    // The moves are keyed by the frame written as decimal text. A frame without an entry means no
    // move, which differs from a move of distance 0.
    const auto found = entry->roleAttr.moves.find(std::to_string(frame));
    if (found == entry->roleAttr.moves.end()) return std::nullopt;
    const FrameMove& move = found->second;
    return MoveData{move.duration, {move.distance, move.yDistance, 0}};
}

}  // namespace

SkillDataMgr::SkillDataMgr(const Tables& tables) : mTables(tables) {
    for (const SkillsDataRow& row : tables.SkillsData) {
        // The index holds addresses inside the table rows, so the tables must outlive this object
        // and stay in place. A name that occurs in two groups leads to the one read last.
        for (const auto& [name, motion] : row.skills) mEntries[name] = &motion;
    }
}

const SkillMotion* SkillDataMgr::entryNamed(std::string_view name) const {
    const auto found = mEntries.find(name);
    return found == mEntries.end() ? nullptr : found->second;
}

// Nothing comes back when either step fails: an unknown id, or a skill whose name has no motion.
const SkillMotion* SkillDataMgr::entryOf(std::string_view skillId) const {
    const SkilldataRow* skill = mTables.TB_skilldata.find(skillId);
    return skill != nullptr ? entryNamed(skill->name) : nullptr;
}

const RoleMotion* SkillDataMgr::getRoleData(std::string_view skillId) const {
    const SkillMotion* entry = entryOf(skillId);
    return entry != nullptr ? &entry->roleAttr : nullptr;
}

const std::string& SkillDataMgr::getSkillName(std::string_view skillId) const {
    const SkilldataRow* skill = mTables.TB_skilldata.find(skillId);
    // The name is returned by reference, so there is no empty answer to give, and an unknown id
    // throws.
    if (skill == nullptr) throw engine::Error("there is no skill " + std::string(skillId));
    return skill->name;
}

const std::string& SkillDataMgr::getRoleAction(std::string_view skillId) const {
    const RoleMotion* motion = getRoleData(skillId);
    // A known skill without a motion plays the action of its own name. An unknown one also has no
    // motion and so ends in the error of `getSkillName`.
    return motion != nullptr ? motion->action : getSkillName(skillId);
}

std::optional<MoveData> SkillDataMgr::getRoleMoveData(std::string_view skillId) const {
    const SkilldataRow* skill = mTables.TB_skilldata.find(skillId);
    // This move comes from the skill's own row, whereas the overload with a frame reads the
    // motion's moves.
    return skill != nullptr ? skill->move : std::nullopt;
}

std::optional<MoveData> SkillDataMgr::getRoleMoveData(std::string_view skillId, int frame) const {
    return moveAtFrame(entryOf(skillId), frame);
}

std::optional<MoveData> SkillDataMgr::getRoleMoveDataByName(std::string_view name,
                                                            int frame) const {
    return moveAtFrame(entryNamed(name), frame);
}

FrameTable SkillDataMgr::getFrameInfo(std::string_view skillId) const {
    FrameTable frames;
    const SkillMotion* entry = entryOf(skillId);
    if (entry == nullptr) return frames;
    for (const auto& [armature, spawns] : entry->components) {
        // Counting starts anew for each armature and follows the order of the list, not the
        // frames. If skill "s" starts armature "a" at frames 4 and 9, "s#a#1" stands under 4 and
        // "s#a#2" under 9.
        int number = 0;
        for (const ComponentSpawn& spawn : spawns) {
            frames[spawn.startFrame].push_back(
                {std::string(skillId) + "#" + armature + "#" + std::to_string(++number),
                 spawn.delayTime});
        }
    }
    return frames;
}

std::optional<SkillComponentData> SkillDataMgr::getSkillComponentData(
    std::string_view componentId) const {
    const std::size_t first = componentId.find('#');
    engine::check(first != std::string_view::npos, "a component id begins with its skill and #");
    // Cutting at the first and the last # lets the armature's name hold one itself. With a single
    // # both places are the same and there is no component to find.
    const std::size_t last = componentId.rfind('#');
    const SkillMotion* entry = entryOf(componentId.substr(0, first));
    if (entry == nullptr || last == first) return std::nullopt;

    const std::string armature(componentId.substr(first + 1, last - first - 1));
    const auto spawns = entry->components.find(armature);
    // A part that is no number becomes 0, which the range test below refuses together with numbers
    // past the end of the list.
    const int number = numberIn(componentId.substr(last + 1)).value_or(0);
    if (spawns == entry->components.end() || number < 1 || number > std::ssize(spawns->second)) {
        return std::nullopt;
    }
    // Ids count from 1, the list from 0.
    return componentOf(armature, spawns->second[number - 1]);
}

// Reads armature#id@action: "spark#12@run" gives armature "spark", id 12 and action "run". The #
// has to stand before the @. Other fields keep their defaults, and a missing sign fails the check.
SkillComponentData SkillDataMgr::getSkillComponentDataByAuto(std::string_view autoId) {
    const std::size_t hash = autoId.find('#');
    engine::check(hash != std::string_view::npos, "技能数据格式不正确");
    const std::size_t at = autoId.find('@');
    engine::check(at != std::string_view::npos, "没有动作action");
    // The number is taken as it stands, without the prefix that `flypropIdOf` adds. Text that is
    // no number leaves no id and makes the component an effect.
    const std::optional<int> id = numberIn(autoId.substr(hash + 1, at - hash - 1));
    // The crowd that it is about would hide an effect.
    return {.armature = std::string(autoId.substr(0, hash)),
            .action = std::string(autoId.substr(at + 1)),
            .id = id,
            .zOrder = id ? SkillComponentData::AmongRoles : SkillComponentData::AboveRoles,
            .isEffect = !id};
}

const FlypropRow* SkillDataMgr::getFlyprop(std::optional<int> id) const {
    return id ? mTables.TB_flyprop.find(*id) : nullptr;
}

// Gathers the armatures that a group's skills can show, in the order they are first met and
// without repeats: the components themselves, then what their projectiles bring along.
std::vector<std::string> SkillDataMgr::getSkillComponentList(std::string_view armature) const {
    std::vector<std::string> needed;
    const auto need = [&needed](const std::string& id) {
        if (std::ranges::count(needed, id) == 0) needed.push_back(id);
    };
    const SkillsDataRow* group = mTables.SkillsData.find(armature);
    if (group == nullptr) return needed;
    for (const auto& [name, motion] : group->skills) {
        for (const auto& [effect, spawns] : motion.components) {
            need(effect);
            for (const ComponentSpawn& spawn : spawns) {
                const FlypropRow* prop = getFlyprop(flypropIdOf(spawn));
                // A component without a projectile row needs nothing beyond its own armature,
                // which is already noted.
                if (prop == nullptr) continue;
                // A projectile with a `tipsType` also needs the landing mark, which no component
                // list names for it.
                if (!prop->tipsType.empty()) need(Marks::Landing);
                if (prop->dieArmature) need(prop->dieArmature->armature);
                if (prop->beHitArmature) need(prop->beHitArmature->armature);
            }
        }
    }
    return needed;
}

}  // namespace game
