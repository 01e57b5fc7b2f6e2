#include <regex>

#include "engine/file/Files.h"
#include "engine/widget/LoadingBar.h"
#include "engine/widget/Text.h"
#include "src/base/config.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/service/Reminders.h"
#include "src/tables/Tables.h"
#include "src/ui/common/chat/ChatLines.h"
#include "src/ui/hud/UIMain.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/menu/UIMainMenu.h"
#include "src/ui/hud/town/UITaskAni.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/LateNews.h"

using namespace engine;

namespace game {
namespace {

/// Notes what the menu asks of the quests.
struct TownEars : QuestErrands {
    // Keeps the order of the requests. Screens replaced through pretend write here too, so one
    // comparison covers both.
    std::vector<std::string> heard;
    void sendTaskAccept(int id) override { heard.push_back("accept " + std::to_string(id)); }
    void sendTaskFinish(int id) override { heard.push_back("finish " + std::to_string(id)); }
    void goTask(int id) override { heard.push_back("go " + std::to_string(id)); }
};

class TownHudTest : public ScreenTest {
protected:
    using Words = std::vector<std::string>;

    // The ears are lent after the login, so errands asked during arrival are not noted. A test
    // that logs in by logInAsHero alone does not lend them.
    void arrive() {
        logIn("小梅");
        passSeconds(0.5);
        Services::lend<QuestErrands>(ears);
    }
    /// In the place of that screen, one that only notes that it was asked for.
    void pretend(const std::string& type) {
        // Returning null means that no screen opens and the menu stays free for the next tap. Type
        // and argument are joined without a gap: UITask asked for with 16020007 is noted as
        // "UITask16020007".
        the<UIMgr>().addScreenType(type, [this, type](const Value& arguments) {
            ears.heard.push_back(type + arguments.text());
            return nullptr;
        });
    }
    // Sends a table keyed by quest id, with the list's own success code. No states at all makes an
    // empty table, which tells the client that there is no quest.
    void tellQuests(const std::vector<std::pair<int, int>>& states) {
        Value quests = Value::table();
        for (const auto& [id, state] : states) quests.set(id, Value::table({{"state", state}}));
        push(protocolno::QUEST_QUERY_LIST, quests, msgno::QUEST_LIST_SUC);
    }
    // Share is the part of the way from this level to the next. If the two rows hold 1000 and
    // 3000, a share of 0.25 sends 1500. Both rows must exist, as they are read unchecked. The
    // level itself is not sent; the client has to find it from the experience.
    void tellExperience(int level, double share) {
        const auto& levels = the<Tables>().TB_player_lev;
        const auto begin = levels.find(10001000 + level - 1)->up_exp;
        const auto span = levels.find(10001000 + level)->up_exp - begin;
        push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"exp", begin + span * share}}));
    }
    // Leaves for the same scene, which rebuilds the town. UILoading must be seen first, or waiting
    // for its end would succeed before the change began.
    void goToNextTown() {
        the<SceneMgr>().switchTo(the<SceneMgr>().getSceneId());
        play("wait for UILoading\nwait until gone UILoading\nwait for menu_btn");
    }
    template <class T = Widget>
    T* part(const char* name) {
        // Looked up on each call, so a test gets the present display's widget after a change of
        // town.
        return partOf<T>(the<UIMainMgr>().getUIMain(), name);
    }
    UIMainMenu& menu() { return *the<UIMainMgr>().getMainMenu(); }
    // A mark is a child of its button, so this suits buttons that have no other children.
    std::size_t marksOn(const char* button) { return part(button)->children().size(); }
    /// How many places to the left of the toggle, or of the top bar's anchor.
    float slotOf(const char* button, const char* from = "menu_btn") {
        // Places are 100 apart. A toggle at 1100 and a button at 900 give 2. Rounding to whole
        // units removes the small remainder of a movement, while a button that stopped three units
        // short still gives 2.97 and fails.
        return std::round(part(from)->x() - part(button)->x()) / 100;
    }

    TownEars ears;
};

TEST_F(TownHudTest, ExperienceIsFullAtTheLastLevel) {
    logInAsHero(125);
    play("server sets exp 99999999999999\nwait 0.2");
    const std::string shown = partOf<Text>(the<UIMgr>().getUIMain(), "ExpNumber")->text();
    const auto half = shown.find('/');
    // Without this stop a text with no slash would pass: npos + 1 is 0, so both halves below would
    // be the whole text.
    ASSERT_NE(half, std::string::npos);
    EXPECT_EQ(shown.substr(0, half), shown.substr(half + 1));
}

TEST_F(TownHudTest, ANewHeroSeesWhoHeIsAndWhatToDo) {
    arrive();
    // The skill button must be missing at first, and folding must take the bag button away. The
    // last wait lets the menu unfold fully before the places are read.
    play(R"(
        expect text 0/{TB_player_lev 10001001 up_exp}
        expect text {TB_plotQuest 16000001 questGuideTitle 2}
        expect beibao
        expect no jineng
        picture town-new.png
        tap menu_btn
        wait until gone beibao
        picture town-folded.png
        tap menu_btn
        wait 0.4
    )");
    EXPECT_EQ(slotOf("beibao"), 1);
    EXPECT_EQ(slotOf("shangcheng"), 2);
    play("tap beibao\nwait for UIBag");
}

TEST_F(TownHudTest, IsTheSameWhenTheRoleIsToldAfterIt) {
    using Sight = std::map<std::string, Point>;
    // Maps visible buttons to their places and adds the tracker's three lines under their texts
    // with an empty point, so one comparison covers both. A failure then names the button or line
    // that differs.
    const auto sight = [this] {
        passSeconds(5);
        Sight seen;
        for (const MainMenuRow& row : the<Tables>().TB_mainMenu) {
            const Widget* const button = menu().getIconByName(row.buttonIcon);
            if (button && button->isVisible()) seen[row.buttonIcon] = button->position();
        }
        for (const char* line : {"desc1", "desc2", "desc3"}) seen[part<Text>(line)->text()] = {};
        return seen;
    };
    logInAsHero(60);
    const Sight usual = sight();
    // Set before the second login, because it is that login's messages that should come late. The
    // five seconds in sight give them time to arrive.
    server->setCourier(lateNews(3));
    logInAsHero(60);
    EXPECT_EQ(sight(), usual);
}

TEST_F(TownHudTest, EveryButtonOfAVeteranLeadsSomewhere) {
    logInAsHero(60);
    // The buttons have to be unfolded before they can be tapped.
    menu().autoOpenMenu();
    play(R"(
        server pushes CHAT_VOICE_PUBLISH {"name": "阿青", "vip": 3, "message": "竹海缺一/05/ #0xff0000"}
        server pushes CHAT_PRIVATE_PUBLISH {"name": "阿青", "message": "来吗"}
        server pushes TURN_CARD_CAN_TURN {"left_turn_times": 2}
        server pushes GOAL_SEND_FINISH_NUM {"num": 2}
        wait 4.5
        expect IconTips
        picture town-veteran.png
    )");
    const std::pair<std::string, std::string> ways[] = {
        {"beibao", "UIBag"},
        {"jineng", "UISkill"},
        {"yingxionglu", "UIHeroBook"},
        {"gonghui", "UISociatyWithoutJoin"},
        {"renwu", "UITask"},
        {"shangcheng", "UIShopGold"},
        {"jingjichang", "UIPVP"},
        {"huodong", "UIActive"},
        {"qianghua", "UISmithy2"},
        {"shijieboss", "UIWorldBoss"},
        {"paihangbang", "UIRanking"},
        {"qiandao", "UISign"},
        {"meiritiaozhan", "UIDailyChallenge"},
        {"fanpai", "UIOnlineTrunCard"},
        {"haoyou", "UIFriend"},
        {"douqi", "UIHalo"},
        {"zuoqi", "UIMount"},
        {"youjian", "UIMail"},
        {"shezhi", "UISetting"},
        {"roleBtn", "UIRole"},
        {"chargeBtn", "UIRecharge"},
        {"vip", "UIVip"},
        {"BtnChat", "UIChat"},
        {"TouchBodyLayer", "UIEveryDayTask"},
    };
    for (const auto& [button, screen] : ways) {
        // The screen is looked for again after 0.3 seconds, so one that opens and closes at once
        // fails. All is closed before the next tap, since a window left open could cover the
        // button.
        play("tap " + button + "\nwait for " + screen + "\nwait 0.3\nexpect " + screen);
        the<UIMgr>().closeAll();
        passSeconds(0.1);
    }
    // A second round through the table finds buttons that the list above does not name. Which
    // screen opens is left open here; some window must. Rows without a visible button are passed
    // over.
    for (const MainMenuRow& row : the<Tables>().TB_mainMenu) {
        const Widget* const button = menu().getIconByName(row.buttonIcon);
        if (button == nullptr || !button->isVisible()) continue;
        play("tap " + row.buttonIcon + "\nwait 0.3");
        EXPECT_GT(the<UIMgr>().getUICount(), 0) << row.buttonIcon;
        the<UIMgr>().closeAll();
        passSeconds(0.1);
    }
    // The tips seen at the start must be gone after all these visits. The last tap swaps xianshi
    // for buxianshi and has to switch off the other players in the scene as well.
    play(R"(
        expect no IconTips
        tap xianshi
        expect buxianshi
    )");
    EXPECT_FALSE(the<SceneMgr>().isShowOtherPlayer);
}

TEST_F(TownHudTest, ASlowSecondPressOnAWindowsCrossOpensNothingBelow) {
    logInAsHero(20);
    // The press half a second after the cross must be swallowed. The same press a moment later
    // opens UIActive, which shows that the button works and that the pause is short.
    play(R"(
        tap qianghua
        wait 1
        finger down BtnBack
        finger up
        wait 0.5
        finger down huodong
        finger up
        wait 0.2
        expect no UIActive
        finger down huodong
        finger up
        wait for UIActive
    )");
}

TEST_F(TownHudTest, StaminaIsBoughtAndThePanelFollowsTheRole) {
    arrive();
    // Gold of 60 pays for one purchase and leaves 10, so the second is refused. The first success
    // text must vanish before the second try, or the last line could not tell an old text from a
    // new one. Large sums are cut, not rounded: 159999 reads 15万, while 99999 is written out.
    play(R"(
        server sets gold 60
        server pushes PLAYER_UPDATE_BASIC {"money": 159999, "lock_gold": 99999, "max_energy": 0}
        wait for text 15万
        expect text 99999
        tap addEnergyBtn
        tap text 确定
        wait for text 体力购买成功
        wait until gone text 体力购买成功
        tap addEnergyBtn
        tap text 确定
        wait for text 元宝不足
        wait 0.5
        expect no text 体力购买成功
    )");
    EXPECT_EQ(part<Text>("goldLabel")->text(), "10");
    // Energy may stand above its maximum; with a maximum of 0 the label still shows what the
    // server holds.
    EXPECT_EQ(part<Text>("energyLabel")->text(), truth("basic")["energy"].text() + "/0");

    // Remembered before the changes, so the last check can tell that the number moved and does not
    // merely agree with the role.
    const std::string power = part("power")->shownText();
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"vip", 3}}));
    EXPECT_EQ(part("vipValueLabel")->shownText(), "3");
    tellExperience(8, 0);
    EXPECT_EQ(part("level")->shownText(), "8");
    EXPECT_EQ(part("power")->shownText(), std::to_string(the<DTRole>().mFight));
    EXPECT_NE(part("power")->shownText(), power);
}

TEST_F(TownHudTest, ExperienceRollsAndBeginsAnewWithALevel) {
    arrive();
    const auto percent = [this] { return part<LoadingBar>("ExpProgressBar")->percent(); };
    // The numbers fit a roll of about 50 points a second: half a second brings the bar to 25 on
    // its way to 50. The 65 points from there to 90 take 1.3 seconds, within the 1.5 allowed.
    tellExperience(1, 0.5);
    passSeconds(0.5);
    EXPECT_NEAR(percent(), 25, 4);
    tellExperience(1, 0.9);
    passSeconds(1.5);
    EXPECT_FLOAT_EQ(percent(), 90);
    tellExperience(2, 0.25);
    // Read with no time passing: the bar must drop to the start at once and then climb to 25, not
    // roll back down from 90.
    EXPECT_LT(percent(), 5);
    passSeconds(1);
    EXPECT_FLOAT_EQ(percent(), 25);
}

TEST_F(TownHudTest, LinesPassThroughTheMarqueeOneAfterTheOther) {
    // The layout of an update may forget to hide it.
    const std::string layout = "res/ui/UIMarqueeMsgShow.json";
    // Done before arrival so that the display is built from the changed layout. The quotes in the
    // pattern keep longer words containing "hidden" as they are.
    download(layout, std::regex_replace(the<Files>().readPackaged(layout), std::regex("\"hidden\""),
                                        "\"shown\""));
    arrive();
    // The welcome has to pass first, or it would still hold the marquee when the two lines are
    // sent.
    play("wait for text 欢迎\npatience 20\nwait until gone holesClipper");
    const ChatMessage first{.message = "一"};
    // A line travels its own width plus 500, at 100 a second. A width of 30 takes 5.3 seconds.
    const double seconds = (getMarqueeWidget(first)->contentSize().width + 500) / 100;
    for (const char* words : {"一", "二"}) {
        push(protocolno::CHAT_SYSTEM_PUBLISH, Value::table({{"message", words}}));
    }
    // Gives an empty text unless exactly one line is there, so both a gap and two lines
    // overlapping fail the checks. The words are in the row's last child.
    const auto shown = [this] {
        const auto& lines = part("holesClipper")->children();
        return lines.size() != 1 ? "" : static_cast<Text&>(*lines[0]->children().back()).text();
    };
    // Looks 0.2 seconds before and 0.2 seconds after the change, so a pause between the lines
    // would show.
    passSeconds(seconds - 0.2);
    EXPECT_EQ(shown(), "一");
    passSeconds(0.4);
    EXPECT_EQ(shown(), "二");
    // The cut-scene lasts as long as a whole passage, yet the line must still be there at its end.
    // The same time afterwards finishes it and hides the marquee.
    the<SceneMgr>().plotStartPlayCallback();
    passSeconds(seconds);
    the<SceneMgr>().plotEndPlayCallback("");
    EXPECT_EQ(shown(), "二") << "nobody has seen it during the cut-scene";
    passSeconds(seconds);
    EXPECT_FALSE(part("holesClipper")->isVisible());
}

TEST_F(TownHudTest, TheTrackerDoesWhatTheQuestNeeds) {
    arrive();
    const Widget& layout = *static_cast<Widget*>(part("rightUp_btn")->parent());
    play("tap rightUp_btn");
    tellQuests({{16000001, QUEST_STATUS_INCOMPLETE}});
    play("expect text 对话\ntap trackPlate");
    // The same news twice must do no harm. Of the three taps that follow, the first finishes the
    // quest; the list at the end holds a single finish, so the others ask nothing.
    for (int time = 0; time < 2; ++time) tellQuests({{16000001, QUEST_STATUS_COMPLETE}});
    play("wait 0.4\npicture town-done.png\ntap rightUp_btn\ntap 1078 476\ntap 900 476");
    EXPECT_NE(layout.childByTag(QuestTracker::CompleteEffectTag), nullptr);

    // The finish was only noted, so no server answers it. The test enables the tracker itself
    // before the next quest.
    menu().tracker.setBtnEnabled(true);
    // A tap now gives just the refusal. That no errand is asked shows in the list at the end,
    // where this step has no entry.
    tellQuests({{16000002, QUEST_STATUS_UNAVAILABLE}});
    play("expect text 2级可接\ntap rightUp_btn\nexpect text 等级不足,不可接取此任务。");
    EXPECT_EQ(layout.childByTag(QuestTracker::CompleteEffectTag), nullptr);
    // Its level was raised since it was taken.
    tellQuests({{16000002, QUEST_STATUS_INCOMPLETE}});
    play("expect no text 2级可接\ntap rightUp_btn");
    tellQuests({{16000002, QUEST_STATUS_COMPLETE}});
    EXPECT_NE(layout.childByTag(QuestTracker::CompleteEffectTag), nullptr);
    // An empty list must also take away the completion effect left by the quest before.
    tellQuests({});
    play("expect text 暂无主线任务");
    EXPECT_EQ(layout.childByTag(QuestTracker::CompleteEffectTag), nullptr);
    pretend("UITask");
    // For this quest the tracker opens UITask with the quest's id instead of sending the hero off.
    // The screen is replaced, so the request lands in the same list.
    tellQuests({{16020007, QUEST_STATUS_INCOMPLETE}});
    menu().tracker.setBtnEnabled(true);
    play("tap rightUp_btn");
    // Comparing the whole list also proves that the refused and repeated taps added nothing.
    EXPECT_EQ(ears.heard, (Words{"accept 16000001", "go 16000001", "finish 16000001", "go 16000002",
                                 "UITask16020007"}));

    tellExperience(8, 0);
    EXPECT_EQ(layout.childByTag(QuestTracker::PointerTag), nullptr);
}

TEST_F(TownHudTest, MarksComeAndGoWithWhatWaits) {
    arrive();
    int side = 0;
    for (const PlotQuestRow& quest : the<Tables>().TB_plotQuest) {
        // Keeps the last branch quest of the table; which one does not matter to the checks.
        if (quest.questType == TASK_TYEP_BRANCH) side = quest.refid;
    }
    tellQuests({{16000001, QUEST_STATUS_AVAILABLE}, {side, QUEST_STATUS_AVAILABLE}});
    EXPECT_EQ(static_cast<Text*>(part("taskFlag")->childByTag(111))->text(), "2");
    EXPECT_EQ(marksOn("renwu"), 1u);
    // Leaves one finished branch quest. The button then changes colour over time, and 0.8 seconds
    // is a moment at which its red is low, so the wait and the limit belong together.
    tellQuests({{side, QUEST_STATUS_COMPLETE}});
    passSeconds(0.8);
    EXPECT_LT(part("renwu")->color().r, 100);
    // A finished main quest alone must bring back full red and remove the mark, so the two kinds
    // of quest are treated differently.
    tellQuests({{16000001, QUEST_STATUS_COMPLETE}});
    passSeconds(0.8);
    EXPECT_EQ(part("renwu")->color().r, 255);
    EXPECT_EQ(marksOn("renwu"), 0u);

    // State 1 waits to be taken and brings the mark; state 2 has to remove it. The order matters,
    // since the second round would prove little without a mark to remove. The empty list makes
    // both rounds begin alike.
    for (const int state : {1, 2}) {
        const Value status = Value::table({{"reward_status", Value::list({state})}});
        push(protocolno::CONTACT_ACTIVE_REWARD_LIST, Value::table());
        push(protocolno::ACTIVE_REWARD_STATUS_CHANGE, Value::list({Value::list({status})}));
        EXPECT_EQ(marksOn("huodong"), state == 1 ? 1u : 0u);
    }

    pretend("UIMail");
    // The tap brings the button to its plain colour, so that the dimming after the letter can come
    // from nothing else.
    play("tap youjian\nwait 0.3");
    EXPECT_EQ(part("youjian")->color().r, 255);
    play(R"(server pushes MAIL_SEND_TO_PLAYER {"mail_id": 9, "mail": {"title": "信"}}
            wait 0.3)");
    EXPECT_LT(part("youjian")->color().r, 255);
}

TEST_F(TownHudTest, SixButtonsTellAtOnceAndInTheNextTownWhatWaitsBehindThem) {
    arrive();
    const Value quest = Value::table({{"state", QUEST_STATUS_AVAILABLE}});
    const Value prizes = Value::table({{"reward_status", Value::list({1})}});
    const Value applicant = Value::table({{"id", 7}, {"name", "阿青"}, {"asking", 1}});
    const Value letter = Value::table({{"title", "信"}, {"money", 5}, {"read_state", 1}});
    struct Case {
        const char* button;
        int message;
        Value nothing, something;
        // The quest and mail lists arrive with codes of their own; the others use this one.
        int code = msgno::SUCCESS;
    };
    const Case cases[] = {
        {"jineng", protocolno::PLAYER_UPDATE_BASIC, Value::table({{"SP", 0}}),
         Value::table({{"SP", 1000000}, {"money", 1000000}})},
        {"renwu", protocolno::QUEST_QUERY_LIST, Value::table(), Value::table({{16000001, quest}}),
         msgno::QUEST_LIST_SUC},
        {"huodong", protocolno::CONTACT_ACTIVE_REWARD_LIST, Value::table(),
         Value::list({Value::list({prizes})})},
        {"fanpai", protocolno::TURN_CARD_CAN_TURN, Value::table({{"left_turn_times", 0}}),
         Value::table({{"left_turn_times", 2}})},
        {"haoyou", protocolno::CONTACT_LIST, Value::table(),
         Value::table({{"friend_list", Value::list({applicant})}})},
        {"youjian", protocolno::MAIL_SHOW, Value::table(), Value::table({{9, letter}}),
         msgno::MAIL_SHOW_SUCCESS},
    };
    // Some buttons call by a mark and others by a tint, so either is enough.
    const auto calls = [this](const char* button) {
        return marksOn(button) > 0 || part(button)->color() != colors::White;
    };
    tellExperience(20, 0);
    // Clears what the login brought, before the first change of town, so that no button calls
    // until its own message arrives.
    for (const Case& c : cases) push(c.message, c.nothing, c.code);
    goToNextTown();
    for (const Case& c : cases) {
        EXPECT_FALSE(calls(c.button)) << c.button;
        push(c.message, c.something, c.code);
        // A tint needs a moment to move away from white.
        passSeconds(0.1);
        EXPECT_TRUE(calls(c.button)) << c.button;
    }
    // Nothing is sent after this change, so the new display must learn what waits from what the
    // client remembers. No time is given for it either.
    goToNextTown();
    for (const Case& c : cases) EXPECT_TRUE(calls(c.button)) << c.button << " in the next town";
}

TEST_F(TownHudTest, ABuffIsSeenInTown) {
    arrive();
    const auto buffs = the<Tables>().TB_Buff.byId();
    // A buff without an icon could not be seen, so the first one that has an icon is taken. The
    // table must contain one. The search yields a place in a list of pointers, hence the two
    // stars.
    const BuffRow& seen =
        **std::ranges::find_if(buffs, [](const BuffRow* row) { return !row->icon.empty(); });
    const Value lasting = Value::table({{"time", 100}, {"count", 1}});
    push(protocolno::BUFF_CHANGE_INFOR,
         Value::table({{playerId, Value::table({{seen.buff_id, lasting}})}}));
    play("wait for buff");
}

TEST_F(TownHudTest, AButtonWonOnTheWayIsCelebratedInTown) {
    arrive();
    the<SceneMgr>().switchTo(the<SceneMgr>().getSceneId());
    // The unlock has to come while UILoading is up; its celebration must be kept until the town is
    // there, not lost with the old one.
    play("wait for UILoading");
    the<OpenIconMgr>().openIconByTask(16000008);
    play("wait for UnlockEffect\nwait until gone UnlockEffect\nexpect qianghua");
}

TEST_F(TownHudTest, TheSignInGlowsFromTheNextTownOnUntilItIsTapped) {
    logInAsHero(20);
    pretend("UISign");
    play("tap qiandao");
    the<UIMgr>().closeAll();
    push(protocolno::SIGN_CAN_SIGN, {});
    play(R"(server pushes PUSH_ASKING_FRIEND {"id": 7, "name": "阿青"})");
    settle();
    EXPECT_EQ(marksOn("qiandao"), 0u);
    // The friend's request was sent last and is already marked, so the missing mark on the sign-in
    // is a decision and not a message still on its way.
    EXPECT_EQ(marksOn("haoyou"), 1u);

    goToNextTown();
    EXPECT_EQ(marksOn("qiandao"), 1u);
    play("tap qiandao");
    EXPECT_EQ(marksOn("qiandao"), 0u);
}

TEST_F(TownHudTest, TwoUnlocksAtOnceComeInTurnAndLeaveNoLock) {
    arrive();
    the<Config>().CONFIG_SKIP_NEWGUIDE = false;
    // Gives both buttons a guide that depends on their icon, so the checks below can see it wait
    // as soon as the unlock is asked for.
    the<Tables>().TB_newGuideCondition.read(R"(
id | conditionType | buttonIcon
1  | icon          | jineng
2  | icon          | qianghua
)");
    const auto hasGuideOf = [](const char* key) {
        return the<NewGuideMgr>().checkIfInCond(NEW_ICONOPEN, key);
    };
    the<OpenIconMgr>().openIconByTask(16000001);
    EXPECT_TRUE(hasGuideOf("jineng"));
    play("wait 0.3\npicture town-unlock.png\nwait 0.7");
    // One second after the first unlock, while that is still being celebrated, so this one has to
    // queue.
    the<OpenIconMgr>().openIconByTask(16000008);
    EXPECT_TRUE(hasGuideOf("qianghua"));
    // The tap falls into the celebration and must not fold the menu. By 3.7 seconds after the
    // first unlock its button is there and the second is still to come.
    play("tap 1078 66\nexpect no jineng\nwait 2.7\nexpect jineng\nexpect no qianghua");
    EXPECT_TRUE(menu().menuControlFlag);
    play("wait 3.7\nexpect qianghua");
    // For a new hero the bag is in place 1; two buttons have come in between. The tap that follows
    // must fold the menu again, which shows that the lock is gone.
    EXPECT_EQ(slotOf("beibao"), 3);
    play("tap menu_btn");
    EXPECT_FALSE(menu().menuControlFlag);
}

TEST_F(TownHudTest, TheTopBarMakesRoomAndClosesItsGaps) {
    arrive();
    for (const int quest : {16000010, 16000013}) {
        the<OpenIconMgr>().openIconByTask(quest);
        // Long enough for one celebration to end, so the second unlock does not have to queue.
        passSeconds(3.7);
    }
    EXPECT_EQ(slotOf("fanpai", "upPosModel"), 3);
    for (const bool isShown : {false, true}) {
        // Hidden first and then shown: fanpai moves from place 3 to 2 and back again. The wait
        // lets the buttons slide to rest, since slotOf would give a fraction on the way.
        the<NotifyMgr>().push(UIMainMenu::TopBarEvent,
                              Value::table({{"btnName", "qiandao"}, {"isShow", isShown}}));
        passSeconds(0.7);
        EXPECT_EQ(part("qiandao")->isVisible(), isShown);
        EXPECT_EQ(slotOf("fanpai", "upPosModel"), isShown ? 3 : 2);
    }
}

TEST_F(TownHudTest, AQuestsRewardsShowInARowAndFlyAway) {
    arrive();
    // The flying rewards are found as direct children of the scene at depth 1000, in the order of
    // the scene's children.
    const auto cells = [] {
        std::vector<float> places;
        for (const auto& node : the<SceneMgr>().getScene()->children()) {
            if (node->zOrder() == 1000) places.push_back(node->x());
        }
        return places;
    };
    UITaskAni::playEffectTaskCompleted(16000001);
    play("wait 0.2\npicture town-burst.png\nwait 0.8\npicture town-rewards.png");
    // Three cells, 96 apart, with the middle one at 568.
    EXPECT_EQ(cells(), (std::vector<float>{472, 568, 664}));
    // They leave one after another: 1.75 seconds after the start one has gone, and half a second
    // later none is left.
    passSeconds(0.75);
    EXPECT_EQ(cells().size(), 2u);
    passSeconds(0.5);
    EXPECT_TRUE(cells().empty());
}

TEST_F(TownHudTest, ChatLinesSayWhoSpeaksAndWrapBetweenCharacters) {
    // Set before the lines are built, because a line reads differently when the hero himself
    // speaks: his own name cannot be tapped, and a private line of his names the listener.
    the<DTRole>().name = "小梅";
    const auto read = [](const Widget& row) {
        std::string text;
        for (const auto& piece : row.children()) text += static_cast<Widget&>(*piece).shownText();
        return text;
    };
    using enum ChatChannel;
    const std::tuple<ChatMessage, const char*, bool> cases[] = {
        {{System, "", 0, "好"}, "【系统】好", false},
        {{World, "阿青", 2, "好"}, "【世界】【VIP2】阿青: 好", true},
        {{Voice, "小梅", 0, "好"}, "【传音】小梅: 好", false},
        {{Guild, "阿青", 0, "好", "", 0}, "【公会】公告: 好", false},
        {{Private, "小梅", 0, "好", "阿青"}, "【私聊】您对阿青: 好", true},
        {{Private, "阿青", 0, "好", "小梅"}, "【私聊】阿青对您: 好", true},
    };
    for (const auto& [line, text, isTappable] : cases) {
        const ChatRows rows = packChatMsg(line, [](Widget&) {});
        // A line of the system has no tappable name, so a missing widget and one that takes no
        // touch count the same.
        const auto* name = findNodeByName<Widget>(rows.at(0).get(), "chatName");
        EXPECT_EQ(read(*rows.at(0)), text);
        EXPECT_EQ(name != nullptr && name->isTouchEnabled(), isTappable) << text;
    }

    ChatMessage speech;
    // The three characters take one, three and two bytes in UTF-8, so a break at a wrong byte
    // would spoil the text. The slash also begins no emoticon here and must stay.
    for (int time = 0; time < 40; ++time) speech.message += "/好é";
    EXPECT_EQ(getMsgWidgets(speech).size(), 2u);
    speech.message += speech.message;
    std::string all;
    for (const auto& row : packChatMsg(speech, {})) {
        EXPECT_LE(row->contentSize().width, 880);
        all += read(*row);
    }
    // Rows may add spaces. The message has none of its own, so removing them cannot hide a lost
    // character.
    std::erase(all, ' ');
    EXPECT_EQ(all, "【系统】" + speech.message);
}

}  // namespace
}  // namespace game
