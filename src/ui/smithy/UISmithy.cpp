/*
 * Builds a screen of four tabs over one shared Workbench and passes the news of the caches on to
 * them. onEnter makes the bench first, then the tabs that refer to it, then the tab group, and
 * registers for news last, since the handlers reach into those optionals. Picking a tab goes
 * through showUIByTag, which has the picked one drawn afresh; later changes of items reach it
 * through onItemsChanged.
 */
#include "src/ui/smithy/UISmithy.h"

#include <array>

#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/items/UIBagMoney.h"

namespace game {

using namespace engine;

// Tabs are counted from 1 in the arguments and from 0 inside: tab 3 becomes 2, Compose. Without a
// number from 1 to 4 the first one opens.
UISmithy::UISmithy(const Value& arguments)
    : mHasBackButton(whole(arguments["back"]) != -1),
      mFirstTab(wholeIn(arguments["tab"], 1, TabCount).value_or(1) - 1) {}

void UISmithy::onEnter() {
    UIBase::onEnter();
    if (!the<DTRole>().isBodyGridEmpty()) {
        tellGuide();
    } else {
        the<NewGuideMgr>().breakGuideAndSend();
    }
    UIBagMoney::addTo(*this);
    whenTapped("BtnBack", [this] { close(); });
    widget("BtnBack")->setVisible(mHasBackButton);
    const Workbench& bench = mBench.emplace(*root);
    mStrengthen.emplace(bench);
    mForge.emplace(bench);
    mCompose.emplace(bench);
    mExtend.emplace(bench);
    mTabs.emplace(
        root,
        std::vector<TabGroup::Tab>{{"btnStrengthen", "PanelSmithy"},
                                   {"btnAdvanced", "PanelForge"},
                                   {"btnCompose", "PanelCompose"},
                                   {"btnExtend", "PanelExtend"}},
        [this](int tab) { showUIByTag(tab); }, colors::OldGold);
    mTabs->choose(mFirstTab);
    mCompose->checkComposeRemind();
    NotifyMgr& news = the<NotifyMgr>();
    for (const char* event : {DTRole::WORN, DTBag::GRID_CHANGED}) {
        news.reg(event, callback<&UISmithy::onItemsChanged>(this));
    }
    news.reg(DTBag::STRENGTHENED, callback<&UISmithy::showStrengthened>(this));
    news.reg(DTBag::SMITHY_REFUSED, callback<&UISmithy::showSmithyError>(this));
    news.reg(DTBag::COMPOSED, callback<&UISmithy::playComposeEffect>(this));
    news.reg(DTBag::EXTENDED, callback<&UISmithy::playExtendEffect>(this));
    news.reg(CacheRefineSoul::FORGED, callback<&UISmithy::playForgeEffect>(this));
}

void UISmithy::showUIByTag(int tab) {
    // The strengthen tab is left before another is drawn, for its attempts may still be running.
    if (tab != Strenthen) mStrengthen->leave();
    widget("anvil")->setVisible(tab != Extend);
    switch (tab) {
        case Strenthen: return mStrengthen->initStrengthenUI();
        case Forge: return mForge->initForgeUI();
        case Compose: return mCompose->initComposeUI();
        default: return mExtend->initExtendUI();
    }
}

// Ranks by step first and by quality among equal steps: {3, 2} beats {2, 5}. The empty bestRank is
// less than any pair, so the first piece within the six slots is taken; on a tie the earlier one
// stays, as <= skips the later. With nothing in those slots the corner of slot 1 is returned,
// {545, 362}.
Point UISmithy::getTheBestChoose() {
    static constexpr std::array<Point, 6> Corners = {
        {{545, 362}, {698, 362}, {850, 362}, {545, 227}, {698, 227}, {850, 227}}};
    int best = 1;
    std::optional<std::pair<int, int>> bestRank;
    for (const auto& [slot, piece] : the<DTRole>().mBodyGrid) {
        const std::pair rank(piece.itemStep, the<DTBag>().getQuality(piece.itemID));
        if (slot > std::ssize(Corners) || rank <= bestRank) continue;
        best = slot;
        bestRank = rank;
    }
    return Corners.at(best - 1);
}

// Each tab draws everything anew when it is shown, so only the one that is has to follow the items;
// and composing, whose mark stands on its button.
void UISmithy::onItemsChanged() {
    mCompose->followItems();
    switch (mTabs->current()) {
        case Strenthen: return mStrengthen->followItems();
        case Forge: return mForge->followItems();
        case Compose: return;
        default: return mExtend->followItems();
    }
}

/// Whatever is selected by now, the level shown for that item is the one that changes.
void UISmithy::showStrengthened(const NotifyEvent& attempt) {
    const Value& item = attempt.data;
    mStrengthen->showStrengthened({ItemPlace::Where{whole(item["where"])}, whole(item["index"])},
                                  item["isTaken"].flag());
}

void UISmithy::showSmithyError(const NotifyEvent& reason) {
    const std::string text = reason.data.text();
    if (!text.empty()) the<Tips>().showRoleTips({{text}}, LongTip);
    // The attempt ends even when the refusal brings no text; otherwise the strengthen tab would
    // keep it open.
    mStrengthen->endAttempt();
}

}  // namespace game
