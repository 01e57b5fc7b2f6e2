#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <list>

#include "bench/RealGame.h"
#include "engine/platform/Window.h"
#include "src/ui/login/CliffView.h"
#include "src/world/entity/Entity.h"
#include "src/world/scene/SceneMgr.h"
#include "tests/StepUntil.h"
#include "tests/practice/Client.h"

// The real game in the practice server's town, with whatever OpenGL ES the machine has. Software
// drawing uses several threads, and the column "CPU" is that of them all.

using namespace engine;
using namespace game;

namespace {

constexpr int FirstTown = 18029000;
constexpr int Harbour = 18029001;
constexpr std::size_t Players = 10;

class Visit : public RealGame {
public:
    Visit() {
        window = Window::open({.title = "town", .offscreen = true});
        the<GameMain>().initMgrOnce();
    }
    ~Visit() {
        window.reset();
        Services::clear();
    }

    void enterTown() {
        startServer(PACKAGE_FOLDER);
        logInAsHero(60);
        waitFor(FirstTown);
    }

    void waitFor(int map) {
        stepUntil([&] {
            server->step(0);
            return the<SceneMgr>().getSceneId() == map;
        });
    }

    /// Until so many stand within the hero's sight.
    void gather(std::size_t count) {
        const Point hero =
            the<SceneMgr>().getEntitiesByType(ENTITYTYPE::PLAYER).front()->position();
        for (std::size_t other = 1; other < count; ++other) {
            practice::Client& client = mOthers.emplace_back(*server);
            client.enterAsHero(static_cast<int>(5 * other));
            client.say(protocolno::COMMON_SCENE_COMPLETE);
            client.say(
                protocolno::COMMON_CHANGE_POS,
                Value::table({{"direction", 1}, {"x", hero.x + 100.0 * other - 450}, {"y", 130}}));
            settle();
        }
        stepUntil([&] {
            server->step(0);
            return the<SceneMgr>().getEntitiesByType(ENTITYTYPE::PLAYER).size() >= count;
        });
    }

    void frame() {
        the<Director>().step();
        window->draw(*the<Director>().scene());
        glFinish();
    }

    /// Until the weather is in the air and all pictures are on the card.
    void warmUp() {
        for (int step = 0; step < 400; ++step) the<Director>().step();
        for (int step = 0; step < 3; ++step) frame();
    }

    std::unique_ptr<Window> window;

private:
    std::list<practice::Client> mOthers;
};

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

/// From the server's word to the first picture of the other town. The waits of the loading screen
/// are counted in steps, which take no time here.
void changeOfScene(benchmark::State& state) {
    Visit visit;
    if (!visit.window) return state.SkipWithError("no OpenGL ES");
    visit.enterTown();
    for (auto _ : state) {
        const int next = the<SceneMgr>().getSceneId() == Harbour ? FirstTown : Harbour;
        the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE, Value::table({{"map_id", next}}));
        visit.waitFor(next);
        visit.frame();
    }
}

}  // namespace

BENCHMARK(townFrame)->Iterations(200)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(loginFrame)->Iterations(200)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(changeOfScene)->Iterations(6)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

BENCHMARK_MAIN();
