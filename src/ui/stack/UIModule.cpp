#include "src/ui/stack/UIModule.h"

namespace game {

using namespace engine;

void UIXXXX::onEnter() {
    UIBase::onEnter();
    addCallBackToGUIButton(widget("btnClose"), callback<&UIXXXX::close>(this));
    refresh();
}

void UIXXXX::refresh() {}

}  // namespace game
