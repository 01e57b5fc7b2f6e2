#pragma once

#include <memory>

#include "src/world/components/SkillComponent.h"

namespace game {

/// The part of a skill that is only there to be seen. It goes when its movement has ended; one that
/// loops goes when it has both looped once and come to the end of its way.
class Effect : public Element {
public:
    static std::shared_ptr<Effect> create(Stage& stage, const SkillComponentRecord& record);
    Effect(Stage& stage, SkillComponentRecord record);

    void animationCompleteEvent(const std::string& movement) override;
    void animationLoopCompleteEvent(const std::string& movement) override;

protected:
    void onEnter() override;

private:
    void moveEnd();
    void checkRemove();

    const SkillComponentRecord mRecord;
    bool mIsLoopComplete = false;
    bool mIsMoveComplete = false;
};

}  // namespace game
