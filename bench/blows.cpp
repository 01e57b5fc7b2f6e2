// Whether whoever strikes also hits: for each combination of both heroes what its last skill lands
// on a lone bandit, by the distance from which it begins, and for each monster how often it strikes
// at a hero who stands, walks, and stands in a corner. A gap is marked with "!".

#include <cstdio>

#include "tests/world/ai/HuntedHero.h"
#include "tests/world/role/TrainingGround.h"

namespace game {
namespace {

class Combinations : public TrainingGround {
public:
    explicit Combinations(int professionId) : TrainingGround(professionId) {}
    ~Combinations() override { TearDown(); }
    void TestBody() override {}

    void print() {
        print(Bandits::Stand, "stands");
        print(Bandits::Come, "comes");
        print(Bandits::GoAway, "walks away");
        print(Bandits::StandFirm, "is not moved by any blow");
    }

private:
    void print(Bandits way, const char* does) {
        constexpr int Nearest = 30, Farthest = 150, Step = 10;
        std::printf("\n%s before one who %s\n%22s", profession().name.c_str(), does, "");
        for (int distance = Nearest; distance <= Farthest; distance += Step) {
            std::printf("%5d", distance);
        }
        for (const SkilldataRow* skill : blows()) {
            if (skill->skillKey.empty()) continue;
            std::printf("\n%-11s%-11s", skill->skillKey.c_str(), skill->skillId.c_str());
            for (int distance = Nearest; distance <= Farthest; distance += Step) {
                const Landed landed = strike(*skill, static_cast<float>(distance), way);
                std::printf("%4d%s", landed.hits, landed.isWhole ? " " : "!");
            }
        }
        std::puts("");
    }
};

class Monsters : public HuntedHero {
public:
    ~Monsters() override { TearDown(); }
    void TestBody() override {}

    void print() {
        std::printf("\nStrikes a minute, and the longest rest in seconds\n%26s%14s%14s%14s\n", "",
                    "he stands", "he walks", "in a corner");
        for (const MonsterRow& row : the<Tables>().TB_monster) {
            if (row.camp != MonsterRow::CampIs::enemy) continue;
            std::printf("%-10d%-16s", row.mosterId, row.aiClass.c_str());
            for (const Does what : {Does::Stand, Does::Walk, Does::HideInACorner}) {
                const Strikes strikes = watch(row, what);
                const bool isGap = strikes.longestRest > LongestRest || strikes.unseen > 0;
                std::printf("%8.1f%5.1f%s", strikes.aMinute, strikes.longestRest,
                            isGap ? "!" : " ");
            }
            std::printf("  %s\n", row.mosterName.c_str());
        }
    }
};

}  // namespace
}  // namespace game

int main() {
    for (const int profession : {1, 2}) game::Combinations(profession).print();
    game::Monsters().print();
}
