#include <benchmark/benchmark.h>

#include "bench/Visit.h"
#include "src/ui/login/CliffView.h"

// The real game in the practice server's town, with whatever OpenGL ES the machine has. Software
// drawing uses several threads, and the column "CPU" is that of them all.

using namespace engine;
using namespace game;

namespace {

constexpr std::size_t Players = 10;

/// A step and a picture of the town with its people, ten players and the HUD.
void townFrame(benchmark::State& state) {
    Visit visit;
    if (!visit.window) return state.SkipWithError("no OpenGL ES");
    visit.enterTown();
    visit.gather(Players);
    visit.warmUp();
    for (auto _ : state) visit.frame();
}

/// The landscape behind the login screens.
void loginFrame(benchmark::State& state) {
    Visit visit;
    if (!visit.window) return state.SkipWithError("no OpenGL ES");
    const auto scene = make<Scene>();
    scene->add(make<CliffView>(CliffView::Front::Cliff));
    the<Director>().show(scene);
    visit.warmUp();
    for (auto _ : state) visit.frame();
}

}  // namespace

BENCHMARK(townFrame)->Iterations(200)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(loginFrame)->Iterations(200)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

BENCHMARK_MAIN();
