/*
 * Lets the parts of a skill loose by frame. Each update first counts down the components that wait
 * for their delay, then takes the entry of the owner's current frame out of the table, so a frame
 * shown over several updates fires once. Both ways end in loadComponent(), which puts the
 * component on the stage.
 */
#include "src/world/components/SkillFrame.h"

#include "src/rules/fight/SkillDataMgr.h"
#include "src/world/entity/Entity.h"

namespace game {

void SkillFrame::updateFrameInfo(bool isSkill) {
    mFrameInfo = isSkill ? engine::the<SkillDataMgr>().getFrameInfo(mOwner.skillId) : FrameTable();
    // A new flag, not a reset one: whoever holds the old pointer keeps the earlier skill's answer.
    if (isSkill) mIsDone = std::make_shared<bool>(false);
}

void SkillFrame::update(double seconds) {
    // Comes first, so that a delay started below does not lose this step's seconds.
    checkLoadData(seconds);
    if (mFrameInfo.empty()) return;
    const auto frame = mFrameInfo.extract(mOwner.getCurrentFrameIndex());
    if (frame) checkLoadComponent(frame.mapped());
}

void SkillFrame::checkLoadData(double seconds) {
    std::vector<SkillComponentRecord> due;
    for (Pending& pending : mLoadData) {
        pending.secondsLeft -= seconds;
        if (pending.secondsLeft <= 0) due.push_back(std::move(pending.record));
    }
    std::erase_if(mLoadData, [](const Pending& pending) { return pending.secondsLeft <= 0; });
    for (const SkillComponentRecord& record : due) loadComponent(record);
}

void SkillFrame::checkLoadComponent(const std::vector<ComponentFrameInfo>& components) {
    for (const auto& [componentId, delay] : components) {
        auto record = getSkillComponentEntityData(mOwner, componentId);
        if (!record) return;
        // Set when a projectile's frame is reached, even if its delay is still to run.
        if (!record->data.isEffect) *mIsDone = true;
        if (delay > 0) {
            mLoadData.push_back({delay, std::move(*record)});
        } else {
            loadComponent(*record);
        }
    }
}

void SkillFrame::loadComponent(const SkillComponentRecord& record) {
    const std::shared_ptr<Element> component = SkillComponent::create(mOwner.stage(), record);
    if (!component) return;
    mOwner.stage().addEntity(component);
    if (record.data.isEffect) mOwner.addEffect(*component);
}

}  // namespace game
