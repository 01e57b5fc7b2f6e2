/*
 * Picks a tip and a background at random on entering, then shows the progress that it is told.
 */
#include "src/ui/stack/UILoading.h"

#include <cmath>

#include "engine/base/Random.h"
#include "src/base/NodeHelpers.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

void UILoading::onEnter() {
    UIBase::onEnter();
    setPercentFunc(0);
    const auto& tips = the<Tables>().TB_loadingtips;
    // Ids are drawn from 1 to the number of rows; when no row has that id, the layout keeps its
    // own text.
    if (const auto* tip = tips.find(the<Random>().whole(1, tips.size()))) {
        widget<Text>("lb_tip")->setText("小提示：" + tip->loading_tips);
    }
    const auto& logos = the<Tables>().TB_loadinglogo;
    if (const auto* logo = logos.find(the<Random>().whole(1, logos.size()))) {
        widget<Picture>("load_bg")->setPicture("res/ui/UILoading/" + logo->p_name + ".jpg");
        widget("fontLogo")->setPosition(logo->logo_offset);
    }
}

void UILoading::setPercentFunc(double percent) {
    if (root == nullptr) return;
    widget<LoadingBar>("load_loadingBar")->setPercent(static_cast<float>(percent));
    // Rounded down, so 99.9 still reads 99% and 100% appears only at the end.
    const int whole = static_cast<int>(std::floor(percent));
    widget<Text>("load_label")->setText("很用力的加载中（" + std::to_string(whole) + "%）......");
}

void UILoading::playHealthNoticeShow() {
    Widget* notice = widget("lab_healthNotice");
    // At 200 units a second, a notice 300 wide travels 800 to the left in 4 seconds.
    const float way = notice->contentSize().width + 500;
    notice->runAction(act::moveBy(way / 200, {-way, 0}));
}

}  // namespace game
