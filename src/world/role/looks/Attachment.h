#pragma once

#include <string>

#include "engine/armature/Armature.h"
#include "engine/scene/Actions.h"

namespace game {

class Entity;

/// One armature at a role's feet, chosen by a row, that goes wherever the role goes: what a halo
/// and a mount have in common.
class Attachment {
public:
    void stopAllEffect();
    bool isExistEffect(int id) const { return id != 0 && id == mShownId; }
    /// None while nothing is shown.
    engine::Armature* armature() const { return mArmature.get(); }
    /// On the armature, if there is one.
    void runAction(engine::ActionPtr action);
    /// Keeps it under the body.
    void update();

protected:
    explicit Attachment(Entity& wearer) : mWearer(wearer) {}

    /// The armature `name` below `folder` takes the place of the one that is shown. None when it
    /// cannot be made.
    engine::Armature* show(int id, const std::string& folder, const std::string& name);
    int shownId() const { return mShownId; }

private:
    Entity& mWearer;
    int mShownId = 0;
    engine::Weak<engine::Armature> mArmature;
};

}  // namespace game
