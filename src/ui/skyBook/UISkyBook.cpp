/*
 * Holds the three pages of the book behind one group of tabs. All pages are built on entering, and
 * refresh passes to the one that is open. A soul chosen on the demons page leads out of the book
 * to a level where it can be won.
 */
#include "src/ui/skyBook/UISkyBook.h"

#include <algorithm>

#include "src/state/copies/CacheFuben.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/UIFunctionEntry.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/story/FindWay.h"

namespace game {

using namespace engine;

void UISkyBook::onEnter() {
    constexpr Color IdlePage{186, 121, 1};
    UIBase::onEnter();
    whenTapped("btn_close", [this] { close(); });
    offer(*widget("btn_close"), mShowsClose);
    mPen.emplace(*widget("Panel_MiaoBiPage"));
    mDemons.emplace(*widget("Panel_BaiYaoPage"), [this](const SoulRow& soul) { gotoGetHun(soul); });
    mRefining.emplace(*widget("Panel_LianYaoPage"), *widget("img_selectCell"));
    // The tabs stand in the order of the Page enum, as its values serve both to choose a tab and
    // to tell in refresh which one is open.
    mPages.emplace(root,
                   std::vector<TabGroup::Tab>{{"btn_miaobi", "Panel_MiaoBiPage"},
                                              {"btn_baiyao", "Panel_BaiYaoPage"},
                                              {"btn_lianyao", "Panel_LianYaoPage"}},
                   nullptr, IdlePage);
    mPages->choose(Pen);
    tellGuide();
}

void UISkyBook::refresh() {
    switch (mPages->current()) {
        case Pen: return mPen->refresh();
        case Demons: return mDemons->refresh();
        case Refining: return mRefining->refresh();
    }
}

void UISkyBook::gotoGetHun(const SoulRow& soul) {
    UIFunctionEntry* const container = the<UIMgr>().get<UIFunctionEntry>();
    if (container == nullptr) return;
    // The first level in the soul's own order that the role has passed is taken. If there is none,
    // the player gets a notice and both windows stay open.
    const auto level = std::ranges::find_if(
        soul.map, [](int levelId) { return the<CacheFuben>().isPassedFuBen(levelId); });
    if (level == soul.map.end()) {
        return showNotice("当前没有通过有此魂的关卡", LongTip);
    }
    close();
    container->close();
    FindWay::findFuben(*level);
}

}  // namespace game
