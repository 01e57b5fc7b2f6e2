/*
 * Gathers recommended pieces by item id and hands them on in one event once the role is in a town.
 * A push adds its pieces and tries to offer at once; in any other scene they stay until `offer` is
 * called again.
 */
#include "src/state/bag/CacheWearEquipTips.h"

#include <utility>

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/bag/DTBag.h"
#include "src/state/followers/SceneFollowers.h"

namespace game {

using engine::the;
using engine::Value;

void CacheWearEquipTips::registerMsg() {
    mRecommended = Value::table();
    the<GnetMgr>().reg(protocolno::PUSH_HIGHFIGHTING_EQUIP,
                       engine::callback<&CacheWearEquipTips::recvPushData>(this));
}

void CacheWearEquipTips::recvPushData(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    offerLater(message["p"]);
    offer();
}

void CacheWearEquipTips::offerLater(const Value& pieces) {
    for (const auto& [itemId, piece] : pieces.entries()) {
        if (the<DTBag>().isEquip(whole(itemId))) mRecommended.set(itemId, piece);
    }
}

void CacheWearEquipTips::offer() {
    if (mRecommended.size() == 0 || !isSceneOfType(SCENE_TYPE_TOWN)) return;
    // The exchange empties the store before the event goes out, so the next call does not repeat
    // these pieces.
    the<NotifyMgr>().push(OFFERED, std::exchange(mRecommended, Value::table()));
}

}  // namespace game
