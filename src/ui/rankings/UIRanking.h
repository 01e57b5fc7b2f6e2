#pragma once

#include <optional>

#include "src/state/challenges/RankLists.h"
#include "src/ui/common/lists/Pager.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The fifty best by level, by power and in the arena. The tab that was asked for is shown when its
/// list has come. The pager counts the whole list by sixes, but every page shows the same rows.
class UIRanking : public UIBase {
public:
    /// The number of a `RankType`; the levels without one.
    explicit UIRanking(const engine::Value& type);

protected:
    void onEnter() override;

private:
    void onRankList(const NotifyEvent& type);
    void showRankInfo(RankType type);
    void updateRankInfo();

    const RankType rankType;
    RankLists::Ranking curRankInfo;
    std::optional<TabGroup> mTabs;
    std::optional<RowList> mRows;
    std::optional<Pager> mPager;
};

}  // namespace game
