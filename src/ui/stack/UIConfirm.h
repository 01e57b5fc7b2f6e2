#pragma once

#include "src/base/Screens.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The one question box: a text, an item or the caller's own node, yes and no, and a tick with
/// which the player stops later askings. It answers once, and closes itself and no other, also when
/// whoever would hear the yes has ended. Opened through `openConfirm` of `UIMgr`.
class UIConfirm : public UIBase {
public:
    UIConfirm(const std::string& title, const ConfirmContent& content, engine::Callback<> ok,
              engine::Callback<> cancel, const std::string& skipKey);

    /// Without an answer.
    void close() override;

protected:
    void onEnter() override;

private:
    void showContent();
    void showButtons();
    void onConfirm();
    void onCancel() { answer(mCancel); }
    void answer(const engine::Callback<>& chosen);

    const ConfirmContent mContent;
    const engine::Callback<> mOk;
    const engine::Callback<> mCancel;
    const std::string mSkipKey;
    bool mAnswered = false;
};

}  // namespace game
