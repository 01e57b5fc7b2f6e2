/*
 * Takes a guild name and hands it to the callback given at construction; an empty name is ignored,
 * and one too long brings a tip and leaves the box open.
 */
#include "src/ui/guild/joining/UISociatyPopupSearch.h"

#include "src/state/social/ChatText.h"
#include "src/ui/guild/GuildWords.h"

namespace game {

void UISociatyPopupSearch::onEnter() {
    UIPanel::onEnter();
    whenTapped("BtnClose", [this] { close(); });
    auto* const nameBox = widget<engine::EditBox>("editSought");
    nameBox->setMeasure(countInChinese);
    whenTapped("BtnSearch", [this, nameBox] {
        if (nameBox->text().empty()) return;
        if (nameBox->isTooLong()) return showGuildTip("公会名称不可超过7个字");
        mSearch(nameBox->text());
        close();
    });
}

}  // namespace game
