#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/Node.h"

namespace engine {
class Texture;
}

namespace game {

class Entity;

/// A ribbon that streams from the bone "ribbonbind_bone" of its wearer, sways and fades behind him.
/// It is added to the ground, where what it has drawn stays as he goes on, and takes the tint that
/// it is given.
class RibbonAction : public engine::Node {
public:
    struct Knot {
        engine::Point place;
        double age = 0;
    };

    RibbonAction(Entity& wearer, float width, engine::Color color, const std::string& picture);

    /// What was hidden by force is only shown by force.
    void show(bool isForced = false);
    void hide(bool isForced = false);
    /// Hides it if that skill is one of the knife's chases.
    void checkSkill(std::string_view skillId);

    /// The newest last.
    const std::deque<Knot>& knots() const { return mKnots; }
    void draw(engine::Renderer& renderer) override;

private:
    void update(double seconds);
    /// None when the wearer is gone or has no such bone.
    std::optional<engine::Point> bonePlace() const;
    float sway(float rise, double seconds);
    /// From a knot to the edge of the ribbon.
    engine::Point halfWidthAt(std::size_t knot) const;

    engine::Weak<Entity> mWearer;
    float mWidth;
    std::shared_ptr<engine::Texture> mTexture;
    bool mIsHiddenByForce = false;
    std::deque<Knot> mKnots;
    std::optional<float> mLastHeight;
    double mTime = 0;
    double mAngle = 0;
};

}  // namespace game
