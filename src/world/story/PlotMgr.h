#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/world/resources/FigureLoan.h"
#include "src/world/role/Minds.h"

namespace game {

/// Finds the cut-scene that is due, and holds the world while it plays: nobody is seen, thinks or
/// arrives. The screen "Plot" plays the rows and reports the end.
///
/// Cut-scenes belong to the scene that asked for them. One that is due while another plays waits
/// for its turn, and a change of scene drops them all together with what they held.
///
/// One counts as seen when it begins, so that none that fails is tried for ever.
class PlotMgr : public Plots, public engine::Owner {
public:
    void registerMsg();

    bool hasOpenPlot(int sceneId, const std::string& kind,
                     std::function<void()> onEnd = {}) override;
    std::vector<std::string> openingCastOf(int sceneId) const override;
    bool isPlayState() const override { return !mPlays.empty(); }
    void dropPlots() override;
    /// Drops them at a logout, which means a lost line in a cut-scene: they are due again.
    void breakOffPlots();

    /// Names the play that runs; the number is never used again.
    int playNumber() const { return mPlayNumber; }
    /// It is over: the scene goes on with what has waited for it.
    void endPlay();
    /// While they are hidden, nobody thinks.
    void showAllEntities(bool areShown);

    /// The picture of somebody who speaks, "-1" for the hero; empty when there is none.
    static std::string getHalfIconPath(const std::string& npcId);

    /// False finds no cut-scene anywhere. For tests that are about something else.
    bool isEnabled = true;

private:
    struct Play {
        int plotId;
        std::string plotType;
        std::function<void()> onEnd;
        /// Under this it is noted as seen.
        std::string key;
    };

    void onLevelsPassed();

    /// Whether it may play now. One that plays once is noted as seen.
    bool takeTurn(int sceneId, const std::string& kind, int plotId) const;
    void plotPlay();

    /// The first one runs.
    std::deque<Play> mPlays;
    int mPlayNumber = 0;
    /// The role had passed this scene before it came in, maybe on another device.
    bool mIsSceneBehind = false;
    Minds::Hold mQuiet;
    /// Those that only the play needs.
    std::optional<FigureLoan> mFigures;
};

}  // namespace game
