#pragma once

#include <cstdio>

#include "engine/base/Random.h"
#include "engine/input/Keys.h"
#include "practice/fight/Fight.h"
#include "src/state/role/DTRole.h"
#include "src/world/entity/FightEvents.h"
#include "tests/ui/InFight.h"

namespace game {

/// Runs through the dungeons of the practice server, and what they have cost. Each prints a line,
/// so that `ctest -V -R Dungeons` is also the way to measure the balance.
class Runs : public InFight {
protected:
    struct Run {
        bool isWon = false;
        double seconds = 0;
        int blows = 0;
        /// 1 is all the hero's hit points, whatever he has got back meanwhile.
        double lifeLost = 0;
        int deaths = 0;
        /// The longest time in seconds in which no press could have done anything.
        double longestHelpless = 0;
        /// Of hits in a row.
        int longestChain = 0;
    };

    /// Without halo, mount and hero books, which take days, he is about as strong as one who has
    /// only played the story.
    bool mHasTrained = true;

    void enterAs(std::int64_t id) override {
        for (const char* track : {"halo", "mount", "books"}) {
            if (!mHasTrained) server->world().player(id).set(track, {});
        }
        InFight::enterAs(id);
    }

    /// With the one before it won.
    void enterDungeon(int id) {
        const int before = the<Tables>().TB_gamelevel.find(id)->precondition;
        if (before != 0) setTruth("copies", truth("copies").set(before, Value::list({1, 3})));
        enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", id}}));
    }

    /// Plays the fight that the hero stands in to its end. He gets up again where he may.
    Run playOut(const std::string& name, const std::function<void()>& eachStep) {
        constexpr double longest = 360;
        mRun = {};
        mHelpless = 0;
        the<NotifyMgr>().reg(fight::Struck, engine::callback<&Runs::countBlow>(this));
        const auto fight = practice::Fight::of(role());
        if (!fight) return mRun;
        for (mLife = 1; !fight->isAtPeace() && mRun.seconds < longest;) {
            if (Player* player = the<SceneMgr>().getCurrentPlayer()) {
                lookAfter(*player);
                if (!player->isDead()) eachStep();
            }
            if (mLife <= 0) getUpIfAsked();
            passSeconds(engine::Director::StepSeconds);
            mRun.seconds += engine::Director::StepSeconds;
        }
        the<NotifyMgr>().unreg(fight::Struck, this);
        passSeconds(0.5);
        mRun.isWon = fight->isAtPeace() && foes().empty();
        std::printf(
            "%s: %3.0f s, %3d blows, %3.0f %% of his life, %d deaths, helpless for %.1f s\n",
            name.c_str(), mRun.seconds, mRun.blows, mRun.lifeLost * 100, mRun.deaths,
            mRun.longestHelpless);
        return mRun;
    }

    void steer(engine::Point way) {
        const std::pair<char, bool> keys[] = {
            {'a', way.x < 0}, {'d', way.x > 0}, {'s', way.y < 0}, {'w', way.y > 0}};
        for (const auto& [key, isDown] : keys) {
            if (std::exchange(mIsDown[key], isDown) == isDown) continue;
            if (isDown) {
                the<engine::Keys>().press(key);
            } else {
                the<engine::Keys>().release(key);
            }
        }
    }
    bool isHeldDown(char key) { return mIsDown[key]; }

    /// The chapters of the story, from 1.
    static const GamecharpterRow& chapterOf(int number) {
        constexpr int before = 18000000;
        return *the<Tables>().TB_gamecharpter.find(before + number);
    }
    static bool hasBoss(int dungeon) {
        const Tables& tables = the<Tables>();
        for (const int map : tables.TB_gamelevel.find(dungeon)->levelID) {
            for (const auto& wave :
                 tables.ScenesGridAndDistributeData.find(map)->monsterDistribuiteData) {
                for (const auto& [_, place] : wave) {
                    const int type = tables.TB_monster.find(place.id)->mosterType;
                    if (type == MonsterRow::MosterTypeIs::boss) return true;
                }
            }
        }
        return false;
    }
    /// The dungeon with the chapter's boss; others may stand behind it.
    static int bossOf(int chapter) {
        return *std::ranges::find_if(chapterOf(chapter).charpterLevelID, hasBoss);
    }
    /// A line of the curve in docs/world.md.
    static void tellOfChapter(int number, int profession, const std::string& figures) {
        std::printf("%s, %s: %s\n", chapterOf(number).charpterName.c_str(),
                    the<Tables>().TB_createRole.find(profession)->name.c_str(), figures.c_str());
    }
    static std::string rounded(double value) { return std::to_string(std::lround(value)); }

    /// The living monsters that the server knows of.
    static std::vector<Entity*> foes() {
        std::vector<Entity*> found = the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER);
        std::erase_if(found, [](const Entity* monster) {
            return monster->isDead() || monster->team != ENTITYTEAM::MONSTER ||
                   isLocalEntity(monster->id);
        });
        return found;
    }

private:
    void countBlow(const NotifyEvent& event) {
        const Player* player = the<SceneMgr>().getCurrentPlayer();
        if (player && event.data["behitEntityId"].text() == player->entityId) ++mRun.blows;
    }

    void lookAfter(const Player& player) {
        const double life = player.attribute[Attr::hp] / player.attribute[Attr::maxHp];
        mRun.lifeLost += std::max(mLife - life, 0.0);
        if (life <= 0 && mLife > 0) ++mRun.deaths;
        mLife = life;

        // Between two falls, a moment on his feet is no use to him.
        constexpr double moment = 0.25;
        mFree = isHelpless(player) ? 0 : mFree + engine::Director::StepSeconds;
        mHelpless = mFree < moment ? mHelpless + engine::Director::StepSeconds : 0;
        mRun.longestHelpless = std::max(mRun.longestHelpless, mHelpless);
        mRun.longestChain = std::max(mRun.longestChain, the<DTRole>().mHitCombo);
    }

    static bool isHelpless(const Player& player) {
        if (player.isDead()) return false;
        return player.attribute.is(Attr::vertigo) ||
               !the<StateMgr>().isForceStateValid(player.state, ROLESTATE_SKILL);
    }

    void getUpIfAsked() {
        const auto* button = engine::findNodeByName(scene, "resurgenceBtn");
        if (button != nullptr && button->isVisible()) play("tap resurgenceBtn");
    }

    std::map<char, bool> mIsDown;
    Run mRun;
    double mLife = 1;
    double mFree = 0;
    double mHelpless = 0;
};

}  // namespace game
