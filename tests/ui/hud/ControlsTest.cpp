/*
 * Drives the stick, the keys, the skill buttons and auto-fight with scripted fingers and keys and
 * checks what the hero does. Movement is judged by his position before and after a script, mostly
 * by its sign alone. Fingers and keys stay down from one script to the next until they are let go,
 * so many checks depend on what an earlier step left pressed. The later tests push messages as the
 * server would, to change skills, doors or a world boss's countdown while the controls are on the
 * screen.
 */
#include <ranges>

#include "engine/input/Keys.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/ui/hud/controls/UIController.h"
#include "src/ui/notices/FightUpEffect.h"
#include "src/ui/stack/UIScreenLock.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/scene/CopyEnd.h"
#include "tests/practice/Adventurer.h"
#include "tests/ui/InFight.h"

namespace game {
namespace {

using engine::Point;

class ControlsTest : public InFight {
protected:
    /// How far the hero gets while the script is played.
    Point walked(const std::string& script) {
        // A copy of the position, taken before the script runs, so that the hero's walking cannot
        // change it.
        const Point start = hero().position();
        play(script);
        return hero().position() - start;
    }
    static ControllerStick& stick() { return hud().controller->stick; }
};

TEST(StickTest, SnapsToTheNearestOfEightDirections) {
    // The turn from straight to slanting lies at 22.5 degrees, whose tangent is about 0.414. So 41
    // beside 100 is still straight up, while 42 beside 100 is slanting. An offset of zero counts
    // as up.
    const std::pair<Point, Point> cases[] = {{{0, 0}, {0, 1}},     {{41, 100}, {0, 1}},
                                             {{42, 100}, {1, 1}},  {{100, -41}, {1, 0}},
                                             {{-1, -50}, {0, -1}}, {{-70, -60}, {-1, -1}}};
    for (const auto& [offset, signs] : cases) {
        const Point way = ControllerStick::snapped(offset);
        // A slanting direction of length one has parts of about 0.71, which round to 1, so the
        // check compares signs and not lengths.
        EXPECT_EQ((Point{std::round(way.x), std::round(way.y)}), signs) << offset.x;
    }
}

TEST_F(ControlsTest, AThumbInTheLowerLeftQuarterWalksTheHero) {
    enterQuietly();
    EXPECT_EQ(walked("finger down 569 300\nwait 0.3\nfinger up"), Point{});
    // This finger lands so near the middle of the stick that he turns to the left without taking a
    // step.
    EXPECT_EQ(walked("finger down 151 134\nwait 0.3\nfinger up"), Point{});
    EXPECT_EQ(hero().direction(), ELEMENTDIRE::LEFT) << "a slight push only turns him";

    const Point way = walked("finger down 560 134\nwait 0.5");
    EXPECT_GT(way.x, 100);
    EXPECT_EQ(way.y, 0);
    // The point 20 134 would send him left if the second finger took over the stick. That he still
    // goes right in the next check shows that the first one keeps it.
    play("finger 2 down 20 134\nfinger 2 up");
    EXPECT_GT(walked("wait 0.2").x, 0) << "a second finger does not take the stick";
    play("finger 2 down buttonA");
    EXPECT_EQ(hero().state, ROLESTATE_SKILL) << "but it strikes, as it comes down";
    // The second and a half lets the strike run out before he is expected to stand still.
    play("finger 2 up\nfinger up\nwait 1.5");
    EXPECT_EQ(walked("wait 0.3"), Point{});
}

TEST_F(ControlsTest, KeysWalkAndStrikeBesideTheMouse) {
    enterQuietly();
    const Point slant = walked("hold w d 0.2");
    EXPECT_GT(slant.x, 0);
    EXPECT_GT(slant.y, 0);
    play("wait 1");
    // Only y is checked: two opposite keys must not make him drift up or down, and which of them
    // wins is left open.
    EXPECT_EQ(walked("hold a d 0.3").y, 0);
    // The finger pulls to the left and stays down while the key strikes, so the stick has to
    // remain active through the skill.
    play("wait 1\nfinger down 20 134\npress j");
    EXPECT_EQ(hero().state, ROLESTATE_SKILL);
    EXPECT_TRUE(stick().isActiveState());
    // The key overrides the finger only while it is held; once it is up, the finger that never
    // left leads to the left again.
    play("wait 1\nhold d 0.2");
    EXPECT_LT(walked("wait 0.3").x, 0) << "the mouse leads again";
    play("finger up\nwait 1");

    // Pressed directly and not with the script's "hold", because the key has to stay down over
    // several scripts. The finger then lands where it would lead left, yet he must keep running
    // right.
    the<engine::Keys>().press('d');
    EXPECT_GT(walked("finger down 20 134\nwait 0.3").x, 0) << "a click turns nobody who runs";
    EXPECT_GT(walked("finger up\nwait 0.3").x, 0) << "and stops nobody";
    the<engine::Keys>().release('d');
}

TEST_F(ControlsTest, AKeyThatIsHeldThroughADoorLeadsOnBehindIt) {
    logInAsHero(20);
    // The key goes down in one scene and no new press follows in the next, so the walk there can
    // come only from the key's lasting state.
    the<engine::Keys>().press('d');
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", BambooLevel}}));
    // Kept in a member and not in a local, so that whatever hold() gives back lasts as long as the
    // test does.
    mQuiet = the<AiMgr>().hold();
    EXPECT_GT(walked("wait 3").x, 0);
    the<engine::Keys>().release('d');
    play("wait 1");
    EXPECT_EQ(walked("wait 0.3"), Point{});
}

TEST_F(ControlsTest, AThumbThatIsThereAlreadyLeadsHimAsSoonAsItStirs) {
    logInAsHero(20);
    play("finger down 300 134");
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", BambooLevel}}));
    mQuiet = the<AiMgr>().hold();
    play("wait 2");
    // One unit of movement is enough to make the resting finger lead. He goes right because 301
    // lies to the right of the stick's middle.
    EXPECT_GT(walked("finger move 301 134\nwait 0.3").x, 0) << "behind a door";
    play(
        "finger 2 down btnAutoFight\nfinger 2 up\nwait 0.5\nfinger 2 down close_auto\nfinger 2 up");
    EXPECT_FALSE(stick().isActiveState());
    // The finger moves back to the left, from 301 to 300, and he still walks right: the finger's
    // place decides, not the way it moves.
    EXPECT_GT(walked("finger move 300 134\nwait 0.3").x, 0) << "after auto-fight";
    play("finger up\nwait 1\nfinger 2 down btnAutoFight\nfinger 2 up\nfinger down 20 134");
    play("wait 0.5\nfinger 2 down close_auto\nfinger 2 up");
    // The mirror case: the finger stirs to the right, from 20 to 21, but lies left of the middle,
    // so he walks left.
    EXPECT_LT(walked("finger move 21 134\nwait 0.3").x, 0) << "it came down during auto-fight";
    play("finger up");
}

TEST_F(ControlsTest, AThumbFromTheBorderLeadsHimOnceItIsInThePicture) {
    enterQuietly();
    // Both fingers come down outside the picture, at negative x. Finger 2 then stays outside at
    // -30, and finger 3 gets only as far as x 1, which does not steer yet.
    play("finger 2 down -60 200\nfinger 3 down -1 100");
    EXPECT_EQ(walked("finger 2 move -30 200\nfinger 3 move 1 100\nwait 0.3"), Point{})
        << "a hand holds the device";
    EXPECT_GT(walked("finger down 300 134\nwait 0.3\nfinger up").x, 0) << "another thumb steers";
    play("wait 1");
    // At x 5 the same finger 2 is far enough inside to lead, although it first touched outside.
    EXPECT_LT(walked("finger 2 move 5 134\nwait 0.3").x, 0);
    // Once it leads, it may slip out over the border again without stopping him.
    EXPECT_LT(walked("finger 2 move -30 134\nwait 0.3").x, 0) << "he goes on";
    // Coming in from the border gives no more rights than a plain touch: at height 400 there is no
    // stick to take.
    play("finger 2 up\nwait 1\nfinger down -30 400");
    EXPECT_EQ(walked("finger move 30 400\nwait 0.3\nfinger up"), Point{}) << "no stick up there";
}

TEST_F(ControlsTest, WhoSlidesOffAPersonSteersAndWhoTapsHimTalks) {
    logIn("小梅");
    const engine::Node& carver = *the<SceneMgr>().getNpcById(11000001);
    engine::Touches& touches = the<engine::Touches>();
    // Where he stands on the screen then.
    const auto standAside = [&](float x) {
        // The hero is put x units beside the carver, and a second passes before the carver's place
        // on the screen is taken, since that place depends on where the view stands by then.
        hero().setPosition(carver.position() + Point{x, 0});
        passSeconds(1);
        return carver.toWorld({0, 60});
    };
    // How far the hero gets.
    const auto slide = [&](Point start, float way) {
        // Leaves the finger down on purpose, so that each caller can decide whether it is lifted,
        // moved on or cancelled.
        const Point from = hero().position();
        touches.began(1, start);
        touches.moved(1, start + Point{0, way});
        passSeconds(0.3);
        return lengthOf(hero().position() - from);
    };

    // With the hero 300 to the right, the carver appears inside the stick's area, so one touch
    // could mean either walking or talking. The distance slid has to settle it.
    const Point left = standAside(300);
    ASSERT_TRUE(ControllerStick::isActiveAt(left));
    // A slide of 20 still counts as a tap, so he stands and the carver is asked; a slide of 30
    // below steers.
    EXPECT_EQ(slide(left, 20), 0);
    touches.ended(1, left + Point{0, 20});
    play("expect sent COMMON_SCENE_QUERY_NPC\nwait for UINpcDialogue");
    the<UIMgr>().closeAll();
    passSeconds(1);

    EXPECT_NE(slide(left, 30), 0);
    touches.moved(1, left);
    // The view has moved with the hero, so the carver's place is worked out anew. The finger is
    // lifted right on him and he must still not be asked, because the touch has already become a
    // walk.
    touches.ended(1, carver.toWorld({0, 60}));
    play("wait 0.5\nexpect unsent COMMON_SCENE_QUERY_NPC");
    EXPECT_FALSE(stick().isActiveState());

    // A late answer comes while the finger is down.
    standAside(300);
    // The finger is down but has not slid yet when the window opens, so its later move of 60 must
    // no longer become a walk.
    touches.began(1, left);
    play("open UINpcDialogue {\"npc_id\": 11000001}");
    touches.moved(1, left + Point{60, 0});
    EXPECT_FALSE(stick().isActiveState()) << "nobody walks off behind a window";
    touches.cancelled(1);
    the<UIMgr>().closeAll();

    // On this side the carver lies outside the stick's area, so even a slide of 60, twice what was
    // enough before, moves nobody.
    const Point right = standAside(-300);
    ASSERT_FALSE(ControllerStick::isActiveAt(right));
    EXPECT_EQ(slide(right, 60), 0) << "there is no stick";
    touches.cancelled(1);
}

TEST_F(ControlsTest, KeysWalkNobodyBehindAWindowInTown) {
    logIn("小梅");
    for (const char* window : {"UIBag", "UIChat"}) {
        play(std::string("open ") + window);
        EXPECT_EQ(walked("hold d 0.3\nhold a s 0.3"), Point{}) << window;
        the<UIMgr>().closeAll();
    }

    the<engine::Keys>().press('d');
    // The walk happens in the half second before the bag opens; the second after it is there for
    // him to come to a halt.
    EXPECT_GT(walked("wait 0.5\nopen UIBag\nwait 1").x, 0);
    EXPECT_EQ(walked("wait 0.3"), Point{}) << "he has stopped";
    the<UIMgr>().closeAll();
    EXPECT_GT(walked("wait 0.3").x, 0) << "the key leads on";
    // Must outlive the next two checks: while it is held, the offer of equipment is open but not
    // yet seen, and so may not stop the key from leading him.
    const FightUpEffect::Hold busy = the<FightUpEffect>().hold();
    play("open UIWearEquipTips {\"15090001\": {}}\nwait 1");
    EXPECT_GT(walked("wait 0.3").x, 0) << "nobody sees this offer yet";
    the<UIMgr>().closeAll();
    play("open UIBag");
    // The release comes while the window covers the controls. If it were missed there, he would
    // run on after the window closes.
    the<engine::Keys>().release('d');
    the<UIMgr>().closeAll();
    play("wait 1");
    EXPECT_EQ(walked("wait 0.3"), Point{}) << "it was let go behind the window";

    play("open UIBag");
    // A walk that was ordered by code is not broken off by a window, and the key for the opposite
    // way does not turn it round either.
    hero().moveActionInstance.moveTo(hero().position() - Point{300, 0});
    EXPECT_LT(walked("hold d 0.3\nwait 0.3").x, 0) << "who is on his way goes on";
}

TEST_F(ControlsTest, PressesAreDroppedOnceTheCopyIsOverOrTheScreenLocked) {
    enterQuietly();
    // The lock lies over everything, so neither a tap nor a finger in the stick's area may have
    // any effect. The pointer is kept only to take the lock away again.
    engine::Node* lock = the<SceneMgr>().getScene()->add(engine::make<UIScreenLock>());
    EXPECT_EQ(walked("tap 1040 92\nfinger down 300 134\nwait 0.2\nfinger up"), Point{});
    EXPECT_EQ(hero().state, ROLESTATE_STAND);
    lock->removeFromParent();

    the<engine::Keys>().press('d');
    the<SceneMgr>().getMap()->ectypeResult = true;
    // The key goes up only after the copy is over. Letting go still has to count, or smallIcon
    // would stay pushed aside; new presses, tried below, no longer do.
    the<engine::Keys>().release('d');
    EXPECT_EQ(engine::findNodeByName(scene, "smallIcon")->position(), Point{});
    play("wait 1");
    EXPECT_EQ(walked("tap buttonA\npress k\nhold d 0.2"), Point{});
    EXPECT_EQ(the<UIMainMgr>().getOptions(1), std::nullopt);
}

TEST_F(ControlsTest, AutoFightLetsGoOfTheStickAndLastsUntilTheTown) {
    enterBamboo();
    play("finger down 300 134\nfinger 2 down btnAutoFight\nfinger 2 up\nexpect autoFightFont");
    // Auto-fight takes the stick away even though the first finger is still on it.
    EXPECT_FALSE(stick().isActiveState());
    // Here close_auto follows at once, without the half second that
    // AThumbThatIsThereAlreadyLeadsHimAsSoonAsItStirs waits, and auto-fight goes on: the sign
    // stays up and hits are counted.
    play("finger 2 down close_auto\nfinger 2 up\nexpect autoFightFont");
    EXPECT_TRUE(passUntil([] { return the<UIMainMgr>().hitCombo() > 0; }));
    play("picture hud-auto.png\nfinger up\ntap close_auto\nfinger down 300 134");
    EXPECT_TRUE(stick().isActiveState());
    // A combo lapses after three seconds without a hit, so a count of zero after four means that
    // he has not gone on striking.
    play("finger up\nwait 4");
    EXPECT_EQ(the<UIMainMgr>().hitCombo(), 0) << "he goes on by himself";
    play(R"(
        tap btnAutoFight
        tap btnBack
        expect text 您确定要退出吗？
        tap text 确定
        expect sent COMMON_SCENE_CHANGE
        wait for text {TB_npc 11000001 npcname}
    )");
    EXPECT_FALSE(the<UIMainMgr>().isAutoFight);
    EXPECT_EQ(the<UIMainMgr>().getFightButtons(), nullptr);
    // There are no fight buttons in town, so this key has nothing to act on and must simply do no
    // harm.
    play("press j");
}

TEST_F(ControlsTest, AutoFightFindsTheDoorThatWasOpenBefore) {
    constexpr int WithTwoMaps = 18010003;
    logInAsHero(20);
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", WithTwoMaps}}));
    mQuiet = the<AiMgr>().hold();
    const Entity& door = *the<SceneMgr>().getEntitiesByType(ENTITYTYPE::DOOR).at(0);
    // The door is opened before auto-fight starts, so auto-fight gets no message about it and has
    // to find the open door by itself.
    push(protocolno::COMMON_ACTIVE_DOOR, Value::list({door.id}));
    const float away = lengthOf(door.position() - hero().position());
    // Shows that the open door alone does not draw him; only then does the later approach of more
    // than 300 prove anything about auto-fight.
    EXPECT_EQ(walked("wait 3"), Point{});
    play("tap btnAutoFight\nwait 3");
    EXPECT_LT(lengthOf(door.position() - hero().position()), away - 300);
}

TEST_F(ControlsTest, NobodySaysThatHeFightsOnceTheResultIsShown) {
    enterBamboo();
    play("tap btnAutoFight\nexpect autoFightFont\nopen UILevelClearing\nwait 0.1");
    play("expect no autoFightFont");
}

TEST_F(ControlsTest, ASkillHasOneSweepAndIsShadedWhileItCostsTooMuch) {
    enterQuietly();
    ControllerButton& buttons = *the<UIMainMgr>().getFightButtons();
    buttons.showSkillButtonCD("1031", 30);
    play("wait 1\nexpect sweep1031");
    // The short cooldown has to replace the one of 30 seconds. Were the old sweep left in place,
    // it would still be seen after this tenth of a second.
    buttons.showSkillButtonCD("1031", 0.01);
    play("wait 0.1\nexpect no sweep1031");

    const auto& skills = the<CacheSkillQuickSet>().getNormalSkill();
    // Looks for a skill with a price, since one that costs nothing would never be shaded for lack
    // of energy.
    const auto costly = std::ranges::find_if(skills, [](const std::string& id) {
        const SkilldataRow* row = the<Tables>().TB_skilldata.find(id);
        return row && row->skillConsume && row->skillConsume->amount > 0;
    });
    ASSERT_NE(costly, skills.end());
    // Far below nothing here and far above any cost below, so the test does not depend on the
    // skill's real price.
    hero().energyEventInstance->setEnergyValue(-1e6);
    play("expect shade" + *costly);
    hero().energyEventInstance->setEnergyValue(1e6);
    play("expect no shade" + *costly);
}

TEST_F(ControlsTest, ASkillThatIsToldOfDuringAFightIsShownAtOnce) {
    logIn("小梅");
    enterQuietly();
    const auto book = the<Tables>().TB_skill_lev.byId();
    // Picks an active skill of the hero's own profession that asks for more than level 1, in the
    // row whose id ends in 01.
    const auto later = std::ranges::find_if(book, [](const SkillLevRow* row) {
        return row->profession == the<DTRole>().profession && row->player_lev > 1 &&
               row->skill_type == SkillLevRow::Skill_typeIs::active && row->id % 100 == 1;
    });
    ASSERT_NE(later, book.end());
    const SkillLevRow& skill = **later;
    const std::string keys = the<Tables>().TB_skilldata.find(skill.skillDataID)->skillKey;
    // Without this check the text might have been on the screen all along and the last line would
    // prove nothing.
    play("expect no text " + keys);
    // The message names the skill by its row id less one: a row ending in 01 is sent as the number
    // ending in 00, with 1 as its value.
    push(protocolno::SKILL_UPDATE, Value::table({{skill.id - 1, 1}}), msgno::SKILL_UPDATE_SUC);
    play("expect text " + keys + "\npicture hud-learned.png");
}

TEST_F(ControlsTest, SkillsThatChangePlacesDuringAFightStayShaded) {
    enterQuietly();
    hero().energyEventInstance->setEnergyValue(-1e6);
    hero().skillCDInstance.setCD("1101", true, 20);
    play("wait 0.2\nexpect shade1101\nexpect sweep1101");
    Value seats = Value::list({});
    // Sends the same skills back in reverse order, so the buttons change places while 1101 is both
    // too costly and cooling down. Both marks have to be there afterwards.
    for (const int row :
         the<CacheSkillQuickSet>().getSkillQuickPositon().normal | std::views::reverse) {
        seats.append(row);
    }
    push(protocolno::PLAYER_GET_KEY_SEAT_INFOR, Value::table({{"normal", seats}}),
         msgno::PLAYER_GET_KEY_SEAT_SUC);
    play("expect shade1101\nexpect sweep1101\npicture hud-places.png");
}

TEST_F(ControlsTest, WhoIsKeptFromStrikingSeesEveryButtonShaded) {
    enterQuietly();
    ControllerButton& buttons = *the<UIMainMgr>().getFightButtons();
    const auto isShaded = [&](int tag) {
        const engine::Widget* button = buttons.getButton(tag);
        // A shade is known only by its place: a visible part, other than the button, that lies
        // exactly where the button does.
        return std::ranges::any_of(buttons.children(), [&](const auto& part) {
            return part.get() != button && part->isVisible() &&
                   part->position() == button->position();
        });
    };
    // Barred first and freed second, so that the second round also proves that the shades go away
    // again.
    for (const bool isKept : {true, false}) {
        buttons.showSkillsBarred(isKept);
        for (const int tag : {OPTIONTYPE::SKILL_A, OPTIONTYPE::SKILL_B, OPTIONTYPE::SKILL_C}) {
            EXPECT_EQ(isShaded(tag), isKept) << tag;
        }
    }
}

TEST_F(ControlsTest, NothingMovesUntilTheWorldBossMayBeFought) {
    logInAsHero(60);
    enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}));
    play("wait for text 即将开始\nwait for text 00:00:15\nwait 2");
    // As when another player arrives.
    the<UIMainMgr>().autoFight(true);
    EXPECT_EQ(walked("hold d 0.3\nfinger down 300 134\nwait 0.3\nfinger up\npress j"), Point{});
    play("tap buttonA");
    EXPECT_EQ(hero().state, ROLESTATE_STAND);
    // During the wait this notice must neither put its own countdown in place of the first nor set
    // the monsters going.
    the<NotifyMgr>().push(CopyEnd::BOSS_RETURNS);
    play("expect text 即将开始");
    EXPECT_FALSE(the<AiMgr>().isStarted());

    play("picture hud-world-boss.png\npatience 20\nwait for text 00:00:00");
    // The hold begins while the count still reads zero and goes on past the start, so a key that
    // is already down must begin to lead without a new press.
    EXPECT_NE(walked("hold d 1.5"), Point{}) << "the key went down before the start";
    play("expect no text 即将开始");
    EXPECT_TRUE(the<AiMgr>().isStarted());
    play("wait for text 我的伤害\nwait 3\npicture hud-ranking.png");

    // The same notice after the start does show a countdown: it reads 4 after 1.1 seconds and is
    // gone after 6.1.
    the<NotifyMgr>().push(CopyEnd::BOSS_RETURNS);
    play("expect text 即将刷新\nwait 1.1\nexpect text 00:00:04\nwait 5\nexpect no text 即将刷新");
}

TEST_F(ControlsTest, AWorldBossIsFoughtEvenIfTheServerNamesNone) {
    logInAsHero(60);
    play("server answers CHECK_WORLDBOSSS_INFO 2");
    enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}));
    play("wait 0.5\nexpect no text 即将开始");
    push(protocolno::CHECK_WORLDBOSSS_INFO, Value::table());
    play("wait for text 即将开始");
}

TEST_F(ControlsTest, AWorldBossIsFoughtWhetherItsTimeIsToldInTownOrLateOrNever) {
    logInAsHero(60);
    bool isTold = true;
    // Stands between server and game. An empty list drops a message, so a time limit gets through
    // only while isTold is set.
    server->setCourier([&](const Value& message) -> std::vector<practice::Server::Delivery> {
        if (!isTold && message["m"].whole() == protocolno::COMMON_ECTYPE_OVER_TYPE) return {};
        return {{message}};
    });
    const auto tell = [&] {
        // The flag is raised just for this one push; limits that the server sends on its own while
        // it is down are lost.
        isTold = true;
        push(protocolno::COMMON_ECTYPE_OVER_TYPE, Value::table({{"limit_time", 40}}));
        isTold = false;
    };
    const auto expectCountFrom = [this](const std::string& time) {
        enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}));
        play("wait for text 即将开始\nexpect text " + time);
    };
    tell();
    expectCountFrom("00:00:40");
    // Back to town and in again: the 40 told for the last visit must not be used a second time, so
    // the count starts at 15.
    enterBy(protocolno::COMMON_SCENE_CHANGE, {});
    expectCountFrom("00:00:15");
    tell();
    play("expect text 00:00:40");
    enterBy(protocolno::COMMON_SCENE_CHANGE, {});
    expectCountFrom("00:00:15");
    // The wait runs out without any limit having been told, so the fight starts with its
    // description but no clock. The clock appears once the limit does come.
    play("patience 20\nwait until gone text 即将开始\nexpect typeDesc\nexpect no typeTime");
    tell();
    play("expect typeTime");
}

TEST_F(ControlsTest, LeavingAWorldBossAndComingBackIsNoWayAroundTheWait) {
    constexpr int Map = 18029031;
    logInAsHero(60);
    // The second player enters first and stays, so the boss's fight runs on while the hero comes
    // and goes.
    practice::Adventurer qing(*server, 61);
    qing.say(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", Map}}));
    qing.arrive();
    // The first time he is a little late for the start, the second time the boss is there.
    for (const double late : {10, 20}) {
        practice::pass(*server, late);
        enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", Map}}));
        // However late he comes, his own wait starts at 15 again, and after 12 seconds of it
        // nothing may have begun.
        play("wait for text 即将开始\nexpect text 00:00:15\nwait 12");
        EXPECT_FALSE(the<AiMgr>().isStarted());
        play("wait until gone text 即将开始");
        EXPECT_TRUE(the<AiMgr>().isStarted());
        // The last time he stays in the copy, because the check after the loop reads its clock.
        if (late == 20) break;
        the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
        ASSERT_TRUE(passUntil([] { return !the<SceneMgr>().isFightType(); }));
    }
    // The boss's own time has gone on.
    EXPECT_LE(partOf(&hud(), "typeTime")->shownText(), "00:03:30");
}

}  // namespace
}  // namespace game
