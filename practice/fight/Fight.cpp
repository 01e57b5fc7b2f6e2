/*
 * Runs one fight, from the paid entry over its maps to the news of victory or defeat. The first
 * client to see a map starts its waves; each kill then goes through `strike` to `goOn`, which
 * sends the next wave or clears the map, and that opens the doors or finishes the fight. State,
 * map index and end time are shared by all steps, and delayed calls check them again before they
 * act, because the fight may have moved on. Members who are still loading are caught up in
 * `onShown`.
 */
#include "practice/fight/Fight.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "practice/fight/Loot.h"
#include "practice/quests/Quests.h"
#include "practice/role/Growth.h"
#include "practice/role/Purse.h"
#include "practice/role/Sheets.h"
#include "practice/scenes/Town.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// Nothing can hurt for a moment who has just got up.
constexpr int Untouchable = 70000021;

Value listOfIds(const std::set<int>& ids) {
    return Value::list(std::vector<Value>(ids.begin(), ids.end()));
}

Value waveOf(const Value& records, int number) {
    return Value::table({{"monster", records}, {"monster_count", number}});
}

/// With `isLast` the client shows the blow in slow motion.
Value hpNewsOf(const Target& target, bool isLast = false) {
    return Value::list({Value::list({target.id, target.hp, isLast ? Value(true) : Value()})});
}

}  // namespace

// `Place` is built first and reads the front of `terms.maps` before the terms are moved from.
// `mField` then relies on `map()` being set.
Fight::Fight(Server& server, Terms terms)
    : Place(server, terms.maps.empty() ? 0 : terms.maps.front()),
      mTerms(std::move(terms)),
      mField(server, map(), 0) {}

std::shared_ptr<Fight> Fight::of(Role& role) {
    return role.where.isShown ? std::dynamic_pointer_cast<Fight>(role.where.place) : nullptr;
}

// Coming and going

int Fight::refusalOf(Role& role) const {
    // Nothing is taken here. The payment follows in `admit`, so a refusal costs neither energy nor
    // a try.
    if (!tables().TB_scene.has(map())) return msgno::SCENE_CLOSED;
    if (role.where.place && !role.where.place->isAtPeace()) return msgno::SCENE_BUSY;
    if (role.level() < mTerms.level) return msgno::SCENE_NOT_LEV;
    if (const int objection = objectionTo(role); objection != msgno::SUCCESS) return objection;
    if (mTerms.tries && triesLeft(role, *mTerms.tries) == 0) return msgno::SCENE_NOT_TIMES;
    return owns(role, "energy", mTerms.energy) ? msgno::SUCCESS : msgno::SCENE_NOT_ENERGY;
}

void Fight::admit(Role& role) {
    pay(role, "energy", mTerms.energy);
    if (mTerms.tries) useTry(role, *mTerms.tries);
    // This has to come before the role sees the map, for `onShown` looks up its fighter with `at`,
    // which throws for an unknown id.
    expect(role.id);
    const auto ahead = static_cast<float>(visitors().size());
    // Members line up 70 apart: with two there already, the third stands at x = 360 + 140 = 500.
    receive(role, Entrance + engine::Point{70 * ahead, 0});
}

void Fight::enter(Role& role, const Request& request, int success) {
    if (const int refusal = refusalOf(role); refusal != msgno::SUCCESS)
        return request.reply(refusal);
    if (success != 0) request.reply(success);
    admit(role);
}

void Fight::payBack(Role& role) {
    const auto fight = std::dynamic_pointer_cast<Fight>(role.where.place);
    // Must be called while the role still has its place, since the fight is found through it.
    if (fight == nullptr || !fight->isRunning() || !fight->isPaidBack()) return;
    if (fight->mTerms.tries) returnTry(role, *fight->mTerms.tries);
    earn(role, Value::table({{"energy", fight->mTerms.energy}}));
}

void Fight::addMate(std::int64_t id, const Value& record, bool isSeen) {
    mCompany.add(id, record, isSeen);
}

double Fight::hpOf(std::int64_t id) const {
    return mFighters.contains(id) ? mFighters.at(id).hp() : Place::hpOf(id);
}

Value Fight::broughtBy(std::int64_t id) const {
    const Value record = mCompany.recordOf(id);
    // Mates are asked first. An id that is none of theirs is left to `Place`.
    return record.isNothing() ? Place::broughtBy(id) : record;
}

double Fight::blowOf(std::int64_t mate, const Target& monster) {
    return server().shared<Sheets>().hurtOf(broughtBy(mate), *monster.monster, server().chance());
}

void Fight::addNeeds(Value& needs, const Role& role) const {
    const std::vector<int> further = furtherMonsters();
    std::set<int> monsters(further.begin(), further.end());
    for (const auto& waves :
         {Field::wavesOf(tables(), map()), Field::timedWavesOf(tables(), map())}) {
        for (const Field::Wave& wave : waves) {
            for (const game::PlacedMonster& monster : wave) {
                // All the kin are named, because `send` may put any of them in place of the
                // monster in the row, depending on the members' levels.
                const std::vector<int> kin = kinOf(monster.id);
                monsters.insert(kin.begin(), kin.end());
            }
        }
    }
    std::set<int> barriers;
    if (const auto* ground = tables().ScenesGridAndDistributeData.find(map())) {
        for (const auto& [tile, place] : ground->barrierDistributeData) barriers.insert(place.id);
        for (const auto& [event, tiles] : ground->gridEventData) {
            if (const int trap = whole(Value(event))) barriers.insert(trap);
        }
    }
    std::vector<std::int64_t> others = mCompany.seen();
    for (const auto& [id, other] : mFighters) {
        // The list is made for one client, so the role's own skills are left out here.
        if (id != role.id) others.push_back(id);
    }
    std::set<int> skills;
    for (const std::int64_t id : others) {
        for (const int row : skillRowsOf(tables(), broughtBy(id))) skills.insert(row);
    }
    needs.set("monster", listOfIds(monsters)).set("barrier", listOfIds(barriers));
    needs.set("skill", listOfIds(skills));
}

void Fight::onShown(Role& role) {
    role.push(protocolno::COMMON_START_GAME, Value::table({{"first_map", mMapIndex == 0}}));
    showField(role);
    // Only the first arrival on a map starts it. Later ones have just got the state of the field
    // from `showField`, and must not set off the waves again.
    if (!std::exchange(mIsMapBegun, true)) {
        // The mates' timers go on over all maps, so a second start would give each of them double
        // turns.
        if (mMapIndex == 0) mCompany.begin();
        onMapBegun();
    }
    role.push(protocolno::COMMON_ECTYPE_OVER_TYPE, Value::table({{"limit_time", secondsLeft()}}));
    if (mStillToHear.erase(role.id) > 0) return tellEnd(role);
    // One who arrives while he is down has to be asked again, as `expect` leaves an existing
    // fighter as he was.
    if (!fighter(role.id).isAlive() && isRunning()) onFallen(fighter(role.id));
}

/// All that a client has missed while it loaded.
void Fight::showField(Role& role) {
    mCompany.showTo(role);
    Value monsters = Value::list({});
    Value barriers = Value::list({});
    for (const Target* target : mField.alive()) {
        (target->monster != nullptr ? monsters : barriers).append(target->record());
    }
    if (barriers.size() > 0) role.push(protocolno::COMMON_FLASH_BARRIER, barriers);
    if (monsters.size() > 0) {
        role.push(protocolno::COMMON_FLASH_MONSTER, waveOf(monsters, mWavesSent));
    }
    if (mAreDoorsOpen) role.push(protocolno::COMMON_ACTIVE_DOOR, doors());
}

// Reading `mMapIndex + 1` stays within the list because the doors open only on a map that is not
// the last.
void Fight::travel(Role& role, const Request& request, int map) {
    if (map == 0) {
        request.reply(msgno::SUCCESS);
        Town::goHome(role, mTerms.screenAfter);
    } else if (map == this->map() && !role.where.isShown) {
        // Another member was through the door first.
        request.reply(msgno::SUCCESS);
    } else if (mAreDoorsOpen && isRunning() && map == mTerms.maps[mMapIndex + 1]) {
        request.reply(msgno::SUCCESS);
        takeNextMap();
    } else {
        Town::goTo(role, request, map);
    }
}

/// One takes all with him, the fallen too.
void Fight::takeNextMap() {
    for (auto& [id, member] : mFighters) {
        member.dropBuffs();
        // The fallen go on with a single hit point, and no revival is paid for.
        if (!member.isAlive()) member.revive(1);
    }
    // Raising the index first makes pending timers of the old map void, for they compare it with
    // the one they were set under.
    const int next = mTerms.maps[++mMapIndex];
    // Ids count on over the maps: if the last was 12, the first barrier here gets 13. Pointers to
    // targets of the old field are dead from here on.
    mField = Field(server(), next, mField.lastId());
    mWavesSent = 0;
    mIsMapBegun = false;
    mAreDoorsOpen = false;
    changeMap(next, Entrance);
    // Comes after `changeMap`, since the mates' footing is worked out on the current map.
    mCompany.gather();
}

void Fight::onLeaving(Role& role) {
    // He may have lost his line before he could arrive.
    if (mStillToHear.erase(role.id) > 0) tellEnd(role);
    // His entry in `mFighters` stays, with his deaths and loot, in case he comes back.
    fighter(role.id).dropBuffs();
}

// The clock

void Fight::keepTelling(std::function<void(Role&)> tell) {
    later(1, [this, tell = std::move(tell)] {
        // Once a tick finds the fight not running, the chain ends for good. If `allowSeconds` sets
        // it running again later, this has to be called anew.
        if (!isRunning()) return;
        for (Role* const member : visitors()) {
            if (member->where.isShown) tell(*member);
        }
        keepTelling(tell);
    });
}

void Fight::startClock() {
    mBegunAt = server().seconds();
    // Needs a scene row for the map; `refusalOf` turns roles away where there is none.
    const int named = tables().TB_scene.find(map())->ectype_over.limit_time;
    // A row with 180 beats terms with 300, and a row with 0 leaves the 300. If both are 0, no end
    // is set and the time never runs out.
    if (const int limit = named > 0 ? named : mTerms.seconds) allowSeconds(limit);
}

int Fight::seconds() const {
    // Whole seconds, rounded down and frozen once the fight is over: from 10.0 to 75.8 gives 65.
    // Before the clock starts it is 0.
    return mBegunAt ? static_cast<int>(mOverAt.value_or(server().seconds()) - *mBegunAt) : 0;
}

int Fight::secondsLeft() const {
    // Rounded up, so 0.2 seconds still show as 1. It is 0 as well when there is no limit, so ask
    // `mEndsAt` to tell the two apart.
    return mEndsAt ? static_cast<int>(std::max(std::ceil(*mEndsAt - server().seconds()), 0.0)) : 0;
}

void Fight::allowSeconds(int seconds) {
    mState = State::Running;
    mEndsAt = server().seconds() + seconds;
    later(seconds, [this, end = mEndsAt] {
        // A later call moves the end, and the older timer then finds another one and does nothing.
        // With 60 seconds allowed at 0 and 30 more set at 50, the timer at 60 is void and the one
        // at 80 counts.
        if (!isRunning() || mEndsAt != end) return;
        // Set before the call, so that an override of `onTimeUp` can allow more time and have the
        // fight running again.
        mState = State::TimeUp;
        onTimeUp();
    });
}

void Fight::tellTimeLeft() const {
    tell(protocolno::COMMON_ECTYPE_OVER_TYPE, Value::table({{"limit_time", secondsLeft()}}));
}

// Monsters and barriers

void Fight::onMapBegun() {
    // Only the first map finds no start time, so one clock runs through the whole fight.
    if (!mBegunAt) startClock();
    const std::vector<Field::Wave> waves = Field::wavesOf(tables(), map());
    const std::vector<Field::Wave> timed = Field::timedWavesOf(tables(), map());
    mWaves.assign(waves.begin(), waves.end());
    // Both queues must be full before `goOn`, which would otherwise take a map without foes for
    // done.
    mTimedWaves.assign(timed.begin(), timed.end());
    awaitTimedWave();
    goOn();
}

void Fight::awaitTimedWave() {
    if (mTimedWaves.empty()) return;
    // The row is there whenever timed waves are, because they were read from it.
    later(tables().TB_timing_monster.find(map())->timing_monster, [this, index = mMapIndex] {
        if (mState == State::Over || mMapIndex != index || mTimedWaves.empty()) return;
        send(mTimedWaves.front());
        mTimedWaves.pop_front();
        awaitTimedWave();
        // If no monster of the wave was in the tables, no foe has come, and the map may have to go
        // on or end right now.
        goOn();
    });
}

const game::MonsterRow* Fight::fittestOf(const std::vector<int>& monsters) const {
    int levels = 0;
    for (Role* const member : visitors()) levels += member->level();
    // The average is cut to a whole number: levels 10 and 15 give 12. Without visitors the divisor
    // is 1, and the level 0.
    const int level = levels / std::max<int>(std::ssize(visitors()), 1);
    const game::MonsterRow* fittest = nullptr;
    for (const int id : monsters) {
        const game::MonsterRow* monster = tables().TB_monster.find(id);
        // The first one found is taken whatever its level, and each later one that is not above
        // the average replaces it. So the list has to run from weak to strong: for level 12,
        // monsters of 5, 10 and 20 give the one of 10.
        if (monster == nullptr || (fittest != nullptr && monster->mosterLevel > level)) continue;
        fittest = monster;
    }
    return fittest;
}

double Fight::blowThatFells(const Target& monster, double seconds) const {
    // With 2100 hit points and 30 seconds this is 2100 / 30 * 0.7 = 49 a blow. The draw then
    // scales twice that, so 0.5 gives just 49.
    const double usual = monster.maxHp / seconds * Company::BlowSeconds;
    return std::ceil(2 * usual * server().chance().real());
}

void Fight::send(Field::Wave wave) {
    for (game::PlacedMonster& place : wave) {
        // The wave is a copy, so the exchange stays within this one sending. Without a fitting row
        // the id is kept, and `Field::add` skips it if it is unknown.
        if (const auto* fittest = fittestOf(kinOf(place.id))) place.id = fittest->mosterId;
    }
    const Value records = mField.add(wave);
    // The number rises only when something has come, so clients see no gap for a wave that was
    // empty.
    if (records.size() > 0) tell(protocolno::COMMON_FLASH_MONSTER, waveOf(records, ++mWavesSent));
}

void Fight::hurtMonster(Role& striker, std::int64_t id, double amount) {
    Target* const target = mField.findAlive(id);
    if (target == nullptr || target->monster == nullptr) return;
    const double before = target->hp;
    // A negative amount heals: -50 on a monster with 100 of 120 leaves it at 120, and 20 is told
    // as healed.
    strike(striker.id, *target, amount);
    // The client in which it was healed has shown the number already.
    if (const double healed = target->hp - before; healed > 0) {
        tell(protocolno::COMMON_SCENE_MONSTER_RETURN_HP, Value::list({Value::list({id, healed})}),
             &striker);
    }
}

void Fight::hurtBarrier(Role& striker, std::int64_t id, double amount) {
    Target* const target = mField.findAlive(id);
    if (target != nullptr && target->barrier != nullptr) strike(striker.id, *target, amount);
}

void Fight::strike(std::int64_t striker, Target& target, double amount) {
    // Jars may still be broken on the way out.
    if (!isRunning() && target.monster != nullptr) return;
    // The target has to be alive on entry. A dead one would drop its loot again and pass for a
    // fresh kill.
    const double before = target.hp;
    target.hp = std::clamp(before - amount, 0.0, target.maxHp);
    // The client lets nothing fall from what it has taken away already.
    if (!target.isAlive()) dropLoot(target);
    if (target.barrier != nullptr) {
        tell(protocolno::COMMON_BARRIER_HP, hpNewsOf(target));
        return;
    }
    const bool isKill = target.isFoe() && !target.isAlive();
    tell(protocolno::COMMON_MONSTER_HP,
         hpNewsOf(target, isKill && (target.isBoss() || (isLastMap() && isMapDone()))));
    // Reports what was really taken: a blow of 500 on 30 hit points counts as 30, and healing
    // comes out negative. It precedes `goOn`, which may finish the fight, so the last blow is
    // counted before the end is told.
    onStruck(striker, target, before - target.hp);
    if (isKill) goOn();
}

/// Each member has a draw of his own, also while his client is loading and sees nothing fall.
void Fight::dropLoot(const Target& target) {
    if (target.monster != nullptr && !target.isFoe()) return;
    for (Role* const member : visitors()) {
        const Loot loot = target.monster != nullptr ? drawLoot(*member, *target.monster)
                                                    : drawLoot(*member, *target.barrier);
        if (Value drops = loot.drops(tables()); member->where.isShown && drops.size() > 0) {
            drops.set(target.monster != nullptr ? "monster_system_id" : "barrier_system_id",
                      target.id);
            member->push(protocolno::COMMON_MONSTER_DROP, drops);
        }
        // Prizes are noted and given at once, shown or not, so they do not hang on how the fight
        // ends. The note serves `passageOf`.
        fighter(member->id).loot += loot.prize;
        award(*member, loot.prize);
        if (target.monster == nullptr) continue;
        noteDeed(*member, {.kind = game::QuestTarget::OrderTypeIs::kill,
                           .subject = target.monster->mosterId});
    }
}

bool Fight::isMapDone() const {
    // A goal that is met ends the map even with foes standing and waves to come. Without it, both
    // queues and the field must be empty.
    return mField.isGoalMet() || (!mField.hasFoes() && mWaves.empty() && mTimedWaves.empty());
}

void Fight::goOn() {
    // It loops because a wave may put down no foe at all, if its monsters are unknown or on the
    // players' side. Waiting for a kill would then stall the map.
    while (!isMapDone() && !mField.hasFoes() && !mWaves.empty()) {
        send(mWaves.front());
        mWaves.pop_front();
    }
    if (isMapDone()) clearMap();
}

void Fight::clearMap() {
    mWaves.clear();
    mTimedWaves.clear();
    for (Target* const target : mField.alive()) {
        if (!target->isFoe()) continue;
        // Set directly rather than through `strike`, which would drop loot, count the kill and
        // call `goOn` again in the middle of the clearing.
        target->hp = 0;
        tell(protocolno::COMMON_MONSTER_HP, hpNewsOf(*target));
    }
    onCleared();
}

void Fight::onCleared() {
    tell(protocolno::COMMON_ECTYPE_COMPLETE);
    if (isLastMap()) return finish(true);
    // A cut-scene at the doors would cut into the last blow.
    constexpr double SecondsToDoors = 1;
    later(SecondsToDoors, [this, index = mMapIndex] {
        // Within that second the fight may have ended or moved to another map, whose doors must
        // stay shut.
        if (mState == State::Over || mMapIndex != index) return;
        mAreDoorsOpen = true;
        tell(protocolno::COMMON_ACTIVE_DOOR, doors());
    });
}

// Players

bool Fight::speaksFor(const Role& reporter, std::int64_t id) const {
    return id == reporter.id;
}

void Fight::hurtPlayer(Role& reporter, std::int64_t id, double amount) {
    if (!isRunning() || !speaksFor(reporter, id)) return;
    Fighter& touched = fighter(id);
    if (touched.hurt(amount)) {
        onFallen(touched);
    } else if (touched.isAlive()) {
        onTouched(touched);
    }
}

void Fight::relyOn(Role& reporter, std::int64_t id, const std::string& passiveId) {
    if (speaksFor(reporter, id)) fighter(id).relyOn(passiveId);
}

void Fight::onFallen(Fighter& fallen) {
    Role* const role = server().playing(fallen.id());
    // Without a playing role there is nobody to ask. `onShown` asks once he is back, if the fight
    // still runs.
    if (role == nullptr) return;
    constexpr int DearestFall = 3;
    // At level 20 and a price of 100, the second fall costs 20 * 100 * 2 = 4000, and the fifth
    // 6000, as the factor stops at 3. The product is taken in 64 bits so that high levels and
    // prices do not overflow.
    fallen.revivalPrice =
        std::int64_t{role->level()} * mTerms.revivalPrice * std::min(fallen.deaths(), DearestFall);
    // So close to the end he lies there until it comes, and pays for nothing.
    constexpr int TooFewSeconds = 10;
    if (mEndsAt && secondsLeft() <= TooFewSeconds) return;
    role->push(protocolno::COMMON_SCENE_CAN_RESURGENCE,
               Value::table({{"can_resurgence", fallen.deaths() <= mTerms.revivals},
                             {"cost_money", fallen.revivalPrice},
                             {"die_count", fallen.deaths()}}));
}

void Fight::revive(Role& role) {
    Fighter& fallen = fighter(role.id);
    // Checked again here, because a request can come without an offer or after the end. With one
    // revival allowed, the first fall passes and the second does not.
    if (fallen.isAlive() || !isRunning() || fallen.deaths() > mTerms.revivals) return;
    // Comes last of the conditions, so that money is taken only when the revival really follows.
    if (!pay(role, "money", fallen.revivalPrice)) return;
    fallen.revive(fallen.maxHp());
    tell(protocolno::COMMON_SCENE_REBIRTH_PLAYER, sceneRecordOf(fallen.id(), role.where.position));
    fallen.addBuff(Untouchable);
}

// The end

void Fight::finish(bool isWon) {
    // Whoever comes first decides. A second call, such as time running out after a win, changes
    // nothing and tells nobody twice.
    if (std::exchange(mState, State::Over) == State::Over) return;
    for (auto& [id, member] : mFighters) member.dropBuffs();
    mIsWon = isWon;
    mOverAt = server().seconds();
    for (Role* const member : visitors()) {
        if (member->where.isShown) {
            tellEnd(*member);
        } else {
            // These hear of it in `onShown` or, if they leave before that, in `onLeaving`.
            // Whichever comes first erases the id, so the end is told once.
            mStillToHear.insert(member->id);
        }
    }
}

void Fight::tellEnd(Role& role) {
    // `finish` has to have set `mIsWon` before this is called.
    mIsWon ? onWon(role) : onLost(role);
}

void Fight::onLost(Role& role) {
    role.push(protocolno::COMMON_SCENE_FAIL_UI);
}

Passage Fight::passageOf(const Role& role) const {
    // The role must have been admitted, since `at` throws for a stranger. Taken before the end,
    // the seconds are those up to now.
    const Fighter& member = mFighters.at(role.id);
    return {map(), member.deaths(), seconds(), member.loot};
}

}  // namespace practice
