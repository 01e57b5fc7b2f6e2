/*
 * Ties four tiles to their challenges: whether each is unlocked, when it opens and what a tap
 * does. The counts of tries left are read once on entering, from `CacheDailyChallenge`.
 */
#include "src/ui/challenges/UIDailyChallenge.h"

#include "src/base/Screens.h"
#include "src/state/challenges/CacheDailyChallenge.h"
#include "src/state/challenges/EliteMgr.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

struct ChallengeTile {
    const char* unlockKey;
    void (*open)();
};

// The order is that of the widgets: the first row belongs to `img_item_1`. The lambdas capture
// nothing, which lets them be plain function pointers.
constexpr ChallengeTile ChallengeTiles[] = {
    {"meiritiaozhan", [] { the<EliteMgr>().requestEliteData(); }},
    {"duorenfuben", [] { the<Screens>().openByType("UIteamRoom"); }},
    {"dixiamigong", [] { the<Screens>().openByType("UILabyrinth"); }},
    {"shijieshijian", [] { the<Screens>().openByType("UIWorldEvent"); }},
};

}  // namespace

void UIDailyChallenge::onEnter() {
    UIBase::onEnter();
    whenTapped("btn_exit", [this] { close(); });
    int number = 0;
    for (const ChallengeTile& challenge : ChallengeTiles) {
        Widget* const tile = widget("img_item_" + std::to_string(++number));
        const bool isUnlocked = the<OpenIconMgr>().checkIfInOpenList(challenge.unlockKey);
        whenTapped(tile->name(), challenge.open);
        // A locked tile has its handler too, but takes no touch.
        tile->setTouchEnabled(isUnlocked);
        partOf(tile, "img_lock")->setVisible(!isUnlocked);
        setText(tile, "lb_when", the<OpenIconMgr>().whenOpen(challenge.unlockKey));
    }
    const CacheDailyChallenge& today = the<CacheDailyChallenge>();
    setText(widget("img_item_1"), "lb_leftCount", today.eliteLeftTimes);
    Widget* const teams = widget("img_item_2");
    setText(teams, "lb_leftCount", today.teamLeftTimes);
    // Reads back what the loop has set, so it must come after it: a locked team tile shows no
    // background for its count.
    partOf(teams, "img_leftBg")->setVisible(teams->isTouchEnabled());
}

}  // namespace game
