#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "src/world/resources/SceneResources.h"

namespace engine {
class Texture;
}

namespace game {

/// Swaps figures and sounds between two scenes: what the next one needs is loaded in its order, a
/// few files at a time, and nothing else stays. What both need is kept.
class SwitchSceneDataMgr : public engine::Owner {
public:
    using Progress = std::function<void(double percent, const std::vector<std::string>& loaded)>;

    void init();
    /// The scene that is being entered.
    void setCast(SceneCast cast) { mCast = std::move(cast); }

    /// Lets go of all that the scene of `setCast` does without, and gives what it needs. To be
    /// called as soon as the old scene has gone, so that both never fill the memory together.
    SceneResources letGo();
    /// The swap for the scene of `setCast`. Reports 100 once, at its end.
    void startProcess(std::function<void(double percent)> progress);
    /// Ends every load where it is, without a further report: its scene is gone.
    void cancel() { ++mTurn; }

    /// Loads what is not held yet and reports after each; `loaded` are the ones this call has
    /// loaded.
    void asynLoadArmatures(std::vector<std::string> ids, Progress progress);
    void releaseArmatures(const std::vector<std::string>& ids);
    bool isLoaded(const std::string& id) const;

private:
    struct Load;
    void loadMore(const std::shared_ptr<Load>& load);
    void loadOne(const std::string& id, std::function<void()> done);

    SceneCast mCast;
    std::vector<std::string> loadedArmatureIds;
    /// Who waits for each figure that is on its way.
    std::map<std::string, std::vector<std::function<void()>>> mBeingLoaded;
    /// Held by path, so that they outlast every purge until the next swap.
    std::map<std::string, std::shared_ptr<engine::Texture>> mPictures;
    int mTurn = 0;
};

}  // namespace game
