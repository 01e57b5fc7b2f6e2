#pragma once

#include "src/base/Tips.h"

namespace game {

class UITips;

/// Puts floating notices on the running scene. A notice without a scene to show it is dropped.
class TipsMgr : public Tips {
public:
    /// Has every scene get a layer for them, and serves the floors below from now on.
    void init();

    void showRoleTips(const std::vector<TipLine>& notice, double seconds = 1) override;
    void showObtainItemTips(const std::vector<TipLine>& notice, double seconds = 1) override;
    void showPressTip(const std::string& reason) override;

private:
    UITips* getTipsLayer() const;
};

}  // namespace game
