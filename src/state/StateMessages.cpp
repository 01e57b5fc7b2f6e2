#include "src/state/StateMessages.h"

#include "engine/base/Services.h"
#include "src/net/ProtocolMgr.h"
#include "src/state/CacheBaiYao.h"
#include "src/state/CacheBuff.h"
#include "src/state/CacheClearanceDesc.h"
#include "src/state/CacheDailyChallenge.h"
#include "src/state/CacheFriend.h"
#include "src/state/CacheFuben.h"
#include "src/state/CacheLevelClearing.h"
#include "src/state/CacheMail.h"
#include "src/state/CacheRefineSoul.h"
#include "src/state/CacheSkill.h"
#include "src/state/CacheSkillQuickSet.h"
#include "src/state/CacheSkyBook.h"
#include "src/state/CacheTask.h"
#include "src/state/CacheWearEquipTips.h"
#include "src/state/CacheWorldBoss.h"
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
    add<CacheBuff>(protocols);
    add<DTBag>(protocols);
    add<DTRole>(protocols);
    add<CacheTask>(protocols);
    add<CacheLevelClearing>(protocols);
    add<CacheClearanceDesc>(protocols);
    add<CacheFuben>(protocols);
    add<CacheSkill>(protocols);
    add<CacheSkillQuickSet>(protocols);
    add<DTGuild>(protocols);
    add<CacheRefineSoul>(protocols);
    add<DTPVP>(protocols);
    add<CacheWearEquipTips>(protocols);
    add<CacheDailyChallenge>(protocols);
    add<CacheWorldBoss>(protocols);
    add<CacheSkyBook>(protocols);
    add<CacheBaiYao>(protocols);
    add<CacheMail>(protocols);
    add<CacheFriend>(protocols);
}

void cleanStateAtLogout() {
    the<CacheBuff>().clean();
    the<CacheFuben>().cleanData();
    the<CacheTask>().cleanData();
    the<CacheSkill>().cleanData();
    the<CacheSkillQuickSet>().cleanData();
    the<CacheRefineSoul>().cleanData();
    the<CacheFriend>().cleanData();
}

}  // namespace game
