#pragma once

#include "src/world/role/looks/Attachment.h"

namespace game {

/// The beast that a player rides through a town.
class MountEffect : public Attachment {
public:
    explicit MountEffect(Entity& wearer) : Attachment(wearer) {}

    /// A row of TB_mount; 0 shows none. The one that is shown already goes on undisturbed.
    void playEffect(int mountId);
    /// It can stand and run, and goes on as it is for any other action.
    void turnTo(const std::string& action);
    /// Its rider has turned.
    void updateDirection(float scaleX);
    /// Of the rider's name.
    float getMountHeight() const;
};

}  // namespace game
