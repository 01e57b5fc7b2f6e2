#pragma once

#include <epoxy/gl.h>

#include <list>

#include "bench/RealGame.h"
#include "engine/platform/Window.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/entity/Entity.h"
#include "src/world/scene/SceneMgr.h"
#include "tests/practice/Client.h"
#include "tests/support/StepUntil.h"

namespace game {

constexpr int FirstTown = 18029000;

/// Such a screen would end a visit.
inline bool comesBeforeTheGame(const std::string& type) {
    return type.starts_with("UILogin") || type == "UIAccountRolesSelect" ||
           type == "UICreateRole" || type == "UIServerList";
}

inline std::vector<std::string> screensOfTheTown() {
    std::vector<std::string> types = the<UIMgr>().screenTypes();
    std::erase_if(types, comesBeforeTheGame);
    return types;
}

/// The real game in a window that nobody sees, with a ready-made hero in the first town.
class Visit : public RealGame {
public:
    Visit() {
        window = engine::Window::open({.title = "town", .offscreen = true});
        the<GameMain>().initMgrOnce();
    }
    ~Visit() {
        window.reset();
        engine::Services::clear();
    }

    void enterTown() {
        startServer();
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
        const engine::Point hero =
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
        the<engine::Director>().step();
        window->draw(*the<engine::Director>().scene());
        glFinish();
    }

    /// Until the weather is in the air and all pictures are on the card.
    void warmUp() {
        for (int step = 0; step < 400; ++step) the<engine::Director>().step();
        for (int step = 0; step < 3; ++step) frame();
    }

    std::unique_ptr<engine::Window> window;

private:
    std::list<practice::Client> mOthers;
};

}  // namespace game
