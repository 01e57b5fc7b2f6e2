/*
 * Times Director steps under different loads and counts heap allocations by replacing the global
 * operators new and delete. Three of the benchmarks build a scene once and leave the stepping, the
 * reporting and the clearing of the services to a shared function. The fourth builds a new scene
 * in every timed round and clears up by itself. Clearing at the end of a run keeps its scene out
 * of the next one.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "engine/base/Services.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"

// What a step costs before anything is drawn. `allocations` counts those of one step.

using namespace engine;

namespace {

std::int64_t allocations = 0;

void countSteps(benchmark::State& state) {
    // Two steps run unmeasured, so that work which comes up only while a scene is new stays out of
    // the figures.
    the<Director>().step();
    the<Director>().step();
    const std::int64_t before = allocations;
    for (auto _ : state) the<Director>().step();
    // Averaged over the rounds: 3000 allocations in 1000 steps show as 3.
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(allocations - before),
                                                       benchmark::Counter::kAvgIterations);
    Services::clear();
}

Scene* newScene() {
    auto scene = make<Scene>();
    the<Director>().show(scene);
    // The local owner ends here, so the pointer is good only while the Director keeps the scene.
    return scene.get();
}

/// Every node moves, turns and fades for ever.
void actions(benchmark::State& state) {
    Scene* scene = newScene();
    for (int i = 0; i < state.range(0); ++i) {
        Node* node = scene->add(make<Node>());
        node->runAction(
            act::forever(act::sequence(act::moveBy(0.7, {50, 20}), act::moveBy(0.7, {-50, -20}))));
        node->runAction(act::forever(act::rotateBy(1.3, 360)));
        node->runAction(act::forever(act::sequence(act::fadeOut(0.9), act::fadeIn(0.9))));
    }
    countSteps(state);
}

/// A window full of widgets that do nothing costs nothing.
void idleTree(benchmark::State& state) {
    Scene* scene = newScene();
    // 50000 gives 5000 rows, each a node with nine children, which makes 50000 nodes again.
    for (int i = 0; i < state.range(0) / 10; ++i) {
        Node* row = scene->add(make<Node>());
        for (int j = 0; j < 9; ++j) row->add(make<Node>());
    }
    countSteps(state);
}

void updatesAndTimers(benchmark::State& state) {
    Scene* scene = newScene();
    // Both kinds of callback hold a reference to this, so it has to outlive the clearing of the
    // services in countSteps.
    double sum = 0;
    for (int i = 0; i < state.range(0); ++i) {
        scene->add(make<Node>())->setUpdate([&sum](float seconds) { sum += seconds; }, i % 3);
        the<Scheduler>().schedule([&sum](double seconds) { sum += seconds; }, 0.02 * (i % 5));
    }
    countSteps(state);
    benchmark::DoNotOptimize(sum);
}

/// The tree is built, entered, left and freed.
void changingScenes(benchmark::State& state) {
    for (auto _ : state) {
        Scene* scene = newScene();
        for (int i = 0; i < state.range(0); ++i) scene->add(make<Node>());
        the<Director>().step();
    }
    Services::clear();
}

}  // namespace

// Not inlined, or the compiler takes the pair for a mismatch.
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* place = std::malloc(size)) return place;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* place) noexcept {
    std::free(place);
}
[[gnu::noinline]] void operator delete(void* place, std::size_t) noexcept {
    std::free(place);
}

BENCHMARK(actions)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(idleTree)->Arg(50000)->Unit(benchmark::kMillisecond);
BENCHMARK(updatesAndTimers)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(changingScenes)->Arg(5000)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
