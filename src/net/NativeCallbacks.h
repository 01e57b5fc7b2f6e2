#pragma once

#include <string>

namespace game {

/// The login screen, as far as the phone's side has something to tell it.
class OperatorLogin {
public:
    virtual ~OperatorLogin() = default;
    virtual void updateAccountInfo(const std::string& platformId, const std::string& token,
                                   const std::string& uid, const std::string& username) = 0;
};

/// What the operator's code on the phone calls back, on the game's thread.
namespace NativeCallbacks {

/// The player has left through the operator's dialog.
void closeToGame();
/// Platform id, user id, token and account name, separated by commas; the name may be missing.
void platformLoginBack(const std::string& result);
void logout();

}  // namespace NativeCallbacks

}  // namespace game
