#pragma once

#include "src/ui/stack/LifePoints.h"

namespace game {

/// The order in which the game's managers and caches begin and end. Nothing else lays down an
/// order: whoever adds a manager adds its line here.
class GameMain : public LifePoints {
public:
    /// Once, when the resources are up to date: tables, managers, the login screen.
    void enterGameMain();

    /// The same without the login screen.
    void initMgrOnce();
    void initMgrWithLoginOnce() override;
    void initMgrWithLoginEveryTime() override;
    void deallocMgrWithLogin() override;
};

}  // namespace game
