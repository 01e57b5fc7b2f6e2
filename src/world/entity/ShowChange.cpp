/*
 * Draws what befalls one entity and turns it to face a blow. The hit point bar is a child of the
 * entity and moves with it, while numbers are put on the stage's ground layer and stay where they
 * arose. initHpBar has to run before the other bar methods have any effect on a monster, since
 * they work on the nodes that it leaves behind. Attribute changes come in through reactTo, which
 * only reports whether the entity must stop and leaves the stopping to its caller.
 */
#include "src/world/entity/ShowChange.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "engine/draw/ColorBox.h"
#include "engine/widget/DigitLabel.h"
#include "src/base/NotifyMgr.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/world/entity/Entity.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/resources/SceneResources.h"

using engine::Point;
using engine::the;
using engine::Value;
namespace act = engine::act;

namespace game {

namespace {

constexpr engine::Size HpBarSize{76, 7};
constexpr engine::Size HpFillSize{74, 5};
constexpr float HpBarBelowName = 20;
constexpr double HpBarSeconds = 3;
constexpr float LabelHeight = 200;
/// In the second strip, the cell of this character shows the mark of a dodge.
constexpr const char* DodgeMark = ">";
/// The entry of a skill's offsets for all frames that have none of their own.
constexpr int AnyFrame = 999;

/// Whole numbers, x drawn first.
Point randomOffset(int leastX, int mostX, int leastY, int mostY) {
    // Damage rolls draw from this same generator, so one draw more or less here shifts the rolls
    // that follow.
    auto& random = the<engine::Random>();
    const auto x = static_cast<float>(random.whole(leastX, mostX));
    return {x, static_cast<float>(random.whole(leastY, mostY))};
}

bool standsOut(HurtBehaviorType behavior) {
    return behavior == HURT_BEHAVIOR_TYPE_CRIT || behavior == HURT_BEHAVIOR_TYPE_ELUSION;
}

engine::Color labelColor(LABELTYPE kind, HurtBehaviorType behavior) {
    // A critical comes before the kind, so even healing is yellow then. The kinds without a colour
    // of their own end up green.
    if (behavior == HURT_BEHAVIOR_TYPE_CRIT) return colors::Yellow;
    if (kind == LABELTYPE::HURT) return colors::White;
    return kind == LABELTYPE::ADDHP ? engine::Color{66, 255, 0} : colors::Green;
}

/// Where its blow is at this frame, across the ground.
float hitPointX(const Entity& hitter) {
    // Without a skill, or without an offset for this frame or for all frames, the blow is taken to
    // come from where the hitter stands.
    if (hitter.skillData.skill == nullptr) return hitter.x();
    const auto& offsets = hitter.skillData.skill->offset;
    auto found = offsets.find(hitter.getCurrentFrameIndex());
    if (found == offsets.end()) found = offsets.find(AnyFrame);
    if (found == offsets.end()) return hitter.x();
    return hitter.x() + static_cast<float>(found->second) * hitter.facingSign();
}

}  // namespace

// Hit points

void ShowChange::initHpBar() {
    if (mEntity.monsterData == nullptr) return;
    mHpBar = mEntity.add(engine::make<engine::Node>());
    mHpBar->setOpacity(0);
    mHpBar->setCascading(true);
    // Half of 76 to the left, which centres the bar on the entity. The fill is 2 smaller each way
    // and sits at 1, 1, so a black rim of 1 stays around it.
    mHpBar->setX(-HpBarSize.width / 2);
    // Side by side: as its child the fill would take the tint of the back.
    mHpBar->addChild(engine::make<engine::ColorBox>(colors::Black, 255, HpBarSize));
    mRedBar = mHpBar->add(engine::make<engine::ColorBox>(colors::Red, 255, HpFillSize));
    mRedBar->setPosition({1, 1});
    updateHpBarPosition();
}

void ShowChange::updateHpBarPosition() {
    if (mHpBar == nullptr) return;
    mHpBar->setY(mEntity.bodyHeight() - HpBarBelowName + mEntity.getZPoint());
}

void ShowChange::updateHpBar(double hp) {
    if (mEntity.entityType == ENTITYTYPE::PLAYER) {
        return the<NotifyMgr>().push(fight::HpOf + mEntity.entityId);
    }
    // The bar exists only where monsterData was set, so this check also covers the access to
    // monsterData below.
    if (mHpBar == nullptr) return;
    if (mEntity.monsterData->mosterType == MONSTERTYPE_BOSS) {
        return the<NotifyMgr>().push(
            fight::BossHurt, Value::table({{"bossEntityId", mEntity.entityId}, {"currentHp", hp}}));
    }
    // With 30 of 120 points the share is 0.25 and the fill 18.5 wide. A maximum of zero gives an
    // empty bar instead of a division by zero.
    const double maxHp = mEntity.attribute[Attr::maxHp];
    const double share = maxHp > 0 ? std::clamp(hp / maxHp, 0.0, 1.0) : 0;
    mRedBar->setContentSize({HpFillSize.width * static_cast<float>(share), HpFillSize.height});
    // Ends the wait of an earlier hit, which would otherwise hide the bar too soon. Each change
    // starts the three seconds again.
    mHpBar->stopAllActions();
    mHpBar->setOpacity(255);
    mHpBar->runAction(act::sequence(act::wait(HpBarSeconds), act::fadeOut(0)));
}

// Numbers

std::shared_ptr<engine::Node> ShowChange::makeLabel(double value, HurtBehaviorType behavior,
                                                    const Entity* causer) const {
    // Halves round away from zero: both 12.5 and -12.5 show as 13. A dodge ignores the value and
    // shows its mark, which is why standsOut has to count it among those that use the loud strip.
    const std::string text = behavior == HURT_BEHAVIOR_TYPE_ELUSION
                                 ? DodgeMark
                                 : std::to_string(std::llround(std::abs(value)));
    using engine::DigitLabel;
    const auto label =
        standsOut(behavior)
            ? engine::make<DigitLabel>(text, SceneResources::LoudDigits, engine::Size{24, 30})
            : engine::make<DigitLabel>(text, SceneResources::PlainDigits, engine::Size{20, 29});
    label->setAnchor({0.5f, 0.5f});
    label->setPosition(mEntity.position() + Point{0, LabelHeight} + randomOffset(-20, 20, -10, 10));
    if (mEntity.isReportedElsewhere() || (causer != nullptr && causer->isReportedElsewhere())) {
        label->setOpacity(OpacityOfOthers);
    }
    return label;
}

engine::Node* ShowChange::showLabel(LABELTYPE kind, double value, HurtBehaviorType behavior,
                                    const Entity* causer) {
    // The ground owns the label, and the last action removes it after 1.1 seconds of running (0.2
    // + 0.2 + 0.3 + 0.4). A caller must not keep the returned pointer beyond that.
    engine::Node* label =
        mEntity.stage().getGround().add(makeLabel(value, behavior, causer), ZORDER_LABEL);
    label->setColor(labelColor(kind, behavior));
    label->setScale(0.1f);
    // A cut-scene hides him, and what heals him meanwhile.
    label->setVisible(mEntity.isVisible());
    // This only ever hides: a label caught by a plot does not come back when the plot ends.
    label->setUpdate([label](float) {
        if (isPlotOn()) label->setVisible(false);
    });
    const Point drift = randomOffset(-20, 20, 0, 30);
    const Point fall = randomOffset(-300, 300, -200, -200);
    label->runAction(act::sequence(
        act::scaleTo(0.2, standsOut(behavior) ? 5 : 3), act::scaleTo(0.2, 1),
        act::moveBy(0.3, drift),
        act::together(act::moveBy(0.4, fall), act::scaleTo(0.4, 0.1f), act::fadeOut(0.4)),
        act::removeSelf()));
    return label;
}

// Facing

void ShowChange::updateDirectionWithHitEntity(const Entity& hitter) {
    // This is set before the early returns, so the depth facing changes even for those who never
    // turn sideways. On equal y it is down.
    mEntity.yDirection = mEntity.y() < hitter.y() ? ELEMENTDIRE::UP : ELEMENTDIRE::DOWN;
    if (mEntity.beHitFaceType == BEHIT_FACETYPE::NONE) return;
    const SceneType scene = mEntity.stage().getSceneType();
    if (mEntity.entityType != ENTITYTYPE::MONSTER && scene != SCENE_TYPE_ARENA &&
        scene != SCENE_TYPE_SOCIATYFIGHT) {
        return;
    }
    // Measured from where the blow lands, not from the hitter's feet. With the blow at 300 and the
    // entity at 200 this is 100; any face type other than TOWARD passes -100 and turns it away.
    const float towards = hitPointX(hitter) - mEntity.x();
    mEntity.updateDirection(mEntity.beHitFaceType == BEHIT_FACETYPE::TOWARD ? towards : -towards);
}

void ShowChange::setDirectionByPos(Point point) {
    mEntity.unfixDirection();
    mEntity.setDirection(point.x - mEntity.x());
}

// Attributes

bool ShowChange::reactTo(Attr key) {
    mEntity.showAttribute(key);
    if (key == Attr::speed) {
        const double speed = mEntity.attribute[Attr::speed];
        // The exchange stores the new speed and yields the old one, so a move is started again
        // only when the speed really differs.
        if (std::exchange(mEntity.speed, speed) != speed) mEntity.moveToAgain();
        return false;
    }
    // An attribute that has just ended stops nobody, nor does one on an entity without a state
    // machine.
    if (!mEntity.attribute.is(key) || !mEntity.hasStateMachine()) return false;
    const bool isStunned = key == Attr::vertigo || key == Attr::durance;
    // Being unable to move breaks off a run but not a skill, and silence does the reverse. The two
    // stuns break off both.
    if (mEntity.state == ROLESTATE_RUN) return isStunned || key == Attr::immobility;
    if (mEntity.state == ROLESTATE_SKILL) return isStunned || key == Attr::silent;
    return false;
}

}  // namespace game
