#pragma once

#include "engine/play/Seen.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/ui/guide/GuideScreens.h"
#include "src/ui/guide/UINewGuide.h"
#include "tests/ui/Challenger.h"

namespace game {

/// A player who has the guide, and may do what it says.
class Guided : public Challenger {
protected:
    Guided() { play("with guide"); }

    /// The overlay that can be seen, or none.
    static const UINewGuide* overlay() {
        const UINewGuide* open = the<GuideScreens>().overlay();
        return open != nullptr && open->isVisible() ? open : nullptr;
    }
    /// Its step; 0 for none.
    static int shownStep() { return overlay() ? overlay()->guideData.id : 0; }
    void awaitStep(int id) {
        EXPECT_TRUE(passUntil([id] { return shownStep() == id; }))
            << "step " << shownStep() << " in place of " << id << engine::whatIsShown();
    }

    /// A ready-made hero who has not had any guide.
    void logInUnguided(int level, int profession = 1) {
        logInAsHero(level, profession);
        setTruth("guide", Value::table());
        push(protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR, Value::table());
    }

    void logInBeforeFirstFight(int profession = 1) {
        logInUnguided(1, profession);
        setTruth("copies", Value::table());
    }

    void enterLevel(int id) {
        enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", id}}));
    }

    void tapHole() {
        ASSERT_NE(overlay(), nullptr);
        const engine::Rect hole = overlay()->hole;
        play("tap " + std::to_string(static_cast<int>(hole.x + hole.width / 2)) + " " +
             std::to_string(static_cast<int>(hole.y + hole.height / 2)));
    }
};

}  // namespace game
