#pragma once

#include "src/world/ai/minds/AiRole.h"

namespace game {

/// The mind of another player in a shared fight. Of what he does there, his own client tells where
/// he is and the server what his foes lose. So he fights while any of them goes on losing what was
/// not reported from here: he goes some way for those, and else fights who comes to him.
class AiMate : public AiRole {
public:
    using AiRole::AiRole;

protected:
    bool mayFight(const Entity& foe) const override;
};

}  // namespace game
