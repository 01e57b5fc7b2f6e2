#pragma once

#include <optional>

#include "src/rules/growth/GrowthRecords.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIBase.h"

namespace game {

struct MountRow;

/// The mounts of the role's profession: the selected one stands on the left, and on the right is
/// given stars or fed. Nothing is compared with the bag before it is asked for; the screen changes
/// when `UIMountMgr` has heard from the server.
class UIMount : public UIBase {
protected:
    void onEnter() override;

private:
    void setUpButtons();
    void setUpList();
    /// None for a profession without mounts.
    const MountRow* selectedMount() const;
    void updateMountData();

    /// All that is shown of the selected mount.
    void showSelected();
    void setLabel(const MountRecord& mount);
    void setStar(const MountRecord& mount);
    void setFeed(const MountRecord& mount);
    void setPanel(const std::string& picture);
    void setShowBtn(const MountRow& row, const MountRecord& mount);

    std::optional<RowList> mRows;
    /// Else the star panel is shown.
    bool mIsFeeding = false;
    std::string mShownPicture;
};

}  // namespace game
