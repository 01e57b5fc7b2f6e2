#pragma once

#include <optional>

#include "src/state/role/DTRole.h"
#include "src/ui/common/lists/WornSlots.h"
#include "src/ui/common/motion/FigurePreview.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The character sheet: who a role is, what it wears and what that comes to. The own sheet follows
/// the caches and lets a piece be taken off. Another player's shows him as the server described him
/// when it was opened, and nothing that happens to the own role touches it.
class UIRole : public UIBase {
public:
    /// {playerId}: the one that `DTRole` has last asked about. Left out, the own role.
    explicit UIRole(const engine::Value& arguments = {});

protected:
    void onEnter() override;

private:
    const RoleRecord& shownRole() const;
    void updateLabel();
    void onRoleChanged();
    void showExperience();
    void showAttributes();
    void setUpDetails();
    void onBodySlot(int slot);
    void updateFighting() { updateLabel(); }

    /// None on the own sheet.
    std::optional<OtherPlayer> mOther;
    std::optional<WornSlots> mWorn;
    std::optional<FigurePreview> mHero;
};

}  // namespace game
