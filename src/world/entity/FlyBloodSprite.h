#pragma once

#include <memory>

#include "engine/scene/Node.h"
#include "src/base/Parabola.h"

namespace game {

/// The number of a hit, thrown from the victim on an arc the way the attacker faces. The node stays
/// near the origin of the ground layer and carries the label, which has its own place.
class FlyBloodSprite : public engine::Node, private Parabola::Hopper {
public:
    static constexpr double FLYTIME = 0.8;

    FlyBloodSprite(std::shared_ptr<engine::Node> label, bool isToTheLeft);

    void startParabola();
    /// One step of the flight. When it has landed or its time is up, it fades and removes itself.
    void update(double seconds);

private:
    void playParabolaEnd() override;

    Parabola mParabola;
    int mSense;
    double mFlown = 0;
    bool mIsEnding = false;
};

}  // namespace game
