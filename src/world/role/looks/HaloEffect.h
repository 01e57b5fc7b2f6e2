#pragma once

#include "src/world/role/looks/Attachment.h"

namespace game {

/// The halo that a player stands in.
class HaloEffect : public Attachment {
public:
    explicit HaloEffect(Entity& wearer) : Attachment(wearer) {}

    /// A row of TB_halo; 0 shows none. The one that is shown already goes on undisturbed.
    void playEffect(int haloId);
};

}  // namespace game
