// Whether whoever strikes also hits: for each combination of both heroes what its last skill lands on a lone bandit,
// by the distance from which it begins, and for each monster with a mind how often it strikes at a hero who stands,
// walks, and stands in a corner. What is missing is marked with "!".

#include <cstdio>
#include <set>

#include "src/rules/fight/SkillDataMgr.h"
#include "src/world/ai/AiMgr.h"
#include "tests/world/role/TrainingGround.h"

namespace game {
namespace {

constexpr int Nearest = 30, Farthest = 150, Step = 10;

/// What the bandit does meanwhile.
enum class Walk { Stands, Comes, Goes };

class Combinations : public TrainingGround {
public:
    explicit Combinations(int professionId) : TrainingGround(professionId) {}
    void TestBody() override {}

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

    void print() {
        std::printf("\nBlows a minute, and the longest rest between two in seconds\n%-34s%14s%14s%14s\n",
                    "against a hero who", "stands", "walks", "is cornered");
        for (const MonsterRow& row : the<Tables>().TB_monster) {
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
    static constexpr double Minutes = 2, LongestRest = 10;

    Strikes watch(const MonsterRow& row, Hero how) {
        constexpr int steadfast = 70000106;
        constexpr float Beat = 300;
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
        steps(1);
        the<engine::Random>().seed(1);
        const engine::Point post = how == Cornered ? engine::Point{30, 30} : engine::Point{2000, 200};
        Player& hero = put(Player::create(*stage, {.id = getLocalEntityId(),
                                                   .professionId = ROLE_PROFESSION_KNIFE,
                                                   .level = 10,
                                                   .armatureId = "101000",
                                                   .position = post}));
        const engine::Weak<Monster> foe =
            &put(Monster::create(*stage, {.id = getLocalEntityId(),
                                          .monsterId = row.mosterId,
                                          .position = post + engine::Point{300, 0}}));
        Strikes strikes;
        double rest = 0;
        bool wasStriking = false;
        for (double left = 60 * Minutes; left > 0 && foe; left -= engine::Director::StepSeconds) {
            hero.attribute.set(Attr::maxHp, 1e9);
            hero.attribute.set(Attr::hp, 1e9);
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
        }
        return strikes;
    }
};

}  // namespace
}  // namespace game

int main() {
    game::Monsters().print();
    for (const int profession : {1, 2}) {
        game::Combinations combinations(profession);
        combinations.print(game::Walk::Stands, "stands");
        combinations.print(game::Walk::Comes, "comes");
        combinations.print(game::Walk::Goes, "walks away");
    }
}
