#pragma once

#include <memory>
#include <vector>

#include "src/world/components/SkillComponent.h"

namespace game {

/// Lets the effects and projectiles of its owner's skill loose, each once, when the skill's
/// movement shows its frame. A frame that is not reached, or passed over, lets nothing loose; what
/// has been started with a delay comes whatever becomes of the skill.
class SkillFrame {
public:
    explicit SkillFrame(Entity& owner) : mOwner(owner) {}

    /// At every change of state: true takes the frames of the owner's `skillId`, false forgets
    /// those that are left.
    void updateFrameInfo(bool isSkill);
    void update(double seconds);
    /// Whether the latest skill has thrown anything; still about that one when the next has begun.
    std::shared_ptr<const bool> hasThrown() const { return mHasThrown; }

private:
    struct Pending {
        double secondsLeft;
        SkillComponentRecord record;
    };

    void checkLoadData(double seconds);
    void checkLoadComponent(const std::vector<ComponentFrameInfo>& components);
    void loadComponent(const SkillComponentRecord& record);

    Entity& mOwner;
    FrameTable mFrameInfo;
    std::vector<Pending> mLoadData;
    std::shared_ptr<bool> mHasThrown = std::make_shared<bool>(false);
};

}  // namespace game
