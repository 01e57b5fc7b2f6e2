#include <algorithm>
#include <chrono>
#include <cstdio>

#include "bench/Visit.h"
#include "engine/base/Errors.h"
#include "src/ui/stack/UIMgr.h"

// How long each screen takes from being opened to its first picture with the server's answers in
// it: the first time, and again while its pictures are held. The town behind it is hidden.

using namespace engine;
using namespace game;

namespace {

struct Opening {
    std::string type;
    double first = 0;
    double again = 0;
};

double millisecondsToOpen(Visit& visit, const std::string& type) {
    const auto start = std::chrono::steady_clock::now();
    the<UIMgr>().openByType(type);
    visit.settle();
    visit.frame();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
        .count();
}

/// Those that come before the game or between two scenes would end the visit.
bool opensInTown(const std::string& type) {
    return !type.starts_with("UILogin") && type != "UIAccountRolesSelect" &&
           type != "UICreateRole" && type != "UIServerList";
}

}  // namespace

int main() {
    Visit visit;
    if (!visit.window) return std::puts("no OpenGL ES"), 0;
    visit.enterTown();
    visit.warmUp();
    for (const auto& layer : the<SceneMgr>().getScene()->children()) layer->setVisible(false);

    std::vector<Opening> openings;
    for (const std::string& type : the<UIMgr>().screenTypes()) {
        if (!opensInTown(type)) continue;
        the<ErrorTrap>().run("opening", [&] {
            const double first = millisecondsToOpen(visit, type);
            if (UIBase* open = the<UIMgr>().getTopUI()) open->setVisible(false);
            // A picture like the last one would not be drawn at all.
            visit.frame();
            openings.push_back({type, first, millisecondsToOpen(visit, type)});
        });
        the<UIMgr>().closeAll();
        visit.frame();
    }
    std::ranges::sort(openings, std::greater(), &Opening::first);
    std::printf("%-28s %10s %10s\n", "screen", "first, ms", "again, ms");
    for (const auto& [type, first, again] : openings) {
        std::printf("%-28s %10.1f %10.1f\n", type.c_str(), first, again);
    }
}
