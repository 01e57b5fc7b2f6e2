// What a step of a fight costs in which forty monsters think, find their ways and strike.

#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/base/Clock.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"
#include "engine/sound/AudioPlayer.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/EntityIds.h"
#include "src/world/entity/StageFloor.h"
#include "src/world/ground/Ground.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"

namespace {

using namespace game;
using namespace engine;

constexpr int Monsters = 40;
/// Between them they have every kind of mind that walks.
constexpr std::array Kinds = {12001002, 12001003, 12001008, 12001009, 12001024, 12001027};

/// A yard with walls that leave a gap now at the front and now at the back.
class Yard : public StageFloor {
public:
    Yard() : mGround(walls()) {
        setUpdate([this](float seconds) { step(seconds); });
    }

    int getSceneId() const override { return 0; }
    SceneType getSceneType() const override { return SCENE_TYPE_ONE; }
    bool isPreview() const override { return false; }
    Ground& ground() override { return mGround; }
    Rect view() const override { return {0, 0, 3400, 640}; }
    void playEffectShack(float, float, float) override {}
    void showForeground(bool) override {}

private:
    static TileHandler walls() {
        TileHandler tiles({{1, 1}, {170, 12}});
        for (int column = 10; column < 170; column += 10) {
            const int first = column % 20 == 0 ? 2 : 5;
            for (int row = first; row < first + 7; ++row) tiles.addBlock({column, row});
        }
        return tiles;
    }

    Ground mGround;
};

void FortyMonstersHuntAHero(benchmark::State& state) {
    auto& clock =
        static_cast<ManualClock&>(Services::provide<Clock>(std::make_unique<ManualClock>()));
    Services::provide(std::make_unique<Files>(PACKAGE_FOLDER));
    Services::provide<AudioPlayer>(std::make_unique<SilentPlayer>());
    Services::lend<Minds>(the<AiMgr>());
    const auto scene = make<Scene>();
    the<Director>().show(scene);
    the<Director>().step();
    the<AiMgr>().start();

    Yard& yard = *scene->add(make<Yard>());
    const auto hero = Player::create(yard, {.id = getLocalEntityId(),
                                            .professionId = ROLE_PROFESSION_KNIFE,
                                            .level = 10,
                                            .armatureId = "101000",
                                            .position = {1500, 130}});
    yard.addEntity(hero);
    for (int number = 0; number < Monsters; ++number) {
        const Point place{1700.0f + 200 * (number % 2), 30.0f + 4 * number};
        yard.addEntity(Monster::create(yard, {.id = getLocalEntityId(),
                                              .monsterId = Kinds[number % Kinds.size()],
                                              .position = place}));
    }

    int steps = 0;
    const auto step = [&] {
        hero->attribute.set(Attr::hp, 1e9);
        // Every five seconds he is somewhere else, and all have to find their ways anew.
        if (++steps % 200 == 0) hero->setPosition({hero->x() < 1500 ? 2300.0f : 900, 130});
        the<Director>().step();
        clock.advance(Director::StepSeconds);
    };
    // Until every figure has been read, which a map does before its fight.
    while (steps < 2000) step();

    std::vector<double> costs;
    for (auto _ : state) {
        const std::clock_t begin = std::clock();
        step();
        costs.push_back(1e6 * static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC);
    }
    std::ranges::sort(costs);
    state.counters["99th percentile, us"] = costs[costs.size() * 99 / 100];
    state.counters["slowest, us"] = costs.back();
    yard.removeFromParent();
    Services::clear();
}
BENCHMARK(FortyMonstersHuntAHero)->Unit(benchmark::kMicrosecond)->Iterations(4000);

}  // namespace

BENCHMARK_MAIN();
