/*
 * Checks that figures and sounds are loaded when a scene or a loan needs them and let go when
 * nobody does, and that the sounds of entities start and stop as their table says. Scenes are
 * changed with swapTo(), which hands a cast to the loader and steps on until it reports 100.
 * Whether a figure is held is read from the shared armature cache, and an audio player that only
 * takes notes shows the sounds.
 */
#include <algorithm>

#include "engine/armature/ArmatureCache.h"
#include "engine/file/Files.h"
#include "src/base/PlayerSettings.h"
#include "src/tables/Tables.h"
#include "src/world/resources/FigureLoan.h"
#include "src/world/resources/Figures.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/resources/SwitchSceneDataMgr.h"
#include "tests/engine/Game.h"
#include "tests/support/StepUntil.h"

namespace game {
namespace {

using namespace engine;

// Handles count up from 1 and are not used twice, so they also tell the order in which sounds
// began. A sound stays in the list until it is stopped, even one that does not loop.
struct NotedAudio : SilentPlayer {
    Handle playEffect(const std::string& path, bool, double) override {
        playing[++last] = path;
        return last;
    }
    void stopEffect(Handle handle) override { playing.erase(handle); }
    void preloadEffect(const std::string& path) override { loaded.insert(path); }
    void unloadEffect(const std::string& path) override { loaded.erase(path); }

    std::map<Handle, std::string> playing;
    std::set<std::string> loaded;
    Handle last = 0;
};

class ResourcesTest : public Game {
protected:
    static constexpr int Town = 18029000;
    static constexpr int Bamboo = 18020001;
    static constexpr int Wolf = 12001001;

    ResourcesTest() {
        Services::provide(std::make_unique<Files>(PACKAGE_FOLDER));
        // The services own the player; this pointer only looks into it.
        audio = static_cast<NotedAudio*>(
            &Services::provide<AudioPlayer>(std::make_unique<NotedAudio>()));
    }

    /// What was reported.
    static std::vector<double> swapTo(int mapId, std::vector<int> monsters = {}) {
        SceneCast cast;
        cast.mapId = mapId;
        cast.monsters = std::move(monsters);
        the<SwitchSceneDataMgr>().setCast(cast);
        std::vector<double> reports;
        the<SwitchSceneDataMgr>().startProcess([&](double percent) { reports.push_back(percent); });
        // Needs startProcess to have reported at least once before it returns, since back() must
        // not be called on an empty list. Waiting for 100 also keeps the callback from outliving
        // the list it writes to.
        stepUntil([&] { return reports.back() == 100; });
        return reports;
    }
    // The id must stand in the armature table, as the row found is used unchecked. The cache knows
    // the figure by the name in that row.
    static bool canBeMade(const std::string& id) {
        return the<ArmatureCache>().has(the<Tables>().TB_armature.find(id)->armature);
    }
    static const std::string& wolfFigure() { return the<Tables>().TB_monster.find(Wolf)->armature; }

    NotedAudio* audio;
};

TEST_F(ResourcesTest, ASwapLoadsWhatIsNewKeepsWhatIsSharedAndLetsGoOfTheRest) {
    const std::vector<double> first = swapTo(Bamboo, {Wolf});
    EXPECT_EQ(first.front(), 0);
    EXPECT_TRUE(std::ranges::is_sorted(first));
    EXPECT_TRUE(canBeMade(wolfFigure()));
    const auto fightSounds = audio->loaded.size();
    // Nothing is new for the same map and cast, so 100 is the one report.
    EXPECT_EQ(swapTo(Bamboo, {Wolf}), std::vector<double>{100});

    swapTo(Town);
    EXPECT_FALSE(canBeMade(wolfFigure()));
    EXPECT_TRUE(canBeMade("13030073"));
    EXPECT_LT(audio->loaded.size(), fightSounds);
}

TEST_F(ResourcesTest, FiguresMadeOnTheSpotGoWithTheirSceneHoweverManyTheyWere) {
    swapTo(Town);
    for (int made = 0; made < 3; ++made) {
        EXPECT_NE(createArmature(wolfFigure()), nullptr);
        EXPECT_NE(createArmature("13030073"), nullptr);
    }
    // A swap to the same map still clears up: the wolf is not part of the town and goes, however
    // often it was made, while the other figure belongs there and stays.
    swapTo(Town);
    EXPECT_FALSE(canBeMade(wolfFigure()));
    EXPECT_TRUE(canBeMade("13030073"));
}

TEST_F(ResourcesTest, AFileWhoseFigureNobodyWantsAnyMoreIsGivenBackToo) {
    auto screen = std::make_unique<Owner>();
    whenFigureIsRead(screen.get(), the<Tables>().TB_armature.find(wolfFigure())->armatureFile,
                     [] { ADD_FAILURE() << "the screen has closed"; });
    // The owner is gone before the file has been read. The callback must then stay silent, and the
    // figure that arrives must not remain in the cache.
    screen.reset();
    stepUntil([] { return !the<ArmatureCache>().isLoading(); });
    EXPECT_FALSE(canBeMade(wolfFigure()));
}

TEST_F(ResourcesTest, AFigureCountsAsLoadedWhenItIsThereAndIsLoadedOnce) {
    SwitchSceneDataMgr& loader = the<SwitchSceneDataMgr>();
    const std::vector<std::string> ids{wolfFigure(), "13030073"};
    double cutOff = -1;
    // The first report, 0, comes at once, before anything is read. After cancel() no other may
    // follow, which is checked only when the second load is through.
    loader.asynLoadArmatures(ids, [&](double percent, const auto&) { cutOff = percent; });
    loader.cancel();
    EXPECT_FALSE(loader.isLoaded(ids[0]));

    bool isDone = false;
    loader.asynLoadArmatures(ids, [&](double percent, const auto&) {
        // The figures are loaded in the order given, so the wolf is there from the first report
        // above 0.
        EXPECT_EQ(canBeMade(ids[0]), percent > 0);
        isDone = percent == 100;
    });
    stepUntil([&] { return isDone; });
    EXPECT_EQ(cutOff, 0);
    // One release is enough, although the wolf was asked for twice: the cancelled load holds
    // nothing.
    loader.releaseArmatures(ids);
    EXPECT_FALSE(canBeMade(ids[0]) || canBeMade(ids[1]));
}

TEST_F(ResourcesTest, WhoeverIsSentElsewhereWhileHeLoadsGetsThereAndLeavesNothingBehind) {
    SwitchSceneDataMgr& loader = the<SwitchSceneDataMgr>();
    const std::vector<std::string> ids{"13030073", "13030085", "13030210",
                                       "26000019", "26000101", wolfFigure()};
    loader.asynLoadArmatures({wolfFigure()}, [](double, const auto&) {});
    loader.cancel();
    // The wolf is there before his turn comes.
    double percent = 0;
    loader.asynLoadArmatures(ids, [&](double now, const auto&) { percent = now; });
    // The wolf comes last in the list and may already be in the cache from the cancelled load. It
    // must still count towards 100 and be held only once, or the release would leave it behind.
    stepUntil([&] { return percent == 100; });
    loader.releaseArmatures(ids);
    EXPECT_TRUE(std::ranges::none_of(ids, canBeMade));
}

TEST_F(ResourcesTest, ALoanEndsOnceHoweverOftenAFigureWasAskedFor) {
    bool isThere = false;
    auto loan = std::make_unique<FigureLoan>();
    // An unknown name must not keep the loan from being fulfilled, and the wolf named twice must
    // be gone after a single return.
    loan->borrow({wolfFigure(), "nobody", wolfFigure()}, [&] { isThere = true; });
    stepUntil([&] { return isThere; });
    EXPECT_TRUE(canBeMade(wolfFigure()));
    loan.reset();
    EXPECT_FALSE(canBeMade(wolfFigure()));
}

TEST_F(ResourcesTest, NoBlowHasToNameAnother) {
    std::string blows;
    for (const SkilldataRow& blow : the<Tables>().TB_skilldata)
        blows += blow.skillId + "\n    armature: 0\n    nextSkill: \"\", 0\n    nextPart: 0\n";
    // The table is read anew only after the loop, since the loop walks over that same table.
    the<Tables>().TB_skilldata.read(blows);
    EXPECT_EQ(swapTo(Bamboo, {Wolf}).back(), 100);
    EXPECT_TRUE(canBeMade(wolfFigure()));
}

TEST_F(ResourcesTest, AFightLoadsTheEffectsOfAttributes) {
    the<Tables>().TB_attribute.read("attributeId | key | armature\n1 | vertigo | " + wolfFigure());
    swapTo(Town);
    // The attribute's figure is loaded for the bamboo map but not for the town. No wolf is in
    // either cast, so it can come only from the attribute.
    EXPECT_FALSE(canBeMade(wolfFigure()));
    swapTo(Bamboo);
    EXPECT_TRUE(canBeMade(wolfFigure()));
}

TEST_F(ResourcesTest, AStateSoundsAsItsListSaysAndLoopsEndWithTheirEntity) {
    ASSERT_EQ(the<Tables>().TB_sound.read(R"(
soundId | path | loop | probability | delayTime
1       | hit  | 0    | 100         | 0
2       | hum  | 1    | 100         | 0
3       | echo | 0    | 100         | 0.5
4       | wind | 1    | 100         | 0.5
)"),
              std::vector<std::string>());
    SoundMgr& sound = the<SoundMgr>();
    const std::vector<int> byState{1, 0, 2, 3};
    // Six states bring three sounds: 1 and 2 at once and 3 after its delay. The 0 in the list
    // stands for silence, and a state without a place in the list is silent too.
    for (const char* state : {"behit", "behitfell", "behitfly", "behitfloat", "die", "skill"}) {
        sound.playerSoundByEntityState("monster1", byState, state);
    }
    using Playing = std::map<int, std::string>;
    sound.playerSouncById("monster1", 4);
    EXPECT_EQ(audio->playing, (Playing{{1, "hit"}, {2, "hum"}}));
    // Ends the hum and also the wind, a loop still waiting for its delay. Sounds that do not loop
    // are left alone, so the echo comes after half a second, within the 21 steps.
    sound.stopAllSoundByEntity("monster1");
    steps(21);
    EXPECT_EQ(audio->playing, (Playing{{1, "hit"}, {3, "echo"}}));
    sound.playerSouncById("monster1", 2);
    sound.stopSoundById("monster2", 2);
    // This 4 is the number of the wind in the table, while the hum just begun has the handle 4.
    // The two must not be mixed up, and a stop for another entity must not touch the hum either.
    sound.stopSoundById("monster1", 4);
    EXPECT_TRUE(audio->playing.contains(4));
    sound.stopSoundById("monster1", 2);
    EXPECT_FALSE(audio->playing.contains(4));

    the<PlayerSettings>().isOpenSound = false;
    sound.playerSouncById("monster1", 1);
    // With the sound switched off no new handle is given out.
    EXPECT_EQ(audio->last, 4);
}

}  // namespace
}  // namespace game
