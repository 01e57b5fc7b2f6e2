#include "src/ui/guild/joining/UISociatyPopupSearch.h"

namespace game {

void UISociatyPopupSearch::onEnter() {
    UIPanel::onEnter();
    whenTapped("BtnClose", [this] { close(); });
    whenTapped("BtnSearch", [this] {
        const std::string name = widget<engine::EditBox>("editSought")->text();
        if (name.empty()) return;
        mSearch(name);
        close();
    });
}

}  // namespace game
