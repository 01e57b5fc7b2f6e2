#pragma once

#include "src/world/ai/minds/AiMonster.h"

namespace game {

/// A monster that keeps its place and strikes at its target whenever that is within reach.
class AiStand : public AiMonster {
public:
    using AiMonster::AiMonster;

protected:
    BTNode createAiTree() override;

private:
    /// Casts one of the attacks that are ready and reach the target; fails when there is none.
    BTNode castWhatReaches();
};

}  // namespace game
