#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// The four world bosses of the day, and the way to the one who can be fought. Whenever the server
/// tells of a change, the screen goes to the boss who matters most by then.
class UIWorldBoss : public UIBase {
protected:
    void onEnter() override;

private:
    void onBossesChanged();
    /// Nothing until the server has told how the bosses stand.
    void select(int boss);
    void join();
    void recvServerBack(const engine::Value& answer);

    /// From 1; 0 for none.
    int mSelected = 0;
};

}  // namespace game
