#pragma once

#include "src/ui/labyrinth/LabyrinthLeaflet.h"

namespace game {

/// What the places of the labyrinth's ranking bring every week.
class UILabyrinthAward : public LabyrinthLeaflet {
protected:
    void onEnter() override;
};

}  // namespace game
