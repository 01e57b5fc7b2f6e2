/*
 * Compares what the cast of the coming scene needs with what is held, releases the rest and loads
 * what is missing. startProcess runs letGo first, then preloads sounds and pictures and passes the
 * missing armatures to asynLoadArmatures. From there loadMore keeps a few files under way, and
 * each arrival reports progress and calls it again. A load whose turn no longer equals mTurn stops
 * reporting and begins nothing more.
 */
#include "src/world/resources/SwitchSceneDataMgr.h"

#include <algorithm>

#include "engine/armature/ArmatureCache.h"
#include "engine/base/Errors.h"
#include "engine/draw/TextureCache.h"
#include "src/tables/Tables.h"
#include "src/world/resources/Figures.h"
#include "src/world/resources/SoundMgr.h"

namespace game {

using namespace engine;

namespace {

/// One more than are read side by side, so that no thread waits for the next step.
constexpr std::size_t MostUnderWay = 4;

const ArmatureRow& armatureRow(const std::string& id) {
    const ArmatureRow* row = the<Tables>().TB_armature.find(id);
    check(row != nullptr, "骨骼表找不到id:" + id);
    return *row;
}

bool contains(const std::vector<std::string>& list, const std::string& id) {
    return std::find(list.begin(), list.end(), id) != list.end();
}

}  // namespace

// Shared by the callbacks of one asynLoadArmatures call. The ids stay unchanged once loading has
// begun, and begun runs ahead of arrived by the files under way.
struct SwitchSceneDataMgr::Load {
    std::vector<std::string> ids;
    Progress progress;
    std::vector<std::string> loaded;
    std::size_t begun = 0;
    std::size_t arrived = 0;
    int turn = 0;
};

void SwitchSceneDataMgr::init() {
    cancel();
    mCast = {};
    mPictures.clear();
    // A copy, because releaseArmatures erases from loadedArmatureIds while it walks the list it is
    // given.
    releaseArmatures(std::vector(loadedArmatureIds));
}

SceneResources SwitchSceneDataMgr::letGo() {
    SceneResources wanted(mCast);
    std::vector<std::string> unwanted;
    for (const std::string& id : loadedArmatureIds) {
        if (!contains(wanted.armatures(), id)) unwanted.push_back(id);
    }
    the<SoundMgr>().removeSoundFile(wanted.sounds());
    releaseArmatures(unwanted);
    the<FigureFiles>().releaseAll();
    std::erase_if(mPictures,
                  [&](const auto& held) { return !wanted.pictures().contains(held.first); });
    // Comes last, because what is still held outlasts a purge: armatures, figure files and
    // pictures have to be let go first.
    the<TextureCache>().purge();
    return wanted;
}

void SwitchSceneDataMgr::startProcess(std::function<void(double)> progress) {
    cancel();
    const SceneResources wanted = letGo();
    the<SoundMgr>().addSoundFile(wanted.sounds());
    for (const std::string& path : wanted.pictures()) {
        if (!mPictures.contains(path)) mPictures[path] = the<TextureCache>().preload(path);
    }
    std::vector<std::string> missing;
    for (const std::string& id : wanted.armatures()) {
        if (!isLoaded(id)) missing.push_back(id);
    }
    asynLoadArmatures(std::move(missing), [progress = std::move(progress)](
                                              double percent, const auto&) { progress(percent); });
}

void SwitchSceneDataMgr::asynLoadArmatures(std::vector<std::string> ids, Progress progress) {
    const auto load = std::make_shared<Load>();
    load->ids = std::move(ids);
    load->progress = std::move(progress);
    load->turn = mTurn;
    // An empty list is finished at once with 100, and loadMore then finds nothing to begin.
    load->progress(load->ids.empty() ? 100 : 0, load->loaded);
    loadMore(load);
}

void SwitchSceneDataMgr::loadMore(const std::shared_ptr<Load>& load) {
    const auto done = [this, load] {
        if (load->turn != mTurn) return;
        ++load->arrived;
        const double share =
            static_cast<double>(load->arrived) / static_cast<double>(load->ids.size());
        load->progress(load->arrived == load->ids.size() ? 100 : share * 100, load->loaded);
        loadMore(load);
    };
    // With six ids the first four begin together; the first arrival reports about 16.7 and lets
    // the fifth begin. The turn is asked again each time round, since done runs the progress
    // callback, which may cancel.
    while (load->turn == mTurn && load->begun < load->ids.size() &&
           load->begun < load->arrived + MostUnderWay) {
        const std::string& id = load->ids[load->begun++];
        if (isLoaded(id)) {
            done();
            continue;
        }
        if (!mBeingLoaded.contains(id)) load->loaded.push_back(id);
        loadOne(id, done);
    }
}

void SwitchSceneDataMgr::loadOne(const std::string& id, std::function<void()> done) {
    const std::string& file = armatureRow(id).armatureFile;
    auto& waiting = mBeingLoaded[id];
    waiting.push_back(std::move(done));
    // The first to ask starts the read; later ones only join the list and are called when the same
    // file arrives.
    if (waiting.size() > 1) return;
    const auto arrive = [this, id] {
        loadedArmatureIds.push_back(id);
        // Taken out of the map before anyone is called, because a callback may go on to loadOne
        // and change mBeingLoaded.
        const auto waited = mBeingLoaded.extract(id);
        for (const auto& goOn : waited.mapped()) goOn();
    };
    the<ArmatureCache>().addInBackground(file, whileAlive(this, arrive));
}

void SwitchSceneDataMgr::releaseArmatures(const std::vector<std::string>& ids) {
    for (const std::string& id : ids) {
        // A swap may have been quicker than whoever loaded it.
        if (std::erase(loadedArmatureIds, id) == 0) continue;
        the<ArmatureCache>().remove(armatureRow(id).armatureFile);
    }
}

bool SwitchSceneDataMgr::isLoaded(const std::string& id) const {
    return contains(loadedArmatureIds, id);
}

}  // namespace game
