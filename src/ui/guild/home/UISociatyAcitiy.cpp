/*
 * Fills a panel once, on entering, with the guild's name and a single list entry from its own
 * layout, and lets `startBtn` open the contest screen.
 */
#include "src/ui/guild/home/UISociatyAcitiy.h"

#include "src/base/Screens.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/guild/GuildWords.h"

namespace game {

using namespace engine;

void UISociatyAcitiy::onEnter() {
    UIPanel::onEnter();
    setText(root, "sociatyName", nameIn(the<DTRole>().mGuildName));
    widget<ListView>("LVActity")->append(loadPart("res/ui/ActityItem.json"));
    whenTapped("startBtn", [] { the<Screens>().openByType("UISActivity3"); });
}

}  // namespace game
