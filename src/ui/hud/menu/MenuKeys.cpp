/*
 * Turns the key of a menu button into what a tap on it does. openMenuFunction walks one constant
 * table, opens the screen of the matching row if it names one, then runs the row's deed if it has
 * one. The deeds choose a screen, send a request or clear a reminder through the game's shared
 * objects, so nothing is kept here between taps.
 */
#include "src/ui/hud/menu/MenuKeys.h"

#include "engine/base/Log.h"
#include "src/base/Screens.h"
#include "src/state/challenges/DTPVP.h"
#include "src/state/challenges/EliteMgr.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/ActiveMgr.h"
#include "src/state/service/CacheMall.h"
#include "src/state/service/Reminders.h"

namespace game {

using namespace engine;

namespace {

/// A key has a screen, something else to do, or both in this order.
struct MenuFunction {
    std::string_view key;
    const char* screen;
    void (*deed)() = nullptr;
};

void openOwnGuildOrList() {
    const bool hasGuild = the<DTRole>().guildID != 0;
    the<Screens>().openByType(hasGuild ? "UISociatyAlreadyJoin" : "UISociatyWithoutJoin");
}

void askForGoods() {
    the<CacheMall>().sendGetGoods();
}

void askForEliteCopies() {
    the<EliteMgr>().requestEliteData();
}

// UIMainMenu passes a button's name as the key, so a key here has to equal the button's name
// letter for letter.
constexpr MenuFunction MenuFunctions[] = {
    {"beibao", "UIBag"},
    {"chongwu", "UIPet"},
    {"dengjilibao", nullptr, ActiveMgr::openLevelGift},
    {"dixiamigong", "UILabyrinth"},
    {"douqi", "UIHalo"},
    {"duorenfuben", "UIteamRoom"},
    {"fanpai", "UIOnlineTrunCard"},
    {"gonghui", nullptr, openOwnGuildOrList},
    {"haoyou", "UIFriend"},
    {"huodong", "UIActive"},
    {"jineng", "UISkill"},
    {"jingjichang", nullptr, [] { the<DTPVP>().sendGetPlayers(); }},
    {"jingyingtiaozhan", nullptr, askForEliteCopies},
    {"juese", "UIRole"},
    {"kaifuhuodong", "UIActive"},
    {"meiritiaozhan", "UIDailyChallenge"},
    {"paihangbang", "UIRanking"},
    {"qiandao", "UISign", [] { the<Reminders>().clearRemindFlag(); }},
    {"qianghua", "UISmithy2"},
    {"renwu", "UITask"},
    {"shangcheng", nullptr, askForGoods},
    {"shezhi", "UISetting"},
    {"shijieboss", "UIWorldBoss"},
    {"shijieshijian", "UIWorldEvent"},
    {"shouchonglibao", "UIFirstRechange"},
    {"yingxionglu", "UIHeroBook"},
    {"youjian", "UIMail"},
    {"zaixianjiangli", nullptr},
    {"zuoqi", "UIMount"},
};

}  // namespace

void openMenuFunction(std::string_view key) {
    for (const MenuFunction& function : MenuFunctions) {
        if (function.key != key) continue;
        if (function.screen != nullptr) the<Screens>().openByType(function.screen);
        // Comes after the screen: for "qiandao", UISign is asked for first and the reminder flag
        // is cleared second.
        if (function.deed != nullptr) function.deed();
        return;
    }
    // Reached when no row matched, since a match returns from the loop.
    log::debug("按钮name不存在");
}

}  // namespace game
