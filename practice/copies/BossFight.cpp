/*
 * Runs a world boss in two stages on one clock, a countdown and then the fight, so onTimeUp()
 * brings out the boss at its first call and ends the fight at the next. Residents share out the
 * boss's life between them, while mStrikers notes what each striker dealt. The places there decide
 * the prizes, which come with a result through onWon() and onLost() or by letter through
 * sendPrizes().
 */
#include "practice/copies/BossFight.h"

#include <algorithm>
#include <cmath>

#include "practice/residents/Residents.h"
#include "practice/role/Herald.h"
#include "practice/server/Server.h"
#include "practice/social/Mail.h"

namespace practice {

namespace {

constexpr int BossSeconds = 240;
constexpr int BossRevivalPrice = 20;
constexpr int ResidentsAtABoss = 9;
/// Few have come further, so they come to whatever boss is stronger.
constexpr int LevelOfVeterans = 60;
constexpr int ResidentsSeen = 4;
/// By themselves. A boss has the life that ten heroes of its level take in a hundred.
constexpr double SecondsToFell = 110;
constexpr int RankingNews = 2;

}  // namespace

BossFight::BossFight(Server& server, const game::WorldbossServerRow& boss, int level,
                     std::function<void()> onChanged)
    : Fight(server, {.maps = {boss.id}, .seconds = BossSeconds, .revivalPrice = BossRevivalPrice}),
      mBoss(boss),
      mOnChanged(std::move(onChanged)) {
    auto& all = server.shared<Residents>();
    // The level asked for is the higher of the newcomer's and the boss's, but at most 60: 45 at a
    // boss of 50 gives 50, and at a boss of 70 it gives 60.
    std::vector<std::int64_t> residents =
        all.draw(ResidentsAtABoss, std::min(std::max(level, mBoss.lv), LevelOfVeterans));
    // Strongest first, so that the four who are to be seen are the strongest. The others strike as
    // well and count in mPower.
    std::ranges::sort(residents, std::greater(), [&](auto id) { return all.powerOf(id); });
    int seen = 0;
    for (const std::int64_t id : residents) {
        mPower += static_cast<double>(all.powerOf(id));
        addMate(id, all.record(id), ++seen <= ResidentsSeen);
    }
}

int BossFight::secondsToWait() const {
    if (mHasAppeared) return 0;
    // With nothing on the clock the full countdown is given, because 0 would tell the caller that
    // the boss is already there.
    return secondsLeft() > 0 ? secondsLeft() : CountdownSeconds;
}

/// The clock is the countdown's at first.
void BossFight::onMapBegun() {
    allowSeconds(CountdownSeconds);
}

void BossFight::onTimeUp() {
    if (mHasAppeared) {
        end(false);
        return;
    }
    // Set before mOnChanged() is called, so that a listener who asks hasAppeared() or
    // secondsToWait() hears the new state.
    mHasAppeared = true;
    mMonster = fittestOf(mBoss.monster);
    announce(server(), "世界首领现身了，各路侠士速来助阵！");
    startClock();
    mOnChanged();
    tellTimeLeft();
    sendBoss();
    keepTelling([this](Role& member) {
        const Value action = mStrikers.newsFor(member);
        member.push(protocolno::PUSH_WORLDBOSSS_INFO,
                    Value::table({{"type", RankingNews}, {"action", action}}));
    });
}

void BossFight::sendBoss() {
    if (mMonster == nullptr) return;
    send({{.id = mMonster->mosterId,
           .direc = mBoss.monster_info.direc,
           .grid = mBoss.monster_info.grid}});
}

/// They share its life out by their power.
double BossFight::blowOf(std::int64_t mate, const Target& monster) {
    // A resident with a quarter of mPower gets 110 / 0.25 = 440 seconds to fell the boss alone.
    // The shares add up to 1, so all together need about 110 seconds of the 240.
    const double share = static_cast<double>(powerOf(server(), mate)) / mPower;
    return blowThatFells(monster, SecondsToFell / share);
}

void BossFight::onStruck(std::int64_t striker, const Target&, double amount) {
    if (amount <= 0) return;
    mStrikers.note(striker, amount);
    mLastStriker = striker;
}

void BossFight::onCleared() {
    if (!comesBack()) {
        end(true);
        return;
    }
    // Both ways of paying need the places, so they come before the strikers are cleared. Whoever
    // is shown on the map is paid here, and sendPrizes() then passes him over.
    for (Role* const member : visitors()) {
        if (member->where.isShown) onWon(*member);
    }
    sendPrizes(true);
    mStrikers.clear();
    later(mBoss.timing_monster, [this] {
        // The time may have run out during the wait, and a fight that is over gets no new boss.
        if (isRunning()) sendBoss();
    });
}

void BossFight::end(bool isKilled) {
    // This must come first: sendPrizes() asks isRunning(), and only when the fight is over does it
    // leave out visitors who still load. Otherwise they would get a letter and the result too.
    finish(isKilled);
    sendPrizes(isKilled);
    mOnChanged();
}

Prize BossFight::prizeOf(const Role& role, bool isKilled) const {
    const int place = mStrikers.placeOf(role.id);
    Prize prize;
    if (place == 0 || mMonster == nullptr) return prize;
    // Bands include both ends, and several that hold the place add up. An amount of 1000 for a
    // monster of level 50 and a boss row of level 40 gives 1000 * 50 / 40 = 1250, rounded down;
    // max() prevents a division by zero.
    for (const auto& [kind, first, last, amount] : mBoss.boss_awards) {
        if (place < first || place > last) continue;
        (kind == "money" ? prize.money
         : kind == "SP"  ? prize.SP
                         : prize.exp) +=
            std::int64_t{amount} * mMonster->mosterLevel / std::max(mBoss.lv, 1);
    }
    if (isKilled) prize.items = itemsOf(mBoss.award);
    return prize;
}

Value BossFight::resultOf(const Prize& prize) const {
    return Value::table(
        {{"map_id", map()}, {"money", prize.money}, {"expGain", prize.exp}, {"SP", prize.SP}});
}

void BossFight::sendPrizes(bool isKilled) const {
    constexpr int Letter = 9;
    for (const std::int64_t id : mStrikers.hardestFirst()) {
        // Who still loads hears of the end when he arrives, but not of a boss that comes back.
        const Role* const here = visitor(id);
        if (here != nullptr && (here->where.isShown || !isRunning())) continue;
        workOn(server(), id, [&](Role& role) {
            const Prize prize = prizeOf(role, isKilled);
            // The money travels in the letter, so it is left out here; with it the role would be
            // paid twice.
            award(role, {.exp = prize.exp, .SP = prize.SP});
            sendMail(role, Letter, prize.items, Value::table({{"money", prize.money}}),
                     {mStrikers.placeOf(id)});
        });
    }
}

void BossFight::onWon(Role& role) {
    const Prize prize = prizeOf(role, true);
    Value result = resultOf(prize);
    result.set("rewardsTable", listOf(prize.items));
    result.set("laster_kill_player_name", nameOf(server(), mLastStriker));
    role.push(protocolno::COMMON_ECTYPE_RESULT, result);
    award(role, prize);
    // Clients name the things of this result only when the boss comes back.
    if (!comesBack()) tellGained(role, prize.items);
}

void BossFight::onLost(Role& role) {
    const Prize prize = prizeOf(role, false);
    role.push(protocolno::COMMON_ECTYPE_RESULT, resultOf(prize).set("world_boss_time_over", true));
    award(role, prize);
}

}  // namespace practice
