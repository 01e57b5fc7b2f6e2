/*
 * Plays blows and changes of hit points on puppets and checks what reaches a practice server, the
 * listeners and the screen. Hurt is gathered with addHurt and sent as a sum some steps later,
 * while updateHp sets the hit points that are left. What the server overhears is kept by message
 * number until sent() fetches it, so a test first lets enough steps pass. The last two tests need
 * no server and look at the bar, the events and the numbers on the stage.
 */
#include "src/base/StringHelpers.h"
#include "src/world/entity/FightEvents.h"
#include "tests/support/PlayedRole.h"
#include "tests/world/entity/Puppet.h"

namespace game {

class Reports : public Puppets, public PlayedRole {
protected:
    Reports() {
        startServer();
        logIn("小梅");
        server->overhear([this](const practice::Request& request) {
            mSent[request.message].push_back(request.payload);
        });
    }
    void TearDown() override {
        // The server goes before the stage, so its listener, which writes into mSent, hears
        // nothing of what the stage does while it closes.
        server.reset();
        Puppets::TearDown();
    }

    /// What has come under this number since it was last asked for.
    std::vector<Value> sent(int message) {
        settle();
        // Leaves an empty list behind, so the next call tells only what is new. A message that has
        // not come gives an empty list too.
        return std::exchange(mSent[message], {});
    }
    // The 1000 is the maxHp that make() gives and not what is left: it is the same after the
    // target has fallen to 700.
    static std::vector<Value> hurtOf(int id, double hurt) {
        return {Value::list({Value::list({id, hurt, 1000})})};
    }

private:
    std::map<int, std::vector<Value>> mSent;
};

TEST_F(Reports, SumUpTheDamageOfWhatTheServerHasMadeAndLeaveItsHitPointsAlone) {
    listenTo(fight::HurtReported);
    Puppet &me = hero(), &target = monster(450, 12);
    monster(440);
    me.strike(skill);
    steps(1);
    target.updateInfoInstance.addHurt(20.5);
    me.updateInfoInstance.addHurt(-35);
    // The sum is due on the twelfth step after the strike, 1 + 10 + 1, and joins the exact blow of
    // 100 to the 20.5 added by hand.
    steps(10);
    EXPECT_TRUE(sent(protocolno::COMMON_MONSTER_HURT).empty());
    steps(1);
    EXPECT_EQ(sent(protocolno::COMMON_MONSTER_HURT), hurtOf(12, 120.5));
    EXPECT_EQ(sent(protocolno::COMMON_PLAYER_HURT), hurtOf(1, -35));
    EXPECT_EQ(target.attribute[Attr::hp], 1000);

    // From 1000 to 880 is a loss of 120, which the 120.5 dealt here explains. Down to 700 it is
    // 300, so others must have struck too.
    for (const double left : {940, 880}) target.updateInfoInstance.updateHp(left);
    EXPECT_FALSE(target.updateInfoInstance.isStruckByOthers()) << "it was all from here";
    for (const double left : {800, 700}) target.updateInfoInstance.updateHp(left);
    EXPECT_TRUE(target.updateInfoInstance.isStruckByOthers());
    EXPECT_EQ(heard[fight::HurtReported], std::vector<Value>{target.entityId});
    target.updateInfoInstance.addHurt(5);
    steps(10);
    EXPECT_TRUE(sent(protocolno::COMMON_MONSTER_HURT).empty());
    steps(2);
    EXPECT_EQ(sent(protocolno::COMMON_MONSTER_HURT), hurtOf(12, 5));
}

TEST_F(Reports, SayNothingOfASumOfNoughtTheDeadOtherClientsPlayersOrLocalEntities) {
    Puppet &even = monster(0, 1), &dead = monster(0, 2), &foreign = monster(0, 3);
    Puppet& local = monster();
    // The other may be a friend's clone, for which no client speaks.
    foreign.isChangeHpValid = local.isChangeHpValid = false;
    // The 1200 is more than the 1000 hit points a puppet has. For the first one the next line
    // brings the sum back to 0.
    for (Puppet* hurt : {&even, &dead, &foreign, &local}) hurt->updateInfoInstance.addHurt(1200);
    even.updateInfoInstance.addHurt(-1200);
    dead.updateInfoInstance.updateHp(0);
    pass(1);
    EXPECT_TRUE(sent(protocolno::COMMON_MONSTER_HURT).empty());
    // Nobody answers for a local entity, so its sum is taken off here, and 1000 - 1200 ends at 0.
    EXPECT_EQ(local.attribute[Attr::hp], 0);
    EXPECT_TRUE(local.isDead());
}

TEST_F(Reports, TellTheHerosPositionEveryTwoSecondsAndAsHeFallsWhenItIsNew) {
    Puppet& me = hero();
    monster(0, 1);
    // Long enough for three reports, but he stands still and only the first place is new.
    pass(6);
    EXPECT_EQ(sent(protocolno::COMMON_CHANGE_POS),
              std::vector{Value::table({{"direction", 1}, {"x", 500}, {"y", 100}})});
    me.setX(600.5);
    pass(2);
    EXPECT_EQ(sent(protocolno::COMMON_CHANGE_POS).at(0)["x"].number(), 600.5);

    me.setX(700);
    me.updateInfoInstance.updateHp(0);
    EXPECT_EQ(sent(protocolno::COMMON_CHANGE_POS).size(), 1U)
        << "he gets up where he was last seen";
}

using HitPoints = Puppets;

TEST_F(HitPoints, ShowOverAMonsterForThreeSecondsAndInTheHudForBossesAndPlayers) {
    listenTo(fight::BossHurt);
    listenTo(fight::HpOf + std::string("player1"));
    Puppet& victim = monster();
    const engine::Node* bar = victim.children().at(1).get();
    EXPECT_EQ(bar->opacity(), 0);
    victim.updateInfoInstance.updateHp(500);
    pass(2);
    victim.updateInfoInstance.updateHp(250);
    EXPECT_EQ(bar->children().at(1)->contentSize().width, 18.5);
    pass(2.9);
    EXPECT_EQ(bar->opacity(), 255);
    pass(0.2);

    // All monsters of make() point to this one row, so the victim turns into a boss at once.
    monsterRow.mosterType = MONSTERTYPE_BOSS;
    victim.updateInfoInstance.updateHp(200);
    victim.updateInfoInstance.updateHp(200);
    hero().updateInfoInstance.updateHp(1);
    EXPECT_EQ(bar->opacity(), 0);
    EXPECT_EQ(heard[fight::BossHurt],
              std::vector{Value::table({{"bossEntityId", victim.entityId}, {"currentHp", 200}})});
    EXPECT_EQ(heard[fight::HpOf + std::string("player1")].size(), 1U);
    // Four calls but three changes, to 500, 250 and 200: the second 200 counts as none, for the
    // event above as well.
    EXPECT_EQ(victim.passives, std::vector(3, PASSIVE_SKILL_TYPE::HP_CHANGE));
}

TEST_F(HitPoints, AreShownRoundedAndWithoutASign) {
    monster().showChangeInstance.showLabel(LABELTYPE::HURT, -52.5);
    EXPECT_EQ(numbers(), Texts{"53"});
}

}  // namespace game
