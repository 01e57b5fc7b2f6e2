#pragma once

#include <optional>
#include <string>

#include "engine/scene/Node.h"

namespace game {

class Stage;

/// Decides which part of a map the window shows, by moving the node of its layers. It holds one
/// point at `gPlayerCenter` as far as the map's edges allow: that of an entity, a fixed one, or one
/// that glides to either.
class SceneCamera {
public:
    /// The map reaches from `corner`, its lower left, to the size of `layers`. Both outlive the
    /// camera.
    SceneCamera(engine::Node& layers, const Stage& stage, engine::Point startPoint,
                engine::Point corner)
        : mLayers(layers), mStage(stage), mStartPoint(startPoint), mCorner(corner) {}

    /// Glides to the entity in so many seconds, and follows it for as long as it is there.
    void bindView(const std::string& entityId, double seconds = 0);
    /// Glides there and rests.
    void bindViewToPoint(engine::Point point, double seconds = 0);
    /// Rests where it is.
    void unbindView();
    /// One step.
    void checkBindView(double seconds);

    /// Shows the target at `gPlayerCenter`. A part that is `Unchanged` leaves its axis alone.
    void viewAt(engine::Point target);
    static constexpr float Unchanged = -1;
    /// How far the layers are moved across to show `x` in the middle, or as near as the map allows.
    float offsetFor(float x) const;
    /// The part of the ground that is on the screen.
    engine::Rect view() const;

    /// Throws the parent of the layers by so much and lets it spring back, in place of any shake
    /// that is under way.
    void playEffectShack(float x, float y, float seconds);

private:
    void glide(double seconds);
    void follow();
    void place(engine::Point point);
    std::optional<engine::Point> positionOfFollowed() const;

    engine::Node& mLayers;
    const Stage& mStage;
    const engine::Point mStartPoint;
    const engine::Point mCorner;

    std::string bindViewEntityId;
    /// What is left of a glide, and where it ends.
    std::optional<double> bindViewDuration;
    std::optional<engine::Point> bindViewFinalPoint;
    std::optional<engine::Point> bindViewPoint;
};

}  // namespace game
