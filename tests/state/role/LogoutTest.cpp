/*
 * Checks what the client forgets when a role leaves, when the next one comes, and when a list is
 * refused or the start is pressed twice. playAHeroWhoHasEverything fills the caches, partly
 * through a login and partly by hand, and known boils them down to one number for each thing. The
 * tests then compare these numbers: above zero while he plays, zero for the next role, unchanged
 * after a refusal. Logging out does not empty everything by itself; some data stays until the next
 * connection or login.
 */
#include "practice/social/Mail.h"
#include "src/state/bag/CacheWearEquipTips.h"
#include "src/state/bag/DTBag.h"
#include "src/state/challenges/CacheDailyChallenge.h"
#include "src/state/challenges/CacheWorldBoss.h"
#include "src/state/challenges/DTPVP.h"
#include "src/state/challenges/EliteMgr.h"
#include "src/state/copies/CacheClearanceDesc.h"
#include "src/state/copies/CacheFuben.h"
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
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"
#include "tests/support/HeardLog.h"

namespace game {

class LogoutTest : public Played {
protected:
    // Each entry of known has to end above zero here. Whoever adds an entry there must see to it
    // that this hero has the thing, or the check before the logout fails.
    void playAHeroWhoHasEverything() {
        logInAsHero(60);
        // What he lacks, or has not been told yet.
        DTRole& hero = the<DTRole>();
        // Set directly on the role, without a message. These must come after the login, which
        // brings the hero's own data.
        hero.setGuildPower(1);
        hero.mFight = 5000;
        hero.mMp = 30;
        hero.setHitCombo(7);
        const Value best = Value::list({Value::table({{"player_hurt", 9}})});
        // One message feeds two entries: the rank list of those who hurt the boss, and his own
        // hurt of 5.
        const Value hurt = Value::table({{"rank", best}, {"self_hurt", 5}});
        push(protocolno::GUILD_UPDATE_BLOOD, hurt);
        push(protocolno::CHECK_WORLDBOSSS_INFO, Value::list({Value::table({{"status", 1}})}));
        push(protocolno::COMMON_ECTYPE_OVER_TYPE, Value::table({{"limit_time", 60}}));
        push(protocolno::GOAL_SEND_FINISH_NUM, Value::table({{"num", 2}}));
        const Value visitor = Value::table({{"id", 7}, {"is_vistor", 2}});
        push(protocolno::CONTACT_LIST, Value::table({{"be_vistor_list", Value::list({visitor})}}));
        practice::sendMail(role(), 1, {});
        // Copies stand under their ids beside the remaining tries in one table; known reads the
        // two apart.
        the<EliteMgr>().setEliteData(
            Value::table({{18010001, Value::table({})}, {"remain_times", 3}}));
        const Value firstGuide = Value::table({{35, 1}});
        push(protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR, Value::table({{"guide_list", firstGuide}}));
        // The opened button stays waiting for its celebration, which is what "a button to come"
        // reads.
        the<OpenIconMgr>().openIconByTask(16000008);
        // Not among the entries of known, as it shows only when offer is called; the test of the
        // next hero does that.
        the<CacheWearEquipTips>().offerLater(Value::table({{15090001, Value::table({})}}));
    }

    /// How much the client knows of each thing of the hero who plays, or has played.
    static std::map<std::string, std::int64_t> known() {
        // Reads nothing but the shared caches, so it can be called while a hero plays, after a
        // logout and before the next login.
        const auto& role = the<DTRole>();
        const auto& friends = the<CacheFriend>();
        const auto& quests = the<CacheTask>();
        const auto& bosses = the<CacheWorldBoss>();
        // Flags count as 0 or 1, and optional values that are missing count as 0. Thanked visitors
        // are those counted for today but no longer listed; std::ssize keeps that subtraction
        // signed. The texts name the entry when a check fails.
        return {{"his level", role.mLevel},
                {"his rank in the guild", role.mGuildPower},
                {"his power", role.mFight},
                {"his energy", role.mMp.value_or(0)},
                {"his hits in a row", role.mHitCombo},
                {"what he wears", role.mBodyGrid.size()},
                {"his bag", the<DTBag>().mBagGrid.size()},
                {"his souls", the<CacheBaiYao>().getBaiYaoData().size()},
                {"his chapters", the<CacheSkyBook>().getMiaoBiData().size()},
                {"his books", the<HeroBookMgr>().expList.size()},
                {"his halo", the<UIHaloMgr>().haloData.exp},
                {"his mounts", the<UIMountMgr>().mountData.all_mount.size()},
                {"his buttons", the<CacheSkillQuickSet>().isLayoutKnown()},
                {"the menu", the<OpenIconMgr>().getOpenList().size()},
                {"a button to come", the<OpenIconMgr>().checkIfWaitingOpen()},
                {"the guide's step", the<NewGuideMgr>().step() != nullptr},
                {"the guide to come again", the<NewGuideMgr>().checkIfReGuide().value_or(0)},
                {"the last quest of the story", quests.getLastFinishedMainTaskId().value_or(0)},
                {"the quest to be reminded of", the<CacheTask>().checkLastTask() != nullptr},
                {"his applicants", friends.getApplyList().size()},
                {"his visitors", friends.getVisitorList().size()},
                {"visitors who were thanked",
                 friends.getTodayVisitorNum() - std::ssize(friends.getVisitorList())},
                {"his letters", the<CacheMail>().getInstance().size()},
                {"a new letter", the<CacheMail>().hasNews()},
                {"tries at elite copies", the<CacheDailyChallenge>().eliteLeftTimes},
                {"tries with a team", the<CacheDailyChallenge>().teamLeftTimes},
                {"elite copies", the<EliteMgr>().eliteData.size()},
                {"tries at all of them", the<EliteMgr>().remain_times.value_or(0)},
                {"world bosses", bosses.bossData.size()},
                {"who hurt the boss most", bosses.rankData.size()},
                {"how he hurt the boss", bosses.myData.hurt},
                {"how a copy is passed", the<CacheClearanceDesc>().getClearanceDesc().has_value()},
                {"gifts of activities", the<ActiveMgr>().getAllReceiveCount()},
                {"cards to turn", the<Reminders>().trunCardCount.value_or(0)},
                {"goals to claim", the<Reminders>().rewardNumber}};
    }
};

TEST_F(LogoutTest, ALogoutInTheMiddleForgetsWhatItMustAndNothingElse) {
    // From here to the settle below, the caches checked after the logout are given content, as an
    // empty one would pass without having been cleared.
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
    // playerId belongs to whoever is logged in, so the first role's id is kept for the questions
    // after the change.
    const std::int64_t first = playerId;

    // These are still under way when the player leaves.
    the<DTBag>().sendArrangeItems();
    the<CacheSkill>().UpgradeSkillData(10050400);
    the<DTRole>().sendGetOtherRole(first);
    logOut();
    // Emptied after the logout, so that a notice found later can only come from a late answer or
    // from the second login.
    tips->notices.clear();
    Heard sheets(DTRole::OTHER_TOLD);
    // Gives the late answers their chance to arrive, now that nobody is logged in.
    settle();
    // These are emptied by the logout itself.
    EXPECT_TRUE(the<CacheSkill>().getAllSkillData().empty());
    EXPECT_TRUE(the<CacheSkillQuickSet>().getNormalSkill().empty());
    EXPECT_TRUE(the<CacheTask>().getTasks().empty());
    EXPECT_TRUE(the<CacheFriend>().getFriendList().empty());
    EXPECT_TRUE(the<CacheRefineSoul>().getRefineSoulData().drugData.empty());
    EXPECT_TRUE(the<CacheFuben>().getPassedFubenIdTable().empty());
    EXPECT_TRUE(the<CacheBuff>().getBuffsByPlayerId(first).empty());
    // These outlast the logout, so the former role's name, bag and letters can still be read until
    // somebody else comes.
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
    // Going from one role's data to another's must not pass for a rise in level.
    EXPECT_EQ(rises.times, 0);
    EXPECT_EQ(the<CacheBaiYao>().getBaiYaoCountById(12010001), 0);
    EXPECT_TRUE(the<CacheFriend>().getFriendList().empty());
    EXPECT_EQ(tips->notices, std::vector<std::string>());
    EXPECT_EQ(sheets.times, 0);
    the<DTRole>().sendGetOtherRole(first);
    settle();
    // The same question, asked by the second role, is heard. That shows the zero above came from
    // the dropped answer and not from a deaf listener.
    EXPECT_EQ(sheets.times, 1);
}

TEST_F(LogoutTest, TheNextHeroFindsNothingOfTheFormerOne) {
    playAHeroWhoHasEverything();
    // Without this check an entry that was never filled would pass the comparison with zero below.
    for (const auto& [thing, amount] : known()) EXPECT_GT(amount, 0) << thing;

    logOut();
    // Only connects and does not log in, so the zeros have to come from clearing and not from the
    // next role's data overwriting the old.
    connect();
    // Nothing has been told of the next one yet.
    for (const auto& [thing, amount] : known()) EXPECT_EQ(amount, 0) << thing;
    const TestScene town;
    Heard offers(CacheWearEquipTips::OFFERED);
    // The former hero's equipment was put aside by offerLater; had it survived, it would be
    // offered now.
    the<CacheWearEquipTips>().offer();
    EXPECT_EQ(offers.times, 0);
    the<NewGuideMgr>().checkGuideCondition(NEW_GAMELEVEL, "18029000");
    EXPECT_TRUE(the<NewGuideMgr>().isWaiting()) << "he is guided from the beginning";
}

TEST_F(LogoutTest, AListThatIsRefusedTakesNothingAway) {
    playAHeroWhoHasEverything();
    const auto before = known();
    for (const int list :
         {protocolno::BAG_GET_ITEM_LIST, protocolno::PLAYER_GET_EQUIP_DATA,
          protocolno::CHANGE_SCENE_EXTRA_DATA, protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR,
          protocolno::PLAYER_GET_OPEN_ICON, protocolno::GUILD_UPDATE_BLOOD,
          protocolno::CHECK_WORLDBOSSS_INFO, protocolno::WORLD_MAP_UPDATE}) {
        push(list, {}, msgno::FAILED);
        // The refusals carry no data. Taken for a valid empty list, one of them would bring an
        // entry down to zero, and the name of the message tells which.
        EXPECT_EQ(known(), before) << protocolno::nameOf(list);
    }
    // The world map is not part of known, so its refusal needs a check of its own.
    EXPECT_TRUE(the<CacheWorldMap>().isTownOpen(18029000));
}

// Whoever presses start while waiting in the queue sets everything up again without a logout.
TEST_F(LogoutTest, ASecondStartDoublesNothing) {
    // The log has to exist before logAll writes the subscribers into it. Its text is compared as a
    // whole, so a handler registered twice would show up as a difference.
    const auto subscribers = [] {
        const HeardLog log;
        the<NotifyMgr>().logAll();
        return log.text();
    };
    const std::string once = subscribers();
    the<ProtocolMgr>().init();
    EXPECT_EQ(subscribers(), once);

    Heard rises(DTRole::LEVEL_UP);
    // The first push sets the starting level and the second lifts him far above it. One event is
    // expected for the whole jump, and a doubled handler must not make it two.
    for (const int experience : {0, 99'999'999}) {
        push(protocolno::PLAYER_UPDATE_BASIC,
             Value::table({{"profession", 1}, {"exp", experience}}));
    }
    EXPECT_EQ(rises.times, 1);
}

}  // namespace game
