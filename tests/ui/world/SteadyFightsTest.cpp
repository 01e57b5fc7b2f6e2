#include <set>

#include "engine/sound/AudioPlayer.h"
#include "src/base/StringHelpers.h"
#include "tests/support/HeardLog.h"
#include "tests/ui/world/Runs.h"

namespace game {

namespace {

/// Says in the log when it would have to read a sound in order to play it.
class ForgetfulPlayer : public engine::SilentPlayer {
public:
    Handle playEffect(const std::string& path, bool loop, double volume) override {
        preloadEffect(path);
        return SilentPlayer::playEffect(path, loop, volume);
    }
    void preloadEffect(const std::string& path) override {
        if (mRead.insert(path).second) the<engine::Files>().find(path);
    }
    void unloadEffect(const std::string& path) override { mRead.erase(path); }

private:
    std::set<std::string> mRead;
};

class SteadyFightsLongTest : public Runs {
protected:
    SteadyFightsLongTest() {
        engine::Services::provide<engine::AudioPlayer>(std::make_unique<ForgetfulPlayer>());
    }

    /// Which auto-fight never does.
    static void castUltimate(const std::string& skillId) {
        if (hero().isFrozen()) hero().playActionInstance.controlAnimation(false);
        hero().stateEventInstance.turnToSkillWithData(the<Tables>().TB_skilldata.find(skillId));
    }

    /// The two heroes take turns.
    void expectToReadNothing(int request, const char* key, int dungeon, int level) {
        mProfession = ROLE_PROFESSION_KNIFE + ROLE_PROFESSION_SWORD - mProfession;
        logInAsHero(level, mProfession);
        // No hero has the tries and the stamina for all of the elite.
        setTruth("tries", {});
        role().setBasics(Value::table({{"energy", 100}}));
        enterBy(request, Value::table({{key, dungeon}}));
        EXPECT_EQ(readWhileFighting(dungeon), std::set<std::string>()) << dungeon;
    }

private:
    /// The files that were wanted while monsters stood on the ground.
    std::set<std::string> readWhileFighting(int dungeon) {
        the<UIMainMgr>().isAutoFight = true;
        the<UIMainMgr>().autoFight(false);
        const HeardLog log;
        int step = 0;
        const Run run = playOut(std::to_string(dungeon), [&] {
            engine::log::setDebug(!foes().empty());
            hero().energyEventInstance->setEnergyValue(1);
            if (hero().hitRecordInstance.getHitCount().hits > 0 && ++step % 200 == 1) {
                castUltimate(std::to_string(mProfession) + (step % 400 == 1 ? "006001" : "006011"));
            }
        });
        std::set<std::string> read;
        constexpr std::string_view looks = "looks for ";
        for (const std::string& line : split(log.text(), "\n")) {
            if (line.starts_with(looks)) read.insert(line.substr(looks.size()));
        }
        // With a window the font is open since the login, and arrows are read in the background.
        read.erase("res/font/text.ttc");
        for (const SceneRow& map : the<Tables>().TB_scene) {
            if (!map.arrow) continue;
            const std::filesystem::path arrow = map.arrow->path;
            read.erase(arrow);
            read.erase(std::filesystem::path(arrow).replace_extension(".png"));
        }
        EXPECT_TRUE(run.isWon);
        return read;
    }

    int mProfession = ROLE_PROFESSION_SWORD;
};

}  // namespace

TEST_F(SteadyFightsLongTest, NoStepOfAFightReadsAFile) {
    // They stand behind all others and have no door.
    constexpr int FirstFights = 18110001;
    for (const GamelevelRow* dungeon : the<Tables>().TB_gamelevel.byId()) {
        if (dungeon->fubenID >= FirstFights) break;
        expectToReadNothing(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, "id", dungeon->fubenID,
                            dungeon->needRoleLevel + 5);
    }
}

TEST_F(SteadyFightsLongTest, NeitherDoesOneAgainstTheEliteOrInAnEvent) {
    constexpr int Strongest = 130;
    for (const CreamlevelRow* dungeon : the<Tables>().TB_creamlevel.byId()) {
        expectToReadNothing(protocolno::CHANLLENGE_CREAM_INSTANCE, "copy_id", dungeon->fubenID,
                            Strongest);
    }
    for (const WorldEventRow* event : the<Tables>().TB_worldEvent.byId()) {
        expectToReadNothing(protocolno::WORLD_EVENTS_CHALLENGE, "id", event->id, event->degree + 5);
    }
}

}  // namespace game
