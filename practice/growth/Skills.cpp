#include "practice/growth/Skills.h"

#include <algorithm>
#include <optional>

#include "practice/bag/Belongings.h"
#include "practice/quests/Quests.h"
#include "practice/role/Growth.h"
#include "practice/role/Purse.h"
#include "practice/role/Sheets.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/growth/SkillClass.h"

namespace practice {

namespace {

using game::skillClassOf;
using game::SkillLevRow;

bool isForRole(Role& role, const SkillLevRow& row) {
    return row.profession == SkillLevRow::ProfessionIs::everybody ||
           row.profession == role.profession();
}

/// A role knows what its level brings, from the first level of each skill on. Skill class to level
/// of what is new.
Value learn(Role& role) {
    Value skills = role.kept("skills");
    Value learned = Value::table();
    const auto add = [&](int skill) {
        if (skills.has(skill)) return;
        skills.set(skill, 1);
        learned.set(skill, 1);
    };
    const game::Tables& tables = role.tables();
    const int level = role.level();
    for (const SkillLevRow& row : tables.TB_skill_lev) {
        const bool isFirst = row.id == skillClassOf(row.id) + 1;
        if (isFirst && row.gift && row.player_lev <= level && isForRole(role, row)) {
            add(skillClassOf(row.id));
        }
    }
    if (const auto* const growth = growthOf(tables, role.record())) {
        for (const int skill : growth->skill_list) add(skill);
    }
    role.keep("skills", skills);
    return learned;
}

/// The layout without buttons to what an update has taken out of the book. His ultimates stay where
/// he has put them.
Value seatsLeft(Role& role) {
    Value layout = role.kept("seats");
    for (const auto& [kind, seats] : role.kept("seats").entries()) {
        Value left = Value::list({});
        for (const auto& [place, seat] : seats.entries()) {
            const int first = skillClassOf(whole(seat)) + 1;
            if (whole(seat) == 0 || !isGone(role.tables().TB_skill_lev, first)) {
                left.append(seat);
            } else if (kind.text() != "normal") {
                left.append("0");
            }
        }
        layout.set(kind, left);
    }
    return layout;
}

/// Skill class to level, and which skill lies on which fight button, as the client has last stored
/// it.
void tellSkills(Role& role) {
    learn(role);
    Value skills = Value::table();
    for (const int row : skillRowsOf(role.tables(), role.record())) {
        skills.set(skillClassOf(row), row - skillClassOf(row));
    }
    role.push(protocolno::SKILL_QUERY, skills, msgno::SKILL_QUEST_SUC);
    role.push(protocolno::PLAYER_GET_KEY_SEAT_INFOR, seatsLeft(role),
              msgno::PLAYER_GET_KEY_SEAT_SUC);
}

/// Every skill that his level allows, each one level short of what he could reach.
void trainSoFar(Role& role) {
    learn(role);
    const game::Tables& tables = role.tables();
    const int level = role.level();
    Value skills = role.kept("skills");
    for (const SkillLevRow* row : tables.TB_skill_lev.byId()) {
        if (!isForRole(role, *row) || row->player_lev > level) continue;
        skills.set(skillClassOf(row->id), std::max(row->id - skillClassOf(row->id) - 1, 1));
    }
    role.keep("skills", skills);
}

void tellNewSkills(Role& role) {
    const Value learned = learn(role);
    if (learned.size() > 0) {
        role.push(protocolno::SKILL_UPDATE, learned, msgno::SKILL_UPDATE_SUC);
    }
}

constexpr std::size_t MostSeatsOfAKind = 32;

/// Whether it is empty or holds a row that the role has reached.
bool isFitSeat(const Value& skills, const Value& seat) {
    const auto row = game::wholeIn(seat, 0, game::LargestWhole);
    return row == 0 || (row && *row - skillClassOf(*row) <= whole(skills[skillClassOf(*row)]));
}

/// The three lists of a layout and nothing else; none when one of them is no list of fit seats.
std::optional<Value> checkedSeats(Role& role, const Value& layout) {
    if (!layout.isTable()) return std::nullopt;
    Value checked;
    for (const char* kind : {"normal", "ultimate", "assist"}) {
        if (layout[kind].size() > MostSeatsOfAKind) return std::nullopt;
        Value seats = Value::list({});
        for (const auto& [place, seat] : layout[kind].entries()) {
            if (!isFitSeat(role.kept("skills"), seat)) return std::nullopt;
            seats.append(std::to_string(whole(seat)));
        }
        checked.set(kind, seats);
    }
    return checked;
}

void keepSeats(Role& role, const Request& request) {
    const auto seats = checkedSeats(role, request.payload["key_seat"]);
    if (seats) role.keep("seats", *seats);
    request.reply(seats ? msgno::SUCCESS : msgno::FAILED);
}

/// Why the role cannot have this row next; SUCCESS when it can.
int refusalOf(Role& role, const SkillLevRow& row, Belongings& items) {
    if (!isForRole(role, row)) return msgno::SKILL_NOT_PROFESSION;
    if (role.level() < row.player_lev) {
        return msgno::SKILL_NOT_LEV;
    }
    if (!owns(role, "money", row.money)) return msgno::SKILL_NOT_MONEY;
    if (!owns(role, "SP", row.sp)) return msgno::SKILL_NOT_SP;
    if (!row.needItem.empty() &&
        !items.spend({row.needItem.front().id}, row.needItem.front().count)) {
        return msgno::SKILL_NOT_ITEM;
    }
    return msgno::SUCCESS;
}

void upgrade(Role& role, const Request& request) {
    const int skill = whole(request.payload[1]);
    const auto& book = role.tables().TB_skill_lev;
    const SkillLevRow* first = book.find(skill + 1);
    if (skill != skillClassOf(skill) || first == nullptr) {
        return request.reply(msgno::SKILL_NOT_ID);
    }
    Value skills = role.kept("skills");
    const int level = whole(skills[skill]) + 1;
    const SkillLevRow* next = book.find(skill + level);
    if (level > first->max_lev || next == nullptr) {
        return request.reply(level > first->max_lev ? msgno::SKILL_MAX_LEV : msgno::SKILL_NOT_NEXT);
    }
    Belongings items(role);
    const int refusal = refusalOf(role, *next, items);
    if (refusal != msgno::SUCCESS) {
        return request.reply(refusal);
    }
    role.keep("skills", skills.set(skill, level));
    request.reply(msgno::SUCCESS, Value::table({{skill, level}}));
    items.settle();
    earn(role, Value::table({{"money", -next->money}, {"SP", -next->sp}}));
    noteDeed(
        role,
        {.kind = game::QuestTarget::OrderTypeIs::learnSkill, .subject = skill, .reached = level});
}

}  // namespace

bool canLearn(Role& role) {
    const Value skills = role.kept("skills");
    const int level = role.level();
    for (const SkillLevRow& row : role.tables().TB_skill_lev) {
        const int skill = skillClassOf(row.id);
        const bool isNext = row.id == skill + whole(skills[skill]) + 1;
        if (isNext && row.player_lev <= level && isForRole(role, row)) return true;
    }
    return false;
}

void addSkills(Features& features) {
    features.atLogin(tellSkills);
    features.atRising(tellNewSkills);
    features.atOutfit(trainSoFar);
    features.inGame(protocolno::PLAYER_SET_KEY_SEAT_INFOR, keepSeats);
    features.inGame(protocolno::SKILL_UPGRADE, upgrade);
}

}  // namespace practice
