#pragma once

#include "src/ui/common/lists/RowList.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

/// Where members spend their contribution: the goods in two columns, and below them a row that
/// promises more at the guild's next level.
class UISociatyStore : public UIPanel {
public:
    void fetchGoods();

protected:
    void onEnter() override;

private:
    struct GuildStoreRow {
        int item_id = 0;
        std::int64_t price = 0;
        /// 0 for goods without a limit.
        int limit_num = 0;
        /// What is left of the limit.
        int total_num = 0;
    };

    void takeGoods(const engine::Value& store);
    void fillCell(engine::Widget& cell, std::size_t index);
    /// As they were when they were tapped: the list may have changed under the finger.
    void showGoods(std::size_t index, const GuildStoreRow& goods);
    void reqBuyItem(std::size_t index, int count);

    /// By their seats.
    std::vector<GuildStoreRow> storeItemTB;
    std::optional<RowList> mCells;
    int sociatyLv = 1;
    Countdown mNewDay;
};

}  // namespace game
