/*
 * Fills the screen registry of UIMgr with a way to make each screen listed here. Most lines pass
 * only a class, and the name must then come from the class itself. Where a screen needs arguments,
 * or where one class serves several names, the line passes the name and a function that makes the
 * screen. Such a function receives an engine Value and turns it into the typed arguments of the
 * constructor, so the knowledge of what an opener must hand over lies here. GameMain runs the list
 * once, in initMgrOnce, before the login screen is opened.
 */
#include "src/app/ScreenTypes.h"

#include "src/base/NumberHelpers.h"
#include "src/ui/activities/UIActive.h"
#include "src/ui/activities/UIFirstRechange.h"
#include "src/ui/activities/UILevelGift.h"
#include "src/ui/activities/UISpareActivityPart.h"
#include "src/ui/arena/UIPVP.h"
#include "src/ui/arena/UIPVPRank.h"
#include "src/ui/arena/UIPVPShop.h"
#include "src/ui/bag/UIBag.h"
#include "src/ui/bag/UIBagBatchSale.h"
#include "src/ui/challenges/UIDailyChallenge.h"
#include "src/ui/character/UIRole.h"
#include "src/ui/chat/UIChat.h"
#include "src/ui/common/UIFunctionEntry.h"
#include "src/ui/common/UIUpDown.h"
#include "src/ui/common/chat/UIItemSelect.h"
#include "src/ui/copies/UILevelClearing.h"
#include "src/ui/copies/UISwap.h"
#include "src/ui/copies/UITollgate.h"
#include "src/ui/elite/UIEliteCopy.h"
#include "src/ui/friends/UIFriend.h"
#include "src/ui/goals/UIEveryDayTask.h"
#include "src/ui/guild/contest/UISActivity3.h"
#include "src/ui/guild/contest/UISActivity3Rule.h"
#include "src/ui/guild/home/UISociatyAlreadyJoin.h"
#include "src/ui/guild/joining/UISociatyWithoutJoin.h"
#include "src/ui/halo/UIHalo.h"
#include "src/ui/help/UIHelp.h"
#include "src/ui/heroBook/UIHeroBook.h"
#include "src/ui/hud/fight/UIFail.h"
#include "src/ui/hud/fight/UIResurgence.h"
#include "src/ui/items/ItemPopups.h"
#include "src/ui/items/UIChestShow.h"
#include "src/ui/labyrinth/UILabyrinth.h"
#include "src/ui/labyrinth/UILabyrinthAuto.h"
#include "src/ui/labyrinth/UILabyrinthAward.h"
#include "src/ui/labyrinth/UILabyrinthExplain.h"
#include "src/ui/labyrinth/UILabyrinthFail.h"
#include "src/ui/labyrinth/UILabyrinthRank.h"
#include "src/ui/labyrinth/UILabyrinthTime.h"
#include "src/ui/labyrinth/UILabyrinthWin.h"
#include "src/ui/login/UILoginEnter.h"
#include "src/ui/login/UILoginListSeat.h"
#include "src/ui/login/UIServerList.h"
#include "src/ui/login/UIUpdateNotice.h"
#include "src/ui/lottery/UIOnlineTrunCard.h"
#include "src/ui/mail/UIMail.h"
#include "src/ui/mount/UIMount.h"
#include "src/ui/notices/UIWearEquipTips.h"
#include "src/ui/people/UIFindNpc.h"
#include "src/ui/people/UINpcDialogue.h"
#include "src/ui/people/UITaskNpcDialogue.h"
#include "src/ui/pet/UIPet.h"
#include "src/ui/quests/UITask.h"
#include "src/ui/rankings/UIRanking.h"
#include "src/ui/roles/UIAccountRolesSelect.h"
#include "src/ui/roles/UICreateRole.h"
#include "src/ui/settings/UISetting.h"
#include "src/ui/shops/UIShop.h"
#include "src/ui/shops/UIShopGold.h"
#include "src/ui/signIn/UISign.h"
#include "src/ui/skills/UISkill.h"
#include "src/ui/skills/UISkillInfo.h"
#include "src/ui/skills/UISkillQuickSet.h"
#include "src/ui/skills/UISkillTip.h"
#include "src/ui/skyBook/UISkyBook.h"
#include "src/ui/slotSmithy/UISmithy2.h"
#include "src/ui/smithy/UISmithy.h"
#include "src/ui/soulForge/UIRefineSoul.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/stack/UIModule.h"
#include "src/ui/story/Plot.h"
#include "src/ui/synthesis/UIHeCheng.h"
#include "src/ui/team/UITeam.h"
#include "src/ui/team/UIfindTeam.h"
#include "src/ui/team/UIteamRoom.h"
#include "src/ui/vip/UIRecharge.h"
#include "src/ui/vip/UIVip.h"
#include "src/ui/worldBoss/UIWorldBoss.h"
#include "src/ui/worldEvents/UIWorldEvent.h"
#include "src/ui/worldMap/UIWorldMap.h"

namespace game {

using namespace engine;

void addScreenTypes(UIMgr& screens) {
    // ActiveContentH, ActiveItem and RewardItem are three names for one class,
    // UISpareActivityPart. Each has its own factory function, so the class alone could not tell
    // them apart and the name has to be written out. A change to that class touches all three
    // entries.
    screens.addScreenType("ActiveContentH", UISpareActivityPart::withActiveContentH);
    screens.addScreenType("ActiveItem", UISpareActivityPart::withActiveItem);
    // No name is passed in this form, so it has to be taken from the type. Renaming such a class
    // can therefore change the name under which it is opened, and whoever opens it by a string
    // must be changed along with it.
    screens.addScreenType<Plot>();
    screens.addScreenType("RewardItem", UISpareActivityPart::withRewardItem);
    screens.addScreenType<UIAccountRolesSelect>();
    screens.addScreenType<UIActive>();
    screens.addScreenType<UIBag>();
    screens.addScreenType<UIBagBatchSale>();
    // UIBagEquip and UIBagItem have no header named after them in the list above; they come in
    // through one of the others, so an include that looks unneeded may still be needed here.
    screens.addScreenType<UIBagEquip>();
    screens.addScreenType<UIBagItem>();
    screens.addScreenType<UIChat>();
    screens.addScreenType<UIChestShow>();
    screens.addScreenType<UICreateRole>();
    screens.addScreenType<UIDailyChallenge>();
    screens.addScreenType<UIEliteCopy>();
    screens.addScreenType<UIEveryDayTask>();
    screens.addScreenType<UIFail>();
    screens.addScreenType<UIFindNpc>();
    screens.addScreenType<UIFriend>();
    screens.addScreenType<UIFirstRechange>();
    screens.addScreenType<UIFunctionEntry>();
    // The opener hands over a table with the keys "id" and "name". For an id of 42 and the name
    // "Ann" the screen is made with Player{42, "Ann"} and the fixed point (568, 420). The point is
    // not read from the value, so an opener cannot move the screen through it. The function
    // captures nothing and can thus be kept and called long after this one has returned.
    screens.addScreenType("UIItemSelect", [](const Value& player) {
        return make<UIItemSelect>(UIItemSelect::Player{player["id"].whole(), player["name"].text()},
                                  Point{568, 420});
    });
    // The eight labyrinth screens are separate classes, each with its own entry. Registering
    // UILabyrinth does not bring the others along.
    screens.addScreenType<UILabyrinth>();
    screens.addScreenType<UILabyrinthAuto>();
    screens.addScreenType<UILabyrinthAward>();
    screens.addScreenType<UILabyrinthExplain>();
    screens.addScreenType<UILabyrinthFail>();
    screens.addScreenType<UILabyrinthRank>();
    screens.addScreenType<UILabyrinthTime>();
    screens.addScreenType<UILabyrinthWin>();
    screens.addScreenType<UIHalo>();
    screens.addScreenType<UIHeroBook>();
    screens.addScreenType<UILevelClearing>();
    screens.addScreenType<UILevelGift>();
    screens.addScreenType<UIHeCheng>();
    screens.addScreenType<UIHelp>();
    // GameMain opens this screen by its type right after initMgrOnce, the function that runs this
    // list.
    screens.addScreenType<UILoginEnter>();
    // Here the value is the seat number itself, not a table with a key for it: a value of 2 makes
    // UILoginListSeat(2).
    screens.addScreenType("UILoginListSeat",
                          [](const Value& seat) { return make<UILoginListSeat>(whole(seat)); });
    screens.addScreenType<UIMount>();
    screens.addScreenType<UIPet>();
    screens.addScreenType<UIMail>();
    screens.addScreenType<UIRecharge>();
    screens.addScreenType<UIOnlineTrunCard>();
    screens.addScreenType<UIPVP>();
    screens.addScreenType<UIPVPRank>();
    screens.addScreenType<UIPVPShop>();
    screens.addScreenType<UIRanking>();
    screens.addScreenType<UIResurgence>();
    screens.addScreenType<UINpcDialogue>();
    screens.addScreenType<UIRole>();
    screens.addScreenType<UIServerList>();
    screens.addScreenType<UISign>();
    screens.addScreenType<UISkill>();
    screens.addScreenType<UISkillInfo>();
    screens.addScreenType<UISkillQuickSet>();
    screens.addScreenType<UISkillTip>();
    screens.addScreenType<UISetting>();
    screens.addScreenType<UIShop>();
    screens.addScreenType<UIShopGold>();
    screens.addScreenType<UISActivity3>();
    screens.addScreenType<UISActivity3Rule>();
    screens.addScreenType<UISociatyAlreadyJoin>();
    screens.addScreenType<UISociatyWithoutJoin>();
    screens.addScreenType<UISwap>();
    screens.addScreenType<UIfindTeam>();
    // The room's value is turned into TeamRoomData before the screen is made, so UITeam works with
    // typed data and a change in the shape of the value is met in TeamRoomData::of.
    screens.addScreenType("UITeam",
                          [](const Value& room) { return make<UITeam>(TeamRoomData::of(room)); });
    screens.addScreenType<UIteamRoom>();
    screens.addScreenType<UITollgate>();
    screens.addScreenType<UIRefineSoul>();
    screens.addScreenType<UISkyBook>();
    // UISmithy and UISmithy2 are two classes from different folders, and both stay available. The
    // second entry does not replace the first.
    screens.addScreenType<UISmithy>();
    screens.addScreenType<UISmithy2>();
    screens.addScreenType<UITask>();
    screens.addScreenType<UITaskNpcDialogue>();
    screens.addScreenType<UIUpDown>();
    // The value is the text of the notice itself and goes to the constructor whole, without a key
    // to look it up.
    screens.addScreenType("UIUpdateNotice",
                          [](const Value& notice) { return make<UIUpdateNotice>(notice.text()); });
    screens.addScreenType<UIVip>();
    screens.addScreenType<UIWearEquipTips>();
    screens.addScreenType<UIWorldBoss>();
    screens.addScreenType<UIWorldEvent>();
    screens.addScreenType<UIWorldMap>();
    screens.addScreenType<UIXXXX>();
}

}  // namespace game
