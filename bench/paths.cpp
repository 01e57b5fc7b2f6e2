// How long it takes to find a way across the largest map, and to test one step of a walk.

#include <benchmark/benchmark.h>

#include "engine/file/Files.h"
#include "src/tables/Tables.h"
#include "src/world/ground/Ground.h"

namespace {

using namespace game;

/// The largest ground of the game, with a wall every few steps that leaves a gap now at the front
/// and now at the back, so that the search has to look at nearly every tile.
TileHandler largestMaze() {
    const Tables tables(engine::Files(PACKAGE_FOLDER));
    TileHandler largest({{1, 1}});
    for (const auto& row : tables.ScenesGridAndDistributeData) {
        const Ground ground(&row);
        if (ground.tiles().tileCount() > largest.tileCount()) largest = ground.tiles();
    }
    const auto [left, right, front, back] = largest.frame();
    // Its own obstacles would close some of the gaps.
    largest =
        TileHandler({{left, front}, {right, back}}, largest.tileWidth(), largest.tileHeight());
    for (int column = left + 8; column < right - 2; column += 8) {
        const int gap = (column - left) % 16 == 0 ? front + 1 : back - 1;
        for (int row = front + 1; row < back; ++row) {
            if (row != gap) largest.addBlock({column, row});
        }
    }
    return largest;
}

void PathAcrossTheLargestMap(benchmark::State& state) {
    const Ground ground(largestMaze());
    const auto [x, y, width, height] = ground.tiles().bigRect();
    const engine::Point from{x + 10, y + height / 2};
    const engine::Point to{x + width - 10, from.y + 5};
    const auto way = ground.getPaths(from, to);
    if (way.empty() || way.back() != to) return state.SkipWithError("There is no way across.");
    for (auto _ : state) benchmark::DoNotOptimize(ground.getPaths(from, to));
    state.counters["tiles"] = static_cast<double>(ground.tiles().tileCount());
}
BENCHMARK(PathAcrossTheLargestMap)->Unit(benchmark::kMicrosecond);

void StepAlongAWall(benchmark::State& state) {
    const Ground ground(largestMaze());
    const TileHandler::Frame& frame = ground.tiles().frame();
    const engine::Point from =
        ground.tiles().getPoint({frame.minX + 8, frame.minY + 3}, POINTTYPE::LEFTDOWN);
    for (auto _ : state) {
        benchmark::DoNotOptimize(ground.getValidPoint(from, from + engine::Point{7, 4}));
    }
}
BENCHMARK(StepAlongAWall);

}  // namespace

BENCHMARK_MAIN();
