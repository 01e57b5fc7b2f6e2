#pragma once

#include <functional>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/scene/Scheduler.h"

namespace game {

class Element;

/// Flies an element into somebody's chest in a swinging curve: it starts from rest the way its
/// lower end points, gets faster and faster, and can only turn by so much for each point it flies.
class RotateFollowAction {
public:
    /// `onGet` is called once, when it has arrived.
    RotateFollowAction(Element& element, std::string followEntityId, std::function<void()> onGet);

    /// Does nothing while it flies, or when that one is not there. Should he leave, it stops.
    void start();
    void stop() { mUpdate.stop(); }

private:
    void followUpdate(double seconds);
    void fixAngle(engine::Point way, double mostDegrees);
    void fixPosition(double distance);

    Element& mElement;
    const std::string mFollowEntityId;
    const std::function<void()> mOnGet;
    double mSpeed = 0;
    /// Degrees clockwise from straight up.
    double mHeading = 0;
    engine::Timer mUpdate;
};

}  // namespace game
