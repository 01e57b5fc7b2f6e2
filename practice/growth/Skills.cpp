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

constexpr const char* EmptySeat = "0";

bool isForRole(Session& session, const SkillLevRow& row) {
    return row.profession == SkillLevRow::ProfessionIs::everybody ||
           row.profession == session.profession();
}

/// A role knows what its level brings, from the first level of each skill on. Skill class to level
/// of what is new.
Value learn(Session& session) {
    Value skills = session.kept("skills");
    Value learned = Value::table();
    const auto add = [&](int skill) {
        if (skills.has(skill)) return;
        skills.set(skill, 1);
        learned.set(skill, 1);
    };
    const game::Tables& tables = session.tables();
    const int level = session.level();
    for (const SkillLevRow& row : tables.TB_skill_lev) {
        const bool isFirst = row.id == skillClassOf(row.id) + 1;
        if (isFirst && row.gift && row.player_lev <= level && isForRole(session, row)) {
            add(skillClassOf(row.id));
        }
    }
    if (const auto* const growth = growthOf(tables, session.player())) {
        for (const int skill : growth->skill_list) add(skill);
    }
    session.keep("skills", skills);
    return learned;
}

/// Puts that row in the place of its skill, else on the first empty seat. False when there is none.
bool seat(Value& seats, int row) {
    for (const int wanted : {skillClassOf(row), 0}) {
        for (const auto& [place, held] : Value(seats).entries()) {
            if (skillClassOf(whole(held)) != wanted) continue;
            seats.set(place, std::to_string(row));
            return true;
        }
    }
    return false;
}

/// A role has all it knows under its fingers. The client seats a skill that comes late in life only
/// where a seat is empty, and uses none behind an empty one; so each is given its own here.
void seatAll(Session& session) {
    Value seats = session.kept("seats");
    for (const auto& [kind, count] : {std::pair{"normal", 0}, {"ultimate", 3}, {"assist", 6}}) {
        if (!seats.has(kind)) seats.set(kind, Value::list(std::vector<Value>(count, EmptySeat)));
    }
    for (const int id : skillRowsOf(session.player())) {
        const SkillLevRow* row = session.tables().TB_skill_lev.find(id);
        if (row == nullptr) continue;
        if (row->skill_type == SkillLevRow::Skill_typeIs::ultimate) seat(seats.at("ultimate"), id);
        if (row->skill_type == SkillLevRow::Skill_typeIs::active && !seat(seats.at("normal"), id)) {
            seats.at("normal").append(std::to_string(id));
        }
    }
    session.keep("seats", seats);
}

void tellSeats(Session& session) {
    seatAll(session);
    session.push(protocolno::PLAYER_GET_KEY_SEAT_INFOR, session.kept("seats"),
                 msgno::PLAYER_GET_KEY_SEAT_SUC);
}

/// Skill class to level, and which skill lies on which fight button.
void tellSkills(Session& session) {
    learn(session);
    session.push(protocolno::SKILL_QUERY, session.kept("skills"), msgno::SKILL_QUEST_SUC);
    tellSeats(session);
}

/// Every skill that his level allows, each one level short of what he could reach.
void trainSoFar(Session& session) {
    learn(session);
    const game::Tables& tables = session.tables();
    const int level = session.level();
    Value skills = session.kept("skills");
    for (const SkillLevRow* row : tables.TB_skill_lev.byId()) {
        if (!isForRole(session, *row) || row->player_lev > level) continue;
        skills.set(skillClassOf(row->id), std::max(row->id - skillClassOf(row->id) - 1, 1));
    }
    session.keep("skills", skills);
    seatAll(session);
}

void tellNewSkills(Session& session) {
    const Value learned = learn(session);
    if (learned.size() > 0) {
        tellSeats(session);
        session.push(protocolno::SKILL_UPDATE, learned, msgno::SKILL_UPDATE_SUC);
    }
}

constexpr std::size_t MostSeatsOfAKind = 32;

/// Whether it is empty or holds a row that the role has reached.
bool isFitSeat(const Value& skills, const Value& seat) {
    const auto row = game::wholeIn(seat, 0, game::LargestWhole);
    return row == 0 || (row && *row - skillClassOf(*row) <= whole(skills[skillClassOf(*row)]));
}

/// The three lists of a layout and nothing else; none when one of them is no list of fit seats.
std::optional<Value> checkedSeats(Session& session, const Value& layout) {
    if (!layout.isTable()) return std::nullopt;
    Value checked;
    for (const char* kind : {"normal", "ultimate", "assist"}) {
        if (layout[kind].size() > MostSeatsOfAKind) return std::nullopt;
        Value seats = Value::list({});
        for (const auto& [place, seat] : layout[kind].entries()) {
            if (!isFitSeat(session.kept("skills"), seat)) return std::nullopt;
            seats.append(std::to_string(whole(seat)));
        }
        checked.set(kind, seats);
    }
    return checked;
}

void keepSeats(Session& session, const Request& request) {
    const auto seats = checkedSeats(session, request.payload["key_seat"]);
    if (seats) session.keep("seats", *seats);
    session.reply(request, seats ? msgno::SUCCESS : msgno::FAILED);
}

/// Why the role cannot have this row next; SUCCESS when it can.
int refusalOf(Session& session, const SkillLevRow& row, Belongings& items) {
    if (!isForRole(session, row)) return msgno::SKILL_NOT_PROFESSION;
    if (session.level() < row.player_lev) {
        return msgno::SKILL_NOT_LEV;
    }
    if (!owns(session, "money", row.money)) return msgno::SKILL_NOT_MONEY;
    if (!owns(session, "SP", row.sp)) return msgno::SKILL_NOT_SP;
    if (!row.needItem.empty() &&
        !items.spend({row.needItem.front().id}, row.needItem.front().count)) {
        return msgno::SKILL_NOT_ITEM;
    }
    return msgno::SUCCESS;
}

void upgrade(Session& session, const Request& request) {
    const int skill = whole(request.payload[1]);
    const auto& book = session.tables().TB_skill_lev;
    const SkillLevRow* first = book.find(skill + 1);
    if (skill != skillClassOf(skill) || first == nullptr) {
        return session.reply(request, msgno::SKILL_NOT_ID);
    }
    Value skills = session.kept("skills");
    const int level = whole(skills[skill]) + 1;
    const SkillLevRow* next = book.find(skill + level);
    if (level > first->max_lev || next == nullptr) {
        return session.reply(request,
                             level > first->max_lev ? msgno::SKILL_MAX_LEV : msgno::SKILL_NOT_NEXT);
    }
    Belongings items(session);
    const int refusal = refusalOf(session, *next, items);
    if (refusal != msgno::SUCCESS) {
        return session.reply(request, refusal);
    }
    session.keep("skills", skills.set(skill, level));
    session.reply(request, msgno::SUCCESS, Value::table({{skill, level}}));
    // A blow has the level of its seat, and the client raises only the normal seats by itself.
    if (next->skill_type == SkillLevRow::Skill_typeIs::ultimate) tellSeats(session);
    items.settle();
    earn(session, Value::table({{"money", -next->money}, {"SP", -next->sp}}));
    noteDeed(
        session,
        {.kind = game::QuestTarget::OrderTypeIs::learnSkill, .subject = skill, .reached = level});
}

}  // namespace

void addSkills(Features& features) {
    features.atLogin(tellSkills);
    features.atRising(tellNewSkills);
    features.atOutfit(trainSoFar);
    features.inGame(protocolno::PLAYER_SET_KEY_SEAT_INFOR, keepSeats);
    features.inGame(protocolno::SKILL_UPGRADE, upgrade);
}

}  // namespace practice
