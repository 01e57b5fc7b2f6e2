#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Node.h"

namespace engine {
class Button;
class Widget;
}  // namespace engine

namespace game {

/// The fight buttons A, B and C, and the row of skills that they spell, each with its keys and
/// shaded while it cannot be used. A press is no skill yet: it waits here, the latest alone, until
/// the hero's combo has a use for it.
class ControllerButton : public engine::Node {
public:
    /// `btnLayer` says where everything stands. Touches count while `isActive` says so.
    ControllerButton(engine::Widget& btnLayer, std::function<bool()> isActive);

    /// The player has pressed that button of OPTIONTYPE, with a finger or a key.
    void buttonCallback(int tag);
    std::optional<int> getOptions(double seconds) const;
    void removeOptions() { optionList.reset(); }
    /// None for what is no fight button.
    engine::Widget* getButton(int tag) const;

    /// The row, with whatever lies on the keys now.
    void showSkills();
    /// A shade that runs off the skill in so many seconds, in place of any earlier one.
    void showSkillButtonCD(const std::string& skillId, double seconds);
    /// Shades the skills that cost more than this, and no others.
    void showEnergy(double energy);
    /// Shades all buttons and skills for as long as the hero can use none.
    void showSkillsBarred(bool areBarred);

private:
    /// Where a skill is shown, and what lies on it.
    struct Seat {
        engine::Point place;
        float width = 0;
        engine::Node* energyShade = nullptr;
        engine::Weak<engine::Node> sweep{};
    };

    void addButton(int tag, const std::string& letter);
    void addSkills();
    Seat seatOfButton(int tag) const;
    void addBar(const Seat& seat);
    void addSweep(const std::string& skillId, Seat& seat, double seconds);
    void cover(const Seat& seat, std::shared_ptr<engine::Node> shade);

    engine::Widget& mLayer;
    const std::function<bool()> mIsActive;
    std::optional<int> optionList;
    double mPressedAt = 0;
    /// By skill. The dash may have two: button C, and a place among the skills.
    std::multimap<std::string, Seat> mSeats;
    /// One over everything that can be pressed.
    std::vector<engine::Node*> mBars;
};

}  // namespace game
