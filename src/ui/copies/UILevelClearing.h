#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The result of a cleared copy: a stamp, then the grade, whose frame events roll up the time and
/// the gains one after the other and at last bring the button that leads out. The screen has no
/// close of its own; it ends with the scene.
class UILevelClearing : public UIBase {
public:
    UILevelClearing();

    /// 1, the best, to 4: dying costs one, more than three minutes two.
    static int gradeOf(const Settlement& result);

protected:
    void onEnter() override;

private:
    struct Roll {
        /// Hears how far it has come, from 0 to exactly 1.
        std::function<void(double progress)> show;
        double seconds = 0;
    };

    void showGrade();
    /// Each of the grade's frame events counts once.
    void onCue(const std::string& cue);
    void startRoll(std::function<void(double progress)> show);
    void advanceRolls(double seconds);
    void showTime(double progress);
    void showAmount(const char* label, std::int64_t amount, double progress);
    void showDeaths(double progress);
    void showRewardList();
    void openGifts();

    const std::optional<Settlement> mResult;
    std::set<std::string> mCues;
    std::vector<Roll> mRolls;
    /// A tap has asked for the end of a roll.
    bool mIsSkipped = false;
    engine::Random mFlicker;
};

}  // namespace game
