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
/// the fights want the ids of what those skills do, and how hard a level hits. Nothing is stored
/// before the server's layout has come, or a skill that was learned meanwhile would wipe it out.
class CacheSkillQuickSet : public engine::Owner {
public:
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
    /// Whether the layout is the server's or the player's. Only then is it worth storing.
    bool isLayoutKnown() const { return mIsLayoutKnown; }
    /// Stores the layout on the server. Each call does, also while another is unanswered.
    void saveSkillQuickKey(const Seats& seats);
    /// A skill was learned or raised to this row: it takes the seat of its class or a new one.
    void setSkillPostion(int row);

    const DataSeats& getSkillDataQuickPositon() const { return mDataSeats; }
    const std::vector<std::string>& getNormalSkill() const { return mDataSeats.normal; }
    /// The normal skills up to the first empty seat.
    std::vector<std::string> getSeatedSkills() const;
    /// The normal seat of that skill, from 1.
    std::optional<int> getSkillIndex(const std::string& skillDataId) const;
    /// Skill to what its level adds to the damage. Skills that lost their seat stay in it.
    const std::map<std::string, HurtFactor>& getSkillLevelHurtRatio() const { return mHurtFactors; }

private:
    void GetSkillQuickKeyCallBack(const engine::Value& message);
    static void recvSaved(const engine::Value& message);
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
    int mUnansweredSaves = 0;
    Seats mLastSaved;
    /// What was learned before the layout came.
    std::vector<int> mWaiting;
};

}  // namespace game
