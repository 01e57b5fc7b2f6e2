#pragma once

#include <map>
#include <set>
#include <string>

#include "src/ui/stack/UIBase.h"
#include "src/world/story/PlotCast.h"

namespace game {

class PlotDialogue;
struct PlotBubble;
struct PlotRow;

/// Plays the cut-scene that `PlotMgr` has found: a chain of rows, each an action and a wait, at
/// most one a step. It takes every touch, and a touch ends the wait of a row that allows it.
///
/// However the screen goes, the cut-scene ends with it and lets go of the scene.
class Plot : public UIBase {
public:
    /// Takes the id of the first row.
    explicit Plot(const engine::Value& firstRow);

    /// The comic pages have been read.
    void resumeRows();

protected:
    void onEnter() override;
    void onExit() override;
    bool onTouch(const engine::Touch& touch) override;

private:
    using Action = void (*)(Plot& plot, const PlotRow& row);
    /// All that a row can ask for, by its word.
    static const std::map<std::string, Action>& actions();

    void update(double seconds);
    /// Not once it has ended, or was dropped with its scene.
    bool isPlaying() const;
    void endPlay();
    void onDebugKey(char key);

    /// Opened by the first row that needs it.
    PlotDialogue& overlay();
    void onSpecialPlay();
    void bublle(const PlotBubble& bubble);
    void playCartoon(const PlotRow& row);
    void addRenderTexture();
    void changerRenderTexture();

    const int mPlayNumber;
    int plotindex;
    std::set<int> mPlayed;
    double intervalTime = 0;
    /// Seconds until a touch counts again, so that one tap skips one row.
    double mTouchLock;
    bool isSkip = false;
    bool pauseUpdate = false;
    PlotCast mCast;
    engine::Weak<engine::Node> mWhiteLayer;
    int touming = 255;
};

}  // namespace game
