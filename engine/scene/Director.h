#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/base/LiveList.h"
#include "engine/base/Services.h"
#include "engine/scene/Animated.h"
#include "engine/scene/Node.h"

namespace engine {

/// The root of what is shown. Its content box is the design area.
class Scene : public Node {
public:
    Scene();
};

/// Runs the game in steps of a fixed length, whatever the display does, and holds the scene that is
/// shown. Everything the engine does to the game in a step happens here, in one order:
/// entry of a new scene; posted work, which is finished background work, queued removals and input;
/// scheduler; actions; armatures; node updates by priority. Drawing follows when it is due.
class Director {
public:
    static constexpr double StepSeconds = 0.025;
    static constexpr Size DesignSize = {1136, 640};

    Director();
    ~Director();

    /// Shows `scene` instead of the running one. It is the current scene at once and what is added
    /// to it from now on enters inside the add call; the scene itself enters with the next step.
    /// The old scene exits now and is cleaned up once the asking callback has returned.
    void show(std::shared_ptr<Scene> scene);
    Scene* scene() const { return mScene.get(); }
    /// Whether the current scene has yet to enter.
    bool isSceneWaiting() const { return mSceneWaits; }

    /// One step of the game.
    void step();
    /// As many steps as fit into `seconds`.
    void run(double seconds);
    /// Steps due after `realSeconds` more of real time; after a stall a few at most.
    void advance(double realSeconds);
    std::int64_t stepCount() const { return mSteps; }

    /// Multiplies the seconds of timers, updates, actions and armatures, not the number of steps.
    double timeScale() const { return mTimeScale; }
    void setTimeScale(double scale) { mTimeScale = scale; }

    /// Runs `work` on the game thread in the next step. The only call that other threads may make.
    void post(std::function<void()> work);

    /// Ends the main loop after this step.
    void end() { mEnded = true; }
    bool hasEnded() const { return mEnded; }

private:
    friend class Animated;
    friend class Node;

    void runPosted();

    std::shared_ptr<Scene> mScene;
    bool mSceneWaits = false;
    double mTimeScale = 1;
    double mBehind = 0;
    std::int64_t mSteps = 0;
    bool mStepping = false;
    bool mEnded = false;

    LiveList<NodeActions> mActions;
    LiveList<Animated::Entry> mAnimated;
    LiveList<NodeUpdate> mUpdates;

    std::mutex mPostGuard;
    std::vector<std::function<void()>> mPosted;
    std::vector<std::function<void()>> mBeingRun;
};

}  // namespace engine
