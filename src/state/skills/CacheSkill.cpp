/*
 * Holds the level of each learned skill class, filled by the server's list and changed by what its
 * later messages name. All of these pass through take(), which stores the levels, lets
 * CacheSkillQuickSet seat the skills and then pushes RAISED. Activated skills above the quiet
 * level, and passive ones that a level-up opens, go to a list that a timer offers in town until it
 * is empty. The other methods answer questions from the levels, the role and the skill tables.
 */
#include "src/state/skills/CacheSkill.h"

#include <algorithm>
#include <set>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/rules/fight/Passives.h"
#include "src/rules/growth/SkillClass.h"
#include "src/state/bag/DTBag.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkillQuickSet.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

// This is a class, not a row, so an id has to go through skillClassOf() before it is compared.
constexpr int Counterattack = 10052300;
/// Skills of a role up to this level are given to the buttons without a word.
constexpr int LastQuietLevel = 12;
/// Until then the book has something new every few levels, and the guide needs the town.
constexpr int LastCrowdedLevel = 50;
/// The level is the last two digits of a row.
constexpr int HighestLevel = 99;
constexpr double UpgradeTip = 2;

// Row 10052305 is level 5 of class 10052300.
int levelOf(int row) {
    return row % 100;
}

bool isForRole(const SkillLevRow& row) {
    return row.profession == SkillLevRow::ProfessionIs::everybody ||
           row.profession == the<DTRole>().profession;
}

std::string refusal(const Value& code) {
    const std::string number = code.text();
    switch (code.whole()) {
        case msgno::SKILL_QUEST_FAL: return "msgno.MODULE_ERROR_RESERVED - 701";
        case msgno::SKILL_UPGRADE_FAL: return "msgno.MODULE_ERROR_RESERVED - 702";
        case msgno::SKILL_NOT_LEV: return "角色等级不够 " + number;
        case msgno::SKILL_NOT_MONEY: return "角色金币不足 " + number;
        case msgno::SKILL_NOT_SP: return "真气不足 " + number;
        case msgno::SKILL_NOT_ID: return "技能id不存在 " + number;
        case msgno::SKILL_NOT_NEXT: return "没有可升级技能id " + number;
        case msgno::SKILL_NOT_PROFESSION: return "角色职业不符合 " + number;
        case msgno::SKILL_MAX_LEV: return "已经达到最高等级 " + number;
        case msgno::SKILL_NOT_EXP: return "经验不足 " + number;
        case msgno::SKILL_NOT_ITEM: return "所需道具不足 ";
        default: return "skillUpdate others respose! " + number;
    }
}

}  // namespace

void CacheSkill::registerMsg() {
    init();
    mRequests.clear();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::SKILL_QUERY, callback<&CacheSkill::GetSkillListCallBack>(this));
    line.reg(protocolno::SKILL_UPDATE, callback<&CacheSkill::ActivateSkillCallBack>(this));
    // Has to come before reg(), or it would remove the new registration; without it a second login
    // could leave onLevelUp() hooked twice.
    the<NotifyMgr>().unregWithObj(this);
    the<NotifyMgr>().reg(DTRole::LEVEL_UP, callback<&CacheSkill::onLevelUp>(this));
}

void CacheSkill::init() {
    mRemindPopper.stop();
    // A new list instead of clear(): a notice that still holds the old pointer keeps its own
    // entries and cannot erase any of the new ones.
    mRemindList = std::make_shared<RemindList>();
    mLevels.clear();
}

void CacheSkill::GetSkillListCallBack(const Value& message) {
    if (whole(message["r"]) != msgno::SKILL_QUEST_SUC) {
        engine::log::debug("recvSkillList is fail " + message["r"].text());
        return;
    }
    // The message is the whole list, while take() only adds and overwrites, so old classes must go
    // first. A failed query returns above and leaves the levels as they were.
    mLevels.clear();
    take(message["p"]);
}

// The result has only the rows of this message, while the event carries all classes. Class
// 10052300 at level 3 gives row 10052303; a level above 99 would run into the numbers of the next
// class.
std::vector<int> CacheSkill::take(const Value& levels) {
    std::vector<int> rows;
    for (const auto& [key, value] : levels.entries()) {
        const int skillClass = whole(key);
        const int level = countOf(value, HighestLevel);
        mLevels[skillClass] = level;
        rows.push_back(skillClass + level);
    }
    // Reads mLevels through getAllSkillData(), so it must follow the loop. It also comes before
    // the event, whose listeners then find the seats up to date.
    the<CacheSkillQuickSet>().seatLearned();
    Value all = Value::table();
    for (const auto& [skillClass, level] : mLevels) all.set(skillClass, level);
    the<NotifyMgr>().push(RAISED, all);
    return rows;
}

void CacheSkill::ActivateSkillCallBack(const Value& message) {
    if (whole(message["r"]) != msgno::SKILL_UPDATE_SUC) {
        engine::log::debug("ActivateSkill is fail " + message["r"].text());
        return;
    }
    for (const int row : take(message["p"])) {
        const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(row);
        if (skill == nullptr) continue;
        // The level that the skill asks for decides, not the role's present one: a skill for level
        // 12 is quiet, one for level 13 is announced.
        if (skill->player_lev > LastQuietLevel) {
            (*mRemindList)[row] = levelOf(row);
        } else {
            // take() has already seated the skill on the client; this call also saves the layout
            // to the server, if the layout is known.
            the<CacheSkillQuickSet>().setSkillPostion(row);
        }
    }
    startReminding();
}

/// Nobody is given a passive skill, so he hears of those that he may learn by now.
void CacheSkill::onLevelUp(const NotifyEvent& event) {
    // Raising the lower bound to 50 leaves out all that is learned up to there. From level 48 to
    // 52, only skills for 51 and 52 count; from 30 to 45 nothing can match.
    const int before = std::max(whole(event.data["before"]), LastCrowdedLevel);
    const int level = whole(event.data["level"]);
    for (const SkillLevRow& row : the<Tables>().TB_skill_lev) {
        const bool isFirst = row.skill_type == SkillLevRow::Skill_typeIs::passive &&
                             levelOf(row.id) == 1 && !mLevels.contains(skillClassOf(row.id));
        const bool isReached = row.player_lev > before && row.player_lev <= level;
        if (isFirst && isReached && isForRole(row)) (*mRemindList)[row.id] = 0;
    }
    startReminding();
}

void CacheSkill::startReminding() {
    // A running timer is left alone, for it reads the list anew at each call and so finds later
    // entries by itself.
    if (!mRemindList->empty() && !mRemindPopper.isRunning()) {
        mRemindPopper.start([this](double) { remind(); }, 0);
    }
}

// Takes nothing out of the list. Whoever shares the pointer erases what was read, and the timer
// stops at the first call that finds the list empty. Outside the town the entries simply wait for
// a later call.
void CacheSkill::remind() {
    if (mRemindList->empty()) {
        mRemindPopper.stop();
        return;
    }
    if (!isSceneOfType(SCENE_TYPE_TOWN) || !the<RunningScene>().addSkillRemind()) return;
    the<NotifyMgr>().push(LEARNED);
}

void CacheSkill::UpgradeSkillData(int skillClass) {
    if (tellToWaitIf(the<GnetMgr>().isDue(protocolno::SKILL_QUERY))) return;
    mRequests.sendAlone(protocolno::SKILL_UPGRADE, Value::list({skillClass}),
                        callback<&CacheSkill::recvUpgrade>(this));
}

void CacheSkill::recvUpgrade(const Value& message) {
    if (!isCallbackSuccess(message)) return engine::log::debug(refusal(message["r"]));
    for (const int row : take(message["p"])) {
        const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(row);
        // Only the first level of a passive skill is announced as learned. Counterattack is told
        // as raised even at level 1, and so is a row that the table does not have.
        const bool isLearned = levelOf(row) == 1 && !isCounterattack(row) && skill != nullptr &&
                               skill->skill_type == SkillLevRow::Skill_typeIs::passive;
        the<Tips>().showRoleTips({{isLearned ? "领悟成功" : "升级成功"}}, UpgradeTip);
        // Whoever has found it by himself need not be told.
        mRemindList->erase(row);
        the<CacheSkillQuickSet>().setSkillPostion(row);
    }
}

// An unlearned class 10052300 gives row 10052301 with level 0, so the caller can still look up
// what the skill asks for; at level 4 it gives row 10052304.
CacheSkill::SkillLevel CacheSkill::getSkillLevelID(int skillClass) const {
    const auto learned = mLevels.find(skillClass);
    if (learned == mLevels.end()) return {skillClass + 1, 0};
    return {skillClass + learned->second, learned->second};
}

bool CacheSkill::isSkillCanUpgrade(const SkillLevel& skill) const {
    const auto& book = the<Tables>().TB_skill_lev;
    const SkillLevRow* row = book.find(skill.row);
    // The test against max_lev also keeps `skill.row + 1` below from stepping past the skill's
    // last level.
    if (row == nullptr || skill.level >= row->max_lev) return false;
    // At level 0 the row is already the one to be bought, for getSkillLevelID() names the first
    // row. At level 4 the price stands in the row after it.
    const SkillLevRow* next = skill.level == 0 ? row : book.find(skill.row + 1);
    if (next == nullptr) return false;
    if (!next->needItem.empty()) {
        // Only the first needed item is weighed.
        const ItemCount& need = next->needItem.front();
        if (need.count > the<DTBag>().getItemCountByItemID(need.id)) return false;
    }
    const DTRole& role = the<DTRole>();
    return next->player_lev <= role.mLevel && next->money <= role.money && next->sp <= role.SP;
}

bool CacheSkill::isHaveSkillCanUpgrade() const {
    return std::ranges::any_of(getPlayerSkillTable(), [this](int skillClass) {
        return isSkillCanUpgrade(getSkillLevelID(skillClass));
    });
}

std::vector<int> CacheSkill::getPlayerSkillTable() {
    std::vector<int> classes;
    for (const SkillLevRow& row : the<Tables>().TB_skill_lev) {
        const int skillClass = skillClassOf(row.id);
        // All levels of a skill share one class, so the search keeps each class once, in the order
        // in which the table first names it.
        if (isForRole(row) && std::ranges::find(classes, skillClass) == classes.end()) {
            classes.push_back(skillClass);
        }
    }
    return classes;
}

bool CacheSkill::isCounterattack(int id) {
    return skillClassOf(id) == Counterattack;
}

CacheSkill::Kind CacheSkill::isPassiveSkill(int row, bool onlyPermanent) {
    const PassiveSkillDataRow* data = passiveOfSkillRow(the<Tables>(), row);
    if (data == nullptr) return {};
    const bool isPermanent = data->startCondition == PassiveSkillDataRow::StartConditionIs::always;
    // The id is filled in even when a conditional skill fails `onlyPermanent`. Only a row without
    // passive data gives an empty one, so callers must look at isSo and not at the id.
    return {!onlyPermanent || isPermanent, data->skillId};
}

CacheSkill::Kind CacheSkill::isInitiativeSkill(int row, bool orUltimate) {
    const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(row);
    if (skill == nullptr || skill->skillTableType != SkillLevRow::SkillTableTypeIs::active) {
        return {};
    }
    // An ultimate skill counts only when asked for. Unlike isPassiveSkill(), a no comes here
    // without an id.
    const bool isSo = skill->skill_type == SkillLevRow::Skill_typeIs::active ||
                      (orUltimate && skill->skill_type == SkillLevRow::Skill_typeIs::ultimate);
    return isSo ? Kind{true, skill->skillDataID} : Kind{};
}

std::optional<int> CacheSkill::getSkillIdByOrder(int n) {
    const auto& book = the<Tables>().TB_skill_lev;
    // By the level that the first row asks for, and then by class. A set lists each once.
    std::set<std::pair<int, int>> order;
    for (const SkillLevRow& row : book) {
        if (!isForRole(row) || row.skill_type != SkillLevRow::Skill_typeIs::active) continue;
        // Each level's row leads back to the first row of its class, so the rank does not shift
        // with the higher levels' demands.
        const SkillLevRow* first = book.find(skillClassOf(row.id) + 1);
        if (first != nullptr) order.emplace(first->player_lev, first->id);
    }
    // The order counts from 1. If first rows ask for levels 1, 5 and 5, then 2 gives the lower id
    // of the two at level 5, and 4 gives none.
    if (n < 1 || n > std::ssize(order)) return {};
    return std::next(order.begin(), n - 1)->second;
}

int CacheSkill::getSkillLevelBySkillDataId(const std::string& skillDataId) const {
    for (const SkillLevRow& row : the<Tables>().TB_skill_lev) {
        if (row.skillDataID != skillDataId) continue;
        // The first row with this id settles the class; the level returned is the role's level in
        // that class, not the level of the row found.
        const auto learned = mLevels.find(skillClassOf(row.id));
        return learned == mLevels.end() ? 1 : learned->second;
    }
    engine::log::debug("-------------------通过skilldata没有找到技能id");
    return 1;
}

}  // namespace game
