#pragma once

#include <string>
#include <vector>

#include "src/world/ai/library/BTNodeBase.h"
#include "src/world/ai/minds/AiAreas.h"
#include "src/world/ai/nodes/Blackboard.h"

namespace game {

/// The mind of one role: a behaviour tree, the blackboard that its nodes share, and what every kind
/// of mind draws its tree from. A kind says what it does in `createAiTree`.
class AiEntity {
public:
    using Skills = std::vector<const SkilldataRow*>;
    using AiSkillType = SkilldataRow::SkillBehaveTypeIs;

    /// A skill that is named twice is chosen twice as often. One without a row stops the call.
    AiEntity(Role& role, const AiAreas& areas, const std::vector<std::string>& skillIds);
    AiEntity(const AiEntity&) = delete;
    AiEntity& operator=(const AiEntity&) = delete;
    virtual ~AiEntity() = default;

    /// Builds the tree. A guard takes the place where the role stands now for its post.
    void onEnter() { mAiTree = createAiTree(); }
    /// Whether a regular tick is due, which then counts as done.
    bool checkUpdate(double now);
    /// One tick; none while the role's thinking is switched off, or from within a tick of its own.
    void update();
    /// Its role has left the stage.
    bool isDied() const { return !mModel; }
    /// Whether there is somebody whom it fights now.
    virtual bool isFighting() const { return blackboard.target.get() != nullptr; }

    const Skills& skills() const { return mSkills; }
    /// The skills of a kind that the role may cast now and that reach one of the candidates. The
    /// first whom each reaches is noted in `skillTargets`.
    Skills getAvailableSkills(int kind, const std::vector<Entity*>& candidates);

    const std::string entityId;
    Blackboard blackboard;

protected:
    virtual BTNode createAiTree() = 0;

    const AiAreas& areas() const { return mAreas; }
    Skills getSkillsByType(int kind) const;
    /// The attacks that reach the target now.
    Skills getAvailableAttacks();

    /// Does not hold without any skill of that kind.
    BTNodeCondition isAnyReady(int kind) const;

    /// Every other time, it turns on another enemy who stands close. Always succeeds.
    BTNode getRamdonChangeTargetTree();
    BTNode walkInto(std::vector<engine::Rect> rects,
                    Noticed Blackboard::*around = &Blackboard::target);
    BTNode escapeSideways();
    BTNode escapeUpOrDown();

private:
    const Noticed mModel;
    const AiAreas mAreas;
    Skills mSkills;
    BTNode mAiTree;
    double mLastUpdate;
    bool mIsUpdating = false;
};

}  // namespace game
