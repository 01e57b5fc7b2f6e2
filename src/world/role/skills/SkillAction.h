#pragma once

#include <optional>

namespace game {

class Actor;
struct MoveData;
struct SkilldataRow;

/// The two ends of a skill. A skill that is interrupted has no end: nothing follows it, and nobody
/// is told.
class SkillAction {
public:
    explicit SkillAction(Actor& actor) : mActor(actor) {}

    /// The actor is in the skill already and plays it: this adds its way, its buffs and its sound.
    void skillStart(const std::optional<MoveData>& move);
    /// Starts the first of these that can: the next part, the follow-up that the row chooses, the
    /// waiting press. Otherwise the actor recovers, and `fight::SkillEnded` is pushed.
    void skillEnd();
    /// Ends the running skill then, however far its movement is. Without a time it ends with that.
    void endAfter(std::optional<double> seconds);

private:
    void recover(const SkilldataRow& skill);

    Actor& mActor;
};

}  // namespace game
