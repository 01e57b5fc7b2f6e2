/*
 * Plays an ultimate's scene: it freezes the stage, shows an armature of its own, throws the
 * victims on that armature's frames and holds back the caster's hits until the end. The caster's
 * frames set it going. With isFirst, "pause" brings armature and freeze together; otherwise
 * "pause" freezes and the caster's "no1" brings the armature. Victims are kept as ids and looked
 * up for each step, as they may be gone by then. The armature's end, the time limit and the
 * skill's end without an armature all lead to finish, which clears the scene before it deals out
 * the hits.
 */
#include "src/world/role/skills/Ultimate.h"

#include <algorithm>
#include <utility>

#include "src/base/NodeHelpers.h"
#include "src/rules/fight/RowLookups.h"
#include "src/world/entity/FrameEvents.h"
#include "src/world/resources/Figures.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/role/Actor.h"
#include "src/world/role/FightGuide.h"

using engine::Armature;
using engine::the;
using engine::whileAlive;
namespace act = engine::act;

namespace game {

namespace {

constexpr const char* ThrowSpark = "13030211";
constexpr int ZORDER_OTHERARMATURE = 21000;
constexpr int ZORDER_VICTIM = 21100;
constexpr int ThrowCount = 3;
/// Points a second.
constexpr double FallSpeed = 400;
/// A caster whose movement loops would never let the world go on.
constexpr double LongestFreeze = 15;

// Goes by the armature he has, not by his professionId.
bool hasFightArmatureOf(const Actor& actor, int profession) {
    return actor.armatureId() == getPlayerArmatureIdByProfessionId(profession, false);
}

bool canFloat(const Actor& victim) {
    return victim.stateEventInstance.isTurnToBeHitSuccess(BOX_ATTTYPE_FLOAT);
}

void showThrowSpark(const Actor& victim) {
    const auto spark = createArmature(ThrowSpark);
    if (!spark) return;
    // Placed at his height above the ground but added to the ground, so it does not turn or fall
    // with his body.
    spark->setPosition(victim.position() + engine::Point{0, victim.getZPoint()});
    registerRemoveAfterArmaturePlayEnd(spark.get());
    spark->play("", Armature::Loop::Once);
    victim.stage().getGround().addChild(spark, victim.zOrder() + 1);
}

void throwAbout(Actor& victim, const UltimateStep& step, bool isFirst) {
    engine::Node& body = victim.display();
    // Done for the first throw alone, as a repeat would raise the body again: by 100 for one that
    // is 200 high. reSetDstAction takes this off, and layDown sets the height to zero.
    if (isFirst) {
        // From here on it turns about its middle.
        body.setAnchor({0.5f, 0.5f});
        body.setY(body.y() + body.contentSize().height / 2);
    }
    victim.moveActionInstance.runMoveAction(step.move);
    body.runAction(act::rotateBy(step.turn.seconds, static_cast<float>(step.turn.degrees)));
    showThrowSpark(victim);
}

/// One who has died between two throws is not to lie on his head.
void layDown(Actor& victim) {
    engine::Node& body = victim.display();
    body.stopAllActions();
    body.setAnchor(victim.defaultAnchorPoint());
    body.setRotation(0);
    body.setY(0);
}

}  // namespace

Ultimate::Ultimate(Actor& caster, const SkilldataRow& skill, const UltimateSkill& kind)
    : mCaster(caster), mSkill(skill), mKind(kind) {}

bool Ultimate::isCastByHero() const {
    return hasFightArmatureOf(mCaster, ROLE_PROFESSION_KNIFE) ||
           hasFightArmatureOf(mCaster, ROLE_PROFESSION_SWORD);
}

bool Ultimate::keepHit(const Entity& victim, const HitOutcome& outcome) {
    if (!mIsSkillRunning) return false;
    // One outcome is kept for each victim and a later one replaces it, so he takes a single blow
    // at the end, the last. Once the skill has ended, false leaves the hit to the caller.
    const auto kept = std::ranges::find(mKeptHits, victim.entityId, &KeptHit::victimId);
    if (kept == mKeptHits.end()) {
        mKeptHits.push_back({victim.entityId, outcome});
    } else {
        kept->outcome = outcome;
    }
    return true;
}

// The beginning

void Ultimate::casterFrameEvent(const EventFormatTable& event) {
    if (!mIsSkillRunning || !isCastByHero()) return;
    if (event.has("pause")) {
        if (mHasFrozen) return;
        if (!mKind.isFirst) return finalSkillStart();
        // With nobody hit, or no figure to play, nothing is frozen and the skill runs on; its kept
        // hits are dealt out when it ends.
        if (!checkIsHitDst() || !playOtherArmature()) return;
        finalSkillStart();
        the<SoundMgr>().playerSouncById(mCaster.entityId, UltimateSkill::Sound);
    } else if (event.has("no1") && !mKind.isFirst && !mOtherArmature) {
        // The stage may be frozen since "pause", so a failure here must finish at once instead of
        // waiting for the time limit.
        if (!checkIsHitDst() || !playOtherArmature()) finish();
    }
}

bool Ultimate::checkIsHitDst() {
    // A copy of the aims at this moment: whoever is hit later is not thrown.
    mCurrentAims.clear();
    for (const auto& [victimId, hits] : mCaster.hitRecordInstance.currentAims()) {
        mCurrentAims.push_back(victimId);
    }
    return !mCurrentAims.empty();
}

// The aims who are still there, as far as they are players or monsters.
std::vector<Actor*> Ultimate::victims() const {
    std::vector<Actor*> found;
    for (const std::string& victimId : mCurrentAims) {
        // An entity that is no Actor, or a null result, fails the cast and is left out.
        auto* victim = dynamic_cast<Actor*>(mCaster.stage().getEntity(victimId));
        if (victim != nullptr) found.push_back(victim);
    }
    return found;
}

void Ultimate::finalSkillStart() {
    mHasFrozen = true;
    Stage& stage = mCaster.stage();
    mFreeze.emplace(stage, mKind.isFirst);
    // A rival is not the hero, but has to come to his "no1" all the same.
    if (!mKind.isFirst) mCaster.playActionInstance.controlAnimation(false);
    // Above the ultimate's armature, 21100 against 21000, until finalSkillEnd sorts them in again
    // by position.
    for (Actor* victim : victims()) victim->setZOrder(ZORDER_VICTIM);
    // The action belongs to the ground and can outlast this object, hence whileAlive. If the
    // freeze is already over, the call does nothing.
    const auto giveUp = whileAlive(this, [this] {
        if (mFreeze) finish();
    });
    stage.getGround().runAction(act::sequence(act::wait(LongestFreeze), act::call(giveUp)));
}

bool Ultimate::playOtherArmature() {
    const auto figure = createArmature(mKind.armature);
    if (!figure || !figure->hasMovement(mKind.movement)) return false;

    const engine::Rect view = mCaster.stage().view();
    // The second ones cut up what is beside the caster. At a map's ends he leaves the middle.
    const float x = mKind.isFirst ? view.x + view.width / 2 : mCaster.x();
    figure->setPosition({x, view.y + view.height / 2});
    figure->setScaleX(mCaster.facingSign());
    // The ground holds the figure, so its handlers too are bound to the life of this object.
    figure->setFrameHandler(whileAlive(this, [this](Armature&, const engine::FrameEvent& frame) {
        if (const auto event = getEventFormatTable(frame.text)) armatureFrameCallBack(*event);
    }));
    figure->setMovementHandler(
        whileAlive(this, [this](Armature&, engine::MovementEvent event, const std::string&) {
            if (event == engine::MovementEvent::Complete) finish();
        }));
    figure->play(mKind.movement, Armature::Loop::Once);
    mOtherArmature = mCaster.stage().getGround().add(figure, ZORDER_OTHERARMATURE);
    return true;
}

// The throws

void Ultimate::armatureFrameCallBack(const EventFormatTable& event) {
    for (int number = 1; number <= ThrowCount; ++number) {
        if (event.has("no" + std::to_string(number))) dstRunMoveAction(number);
    }
}

void Ultimate::dstRunMoveAction(int number) {
    mHasThrown = true;
    for (Actor* victim : victims()) {
        if (victim->isDead()) continue;
        PlayAction& play = victim->playActionInstance;
        play.controlAnimation(false);
        play.playMovementName(ROLEACTION_BEHIT + std::to_string(number));
        // Stopped before throwAbout starts the new turn, so that the old actions end and the new
        // ones stay.
        play.stopAllActions();
        // Steps are numbered from 1, so "no2" takes other[1]. With two steps in the row, "no3"
        // changes the movement but throws nobody. Victims who cannot float get the movement alone.
        if (canFloat(*victim) && number <= std::ssize(mSkill.other)) {
            throwAbout(*victim, mSkill.other[static_cast<std::size_t>(number - 1)], number == 1);
        }
    }
}

// The end

void Ultimate::skillEnded() {
    mIsSkillRunning = false;
    // While the armature still plays, its Complete event will call finish instead.
    if (!mOtherArmature) finish();
}

// A hit that is handed out may start the caster's next ultimate, which ends this one. So that comes
// last, and needs nothing of this.
void Ultimate::finish() {
    if (mFreeze || mOtherArmature) finalSkillEnd();
    // Stage and hits are taken out of the object before the loop, since a hit may lead to its end.
    // A second call finds no freeze, no armature and no hits, and does nothing.
    Stage& stage = mCaster.stage();
    for (const KeptHit& hit : std::exchange(mKeptHits, {})) {
        Entity* victim = stage.getEntity(hit.victimId);
        if (victim && !victim->isDead()) victim->skillValidInstance.CalculateHit(hit.outcome);
    }
}

void Ultimate::finalSkillEnd() {
    if (mOtherArmature) mOtherArmature->removeFromParent();
    mOtherArmature.reset();
    mFreeze.reset();
    for (Actor* victim : victims()) {
        victim->updateZOrder(victim->position());
        if (victim->isDead()) {
            // With the second kind, victims who were not thrown yet keep the reaction they are in.
            layDown(*victim);
        } else if (mKind.isFirst || mHasThrown) {
            // Whoever was thrown has lost the actions that would have ended his reaction.
            reSetDstAction(*victim);
        }
        victim->reSetArmatureColor();
    }
    Stage& stage = mCaster.stage();
    if (auto* guide = follower<FightGuide>();
        guide && mKind.isFirst && mCaster.isOnStage() && !stage.isPreview()) {
        guide->ultimateGuideFunc(stage.getSceneId(), std::nullopt);
    }
}

void Ultimate::reSetDstAction(Actor& victim) const {
    if (!canFloat(victim)) {
        victim.runAction(act::call([&victim] {
            const bool flies = StateMgr::isBeHitSeriesState(victim.state);
            victim.display().setY(0);
            // A victim already in a hit state goes on to what follows that state; any other is
            // treated as if he came from ROLESTATE_BEHIT.
            victim.turnTo(the<StateMgr>().getNextState(flies ? victim.state : ROLESTATE_BEHIT));
        }));
        return;
    }
    victim.playActionInstance.stopAllActions();
    engine::Node& body = victim.display();
    // It has been raised by half its height to turn about its middle.
    if (mHasThrown) body.setY(std::max(body.y() - body.contentSize().height / 2, 0.0f));
    // The fall lasts as long as his height needs at FallSpeed: 200 points take 0.5 seconds.
    const MoveData fall{victim.getZPoint() / FallSpeed, {0, 0, -10}};
    victim.stateEventInstance.updateInfo(ROLESTATE_BEHITFLOAT, fall);
    victim.beHitActionInstance.start(ROLESTATE_BEHITFLOAT, fall);
    body.setAnchor(victim.defaultAnchorPoint());
    body.setRotation(0);
}

}  // namespace game
