#include "src/world/scene/DoorArrow.h"

#include <utility>

#include "engine/armature/ArmatureCache.h"
#include "engine/scene/Director.h"
#include "src/tables/Tables.h"
#include "src/world/scene/MapScene.h"

namespace game {

using namespace engine;

namespace {

/// Of a door, from its middle. One that is cut off by the picture's edge is not in sight.
constexpr float DoorHalfWidth = 120;
constexpr float HeightOverDoor = 270;
/// It is drawn pointing to the left.
constexpr float QuarterTurnDownwards = -90;

}  // namespace

void DoorArrow::leadTo(Point door) {
    mDoor = door;
    if (!std::exchange(mIsWanted, true)) load();
}

void DoorArrow::load() {
    const std::optional<SceneArrow>& row = the<Tables>().TB_scene.find(mMap.sceneId)->arrow;
    if (!row || row->path.empty()) return;
    const auto show = whileAlive(&mMap, [this, row = *row] {
        const auto figure = the<ArmatureCache>().create(row.id);
        the<ArmatureCache>().remove(row.path);
        if (!figure || !mMap.uiMain) return;
        mFigure = mMap.uiMain->add(figure);
        figure->play("action");
        update();
    });
    the<ArmatureCache>().addInBackground(row->path, show);
}

void DoorArrow::update() {
    if (!mFigure) return;
    const SceneArrow& row = *the<Tables>().TB_scene.find(mMap.sceneId)->arrow;
    const Rect view = mMap.camera().view();
    const Point door = mDoor - Point{view.x, view.y};
    const bool isInSight = door.x > DoorHalfWidth && door.x < view.width - DoorHalfWidth;
    // The row says how it stands at the right edge.
    const bool isAhead = door.x > view.width / 2;
    const float edge = static_cast<float>(isAhead ? row.x : view.width - row.x);
    mFigure->setRotation(isInSight ? QuarterTurnDownwards : 0);
    mFigure->setScaleX(static_cast<float>(isInSight ? 1 : isAhead ? row.dire : -row.dire));
    mFigure->setPosition(isInSight ? door + Point{0, HeightOverDoor}
                                   : Point{edge, static_cast<float>(row.y)});
}

}  // namespace game
