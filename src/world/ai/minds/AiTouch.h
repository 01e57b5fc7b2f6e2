#pragma once

#include "src/world/ai/minds/AiMonster.h"

namespace game {

/// A monster that comes straight at its target in short steps and strikes as soon as it can.
class AiTouch : public AiMonster {
public:
    using AiMonster::AiMonster;

protected:
    BTNode createAiTree() override;

private:
    /// One step towards the target, which may lead past it.
    engine::Point getTargetPoint() const;
};

}  // namespace game
