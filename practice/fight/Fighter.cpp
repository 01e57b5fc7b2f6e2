/*
 * Keeps one role's hit points, last-stand passive and buffs through a fight, and reports blows and
 * buffs to the place. A blow in hurt() is clamped; if it leaves nothing, standsFast() may lift the
 * role again, and otherwise the death is counted and the buffs dropped. Buffs end by timers that
 * lead to expireBuffs(), which holds the ends in mBuffs against the server's clock.
 */
#include "practice/fight/Fighter.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "practice/residents/Residents.h"
#include "practice/role/Sheets.h"
#include "practice/scenes/Place.h"
#include "practice/server/Server.h"
#include "src/rules/fight/Passives.h"

namespace practice {

// maxHp() reads mPlace and mId, so both must stay declared before mHp in the class.
Fighter::Fighter(Place& place, std::int64_t id) : mPlace(place), mId(id), mHp(maxHp()) {}

/// Asked anew each time, because a role may rise in the middle of a fight.
double Fighter::maxHp() const {
    return mPlace.server().shared<Sheets>().maxHpOf(recordOf(mPlace.server(), mId));
}

bool Fighter::hurt(double amount) {
    if (!isAlive()) return false;
    mWasHurt = mWasHurt || amount > 0;
    mHp = std::clamp(mHp - amount, 0.0, maxHp());
    // standsFast() may raise mHp, so it has to run before the message below, which then carries
    // the hit points that remain.
    const bool dies = !isAlive() && !standsFast();
    mPlace.tell(protocolno::COMMON_PLAYER_HP, Value::list({Value::list({mId, mHp})}));
    if (!dies) return false;
    ++mDeaths;
    dropBuffs();
    return true;
}

void Fighter::relyOn(const std::string& passiveId) {
    Server& server = mPlace.server();
    const auto* row = server.tables().TB_passiveSkillData.find(passiveId);
    const auto owned = server.shared<Sheets>().passivesOf(recordOf(server, mId));
    if (row != nullptr && std::ranges::find(owned, passiveId) != owned.end() &&
        row->startCondition == game::PassiveSkillDataRow::StartConditionIs::aboutToDie) {
        mLastStand = row;
    }
}

/// It leaves the percent of the hit points that its `actionParam` names, or a single one. Without a
/// cool-down it acts once in a fight.
bool Fighter::standsFast() {
    Server& server = mPlace.server();
    // The chance is drawn last, so a failed draw does not start the cool-down.
    if (mLastStand == nullptr || server.seconds() < mLastStandReadyAt ||
        !game::actsThisTime(*mLastStand, server.chance())) {
        return false;
    }
    mLastStandReadyAt = mLastStand->skillCD > 0 ? server.seconds() + mLastStand->skillCD
                                                : std::numeric_limits<double>::infinity();
    const auto& percent = mLastStand->actionParam;
    const double share = percent.empty() ? 0 : std::min(Value(percent[0]).number() / 100, 1.0);
    // With 350 at most and a percent of 25 this gives 87; an empty `actionParam` gives 1.
    mHp = std::max(std::floor(maxHp() * share), 1.0);
    mPlace.tell(protocolno::COMMON_SCENE_PLAYER_RETURN_HP, Value::list({Value::list({mId, mHp})}));
    for (const int buff : mLastStand->selfBuff) addBuff(buff);
    return true;
}

void Fighter::addBuff(int buffId) {
    const game::BuffRow* row = mPlace.tables().TB_Buff.find(buffId);
    if (row == nullptr) return;
    // Adding a running buff again moves its end: 10 seconds given at 0 and again at 4 end at 14,
    // and the timer of second 10 passes it over.
    mBuffs[buffId] = mPlace.server().seconds() + row->duration;
    const Value buff = Value::table({{"time", row->duration}, {"count", 1}});
    mPlace.tell(protocolno::BUFF_CHANGE_INFOR,
                Value::table({{mId, Value::table({{buffId, buff}})}}));
    mPlace.later(row->duration, [this] { expireBuffs(); });
}

void Fighter::expireBuffs() {
    Value over = Value::list({});
    // Walks a copy, because erasing from the map being walked would invalidate the loop's
    // iterator.
    for (const auto& [buff, end] : std::map(mBuffs)) {
        if (end > mPlace.server().seconds()) continue;
        over.append(buff);
        mBuffs.erase(buff);
    }
    if (over.size() > 0) mPlace.tell(protocolno::BUFF_REMOVE_INFOR, Value::table({{mId, over}}));
}

void Fighter::dropBuffs() {
    // An end of 0 is not ahead of the clock, so expireBuffs() removes them all in one message.
    for (auto& [buff, end] : mBuffs) end = 0;
    expireBuffs();
}

}  // namespace practice
