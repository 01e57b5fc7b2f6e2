/*
 * Builds one page for each row of the VIP table and keeps the pages in mLevels, so that a change
 * of the role can refresh the progress and the claim buttons without building the pages again. The
 * arrows turn one page at a time.
 */
#include "src/ui/vip/UIVip.h"

#include "src/state/role/DTRole.h"
#include "src/state/service/ActiveMgr.h"
#include "src/tables/Tables.h"
#include "src/ui/vip/VipItem.h"
#include "src/ui/vip/VipProgress.h"

namespace game {

using namespace engine;

void UIVip::onEnter() {
    UIBase::onEnter();
    whenTapped("btnReturn", [this] { close(); });
    whenTapped("chargeBtn", [this] {
        ActiveMgr::rechargeFun();
        close();
    });
    initVipData();
    onRoleChanged();
}

void UIVip::initVipData() {
    mPages = widget<PageView>("PageView");
    for (const VIPRow* level : the<Tables>().TB_VIP.inOrder()) {
        mLevels.push_back(make<VipItem>(*level));
        mPages->addPage(mLevels.back());
    }
    the<NotifyMgr>().reg(DTRole::CHANGED, callback<&UIVip::onRoleChanged>(this));
    mPages->setPageListener([this](int) { checkArrow(); });
    whenTapped("arrow", [this] { mPages->scrollToPage(mPages->currentPage() - 1); });
    whenTapped("arrow1", [this] { mPages->scrollToPage(mPages->currentPage() + 1); });
    // The page index is one below the level, so VIP 3 opens at index 2; the order of the table has
    // to match this.
    mPages->scrollToPage(the<DTRole>().vip - 1, 0);
    checkArrow();
}

void UIVip::onRoleChanged() {
    showVipProgress(root, {"vipLv", "vipLvNum", "grogressBar1", "progressYb"});
    for (const auto& level : mLevels) level->showWhetherTaken();
}

void UIVip::checkArrow() {
    widget("arrow")->setVisible(mPages->currentPage() > 0);
    widget("arrow1")->setVisible(mPages->currentPage() + 1 < mPages->pageCount());
}

}  // namespace game
