#pragma once

#include "src/ui/labyrinth/LabyrinthLeaflet.h"

namespace game {

/// The rules of the labyrinth.
class UILabyrinthExplain : public LabyrinthLeaflet {
protected:
    void onEnter() override;
};

}  // namespace game
