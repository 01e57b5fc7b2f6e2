/*
 * Measures what a frame of text costs in an offscreen window, once with all lines changing before
 * each draw and once with them standing still, so that the difference is the price of changing.
 * Both benchmarks use a screen that runs through all its lines before the timing starts. The files
 * have to be provided before the benchmarks run and are cleared after them.
 */
#include "engine/widget/Text.h"

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/base/Services.h"
#include "engine/file/Files.h"
#include "engine/platform/Window.h"
#include "engine/scene/Director.h"
#include "engine/text/Utf8.h"

// A window full of text in four sizes with outlines, every line another one in every step.

using namespace engine;

namespace {

constexpr int Lines = 20;
constexpr int LineLength = 30;

/// Common characters, so many that no two lines are alike.
std::string line(int number) {
    std::u32string characters;
    for (int i = 0; i < LineLength; ++i) characters += U'一' + (number * 7 + i * 13) % 400;
    return encodeUtf8(characters);
}

class Screen {
public:
    Screen() : mWindow(Window::open({.title = "text", .offscreen = true})), mScene(make<Scene>()) {
        for (int i = 0; i < Lines; ++i) {
            auto* text = mScene->add(make<Text>("", 16 + 4 * (i % 4)));
            text->setOutline(1);
            text->setPosition({568, 16.0f + 31 * i});
            mTexts.push_back(text);
        }
        if (!works()) return;
        // Every character in every size, so that all glyphs are known.
        for (int i = 0; i < 400; ++i) {
            change();
            draw();
        }
    }
    bool works() const { return mWindow != nullptr; }
    void change() {
        ++mStep;
        // What text 1 shows now, text 0 shows in the next step, in another size.
        for (int i = 0; i < Lines; ++i) mTexts[i]->setText(mLines[(mStep + i) % mLines.size()]);
    }
    void draw() {
        mWindow->draw(*mScene);
        // Waits until OpenGL is done, or part of the drawing would fall outside the measured time.
        glFinish();
    }

private:
    static std::vector<std::string> makeLines() {
        std::vector<std::string> lines;
        for (int i = 0; i < 400; ++i) lines.push_back(line(i));
        return lines;
    }
    // Declared before the scene and so destroyed after it: the window outlives what it draws.
    std::unique_ptr<Window> mWindow;
    std::shared_ptr<Scene> mScene;
    std::vector<Text*> mTexts;
    std::vector<std::string> mLines = makeLines();
    int mStep = 0;
};

void changingText(benchmark::State& state) {
    Screen screen;
    if (!screen.works()) return state.SkipWithError("no OpenGL ES");
    for (auto _ : state) {
        screen.change();
        screen.draw();
    }
}
BENCHMARK(changingText)->Unit(benchmark::kMillisecond);

void standingText(benchmark::State& state) {
    Screen screen;
    if (!screen.works()) return state.SkipWithError("no OpenGL ES");
    for (auto _ : state) screen.draw();
}
BENCHMARK(standingText)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int count, char** arguments) {
    Services::provide(std::make_unique<Files>(PACKAGE_FOLDER));
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
    Services::clear();
}
