#include "src/ui/hud/town/UIExpBar.h"

#include <optional>

#include "engine/widget/LoadingBar.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

/// Percentage points a second.
constexpr double SCROLL_UNIT_TIME = 50;

std::optional<std::int64_t> expAtEndOf(int profession, int level) {
    for (const PlayerLevRow& row : the<Tables>().TB_player_lev) {
        if (row.profession == profession && row.lv == level) return row.up_exp;
    }
    return std::nullopt;
}

}  // namespace

UIExpBar::UIExpBar() : HudPanel("res/ui/UIExpBar/UIExpBar.json") {
    updateExp(true);
}

void UIExpBar::updateExp(bool isInstant) {
    const DTRole& role = the<DTRole>();
    const auto begin = expAtEndOf(role.profession, role.mLevel - 1);
    const auto end = expAtEndOf(role.profession, role.mLevel);
    if (!begin || !end) return;
    const std::int64_t gained = role.exp - *begin;
    const std::int64_t span = *end - *begin;
    setText(root, "ExpNumber", std::to_string(gained) + "/" + std::to_string(span));

    const double percent = percentOf(static_cast<double>(gained), static_cast<double>(span));
    if (isInstant) return mRoller.set(percent);
    if (percent < mRoller.value()) mRoller.set(0);
    mRoller.rollTo(percent, SCROLL_UNIT_TIME);
}

void UIExpBar::showPercent(double percent) {
    widget<LoadingBar>("ExpProgressBar")->setPercent(static_cast<float>(percent));
    widget("FrontExp")->setVisible(percent > 0);
    widget("BackExp")->setVisible(percent >= 100);
}

}  // namespace game
