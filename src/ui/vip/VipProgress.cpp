/*
 * Writes the role's VIP level, the recharge still lacking and the progress bar into a layout whose
 * part names the caller gives; only "nextLevel" is a fixed name. When the table has no row for the
 * next level, the role counts as being at the top.
 */
#include "src/ui/vip/VipProgress.h"

#include <algorithm>

#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/ColouredText.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

std::string wayToNextLevel(const DTRole& role, const VIPRow* next) {
    if (next == nullptr) return "#0xFFFFFF你已是最高的#0xffd400VIP" + std::to_string(role.vip);
    // With 300 recharged of 1000 this is 700; a recharge past the threshold gives 0, not a
    // negative number.
    const auto lacking = std::max<std::int64_t>(next->recharge_gold - role.recharge_gold, 0);
    return "#0xFFFFFF再充值#0x00ff00" + std::to_string(lacking) + "元宝" +
           "#0xFFFFFF你将会成为#0xffd400VIP" + std::to_string(role.vip + 1);
}

}  // namespace

void showVipProgress(const Node* root, const VipProgressParts& parts, float leastPercent) {
    constexpr float FontSize = 22;
    const DTRole& role = the<DTRole>();
    const VIPRow* next = the<Tables>().TB_VIP.find(role.vip + 1);
    setText(root, parts.level, "VIP" + std::to_string(role.vip));
    partOf<DigitLabel>(root, parts.digits)->setText(std::to_string(role.vip));
    fillRow(*partOf(root, "nextLevel"),
            {createRichTextByString(wayToNextLevel(role, next), FontSize)});

    const float percent = next ? percentOf(role.recharge_gold, next->recharge_gold) : 100;
    auto* bar = partOf<LoadingBar>(root, parts.bar);
    // Visibility goes by the true percent, the fill by the raised one: with a least of 2, 0.5
    // fills 2, while 0 hides the bar.
    bar->setVisible(percent > 0);
    bar->setPercent(std::max(percent, leastPercent));
    setText(root, parts.counter,
            next ? fractionText(role.recharge_gold, next->recharge_gold) : "MAX");
}

}  // namespace game
