#pragma once

#include <string>

#include "engine/base/Callback.h"

namespace game {

/// Asks the back office for the notice until one was shown or there was no answer; then no more
/// until the program starts again.
class UpdateNotice : public engine::Owner {
public:
    void isOpenUpdateNotice();

private:
    void onAnswer(const std::string& body);

    bool mAsking = true;
    /// Several logins may have asked before the first answer.
    bool mHasOpened = false;
};

}  // namespace game
