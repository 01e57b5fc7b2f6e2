#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Animated.h"
#include "engine/scene/Node.h"
#include "engine/scene/Renderer.h"

namespace engine {

struct ParticleStyle;

/// Throws particles from its place while it is in the running scene; docs/effects.md tells how its
/// files are written. Has no movements and never reports an end. Chance comes from a source of its
/// own.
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
    float mOwed = 0;
    float mSeconds = 0;
};

}  // namespace engine
