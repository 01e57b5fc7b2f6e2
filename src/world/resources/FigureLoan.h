#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Callback.h"

namespace game {

/// Figures that a screen or a cut-scene needs only while it lasts. They load in the background and
/// go with the loan, also those that are still on their way; what the scene or another loan holds
/// stays.
class FigureLoan : public engine::Owner {
public:
    FigureLoan() = default;
    FigureLoan(const FigureLoan&) = delete;
    ~FigureLoan();

    /// `ready` is called when these and all earlier ones are there: at once if they are, never
    /// after the loan has ended. An id that no table lists is passed over.
    void borrow(const std::vector<std::string>& armatureIds, std::function<void()> ready);

private:
    void arrive();

    std::set<std::string> mFiles;
    int mOnTheirWay = 0;
    std::vector<std::function<void()>> mWaiting;
};

}  // namespace game
