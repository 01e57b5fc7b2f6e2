#include <utility>

#include "practice/copies/BossFight.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// Nobody has to wait for an hour of the day here. The bosses take turns: one is about to begin
/// until somebody comes, and when his fight is over the next one is. At his own hour each has his.
class BossTurns {
public:
    enum Status { NotYet = -1, Over = 0, UnderWay = 1, AboutToBegin = 2 };

    explicit BossTurns(Server& server) : mServer(server), mTold(statuses()) {}

    /// Boss to {status, diff_time}.
    Value statuses() {
        keepHours();
        const std::shared_ptr<BossFight> fight = mFight.lock();
        Value all = Value::table();
        for (const game::WorldbossRow* boss : mServer.tables().TB_worldboss.inOrder()) {
            Status status = boss->id < mTurn ? Over : NotYet;
            int wait = 0;
            if (boss->id == mTurn) {
                status = fight && fight->hasAppeared() ? UnderWay : AboutToBegin;
                wait = fight ? fight->secondsToWait() : BossFight::CountdownSeconds;
            }
            all.set(boss->id, Value::table({{"status", status}, {"diff_time", wait}}));
        }
        return all;
    }

    /// None unless it is that boss's turn.
    std::shared_ptr<BossFight> fightOn(int map, int level) {
        keepHours();
        const game::WorldbossServerRow* boss = mServer.tables().TB_worldbossServer.find(map);
        if (boss == nullptr || boss->wid != mTurn) return nullptr;
        std::shared_ptr<BossFight> fight = mFight.lock();
        if (fight == nullptr) {
            fight = std::make_shared<BossFight>(mServer, *boss, level, [this] { goOn(); });
            mFight = fight;
        }
        return fight;
    }

    /// Whose turn has come and whose is over, to all who play.
    void tellChanges() {
        constexpr int StatusNews = 1;
        const Value before = std::exchange(mTold, statuses());
        for (const auto& [boss, now] : mTold.entries()) {
            if (now["status"] == before[boss]["status"]) continue;
            const Value action = Value::table({{"wid", boss.whole()}, {"status", now["status"]}});
            tellAll(mServer, protocolno::PUSH_WORLDBOSSS_INFO,
                    Value::table({{"type", StatusNews}, {"action", action}}));
        }
    }

private:
    void keepHours() {
        if (!mFight.expired()) return;
        const game::DateTime date = mServer.calendar().date();
        const auto minuteOf = [](const auto& time) { return time.hour * 60 + time.minute; };
        const int now = date.hour * 60 + date.min;
        for (const game::WorldbossRow& boss : mServer.tables().TB_worldboss) {
            if (now >= minuteOf(boss.optime) && now < minuteOf(boss.edtime)) mTurn = boss.id;
        }
    }

    void goOn() {
        mUnderWay = mFight.lock();
        if (mUnderWay->isAtPeace()) {
            mUnderWay.reset();
            mFight.reset();
            mTurn = mServer.tables().TB_worldboss.has(mTurn + 1) ? mTurn + 1 : 1;
        }
        tellChanges();
    }

    Server& mServer;
    int mTurn = 1;
    std::weak_ptr<BossFight> mFight;
    /// Once the boss is there he falls, also when all players have gone.
    std::shared_ptr<BossFight> mUnderWay;
    Value mTold;
};

void tellBosses(Role& role, const Request& request) {
    request.reply(msgno::SUCCESS, role.server().shared<BossTurns>().statuses());
}

/// An hour begins by itself.
void watchBosses(Role& role) {
    role.server().shared<BossTurns>().tellChanges();
}

void enterBoss(Role& role, const Request& request) {
    const int map = whole(request.payload["id"]);
    if (const auto fight = role.server().shared<BossTurns>().fightOn(map, role.level())) {
        fight->enter(role, request, msgno::SCENE_ENTER_SUC);
    } else {
        request.reply(msgno::SCENE_CLOSED);
    }
}

}  // namespace

void addWorldBosses(Features& features) {
    features.everySecond(watchBosses);
    features.inGame(protocolno::CHECK_WORLDBOSSS_INFO, tellBosses);
    features.inGame(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, enterBoss);
}

}  // namespace practice
