/*
 * Works out how much of the present level is done and hands the percentage to a Roller, which
 * passes its values on to showPercent. The constructor sets the bar at once; later changes of the
 * role roll it.
 */
#include "src/ui/hud/town/UIExpBar.h"

#include "engine/widget/LoadingBar.h"
#include "src/base/NotifyMgr.h"
#include "src/rules/growth/Experience.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

/// Percentage points a second.
constexpr double SCROLL_UNIT_TIME = 50;

}  // namespace

UIExpBar::UIExpBar() : HudPanel("res/ui/UIExpBar/UIExpBar.json") {
    updateExp(true);
    the<NotifyMgr>().reg(DTRole::CHANGED, callback<&UIExpBar::onRoleChanged>(this));
}

void UIExpBar::updateExp(bool isInstant) {
    const DTRole& role = the<DTRole>();
    const auto begin = experienceAtEndOf(role.profession, role.mLevel - 1);
    const auto end = experienceAtEndOf(role.profession, role.mLevel);
    if (!begin || !end) return;
    // With level ends at 100 and 250 and 160 gained in all, this shows 60 of 150, or 40 percent.
    const std::int64_t span = *end - *begin;
    // At the last level it goes on growing.
    const std::int64_t gained = std::min(role.exp - *begin, span);
    setText(root, "ExpNumber", fractionText(gained, span));

    const double percent = percentOf(static_cast<double>(gained), static_cast<double>(span));
    if (isInstant) return mRoller.set(percent);
    // Less than before means a new level: from 90 to 10 the bar starts at 0 and does not run
    // backwards.
    if (percent < mRoller.value()) mRoller.set(0);
    mRoller.rollTo(percent, SCROLL_UNIT_TIME);
}

void UIExpBar::showPercent(double percent) {
    widget<LoadingBar>("ExpProgressBar")->setPercent(static_cast<float>(percent));
    widget("FrontExp")->setVisible(percent > 0);
    widget("BackExp")->setVisible(percent >= 100);
}

}  // namespace game
