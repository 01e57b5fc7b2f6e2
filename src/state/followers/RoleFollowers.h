#pragma once

#include "engine/base/Services.h"
#include "src/rules/growth/GrowthRecords.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

// Who has to hear of changes of the role, beside whoever subscribes to an event. The floors above
// provide them; a program without one of them does well too.

/// `if (auto* hud = follower<RoleHud>()) ...`
template <class Follower>
Follower* follower() {
    return engine::Services::has<Follower>() ? &engine::the<Follower>() : nullptr;
}

/// The player's figure in the running scene.
class CurrentPlayer {
public:
    virtual ~CurrentPlayer() = default;
    /// Recomputes its attributes, and the fight power, from everything that the caches hold.
    virtual void updateCurrentPlayerAttirubte() = 0;
    virtual void setHaloData(const HaloData& halo) = 0;
    virtual void setMountData(const MountData& mounts) = 0;
};
inline void updateCurrentPlayerAttirubte() {
    if (auto* player = follower<CurrentPlayer>()) player->updateCurrentPlayerAttirubte();
}

/// Shows by how much the fighting power has risen or fallen.
class PowerNotice {
public:
    virtual ~PowerNotice() = default;
    virtual void playFightUpEffect(std::int64_t before, std::int64_t now) = 0;
};

/// The currency bars of all open screens.
class CurrencyBars {
public:
    virtual ~CurrencyBars() = default;
    virtual void refreshUI() = 0;
};

/// What the heads-up display of the running scene shows of the role.
class RoleHud {
public:
    virtual ~RoleHud() = default;
    /// Level, money, energy, VIP, experience, and whether a skill can be raised.
    virtual void updateRole() = 0;
};

/// The guide for new players.
class LevelGuide {
public:
    virtual ~LevelGuide() = default;
    virtual void roleLevelChangeGuide(int level) = 0;
};

/// The buttons of the menu, which appear one by one.
class MenuIcons {
public:
    virtual ~MenuIcons() = default;
    /// The role has risen from one level to another, be it several at once.
    virtual void openIconByLevel(int before, int level) = 0;
    /// False while a button is about to appear or the guide holds the player's hand.
    virtual bool isCanOpenOtherUI() = 0;
};

/// The open role sheet, "UIRole".
class RoleScreen {
public:
    virtual ~RoleScreen() = default;
    virtual void updateImgBodyGrid(int slot, const ItemRecord& item) = 0;
    virtual void updateLabel() = 0;
};

}  // namespace game
