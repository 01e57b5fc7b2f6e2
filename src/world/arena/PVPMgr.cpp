/*
 * Runs a duel from the server's word on the rival to the settlement. The phase leads from Idle
 * through Named, Salute and Fighting to Over: messages set Named and Over, `updateRival` starts
 * the salute, and the end of the salute opens the fight. A result may come early and then skips
 * the phases that are left. The rival's player may appear before or after the fight opens, so
 * `beginFight` and `updateRival` both can bind his AI, whichever finds the other condition met.
 */
#include "src/world/arena/PVPMgr.h"

#include <utility>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/input/Touches.h"
#include "engine/scene/Actions.h"
#include "engine/widget/Panel.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/resources/Figures.h"
#include "src/world/role/Player.h"
#include "src/world/scene/DeadEndWatch.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr Size Window = Director::DesignSize;
constexpr Color Black{0, 0, 0};
constexpr Color White{255, 255, 255};

constexpr const char* SaluteFigure = "26000019";
constexpr int CurtainZ = 19;
constexpr int SaluteZ = 20;
/// On the ground: above the map and behind everybody.
constexpr int FlashZ = 20;

/// Hides the map while the two take their places.
void dropCurtain(Node& scene) {
    // Opaque for 0.8 seconds, then thinned to 100 of 255 so that the map shows through, and gone
    // after 1.9 in all. It lies just below the salute.
    Panel* const curtain = scene.add(make<Panel>(Window), CurtainZ);
    curtain->setBackground(Black, 255);
    curtain->runAction(act::sequence(act::wait(0.8), act::fadeTo(0.3, 100), act::wait(0.7),
                                     act::fadeTo(0.1, 0), act::removeSelf()));
}

/// Black and white by turns, in slow motion: 1.7 real seconds.
void flash(MapScene& map) {
    Panel* const sheet = map.stage().getGround().add(
        make<Panel>(Size{Window.width * 10, Window.height * 3}), FlashZ);
    // Maps begin to the left of the ground's corner and below it.
    sheet->setPosition({-Window.width, -Window.height});
    const auto turn = [sheet](Color color) {
        return act::call([sheet, color] { sheet->setBackground(color, 255); });
    };
    const auto pace = [](double scale) {
        return act::call([scale] { the<Director>().setTimeScale(scale); });
    };
    const auto flicker = act::sequence(turn(White), act::wait(0.06), turn(Black), act::wait(0.06));
    const auto foreground = [&map](bool isShown) {
        return act::call([&map, isShown] { map.layers().setShowForeGround(isShown); });
    };
    // The waits run in scaled time: 0.05 at a tenth of the speed takes 0.5 seconds, and three
    // flickers of 0.12 at 0.3 take 1.2. Pace and foreground are restored before the sheet, which
    // carries these actions, removes itself.
    sheet->runAction(act::sequence(foreground(false), pace(0.1), turn(Black), act::wait(0.05),
                                   pace(0.3), act::repeat(3, flicker), pace(1), foreground(true),
                                   act::removeSelf()));
}

void takeSide(Player& fighter, ENTITYTEAM own, ENTITYTEAM other) {
    fighter.team = own;
    fighter.friendTeams = {own};
    fighter.enemyTeams = {other};
}

}  // namespace

void PVPMgr::registerMsg() {
    auto& line = the<GnetMgr>();
    line.reg(protocolno::COMMON_SCENE_ARENA_RIVAL, callback<&PVPMgr::onRivalIdAndTimeGet>(this));
    line.reg(protocolno::COMMON_SCENE_ARENA_RESULT, callback<&PVPMgr::onSettlementDataGet>(this));
}

void PVPMgr::destroy() {
    mPhase = Phase::Idle;
    rivalId.reset();
    remainTime.reset();
    mResult.reset();
    mIsRivalPrepared = false;
    the<NotifyMgr>().unregWithObj(this);
    // A flash may be cut off in slow motion, so the normal pace is restored here too.
    the<Director>().setTimeScale(1);
}

// There is none until the server has named him, nor while his player is not in the scene, so
// callers must expect null.
Player* PVPMgr::getRival() const {
    if (!rivalId) return nullptr;
    return dynamic_cast<Player*>(
        the<SceneMgr>().getEntity(entityIdOf(ENTITYTYPE::PLAYER, *rivalId)));
}

void PVPMgr::onRivalIdAndTimeGet(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    // Only the first announcement counts; another would start the salute again.
    if (mPhase != Phase::Idle) return log::debug("PVPMgr重复添加VS骨骼动画");
    const Value& fight = message["p"];
    if (!fight["rival"][1].isNothing()) rivalId = fight["rival"][1].whole();
    remainTime = wholeIn(fight["limit_time"], 0, LargestWhole);
    mPhase = Phase::Named;
}

void PVPMgr::salute() {
    // Set first, because `createVSAnim` may call `beginFight` at once, and that acts only in this
    // phase.
    mPhase = Phase::Salute;
    the<NotifyMgr>().reg(fight::Died, callback<&PVPMgr::playerDie>(this));
    createVSAnim();
    DeadEndWatch::ofRunningScene().awaitDuelResult(remainTime.value_or(0));
}

void PVPMgr::createVSAnim() {
    const auto figure = createArmature(SaluteFigure);
    // Without the movement nothing would report the end of the salute, so the fight opens at once.
    if (!figure || !figure->hasMovement("action")) return beginFight();
    GameScene& scene = *the<SceneMgr>().getScene();
    dropCurtain(scene);
    // What is hidden takes no touches, so a holder takes them for the figure.
    Node* const salute = scene.add(make<Node>(), SaluteZ);
    salute->setName("VSUI");
    salute->setContentSize(Window);
    the<Touches>().add(salute, [](const Touch&) { return true; });

    Armature* const seal = salute->add(figure);
    seal->setPosition({Window.width / 2, Window.height / 2});
    seal->setVisible(false);
    // The holder owns the figure whose handler is running here, so its removal is put off to the
    // next step.
    seal->setMovementHandler([this, salute](Armature&, MovementEvent what, const std::string&) {
        if (what != MovementEvent::Complete) return;
        salute->removeNextStep();
        beginFight();
    });
    seal->runAction(act::sequence(act::wait(0.5), act::show(), act::call([seal] {
                                      seal->play("action", Armature::Loop::Once);
                                  })));
}

void PVPMgr::beginFight() {
    // The result may have come during the salute.
    if (mPhase != Phase::Salute) return;
    mPhase = Phase::Fighting;
    if (auto* hud = follower<ArenaHud>()) hud->startCountdown(remainTime);
    // If the rival is not prepared yet, `updateRival` binds his AI once he is.
    if (Player* rival = getRival(); rival && mIsRivalPrepared)
        the<AiMgr>().bindingAiToRival(*rival);
    if (Player* hero = the<SceneMgr>().getCurrentPlayer()) {
        if (auto& energy = hero->energyEventInstance) energy->setEnergyValue(energy->maxEnergy());
        hero->setAiValid(true);
        the<AiMgr>().bindingAiToPlayer(hero->stage());
    }
}

void PVPMgr::updateRival(float) {
    if (mPhase == Phase::Named) salute();
    // A result that came while there was no map has waited in `mResult` for this.
    if (mResult) endFight();
    if (mIsRivalPrepared) return;
    Player* const rival = getRival();
    Player* const hero = the<SceneMgr>().getCurrentPlayer();
    // Sides are taken only when both are there; until then each update tries again.
    if (rival == nullptr || hero == nullptr) return;
    mIsRivalPrepared = true;
    takeSide(*hero, ENTITYTEAM::teamA, ENTITYTEAM::teamB);
    takeSide(*rival, ENTITYTEAM::teamB, ENTITYTEAM::teamA);
    if (auto* hud = follower<ArenaHud>()) hud->addRivalHpMpBar(rival->entityId);
    // Before the fight opens this is left to `beginFight`, so that the rival does not act during
    // the salute.
    if (mPhase == Phase::Fighting) the<AiMgr>().bindingAiToRival(*rival);
}

void PVPMgr::playerDie(const NotifyEvent& event) {
    Player* const rival = getRival();
    // Without a rival in the scene even the hero's death brings no flash.
    if (rival == nullptr) return;
    const Player* const hero = the<SceneMgr>().getCurrentPlayer();
    const std::string fallen = event.data["entityId"].text();
    if (fallen == rival->entityId || (hero != nullptr && fallen == hero->entityId)) {
        flash(*the<SceneMgr>().getMap());
    }
}

void PVPMgr::onSettlementDataGet(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    // The phase is Over from here on, even if the settlement must still wait for a map. So a
    // salute that ends later opens no fight, and a second result is turned away.
    if (std::exchange(mPhase, Phase::Over) == Phase::Over)
        return log::debug("PVPMgr重复添加结算界面");
    const Value& result = message["p"];
    mResult = {.win = result["win"].flag(),
               .arena_point = result["arena_point"].whole(),
               .exp = result["exp"].whole()};
    if (the<SceneMgr>().getMap() != nullptr) endFight();
}

// Needs a result in `mResult`, and takes it out so that the next update does not end the fight
// again.
void PVPMgr::endFight() {
    DeadEndWatch::ofRunningScene().stopAwaiting(DeadEndWatch::DuelResult);
    the<Screens>().closeConfirm();
    the<AiMgr>().unbindingAiByRole(getRival());
    the<AiMgr>().unbindingAiByRole(the<SceneMgr>().getCurrentPlayer());
    const ArenaResult result = *std::exchange(mResult, {});
    if (auto* hud = follower<ArenaHud>()) hud->createSettlementUI(result);
}

}  // namespace game
