#pragma once

#include "src/ui/stack/UIMgr.h"
#include "tests/ui/InFight.h"

namespace game {

/// A hero who goes from a screen into a fight, wins it without much ado, and comes back.
class Challenger : public InFight {
protected:
    static bool isOpen(const char* screen) { return the<UIMgr>().getUIByType(screen) != nullptr; }
    static bool isInTown() { return the<SceneMgr>().getSceneType() == SCENE_TYPE_TOWN; }

    /// Of the screen on top.
    static engine::Widget& part(const std::string& name) {
        return *partOf(the<UIMgr>().getTopUI(), name);
    }
    static std::string textOf(const std::string& name) { return part(name).shownText(); }

    void awaitFight() {
        ASSERT_TRUE(passUntil([] { return the<SceneMgr>().isFightType(); }));
    }

    void awaitTown() {
        ASSERT_TRUE(passUntil(isInTown));
        passSeconds(0.2);
    }

    /// Every foe falls as it comes.
    void slayUntil(const std::function<bool()>& isOver) {
        awaitFight();
        const auto slay = [&] {
            for (Entity* monster : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER)) {
                const bool isFoe = monster->team == ENTITYTEAM::MONSTER;
                if (isFoe && monster->attribute[Attr::hp] > 0)
                    monster->updateInfoInstance.addHurt(1e8);
            }
            return isOver();
        };
        ASSERT_TRUE(passUntil(slay, 120));
    }

    /// The hero, whatever may save him at first.
    void fall() {
        ASSERT_TRUE(passUntil([] {
            Player* const hero = the<SceneMgr>().getCurrentPlayer();
            if (hero != nullptr) hero->updateInfoInstance.addHurt(1e8);
            return hero != nullptr && hero->isDead();
        }));
    }

    void winAndReturn() {
        slayUntil([] { return isOpen("UILevelClearing"); });
        play("tap resceneBtn");
        awaitTown();
    }
};

}  // namespace game
