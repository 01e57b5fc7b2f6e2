/*
 * Hooks up the close button after the base has entered.
 */
#include "src/ui/stack/UIModule.h"

namespace game {

void UIXXXX::onEnter() {
    UIBase::onEnter();
    whenTapped("btnClose", [this] { close(); });
    refresh();
}

void UIXXXX::refresh() {}

}  // namespace game
