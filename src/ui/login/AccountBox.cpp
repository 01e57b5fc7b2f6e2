/*
 * Lays an input box over the layout's account text and moves the account between the two. When
 * writing begins, the box takes the text over and hides it; Return gives it back and notes the
 * account in LoginFlags, where a later box finds it. What remember wrote to Storage serves as long
 * as LoginFlags has none.
 */
#include "src/ui/login/AccountBox.h"

#include <utility>

#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/file/Storage.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/stack/LoginFlags.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* AccountKey = "accountData";

}  // namespace

AccountBox::AccountBox(Text& account, Size size, std::function<void()> onBegun)
    : EditBox(size), mAccount(account), mOnBegun(std::move(onBegun)) {
    setName("EditAccount");
    setAnchor({0.5f, 0.5f});
    setPosition(account.position());
    setFontSize(account.fontSize());
    setAlign(HorizontalAlign::Center);
    setEditListener([this](EditBox&, EditEvent event) { onAccountEdited(event); });

    const auto stored = readJson(the<Storage>().text(AccountKey));
    const std::string& typed = the<LoginFlags>().account;
    showAccount(typed.empty() && stored ? (*stored)["lastLoginUser"].text() : typed);
}

void AccountBox::remember(const std::string& account) {
    the<Storage>().set(AccountKey, writeJson(Value::table({{"lastLoginUser", account}})));
    the<Storage>().flush();
}

void AccountBox::onAccountEdited(EditEvent event) {
    if (event == EditEvent::Began) {
        setText(mAccount.text());
        selectAll();
        mAccount.setVisible(false);
        mOnBegun();
    } else if (event == EditEvent::Return) {
        mAccount.setVisible(true);
        showAccount(text());
        the<LoginFlags>().account = text();
        // Emptied last, after its text has been copied, so that the box does not draw the account
        // over the text below it.
        setText("");
    }
}

void AccountBox::showAccount(const std::string& account) {
    constexpr float Usual = 24, InTwoLines = 17;
    // Measured on a throwaway label at size 24: in a field 200 wide, a text of 200 keeps that size
    // and one of 201 gets 17.
    const float width = createLabel(account, Usual)->contentSize().width;
    mAccount.setFontSize(width <= mAccount.contentSize().width ? Usual : InTwoLines);
    mAccount.setText(account);
    setPlaceholder(account.empty() ? "点此输入账号" : "");
}

}  // namespace game
