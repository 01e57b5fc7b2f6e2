/*
 * Turns a finger or the keys w, a, s and d into the hero's movement. Both sources meet in lead,
 * where held keys win over the finger, and push then places the knob, turns the hero and starts or
 * stops him. mFinger keeps the last touch and mOffset the push in force. mIsActive is true only
 * while a finger holds the stick, so a nonzero mOffset without it means that keys are leading.
 */
#include "src/ui/hud/controls/ControllerStick.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/input/Keys.h"
#include "engine/scene/Director.h"
#include "src/base/GeometryHelpers.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/FindWayMgr.h"
#include "src/world/story/SceneGuide.h"

namespace game {

using namespace engine;

namespace {

/// Nearer to the middle than this, the stick only turns the hero.
constexpr float WalkThreshold = 10;
// Keys have no distance of their own; this one lies well past WalkThreshold, so a key makes the
// hero walk and not just turn.
constexpr float KeyReach = 200;

MoveAction* heroMovement() {
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    return hero ? &hero->moveActionInstance : nullptr;
}

}  // namespace

ControllerStick::ControllerStick(Widget& stickLayer)
    : mLayer(stickLayer),
      smallIcon(*partOf(&stickLayer, "smallIcon")),
      bigIcon(*partOf(&stickLayer, "bigIcon")),
      bigActiveIcon(*partOf(&stickLayer, "bigActiveIcon")) {}

bool ControllerStick::isActiveAt(Point point) {
    const Size screen = Director::DesignSize;
    return point.x <= screen.width / 2 && point.y <= screen.height / 2;
}

void ControllerStick::activeAt(Point point) {
    showHeld(true);
    updatePosition(point);
}

void ControllerStick::updatePosition(Point point) {
    // Kept in the layer's own coordinates, where the knob rests at zero, so the point is also the
    // offset from the middle.
    mFinger = mLayer.toNode(point);
    lead();
}

void ControllerStick::release() {
    // With a key still held the hero walks on; only the look of the stick changes.
    if (wayOfKeys() == Point{}) return inactive();
    showHeld(false);
}

void ControllerStick::inactive() {
    showHeld(false);
    mOffset = {};
    smallIcon.setPosition({});
    if (auto* movement = heroMovement()) movement->stopMove();
    the<FindWayMgr>().changeTask();
}

bool ControllerStick::heedsKeys() {
    // In a fight keys count even under an open screen; elsewhere an open screen takes them away.
    return the<SceneMgr>().isFightType() || !the<UIMgr>().isAnyShown();
}

Point ControllerStick::wayOfKeys() {
    if (!heedsKeys()) return {};
    const auto held = [](char key) { return the<Keys>().isHeld(key) ? 1.0f : 0.0f; };
    // Opposite keys cancel out: a and d together give 0, as if neither were held.
    return {held('d') - held('a'), held('w') - held('s')};
}

void ControllerStick::followKeys() {
    if (heroMovement() == nullptr) return;
    if (the<SceneMgr>().getMap()->ectypeResult) return inactive();
    // Who steers with the mouse may strike with the keys.
    if (mIsActive || wayOfKeys() != Point{}) return lead();
    // Whoever reads while he is led to a goal is led on, whatever he presses.
    heedsKeys() ? inactive() : letGo();
}

void ControllerStick::takeUp() {
    // Does nothing for an idle stick, whereas followKeys could stop a hero who is walking for
    // another reason.
    if (mIsActive || wayOfKeys() != Point{}) followKeys();
}

void ControllerStick::letGo() {
    // mOffset also catches a push by keys, for which mIsActive is false.
    if (mIsActive || mOffset != Point{}) inactive();
}

Point ControllerStick::getFormatMoveOffset() const {
    return lengthOf(mOffset) >= WalkThreshold ? snapped(mOffset) : Point{};
}

Point ControllerStick::snapped(Point offset) {
    constexpr float Slant = std::numbers::sqrt2_v<float> / 2;
    constexpr Point Clockwise[] = {{0, 1},  {Slant, Slant},   {1, 0},  {Slant, -Slant},
                                   {0, -1}, {-Slant, -Slant}, {-1, 0}, {-Slant, Slant}};
    // With x before y the angle starts at up and grows clockwise. {100, 0} gives 2 eighths, entry
    // 2, right. {-100, 0} gives -2, and adding 8 makes it 6, left; without that the index would be
    // negative.
    const double eighths = std::atan2<double>(offset.x, offset.y) / (std::numbers::pi / 4);
    return Clockwise[(static_cast<int>(std::floor(eighths + 0.5)) + 8) % 8];
}

void ControllerStick::lead() {
    const Point way = wayOfKeys();
    push(way == Point{} ? mFinger : directionOf(way) * KeyReach);
}

void ControllerStick::push(Point offset) {
    mOffset = offset;
    // The knob stays inside the ring: with widths 200 and 80 it moves at most 60, while mOffset
    // keeps the full distance.
    const float radius = (bigActiveIcon.contentSize().width - smallIcon.contentSize().width) / 2;
    const float distance = static_cast<float>(lengthOf(offset));
    smallIcon.setPosition(directionOf(offset) * std::min(distance, radius));
    if (auto* movement = heroMovement()) {
        // The direction is set before the start, and also when he only turns.
        movement->updateMoveOffset(snapped(offset));
        // A guide that keeps the hero standing still lets him turn.
        if (distance >= WalkThreshold && !the<SceneGuide>().keepsHeroStanding()) {
            movement->startMove();
        } else {
            movement->stopMove();
        }
    }
    the<SceneGuide>().clickFightingFunc(TYPE_GUIDE_FIGHTING_BUTTON_ROCKER);
}

void ControllerStick::showHeld(bool isHeld) {
    mIsActive = isHeld;
    bigIcon.setVisible(!isHeld);
    bigActiveIcon.setVisible(isHeld);
}

}  // namespace game
