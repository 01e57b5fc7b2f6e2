/*
 * Shows the pages one after another, each tap moving on once the hint has appeared. Leaving by any
 * path resumes the Plot screen if there is one, which would otherwise stay paused.
 */
#include "src/ui/story/PlotCartoon.h"

#include "engine/draw/TextureCache.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/story/Plot.h"

namespace game {

using namespace engine;

PlotCartoon::PlotCartoon(std::vector<std::string> pages)
    : UIBase("res/ui/UICartoon.json"), cartoonData(std::move(pages)) {}

void PlotCartoon::onEnter() {
    UIBase::onEnter();
    addCallBackToGUIButton(root, callback<&PlotCartoon::onTap>(this));
    showPage();
}

void PlotCartoon::onExit() {
    if (auto* plot = the<UIMgr>().get<Plot>()) plot->resumeRows();
    UIBase::onExit();
}

void PlotCartoon::showPage() {
    constexpr double LeastSeconds = 1;
    // False after the last page or with an empty list; the picture is then left as it is.
    if (mPage < cartoonData.size()) {
        const TextureFormatScope fullColour;
        widget<Picture>("img_cartoon")
            ->setPicture("res/ui/UICartoon/" + cartoonData[mPage] + ".png");
    }
    Widget* hint = widget("img_tips");
    hint->setVisible(false);
    hint->runAction(act::sequence(act::wait(LeastSeconds), act::show()));
}

void PlotCartoon::onTap() {
    // The hint doubles as the lock: showPage hides it for a second, and taps are ignored
    // meanwhile.
    if (!widget("img_tips")->isVisible()) return;
    if (++mPage >= cartoonData.size()) close();
    showPage();
}

}  // namespace game
