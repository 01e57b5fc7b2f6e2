#include "src/ui/stack/ScreenNews.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/msgno.h"
#include "src/state/bag/CacheWearEquipTips.h"
#include "src/state/challenges/DTPVP.h"
#include "src/state/challenges/EliteMgr.h"
#include "src/state/challenges/UILabyrinthMgr.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/ActiveMgr.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

/// The event to its screen, which takes the event's data as its arguments.
using Openings = std::map<std::string, const char*>;

/// In town, and in place of one that is open.
const Openings OpenedAnew = {{DTRole::OTHER_TOLD, "UIRole"}, {EliteMgr::TOLD, "UIEliteCopy"}};
/// In town, unless it is open. Then it hears the event too: a second answer must not cover what the
/// player has opened since the first.
const Openings OpenedOnce = {{CacheMall::LISTED, "UIShopGold"},
                             {CacheWearEquipTips::OFFERED, "UIWearEquipTips"},
                             {DTPVP::TOLD, "UIPVP"},
                             {DTPVP::SHOP_TOLD, "UIPVPShop"}};
/// Wherever the player is.
const Openings OpenedHere = {{ActiveMgr::LEVEL_GIFT, "UILevelGift"},
                             {ActiveMgr::RECHARGE, "UIRecharge"}};

}  // namespace

void ScreenNews::init() {
    NotifyMgr& events = the<NotifyMgr>();
    for (const auto& [event, screen] : OpenedAnew) {
        events.reg(event, callback<&ScreenNews::openAnew>(this));
    }
    for (const auto& [event, screen] : OpenedOnce) {
        events.reg(event, callback<&ScreenNews::openOnce>(this));
    }
    for (const auto& [event, screen] : OpenedHere) {
        events.reg(event, callback<&ScreenNews::openHere>(this));
    }
    events.reg(UILabyrinthMgr::PASSED, callback<&ScreenNews::onFloorPassed>(this));
    events.reg(UILabyrinthMgr::TIME_OVER, callback<&ScreenNews::onFloorTimeOver>(this));
}

void ScreenNews::openAnew(const NotifyEvent& news) {
    the<UIMgr>().openInTown(OpenedAnew.at(news.name), news.data);
}

void ScreenNews::openOnce(const NotifyEvent& news) {
    const std::string screen = OpenedOnce.at(news.name);
    if (!the<UIMgr>().getUIByType(screen)) the<UIMgr>().openInTown(screen, news.data);
}

void ScreenNews::openHere(const NotifyEvent& news) {
    the<UIMgr>().openByType(OpenedHere.at(news.name), news.data);
}

void ScreenNews::onFloorPassed(const NotifyEvent& result) {
    UIMgr& screens = the<UIMgr>();
    screens.closeConfirm();
    for (const char* dialog :
         {"UILabyrinthTime", "UILabyrinthWin", "UILabyrinthFail", "UIResurgence"}) {
        screens.closeIfOpen(dialog);
    }
    const bool isWon = whole(result.data["win"]) == msgno::SUCCESS;
    screens.openByType(isWon ? "UILabyrinthWin" : "UILabyrinthFail", result.data);
}

void ScreenNews::onFloorTimeOver(const NotifyEvent& result) {
    UIMgr& screens = the<UIMgr>();
    screens.closeConfirm();
    screens.closeIfOpen("UILabyrinthTime");
    screens.openByType("UILabyrinthTime", result.data);
}

}  // namespace game
