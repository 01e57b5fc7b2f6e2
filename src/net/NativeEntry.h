#pragma once

#include <functional>

namespace game {

/// The way in for the operator's code on the phone, which has threads of its own and knows neither
/// when the game begins nor when it ends. While this object stands, what is told runs on the game's
/// thread in its next step; before and after, nobody hears it.
class NativeEntry {
public:
    NativeEntry();
    ~NativeEntry();

    /// From any thread, at any time.
    static void tell(std::function<void()> news);
};

}  // namespace game
