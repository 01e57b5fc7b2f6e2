#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// A list to be read, over the labyrinth's screen. A tap beside it closes it as its button does.
class LabyrinthLeaflet : public UIBase {
protected:
    void onEnter() override {
        UIBase::onEnter();
        for (const char* way : {"p_back", "closeBtn"}) whenTapped(way, [this] { close(); });
    }
};

}  // namespace game
