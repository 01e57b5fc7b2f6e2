#pragma once

#include <optional>
#include <vector>

#include "src/rules/quests/QuestRules.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Tells what an opened package held. When the player has seen it, the things fly to the corner of
/// the screen.
class UIChestShow : public UIBase {
public:
    /// {package: its item id, items: {item id: count}}
    explicit UIChestShow(const engine::Value& arguments);

protected:
    void onEnter() override;

private:
    void flyOut() const;

    const int mPackage;
    std::vector<RewardPair> itemDataPool;
    std::optional<RowList> mCells;
};

}  // namespace game
