#pragma once

#include <deque>

#include "src/base/Screens.h"
#include "src/net/Requests.h"

namespace game {

/// Sweeps copies, and shows what each sweep has brought where it was asked for. Whoever is elsewhere
/// by then is only told that it is done.
class SweepResults : public engine::Owner {
public:
    void registerMsg();
    /// Clears the copy so many times without a fight. False if nothing went out.
    bool sweep(int copyId, int runs, Requests::Answer answered);

private:
    void swapCallBack(const engine::Value& message);

    /// Where those sweeps were asked for that have not been told of.
    std::deque<Here> mAwaited;
    Requests mRequests;
};

}  // namespace game
