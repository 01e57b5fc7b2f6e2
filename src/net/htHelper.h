#pragma once

#include <string>
#include <string_view>

#include "engine/base/Callback.h"

namespace engine {
struct HttpAnswer;
}

namespace game {

/// Reports to the operator's back office: how far a device has come on its way into the game, and
/// the errors of the program. Nothing waits for them, and a lost one changes nothing. Without a
/// back office in the configuration there are none.
class htHelper : public engine::Owner {
public:
    /// Reports a `LoginStep`, again at every occurrence until the back office has acknowledged it
    /// or a later one; after the last step a device reports nothing more.
    void sendLoginStepLog(int step);
    void sendErrorLog(std::string_view error);
    /// Reports how far the update of a device that stood at `version` has come.
    void sendUpdateLog(std::string_view version, int step);

private:
    void onStepAnswer(const engine::HttpAnswer& answer);

    /// The step that the next acknowledgement stands for.
    int mStep = 1;
};

/// The reverse of `engine::encodeQuery`, except that a plus sign stays one.
std::string decodeURI(std::string_view text);

}  // namespace game
