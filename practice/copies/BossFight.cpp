#include "practice/copies/BossFight.h"

#include <algorithm>
#include <cmath>

#include "practice/residents/Rankings.h"
#include "practice/residents/Residents.h"
#include "practice/server/Server.h"
#include "practice/social/Herald.h"

namespace practice {

namespace {

constexpr int BossSeconds = 240;
constexpr int BossRevivalPrice = 20;
constexpr int ResidentsAtABoss = 9;
/// About how long they need by themselves.
constexpr double SecondsToFell = 100;
constexpr std::size_t StrikersShown = 10;
constexpr int RankingNews = 2;

}  // namespace

BossFight::BossFight(Server& server, const game::WorldbossServerRow& boss,
                     std::function<void()> onChanged)
    : Fight(server, {.maps = {boss.id}, .seconds = BossSeconds, .revivalPrice = BossRevivalPrice}),
      mBoss(boss),
      mOnChanged(std::move(onChanged)),
      mResidents(server.shared<Residents>().draw(ResidentsAtABoss, boss.lv)) {}

int BossFight::secondsToWait() const {
    if (mHasAppeared) return 0;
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
    mHasAppeared = true;
    announce(server(), "世界首领现身了，各路侠士速来助阵！");
    startClock();
    mOnChanged();
    tellTimeLeft();
    sendBoss();
    letResidentsStrike();
}

void BossFight::sendBoss() {
    Field::Wave wave;
    for (const int id : mBoss.monster) {
        wave.push_back(
            {.id = id, .direc = mBoss.monster_info.direc, .grid = mBoss.monster_info.grid});
    }
    send(wave);
}

void BossFight::letResidentsStrike() {
    later(1, [this] {
        if (!isRunning()) return;
        const std::vector<Target*> targets = field().alive();
        const auto boss = std::ranges::find_if(targets, &Target::isFoe);
        for (const std::int64_t resident : mResidents) {
            if (boss == targets.end() || !(*boss)->isAlive()) break;
            const double usual =
                (*boss)->maxHp / SecondsToFell / static_cast<double>(mResidents.size());
            strike(resident, **boss, std::ceil(2 * usual * server().chance().real()));
        }
        tellStrikers();
        letResidentsStrike();
    });
}

void BossFight::onStruck(std::int64_t striker, const Target&, double amount) {
    if (amount <= 0) return;
    mHurts[striker] += amount;
    mLastStriker = striker;
}

std::vector<std::int64_t> BossFight::strikers() const {
    Ranking ranking;
    for (const auto& [id, hurt] : mHurts) ranking.push_back(id);
    std::ranges::stable_sort(ranking, std::greater(), [this](auto id) { return mHurts.at(id); });
    return ranking;
}

void BossFight::tellStrikers() const {
    const auto hurtOf = [this](std::int64_t id) {
        return mHurts.contains(id) ? std::round(mHurts.at(id)) : 0;
    };
    Value rank = Value::list({});
    double total = 0;
    for (const std::int64_t id : strikers()) {
        total += hurtOf(id);
        if (rank.length() == StrikersShown) continue;
        rank.append(Value::table(
            {{"player_name", roleOf(server(), id)["basic"]["name"]}, {"player_hurt", hurtOf(id)}}));
    }
    for (Session* const member : visitors()) {
        if (!member->where.isShown) continue;
        const Value action = Value::table(
            {{"rank", rank}, {"self_hurt", hurtOf(member->playerId)}, {"total_hurt", total}});
        member->push(protocolno::PUSH_WORLDBOSSS_INFO,
                     Value::table({{"type", RankingNews}, {"action", action}}));
    }
}

void BossFight::onCleared() {
    if (!comesBack()) {
        end(true);
        return;
    }
    for (Session* const member : visitors()) {
        if (member->where.isShown) onWon(*member);
    }
    mHurts.clear();
    later(mBoss.timing_monster, [this] {
        if (isRunning()) sendBoss();
    });
}

void BossFight::end(bool isKilled) {
    finish(isKilled);
    mOnChanged();
}

Prize BossFight::prizeOf(const Session& session, bool isKilled) const {
    const int place = placeIn(strikers(), session.playerId);
    Prize prize;
    if (place == 0) return prize;
    for (const auto& [kind, first, last, amount] : mBoss.boss_awards) {
        if (place < first || place > last) continue;
        (kind == "money" ? prize.money : kind == "SP" ? prize.SP : prize.exp) += amount;
    }
    for (const game::PipeText& item : mBoss.award) {
        if (!isKilled || item.numbers.size() < 2) continue;
        prize.items.push_back(
            {static_cast<int>(item.numbers[0]), static_cast<int>(item.numbers[1])});
    }
    return prize;
}

Value BossFight::resultOf(const Prize& prize) const {
    return Value::table(
        {{"map_id", map()}, {"money", prize.money}, {"expGain", prize.exp}, {"SP", prize.SP}});
}

void BossFight::onWon(Session& session) {
    const Prize prize = prizeOf(session, true);
    Value result = resultOf(prize);
    result.set("rewardsTable", listOf(prize.items));
    result.set("laster_kill_player_name", roleOf(server(), mLastStriker)["basic"]["name"]);
    session.push(protocolno::COMMON_ECTYPE_RESULT, result);
    award(session, prize);
}

void BossFight::onLost(Session& session) {
    const Prize prize = prizeOf(session, false);
    session.push(protocolno::COMMON_ECTYPE_RESULT,
                 resultOf(prize).set("world_boss_time_over", true));
    award(session, prize);
}

}  // namespace practice
