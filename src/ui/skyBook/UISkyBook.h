#pragma once

#include <optional>

#include "src/ui/skyBook/DemonsPage.h"
#include "src/ui/skyBook/PenPage.h"
#include "src/ui/skyBook/RefiningPage.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The sky book, of three pages: the story so far, the souls of the hundred demons, and the
/// formulas that refine them. Turning to a page does not draw it anew, and neither does anything
/// that the server tells.
class UISkyBook : public UIBase {
public:
    /// Without `showClose` it has no button that closes it: that is left to whatever holds it.
    explicit UISkyBook(const engine::Value& showClose = {}) : mShowsClose(showClose.flag()) {}

    /// Draws the open page anew, from its first entry.
    void refresh();

protected:
    void onEnter() override;

private:
    enum Page { Pen, Demons, Refining };

    void gotoGetHun(const SoulRow& soul);

    const bool mShowsClose;
    std::optional<TabGroup> mPages;
    std::optional<PenPage> mPen;
    std::optional<DemonsPage> mDemons;
    std::optional<RefiningPage> mRefining;
};

}  // namespace game
