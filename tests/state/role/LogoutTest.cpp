#include "src/state/bag/DTBag.h"
#include "src/state/challenges/DTPVP.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/growth/CacheBaiYao.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/role/CacheBuff.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkill.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/state/social/CacheFriend.h"
#include "src/state/social/CacheMail.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"

namespace game {

using LogoutTest = Played;

TEST_F(LogoutTest, ALogoutInTheMiddleForgetsWhatItMustAndNothingElse) {
    const Value friends = Value::list({Value::table({{"id", 7}, {"asking", 0}})});
    push(protocolno::CONTACT_LIST, Value::table({{"friend_list", friends}}));
    push(protocolno::SCENE_STATISTICS_UPDATE,
         Value::table({{"scene_type_one", Value::table({{18010001, Value::list({1, 3})}})}}));
    push(protocolno::FIREMON_UPDATE_LIST,
         Value::table({{"data", Value::table({{14030001, Value::table({{"use_count", 2}})}})}}));
    push(protocolno::SOUL_UPDATE_LIST, Value::table({{"data", Value::table({{12010001, 4}})}}));
    const Value buff = Value::table({{"time", 60}, {"count", 1}});
    push(protocolno::BUFF_CHANGE_INFOR, Value::table({{playerId, Value::table({{1, buff}})}}));
    the<DTPVP>().sendGetPlayers();
    settle();
    const std::int64_t first = playerId;

    // These are still under way when the player leaves.
    the<DTBag>().sendArrangeItems();
    the<CacheSkill>().UpgradeSkillData(10050400);
    the<DTRole>().sendGetOtherRole(first);
    the<GnetMgr>().dealloc();
    cleanStateAtLogout();
    tips->notices.clear();
    Heard sheets(DTRole::OTHER_TOLD);
    settle();
    EXPECT_TRUE(the<CacheSkill>().getAllSkillData().empty());
    EXPECT_TRUE(the<CacheSkillQuickSet>().getNormalSkill().empty());
    EXPECT_TRUE(the<CacheTask>().getTasks().empty());
    EXPECT_TRUE(the<CacheFriend>().getFriendList().empty());
    EXPECT_TRUE(the<CacheRefineSoul>().getRefineSoulData().drugData.empty());
    EXPECT_TRUE(the<CacheFuben>().getPassedFubenIdTable().empty());
    EXPECT_TRUE(the<CacheBuff>().getBuffsByPlayerId(first).empty());
    EXPECT_EQ(the<DTRole>().name, "小梅");
    EXPECT_FALSE(the<DTRole>().isBodyGridEmpty());
    EXPECT_FALSE(the<DTBag>().mBagGrid.empty());
    EXPECT_FALSE(the<CacheMail>().getInstance().empty());
    EXPECT_EQ(the<CacheBaiYao>().getBaiYaoCountById(12010001), 4);
    EXPECT_EQ(the<DTPVP>().player_info.player_name, "小梅");

    // Nothing of the first role reaches the second.
    Heard rises(DTRole::LEVEL_UP);
    logIn("小兰");
    EXPECT_NE(playerId, first);
    EXPECT_EQ(the<DTRole>().name, "小兰");
    EXPECT_EQ(rises.times, 0);
    EXPECT_EQ(the<CacheBaiYao>().getBaiYaoCountById(12010001), 0);
    EXPECT_TRUE(the<CacheFriend>().getFriendList().empty());
    EXPECT_EQ(tips->notices, std::vector<std::string>());
    EXPECT_EQ(sheets.times, 0);
    the<DTRole>().sendGetOtherRole(first);
    settle();
    EXPECT_EQ(sheets.times, 1);
}

// Whoever presses start while waiting in the queue sets everything up again without a logout.
TEST_F(LogoutTest, ASecondStartDoublesNothing) {
    the<ProtocolMgr>().init();
    Heard rises(DTRole::LEVEL_UP);
    for (const int experience : {0, 99'999'999}) {
        push(protocolno::PLAYER_UPDATE_BASIC,
             Value::table({{"profession", 1}, {"exp", experience}}));
    }
    EXPECT_EQ(rises.times, 1);
}

}  // namespace game
