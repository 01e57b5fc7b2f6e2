/*
 * Checks what a map makes of the server's pushes about players, monsters, barriers, doors, deaths
 * and new lives. A test shows a map through OnMap, pushes messages as the server would, lets steps
 * run and then looks at the entities, at what `guests` has noted, or at the screens and notices.
 * Most cases turn on order: newcomers are let in some steps after their push, so a later push may
 * speak of somebody who still waits, is walking in or lies dead. The hero stands on the map from
 * showMap() on, so the player counts include him.
 */
#include "engine/data/Json.h"
#include "src/base/PlayerSettings.h"
#include "src/world/entity/FightEvents.h"
#include "tests/support/HeardLog.h"
#include "tests/world/scene/OnMap.h"

namespace game {
namespace {

using engine::Point;

// None of the helpers runs a step. A test can therefore stack several pushes before the map takes
// its next step, and decides itself with steps() or pass() when time goes on.
class EntityPushesTest : public OnMap {
protected:
    // The text has to be valid JSON, since the parsed value is unwrapped on the spot. A push that
    // needs a result code other than the default goes through push() directly.
    void say(int message, const std::string& json) {
        push(message, engine::readJson(json).value());
    }
    void sync(const std::string& json) { say(protocolno::COMMON_SYNC_DATA, json); }
    /// With the ids from 101 on.
    void addPlayers(int count) {
        // All records travel in one push, so whatever spreads the arrivals over several steps is
        // the map's doing and not the test's. addPlayers(4) sends 101, 102, 103 and 104.
        Value records;
        for (int id = 101; id <= 100 + count; ++id) records.append(playerRecord(id));
        push(protocolno::COMMON_SYNC_DATA, Value::table({{"add_player", records}}));
    }
    // The tag says which wave the monsters belong to; it is not their number, although it travels
    // as "monster_count". Two calls with the same tag add to the same wave.
    void addWave(int tag, std::initializer_list<Value> monsters) {
        push(protocolno::COMMON_FLASH_MONSTER,
             Value::table({{"monster", Value::list(monsters)}, {"monster_count", tag}}));
    }
    static auto players() { return countOf(ENTITYTYPE::PLAYER); }
    static auto monsters() { return countOf(ENTITYTYPE::MONSTER); }
};

TEST_F(EntityPushesTest, PlayersComeOneEverySecondStepAndDoWhatWasSaidMeanwhile) {
    showMap(Bamboo);
    addPlayers(4);
    // These pushes arrive before a step has let anyone in, so they must find the waiting records.
    // Of the two moves for 102 the later one counts, and 999, who is nobody here, must change
    // nothing.
    sync(R"({"move_player": [[102, 500, 60], [102, 600, 80], [999, 1, 1]], "del_player": [103]})");
    say(protocolno::COMMON_PLAYER_HP, "[[104, 77]]");
    // The hero counts as one. After two steps 101 has joined him (2), after four 102 (3) and after
    // six 104 (4): 103 was struck off while waiting and costs no turn. The last two steps bring
    // nobody.
    for (const int expected : {2, 3, 4, 4}) {
        steps(2);
        EXPECT_EQ(players(), expected);
    }
    EXPECT_EQ(find("player101")->position(), (Point{300, 150}));
    EXPECT_EQ(find("player103"), nullptr);
    EXPECT_EQ(find("player104")->attribute[Attr::hp], 77);
    pass(3);
    EXPECT_EQ(find("player102")->position(), (Point{600, 80}));
    EXPECT_EQ(guests.timesTold("auto-fight anew"), 4);

    // Listening begins only here, after 103 was dropped, so the log covers the departure of
    // somebody who really stood on the map.
    listenTo(fight::PlayerLeft);
    sync(R"({"del_player": [101]})");
    pass(0.2);
    EXPECT_EQ(guests.timesTold("onPlayerLeave player101"), 1);
    // The hero, 102 and 104 are left.
    EXPECT_EQ(players(), 3);
}

TEST_F(EntityPushesTest, ATeamIsToldWhoHasLeftItInTheFight) {
    constexpr int TeamsFight = 18021001;
    showMap(TeamsFight);
    addPlayers(2);
    // One newcomer every second step makes four steps for two players, so both stand there when
    // the first is said to leave.
    steps(4);
    // The same id twice in one push must give one notice, not two.
    sync(R"({"del_player": [101, 101]})");
    EXPECT_EQ(tips->notices, std::vector<std::string>{"过客 已离开"});
    // After the victory all go.
    tips->notices.clear();
    // With the result set, a departure is no longer news, so the list emptied above has to stay
    // empty.
    map().ectypeResult = true;
    sync(R"({"del_player": [102]})");
    EXPECT_EQ(tips->notices, std::vector<std::string>());
}

TEST_F(EntityPushesTest, NobodyWalksIntoACutScene) {
    showMap(Town);
    guests.isPlaying = true;
    // The records arrive while the cut-scene runs. They must be kept and not thrown away, for the
    // same two players appear below without a second push.
    addPlayers(2);
    pass(1);
    EXPECT_EQ(players(), 1);
    guests.isPlaying = false;
    pass(1);
    EXPECT_EQ(players(), 3);
}

TEST_F(EntityPushesTest, WhoRisesDuringACutSceneIsSeenAfterIt) {
    showMap(Bamboo);
    // The hero has to fall first, or there would be nothing to rise from.
    push(protocolno::COMMON_PLAYER_HP, Value::list({Value::list({playerId, 0})}));
    guests.isPlaying = true;
    // This plays the part of a cut-scene that has taken the camera elsewhere. The rebirth must not
    // pull it back to the hero, who rises at x = 300.
    map().camera().bindViewToPoint({2000, 100});
    push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, playerRecord(playerId));
    pass(0.5);
    EXPECT_FALSE(hero().isDead());
    EXPECT_FALSE(hero().isVisible());
    // The view begins 568 to the left of the point it is bound to, so 1432 means that it still
    // looks at 2000.
    EXPECT_EQ(map().camera().view().x, 2000 - 568);
}

TEST_F(EntityPushesTest, NoTrapStrikesWhoWatchesACutSceneOrHasWonAndNoPoisonWorksThen) {
    constexpr int SpittingGrate = 13060015;
    constexpr int Poison = 70000108;
    // What he recovers by himself is reported as less than nothing.
    const auto isStruck = [this] {
        // sentOf() returns everything sent since the login, not just the last phase. The three
        // phases without a strike must therefore come before the one with a strike; after it this
        // would stay true for good.
        return std::ranges::any_of(sentOf(protocolno::COMMON_PLAYER_HURT),
                                   [](const Value& hurts) { return hurts[1][2].number() > 0; });
    };
    showMap(Bamboo);
    guests.isPlaying = true;
    // The trap is put on the tile under the hero's feet, so nothing but the cut-scene keeps it
    // from striking him.
    const Tile tile = hero().tilePoint();
    push(protocolno::COMMON_FLASH_BARRIER,
         Value::list({Value::list({1, SpittingGrate, 0, tile.column, tile.row})}));
    pass(9);
    EXPECT_FALSE(isStruck());
    guests.isPlaying = false;
    // The cut-scene is over, but now the fight has its result. The trap still lies there and the
    // poison comes on top, so both have to hold back.
    map().ectypeResult = true;
    hero().buffInfoInstance.addBuff({.buffId = Poison});
    pass(9);
    EXPECT_FALSE(isStruck());
    map().ectypeResult = false;
    // The result is taken away again and a screen shown instead: an open "UILabyrinthWin" has to
    // be enough to stop both.
    screens->show<engine::Node>("UILabyrinthWin");
    pass(9);
    EXPECT_FALSE(isStruck());
    screens->open.clear();
    pass(9);
    // With no hindrance left he is hurt at last. This also shows that the setup can hurt him at
    // all, without which the three checks above would prove nothing.
    EXPECT_TRUE(isStruck());
}

TEST_F(EntityPushesTest, AMateGoesWhereHeWasReportedAsSoonAsHeCan) {
    showMap(Bamboo);
    addPlayers(1);
    pass(0.2);
    auto& mate = static_cast<Player&>(*find("player101"));
    // While this attribute is set he cannot walk, so the reported move has to be remembered, not
    // carried out or dropped.
    mate.attribute.set(Attr::vertigo, 1);
    sync(R"({"move_player": [[101, 800, 150]]})");
    pass(1);
    EXPECT_EQ(mate.position(), (Point{300, 150}));
    mate.attribute.set(Attr::vertigo, 0);
    pass(0.5);
    EXPECT_EQ(mate.state, ROLESTATE_RUN);
    // Forces him out of his run halfway. The target must outlive the interruption, so that he sets
    // out again by himself and still ends at 800.
    mate.turnTo(ROLESTATE_STAND);
    pass(4);
    EXPECT_EQ(mate.position(), (Point{800, 150}));
}

TEST_F(EntityPushesTest, ATownShowsAsManyAsThePlayerWantsAndTheHiddenComeBackWhereTheyAre) {
    // The limit counts the others and not the hero: with 2 wanted and five sent, three players
    // stand in the town.
    the<PlayerSettings>().screenPlayerNum = 2;
    showMap(Town);
    addPlayers(5);
    pass(1);
    EXPECT_EQ(players(), 3);
    sync(R"({"del_player": [101], "move_player": [[102, 700, 90]]})");
    pass(1);
    // 101 has gone, and 103, who had been over the limit, takes his place: the hero, 102 and 103.
    // Those over the limit are thus kept waiting and not forgotten.
    EXPECT_EQ(players(), 3);
    EXPECT_NE(find("player103"), nullptr);

    // The news for 103 comes while he is seen, that for 102 after everybody has been hidden. Both
    // must be there when the two come back, so records are kept up to date whether or not somebody
    // stands on the map.
    sync(R"({"update_player": [{"player_id": 103, "halo_data": {"step": 2}, "mount_data": {}}]})");
    // Each call turns the display over: this one hides the others, and the one after the next
    // check shows them again.
    the<SceneMgr>().showOrHideOtherPlayers();
    sync(R"({"update_player": [{"player_id": 102, "halo_data": {"step": 3}, "mount_data": {}}]})");
    pass(1);
    EXPECT_EQ(players(), 1);
    the<SceneMgr>().showOrHideOtherPlayers();
    pass(1);
    ASSERT_NE(find("player102"), nullptr);
    // He returns to where his walk ended, not to the 300 of his first record.
    EXPECT_EQ(find("player102")->position(), (Point{700, 90}));
    EXPECT_EQ(map().stage().getPlayer(102)->haloData.step, 3);
    EXPECT_EQ(map().stage().getPlayer(103)->haloData.step, 2);

    // A full record for somebody already known replaces what was kept of him, including the walk
    // to 700. Hiding and showing him once more makes the map build him from that record.
    push(protocolno::COMMON_SYNC_DATA,
         Value::table({{"add_player", Value::list({playerRecord(102, 900)})}}));
    the<SceneMgr>().showOrHideOtherPlayers();
    the<SceneMgr>().showOrHideOtherPlayers();
    pass(1);
    EXPECT_EQ(find("player102")->x(), 900) << "he was told anew after that walk";
}

TEST_F(EntityPushesTest, WhoChangesHisHaloAloneStaysOnHisMountAndTheOtherWayRound) {
    showMap(Town);
    addPlayers(1);
    // Sends news with a single field besides the id, so the test can see whether the fields left
    // out are kept.
    const auto update = [this](const std::string& news) {
        sync(R"({"update_player": [{"player_id": 101, )" + news + "}]}");
    };
    // No step has run since he was added, so these two updates have to be merged into the waiting
    // record. The two further down reach the player on the map, which is a different case.
    update(R"("mount_data": {"cur_mount_id": 1})");
    update(R"("halo_data": {"step": 3})");
    pass(0.5);
    const Player& other = *map().stage().getPlayer(101);
    EXPECT_EQ(other.mountData.cur_mount_id, 1);
    EXPECT_EQ(other.haloData.step, 3);

    update(R"("halo_data": {"step": 4})");
    EXPECT_EQ(other.mountData.cur_mount_id, 1);
    update(R"("mount_data": {"cur_mount_id": 2})");
    EXPECT_EQ(other.haloData.step, 4);
}

TEST_F(EntityPushesTest, NobodyDiesOrGetsUpInATown) {
    showMap(Town);
    // Zero hit points would kill him on a fighting map; in a town the push must be without that
    // effect.
    push(protocolno::COMMON_PLAYER_HP, Value::list({Value::list({playerId, 0})}));
    EXPECT_FALSE(hero().isDead());
    // A new life for somebody who is not on the map must not put him there: the hero stays alone.
    push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, playerRecord(101));
    EXPECT_EQ(players(), 1);
    the<SceneMgr>().runEmptyScene();
    // The last argument is the hit points, here 0: somebody who enters the town with none must be
    // alive all the same.
    push(protocolno::COMMON_FIRST_IN_SCENE, playerRecord(playerId, 300, 100, 0));
    addPlayers(1);
    // 101 still waits when his zero arrives, so the rule must also hold for reports kept until a
    // newcomer is let in.
    say(protocolno::COMMON_PLAYER_HP, "[[101, 0]]");
    pass(0.5);
    EXPECT_FALSE(hero().isDead());
    EXPECT_FALSE(find("player101")->isDead());
}

TEST_F(EntityPushesTest, HidingOthersInTownTakesNeitherMatesNorRivalsFromAFight) {
    // With 0 wanted and the others switched off, both town settings would leave the hero alone if
    // a fight heeded them.
    the<PlayerSettings>().screenPlayerNum = 0;
    showMap(Town);
    the<SceneMgr>().showOrHideOtherPlayers();
    showMap(Arena);
    addPlayers(2);
    pass(0.2);
    the<SceneMgr>().showOrHideOtherPlayers();
    EXPECT_EQ(players(), 3);
    // The switch keeps its position from the town although the arena shows everybody, and the call
    // made in the arena has not turned it over.
    EXPECT_FALSE(the<SceneMgr>().isShowOtherPlayer);
    EXPECT_GT(guests.timesTold("rival"), 0);
    // timesTold() compares whole lines, so the two kinds of call need two counts. Neither may
    // occur in the arena.
    EXPECT_EQ(guests.timesTold("auto-fight anew") + guests.timesTold("auto-fight"), 0);
}

TEST_F(EntityPushesTest, AWaveIsCompleteWithItsLastMonsterAndWaitsForStoryAndGuide) {
    showMap(Bamboo);
    guests.isPlaying = true;
    // The two pushes with tag 1 form one wave. Tag 3 comes without monsters and must not be
    // announced at all, as the list of told lines below shows.
    addWave(1, {monsterRecord(1)});
    addWave(1, {monsterRecord(2)});
    addWave(3, {});
    addWave(2, {monsterRecord(3)});
    // Monster 2 still waits, so his 40 has to be kept until he stands there. Nobody has the id 9,
    // and his report must do no harm.
    say(protocolno::COMMON_MONSTER_HP, "[[2, 40], [9, 1]]");
    pass(0.5);
    guests.isPlaying = false;
    // The cut-scene has ended, but now the guide holds the monsters back. Either of the two has to
    // be enough.
    guests.holdsMonsters = true;
    pass(0.5);
    EXPECT_EQ(monsters(), 0);

    guests.holdsMonsters = false;
    guests.told.clear();
    steps(2);
    EXPECT_EQ(monsters(), 1);
    EXPECT_EQ(find("monster1")->position(), (Point{800, 100}));
    // Monster 1 is there, but his wave is not complete without monster 2, so neither wave nor
    // guide has been told anything yet.
    EXPECT_TRUE(guests.told.empty());
    pass(0.5);
    EXPECT_EQ(guests.told,
              (std::vector<std::string>{"wave 1", "guide first", "wave 2", "guide second"}));
    EXPECT_EQ(find("monster2")->attribute[Attr::hp], 40);
}

TEST_F(EntityPushesTest, ThoseThatWalkInComeASecondApartAndNoOtherEntranceIsLost) {
    showMap(Bamboo);
    addWave(1, {monsterRecord(1, WolfThatWalksIn), monsterRecord(2, WolfThatFadesIn),
                monsterRecord(3, WolfThatWalksIn), monsterRecord(4, WolfThatWalksIn)});
    // The one that fades in need not wait, and of those that walk in one is let in at once, here
    // the last in the push. The two others follow at intervals of a second, which gives 2, 3 and
    // 4.
    pass(0.5);
    EXPECT_TRUE(find("monster2") && find("monster4"));
    EXPECT_EQ(monsters(), 2);
    pass(1);
    EXPECT_EQ(monsters(), 3);
    pass(1);
    EXPECT_EQ(monsters(), 4);
    // A mixed wave after the first queue has emptied: both must arrive in the usual time, the
    // walker as well as the plain one.
    addWave(2, {monsterRecord(5, WolfThatWalksIn), monsterRecord(6)});
    pass(1.2);
    EXPECT_EQ(monsters(), 6);
}

TEST_F(EntityPushesTest, WhoComesWithTheIdOfADeadOneIsSomebodyNew) {
    showMap(Bamboo);
    addWave(1, {monsterRecord(1), monsterRecord(2), monsterRecord(3)});
    pass(0.5);
    // Monsters 1 and 2 die, 3 lives on. The second wave then uses all three ids again, which gives
    // a separate case for each of them.
    say(protocolno::COMMON_MONSTER_HP, "[[1, 0], [2, 0]]");
    steps(2);
    // Their bodies still lie there.
    addWave(2, {monsterRecord(1), monsterRecord(2), monsterRecord(3)});
    // The new monster 2 is killed before he is let in, while the body of the old one still lies
    // there. The 40 is for monster 3, who never died.
    say(protocolno::COMMON_MONSTER_HP, "[[2, 0], [3, 40]]");
    pass(6);
    ASSERT_NE(find("monster1"), nullptr);
    EXPECT_FALSE(find("monster1")->isDead());
    EXPECT_EQ(find("monster2"), nullptr);
    EXPECT_EQ(find("monster3")->attribute[Attr::hp], 40);
    EXPECT_EQ(monsters(), 2);
    // The three are the first 1, the first 2 and the second 2.
    EXPECT_EQ(guests.timesTold("dead"), 3) << "the third has only been told anew";
}

TEST_F(EntityPushesTest, ADeathIsHisWhoStillStandsAndNotTheNextOnesOfHisId) {
    showMap(Bamboo);
    addWave(1, {monsterRecord(1)});
    pass(0.5);
    // The first one is alive and no step runs before the zero below, so at that moment one monster
    // stands and another of the same id waits. The death belongs to the standing one.
    addWave(2, {monsterRecord(1)});
    say(protocolno::COMMON_MONSTER_HP, "[[1, 0]]");
    EXPECT_TRUE(find("monster1")->isDead());
    pass(6);
    ASSERT_NE(find("monster1"), nullptr);
    EXPECT_FALSE(find("monster1")->isDead());
    EXPECT_EQ(guests.timesTold("dead"), 1);
}

TEST_F(EntityPushesTest, WhoComesWithoutHitPointsHasAllOfThem) {
    showMap(Town);
    // Aiming at another map first makes the push below a real entry into Bamboo, so that the hero
    // too is built from a record without hit points.
    the<SceneMgr>().aimSceneId = Bamboo;
    push(protocolno::COMMON_FIRST_IN_SCENE, Value::list({playerId, "小梅", 1, 5, 0, 300, 100}));
    sync(R"({"add_player": [[101, "a", 1, 1, 0, 300, 100]]})");
    // The third place, where monsterRecord() has 100, is empty here; the player records above
    // simply end before their last two values.
    addWave(1, {Value::list({1, Wolf, {}, 40, 5})});
    pass(0.5);
    for (const Entity* one : {find(hero().entityId), find("player101"), find("monster1")}) {
        ASSERT_NE(one, nullptr);
        EXPECT_GT(one->attribute[Attr::hp], 0);
        EXPECT_EQ(one->attribute[Attr::hp], one->attribute[Attr::maxHp]);
    }
}

TEST_F(EntityPushesTest, AMonsterThatIsKilledBeforeItHasWalkedInComesDead) {
    showMap(Bamboo);
    listenTo(fight::Died);
    addWave(1, {monsterRecord(1, WolfThatWalksIn), monsterRecord(2)});
    pass(0.5);
    say(protocolno::COMMON_MONSTER_HP, "[[1, 0]]");
    pass(6);
    // The line is made by OnMap::hear() from the event's name and its "entityId". The event has to
    // be sent once and the kill counted once, even for somebody who was still on his way in.
    EXPECT_EQ(guests.timesTold("oneRoleDie monster1"), 1);
    EXPECT_EQ(guests.timesTold("dead"), 1);
    EXPECT_EQ(find("monster1"), nullptr);
}

TEST_F(EntityPushesTest, WhoWasKilledOnHisWayInMakesRoomForTheNextOfHisId) {
    showMap(Bamboo);
    addWave(1, {monsterRecord(1, WolfThatWalksIn), monsterRecord(2)});
    pass(0.5);
    say(protocolno::COMMON_MONSTER_HP, "[[1, 0], [2, 0]]");
    // The new 1 is sent while the death of the old one is still being dealt with, so the zero must
    // not stick to the id and kill the newcomer.
    addWave(2, {monsterRecord(1)});
    pass(6);
    ASSERT_NE(find("monster1"), nullptr);
    EXPECT_FALSE(find("monster1")->isDead());
    // The old 1 and monster 2, each counted once.
    EXPECT_EQ(guests.timesTold("dead"), 2);
}

TEST_F(EntityPushesTest, AJarStaysThatComesWhileTheLastOneOfItsIdBreaks) {
    const Value jar = Value::list({Value::list({7, Jar, 0, 30, 5, 0})});
    showMap(Bamboo);
    // Tries each delay from 0 to 59 steps, so that the second jar arrives at every stage of the
    // first one's breaking. From the second round on the first push also meets the jar left from
    // the round before.
    for (int stepsLater = 0; stepsLater < 60; ++stepsLater) {
        push(protocolno::COMMON_FLASH_BARRIER, jar);
        say(protocolno::COMMON_BARRIER_HP, "[[7, 0]]");
        steps(stepsLater);
        push(protocolno::COMMON_FLASH_BARRIER, jar);
        pass(2);
        EXPECT_NE(find("barrier7"), nullptr) << stepsLater;
    }
}

TEST_F(EntityPushesTest, ABarrierThatIsSentTwiceLeavesNoWallBehind) {
    // The reference is taken from this map's ground, so it holds good only as long as no other map
    // is shown.
    const TileHandler& tiles = showMap(Bamboo).stage().ground().tiles();
    const Value jar = Value::list({Value::list({7, Jar, 0, 30, 5, 0})});
    push(protocolno::COMMON_FLASH_BARRIER, jar);
    push(protocolno::COMMON_FLASH_BARRIER, jar);
    pass(0.1);
    // The jar was put at column 30, row 5; the tile it blocks here is the one in the next row.
    EXPECT_TRUE(tiles.isBlockTile({30, 6}));
    say(protocolno::COMMON_BARRIER_HP, "[[7, 0]]");
    // No step runs in between: the wall must go at once with the report, and one broken jar must
    // clear what two pushes have set up.
    EXPECT_FALSE(tiles.isBlockTile({30, 6}));
}

TEST_F(EntityPushesTest, TheFallenAreOfferedANewLifeAndRiseInPlaceOfTheirBody) {
    showMap(Bamboo);
    push(protocolno::COMMON_PLAYER_HP, Value::list({Value::list({playerId, 0})}));
    say(protocolno::COMMON_SCENE_CAN_RESURGENCE, R"({"can_resurgence": true, "cost_money": 20})");
    // The offer comes after a pause: nothing may be open after 1.4 seconds and the screen must be
    // there after 1.6.
    pass(1.4);
    EXPECT_TRUE(hero().isDead());
    EXPECT_TRUE(screens->opened.empty());
    pass(0.2);
    ASSERT_EQ(screens->opened.size(), 1u);
    EXPECT_EQ(screens->opened[0].first, "UIResurgence");
    EXPECT_EQ(screens->opened[0].second["cost_money"].whole(), 20);

    const std::string bar = fight::HpOf + hero().entityId;
    listenTo(bar);
    // The new life counts although the push carries FAILED as its result code, so the handler must
    // not drop it for that.
    push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, playerRecord(playerId, 1500), msgno::FAILED);
    EXPECT_FALSE(hero().isDead());
    EXPECT_EQ(hero().attribute[Attr::rage], hero().attribute[Attr::maxRage]);
    EXPECT_EQ(map().camera().view().x, 1500 - 568);
    // This event is noted under its bare name, since timesTold() matches whole lines and the name
    // alone is asked for.
    EXPECT_GE(guests.timesTold(bar), 1);
    const auto withLight = hero().children().size();
    pass(5);
    // The hero rises in place of his body, so there is still one player and not two. Two of the
    // children he had on rising must have gone by themselves after five seconds.
    EXPECT_EQ(players(), 1);
    EXPECT_EQ(hero().children().size(), withLight - 2);
}

TEST_F(EntityPushesTest, TheHerosEnergyGoesWithHimToADungeonsNextMap) {
    const auto beginMap = [this](bool isFirst) {
        push(protocolno::COMMON_START_GAME, Value::table({{"first_map", isFirst}}), msgno::FAILED);
    };
    showMap(Slope);
    hero().energyEventInstance->setEnergyValue(30);
    // The value is read back and not taken to be 30, so the test does not depend on how
    // setEnergyValue() stores it.
    const double energy = hero().energyEventInstance->getCurrentEnergy();
    showMap(SlopeTop);
    // On a dungeon's first map he starts with less than he had; on a later one the old value is
    // put back. It must therefore outlast the first message, for the second still finds it.
    beginMap(true);
    EXPECT_LT(hero().energyEventInstance->getCurrentEnergy(), energy);
    beginMap(false);
    EXPECT_EQ(hero().energyEventInstance->getCurrentEnergy(), energy);
}

TEST_F(EntityPushesTest, ABuffThatHasRunOutDoesNotBeginAnewWithTheNextLife) {
    constexpr int Silence = 30000004;
    showMap(Bamboo);
    const Value buff = Value::table({{"time", 2}, {"count", 1}});
    push(protocolno::BUFF_CHANGE_INFOR,
         Value::table({{playerId, Value::table({{Silence, buff}})}}));
    EXPECT_FALSE(hero().buffInfoInstance.buffData().empty());
    // For a while he cannot be silenced again.
    pass(10);
    push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, playerRecord(playerId));
    pass(0.1);
    EXPECT_TRUE(hero().buffInfoInstance.buffData().empty());
}

TEST_F(EntityPushesTest, WhoFallsJustBeforeTheEndOrIsAskedAlreadyOrHasRisenIsOfferedNoNewLife) {
    // Lets the hero fall and be offered a new life, and calls `meanwhile` after one second, before
    // the screen would open. The second after that goes past the moment at which it opens
    // otherwise, so an empty list means the offer was dropped.
    const auto fall = [this](const auto& meanwhile) {
        showMap(Bamboo);
        push(protocolno::COMMON_PLAYER_HP, Value::list({Value::list({playerId, 0})}));
        say(protocolno::COMMON_SCENE_CAN_RESURGENCE,
            R"({"can_resurgence": true, "cost_money": 20})");
        pass(1);
        meanwhile();
        pass(1);
        EXPECT_TRUE(screens->opened.empty());
    };
    fall([] { map().ectypeResult = true; });
    fall([this] { push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, playerRecord(playerId)); });
    for (const char* end : {"UIFail", "UIResurgence"}) {
        // Screens left open from the round before would hide which of the two names stops the
        // offer.
        screens->open.clear();
        fall([&] { screens->show<engine::Node>(end); });
    }
}

TEST_F(EntityPushesTest, OnlyTheServersFoesCountAsSlain) {
    constexpr int ally = 12001028;
    constexpr int splash = 12001030;
    showMap(Bamboo);
    addWave(1, {monsterRecord(1), monsterRecord(2, ally)});
    // This one is made on the client with a local id and killed directly, without any word from
    // the server.
    addEntity(map().stage(), Monster::Record{.id = getLocalEntityId(), .monsterId = splash})
        ->updateInfoInstance.dealDie();
    pass(0.5);
    say(protocolno::COMMON_MONSTER_HP, "[[1, 0], [2, 0]]");
    pass(6);
    EXPECT_EQ(monsters(), 0);
    // Three monsters have died, but the ally and the local one do not count.
    EXPECT_EQ(guests.timesTold("dead"), 1);
}

TEST_F(EntityPushesTest, ABadRecordCostsOneLineAndTheRestOfItsPushHolds) {
    showMap(Bamboo);
    const HeardLog log;
    // Good records stand among the bad ones, so that a handler which gives up at the first mistake
    // is noticed: 104 comes last in his list. 1e30 is valid JSON, but far beyond any place on a
    // map.
    sync(
        R"({"add_player": [7, [], [101, "a", 9, 1, 0, 1, 1, 0, 5], [102, "b", 1, 1, 0, "x", 1, 0, 5],
                            [103, "c", 1, 1, 0, 1e30, 1, 0, 5], [104, "d", 2, 1, 0, 300, 1, 0, 5]],
             "move_player": [[104], "far"], "del_player": [{}], "update_player": [3]})");
    // The long id is 100000 times 2 to the 32nd, plus 1. Cut down to 32 bits it would become 1 and
    // be taken for the good monster at the head of the list.
    say(protocolno::COMMON_FLASH_MONSTER, R"({"monster_count": 1, "monster": [
        [1, 12001001, 9, 30, 5, 0], [2, 404, 9, 30, 5, 0], [3, 12001001, 9, "far", 5, 0],
        [429496729600001, 12001001, 9, 30, 5, 0], [5, 12001001, 9, 30]]})");
    say(protocolno::COMMON_FLASH_NPC, "[[1, 404], [2, 11000001], [null, 11000001]]");
    say(protocolno::COMMON_FLASH_BARRIER, "[[1, 404, 0, 9, 9, 0], [2, 13060001, 0, 9, 9, 0]]");
    pass(0.5);
    say(protocolno::COMMON_MONSTER_HP, R"([[1, "nan"], [1], [1, 4], [404, 0, true]])");
    say(protocolno::COMMON_SCENE_MONSTER_RETURN_HP, "[[1, {}], [404, 5], [1, 5]]");
    say(protocolno::COMMON_ACTIVE_DOOR, R"([404, "open", 18030103])");
    push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, "nonsense");
    // Here the whole payload has the wrong shape, not just one record in it.
    for (const int message : {protocolno::COMMON_SYNC_DATA, protocolno::COMMON_FLASH_MONSTER,
                              protocolno::COMMON_FLASH_NPC, protocolno::COMMON_FLASH_BARRIER,
                              protocolno::COMMON_PLAYER_HP, protocolno::COMMON_ACTIVE_DOOR}) {
        push(message, "nonsense");
    }
    // The report is well formed, but its FAILED result must keep it from being carried out:
    // monster 1 still has 4 hit points at the end.
    push(protocolno::COMMON_MONSTER_HP, Value::list({Value::list({1, 0})}), msgno::FAILED);
    pass(0.5);

    const std::string lines = log.text();
    int skipped = 0;
    for (auto at = lines.find("skipped"); at != lines.npos; at = lines.find("skipped", at + 1)) {
        ++skipped;
    }
    EXPECT_EQ(skipped, 22) << lines;
    // The hero and 104.
    EXPECT_EQ(players(), 2);
    EXPECT_EQ(monsters(), 1);
    EXPECT_EQ(find("monster1")->attribute[Attr::hp], 4);
    EXPECT_EQ(guests.timesTold("wave 1"), 1);
    EXPECT_TRUE(find("npc2") && find("barrier2") && !find("npc1") && !find("barrier1"));
}

TEST_F(EntityPushesTest, NothingThatWasSaidOfTheLastMapReachesTheNext) {
    showMap(Bamboo);
    addWave(1, {monsterRecord(1, WolfThatWalksIn), monsterRecord(2), monsterRecord(3)});
    say(protocolno::COMMON_SCENE_CAN_RESURGENCE, "{}");
    steps(4);
    say(protocolno::COMMON_MONSTER_HP, "[[2, 0]]");
    addPlayers(3);
    // 18020003 is Slope. From here on the old map is being left, and the wave, the open door and
    // the new life below must not be carried over into the next.
    say(protocolno::COMMON_ENTER_GAME, R"({"map_id": 18020003})");
    addWave(1, {monsterRecord(4)});
    say(protocolno::COMMON_ACTIVE_DOOR, "[18030103]");
    push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, playerRecord(playerId));
    showMap(Slope);
    pass(5);
    EXPECT_EQ(players(), 1);
    EXPECT_EQ(monsters(), 0);
    // 18030103 is SlopeDoor, which stands on the very map that is shown next. Had the push been
    // kept, the door would be open now.
    EXPECT_FALSE(static_cast<Door*>(find("door18030103"))->isActive());
    EXPECT_EQ(guests.timesTold("dead"), 0);
    EXPECT_TRUE(screens->opened.empty());

    addWave(1, {monsterRecord(5, WolfThatWalksIn), monsterRecord(6)});
    pass(1.5);
    EXPECT_EQ(monsters(), 2) << "he waits for nobody who was to walk in there";
}

}  // namespace
}  // namespace game
