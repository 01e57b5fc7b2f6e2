#pragma once

#include "src/ui/labyrinth/LabyrinthLeaflet.h"

namespace game {

/// The floors that were swept, with their points and what they brought.
class UILabyrinthAuto : public LabyrinthLeaflet {
public:
    /// A list of {maze_lev, point, reward}.
    explicit UILabyrinthAuto(const engine::Value& floors) : autoData(floors) {}

protected:
    void onEnter() override;

private:
    const engine::Value autoData;
};

}  // namespace game
