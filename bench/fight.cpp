/*
 * Measures a crowded fight, once for the client's logic alone and once with drawing. Brawl logs a
 * hero in to the practice server, sends him into a dungeon, fills the ground with fighters and
 * lets them warm up, all in its constructor and so outside the measured loops. Its step() then
 * moves the client, the manual clock and the server on together, in that order. logic() takes the
 * time that step() returns, while frame() times the whole loop body.
 */
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <ctime>
#include <thread>

#include "bench/RealGame.h"
#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "engine/platform/Window.h"
#include "engine/scene/Director.h"
#include "src/base/NotifyMgr.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/EntityIds.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"

// A brawl in a real dungeon, with minds, effects, numbers and the HUD: one hero to four monsters.
// Times are the processor's. `hits` are those of a second, `worst` is the longest step in ms.
// `chat` is how many lines come in a second.

using namespace engine;
using namespace game;

namespace {

constexpr int Level = 18010001;
constexpr int HeroLevel = 30;
constexpr int Foes[] = {12001001, 12001002, 12001003, 12001004};
// Turns seconds into steps throughout: 20 seconds of logic() are 800 iterations.
constexpr int StepsASecond = 40;
/// Fifty fill a screen; more than the ground is wide have to stand closer.
constexpr float PointsAFighter = 20;

// Counts the calling thread only, so neither sleep nor the work of loading threads goes into it. 2
// s and 500000 ns give 2000.5.
double processorMs() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

/// Nobody dies in it, so it lasts as long as it is measured.
class Brawl : public RealGame {
public:
    explicit Brawl(int fighters) {
        // Takes the place of the system clock from RealGame before the managers are set up and the
        // server gets its time, so both sides follow step() and not the real time.
        mClock =
            static_cast<ManualClock*>(&Services::provide<Clock>(std::make_unique<ManualClock>()));
        // A fixed seed, so that runs can be compared.
        the<Random>().seed(1);
        the<GameMain>().initMgrOnce();
        the<SceneMgr>().runEmptyScene();
        startServer(mClock->wallClock());
        logInAsHero(HeroLevel);
        waitFor([] { return the<SceneMgr>().getCurrentPlayer() != nullptr; });
        ask(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", Level}}));
        waitFor([] { return the<SceneMgr>().isFightType() && the<SceneMgr>().getCurrentPlayer(); });
        server->refuse(protocolno::COMMON_PLAYER_HURT, msgno::SUCCESS);
        fill(fighters);
        // Two seconds of fighting before the handler is registered, so blows from the warm-up are
        // not in `hits`.
        for (int i = 0; i < 2 * StepsASecond; ++i) step();
        the<NotifyMgr>().reg(fight::Struck, callback<&Brawl::countHit>(this));
    }
    ~Brawl() override {
        // The server goes first, while the services are still there.
        server.reset();
        Services::clear();
    }

    /// What the client's share of it took, in ms.
    double step() {
        // Only the Director's step lies between the two readings; the server's share and the
        // healing below are left out.
        const double before = processorMs();
        the<Director>().step();
        const double taken = processorMs() - before;
        mClock->advance(Director::StepSeconds);
        server->step(Director::StepSeconds);
        for (const Weak<Entity>& fighter : mFighters) {
            // Checked before the healing, which would otherwise hide a death. The list is empty
            // while the constructor still waits for its scenes, and it does not contain the
            // logged-in hero.
            check(fighter && !fighter->isDead(), "a fighter has left the brawl");
            fighter->attribute.set(Attr::hp, fighter->attribute[Attr::maxHp]);
        }
        return taken;
    }

    /// Somebody speaks on the next channel in turn.
    void chat() {
        using namespace protocolno;
        constexpr int Channels[] = {CHAT_WORLD_PUBLISH, CHAT_SYSTEM_PUBLISH, CHAT_SOCIATY_PUBLISH,
                                    CHAT_PRIVATE_PUBLISH, CHAT_VOICE_PUBLISH};
        role().push(Channels[mLines++ % std::size(Channels)],
                    Value::table({{"name", "青禾"}, {"message", "今晚迷宫门口集合/07/"}}));
    }

    int hits = 0;

private:
    void countHit(const NotifyEvent&) { ++hits; }

    /// Figures load on other threads.
    void waitFor(bool (*holds)()) {
        // Gives up after 2400 tries, which are at least 24 real seconds; the sleep leaves the
        // loading threads time to finish.
        for (int left = 60 * StepsASecond; !holds(); --left) {
            check(left > 0, "the scene of the brawl is not shown");
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            step();
        }
    }

    // Adds one fewer than `fighters`, because the logged-in hero counts as the first. With 50
    // there are 9 more heroes and 40 monsters; with 1 he stays alone.
    void fill(int fighters) {
        MapStage& stage = the<SceneMgr>().getMap()->stage();
        const Point middle = stage.getCurrentPlayer()->position();
        // 50 fighters spread over 1000 points; from 110 on the width stays at 2200 and they stand
        // closer.
        const float width = std::min(PointsAFighter * static_cast<float>(fighters), 2200.0f);
        stage.getCurrentPlayer()->isHurtEnemyValid = false;
        the<AiMgr>().bindingAiToPlayer(stage);
        for (int i = 1; i < fighters; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(fighters);
            // Depth runs from 40 in front of the hero's y to 39 beyond it in a scattered order:
            // the first three get offsets -3, 34 and -9.
            const Point place{120 + width * share, middle.y - 40 + static_cast<float>(i * 37 % 80)};
            // Every fifth is a hero, with professions in turn: 5 gets 2, 10 gets 1. The four
            // between take the entries of Foes in order, so i % 5 - 1 never leaves the array.
            if (i % 5 == 0) {
                addHero(stage, place, 1 + i / 5 % 2);
            } else {
                add(stage, Monster::create(stage, {.id = getLocalEntityId(),
                                                   .monsterId = Foes[i % 5 - 1],
                                                   .position = place}));
            }
        }
    }
    void addHero(Stage& stage, Point place, int profession) {
        const Tables& tables = the<Tables>();
        std::vector<int> book;
        for (const SkillLevRow& row : tables.TB_skill_lev) {
            // Takes the rows of his profession whose id ends in 01.
            if (row.id % 100 == 1 && row.profession == profession) book.push_back(row.id);
        }
        const auto hero = Player::create(
            stage, {.id = getLocalEntityId(),
                    .name = "过客",
                    .professionId = profession,
                    .level = HeroLevel,
                    .armatureId = tables.TB_createRole.find(profession)->armatureFight,
                    .position = place,
                    .skillLevIdsForAi = book});
        // Has to come before the binding: add() stops on a hero that could not be created, and the
        // next line dereferences him.
        add(stage, hero);
        the<AiMgr>().bindingAiToRival(*hero);
    }
    void add(Stage& stage, const std::shared_ptr<Entity>& fighter) {
        check(fighter != nullptr, "a fighter of the brawl has no row");
        // As in a team, his blows show their numbers but take no hit points here.
        fighter->isHurtEnemyValid = false;
        stage.addEntity(fighter);
        // Kept as a weak reference, so that the list keeps nobody alive and step() notices when
        // one is gone.
        mFighters.emplace_back(fighter.get());
    }

    // Not owned: it points into the services and is valid until they are cleared.
    ManualClock* mClock = nullptr;
    std::size_t mLines = 0;
    std::vector<Weak<Entity>> mFighters;
};

void logic(benchmark::State& state) {
    Brawl brawl(static_cast<int>(state.range(0)));
    double worst = 0;
    double linesDue = 0;
    for (auto _ : state) {
        // Carries fractions over from step to step: 100 lines a second are 2.5 a step, so 2 and 3
        // come in turn.
        linesDue += static_cast<double>(state.range(1)) / StepsASecond;
        for (; linesDue >= 1; --linesDue) brawl.chat();
        const double taken = brawl.step();
        worst = std::max(worst, taken);
        // The benchmark wants seconds, and step() gives milliseconds.
        state.SetIterationTime(taken / 1e3);
    }
    state.counters["worst"] = worst;
    // The counter is divided by the iterations: 1600 hits in 800 steps become 1600 * 40 / 800 = 80
    // a second.
    state.counters["hits"] =
        benchmark::Counter(brawl.hits * StepsASecond, benchmark::Counter::kAvgIterations);
}

/// A step and its picture. The processor's time is that of all threads of the software renderer.
void frame(benchmark::State& state) {
    Brawl brawl(static_cast<int>(state.range(0)));
    const auto window = Window::open({.title = "fight", .offscreen = true});
    if (!window) return state.SkipWithError("no OpenGL ES");
    // The first picture is drawn before the loop, so that its one-time costs are not measured.
    window->draw(*the<Director>().scene());
    for (auto _ : state) {
        brawl.step();
        window->draw(*the<Director>().scene());
        glFinish();
    }
    // Saves the last picture for a look at the scene, after the timing and only if the variable
    // names a folder.
    if (const char* folder = std::getenv("PICTURES")) {
        window->capture(std::filesystem::path(folder) / "brawl.png");
    }
}

}  // namespace

BENCHMARK(logic)
    ->ArgNames({"fighters", "chat"})
    ->Args({10, 0})
    ->Args({50, 0})
    ->Args({50, 100})
    ->Args({100, 0})
    ->Args({400, 0})
    ->Iterations(20 * StepsASecond)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(frame)
    ->Arg(1)
    ->Arg(50)
    ->Iterations(5 * StepsASecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_MAIN();
