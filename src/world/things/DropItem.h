#pragma once

#include <memory>
#include <optional>

#include "src/world/components/RotateFollowAction.h"
#include "src/world/entity/Entity.h"
#include "src/world/things/Loot.h"

namespace game {

struct DropRecord {
    Loot loot;
    /// Who has dropped it, and where he stands.
    std::string dropMeEntityId;
    engine::Point position;
};

enum class DropItemState { dropping, stand, get };

/// Loot on the ground. It falls, lies there, and is taken once: by the hero coming near, by his
/// leaving or winning, or just a while after it has landed. Its row says which of these take it,
/// and how it goes then.
class DropItem : public Entity {
public:
    static std::shared_ptr<DropItem> create(Stage& stage, const DropRecord& record);
    DropItem(Stage& stage, const DropRecord& record);

    const Loot& loot() const { return mLoot; }
    DropItemState dropState() const { return mState; }
    /// That one is near enough. What is still falling is not taken.
    void onPlayerPickUp(const Entity& picker);

    void onAfterEnter() override;
    Moved update(float seconds) override;
    void onWillRemove() override;
    void setAllVisible(bool isVisible) override;
    engine::Node* nameLabel() const override { return mName.get(); }

protected:
    void onEnter() override;
    void onExit() override;

private:
    const DropItemBehaviorRow& row() const { return *mLoot.behaviorData; }

    // Appearing
    void dressLook();
    void addIconAndName();
    std::shared_ptr<engine::Node> makeIcon();
    void fall();
    engine::Point withinReach(engine::Point place) const;
    void land();
    engine::Node* playOnce(const std::optional<ArmatureAction>& shine, engine::Node& parent,
                           engine::Point place) const;

    // Being taken
    void onPlayerEnterDoor();
    void take(int behavior, const Entity* picker);
    void playGetBehaviorByType(int behavior);
    void behaviorRemove();
    void behaviorJump();
    void behaviorFlyToPlayerIcon();
    void flyLookTo(const engine::Rect& portrait);
    void arriveAtPortrait();
    void behaviorFlyToPlayer();
    void takeOff(std::function<void()> fly);
    void onDropItemGet();
    void playPickerShineAndChangeColor();

    const Loot mLoot;
    const std::string mDropMeEntityId;
    DropItemState mState = DropItemState::dropping;
    std::string mPickerEntityId;
    engine::Weak<engine::Node> mBehind;
    engine::Weak<engine::Node> mName;
    bool mIsPartOfDropper = false;
    std::optional<RotateFollowAction> mHoming;
    std::optional<engine::Point> mLastLookPosition;
};

}  // namespace game
