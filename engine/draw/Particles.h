#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Animated.h"
#include "engine/scene/Node.h"

namespace engine {

/// How particles are thrown, from a small JSON file. Two numbers in a list are the bounds that each
/// particle draws its own value from; one number is the same for all.
///
///     {"texture": "res/particle/spark.png", "rate": 40, "most": 100, "seconds": 0,
///      "life": [0.4, 0.9], "area": [60, 10], "angle": [-30, 30], "speed": [80, 140],
///      "gravity": [0, -200], "size": [12, 20], "endSize": 4, "spin": [-90, 90],
///      "color": "ffd080", "endColor": "ff4000", "opacity": 255, "endOpacity": 0,
///      "blend": "additive", "position": "free"}
///
/// Angles count clockwise from straight up. `seconds` 0 throws for ever.
struct ParticleStyle;

/// Throws particles from its place while it is in the running scene. They have no movements and
/// never report an end. Chance comes from a source of its own.
class ParticleNode : public Node, private Animated {
public:
    /// A missing or broken file is logged and throws nothing.
    explicit ParticleNode(const std::string& path);
    ~ParticleNode() override;

    /// Free: particles stay where they were thrown while the node moves on. Grouped: they move with
    /// it.
    enum class PositionKind { Free, Grouped };
    void setPositionKind(PositionKind kind) { mKind = kind; }
    PositionKind positionKind() const { return mKind; }
    int count() const { return static_cast<int>(mParticles.size()); }

    void draw(Renderer& renderer) override;

protected:
    void onEnter() override { beginAnimation(); }
    void onExit() override { endAnimation(); }

private:
    struct Particle {
        Point place;
        Point speed;
        float age;
        float life;
        float size;
        float endSize;
        float angle;
        float spin;
    };
    void advance(double seconds) override;
    void add(const Transform& start);
    float within(Point bounds);
    /// From this node to where free particles lie: the map layer the node stands on, or the scene.
    Transform toGround() const;

    std::shared_ptr<const ParticleStyle> mStyle;
    PositionKind mKind = PositionKind::Free;
    std::vector<Particle> mParticles;
    Random mRandom;
    float mOwed = 0;
    float mSeconds = 0;
};

}  // namespace engine
