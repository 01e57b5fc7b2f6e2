/*
 * Fills the town's head panel from the shared `DTRole` record and turns its buttons into openings
 * and requests. No value is kept here: each update reads the role anew and writes straight into
 * the named widgets. The constructor draws everything once and then registers for two notices, one
 * that redraws all but the power and one for the power alone. Buying stamina runs from a question
 * to a request to an answer that brings only a message, while the bar waits for the role's own
 * notice.
 */
#include "src/ui/hud/town/UIMajorIcon.h"

#include "engine/widget/Button.h"
#include "engine/widget/DigitLabel.h"
#include "engine/widget/LoadingBar.h"
#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/ActiveMgr.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/town/PressedTint.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

UIMajorIcon::UIMajorIcon() : HudPanel("res/ui/UIMajorIcon.json") {
    tintWhilePressed(*widget<Button>("roleBtn"), [] { the<UIMgr>().openByType("UIRole"); });
    addCallBackToGUIButton(widget("vip"), [](Widget&) { the<UIMgr>().openByType("UIVip"); });
    addCallBackToGUIButton(widget("chargeBtn"), callback<&ActiveMgr::rechargeFun>());
    addCallBackToGUIButton(widget("addEnergyBtn"), callback<&UIMajorIcon::askBuyEnergy>(this));

    // The notices tell only of later changes, so what the role already holds has to be drawn here.
    onRoleChanged();
    updatePower();
    the<NotifyMgr>().reg(DTRole::CHANGED, callback<&UIMajorIcon::onRoleChanged>(this));
    the<NotifyMgr>().reg(DTRole::POWER_CHANGED, callback<&UIMajorIcon::updatePower>(this));
}

void UIMajorIcon::onRoleChanged() {
    updatePortrait();
    updateLevel();
    updateMoney();
    updateEnergy();
    updateVIP();
}

void UIMajorIcon::updatePortrait() {
    // A profession without a row leaves the button's picture as it is.
    if (const auto* hero = the<Tables>().TB_createRole.find(the<DTRole>().profession)) {
        widget<Button>("roleBtn")->setPictures(hero->iconPath, hero->iconPath, hero->iconPath);
    }
}

void UIMajorIcon::updateLevel() {
    setText(root, "level", the<DTRole>().mLevel);
}

void UIMajorIcon::updateMoney() {
    const DTRole& role = the<DTRole>();
    setText(root, "moneyLabel", shortAmount(role.money));
    setText(root, "bindGoldLabel", shortAmount(role.lock_gold));
    setText(root, "goldLabel", shortAmount(role.gold));
}

void UIMajorIcon::updateEnergy() {
    const DTRole& role = the<DTRole>();
    setText(root, "energyLabel", fractionText(role.energy, role.max_energy));
    widget<LoadingBar>("energyBar")->setPercent(percentOf(role.energy, role.max_energy));
}

void UIMajorIcon::updateVIP() {
    widget<DigitLabel>("vipValueLabel")->setText(std::to_string(the<DTRole>().vip));
}

void UIMajorIcon::updatePower() {
    DTRole& role = the<DTRole>();
    // Zero counts as not reckoned yet. The result is stored in the shared role, so later calls
    // take it from there until it is zero again.
    if (role.mFight == 0) role.mFight = getCurrentFighting();
    widget<DigitLabel>("power")->setText(std::to_string(role.mFight));
}

void UIMajorIcon::askBuyEnergy() {
    askThen(this, "是否花费50元宝购买100点体力？", [this] { sendBuyEnergy(); });
}

void UIMajorIcon::sendBuyEnergy() {
    the<GnetMgr>().send(protocolno::PLAYER_BUY_ENERGY, {},
                        callback<&UIMajorIcon::recvBuyEnergy>(this));
}

void UIMajorIcon::recvBuyEnergy(const Value& message) {
    // The new energy may be told much later, and he would buy it again.
    if (isCallbackSuccess(message)) the<Tips>().showRoleTips({{"体力购买成功"}});
}

}  // namespace game
