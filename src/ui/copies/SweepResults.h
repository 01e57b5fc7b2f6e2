#pragma once

#include "src/net/Requests.h"

namespace game {

/// Sweeps copies, and shows what each sweep has brought, whichever screen has asked for it and
/// whether that is still open.
class SweepResults : public engine::Owner {
public:
    void registerMsg();
    /// Clears the copy so many times without a fight. False if nothing went out.
    bool sweep(int copyId, int runs, Requests::Answer answered);

private:
    void swapCallBack(const engine::Value& message);

    /// How many sweeps have not been told of.
    int mAwaited = 0;
    Requests mRequests;
};

}  // namespace game
