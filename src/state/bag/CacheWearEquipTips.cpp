#include "src/state/bag/CacheWearEquipTips.h"

#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/rules/fight/FightingPower.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::the;
using engine::Value;

void CacheWearEquipTips::registerMsg() {
    the<GnetMgr>().reg(protocolno::PUSH_HIGHFIGHTING_EQUIP,
                       engine::callback<&CacheWearEquipTips::recvPushData>(this));
}

std::set<int> CacheWearEquipTips::slotsOf(const Value& recommended) {
    std::set<int> slots;
    for (const auto& [id, offer] : recommended.entries()) {
        if (const EquipmentRow* piece = the<DTBag>().isEquip(whole(id))) {
            slots.insert(piece->dress_location);
        }
    }
    return slots;
}

std::optional<BetterPiece> CacheWearEquipTips::bestFor(const std::set<int>& slots) {
    const DTRole& role = the<DTRole>();
    const FightingPower& power = the<FightingPower>();
    std::optional<BetterPiece> best;
    for (const auto& [grid, item] : the<DTBag>().mBagGrid) {
        const EquipmentRow* piece = the<DTBag>().isEquip(item.itemID);
        if (piece == nullptr || !slots.contains(piece->dress_location) || piece->lv > role.mLevel ||
            (piece->profession != 0 && piece->profession != role.profession)) {
            continue;
        }
        const int worn = role.getBodyItemID(piece->dress_location);
        const std::int64_t gain =
            power.getEquipFighting(item.itemID) - power.getEquipFighting(worn);
        if (gain > (best ? best->gain : 0)) best = {grid, item.itemID, gain};
    }
    return best;
}

void CacheWearEquipTips::recvPushData(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    const Value& recommended = message["p"];
    if (auto* open = openScreen<BetterPieceScreen>("UIWearEquipTips")) {
        open->offer(recommended);
    } else if (bestFor(slotsOf(recommended))) {
        the<Screens>().openByType("UIWearEquipTips", recommended);
    }
}

}  // namespace game
