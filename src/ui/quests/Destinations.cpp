/*
 * Turns the name of a screen into whatever opens it. Some names send a request and leave the
 * opening to its answer, some end in a notice, and the rest go to `Screens` with their arguments.
 */
#include "src/ui/quests/Destinations.h"

#include "src/base/Screens.h"
#include "src/state/challenges/DTPVP.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/common/Notices.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/things/Door.h"

namespace game {

using namespace engine;

namespace {

// Gathers the chapters of each door in the present scene, in the order of the doors. Doors with
// {1, 2} and {2, 3} give 1, 2, 2, 3, as repeats are kept.
Value chaptersOfTown() {
    Value chapters = Value::list({});
    for (const Entity* door : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::DOOR)) {
        for (const int chapter : static_cast<const Door*>(door)->row().charpterList) {
            chapters.append(chapter);
        }
    }
    return chapters;
}

void openCopies(Value chapters) {
    // Missing, malformed and empty chapters are treated alike and replaced by those of the town.
    // If that is empty too, a notice takes the place of the screen.
    if (!chapters.isTable() || chapters.size() == 0) chapters = chaptersOfTown();
    if (chapters.size() == 0) return showRedNotice("这里没有副本入口");
    the<Screens>().openByType("UITollgate", Value::table({{"chapters", chapters}}));
}

}  // namespace

void openDestination(const std::string& type, const Value& arguments) {
    the<UIMgr>().makeRoomFor(type);
    if (type == "UIPet" || type == "UISilverShop") {
        showRedNotice("该功能暂未开放");
    } else if (type == "UIPVP") {
        the<DTPVP>().sendGetPlayers();
    } else if (type == "UIShopGold") {
        the<CacheMall>().sendGetGoods();
    } else if (type == "UITollgate") {
        openCopies(arguments["chapters"]);
    } else {
        the<Screens>().openByType(type == "UITeam" ? "UIteamRoom" : type, arguments);
    }
}

}  // namespace game
