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
    void skillEnded() { *mIsDone = true; }
    /// Whether the latest skill has thrown anything or come to its end; still about that one when
    /// the next has begun.
    std::shared_ptr<const bool> isDone() const { return mIsDone; }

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
    std::shared_ptr<bool> mIsDone = std::make_shared<bool>(false);
};

}  // namespace game
