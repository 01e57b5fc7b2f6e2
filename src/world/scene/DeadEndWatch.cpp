/*
 * Times how long the player has waited for the server, and offers him a way out again and again.
 * Each kind of waiting is an action tagged with its Awaited value, so that it can be found,
 * started once and stopped. In a followed fight, lookAtFight asks isServersMove once a second and
 * starts or stops the wait for Progress; the hurts noted by onHurtReported are part of that
 * answer.
 */
#include "src/world/scene/DeadEndWatch.h"

#include <algorithm>

#include "engine/scene/Actions.h"
#include "src/base/NotifyMgr.h"
#include "src/base/Screens.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr double SecondsOfPatience = 30;
constexpr double SecondsBetweenLooks = 1;
/// Stands in for a duel's limit that is missing or beyond belief.
constexpr int SecondsOfAnyDuel = 5 * 60;
constexpr int LongestCredibleDuel = 10 * 60;

bool hasFoes() {
    return std::ranges::any_of(
        the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER),
        [](const Entity* one) { return !one->isDead() && one->team == ENTITYTEAM::MONSTER; });
}

void backToLogin() {
    the<Screens>().openLoginAgain(false);
}

}  // namespace

// Needs a running scene. The watch is made at the first request and found among the children from
// then on.
DeadEndWatch& DeadEndWatch::ofRunningScene() {
    GameScene& scene = *the<SceneMgr>().getScene();
    for (const auto& child : scene.children()) {
        if (auto* watch = dynamic_cast<DeadEndWatch*>(child.get())) return *watch;
    }
    return *scene.add(make<DeadEndWatch>());
}

void DeadEndWatch::await(Awaited what, double seconds) {
    const auto offerWayOut = [what] {
        if (what == Progress) {
            the<NotifyMgr>().push(FightStandsStill);
        } else {
            the<Screens>().openConfirm("提示", {.textContent = "还在等待服务器，要返回登录吗？"},
                                       callback<&backToLogin>());
        }
    };
    if (action(what)) return;
    // The pause comes before the offer, so with seconds at 10 the player is asked after 40, 70 and
    // 100 seconds.
    const auto again =
        act::forever(act::sequence(act::wait(SecondsOfPatience), act::call(offerWayOut)));
    runAction(act::sequence(act::wait(seconds), again), what);
}

void DeadEndWatch::awaitDuelResult(int seconds) {
    // await ignores a kind that is already running, so the old wait must go before a new limit can
    // count. A limit of 180 is kept; 0 and 900 both become 300.
    stopAwaiting(DuelResult);
    await(DuelResult, seconds > 0 && seconds <= LongestCredibleDuel ? seconds : SecondsOfAnyDuel);
}

void DeadEndWatch::followFight() {
    the<NotifyMgr>().reg(fight::HurtReported, callback<&DeadEndWatch::onHurtReported>(this));
    runAction(act::forever(
        act::sequence(act::wait(SecondsBetweenLooks), act::call([this] { lookAtFight(); }))));
}

void DeadEndWatch::onExit() {
    the<NotifyMgr>().unregWithObj(this);
}

void DeadEndWatch::onHurtReported(const NotifyEvent& event) {
    if (const Entity* entity = the<SceneMgr>().getEntity(event.data.text())) {
        // Keeps the hit points of the first unanswered report; later ones do not replace them.
        mHurt.try_emplace(entity->entityId, entity->attribute[Attr::hp]);
    }
}

void DeadEndWatch::lookAtFight() {
    if (isServersMove()) {
        await(Progress);
    } else {
        stopAwaiting(Progress);
    }
}

bool DeadEndWatch::isServersMove() {
    const SceneMgr& scenes = the<SceneMgr>();
    // A hurt noted at 500 hit points is answered once the entity has any other number or is gone.
    std::erase_if(mHurt, [&scenes](const auto& hurt) {
        const Entity* entity = scenes.getEntity(hurt.first);
        return entity == nullptr || entity->attribute[Attr::hp] != hurt.second;
    });
    if (scenes.getMap()->ectypeResult || SceneMgr::isEndOfFightShown()) return false;
    const Player* hero = scenes.getCurrentPlayer();
    if (hero == nullptr || hero->isDead()) return true;
    // While a foe lives and no hurt is open, the move is the player's, and the wait is stopped and
    // later starts from zero.
    return MonsterQueue::isLoadMonster() && (!hasFoes() || !mHurt.empty());
}

}  // namespace game
