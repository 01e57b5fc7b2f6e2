/*
 * Tells the screen manager which screens it can make. Those that need no argument are registered
 * by their type alone; the others come with a name and a function that makes the screen from a
 * Value.
 */
#include "src/ui/ScreenTypes.h"

#include "src/base/NumberHelpers.h"
#include "src/ui/UIFail.h"
#include "src/ui/UIFunctionEntry.h"
#include "src/ui/UIMgr.h"
#include "src/ui/UIModule.h"
#include "src/ui/UIWearEquipTips.h"
#include "src/ui/accountRoles/UIAccountRolesSelect.h"
#include "src/ui/accountRoles/UICreateRole.h"
#include "src/ui/common/UIUpDown.h"
#include "src/ui/notice/UIUpdateNotice.h"
#include "src/ui/uilogin/UILoginEnter.h"
#include "src/ui/uilogin/UILoginListSeat.h"
#include "src/ui/uilogin/UIServerList.h"

namespace game {

using namespace engine;

void addScreenTypes(UIMgr& screens) {
    screens.addScreenType<UIAccountRolesSelect>();
    screens.addScreenType<UICreateRole>();
    screens.addScreenType<UIFail>();
    screens.addScreenType<UIFunctionEntry>();
    screens.addScreenType<UILoginEnter>();
    // The constructor wants a number, so the Value is turned into a whole one first.
    screens.addScreenType("UILoginListSeat",
                          [](const Value& seat) { return make<UILoginListSeat>(whole(seat)); });
    screens.addScreenType<UIServerList>();
    screens.addScreenType<UIUpDown>();
    // Here the Value is the notice itself, handed on as text.
    screens.addScreenType("UIUpdateNotice",
                          [](const Value& notice) { return make<UIUpdateNotice>(notice.text()); });
    screens.addScreenType<UIWearEquipTips>();
    screens.addScreenType<UIXXXX>();
}

}  // namespace game
