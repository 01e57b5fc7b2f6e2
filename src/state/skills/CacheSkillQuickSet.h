#pragma once

#include <array>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// What lies on the fight buttons.
template <class Skill>
struct SkillSeats {
    std::vector<Skill> normal;
    std::array<Skill, 3> ultimate{};
    std::array<Skill, 6> assist{};

    bool operator==(const SkillSeats&) const = default;
};

/// Which skill lies on which fight button. The server keeps the layout, by rows of the skill book;
/// the fights want the ids of what those skills do, and how hard a level hits. A layout may lack
/// skills, or hold older levels, or never come: every skill that the role has learned has a seat
/// all the same, and the level that `CacheSkill` knows of.
class CacheSkillQuickSet : public engine::Owner {
public:
    /// The event when other skills lie on the normal keys, or elsewhere.
    static constexpr const char* CHANGED = "onSkillSeatsChanged";

    /// Rows of the skill book; 0 for an empty seat.
    using Seats = SkillSeats<int>;
    /// Ids of skills; "0" for an empty seat.
    using DataSeats = SkillSeats<std::string>;
    struct HurtFactor {
        double hurtRatio = 1;
        double fixedHurt = 1;

        bool operator==(const HurtFactor&) const = default;
    };

    CacheSkillQuickSet() { init(); }
    void registerMsg();
    void init();
    void cleanData() { init(); }

    const Seats& getSkillQuickPositon() const { return mSeats; }
    /// The player's own arrangement. It is not stored yet.
    void setSkillQuickPositon(const Seats& seats);
    /// Whether the layout is the server's or the player's. Only then is it worth storing: one that
    /// the client has made up would wipe out what the server has yet to tell.
    bool isLayoutKnown() const { return mIsLayoutKnown; }
    /// Stores the layout on the server. Each call does, also while another is unanswered.
    void saveSkillQuickKey(const Seats& seats);
    /// The skill takes the seat of its class, else the first empty one, else a new one, and the
    /// layout is stored.
    void setSkillPostion(int row);
    /// The same for all that the role has learned. Nothing is stored.
    void seatLearned();

    const DataSeats& getSkillDataQuickPositon() const { return mDataSeats; }
    const std::vector<std::string>& getNormalSkill() const { return mDataSeats.normal; }
    /// The normal seat of that skill, from 1.
    std::optional<int> getSkillIndex(const std::string& skillDataId) const;
    /// Skill to what its level adds to the damage. Skills that lost their seat stay in it.
    const std::map<std::string, HurtFactor>& getSkillLevelHurtRatio() const { return mHurtFactors; }

private:
    void GetSkillQuickKeyCallBack(const engine::Value& message);
    /// Changes the layout alone.
    void seat(int row);
    /// Brings what the fights read in line with the layout.
    void updateData();
    std::string dataOf(int row);

    Seats mSeats;
    /// The rows that the server has written as text.
    std::set<int> mRowsAsText;
    DataSeats mDataSeats;
    std::map<std::string, HurtFactor> mHurtFactors;
    bool mIsLayoutKnown = false;
};

}  // namespace game
