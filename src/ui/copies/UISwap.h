#pragma once

#include <deque>

#include "src/ui/notices/FightUpEffect.h"
#include "src/ui/stack/UIBase.h"

namespace engine {
class ListView;
}

namespace game {

/// What a sweep has brought, a row for each run. The rows appear piece by piece, one after the
/// other, and the screen can be closed when the last has.
class UISwap : public UIBase {
public:
    /// A list of {goodsTable, exp, money, sp}.
    explicit UISwap(const engine::Value& runs) : mRuns(runs) {}

    /// The runs of another sweep, which get their screen when this one is closed.
    void showAfterwards(const engine::Value& runs) { mWaiting.push_back(runs); }

protected:
    void onEnter() override;

private:
    /// `row` counts from 0.
    void reveal(int row);
    void onRevealed(int row);
    void leave();

    const engine::Value mRuns;
    std::deque<engine::Value> mWaiting;
    engine::ListView* mList = nullptr;
    /// A new power is told when he has seen what has brought it.
    const FightUpEffect::Hold mHold = engine::the<FightUpEffect>().hold();
};

}  // namespace game
