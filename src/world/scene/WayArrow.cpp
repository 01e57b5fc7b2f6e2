/*
 * Works out each step where the hero is wanted and turns that into a place, a turn and a mirroring
 * of one arrow figure. A door given from outside wins over the search for an enemy out of sight.
 * The figure is read only when there is a first goal, so a scene that never needs it loads
 * nothing, and its arrival runs the step once more to place it at once.
 */
#include "src/world/scene/WayArrow.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/armature/ArmatureCache.h"
#include "engine/scene/Director.h"
#include "src/tables/Tables.h"
#include "src/world/entity/Teams.h"
#include "src/world/resources/Figures.h"
#include "src/world/resources/SceneResources.h"
#include "src/world/scene/MapScene.h"

namespace game {

using namespace engine;

namespace {

/// Of a door, from its middle. One that is cut off by the picture's edge is not in sight.
constexpr float DoorHalfWidth = 120;
constexpr float HeightOverDoor = 215;
/// What was picked up is named at the left edge.
constexpr float HeightOverLoot = 52;
/// Who hurts a world boss most is listed there.
constexpr float HeightBelowRanks = -42;
/// It is drawn pointing to the left.
constexpr float QuarterTurnDownwards = -90;
// Four seconds counted in steps, so the wait follows game steps and not the clock.
constexpr int StepsUntilLost = static_cast<int>(4 / Director::StepSeconds);

bool hasOwn(const std::optional<SceneArrow>& arrow) {
    return arrow && !arrow->path.empty();
}

// Expects the scene to have a row in TB_scene. A row whose arrow has no path counts as having
// none.
SceneArrow lookIn(int sceneId) {
    const SceneArrow usual{"res/effect/26000101/26000101.export", SceneResources::LostEnemyArrow,
                           -1, 1040, 330};
    const auto& own = the<Tables>().TB_scene.find(sceneId)->arrow;
    return hasOwn(own) ? *own : usual;
}

}  // namespace

// Without an arrow of its own the scene keeps mDoor empty, so the search for enemies goes on
// there.
void WayArrow::leadTo(Point door) {
    if (hasOwn(the<Tables>().TB_scene.find(mMap.sceneId)->arrow)) mDoor = door;
}

void WayArrow::update() {
    // While a door is set, lostEnemy() is not asked and its count of steps stands still.
    const std::optional<Point> goal = mDoor ? mDoor : lostEnemy();
    if (goal) load();
    if (!mFigure) return;
    mFigure->setVisible(goal.has_value());
    if (goal) pointAt(*goal);
}

std::optional<Point> WayArrow::lostEnemy() {
    const Player* hero = mMap.stage().hero();
    if (hero == nullptr) return std::nullopt;
    auto enemies = getEnemysByEntity(*hero, true);
    // Nobody has to look for a jar.
    std::erase_if(enemies, [](const Entity* enemy) { return !enemy->isPlayerOrMonster(); });
    const Rect view = mMap.camera().view();
    const bool isSeen = std::ranges::any_of(enemies, [&](const Entity* enemy) {
        return enemy->x() > view.x && enemy->x() < view.x + view.width;
    });
    // A step with an enemy in sight, or with none left, starts the count anew. Past the limit the
    // list is therefore not empty, which the search for the nearest below relies on.
    mStepsAlone = enemies.empty() || isSeen ? 0 : mStepsAlone + 1;
    if (mStepsAlone < StepsUntilLost) return std::nullopt;
    return (*std::ranges::min_element(
                enemies, {}, [&](const Entity* enemy) { return std::abs(enemy->x() - hero->x()); }))
        ->position();
}

void WayArrow::load() {
    // Asked for once in the life of this object; later steps come by while the figure is still
    // being read.
    if (std::exchange(mIsWanted, true)) return;
    const SceneArrow look = lookIn(mMap.sceneId);
    whenFigureIsRead(&mMap, look.path, [this, id = look.id] {
        const auto figure = the<ArmatureCache>().create(id);
        if (!figure || !mMap.uiMain) return;
        mFigure = mMap.uiMain->add(figure);
        figure->play("action");
        update();
    });
}

void WayArrow::pointAt(Point goal) {
    const SceneArrow look = lookIn(mMap.sceneId);
    const Rect view = mMap.camera().view();
    const Point place = goal - Point{view.x, view.y};
    const bool isInSight = place.x > DoorHalfWidth && place.x < view.width - DoorHalfWidth;
    // The row says how it stands at the right edge.
    const bool isAhead = place.x > view.width / 2;
    const Point right{static_cast<float>(look.x), static_cast<float>(look.y)};
    const float height = mMap.sceneType == SCENE_TYPE_WORLDBOSS ? HeightBelowRanks : HeightOverLoot;
    // The left edge mirrors the row's x: with x 1040 in a view 1136 wide, the arrow stands at 96.
    const Point edge = isAhead ? right : Point{view.width - right.x, right.y + height};
    mFigure->setRotation(isInSight ? QuarterTurnDownwards : 0);
    // Behind the hero's view the sign of dire is turned round. Over a door the rotation alone
    // gives the direction.
    mFigure->setScaleX(static_cast<float>(isInSight ? 1 : isAhead ? look.dire : -look.dire));
    mFigure->setPosition(isInSight ? place + Point{0, HeightOverDoor} : edge);
}

}  // namespace game
