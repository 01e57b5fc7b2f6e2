/*
 * Plays a fight in short moves through Hands, with one decision for each call of fight. A guide's
 * step goes first, then the duel, then auto-fight, and last fighting by hand, where closeIn walks
 * until the foe is in reach and combine presses the buttons. Foes and doors are looked up afresh
 * each time, and only the count of blows lasts between calls.
 */
#include "tests/journey/Fighter.h"

#include "src/base/GeometryHelpers.h"
#include "src/ui/guide/UINewGuide.h"
#include "src/world/entity/EntityIds.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/things/Door.h"
#include "tests/journey/Sight.h"

namespace journey {

using engine::Point;

namespace {

// A, B and C are 0, 1 and 2 and index KeysOfButtons, so B presses k. Stick and AutoFight lie
// outside it, where at() would throw, so obey handles them before it comes to combine.
enum FightButton { Stick = -1, A, B, C, AutoFight };
constexpr std::string_view KeysOfButtons = "jkl";

const Entity* nearestFoe() {
    std::vector<Entity*> foes = the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER);
    std::erase_if(foes, [](const Entity* one) {
        return one->isDead() || one->team != ENTITYTEAM::MONSTER || isLocalEntity(one->id);
    });
    if (foes.empty()) return nullptr;
    return std::ranges::min(foes, {}, [](const Entity* one) {
        return distanceBetween(one->position(), hero()->position());
    });
}

std::optional<Point> openDoor() {
    for (const Entity* entity : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::DOOR)) {
        const auto& door = static_cast<const Door&>(*entity);
        if (door.isActive()) return door.position();
    }
    return std::nullopt;
}

}  // namespace

void Fighter::fight() {
    if (const UINewGuide* guide = guideInSight(); guide && obey(guide->guideData)) return;
    if (the<SceneMgr>().getSceneType() == SCENE_TYPE_ARENA) {
        // A duel fights itself.
        mHands.wait(2);
        if (sees("confirm_btn")) mHands.follow("wait 2\n tap confirm_btn\n wait 1");
    } else if (inFront("close_auto")) {
        mHands.wait(1);
    } else if (inFront("btnAutoFight")) {
        // He lets go of the stick first, so that no walking is left over when auto-fight begins.
        mHands.steer({});
        mHands.tap("btnAutoFight");
    } else {
        fightByHand();
    }
}

bool Fighter::obey(const NewGuideRow& step) {
    const GuideEnd& end = step.endGuideCondition;
    if (end.kind == GuideEnd::KindIs::button) {
        mHands.steer({});
        mHands.wait(1);
        if (end.button == Stick) {
            mHands.press('d');
        } else if (end.button == AutoFight) {
            mHands.tap("btnAutoFight");
        } else {
            combine({end.button});
        }
        return true;
    }
    if (end.kind != GuideEnd::KindIs::skill) return false;
    // The plus turns the enumerators into ints, as combine takes them. Four times A is used when
    // no tip names skills; if several do, the last one counts.
    std::vector buttons = {+A, +A, +A, +A};
    for (const GuideTip& tip : step.uiTips) {
        if (!tip.skills.empty()) buttons = tip.skills.at(std::to_string(role().profession)).buttons;
    }
    mHands.steer({});
    mHands.wait(1);
    combine(buttons);
    return true;
}

void Fighter::fightByHand() {
    static const std::vector<std::vector<int>> Habits = {
        {A, A, A, A}, {A, B}, {A, A, A, A}, {A, C}};
    const Entity* foe = nearestFoe();
    if (foe == nullptr) return walkOn();
    // The count moves on only when he is in reach, so walking skips no habit. After the fourth, 4
    // % 4 starts again with the first.
    if (closeIn(foe->position())) combine(Habits[mBlows++ % Habits.size()]);
}

bool Fighter::closeIn(Point foe) {
    constexpr Point Reach{130, 30};
    const Point way = foe - hero()->position();
    // Each axis is judged alone: a foe 200 away in x and 20 in y leaves {200, 0}, so he walks
    // along x only.
    const Point left{std::abs(way.x) > Reach.x ? way.x : 0, std::abs(way.y) > Reach.y ? way.y : 0};
    if (left != Point()) {
        mHands.walk(left);
        return false;
    }
    mHands.steer({});
    // A foe at the very same x counts as being on the right.
    const bool isFacing = (way.x < 0) == (hero()->direction() == ELEMENTDIRE::LEFT);
    if (!isFacing) mHands.press(way.x < 0 ? 'a' : 'd');
    return true;
}

void Fighter::walkOn() {
    const std::optional<Point> door = openDoor();
    door ? mHands.walkTowards(*door) : mHands.walk({1, 0});
}

void Fighter::combine(const std::vector<int>& buttons) {
    for (const int button : buttons) mHands.press(KeysOfButtons.at(button));
}

}  // namespace journey
