#include "src/state/StateMessages.h"

#include "engine/base/Services.h"
#include "src/net/ProtocolMgr.h"
#include "src/state/CacheBaiYao.h"
#include "src/state/CacheRefineSoul.h"
#include "src/state/CacheSkyBook.h"
#include "src/state/CacheWearEquipTips.h"
#include "src/state/DTBag.h"
#include "src/state/DTGuild.h"
#include "src/state/DTPVP.h"
#include "src/state/DTRole.h"

namespace game {

using engine::the;

namespace {

template <class Cache>
void add(ProtocolMgr& protocols) {
    protocols.add([] { the<Cache>().registerMsg(); });
}

}  // namespace

void registerStateMessages(ProtocolMgr& protocols) {
    add<DTBag>(protocols);
    add<DTRole>(protocols);
    add<DTGuild>(protocols);
    add<CacheRefineSoul>(protocols);
    add<DTPVP>(protocols);
    add<CacheWearEquipTips>(protocols);
    add<CacheSkyBook>(protocols);
    add<CacheBaiYao>(protocols);
}

void cleanStateAtLogout() {
    the<CacheRefineSoul>().cleanData();
}

}  // namespace game
