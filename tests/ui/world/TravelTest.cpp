/*
 * Sends a hero through the practice server's world: by request into dungeons, through doors, back
 * to town and in again after a lost line. Whatever changes the scene is followed by arrive, which
 * waits for the old map to go and the new one to stand, and only then may a test look at entities.
 * The helpers walk and fight by asking again at each look what the hero is doing and giving him an
 * order only when he stands idle. The longer tests go through all scenes, look for bodies hidden
 * at the edges, and compare what is held in memory after few and after many changes.
 */
#include <malloc.h>

#include <algorithm>
#include <cmath>

#include "engine/draw/Sprite.h"
#include "engine/draw/TextureCache.h"
#include "engine/play/Seen.h"
#include "engine/widget/Button.h"
#include "practice/fight/Fight.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/ui/hud/controls/UIController.h"
#include "src/ui/hud/menu/UIMainMenu.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/scene/MapScene.h"
#include "tests/practice/Client.h"
#include "tests/ui/InFight.h"

namespace game {
namespace {

using engine::Point;

/// A look into any map, with its first wave, free of charge.
struct Visit : practice::Fight {
    Visit(practice::Server& server, int map) : Fight(server, {.maps = {map}}) {}
    void onWon(practice::Role&) override {}
};

/// A hero who goes his way through the world of the practice server.
class TravelTest : public InFight {
protected:
    static constexpr int Town = 18029000;

    static MapScene& map() { return *the<SceneMgr>().getMap(); }
    static std::vector<Entity*> all(ENTITYTYPE type) {
        return the<SceneMgr>().getEntitiesByType(type);
    }

    /// Through the loading screen to whatever comes behind it.
    int arrive() {
        // The old map must be seen to go first. Waiting only for a map would be content with the
        // old one at once and return its id.
        EXPECT_TRUE(passUntil([] { return the<SceneMgr>().getMap() == nullptr; }));
        EXPECT_TRUE(passUntil([] { return the<SceneMgr>().getMap() != nullptr; }));
        passSeconds(0.5);
        return the<SceneMgr>().getSceneId();
    }
    int enterCopy(int level) {
        the<GnetMgr>().send(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
                            Value::table({{"id", level}}));
        return arrive();
    }
    int visit(int sceneId) {
        // A town is entered by the client's own switch. Any other scene needs a fight on the
        // server, so a Visit is made for that one map and admits the role.
        if (the<Tables>().TB_scene.find(sceneId)->scene_type == SCENE_TYPE_TOWN) {
            the<SceneMgr>().switchTo(sceneId);
        } else {
            std::make_shared<Visit>(*server, sceneId)->admit(role());
        }
        return arrive();
    }
    int goHome() {
        the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
        return arrive();
    }

    // Near enough is less than 15 off in both directions, so for the goal 600, 100 a hero at 588,
    // 110 has arrived. The order to move is given again whenever he stands, so a walk that was
    // broken off goes on.
    bool walkTo(Point point) {
        const auto isThere = [point] {
            const Point way = point - hero().position();
            if (std::abs(way.x) < 15 && std::abs(way.y) < 15) return true;
            if (hero().state == ROLESTATE_STAND) hero().moveActionInstance.moveTo(point);
            return false;
        };
        return passUntil(isThere);
    }
    /// Walks up to it and strikes until it is gone. He is no fighter, so nobody strikes back.
    bool fell(const std::string entityId) {
        the<AiMgr>().destroy();
        const auto isGone = [&] {
            // Looked up by its id at every look, since the entity may be removed between two of
            // them and a kept pointer would then lead nowhere. One that is still there without hit
            // points counts as gone too.
            const Entity* target = the<SceneMgr>().getEntity(entityId);
            if (target == nullptr || target->attribute[Attr::hp] <= 0) return true;
            // While he walks or strikes he gets no new order, which would otherwise be repeated at
            // every look.
            if (hero().state != ROLESTATE_STAND) return false;
            const Point way = target->position() - hero().position();
            if (std::abs(way.x) > 130 || std::abs(way.y) > 15) {
                // He stops 80 short, on the side he comes from, and at the target's own depth. For
                // a target at 1000 and a hero at 600 that is 920; from there the way is 80, within
                // the 130 that a blow is tried from.
                hero().moveActionInstance.moveTo(target->position() -
                                                 Point{std::copysign(80.0f, way.x), 0});
            } else {
                hero().setDirection(way.x);
                hero().skillActionSpecialInstance.enterToSkill(
                    hero().armatureData()->defaultSkill[0]);
            }
            return false;
        };
        return passUntil(isGone, 60);
    }
    /// Wave after wave, until no more come.
    int clearTheMap() {
        const auto living = []() -> const Entity* {
            for (const Entity* monster : all(ENTITYTYPE::MONSTER)) {
                if (!monster->isDead() && monster->team == ENTITYTEAM::MONSTER) return monster;
            }
            return nullptr;
        };
        // Three seconds without a living foe end the count, which leaves time for the next wave to
        // come. The wait only tells that there is one, so living is asked a second time for who it
        // is. A foe that does not fall within a minute ends it as well.
        int felled = 0;
        while (passUntil(living, 3) && fell(living()->entityId)) ++felled;
        return felled;
    }
    void picture(const std::string& name) { play("picture " + name + ".png"); }
};

TEST_F(TravelTest, AHeroLeavesTheTownWinsAFightAndComesBack) {
    logInAsHero(15);
    ASSERT_EQ(the<SceneMgr>().getSceneId(), Town);
    play("expect text {TB_npc 11000001 npcname}\npicture town-landing.png");
    ASSERT_TRUE(walkTo({1400, 110}));
    // The view begins 568 to the left of the hero, at 832 when he stands at 1400. The tolerance is
    // that of walkTo, which may leave him almost 15 off.
    EXPECT_NEAR(map().camera().view().x, 1400 - 568, 15);
    picture("town-street");

    ASSERT_EQ(enterCopy(18010001), 18020001);
    ASSERT_TRUE(passUntil([] { return !all(ENTITYTYPE::MONSTER).empty(); }));
    picture("copy-entrance");

    // He lets the first wolf have its go.
    hero().moveActionInstance.moveTo(all(ENTITYTYPE::MONSTER)[0]->position());
    ASSERT_TRUE(
        passUntil([] { return hero().attribute[Attr::hp] < hero().attribute[Attr::maxHp]; }));
    picture("copy-bitten");

    // Somebody's savings.
    const auto money = the<DTRole>().money;
    // Noted before the jar is struck, so that all that falls out of it counts as gain.
    const auto barriers = all(ENTITYTYPE::BARRIER);
    const auto jar = std::ranges::find(
        barriers, 13060002, [](const Entity* barrier) { return barrier->barrierData->id; });
    ASSERT_NE(jar, barriers.end());
    ASSERT_TRUE(fell((*jar)->entityId));
    ASSERT_TRUE(passUntil([] { return !all(ENTITYTYPE::DROPITEM).empty(); }));
    passSeconds(0.5);
    picture("copy-loot");
    while (!all(ENTITYTYPE::DROPITEM).empty()) {
        // The id is copied, because the drop is gone once he has picked it up, and its absence is
        // what the wait below looks for. The list is asked for anew each time, as it shrinks with
        // every pick.
        const std::string drop = all(ENTITYTYPE::DROPITEM)[0]->entityId;
        walkTo(the<SceneMgr>().getEntity(drop)->position());
        ASSERT_TRUE(passUntil([&] { return the<SceneMgr>().getEntity(drop) == nullptr; }));
    }
    EXPECT_GT(the<DTRole>().money, money);

    EXPECT_GT(clearTheMap(), 0);
    ASSERT_TRUE(map().ectypeResult);
    ASSERT_TRUE(passUntil([] { return static_cast<bool>(map().victioryArmature); }));
    EXPECT_GT(the<CacheLevelClearing>().getLevelClearingTable()->expGain, 0);
    passSeconds(0.5);
    picture("copy-won");

    ASSERT_EQ(goHome(), Town);
    // The wolf has bitten him, so full hit points here show that coming home has healed him.
    EXPECT_EQ(hero().attribute[Attr::hp], hero().attribute[Attr::maxHp]);
    EXPECT_TRUE(walkTo({2000, 110}));
}

TEST_F(TravelTest, TheDoorOfAClearedMapLeadsToTheNext) {
    const auto dungeons = the<Tables>().TB_gamelevel.byId();
    // Only a dungeon of two maps or more has a door to go through, and only there does levelID[1]
    // exist.
    const auto longer = std::ranges::find_if(
        dungeons, [](const GamelevelRow* dungeon) { return dungeon->levelID.size() > 1; });
    ASSERT_NE(longer, dungeons.end());
    const GamelevelRow& dungeon = **longer;
    const int next = dungeon.levelID[1];
    // At least level 20, whatever the dungeon asks: one for level 5 is played at 20, one for 35 at
    // 35.
    logInAsHero(std::max(dungeon.needRoleLevel, 20), 2);
    ASSERT_EQ(enterCopy(dungeon.fubenID), dungeon.levelID[0]);
    EXPECT_GT(clearTheMap(), 0);
    const auto doors = the<Tables>().TB_door.byId();
    const auto way = std::ranges::find(doors, next, &DoorRow::targetLevel);
    ASSERT_NE(way, doors.end());
    const Point door = the<SceneMgr>().getPointByDoorId((*way)->id).value();
    // A stop 200 before the door, so that the picture is taken while he is still on this map.
    ASSERT_TRUE(walkTo(door - Point{200, 0}));
    picture("copy-door");
    ASSERT_TRUE(walkTo(door));
    ASSERT_EQ(arrive(), next);
    EXPECT_TRUE(passUntil([] { return !all(ENTITYTYPE::MONSTER).empty(); }));
    EXPECT_EQ(hero().display().opacity(), 255);
}

TEST_F(TravelTest, WhoFallsGetsUpAgainAndFightsOn) {
    logInAsHero(20);
    enterCopy(18010001);
    ASSERT_TRUE(walkTo({700, 110}));
    hero().updateInfoInstance.addHurt(hero().attribute[Attr::maxHp] * 2);
    ASSERT_TRUE(passUntil([] { return hero().isDead(); }));
    play("wait for resurgenceBtn");
    // Taken after the fall and compared after the button, since he must get up where he lay and
    // not at the entrance.
    const Point place = hero().position();
    play("tap resurgenceBtn");
    ASSERT_TRUE(passUntil([] { return !hero().isDead(); }));
    EXPECT_EQ(hero().position(), place);
    passSeconds(0.3);
    picture("copy-revived");
    EXPECT_GT(clearTheMap(), 0);
    EXPECT_TRUE(map().ectypeResult);
}

TEST_F(TravelTest, TwoClientsSeeEachOtherWalkInTown) {
    logIn("小梅");
    // An optional, so that this client can be ended in the middle of the test while the server and
    // the hero go on.
    std::optional<practice::Client> other(std::in_place, *server);
    const std::int64_t otherId = other->enterAsHero(60);
    other->say(protocolno::COMMON_SCENE_COMPLETE);
    EXPECT_EQ(other->hear(protocolno::COMMON_SYNC_DATA)["p"]["add_player"][1][2].text(), "小梅");

    other->say(protocolno::COMMON_CHANGE_POS, Value::table({{"x", 900}, {"y", 80}}));
    EXPECT_TRUE(passUntil([otherId] {
        const Player* seen = map().stage().getPlayer(otherId);
        return seen != nullptr && seen->position() == Point{900, 80};
    }));
    ASSERT_TRUE(walkTo({600, 100}));
    // walkTo is content when he is less than 15 away. These two seconds let him finish the walk,
    // because the last move that the server passes on must be exactly 600, 100.
    passSeconds(2);
    picture("town-two");
    Value lastMove;
    // Reads all that has been sent until nothing is left. Several moves may have been told on the
    // way, and only the last of them is kept.
    while (true) {
        const Value heard = other->hear(protocolno::COMMON_SYNC_DATA);
        if (heard.isNothing()) break;
        if (heard["p"].has("move_player")) lastMove = heard["p"]["move_player"][1];
    }
    EXPECT_EQ(lastMove, Value::list({playerId, 600, 100}));

    other.reset();
    EXPECT_TRUE(passUntil([] { return all(ENTITYTYPE::PLAYER).size() == 1; }));
}

TEST_F(TravelTest, ALostLineEndsTheFightAndTheNextLoginIsInTown) {
    logInAsHero(20);
    enterCopy(18010001);
    ASSERT_TRUE(passUntil([] { return !all(ENTITYTYPE::MONSTER).empty(); }));
    ASSERT_TRUE(fell(all(ENTITYTYPE::MONSTER)[0]->entityId));
    // The line is cut during slow motion on purpose: the time scale has to be back at 1
    // afterwards, though the fight never came to its end.
    map().slowMotion().slowPlay(hero());
    play(R"(
        server cuts
        tap BtnConfirm
        wait for UILoginEnter
    )");
    EXPECT_EQ(the<engine::Director>().timeScale(), 1);
    logInAsHero(20);
    EXPECT_EQ(the<SceneMgr>().getSceneId(), Town);
}

class TravelLongTest : public TravelTest {
protected:
    /// How much of somebody's body is outside the picture or under something to press, from 0 to 1.
    static double hiddenShareOf(const Entity& entity) {
        const engine::Rect body = AnimationBoxMgr::getWorldBoxs(entity).front();
        const engine::Size screen = engine::Director::DesignSize;
        // What lies outside the screen is the body less the part it shares with the screen. A body
        // of 100 by 200 with 20 of its width outside has 4000 of 20000 hidden, a share of 0.2,
        // which is already too much for the test.
        double hidden = areaOf(body) - areaOf(shared(body, {0, 0, screen.width, screen.height}));
        for (const engine::Node* control : controls()) {
            const Point corner = control->toWorld({0, 0});
            // Measured between two corners taken to the world, so that a control drawn larger or
            // smaller than its content size counts as it is shown.
            const Point size =
                control->toWorld({control->contentSize().width, control->contentSize().height}) -
                corner;
            hidden += areaOf(shared(body, {corner.x, corner.y, size.x, size.y}));
        }
        return hidden / areaOf(body);
    }

    /// The hero, driven into each corner, and a foe whom he has driven there himself.
    void whoeverStandsAtTheEndsIsSeen(const engine::Rect& ground) {
        // Kept in a variable until the end of the function, so that the foes' minds rest during
        // all four corners.
        const Minds::Hold quiet = the<AiMgr>().hold();
        for (const float x : {ground.x, ground.x + ground.width}) {
            for (const float y : {ground.y, ground.y + ground.height}) {
                SCOPED_TRACE(std::to_string(x) + ", " + std::to_string(y));
                standStill(hero(), {x, y});
                steps(1);
                EXPECT_LT(hiddenShareOf(hero()), MostHidden);
                // Only at the first of the two depths, which makes one picture for each end of the
                // scene.
                if (y == ground.y) {
                    picture("scene-" + std::to_string(map().sceneId) +
                            (x == ground.x ? "-left" : "-right"));
                }
                const auto foes = all(ENTITYTYPE::MONSTER);
                const auto foe = std::ranges::find(foes, ROLESTATE_STAND, &Entity::state);
                // Towns and maps without an idle monster have only the hero to check.
                if (foe == foes.end()) continue;
                standStill(**foe, {x, y});
                // The hero stands a blow's reach further in than the foe: with the left end at 100
                // the foe is at 100 and he at 230, with the right end at 2000 he is at 1870.
                standStill(hero(), {x == ground.x ? x + Reach : x - Reach, y});
                steps(1);
                EXPECT_LT(hiddenShareOf(**foe), MostHidden) << (*foe)->entityId;
            }
        }
    }

private:
    /// A foot may disappear under the corner of a town's menu.
    static constexpr double MostHidden = 0.2;
    /// Of a blow.
    static constexpr float Reach = 130;

    static void standStill(Entity& entity, Point place) {
        // Stopped before he is placed, or a movement still running could carry him away from the
        // corner.
        entity.stopAllActions();
        entity.setPosition(place);
    }
    static std::vector<const engine::Node*> controls() {
        std::vector<const engine::Node*> found = engine::allShown(*hud().controller);
        if (hud().mainMenu) {
            for (const engine::Node* one : engine::allShown(*hud().mainMenu)) found.push_back(one);
        }
        // Buttons, the pictures of the skills and the ring of the stick.
        std::erase_if(found, [](const engine::Node* one) {
            return !dynamic_cast<const engine::Button*>(one) &&
                   !dynamic_cast<const engine::Sprite*>(one) && one->name() != "bigIcon";
        });
        return found;
    }
    static double areaOf(const engine::Rect& box) { return double{box.width} * box.height; }
    static engine::Rect shared(const engine::Rect& one, const engine::Rect& other) {
        const float x = std::max(one.x, other.x);
        const float y = std::max(one.y, other.y);
        // Boxes that do not touch give a width or height below zero, which becomes 0: from 0 to
        // 100 and from 150 to 200 the width would be -50. Without this, two negative sides would
        // multiply to an area that is not there.
        return {x, y, std::max(std::min(one.x + one.width, other.x + other.width) - x, 0.0f),
                std::max(std::min(one.y + one.height, other.y + other.height) - y, 0.0f)};
    }
};

TEST_F(TravelLongTest, EverySceneCanBeEnteredAndLeft) {
    logInAsHero(130);
    for (const SceneRow* row : the<Tables>().TB_scene.byId()) {
        SCOPED_TRACE(row->sceneName);
        ASSERT_EQ(visit(row->id), row->id);
        passSeconds(2);
        picture("scene-" + std::to_string(row->id));
        const Ground& ground = map().stage().ground();
        const engine::Rect walkable = ground.tiles().bigRect();
        EXPECT_LE(walkable.x + walkable.width, map().layers().contentSize().width);
        for (const Entity* door : all(ENTITYTYPE::DOOR)) {
            EXPECT_TRUE(the<SceneMgr>().getPointByDoorId(static_cast<int>(door->id)));
        }
        EXPECT_FALSE(ground.tiles().isBlockTileWithPoint(hero().position()));
        whoeverStandsAtTheEndsIsSeen(walkable);
        // A fight is left through the server before the next scene is entered, while from one town
        // the next visit can start directly.
        if (the<SceneMgr>().isFightType()) goHome();
    }
}

TEST_F(TravelLongTest, TheDoorAtATownsEndOpensOnceForWhoeverRunsThere) {
    logInAsHero(130);
    const auto isAsked = [] {
        return the<Screens>().getUIByType("UIWorldMap") || the<Screens>().getUIByType("UITollgate");
    };
    for (const int town : {18029000, 18029001, 18029002, 18029003}) {
        // After the login he is already in the first town, and only the other three have to be
        // travelled to.
        if (town != Town) {
            ASSERT_EQ(visit(town), town);
        }
        const engine::Rect ground = map().stage().ground().tiles().bigRect();
        for (const bool isLeft : {true, false}) {
            for (const float share : {0.0f, 0.3f, 0.6f, 1.0f}) {
                SCOPED_TRACE(map().name() + (isLeft ? " left " : " right ") +
                             std::to_string(share));
                const float middle = ground.x + ground.width / 2;
                const float start = isLeft ? ground.x + 260 : ground.x + ground.width - 260;
                // Put in the middle for a moment first, so that each round comes to the door from
                // afar and not from where the last one ended.
                hero().setPosition({middle, ground.y});
                passSeconds(0.1);
                // He starts 260 from the end, and a little further right the deeper he stands.
                // With the ground beginning at 0, 0 and 100 high, a share of 0.3 puts him at 269,
                // 30.
                hero().setPosition({start + share * 30, ground.y + share * ground.height});
                play(isLeft ? "hold a 3" : "hold d 3");
                EXPECT_TRUE(passUntil(isAsked, 2));
                the<Screens>().closeAll();
                // He presses on against the same end for a second and then runs back for two.
                // Neither may bring the question up again.
                play(isLeft ? "hold a 1\nhold d 2" : "hold d 1\nhold a 2");
                EXPECT_FALSE(passUntil(isAsked, 2));
            }
        }
    }
}

TEST_F(TravelLongTest, AHundredChangesOfSceneLeaveWhatTenDid) {
    struct Held {
        std::size_t nodes = 0;
        std::size_t textures = 0;
        std::size_t bytes = 0;
    };
    const auto goRound = [this] {
        // Six changes of scene in a round: four visits, the way home from 18020006, and the one at
        // the end.
        for (const int sceneId : {18020001, 18020006, 18029001, 18020013}) {
            visit(sceneId);
            const auto monsters = all(ENTITYTYPE::MONSTER);
            if (!monsters.empty()) fell(monsters[0]->entityId);
            if (sceneId == 18020006) goHome();
        }
        goHome();
    };
    const auto measure = [this] {
        visit(Town);
        passSeconds(5);
        // Textures that nobody uses any more are dropped first, so that the count shows only what
        // is still held.
        the<engine::TextureCache>().purge();
        return Held{engine::allShown().size(), the<engine::TextureCache>().count(),
                    mallinfo2().uordblks};
    };
    logInAsHero(60);
    server->overhear({});  // or all that is sent would be kept
    // Two rounds go before the first measure, so that whatever is loaded once and kept is already
    // in it. With the visit that measure makes itself, it comes after 13 changes and the second
    // after 104.
    for (int round = 0; round < 2; ++round) goRound();
    const Held early = measure();
    for (int round = 0; round < 15; ++round) goRound();
    const Held late = measure();

    EXPECT_EQ(late.nodes, early.nodes);
    EXPECT_EQ(late.textures, early.textures);
    // The pretended back office keeps what it is asked.
    EXPECT_LT(late.bytes, early.bytes + 200'000);
}

}  // namespace
}  // namespace game
