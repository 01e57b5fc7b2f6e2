// Whether whoever strikes also hits: for each combination of both heroes what its last skill lands on a lone bandit,
// by the distance from which it begins, and for each monster with a mind how often it strikes at a hero who stands,
// walks, and stands in a corner. What is missing is marked with "!".

#include <cstdio>
#include <set>

#include "src/rules/fight/SkillDataMgr.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/ai/minds/AiEntity.h"
#include "tests/world/role/TrainingGround.h"

namespace game {
namespace {

constexpr int Nearest = 30, Farthest = 150, Step = 10;

/// What the bandit does meanwhile.
enum class Walk { Stands, Comes, Goes, StandsFirm };

class Combinations : public TrainingGround {
public:
    explicit Combinations(int professionId) : TrainingGround(professionId) {}
    void TestBody() override {}
    void end() { TearDown(); }

    void print(Walk walk, const char* how) {
        std::printf("\n%s, before one who %s\n%-16s%-12s", profession().name.c_str(), how, "", "");
        for (int distance = Nearest; distance <= Farthest; distance += Step) {
            std::printf("%6d", distance);
        }
        for (const SkilldataRow* skill : blows()) {
            if (skill->skillKey.empty()) continue;
            std::printf("\n%-12s%-12s", skill->skillId.c_str(), skill->skillKey.c_str());
            for (int distance = Nearest; distance <= Farthest; distance += Step) {
                const auto [landed, isWhole] = strike(*skill, static_cast<float>(distance), walk);
                std::printf("%5d%s", landed, isWhole ? " " : "!");
                if (std::getenv("PARTS") && skill->skillKey == std::getenv("PARTS")) { for (auto& id : partsOf(*skill)) std::printf(" %s:%d", id.c_str(), hits[id]); std::printf(" | h%.0f b%.0f\n", 2000-hero->x(), 2000-bandit->x()); }
                std::fflush(stdout);
            }
        }
        std::puts("");
    }

private:
    struct Landed {
        int hits = 0;
        /// Each of its parts, and one of each kind that it lets loose.
        bool isWhole = true;
    };

    Landed strike(const SkilldataRow& skill, float distance, Walk walk) {
        begin(distance);
        if (walk == Walk::Comes) banditsGoal = Place - Nearest;
        if (walk == Walk::Goes) banditsGoal = Place - 1000;
        if (walk == Walk::StandsFirm) bandit->buffInfoInstance.addBuffs({{.buffId = 70000106}});
        press(skill.skillKey);
        watchUntil([&] {
            return hero->state == ROLESTATE_STAND && stage->getElements().size() == 2;
        });
        Landed all;
        for (const std::string& id : partsOf(skill)) {
            all.hits += hits[id];
            all.isWhole = all.isWhole && hits[id] > 0;
        }
        return all;
    }

    /// All that is meant to hurt, by its row.
    static std::set<std::string> partsOf(const SkilldataRow& skill) {
        std::set<std::string> parts;
        for (const SkilldataRow* part = &skill; part != nullptr;
             part = the<Tables>().TB_skilldata.find(part->nextPart)) {
            if (part->hurt_number > 0) parts.insert(part->skillId);
            for (const auto& [frame, info] : the<SkillDataMgr>().getFrameInfo(part->skillId)) {
                for (const auto& component : info) {
                    const auto data = the<SkillDataMgr>().getSkillComponentData(component.componentID);
                    if (data && data->id) parts.insert(std::to_string(*data->id));
                }
            }
        }
        return parts;
    }
};

class Monsters : public OnStage {
public:
    Monsters() {
        engine::Services::lend<Minds>(the<AiMgr>());
        the<AiMgr>().start();
        listenTo("onRoleBehit");
    }
    void TestBody() override {}
    void end() { TearDown(); }

    void print() {
        std::printf("\nBlows a minute, and the longest rest between two in seconds\n%-34s%14s%14s%14s\n",
                    "against a hero who", "stands", "walks", "is cornered");
        for (const MonsterRow& row : the<Tables>().TB_monster) {
            if (std::getenv("DBG") && std::atoi(std::getenv("DBG")) != row.mosterId) continue;
            if (row.camp != MonsterRow::CampIs::enemy) continue;
            std::printf("%-9d%-16s%-9s", row.mosterId, row.aiClass.c_str(), "");
            for (const Hero& hero : {Stands, Walks, Cornered}) {
                const Strikes strikes = watch(row, hero);
                std::printf("%8.1f%5.1f%s", strikes.count / Minutes, strikes.longestRest,
                            strikes.longestRest > LongestRest ? "!" : " ");
                std::fflush(stdout);
            }
            std::printf("  %s\n", row.mosterName.c_str());
        }
    }

private:
    enum Hero { Stands, Walks, Cornered };
    struct Strikes {
        int count = 0;
        double longestRest = 0;
    };
    static constexpr double Seconds = 40;
    static constexpr std::array Distances = {110, 160, 210, 260, 310, 360};
    static constexpr double Minutes = Seconds * Distances.size() / 60;
    static constexpr double LongestRest = 20;

    Strikes watch(const MonsterRow& row, Hero how) {
        Strikes all;
        for (const int distance : Distances) {
            const Strikes strikes = watch(row, how, static_cast<float>(distance));
            all.count += strikes.count;
            all.longestRest = std::max(all.longestRest, strikes.longestRest);
        }
        return all;
    }

    Strikes watch(const MonsterRow& row, Hero how, float distance) {
        constexpr int steadfast = 70000106;
        constexpr float Beat = 300;
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
        steps(1);
        the<engine::Random>().seed(1);
        engine::Point post{2000, 200};
        if (how == Cornered) post = stage->ground().getValidPoint({300, 300}, {-100, -100})->point;
        Player& hero = put(Player::create(*stage, {.id = getLocalEntityId(),
                                                   .professionId = ROLE_PROFESSION_KNIFE,
                                                   .level = 10,
                                                   .armatureId = "101000",
                                                   .position = post}));
        hero.orginAttribute.numbers[Attr::maxHp].flat = 1e12;
        hero.buffInfoInstance.updateAttribute();
        const engine::Weak<Monster> foe =
            &put(Monster::create(*stage, {.id = getLocalEntityId(),
                                          .monsterId = row.mosterId,
                                          .position = post + engine::Point{distance, 0}}));
        Strikes strikes;
        double rest = 0;
        bool wasStriking = false;
        for (double left = Seconds; left > 0 && foe; left -= engine::Director::StepSeconds) {
            hero.attribute.set(Attr::hp, hero.attribute[Attr::maxHp]);
            if (!hero.attribute.is(Attr::endure)) {
                hero.buffInfoInstance.addBuffs({{.buffId = steadfast}});
            }
            // A doctor needs a patient.
            foe->attribute.set(Attr::hp, foe->attribute[Attr::maxHp] / 2);
            if (how == Walks && hero.state == ROLESTATE_STAND) {
                hero.moveActionInstance.moveTo(post - engine::Point{hero.x() < post.x ? 0 : Beat, 0});
            }
            steps(1);
            const bool isStriking = foe->state == ROLESTATE_SKILL;
            // Whose body hurts need not strike.
            const bool hasTouched = !std::exchange(heard["onRoleBehit"], {}).empty() && !isStriking;
            rest += engine::Director::StepSeconds;
            if ((isStriking && !wasStriking) || (hasTouched && foe->flypropId != 0)) {
                ++strikes.count;
                rest = 0;
            }
            wasStriking = isStriking;
            strikes.longestRest = std::max(strikes.longestRest, rest);
            if (std::getenv("DBG") && std::atoi(std::getenv("DBG")) == row.mosterId && std::fmod(rest, 0.5) < 0.025) std::printf("%d %.1f %s %s at %.0f %.0f hero %.0f %.0f target %p frozen %d mv %s f %d ai%d\n", how, Seconds-left, foe->state.c_str(), foe->skillId.c_str(), foe->x(), foe->y(), hero.x(), hero.y(), (void*)the<AiMgr>().find(foe->entityId)->blackboard.target.get(), foe->isFrozen(), foe->getCurrentMovementID().c_str(), foe->getCurrentFrameIndex(), foe->isAiValid());
        }
        return strikes;
    }
};

}  // namespace
}  // namespace game

int main() {
    game::Monsters monsters;
    monsters.print();
    monsters.end();
    for (const int profession : {1, 2}) {
        game::Combinations combinations(profession);
        combinations.print(game::Walk::Stands, "stands");
        combinations.print(game::Walk::Comes, "comes");
        combinations.print(game::Walk::Goes, "walks away");
        combinations.print(game::Walk::StandsFirm, "stands firm");
        combinations.end();
    }
}
