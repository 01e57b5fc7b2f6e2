#pragma once

#include <vector>

#include "src/ui/stack/UIBase.h"

namespace game {

struct WorldEventRow;

/// The world events of this round, those not yet tried first, and of one of them what it asks and
/// what it brings. Whether it may be started is for the server to say.
class UIWorldEvent : public UIBase {
public:
    enum State { Untried = 0, Succeeded = 1, Failed = 2 };
    struct Entry {
        int id = 0;
        int state = Untried;
    };

protected:
    void onEnter() override;

private:
    void recvWorldEventData(const engine::Value& answer);
    /// `index` counts from 0.
    void select(int index);
    void showRewards(const WorldEventRow& event);
    void showDrops(const WorldEventRow& event);

    std::vector<Entry> mShown;
    int mSelected = 0;
};

}  // namespace game
