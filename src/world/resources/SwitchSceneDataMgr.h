#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "src/world/resources/SceneResources.h"

namespace game {

/// Swaps figures and sounds between two scenes: what the next one needs is loaded, one file at a
/// time, and nothing else stays. What both need is kept.
class SwitchSceneDataMgr : public engine::Owner {
public:
    using Progress = std::function<void(double percent, const std::vector<std::string>& loaded)>;

    void init();
    /// The scene that is being entered.
    void setCast(SceneCast cast) { mCast = std::move(cast); }
    bool isCurrentSceneFightType() const;

    /// The swap for the scene of `setCast`. Reports 100 once, at its end; a later swap or `cancel`
    /// ends this one.
    void startProcess(std::function<void(double percent)> progress);
    void cancel();

    /// Loads what is not held yet and reports after each; `loaded` are the ones this call has
    /// loaded.
    void asynLoadArmatures(std::vector<std::string> ids, Progress progress);
    void releaseArmatures(const std::vector<std::string>& ids);

private:
    struct Load;
    void start(const std::shared_ptr<Load>& load);
    void loadNext(const std::shared_ptr<Load>& load);

    SceneCast mCast;
    std::vector<std::string> loadedArmatureIds;
    std::shared_ptr<Load> mSwap;
};

}  // namespace game
