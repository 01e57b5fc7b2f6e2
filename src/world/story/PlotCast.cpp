/*
 * Carries out the orders of a cut-scene's rows: it puts actors and effects on the map, moves them,
 * plays their movements and takes them away again. Whoever enters is noted by entity id in
 * rolePool, and later orders look him up by that id, so one who has left meanwhile is passed over.
 * The figure of victory is hidden from the first actor on, and dismiss() brings it back after the
 * cast is gone.
 */
#include "src/world/story/PlotCast.h"

#include <utility>

#include "engine/draw/Sprite.h"
#include "src/base/NumberHelpers.h"
#include "src/state/role/DTRole.h"
#include "src/world/scene/EntityData.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/PlotText.h"

namespace game {

using namespace engine;

namespace {

constexpr int NamedLikeRole = -1;
// Marks the movement across the map, so that a new one can replace it and leave the actor's other
// actions running.
constexpr int PlotMoveTag = 1;

/// What the rows of actors and of effects have in common.
template <class Row>
Casting castingOf(const Row& row) {
    Casting casting{.id = Value(row.id).whole(),
                    .npcId = whole(Value(row.npc)),
                    .position = row.position,
                    .isReverse = row.facing == Row::FacingIs::right};
    if (row.nameFlag == NamedLikeRole) casting.npcname = the<DTRole>().name;
    return casting;
}

Entity* putOnMap(const EntityData& data) {
    MapScene* map = the<SceneMgr>().getMap();
    return map ? addEntity(map->stage(), data) : nullptr;
}

void play(const Entity& actor, const std::string& movement) {
    if (Armature* figure = actor.armature()) figure->play(movement);
    // The name of one who lies would hang where his head has been.
    if (Node* name = actor.nameLabel()) name->setOpacity(movement == ROLEACTION_LAY ? 0 : 255);
}

void showVictoryFigure(bool isShown) {
    const MapScene* map = the<SceneMgr>().getMap();
    if (map != nullptr && map->victioryArmature) map->victioryArmature->setVisible(isShown);
}

}  // namespace

Entity* PlotCast::engage(Entity* actor) {
    // Nobody is noted when there was no map or no entity came of the row; the null is passed on.
    if (actor != nullptr) rolePool.push_back(actor->entityId);
    return actor;
}

void PlotCast::addEntity(const PlotActor& actor) {
    Casting casting = castingOf(actor);
    casting.armatureRatio = actor.scale;
    const CreateRoleRow* hero = the<Tables>().TB_createRole.find(the<DTRole>().profession);
    // A scale in the row wins. Only a hero without one gets the ratio of his profession.
    if (casting.npcId == Npc::HERO && !actor.scale && hero != nullptr) {
        const auto ratio = static_cast<float>(hero->scaleRatio);
        casting.armatureRatio = Point{ratio, ratio};
    }
    engage(putOnMap(casting));
    // Set before the call below, which does nothing without it. It stays set, so a victory figure
    // that comes later can be hidden too.
    mHasShownPeople = true;
    hideVictoryFigure();
}

void PlotCast::playEffects(const PlotEffect& effect) {
    const Entity* actor = engage(putOnMap(EffectPlot::Record{castingOf(effect), effect.movement}));
    Armature* figure = actor ? actor->armature() : nullptr;
    if (figure == nullptr) return;
    // The id is copied because the handler takes away the very entity that it belongs to.
    figure->setMovementHandler(whileAlive(
        this, [this, id = actor->entityId](Armature&, MovementEvent event, const std::string&) {
            if (event == MovementEvent::Complete) removeEntity(id);
        }));
    figure->play(effect.movement, effect.loop ? Armature::Loop::Forever : Armature::Loop::Once, 0);
    if (Bone* bone = figure->bone("dagu")) {
        Sprite* icon = bone->replaceDisplay("res/icon/pro/11.png");
        // The picture put on the bone here is only a holder. It stays hidden until addIconOnEntity
        // names a real one.
        icon->setVisible(false);
        mIcons[actor->entityId] = icon;
    }
}

void PlotCast::removeEntity(const std::string& entityId) {
    if (MapScene* map = the<SceneMgr>().getMap()) map->stage().removeEntity(entityId);
    std::erase(rolePool, entityId);
}

void PlotCast::moveEntity(const PlotMove& move, double seconds) {
    Entity* actor = the<SceneMgr>().getEntity(move.entity);
    if (actor == nullptr) return;
    actor->setDirection(move.facing == PlotMove::FacingIs::right ? 1 : -1);
    actor->fixDirection();
    play(*actor, move.movement);
    const Point goal{static_cast<float>(move.x), static_cast<float>(move.y)};
    // Without this the old movement would go on pulling towards its own goal beside the new one.
    actor->stopAction(PlotMoveTag);
    actor->runAction(act::together(act::moveTo(seconds, goal),
                                   act::scaleTo(seconds, static_cast<float>(move.scale))),
                     PlotMoveTag);
}

void PlotCast::playAction(const PlotAction& action, std::function<void()> onCue) {
    const Entity* actor = the<SceneMgr>().getEntity(action.entity);
    Armature* figure = actor ? actor->armature() : nullptr;
    if (figure == nullptr) return;
    play(*actor, action.movement);
    // Frame 0 lets the movement run; any other number holds the figure at that frame.
    if (action.frame != 0) figure->standAtFrame(action.frame);
    // Takes the place of the handler from playEffects: an effect that gets such an order no longer
    // leaves at its end, but waits for removeEntity or dismiss.
    figure->setMovementHandler([](Armature&, MovementEvent, const std::string&) {});
    figure->setFrameHandler(
        whileAlive(this, [onCue = std::move(onCue)](Armature&, const FrameEvent& event) {
            if (event.text == "specialPlay") onCue();
        }));
}

void PlotCast::addIconOnEntity(const PlotIcon& icon) {
    const auto found = mIcons.find(icon.entity);
    // An effect that has left keeps its entry here, but the weak pointer in it is empty.
    if (found == mIcons.end() || !found->second) return;
    const std::string picture = plotIconPath(icon.picture);
    // An empty path means that no picture is wanted, and the last one is hidden, not cleared.
    found->second->setVisible(!picture.empty());
    if (!picture.empty()) found->second->setPicture(picture);
}

void PlotCast::hideVictoryFigure() const {
    if (mHasShownPeople) showVictoryFigure(false);
}

void PlotCast::dismiss() {
    // The list is taken out first, because removeEntity erases from rolePool while this loop runs.
    for (const std::string& entityId : std::exchange(rolePool, {})) {
        // What has left the map is drawn once more, and the real ones are back by then.
        if (Entity* actor = the<SceneMgr>().getEntity(entityId)) actor->setAllVisible(false);
        removeEntity(entityId);
    }
    showVictoryFigure(true);
}

}  // namespace game
