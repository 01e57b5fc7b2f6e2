#pragma once

#include <optional>

#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The arena's ladder by itself, from `rank` of `DTPVP`. Nothing fills that or opens this at
/// present: the arena leads to its tab of `UIRanking`.
class UIPVPRank : public UIBase {
protected:
    void onEnter() override;
    void dealloc() override;

private:
    std::optional<RowList> mRows;
};

}  // namespace game
