#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// The rules of the guilds' contest. Their wording stands in the layout.
class UISActivity3Rule : public UIBase {
public:
    UISActivity3Rule() : UIBase("res/ui/UIBloodFightDes.json") {}

protected:
    void onEnter() override {
        UIBase::onEnter();
        whenTapped("closeBtn", [this] { close(); });
    }
};

}  // namespace game
