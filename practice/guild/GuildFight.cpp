/*
 * Runs one guild's fight in a stage, from the gathering to the prizes. The time limit runs out
 * twice: first it ends the preparation and opens the way to the guardians, then it ends the fight
 * by score, unless the last guardian has fallen before. Each blow is noted for the striker's place
 * and added to the guild's score, which goes to the Contest; there it is weighed against the
 * rival's. The end asks the Contest who is ahead, so scores must be noted before that. Strikers
 * who are still present get their prize through onWon or onLost, those who have left through
 * sendPrize.
 */
#include "practice/guild/GuildFight.h"

#include <algorithm>
#include <ranges>

#include "engine/base/Errors.h"
#include "practice/guild/Contest.h"
#include "practice/residents/Residents.h"
#include "practice/role/Growth.h"
#include "practice/role/Herald.h"
#include "practice/server/Server.h"
#include "practice/social/Mail.h"

namespace practice {

namespace {

constexpr int ContestLevel = 101;
constexpr int ContestRevivalPrice = 20;
constexpr int ConsolationLetter = 11;
constexpr int VictoryLetter = 12;
/// How many residents come along, the youngest. A guardian stands their blows for a minute.
constexpr int MostMates = 3;
// What one mate alone would need for a guardian: 180 seconds. Three together need 60, two need 90.
constexpr double SecondsForOneMate = 60 * MostMates;

/// The gathering place, then those of the guardians.
const std::vector<int>& contestMaps(const game::Tables& tables) {
    const auto* level = tables.TB_bloodlevel.find(ContestLevel);
    engine::check(level != nullptr, "TB_bloodlevel lacks the contest");
    return level->levelID;
}

}  // namespace

// GuildFight keeps a reference into this row for as long as it lives, so the tables must outlive
// the fights.
const game::GuildbloodRow& contestRules(const game::Tables& tables) {
    const game::GuildbloodRow* row = tables.TB_guildblood.find(1);
    engine::check(row != nullptr, "TB_guildblood has no row");
    return *row;
}

// Each stage takes two steps of the calendar, gathering and fight. Stage 1 fights from beginOf(3)
// to beginOf(4), stage 2 from beginOf(5) to beginOf(6). Stages count from 1, the rounds in the
// table from 0.
GuildFight::GuildFight(Server& server, const Guild& guild, int stage,
                       const game::ContestTimes& times)
    : Fight(server, {.maps = contestMaps(server.tables()), .revivalPrice = ContestRevivalPrice}),
      mGuild(guild.id),
      mStage(stage),
      mRound(contestRules(server.tables()).rounds.at(stage - 1)),
      mFightBegins(times.beginOf(2 * stage + 1)),
      mFightEnds(times.beginOf(2 * stage + 2)) {
    int mates = 0;
    for (const auto& [id, member] : std::views::reverse(guild.members)) {
        // The count rises only for residents, since the first test cuts the second short; players
        // among the members use up no place. Going backwards takes the highest ids first.
        if (!Residents::has(id) || ++mates > MostMates) continue;
        addMate(id, server.shared<Residents>().record(id));
    }
}

void GuildFight::allowUntil(game::Time end) {
    // At least one second, also when `end` has already passed, so that the limit is never zero or
    // negative.
    allowSeconds(static_cast<int>(std::max<game::Time>(end - server().calendar().now(), 1)));
}

void GuildFight::onMapBegun() {
    if (mIsPreparing) return allowUntil(mFightBegins);
    Fight::onMapBegun();
}

void GuildFight::onTimeUp() {
    // The exchange ends the preparation and tells whether it was still running. The first call
    // therefore goes on to open the fight, and the next one ends it.
    if (!std::exchange(mIsPreparing, false)) return endByScore();
    allowUntil(mFightEnds);
    tellTimeLeft();
    // The gathering map is treated as cleared, which opens the way to the first guardian.
    Fight::onCleared();
    keepTelling([this](Role& member) {
        // There is no news to send until the first guardian has lost hit points.
        if (mTaken > 0) member.push(protocolno::GUILD_UPDATE_BLOOD, mStrikers.newsFor(member));
    });
}

std::vector<int> GuildFight::kinOf(int monster) const {
    // Each entry lists monsters that stand for the same guardian, so any of them counts as the
    // others do. A monster in no entry is left to the base class.
    for (const std::vector<int>& kin : contestRules(tables()).guardians) {
        if (std::ranges::count(kin, monster) > 0) return kin;
    }
    return Fight::kinOf(monster);
}

double GuildFight::blowOf(std::int64_t, const Target& monster) {
    return blowThatFells(monster, SecondsForOneMate);
}

void GuildFight::onStruck(std::int64_t striker, const Target& monster, double amount) {
    if (amount <= 0) return;
    mStrikers.note(striker, amount);
    // Each guardian counts 1 whatever its hit points. Taking 250 of 1000 adds 0.25, which with
    // four guardians is a score of 0.0625. The first map is the gathering place and has no
    // guardian, hence the size less 1. The cap at 1 keeps rounding from lifting a score above a
    // full share, and leaves it below AllFelled.
    mTaken += amount / monster.maxHp;
    const auto guardians = static_cast<double>(contestMaps(tables()).size() - 1);
    Contest::of(server()).noteScore(mStage, mGuild, std::min(mTaken / guardians, 1.0));
}

void GuildFight::onCleared() {
    // Only the last map ends the fight; on the others the base class leads on.
    if (map() != contestMaps(tables()).back()) return Fight::onCleared();
    // Must be noted before endByScore, which asks isAhead and would otherwise judge by the share
    // alone.
    Contest::of(server()).noteScore(mStage, mGuild, Contest::AllFelled);
    tell(protocolno::COMMON_ECTYPE_COMPLETE);
    endByScore();
}

void GuildFight::endByScore() {
    const bool isWon = Contest::of(server()).isAhead(mStage, mGuild);
    finish(isWon);
    if (isWon && mStage < game::ContestStages) {
        // This fight ends just when the gathering for the next stage begins, so its end is the
        // hour of entry to announce. After the last stage there is nothing to announce.
        const game::DateTime next = Calendar(mFightEnds).date();
        const std::string call = "公会争霸下一轮" + game::twoDigits(next.hour) + ":" +
                                 game::twoDigits(next.min) + "入场，过时不候。";
        for (Role* const role : server().rolesInPlay()) {
            if (isMember(*role)) tellInTown(*role, call);
        }
    }
    // Whoever has struck and gone has earned his share too.
    for (const std::int64_t id : mStrikers.hardestFirst()) {
        // Those still here are served by onWon or onLost; without this they would be paid twice.
        if (visitor(id) != nullptr) continue;
        workOn(server(), id, [&](Role& role) { sendPrize(role, isWon && isMember(role)); });
    }
}

bool GuildFight::isMember(const Role& role) const {
    const Guild* const guild = server().shared<Guilds>().of(role.id);
    return guild != nullptr && guild->id == mGuild;
}

Prize GuildFight::prizeOf(Role& role, const std::vector<game::GuildReward>& rewards) const {
    if (rewards.empty()) return {};
    const std::size_t place = mStrikers.placeOf(role.id);
    const game::GuildReward& reward =
        place == 0 || place > rewards.size() ? rewards.back() : rewards[place - 1];
    // reward.exp is in thousandths of experienceOfLevel: 250 gives a quarter. It is multiplied
    // before it is divided, so that a share below 1000 is not rounded down to nothing.
    return {.exp = experienceOfLevel(tables(), role.record()) * reward.exp / 1000,
            .money = reward.money,
            .boundGold = reward.gold,
            .items = itemsOf(reward.item)};
}

/// Whoever was sent out of the guild meanwhile has no part in its victory.
void GuildFight::onWon(Role& role) {
    if (!isMember(role)) return onLost(role);
    const Prize prize = prizeOf(role, mRound.win);
    const Passage passage = passageOf(role);
    role.push(protocolno::COMMON_ECTYPE_RESULT, Value::table({{"map_id", map()},
                                                              {"money", prize.money},
                                                              {"expGain", prize.exp},
                                                              {"rewardsTable", listOf(prize.items)},
                                                              {"dieCount", passage.deaths},
                                                              {"time", passage.seconds}}));
    award(role, prize);
}

/// The screen of a defeat shows no gains, so they come by letter.
void GuildFight::onLost(Role& role) {
    Fight::onLost(role);
    sendPrize(role, false);
}

void GuildFight::sendPrize(Role& role, bool isWon) const {
    const Prize prize = prizeOf(role, isWon ? mRound.win : mRound.lose);
    // Only the experience is given directly. Items, money and bound gold go with the letter, so
    // awarding the whole prize here would give them twice.
    award(role, {.exp = prize.exp});
    sendMail(role, isWon ? VictoryLetter : ConsolationLetter, prize.items,
             Value::table({{"money", prize.money}, {"lock_gold", prize.boundGold}}), {mStage});
}

}  // namespace practice
