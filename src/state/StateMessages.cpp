/*
 * Holds the two lists that tie the role's caches to a session: one hands the protocol manager a
 * function per cache that binds its messages, the other empties caches at logout. The lists are
 * kept by hand and differ: DTBag, DTRole and CacheMail, for instance, are registered but not
 * emptied, so their old values can still be read after a logout. A new cache has to be considered
 * for both.
 */
#include "src/state/StateMessages.h"

#include "engine/base/Services.h"
#include "src/net/ProtocolMgr.h"
#include "src/state/bag/CacheWearEquipTips.h"
#include "src/state/bag/DTBag.h"
#include "src/state/challenges/CacheDailyChallenge.h"
#include "src/state/challenges/CacheWorldBoss.h"
#include "src/state/challenges/DTPVP.h"
#include "src/state/challenges/EliteMgr.h"
#include "src/state/challenges/TeamMgr.h"
#include "src/state/challenges/UILabyrinthMgr.h"
#include "src/state/challenges/WorldEventMgr.h"
#include "src/state/copies/CacheClearanceDesc.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/state/copies/CacheWorldMap.h"
#include "src/state/growth/CacheBaiYao.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/state/growth/CacheSkyBook.h"
#include "src/state/growth/HeroBookMgr.h"
#include "src/state/growth/UIHaloMgr.h"
#include "src/state/growth/UIMountMgr.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/role/CacheBuff.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/ActiveMgr.h"
#include "src/state/service/Reminders.h"
#include "src/state/skills/CacheSkill.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/state/social/CacheFriend.h"
#include "src/state/social/CacheMail.h"
#include "src/state/social/ChatMgr.h"
#include "src/state/social/ChatOutbox.h"
#include "src/state/social/DTGuild.h"

namespace game {

using engine::the;

namespace {

// Works for a type that the<Cache>() can supply and whose registerMsg() can be called without
// arguments.
template <class Cache>
void add(ProtocolMgr& protocols) {
    // The lambda captures nothing and asks for the cache when it runs, not when it is added.
    // Registering therefore does not touch the caches, and each run binds whatever instance
    // the<Cache>() gives at that time.
    protocols.add([] { the<Cache>().registerMsg(); });
}

}  // namespace

// The functions are handed over in the order of these lines, so moving a line changes when its
// cache binds relative to the others. Put a new cache after those whose handlers have to hear a
// shared message first.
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
    add<CacheWorldMap>(protocols);
    add<EliteMgr>(protocols);
    add<TeamMgr>(protocols);
    add<WorldEventMgr>(protocols);
    add<UILabyrinthMgr>(protocols);
    add<CacheSkyBook>(protocols);
    add<CacheBaiYao>(protocols);
    add<CacheMail>(protocols);
    add<CacheFriend>(protocols);
    add<ChatMgr>(protocols);
    add<ChatOutbox>(protocols);
    // These hear of a new level one after the other: a button that it unlocks is celebrated over
    // what the guide shows, and a gift pops up last.
    add<NewGuideMgr>(protocols);
    add<OpenIconMgr>(protocols);
    add<ActiveMgr>(protocols);
    add<Reminders>(protocols);
    add<HeroBookMgr>(protocols);
    add<UIHaloMgr>(protocols);
    add<UIMountMgr>(protocols);
}

// Written out line by line because the caches name this step differently (clean, cleanData,
// destroy, putAside), so one template like add cannot serve them. Emptying a further cache also
// takes away what would otherwise stay readable until the next login, so check first who still
// reads it after a logout.
void cleanStateAtLogout() {
    the<CacheBuff>().clean();
    the<CacheFuben>().cleanData();
    the<EliteMgr>().destroy();
    the<WorldEventMgr>().cleanData();
    the<UILabyrinthMgr>().cleanData();
    the<CacheTask>().cleanData();
    the<CacheSkill>().cleanData();
    the<CacheSkillQuickSet>().cleanData();
    the<CacheRefineSoul>().cleanData();
    the<CacheFriend>().cleanData();
    the<ChatMgr>().putAside();
    the<ActiveMgr>().destroy();
    the<OpenIconMgr>().destroy();
    the<NewGuideMgr>().cleanData();
}

}  // namespace game
