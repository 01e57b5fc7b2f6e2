/*
 * Follows loot from the server's message to the notice that it was obtained. A test pushes a JSON
 * payload to the drop manager, which makes the drops at the barrier or monster named in it; these
 * fall, lie still, and are then taken by the hero's nearness, a door or a flight of their own. The
 * fixture itself serves as the tips screen, so the texts end up in its list. Most tests turn on
 * timing: the same act means something different before and after a drop has landed.
 */
#include "engine/data/Json.h"
#include "src/base/Tips.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"
#include "src/world/scene/NameTags.h"
#include "src/world/things/Barrier.h"
#include "src/world/things/DropItem.h"
#include "src/world/things/DropItemMgr.h"
#include "tests/world/OwnRows.h"

namespace game {
namespace {

using engine::Value;

/// Barrier 3 stands at (1000, 200), far from the hero.
class DropItemTest : public WithOwnRows, public Tips {
protected:
    // The fixture lends itself as the Tips service before the manager starts. Barrier 3 is needed
    // because a drop appears where its source stands, and a payload without a known source yields
    // nothing.
    DropItemTest() : hero(putHero({200, 200})) {
        engine::Services::lend<Tips>(*this);
        // Both looks copy gold and change a few fields. The pearl switches on the special effects,
        // while air names an armature that does not exist, so making it must fail.
        addRows(the<Tables>().TB_dropItemBehavior, R"(
pearl like gold
    behaviorTypeAfterEnterDoor: jumps
    getDelayTime: 1
    isChangeDirOnGet: 1
    isSetColorToSelfArmature: 1
    dropAnimEndAppendArmature: puppet, stand

air like gold
    selfArmatureRes: nobody, stand)");
        put(Barrier::create(*stage, {3, 13060001, {1000, 200}}));
        the<DropItemMgr>().start(*stage);
    }

    void showRoleTips(const std::vector<TipLine>&, double) override {}
    void showPressTip(const std::string&) override {}
    void showObtainItemTips(const std::vector<TipLine>& notice, double) override {
        // A notice comes in pieces, the first two of which are joined into one text. The colour
        // kept is that of the second piece, which names the thing obtained.
        notices.push_back(notice.at(0).text + notice.at(1).text);
        noticeColor = notice[1].color;
    }

    static void push(const std::string& payload, int result = 1) {
        const Value p = engine::readJson("{" + payload + "}").value();
        the<DropItemMgr>().onServerDropItemCall(Value::table({{"r", result}, {"p", p}}));
    }
    // Returns the newest drop on the stage. If the loot makes several, the others have to be
    // fetched with all<DropItem>(), and the loot must make at least one.
    DropItem& drop(const std::string& loot) {
        push(R"("barrier_system_id": 3, )" + loot);
        return *all<DropItem>().at(all<DropItem>().size() - 1);
    }
    bool isAllTakenWithin(double seconds) {
        return passUntil([&] { return all<DropItem>().empty(); }, seconds);
    }

    using Notices = std::vector<std::string>;
    // Refers to the entity on the stage, so it must not be touched once a test has removed that
    // entity.
    Caster& hero;
    Notices notices;
    engine::Color noticeColor;
};

TEST_F(DropItemTest, WhatFallsInACutSceneIsSeenWhenItIsOver) {
    const auto showAll = [this](bool areShown) {
        for (Entity* one : stage->getEntities()) one->setAllVisible(areShown);
    };
    // The stage is hidden before the gold exists, so hiding the present entities does not reach
    // it. The new drop has to take over the hidden state by itself, and its shadow too.
    showAll(false);
    const DropItem& gold = drop(R"("gold": 100)");
    pass(1.5);
    EXPECT_FALSE(gold.isVisible() || gold.shadow()->isVisible());
    showAll(true);
    EXPECT_TRUE(gold.isVisible() && gold.shadow()->isVisible());
}

TEST_F(DropItemTest, GoldFallsLiesAndIsTakenByComingNear) {
    DropItem& gold = drop(R"("gold": 100)");
    EXPECT_GE(gold.getZPoint(), 100);
    // The hero stands right under the falling gold for 0.7 seconds, and it must go on falling. He
    // is then moved away, so that it can land without being taken at once.
    hero.setPosition(gold.position());
    pass(0.7);
    EXPECT_EQ(gold.dropState(), DropItemState::dropping);

    hero.setPosition({200, 200});
    pass(3);
    // The reach is 100: at a distance of 101 the gold is left lying for a whole second, at 99 it
    // is taken.
    hero.setPosition(gold.position() + engine::Point{101, 0});
    pass(1);
    EXPECT_EQ(gold.dropState(), DropItemState::stand);
    hero.setX(gold.x() + 99);
    ASSERT_TRUE(isAllTakenWithin(0.4));
    EXPECT_EQ(notices, Notices{"获得 100元宝"});
    EXPECT_EQ(noticeColor, (engine::Color{238, 228, 63}));
}

TEST_F(DropItemTest, LootNeitherHidesTheBlowThatBroughtItNorAnyName) {
    for (int pile = 0; pile < 6; ++pile) drop(R"("money": 100)");
    pass(0.2);
    // For the first moments the look stays hidden, so that a pile does not cover the blow. It
    // shows by 1.2 seconds.
    for (const DropItem* one : all<DropItem>()) EXPECT_FALSE(one->display().isVisible());
    pass(1);
    settleNames(stage->getEntities());
    std::vector<engine::Point> shown;
    for (const DropItem* one : all<DropItem>()) {
        EXPECT_TRUE(one->display().isVisible());
        const engine::Node& name = *one->nameLabel();
        if (name.isVisible()) shown.push_back(name.toWorld({0, 0}));
    }
    // Some name must be left over, or hiding them all would pass as well.
    ASSERT_GE(shown.size(), 1U);
    const engine::Size size = all<DropItem>()[0]->nameLabel()->contentSize();
    for (const engine::Point one : shown) {
        // Each name counts those that overlap it, itself included, so 1 means that no two cross.
        // One size serves for all, as the six piles have the same text.
        EXPECT_EQ(std::ranges::count_if(shown,
                                        [&](engine::Point other) {
                                            return std::abs(one.x - other.x) < size.width &&
                                                   std::abs(one.y - other.y) < size.height;
                                        }),
                  1);
    }
}

TEST_F(DropItemTest, OnlyALookThatIsToBeTintedHasTheColourOfItsQuality) {
    // The pearl's row asks for the tint and the gold's does not, hence full white for gold, which
    // leaves a picture as it is.
    EXPECT_EQ(drop(R"("pearl": 1)").display().color(), (engine::Color{238, 228, 63}));
    EXPECT_EQ(drop(R"("gold": 1)").display().color(), (engine::Color{255, 255, 255}));
}

TEST_F(DropItemTest, ItemsDropPieceByPieceInTheLookOfTheirQuality) {
    drop(R"("item": {"14010003": 2, "14010004": 1}, "exp": 12)");
    std::multiset<std::string> looks;
    for (const DropItem* one : all<DropItem>()) looks.insert(one->loot().behaviorData->id);
    // Two pieces of one item and one of the other become three drops, and the experience is a
    // fourth. A multiset is used because a plain set would hide that the first item fell twice.
    EXPECT_EQ(looks, (std::multiset<std::string>{"exp", "item", "item", "itemQualityFix4"}));
    pass(0.35);
    EXPECT_EQ(notices, Notices{"获得 12经验"}) << "from any distance";
}

TEST_F(DropItemTest, WhatCannotBeReadIsLeftOutAndTheRestHolds) {
    // Three messages that must make nothing: one with a result other than 1, one whose monster is
    // not on the stage, and one that names no source.
    push(R"("barrier_system_id": 3, "gold": 1)", 2);
    push(R"("monster_system_id": 3, "gold": 1)");
    push(R"("gold": 1)");
    EXPECT_TRUE(all<DropItem>().empty());

    // Of all these entries the money alone is usable. The rest have amounts of the wrong kind or
    // out of range, or unknown ids, and are passed over; air is the one that raises an error, as
    // its look is missing.
    drop(R"("air": 1, "gold": "much", "money": 5, "fame": 3, "exp": {"1": 2}, "HP": {"1": -30},
            "item": {"1": 1, "14010003": {}}, "equip": 4, "MP": {"1": 1e300})");
    EXPECT_EQ(all<DropItem>().size(), 1U);
    EXPECT_EQ(std::exchange(errors, {}).size(), 1U) << "nobody can look like air";
    drop(R"("item": {"14010003": 1e15})");
    // The huge count is cut to 200 pieces, which with the money still lying there makes 201.
    EXPECT_EQ(all<DropItem>().size(), 201U);

    the<DropItemMgr>().destroy();
    // After destroy the manager ignores new messages, while the drops it made before stay on the
    // stage.
    push(R"("barrier_system_id": 3, "gold": 1)");
    EXPECT_EQ(all<DropItem>().size(), 201U);
}

TEST_F(DropItemTest, PotionsHealAndRefreshByTheirShareWithoutANotice) {
    // Potions act on a real Player with an energy gauge, so the fixture's hero gives way to one
    // with the local entity id. From here on the member hero must not be used.
    stage->removeEntity(hero.entityId);
    Player& player = put(Player::create(
        *stage,
        {.id = getLocalEntityId(), .professionId = 1, .level = 20, .armatureId = "101000"}));
    EnergyEvent& energy = player.energyEventInstance.value();
    DropItem& red = drop(R"("HP": {"1": 30})");
    DropItem& blue = drop(R"("MP": {"1": 50})");
    pass(1);
    player.updateInfoInstance.updateHp(1);
    // Both stores are emptied after the drops have landed, so that the full effect can be seen and
    // no upper limit cuts it.
    energy.setEnergyValue(-energy.maxEnergy());
    red.onPlayerPickUp(player);
    blue.onPlayerPickUp(player);
    ASSERT_TRUE(isAllTakenWithin(0.05));
    // The potion gives 30 percent of the greatest life, rounded down, on top of the 1 that was
    // left. The energy potion works alike with 50 percent from zero.
    EXPECT_EQ(player.attribute[Attr::hp], 1 + std::floor(player.attribute[Attr::maxHp] * 0.3));
    EXPECT_EQ(energy.getCurrentEnergy(), std::floor(energy.maxEnergy() / 2));
    EXPECT_TRUE(notices.empty());
}

TEST_F(DropItemTest, WhatFallsAtTheEdgeOfTheMapCanBeFetched) {
    // Has the same id as the fixture's barrier, so the drops now come from this place by the edge.
    // Twenty are made because a single one landing inside would say little about the others.
    put(Barrier::create(*stage, {3, 13060001, {3970, 410}}));
    for (int potion = 0; potion < 20; ++potion) drop(R"("HP": {"1": 30})");
    pass(1);
    const engine::Rect& ground = stage->ground().tiles().bigRect();
    for (const DropItem* potion : all<DropItem>()) {
        EXPECT_TRUE(ground.contains(potion->position())) << potion->x() << " " << potion->y();
    }
}

TEST_F(DropItemTest, APotionIsNotWastedOnTheDead) {
    const DropItem& potion = drop(R"("HP": {"1": 30})");
    pass(1);
    hero.setPosition(potion.position());
    // The hero stands on the potion but is dead, so it must neither be used up nor start towards
    // him. As soon as he stands again it is taken without his moving.
    hero.state = ROLESTATE_DIE;
    pass(1);
    EXPECT_EQ(potion.dropState(), DropItemState::stand);
    hero.state = ROLESTATE_STAND;
    EXPECT_TRUE(isAllTakenWithin(0.5));
}

TEST_F(DropItemTest, AtADoorEvenWhatStillFallsFliesToThePortrait) {
    const std::size_t nodes = scene->children().size();
    // Holds on to the look, so that its last position can still be read after the drop itself is
    // gone.
    const auto look = drop(R"("money": 7)").display().shared_from_this();
    pass(0.2);
    the<NotifyMgr>().push(fight::DoorEntered);
    // Two events that both collect loot come in a row while the money is still falling. It must be
    // taken once, and the node count shows that the flight leaves nothing behind in the scene.
    the<NotifyMgr>().push(CacheLevelClearing::WON);
    ASSERT_TRUE(isAllTakenWithin(2.5));
    EXPECT_EQ(look->position(), (engine::Point{60, 580}));
    EXPECT_EQ(notices, Notices{"获得 7金币"});
    EXPECT_EQ(scene->children().size(), nodes);

    // Without a portrait there is no goal to fly to. The drop then stays, and even the hero
    // standing on it does not take it any more.
    hud->portrait.reset();
    const DropItem& stays = drop(R"("money": 8)");
    the<NotifyMgr>().push(CacheLevelClearing::WON);
    pass(3);
    hero.setPosition(stays.position());
    EXPECT_FALSE(isAllTakenWithin(1));
}

TEST_F(DropItemTest, ASoulFliesIntoTheHeroWhereverHeStands) {
    for (const engine::Point offset :
         {engine::Point{0, 0}, {57, -50}, {-40, -30}, {30, -80}, {700, 100}, {-700, 0}}) {
        SCOPED_TRACE(offset.x);
        notices.clear();
        const DropItem& soul = drop(R"("soul": {"12010001": 1})");
        hero.setPosition(soul.position() + offset);
        pass(1.9);
        // Even at offset 0 the soul is not taken by nearness; it lies until its own time has come.
        // The same span of 3.5 seconds has to do for a hero 700 away.
        EXPECT_EQ(soul.dropState(), DropItemState::stand);
        ASSERT_TRUE(isAllTakenWithin(3.5));
        const std::string name = the<Tables>().TB_soul.find(12010001)->name;
        EXPECT_EQ(notices, Notices{"获得 【魂·" + name + "】"});
    }
    drop(R"("soul": {"12010001": 1})");
    pass(2.2);
    // The hero vanishes when the soul's time to lie is over. With nobody to fly to it must not
    // count as taken.
    stage->removeEntity(hero.entityId);
    EXPECT_FALSE(isAllTakenWithin(1));
}

TEST_F(DropItemTest, OneThatIsTakenInItsFallIsNotTakenAgainWhenItLands) {
    const DropItem& pearl = drop(R"("pearl": 1)");
    the<NotifyMgr>().push(fight::DoorEntered);
    pass(0.975);
    // Taken during its fall, the pearl is already in the get state but has given no notice yet.
    // Landing afterwards must not begin the taking again, which the single notice at the end
    // confirms.
    EXPECT_EQ(pearl.dropState(), DropItemState::get);
    EXPECT_TRUE(notices.empty());
    const float ground = pearl.y();
    pass(0.225);
    // The pearl's row makes it jump when a door is entered, and 0.225 seconds later it is about
    // 100 above where it was.
    EXPECT_NEAR(pearl.y(), ground + 100, 1);
    ASSERT_TRUE(isAllTakenWithin(0.2));
    EXPECT_EQ(notices.size(), 1U);
}

TEST_F(DropItemTest, WhatLiesBehindADropGoesWithIt) {
    const std::size_t nodes = stage->children().size();
    const DropItem& pearl = drop(R"("pearl": 1)");
    pass(1);
    EXPECT_EQ(stage->children().size(), nodes + 3) << "itself, its shadow and that";
    EXPECT_NE(pearl.display().rotation(), 0);
    hero.setPosition(pearl.position());
    ASSERT_TRUE(isAllTakenWithin(2));
    // The count is taken one step later, so that the nodes behind the drop have left the stage
    // too.
    steps(1);
    EXPECT_EQ(stage->children().size(), nodes);
}

TEST_F(DropItemTest, ADropMayBeAPartOfTheMonster) {
    addRows(the<Tables>().TB_boneDrop, "14010003\n    armatureId: 20000001\n    boneName: head");
    const Monster& wolf = put(Monster::create(*stage, {.id = 7, .monsterId = 12001001}));
    steps(1);
    // Two pieces of one item fall from a wolf with one head. The first drop takes the head's
    // picture and hides that bone on the wolf; the second finds it gone and keeps the item's own
    // icon.
    push(R"("monster_system_id": 7, "item": {"14010003": 2})");
    const auto iconOf = [&](std::size_t index) {
        const engine::Node* drop = all<DropItem>().at(index);
        return engine::findNodeByName<engine::Sprite>(drop, "topIcon")->picture();
    };
    EXPECT_FALSE(wolf.armature()->bone("head")->isVisible());
    EXPECT_NE(iconOf(0), all<DropItem>()[0]->loot().icon);
    EXPECT_EQ(iconOf(1), all<DropItem>()[1]->loot().icon) << "it had only one head";
}

}  // namespace
}  // namespace game
