#pragma once

#include <string>

namespace game {

class Actor;

/// Plays a skill in an armature of its own, which stands in for the actor's hidden body: its boxes
/// strike, its frames are heard, and its end is the end of the skill.
class SkillArmature {
public:
    explicit SkillArmature(Actor& actor) : mActor(actor) {}

    /// In place of any that is there. False, and the body stays, when it cannot play that movement.
    bool createArmature(const std::string& armatureId, const std::string& movement);
    void destroyArmature();
    void showOriginArmature() { showBody(true); }

    /// Both are empty while there is none.
    const std::string& armatureRes() const { return mArmatureRes; }
    const std::string& action() const { return mAction; }

private:
    void showBody(bool isShown);
    void initAnimationEvent();

    Actor& mActor;
    std::string mArmatureRes;
    std::string mAction;
};

}  // namespace game
