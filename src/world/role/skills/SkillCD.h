#pragma once

#include <map>
#include <optional>
#include <string>

namespace game {

class Actor;

/// How long an actor's skills still have to rest. The hero's are shown on his buttons.
class SkillCD {
public:
    explicit SkillCD(Actor& actor) : mActor(actor) {}

    /// Lets the skill rest for `seconds`, or else for its row's time and the actor's `cooldown`. A
    /// rest that is under way stays as it is, unless forced.
    void setCD(const std::string& skillId, bool isForced = false,
               std::optional<double> seconds = {});
    bool isCD(const std::string& skillId) const { return mCds.contains(skillId); }
    double getCD(const std::string& skillId) const;
    void update(double seconds);
    /// Every rest ends with the next step.
    void refreshSkill();

private:
    void start(const std::string& skillId, double seconds, bool isForced);

    Actor& mActor;
    std::map<std::string, double> mCds;
};

}  // namespace game
