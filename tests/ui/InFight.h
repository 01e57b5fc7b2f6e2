#pragma once

#include "src/base/NotifyMgr.h"
#include "src/ui/hud/UIMain.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "tests/play/ScreenTest.h"

namespace game {

/// A ready-made hero on his way into a fight of the practice server, with the real HUD.
class InFight : public ScreenTest {
protected:
    static constexpr int BambooLevel = 18010001;

    /// Returns when the map that the server sends him to has entered.
    void enterBy(int request, const Value& payload) {
        const int before = the<SceneMgr>().getSceneId();
        the<GnetMgr>().send(request, payload);
        ASSERT_TRUE(passUntil([&] {
            const int now = the<SceneMgr>().getSceneId();
            return now != before && now != -1;
        }));
        passSeconds(0.1);
    }

    void enterBamboo() {
        if (!server) logInAsHero(20);
        enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", BambooLevel}}));
        // Until he has drawn his weapon.
        passUntil([] { return hero().state == ROLESTATE_STAND; });
    }

    /// There, and nobody attacks.
    void enterQuietly() {
        enterBamboo();
        mQuiet = the<AiMgr>().hold();
    }

    bool passUntil(const std::function<bool()>& isSo, double seconds = 20) {
        for (; seconds > 0 && !isSo(); seconds -= engine::Director::StepSeconds) {
            passSeconds(engine::Director::StepSeconds);
        }
        return isSo();
    }

    static Player& hero() { return *the<SceneMgr>().getCurrentPlayer(); }
    static UIMain& hud() { return *the<UIMainMgr>().getUIMain(); }

    Minds::Hold mQuiet;
};

}  // namespace game
