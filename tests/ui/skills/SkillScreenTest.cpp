/*
 * Plays through the skill screens: raising and learning skills, the preview on the stage, the
 * reminder for new skills and the choice of keys. Helpers change the server's record and push it
 * to the client, so both sides agree before a test begins. The preview is watched through two
 * things, the state of its model and the looks of the keys below it. Figures load over time, so
 * several tests depend on how much time passes between a tap and a check.
 */
#include "engine/armature/ArmatureCache.h"
#include "engine/draw/TextureCache.h"
#include "engine/play/Seen.h"
#include "practice/role/Purse.h"
#include "src/state/skills/CacheSkill.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/ui/skills/UISkill.h"
#include "src/world/role/Player.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

constexpr int Lift = 10050400;    // B
constexpr int Ferry = 10050600;   // A B
constexpr int Anchor = 10053200;  // comes at level 16
constexpr int Ultimate2 = 10053600;

class SkillScreenTest : public ScreenTest {
protected:
    /// With its model on the stage.
    UISkill& openSkills() {
        UISkill& screen = *the<UIMgr>().open<UISkill>();
        passSeconds(0.2);
        return screen;
    }
    void setSkill(int skillClass, int level) {
        // The record is changed first and then sent to the client as if it had asked for it. A
        // push alone would leave the server with the old level.
        setTruth("skills", truth("skills").set(skillClass, level));
        push(protocolno::SKILL_QUERY, truth("skills"), msgno::SKILL_QUEST_SUC);
    }
    static std::string label(const char* name) {
        return partOf<Text>(the<UIMgr>().getTopUI(), name)->text();
    }
    /// The look of each key below the stage: "sn" while the second of two blows is played.
    static std::string keyLooks(const UISkill& screen) {
        std::string looks;
        for (const auto& key : partOf(&screen, "play_skill_combine")->children()) {
            const std::string& path = static_cast<Picture&>(*key).picture();
            // Takes the letter in front of a four-character ending: "key_n.png" gives n. A d is a
            // blow still to come, n the one being played and s one that is done. This needs every
            // child to be a picture with a path of five characters or more.
            looks += path[path.size() - 5];
        }
        return looks;
    }
    /// In no time, so that nothing loads meanwhile.
    static void tapAtOnce(UISkill& screen, int skillClass) {
        for (const Node* shown : allShown()) {
            // The button itself does not know its skill, the row around it carries the class as
            // its tag. Only buttons that are shown are found, so the right tab has to be open.
            if (shown->name() != "skillItemBtn" || shown->parent()->tag() != skillClass) continue;
            return the<Touches>().tap(middleOf(*shown));
        }
        // Notes the failure but does not stop the test, so the checks after it still run.
        ADD_FAILURE() << skillClass << " is not listed on " << screen.getType();
    }
    void tellLearned(const Value& levels) {
        push(protocolno::SKILL_UPDATE, levels, msgno::SKILL_UPDATE_SUC);
    }
};

TEST_F(SkillScreenTest, RaisesTheSelectedSkillAndShowsWhatIsLeft) {
    logInAsHero(20);
    setSkill(Ferry, 1);
    play(R"(
        open UISkill
        tap text {TB_skill_lev 10050601 name}
        expect text 1/20
        expect itemMoney
        expect itemSp
    )");
    // The labels are compared with the server's record, not with a computed rest, so a wrong
    // deduction on the client alone would show.
    EXPECT_EQ(label("skill_sp"), truth("basic")["SP"].text());
    play(R"(
        tap skillinfo_upgradeBtn
        expect sent SKILL_UPGRADE [10050600]
        wait for text 2/20
        wait 0.2
    )");
    EXPECT_EQ(label("skill_sp"), truth("basic")["SP"].text());
    EXPECT_EQ(label("skill_money"), truth("basic")["money"].text());
    // Without money the level stays at 2, which shows that the client does not raise the skill
    // ahead of the answer.
    play(R"(
        server sets money 0
        tap skillinfo_upgradeBtn
        wait for text 角色金币不足
        expect text 2/20
        expect no skill_updateFlag
    )");
}

TEST_F(SkillScreenTest, ARaisedSkillHitsHarderWithoutANewLogin) {
    logInAsHero(60);
    for (const int skillClass : {Ferry, Ultimate2}) {
        // The next level is looked up before the raise, because afterwards it would be the one
        // after that. The new ratio then has to be found under the data id of that level.
        const SkillLevRow& next = *SkillFacts::of(skillClass)->next;
        the<CacheSkill>().UpgradeSkillData(skillClass);
        settle();
        const auto& factors = the<CacheSkillQuickSet>().getSkillLevelHurtRatio();
        EXPECT_EQ(factors.at(next.skillDataID).hurtRatio, next.hurtRatio) << next.name;
    }
}

TEST_F(SkillScreenTest, ASkillThatNeedsNoItemShowsNoneAndOneAtItsTopCannotBeRaised) {
    logInAsHero(60);
    setSkill(Lift, 20);
    setSkill(Ferry, 1);
    openSkills();
    EXPECT_TRUE(label("useItemName").ends_with("："));
    // At the top level there is nothing more to pay. Three labels are joined so that one
    // comparison covers them all.
    EXPECT_EQ(label("mynum") + label("upLvUseNum") + label("skillinfo_levelneed_v"), "0/0?");
    EXPECT_FALSE(partOf(the<UIMgr>().getTopUI(), "skillinfo_upgradeBtn")->isTouchEnabled());
    play(
        "expect text 满 级\nexpect text 不可升级\ntap text {TB_skill_lev 10050601 name}\nexpect "
        "text 升 级");
    EXPECT_EQ(label("useItemName") + label("mynum") + label("upLvUseNum"), "");
    play("tap text {TB_skill_lev 10050501 name}\nexpect text {TB_skill_lev 10050501 CD_time}秒");
}

TEST_F(SkillScreenTest, APassiveSkillIsGraspedOnItsOwnTab) {
    logInAsHero(20);
    const std::int64_t power = the<DTRole>().mFight;
    // Throws out all other skills, after which setSkill() pushes the reduced record to the client.
    // The fighting power before and after shows that the loss counts, and it serves as the base
    // for the gain at the end.
    setTruth("skills", Value::table({{Lift, 1}}));
    setSkill(Lift, 1);
    const std::int64_t without = the<DTRole>().mFight;
    EXPECT_LT(without, power);
    play(R"(
        open UISkill 3
        expect text 可领悟
        expect text 未领悟
        expect text 没有学会该技能
        expect no skillinfo_cd
        expect no panel_item_use
        tap text 领 悟
        wait for text 领悟成功
        expect text Lv.1
        tap skill_initiativeBtn
        expect no text 可领悟
        expect text {TB_skill_lev 10050601 name}
    )");
    EXPECT_GT(the<DTRole>().mFight, without);
}

TEST_F(SkillScreenTest, ThePreviewLightsKeyAfterKeyAndGoesHome) {
    logInAsHero(20);
    UISkill& screen = openSkills();
    const Player& model = *screen.preview().role();
    const Point home = model.position();
    tapAtOnce(screen, Ferry);
    // The first look is taken before any time passes, when both keys still wait.
    std::vector<std::string> seen = {keyLooks(screen)};
    bool hasMoved = false;
    for (int step = 0; step < 160; ++step) {
        passSeconds(Director::StepSeconds);
        // Only changes are written down, so the order of the looks is checked without fixing how
        // long each blow takes.
        if (keyLooks(screen) != seen.back()) seen.push_back(keyLooks(screen));
        // Without this, a model that never left its place would also pass the check that it came
        // home.
        hasMoved = hasMoved || model.position() != home;
    }
    EXPECT_EQ(seen, (std::vector<std::string>{"dd", "nd", "sn", "ss"}));
    EXPECT_TRUE(hasMoved);
    EXPECT_EQ(model.position(), home);
    EXPECT_EQ(model.state, ROLESTATE_STAND);
}

TEST_F(SkillScreenTest, OnlyTheLatestTapPlaysWhenItsFiguresHaveLoaded) {
    logInAsHero(20);
    UISkill& screen = openSkills();
    const Player& model = *screen.preview().role();
    tapAtOnce(screen, Ferry);
    tapAtOnce(screen, Lift);
    // Neither figure has loaded yet, so the model still stands after both taps. When they arrive,
    // only the second skill may begin, and its single key lights up.
    ASSERT_EQ(model.state, ROLESTATE_STAND);
    passSeconds(0.1);
    EXPECT_EQ(model.skillId, "1011");
    EXPECT_EQ(keyLooks(screen), "n");
    // Changing the tab breaks off the skill that is playing and clears its keys.
    play("tap skill_passivityBtn");
    EXPECT_EQ(model.state, ROLESTATE_STAND);
    EXPECT_EQ(keyLooks(screen), "");
}

TEST_F(SkillScreenTest, ThePreviewKnowsNoCoolDownAndRunsOutOfNothing) {
    logInAsHero(20);
    UISkill& screen = openSkills();
    // Each round takes three seconds: after one the second blow is playing, after three both are
    // done. The next tap follows at once, and ten rounds show that nothing is used up.
    for (int time = 0; time < 10; ++time) {
        tapAtOnce(screen, Ferry);
        passSeconds(1);
        EXPECT_EQ(screen.preview().role()->state, ROLESTATE_SKILL) << time;
        EXPECT_EQ(keyLooks(screen), "sn") << time;
        passSeconds(2);
        EXPECT_EQ(keyLooks(screen), "ss") << time;
    }
}

// The slow tests have a suite name of their own, so a filter can pick them or leave them out.
class SkillScreenLongTest : public SkillScreenTest {};

TEST_F(SkillScreenLongTest, EveryActiveSkillOfBothHeroesPlaysToItsLastKey) {
    for (const int profession : {1, 2}) {
        logInAsHero(60, profession);
        UISkill& screen = openSkills();
        // The screen hands its preview out as const, but the test starts each skill on it directly
        // instead of tapping through the list.
        auto& preview = const_cast<SkillPreview&>(screen.preview());
        for (const int skillClass : the<CacheSkill>().getPlayerSkillTable()) {
            const SkillFacts skill = *SkillFacts::of(skillClass);
            if (skill.row.skill_type != TYPE_INITIATIVE) continue;
            preview.selectSkillPlayinfo(skill.blow());
            preview.playSkillAnimation(skill.row);
            passSeconds(6);
            // Each key of the blow must have been played within the six seconds, so a skill with
            // two keys has to end as "ss".
            EXPECT_EQ(keyLooks(screen), std::string(skill.blow()->skillKey.size(), 's'))
                << skill.row.name;
        }
        screen.close();
    }
}

TEST_F(SkillScreenLongTest, AHundredOpeningsLeaveNoFigureTimerOrTexture) {
    logInAsHero(20);
    const auto leftOver = [&] {
        // Time passes and the texture cache is purged before counting, so that what was on its way
        // out is not taken for a leak. Both measurements are made in the same way.
        passSeconds(0.5);
        the<TextureCache>().purge();
        return std::tuple(the<ArmatureCache>().count(), the<TextureCache>().count(),
                          the<Scheduler>().count());
    };
    passSeconds(5);
    // The first opening, without a figure, brings what every screen keeps: the letters.
    the<UIMgr>().open<UISkill>()->close();
    const auto before = leftOver();
    for (int opening = 0; opening < 100; ++opening) {
        UISkill& screen = *the<UIMgr>().open<UISkill>();
        // Closed before the model is asked for, while it loads, while a skill loads, and as it
        // plays.
        steps(opening % 2);
        // The four cases take turns, 25 times each. Remainder 0 closes at once and 1 after one
        // step. Remainder 2 closes right after the tap on a skill, and 3 half a second later.
        if (opening % 4 >= 2) {
            passSeconds(0.1);
            tapAtOnce(screen, Ferry);
        }
        if (opening % 4 == 3) passSeconds(0.5);
        screen.close();
        // Two steps let the closing finish before the next opening.
        steps(2);
    }
    EXPECT_EQ(leftOver(), before);
}

TEST_F(SkillScreenTest, ALostLineEndsThePreview) {
    logInAsHero(20);
    const std::string figure = the<Tables>().TB_armature.find("101000")->armatureFile;
    tapAtOnce(openSkills(), Ferry);
    // The tap alone makes the cache read the figure. When the line is cut and the login is back,
    // it must have been let go again.
    EXPECT_TRUE(the<ArmatureCache>().isRead(figure));
    play("server cuts\ntap text 确定\nwait for UILoginEnter\nwait 2");
    EXPECT_FALSE(the<ArmatureCache>().isRead(figure));
}

TEST_F(SkillScreenTest, ALevelsNewSkillIsAnnouncedAndEndsUpOnAKey) {
    logInAsHero(15);
    // The rows are numbered by level, so this is level 15, one below the level at which the skill
    // comes.
    const auto levels = the<Tables>().TB_player_lev.find(10001015);
    // Gives what is missing to the next level and one point more: with 1000 needed and 300 there,
    // that is 701.
    practice::earn(role(),
                   Value::table({{"exp", levels->up_exp - truth("basic")["exp"].whole() + 1}}));
    play(R"(
        wait for text 领悟新技能:{TB_skill_lev 10053201 name}
        expect text 点击设置快捷键
        picture skill-reminder.png
        wait for UISkillQuickSet
        wait 0.5
        picture skill-seated.png
        wait until gone UISkillQuickSet
        expect sent PLAYER_SET_KEY_SEAT_INFOR
    )");
    EXPECT_TRUE(the<CacheSkillQuickSet>().getSkillIndex(SkillFacts::of(Anchor)->row.skillDataID));
}

TEST_F(SkillScreenTest, APassiveSkillIsAnnouncedAsSoonAsItCanBeLearned) {
    constexpr int Shadow = 20110900;
    // A skill's levels follow its class number, so adding 1 gives its first level. The hero starts
    // one level short of what that row asks for.
    logInAsHero(the<Tables>().TB_skill_lev.find(Shadow + 1)->player_lev - 1);
    const auto levels = the<Tables>().TB_player_lev.find(10001000 + the<DTRole>().mLevel);
    practice::earn(role(),
                   Value::table({{"exp", levels->up_exp - truth("basic")["exp"].whole() + 1}}));
    // The number of his new power comes first.
    play(R"(
        wait 0.5
        expect no skillItem
        tap text 可领悟新技能:{TB_skill_lev 20110901 name}
        wait for UISkillInfo
        picture skill-to-learn.png
        tap text 领悟
        expect sent SKILL_UPGRADE [20110900]
        wait for text 领悟成功
    )");
    EXPECT_EQ(truth("skills")[Shadow].whole(), 1);
}

TEST_F(SkillScreenTest, TheReminderWaitsForWhatItHasOpened) {
    logInAsHero(60);
    play("open UIBag");
    // One active skill is followed by three passive ones. While the bag is open no reminder may
    // show, and each reminder that opens a screen holds back the next until that screen is closed.
    // Active skills lead to the choice of keys and passive ones to their details.
    tellLearned(Value::table({{Ultimate2, 1}, {20110300, 1}, {20110400, 1}, {20110500, 1}}));
    play(R"(
        wait 4
        expect no skillItem
        tap btnReturn
        tap text 领悟新技能:{TB_skill_lev 10053601 name}
        wait for skillquickset_pan2
        expect no skillItem
        tap skillquickset_back
        wait for text 领悟新技能:{TB_skill_lev 20110301 name}
        wait for text 领悟新技能:{TB_skill_lev 20110401 name}
        expect no UISkillInfo
        tap text 点击查看技能详情
        wait 4
        expect no skillItem
        tap skillinfo_back
        wait for text 领悟新技能:{TB_skill_lev 20110501 name}
        tap text 点击查看技能详情
    )");
    // The news comes while a detail screen is still open. Closing everything at once has to set
    // the reminder free just as the back button does.
    tellLearned(Value::table({{20110400, 1}}));
    // As when the menu gets a new button.
    the<UIMgr>().closeAll();
    play("wait for text 领悟新技能:{TB_skill_lev 20110401 name}");
}

TEST_F(SkillScreenTest, ASkillChangesPlacesAndThrowsNoneOffTheKeys) {
    logInAsHero(20);
    const auto& seats = the<CacheSkillQuickSet>().getSkillQuickPositon().normal;
    // The seats are a reference to the live state, so the old order has to be copied before
    // anything is changed.
    const std::vector<int> before = seats;
    const auto place = std::ranges::find(before, Anchor, skillClassOf) - before.begin();
    // On the first key already, the skill would have nothing to change places with.
    ASSERT_NE(place, 0);
    const std::string row = std::to_string(before[place]);
    // The letter after the last seat: with five seats, A to E, it is F, and no such button may
    // exist.
    const char keyWithoutSkill = static_cast<char>('A' + before.size());
    play("open UISkillQuickSet [" + row + "]\nexpect no skillquickset_btn_" + keyWithoutSkill + R"(
        expect text BC
        tap skillquickset_btn_A
    )");
    EXPECT_EQ(label("skillquickset_keys_A"), SkillFacts::of(Anchor)->blow()->skillKey);
    // After a choice the screen stays open and sends nothing, even after four seconds. The order
    // is sent when it is left.
    play(R"(
        wait 4
        expect unsent PLAYER_SET_KEY_SEAT_INFOR
        tap skillquickset_back
        expect sent PLAYER_SET_KEY_SEAT_INFOR
    )");
    std::vector<int> after = before;
    // The chosen skill moves to the first seat and the one from there takes the seat it left: [a,
    // b, c, k] becomes [k, b, c, a].
    std::swap(after[0], after[place]);
    EXPECT_EQ(seats, after);
    // A fight that begins meanwhile takes nothing back.
    play("open UISkillQuickSet [" + row + "]\ntap skillquickset_btn_B");
    // From the first key the skill now goes to the second, which makes [b, k, c, a].
    std::swap(after[0], after[1]);
    the<UIMgr>().closeAll();
    play("wait 0.1\nexpect sent PLAYER_SET_KEY_SEAT_INFOR");
    // Whoever begins to choose has time for it, though the reminder's screen closes by itself.
    play("open UISkillQuickSet [" + row + R"(, 1]
        wait 2
        tap skillquickset_btn_B
        wait 2
        expect UISkillQuickSet
        wait until gone UISkillQuickSet
    )");
    // A new login reads the seats from the server, so the order has been kept there. The last
    // choice was the key the skill already had and changes nothing.
    logInAsHero(20);
    EXPECT_EQ(seats, after);
}

TEST_F(SkillScreenTest, KeysThatTheServerHasNotToldAreNotWrittenOver) {
    logInAsHero(20);
    // The refusal leaves the client without the seats from the server. Sending its own on the way
    // out would replace the player's real order with an empty or wrong one.
    push(protocolno::PLAYER_GET_KEY_SEAT_INFOR, {}, msgno::FAILED);
    play("open UISkillQuickSet [" + std::to_string(SkillFacts::of(Anchor)->row.id) + "]");
    play("tap skillquickset_back\nwait 0.5\nexpect unsent PLAYER_SET_KEY_SEAT_INFOR");
}

TEST_F(SkillScreenTest, WhoeverReachesForTheButtonOfACardThatHasJustClosedTapsNothing) {
    logInAsHero(20);
    play("open UISkillQuickSet [" +
         std::to_string(the<CacheSkillQuickSet>().getSkillQuickPositon().normal.front()) + ", 1]");
    // The button is measured while it still exists. After the screen has closed only the computed
    // point may be used, not the node.
    const engine::Node& button = *findNodeByName(the<UIMgr>().getTopUI(), "skillquickset_back");
    const engine::Size size = button.contentSize();
    const engine::Point middle = button.toWorld({size.width / 2, size.height / 2});
    // The tap comes right after the screen has gone and lands where the button was. What lies
    // beneath, such as a quest, must not take it.
    play("wait until gone UISkillQuickSet\ntap " + std::to_string(middle.x) + " " +
         std::to_string(middle.y) + "\nwait 0.5\nexpect unsent QUEST_ACCEPT");
    EXPECT_FALSE(the<UIMgr>().isAnyOpen());
}

TEST_F(SkillScreenTest, TheDetailScreenAlwaysAsksAndTheConfirmAsksForTheClass) {
    logInAsHero(20);
    // The skill is already at its top, and the detail screen still lets the player ask, so the
    // refusal comes after the tap.
    setSkill(Lift, 20);
    // The confirm screen is opened with the row of the second level, 20110102, but the request has
    // to name the class, 20110100.
    play(R"(
        open UISkillInfo [10050400]
        expect text 消耗怒气：
        expect text ？
        tap text 升级
        wait for text 已经达到最高等级
        tap skillinfo_back
        open UISkillTip 20110102
        tap skillTip_ensureBtn
        expect sent SKILL_UPGRADE [20110100]
        wait until gone UISkillTip
    )");
}

}  // namespace
}  // namespace game
