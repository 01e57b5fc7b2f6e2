#pragma once

#include <functional>
#include <string>

#include "engine/widget/EditBox.h"
#include "engine/widget/Widgets.h"

namespace game {

/// Lets the player type his account where no operator gives him one. The layout's text stays the
/// place where the account stands; this box over it is only there to write in. Typing begins a new
/// account, and a second tap goes on with the one that stands there.
class AccountBox : public engine::EditBox {
public:
    /// To be added beside `account`, which at first shows the one typed or let in last. `onBegun`
    /// hears when he begins to write.
    AccountBox(engine::Text& account, engine::Size size, std::function<void()> onBegun);

    /// The next start of the game begins with that one.
    static void remember(const std::string& account);

private:
    void onAccountEdited(engine::EditEvent event);
    void showAccount(const std::string& account);

    engine::Text& mAccount;
    std::function<void()> mOnBegun;
};

}  // namespace game
