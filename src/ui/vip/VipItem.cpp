/*
 * Makes the page of one VIP level out of its table row: the recharge it takes, its privileges, its
 * gift and the button that claims the gift. The constructor fills in the texts once, while
 * showWhetherTaken can run again whenever the role changes. A claim goes out in reward and its
 * answer arrives in resaveReward, which announces the gifts but leaves the button alone; that
 * follows from the role's vip_data when showWhetherTaken next runs.
 */
#include "src/ui/vip/VipItem.h"

#include "src/net/results.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/ColouredText.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/hud/town/UITaskAni.h"
#include "src/ui/items/ItemDetail.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;

VipItem::VipItem(const VIPRow& level) : mLevel(level) {
    setContentSize(add(loadPart("res/ui/UIVipItem.json"))->contentSize());
    const std::string name = "VIP" + std::to_string(level.id);
    setText(this, "Label_vipDes", name + "特权");
    setText(this, "Label_vipGift", name + "礼包");
    showPrivileges();
    showGifts();
    showWhetherTaken();
    whenTappedIn(this, "rewardBtn", [this] { reward(); });
}

void VipItem::showPrivileges() {
    constexpr float FontSize = 22;
    constexpr float LinePitch = 30;
    showLine(*partOf(this, "threshold"),
             {{"累计充值"},
              {std::to_string(mLevel.recharge_gold) + "元宝", colors::Green},
              {"即可享受以下特权："}},
             FontSize);
    Widget& lines = *partOf(this, "privileges");
    float top = lines.contentSize().height;
    for (const std::string& privilege : mLevel.vip_desc) {
        RichText* line = lines.add(createRichTextByString(privilege, FontSize));
        // Anchored by its upper left corner, each line hangs from `top`: the first at the upper
        // edge of the panel, the next 30 below it.
        line->setAnchor({0, 1});
        line->setPosition({0, top});
        top -= LinePitch;
    }
}

void VipItem::showGifts() {
    constexpr int Cells = 6;
    int cell = 0;
    for (const auto& gift : mLevel.gift_bag) {
        // Gifts past the sixth are not shown on the page, though resaveReward still lists them
        // all.
        if (++cell > Cells) break;
        const int itemId = gift.first;
        const std::string number = std::to_string(cell);
        setText(this, "giftNum" + number, gift.second);
        setPicture(this, "Image" + number, the<DTBag>().getQualityTexture(itemId))
            ->setVisible(true);
        Picture* icon = setPicture(this, "gift" + number, the<DTBag>().getIcon(itemId));
        icon->setVisible(true);
        addCallBackToGUIButton(icon, [itemId](Widget&) { showItem({.item = {.itemID = itemId}}); });
    }
}

void VipItem::showWhetherTaken() {
    const DTRole& role = the<DTRole>();
    const bool isTaken = role.vip_data[mLevel.id].whole() == 1;
    Button& button = *partOf<Button>(this, "rewardBtn");
    // The level is tested before the record, so a level above the role's own shows as not yet
    // claimable whatever vip_data holds.
    if (role.vip < mLevel.id) return showClaim(button, Claim::NotYet, "未领取");
    showClaim(button, isTaken ? Claim::Taken : Claim::Ready, "领取奖励");
}

void VipItem::reward() {
    the<DTRole>().sendGetVipAwards(
        mLevel.id, whileAlive(this, [this](const Value& answer) { resaveReward(answer); }));
}

void VipItem::resaveReward(const Value& answer) {
    if (!isCallbackSuccess(answer)) return;
    showRedNotice("领取成功");
    std::vector<RewardPair> gifts;
    for (const auto& [itemId, count] : mLevel.gift_bag) gifts.push_back({"", itemId, count});
    UITaskAni::playEffectObtainTaskItem(gifts);
}

}  // namespace game
