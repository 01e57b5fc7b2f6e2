#pragma once

#include <optional>
#include <string>

namespace game {

class Actor;

/// Turns the hero's presses of A, B and C into skills. Idle, a button starts its default skill;
/// during a skill and shortly after it, the one that the skill's row names for that button. A press
/// that cannot start its skill waits in the HUD and is tried again at "hitback" and at the end.
/// Ids are empty for none.
class SkillOption {
public:
    explicit SkillOption(Actor& actor) : mActor(actor) {}

    /// The skill that the waiting press has started, which is then used up. One that was made
    /// longer ago than so many seconds is forgotten: by then he means something else. Only an
    /// ultimate outlasts the skill before it.
    std::optional<std::string> turnToSkillWithOptionList(double seconds = LongestBlow);
    /// Does what was pressed just before he could: at the end of a stagger, of getting up or of a
    /// skill's rest.
    void update() { turnToSkillWithOptionList(LongestForesight); }
    /// What a button, one of OPTIONTYPE, means at this moment.
    std::string getSkillIdWithOption(int option) const;
    /// Whether it is one of the plain attacks, which need no seat on a button.
    bool isNormal(const std::string& skillId) const;

    /// The combo waits as long as the ending skill's row says.
    void recordViscousSkillWhenSkillEnd();
    void cleanViscouseSkillData() { mViscous.reset(); }
    /// The skill that has ended, while the combo still waits.
    std::string getViscousSkillId() const;

private:
    /// From the press to the "hitback" of the slowest that belongs into a combo.
    static constexpr double LongestBlow = 0.8;
    static constexpr double LongestForesight = 0.3;
    /// All parts of the skill that an ultimate follows.
    static constexpr double LongestSkill = 3;

    struct Viscous {
        std::string skillId;
        double until;
    };

    std::string getSkillIdWithOnlyOption(int option) const;
    std::string getNextSkillId(const std::string& skillId, int option) const;
    /// Neither at rest nor too dear.
    bool isReady(const std::string& skillId) const;

    Actor& mActor;
    std::optional<Viscous> mViscous;
};

}  // namespace game
