// The actions of Actions.h that bend the progress of another one.

#include <cmath>
#include <numbers>
#include <utility>

#include "engine/scene/Actions.h"

namespace engine {
namespace {

// Wraps an action and passes its start, stop and progress on, with the progress sent through a
// curve first. It lasts as long as the inner action.
class Ease : public Action {
public:
    using Curve = std::function<float(float)>;

    // The inner action must not be null. Its duration is read before the move, because the base
    // class is initialised ahead of the members.
    Ease(ActionPtr inner, Curve curve)
        : Action(inner->duration()), mInner(std::move(inner)), mCurve(std::move(curve)) {}

    void start(Node& node) override {
        Action::start(node);
        mInner->start(node);
    }

    void stop() override {
        Action::stop();
        mInner->stop();
    }

    // The end bypasses the curve, so the inner action finishes at exactly 1. elasticOut(1), for
    // one, would give about 1.0005.
    void update(float progress) override { mInner->update(progress == 1 ? 1 : mCurve(progress)); }

private:
    ActionPtr mInner;
    Curve mCurve;
};

// Four parabolas, each resting on the floor where the next begins.
float bounceOut(float t) {
    // Steepness is Part squared, so the first arc reaches 1 at t = 1 / 2.75. The second dips to
    // 0.75 and is back at 0.25 + 0.75 = 1 when t = 2 / 2.75.
    constexpr float Steepness = 7.5625f, Part = 2.75f;
    const auto arc = [t](float centre, float floor) {
        const float aside = t - centre / Part;
        return Steepness * aside * aside + floor;
    };
    if (t < 1 / Part) return arc(0, 0);
    if (t < 2 / Part) return arc(1.5f, 0.75f);
    if (t < 2.5f / Part) return arc(2.25f, 0.9375f);
    return arc(2.625f, 0.984375f);
}

// Starts at 0 and ends at 1, but passes its goal on the way, with a peak of about 1.1 near t =
// 0.58.
float backOut(float t) {
    constexpr float Overshoot = 1.70158f;
    t -= 1;
    return t * t * ((Overshoot + 1) * t + Overshoot) + 1;
}

float elasticOut(float t) {
    constexpr float Period = 0.3f;
    if (t == 0) return 0;
    const float angle = (t - Period / 4) * 2 * std::numbers::pi_v<float> / Period;
    return std::pow(2.0f, -10 * t) * std::sin(angle) + 1;
}

}  // namespace

namespace act {

// With a rate of 2, half the time gives 0.25 here and about 0.71 in easeOut.
ActionPtr easeIn(ActionPtr action, float rate) {
    return std::make_shared<Ease>(std::move(action), [rate](float t) { return std::pow(t, rate); });
}

ActionPtr easeOut(ActionPtr action, float rate) {
    return std::make_shared<Ease>(std::move(action),
                                  [rate](float t) { return std::pow(t, 1 / rate); });
}

ActionPtr easeBackOut(ActionPtr action) {
    return std::make_shared<Ease>(std::move(action), backOut);
}

ActionPtr easeBounceOut(ActionPtr action) {
    return std::make_shared<Ease>(std::move(action), bounceOut);
}

ActionPtr easeElasticOut(ActionPtr action) {
    return std::make_shared<Ease>(std::move(action), elasticOut);
}

}  // namespace act
}  // namespace engine
