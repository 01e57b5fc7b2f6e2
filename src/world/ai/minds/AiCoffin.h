#pragma once

#include "src/world/ai/minds/AiMonster.h"

namespace game {

/// A monster that sleeps until somebody comes, and then calls one minion after the other, casting
/// its first skill each time, until it has called one more than its row's limit. They die with it.
class AiCoffin : public AiMonster {
public:
    /// A blow does not turn the role from now on.
    explicit AiCoffin(Role& monster);

protected:
    BTNode createAiTree() override;

private:
    void spawn(const CallAlways& call);

    int mCreatedMonsterNum = 0;
};

}  // namespace game
