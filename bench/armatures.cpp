/*
 * Measures two costs of jointed figures: moving a crowd of them on by one step, and reading their
 * description from text. figure() builds that description in memory, with tracks from numbers(),
 * and both benchmarks hand it to readArmatures(). playing() fills a scene with the result, shows
 * it through the Director and steps that.
 */
#include <benchmark/benchmark.h>

#include <string>

#include "engine/armature/ArmatureCache.h"
#include "engine/base/Services.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"

// Sixty figures of sixteen parts, each in the middle of a movement with frame events.

using namespace engine;

namespace {

constexpr int Figures = 60;
constexpr int Parts = 16;
constexpr int Frames = 30;

std::string numbers(int seed) {
    std::string text;
    // Values stay within 0 to 89: seed 1 gives 7, 10, 13 and so on, until 7 + 87 = 94 wraps to 4.
    for (int frame = 0; frame < Frames; ++frame)
        text += std::to_string((seed * 7 + frame * 3) % 90) + " ";
    return text;
}

std::string figure() {
    std::string bones, order, tracks;
    for (int i = 0; i < Parts; ++i) {
        const std::string comma = i == 0 ? "" : ",";
        // The parent is the part before, so the parts form one chain; the first gets -1.
        bones += comma + "{\"name\":\"" + std::to_string(i) +
                 "\",\"parent\":" + std::to_string(i - 1) + ",\"displays\":[{\"picture\":0}]}";
        order += comma + "[" + std::to_string(i) + ",1]";
        tracks += comma + "{\"x\":\"" + numbers(i) + "\",\"a\":\"" + numbers(i + 3) + "\"}";
    }
    // The frame count is written out in this text and has to agree with Frames, which sets the
    // length of the tracks.
    return R"({"figures":[{"name":"dancer","rate":30,"picture":"none.png","size":[40,100],"anchor":[0.5,0],)"
           R"("pictures":[{"part":[0,0,8,8],"scale":1,"at":[0,0]}],"bones":[)" +
           bones + "],\"order\":[" + order +
           R"(],"movements":[{"name":"dance","frames":30,"loop":true,"events":[{"frame":3,"text":"a"},)"
           R"({"frame":20,"text":"b"}],"bones":[)" +
           tracks + "]}]}]}";
}

void playing(benchmark::State& state) {
    Services::provide<Files>(std::make_unique<Files>(""));
    const auto data = readArmatures(figure(), "dancer.export").front();
    auto scene = make<Scene>();
    int events = 0;
    for (int i = 0; i < Figures; ++i) {
        Armature* dancer = scene->add(make<Armature>(data));
        dancer->setFrameHandler([&events](Armature&, const FrameEvent&) { ++events; });
        dancer->play("dance");
        // Spreads the starts, so that the frame events do not fall into the same step: figures 1
        // and 31 both begin at frame 1.
        dancer->jumpToFrame(i % Frames);
    }
    the<Director>().show(scene);
    for (auto _ : state) {
        the<Director>().step();
        // Where the last part is, which needs all the others.
        for (const auto& node : scene->children()) {
            benchmark::DoNotOptimize(static_cast<Armature&>(*node).shownPicture(Parts - 1));
        }
    }
    state.counters["events"] = events;
    scene.reset();
    Services::clear();
}

void reading(benchmark::State& state) {
    // Built outside the loop, so that only the reading is timed.
    const std::string content = figure();
    for (auto _ : state) benchmark::DoNotOptimize(readArmatures(content, "dancer.export"));
}

}  // namespace

BENCHMARK(playing)->Unit(benchmark::kMillisecond);
BENCHMARK(reading)->Unit(benchmark::kMillisecond);
BENCHMARK_MAIN();
