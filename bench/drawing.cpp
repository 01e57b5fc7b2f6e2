/*
 * Measures what drawing costs in a window off screen: one cold first picture, and then thousands
 * of moving sprites. main() paints the picture file and provides Files before the benchmarks run,
 * because the sprites ask for it by name. Both benchmarks call glFinish(), so that a frame counts
 * only once it is fully drawn.
 */
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <cmath>

#include "engine/base/Services.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/file/Files.h"
#include "engine/platform/Window.h"
#include "engine/scene/Director.h"
#include "tests/support/TempFolder.h"

// Real frames with whatever OpenGL ES the machine has, also without a display.

using namespace engine;

namespace {

constexpr int Side = 32;
constexpr int Sprites = 5000;

/// A soft round spot.
void paintSpot(const std::filesystem::path& file) {
    Pixels spot{Side, Side, std::vector<std::uint8_t>(Side * Side * 4, 255)};
    for (int i = 0; i < Side * Side; ++i) {
        // The half moves from a pixel's corner to its middle. Opacity falls by 16 a point: the
        // pixel at 16, 16 is 0.71 away and gets 243, while a corner is 21.9 away and would be
        // negative, hence the limit at 0 before the cast.
        const double away = std::hypot(i % Side - Side / 2 + 0.5, i / Side - Side / 2 + 0.5);
        spot.bytes[i * 4 + 3] = static_cast<std::uint8_t>(std::max(0.0, 255 - away * 16));
    }
    writePicture(file, spot);
}

/// What a start costs until something is seen: window, graphics context, programs, one picture.
void firstFrame(benchmark::State& state) {
    for (auto _ : state) {
        const auto window = Window::open({.title = "first frame", .offscreen = true});
        if (!window) return state.SkipWithError("no OpenGL ES");
        Scene scene;
        scene.addChild(make<Sprite>("spot.png"));
        window->draw(scene);
        glFinish();
    }
}

/// Every picture moves, turns, is tinted and half transparent in every frame.
void sprites(benchmark::State& state) {
    const auto window = Window::open({.title = "sprites", .offscreen = true});
    if (!window) return state.SkipWithError("no OpenGL ES");
    const auto scene = make<Scene>();
    for (int i = 0; i < Sprites; ++i) {
        auto* sprite = scene->add(make<Sprite>("spot.png"));
        sprite->setOpacity(128);
        // The casts wrap at 256, so sprite 300 gets red 44 and green 52.
        sprite->setColor({static_cast<std::uint8_t>(i), static_cast<std::uint8_t>(i * 7), 255});
    }
    float turn = 0;
    for (auto _ : state) {
        turn += 1;
        float i = 0;
        for (const auto& sprite : scene->children()) {
            // Counts the sprites, so that each has its own phase; x stays within 18 to 1118 and y
            // within 20 to 620.
            i += 1;
            sprite->setPosition(
                {568 + 550 * std::sin(i + turn / 50), 320 + 300 * std::cos(i * 1.7f + turn / 70)});
            sprite->setRotation(turn + i);
        }
        window->draw(*scene);
        glFinish();
    }
}

}  // namespace

// One iteration only, as a second would find the process already warmed up.
BENCHMARK(firstFrame)->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(sprites)->Unit(benchmark::kMillisecond)->UseRealTime();

int main(int count, char** arguments) {
    benchmark::Initialize(&count, arguments);
    const TempFolder folder;
    paintSpot(folder / "spot.png");
    Services::provide(std::make_unique<Files>(folder));
    benchmark::RunSpecifiedBenchmarks();
    // Services go before the folder, which is removed when main() ends.
    Services::clear();
}
