#include "src/state/StateMessages.h"

#include "engine/base/Services.h"
#include "src/net/ProtocolMgr.h"
#include "src/state/CacheWearEquipTips.h"
#include "src/state/DTRole.h"

namespace game {

namespace {

template <class Cache>
void add(ProtocolMgr& protocols) {
    protocols.add([] { engine::the<Cache>().registerMsg(); });
}

}  // namespace

void registerStateMessages(ProtocolMgr& protocols) {
    add<DTRole>(protocols);
    add<CacheWearEquipTips>(protocols);
}

void cleanStateAtLogout() {}

}  // namespace game
