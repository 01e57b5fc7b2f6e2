#pragma once

#include "src/state/role/DTRole.h"
#include "src/world/role/Minds.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"
#include "tests/support/Pretended.h"
#include "tests/support/TempFolder.h"
#include "tests/world/TestStage.h"

namespace game {

/// Thinks for nobody, but notes for whom it was asked to.
class NotedMinds : public Minds {
public:
    void bindMonster(Monster& monster) override { bound.push_back(monster.entityId); }
    void bindClone(Player& clone, std::vector<std::string> skillIds, int) override {
        bound.push_back(clone.entityId);
        cloneSkills = std::move(skillIds);
    }
    bool isFighting(const Entity&) const override { return areBusy; }
    Hold hold() override { return mHold; }
    bool isHeld() const { return mHold.use_count() > 1; }

    std::vector<std::string> bound;
    std::vector<std::string> cloneSkills;
    bool areBusy = false;

private:
    Hold mHold = std::make_shared<int>();
};

/// Real roles with rows and figures of the tests' own, so that no designer can upset them. The
/// figures show nothing, and a frame of theirs is one step.
///
/// A "fighter" has every movement. His "cut" takes 20 frames, strikes 100 ahead in frame 5 and says
/// "hitback" in frame 10. A "stiff" one can only stagger, a "post" only stand and sleep.
class Sparring : public OnStage {
protected:
    static constexpr int Grunt = 1, Boss = 2, Stiff = 3, Post = 4;
    static constexpr int Haste = 1, Slow = 2, Stun = 3, Root = 4, Silence = 5, Mark = 6;

    Sparring() {
        minds = static_cast<NotedMinds*>(
            &engine::Services::provide<Minds>(std::make_unique<NotedMinds>()));
        tips = &HeardTips::provide();
        the<DTRole>().mPlayerID = 1;
        makeFigures();
        rows(the<Tables>().TB_createRole, R"(
1
    armature: fighter
    armatureFight: fighter
    normalattackA: a1, a2
    normalattackB: b1
    normalattackC: c1, c2
    aiCommonSkillId: a1
2 like 1
)");
        rows(the<Tables>().TB_Buff, R"(
buff_id | group_id | duration | buff_effect | composition_type | max_superposition
1       | 1        | 60       | 2502, 100   | restart          | 1
2       | 2        | 60       | 2502, -50   | restart          | 1
3       | 3        | 60       | 2701        | restart          | 1
4       | 4        | 60       | 2704        | restart          | 1
5       | 5        | 60       | 2703        | restart          | 1
6       | 6        | 60       | 2501, 1     | stack            | 99
)");
        rows(the<Tables>().SkillsData, R"(
fighter
    lunge: roleAttr: (action: lunge, 4: (-80, 0.1))
    behitfall_fighter: roleAttr: (action: behitfall, 2: (50, 0.1))
)");
        monsters("");
        skills("");
    }

    static void rows(AnyTable& table, const std::string& text) {
        EXPECT_EQ(table.read(text), std::vector<std::string>());
    }
    /// Before anybody is made. They may be like "a1", a plain cut.
    static void skills(const std::string& more) {
        rows(the<Tables>().TB_skilldata, R"(
a1
    name: cut
    hurt_number: 1
    pauseHitTime: 0
    pauseBeHitTime: 0
    beHitMove: 0.1, (20, 0)
)" + more);
    }
    /// Before anybody is made. They may be like 1, the grunt.
    static void monsters(const std::string& more) {
        rows(the<Tables>().TB_monster, R"(
1
    armature: fighter
    maxHp: 10000
    physicalAttack: 301
    speed: 400
2 like 1
    mosterType: boss
3 like 1
    armature: stiff
4 like 1
    armature: post
)" + more);
    }

    static Player::Record playerRecord(std::int64_t id, int profession = ROLE_PROFESSION_SWORD) {
        return {
            .id = id, .professionId = profession, .armatureId = "fighter", .position = {1000, 200}};
    }
    /// At (1000, 200), facing left, and never missing.
    Player& player(std::int64_t id, int profession = ROLE_PROFESSION_SWORD) {
        Player& made = put(Player::create(*stage, playerRecord(id, profession)));
        made.attribute.set(Attr::hitTarget, 1e6);
        made.turnTo(ROLESTATE_STAND);
        return made;
    }
    Player& hero(int profession = ROLE_PROFESSION_SWORD) { return player(1, profession); }
    /// Left to itself, within the reach of the hero's cut.
    Monster& monster(int monsterId = Grunt, engine::Point place = {940, 200}) {
        return put(Monster::create(
            *stage, {.id = getLocalEntityId(), .monsterId = monsterId, .position = place}));
    }

    static bool cast(Actor& actor, const std::string& skillId) {
        return actor.stateEventInstance.turnToSkill(skillId);
    }
    /// A hit of that skill, without boxes, damage or pause.
    static bool knock(Actor& victim, Entity& attacker, const std::string& skillId,
                      BoxAttackType type = BOX_ATTTYPE_NORMAL) {
        attacker.skillData = {.skill = the<Tables>().TB_skilldata.find(skillId)};
        const bool reacts = victim.stateEventInstance.turnToBeHit(attacker, type, 0);
        attacker.skillData = {};
        return reacts;
    }
    static int buffCount(const Entity& entity, int group) {
        const BuffTable& buffs = entity.buffInfoInstance.buffData();
        return buffs.contains(group) ? buffs.at(group).count : 0;
    }
    /// How long it stays in its state.
    double secondsIn(const Entity& entity) {
        const std::string state = entity.state;
        const double start = clock->processClock();
        passUntil([&] { return entity.state != state; });
        return clock->processClock() - start;
    }
    /// The armatures of that name on the ground layer.
    std::vector<engine::Armature*> onGround(const std::string& name) const {
        std::vector<engine::Armature*> found;
        for (const auto& child : stage->children()) {
            auto* figure = dynamic_cast<engine::Armature*>(child.get());
            if (figure != nullptr && figure->data().name == name) found.push_back(figure);
        }
        return found;
    }

    /// What a time that is counted in steps may be off by.
    static constexpr double Steps = 0.06;

    NotedMinds* minds = nullptr;
    HeardTips* tips = nullptr;

private:
    struct Movement {
        std::string name;
        int frames = 10;
        bool loops = false;
        std::map<int, std::string> events{};
    };

    void makeFigures();

    TempFolder mFolder;
};

}  // namespace game
