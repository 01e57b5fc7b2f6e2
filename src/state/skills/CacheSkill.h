#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "engine/scene/Scheduler.h"
#include "src/net/Requests.h"

namespace game {

struct NotifyEvent;

/// The skills that the role has learned. The skill book has a row for each level of a skill: the
/// skill's class, which ends in 00, and the level. What is newly learned goes to a fight button at
/// once, or waits until the player has read about it in town.
class CacheSkill : public engine::Owner {
public:
    /// The event after skills were learned or raised: the levels of all classes.
    static constexpr const char* RAISED = "onSkillUpdate";
    /// The event while new skills wait to be read about, once the notice of them is open.
    static constexpr const char* LEARNED = "ActivateSkill";

    /// How far the role is with a skill: its row and level. The first row and 0 before it is
    /// learned.
    struct SkillLevel {
        int row = 0;
        int level = 0;

        bool operator==(const SkillLevel&) const = default;
    };
    /// Whether a skill is of the kind that was asked for, and the id of what it does.
    struct Kind {
        bool isSo = false;
        std::string skillDataID;

        bool operator==(const Kind&) const = default;
    };
    /// Row to level, which is 0 for a skill that the role may learn now.
    using RemindList = std::map<int, int>;

    void registerMsg();
    void init();
    void cleanData() { init(); }

    /// Buys the next level. Its price is known when the level before has come, so nothing is bought
    /// while that is under way.
    void UpgradeSkillData(int skillClass);

    /// Class to level.
    const std::map<int, int>& getAllSkillData() const { return mLevels; }
    /// What the player has yet to read about. The notice that shows it takes out what was read, and
    /// may do so when a later login has long begun another list.
    std::shared_ptr<RemindList> getActiveSkillList() const { return mRemindList; }

    SkillLevel getSkillLevelID(int skillClass) const;
    /// Whether level, money, true qi and things suffice for the next level.
    bool isSkillCanUpgrade(const SkillLevel& skill) const;
    bool isHaveSkillCanUpgrade() const;
    /// The classes that the role's profession can learn.
    static std::vector<int> getPlayerSkillTable();

    /// Takes a class or a row.
    static bool isCounterattack(int id);
    static Kind isPassiveSkill(int row, bool onlyPermanent = false);
    static Kind isInitiativeSkill(int row, bool orUltimate = false);
    /// The first row of the n-th active skill in the order of learning.
    static std::optional<int> getSkillIdByOrder(int n);
    /// 1 for a skill that is not learned or not known.
    int getSkillLevelBySkillDataId(const std::string& skillDataId) const;

private:
    void GetSkillListCallBack(const engine::Value& message);
    void ActivateSkillCallBack(const engine::Value& message);
    void recvUpgrade(const engine::Value& message);
    void onLevelUp(const NotifyEvent& event);
    /// Keeps the levels that a message names, class to level, and tells of them. The rows that they
    /// stand for.
    std::vector<int> take(const engine::Value& levels);
    void startReminding();
    void remind();

    Requests mRequests;
    std::map<int, int> mLevels;
    std::shared_ptr<RemindList> mRemindList = std::make_shared<RemindList>();
    engine::Timer mRemindPopper;
};

}  // namespace game
