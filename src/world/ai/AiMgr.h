#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/scene/Scheduler.h"
#include "src/world/role/Minds.h"

namespace game {

class AiEntity;
class Entity;
class Stage;
struct NotifyEvent;

/// Keeps one mind for each role that nobody steers, and lets it think: about three times a second,
/// and at once when its role is hit or has finished a skill or a walk. It forgets the dead, and
/// takes them out of the thoughts of the others.
///
/// A map scene destroys and starts it. Whoever wants quiet in between takes a `hold`.
class AiMgr : public Minds, public engine::Owner {
public:
    AiMgr();
    ~AiMgr() override;

    /// Does nothing when it is started already.
    void start();
    /// Stops, and forgets all minds and all holds.
    void destroy();
    /// Ends the regular thinking. A role that is hit, or ends a skill or a walk, still thinks once.
    [[nodiscard]] Hold hold() override;
    bool isStarted() const { return mTick.isRunning(); }
    /// Started, and held by nobody.
    bool getRunState() const { return isStarted() && mHold.expired(); }

    /// A row that makes no mind is complained of, and its monster stands still.
    void bindMonster(Monster& monster) override;
    void bindClone(Player& clone, std::vector<std::string> skillIds, int difficulty) override;
    bool isFighting(const Entity& role) const override;
    /// Lets the own hero fight by himself, with his normal attacks and the skills on his buttons;
    /// `setAiValid` switches it off and on. False when he is not on that stage.
    bool bindingAiToPlayer(Stage& stage);
    /// Lets the arena's rival fight, with full energy, his normal attacks and his skills.
    void bindingAiToRival(Player& rival);
    /// The same for another player of a shared fight, as far as he does so in his own client.
    void bindMate(Player& mate);
    /// Builds its tree. A second mind for the same role is refused.
    void add(std::shared_ptr<AiEntity> mind);
    void unbindingAiByRole(const Entity* role);
    /// None for a role without one.
    std::shared_ptr<AiEntity> find(const std::string& entityId) const;

private:
    void update();
    void forget(const std::string& entityId);

    void roleDie(const NotifyEvent& event);
    void onRoleNeedUpdate(const NotifyEvent& event);
    void onRoleBehit(const NotifyEvent& event);

    /// In the order in which they came, so that a seeded fight is the same each time.
    std::vector<std::shared_ptr<AiEntity>> mMinds;
    std::unordered_map<std::string, std::shared_ptr<AiEntity>> mByEntityId;
    engine::Timer mTick;
    std::weak_ptr<void> mHold;
};

}  // namespace game
