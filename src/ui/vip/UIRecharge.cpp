/*
 * Fills the recharge screen when it opens, then tells the server that the page was opened. The
 * packages come from the table alone, so the list does not wait for an answer.
 */
#include "src/ui/vip/UIRecharge.h"

#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/vip/RechargeItem.h"
#include "src/ui/vip/UIVip.h"
#include "src/ui/vip/VipProgress.h"

namespace game {

using namespace engine;

void UIRecharge::onEnter() {
    constexpr float LeastPercent = 2;
    UIBase::onEnter();
    whenTapped("btn_back", [this] { close(); });
    whenTapped("btn_privilege", [this] {
        the<UIMgr>().open<UIVip>();
        close();
    });
    showVipProgress(root, {"lb_vip_level", "alb_vip_level", "pb_vip_ex", "lb_vip_ex"},
                    LeastPercent);
    initList();
    send(protocolno::RECHARGE_OPEN_RECHARGE_PAGE,
         Value::table({{"player_id", the<DTRole>().mPlayerID}}));
}

void UIRecharge::initList() {
    const auto packages = the<Tables>().TB_recharge.byId();
    // Two packages share a row. Of five, the third row gets the fifth package and a null on its
    // right.
    for (std::size_t left = 0; left < packages.size(); left += 2) {
        const RechargeRow* right = left + 1 < packages.size() ? packages[left + 1] : nullptr;
        widget<ListView>("lv_content")->append(make<RechargeItem>(*packages[left], right));
    }
}

}  // namespace game
