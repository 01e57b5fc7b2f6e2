#include "src/state/bag/CacheWearEquipTips.h"

#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

using engine::the;

void CacheWearEquipTips::registerMsg() {
    the<GnetMgr>().reg(protocolno::PUSH_HIGHFIGHTING_EQUIP,
                       engine::callback<&CacheWearEquipTips::recvPushData>(this));
}

void CacheWearEquipTips::recvPushData(const engine::Value& message) {
    if (isCallbackSuccess(message)) the<Screens>().openByType("UIWearEquipTips", message["p"]);
}

}  // namespace game
