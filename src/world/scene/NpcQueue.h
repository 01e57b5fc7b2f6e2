#pragma once

#include <vector>

#include "src/world/role/Npc.h"

namespace game {

/// The people of a map. They come all at once, but not into the middle of a cut-scene.
class NpcQueue {
public:
    explicit NpcQueue(Stage& stage) : mStage(stage) {}

    void add(const std::vector<Npc::Record>& npcs);
    /// The opening cut-scene is over: those who were held come.
    void checkAddNpcs();

private:
    void addNpcs(const std::vector<Npc::Record>& npcs);

    Stage& mStage;
    std::vector<Npc::Record> mHeld;
};

}  // namespace game
