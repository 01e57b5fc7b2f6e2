/*
 * Shows one question and passes on at most one answer. Entering fills in the content and wires the
 * buttons; a tap or the delay running out ends in answer, which closes the box and then calls the
 * chosen callback. The manager holds the box in a slot of its own and not on the screen stack.
 */
#include "src/ui/stack/UIConfirm.h"

#include "engine/base/Errors.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

// The heading is the layout's own, whatever title a caller gives.
UIConfirm::UIConfirm(const std::string&, const ConfirmContent& content, Callback<> ok,
                     Callback<> cancel, const std::string& skipKey)
    : UIBase("res/ui/UIConfirm.json"),
      mContent(content),
      mOk(ok),
      mCancel(cancel),
      mSkipKey(skipKey) {}

void UIConfirm::close() {
    // Goes to the manager's question slots, since closeWithUI looks only on the stack. Neither
    // callback runs.
    the<UIMgr>().closeConfirm(this);
}

void UIConfirm::onEnter() {
    UIBase::onEnter();
    widget<CheckBox>("isShowCheckBox")->setSelected(false);
    whenTicked(*widget<CheckBox>("isShowCheckBox"));
    // Without a key the tick is hidden and stays cleared, so onConfirm can't store a skip under an
    // empty key.
    widget("isShowCheckBox")->setVisible(!mSkipKey.empty());
    widget("isShowText")->setVisible(!mSkipKey.empty());
    showContent();
    showButtons();
    // A yes that was given is watched at each update: once its owner has ended it turns false, and
    // the box closes unanswered. A box opened without one has nothing to watch and stays.
    if (mOk) {
        setUpdate([this](float) {
            if (!mOk) close();
        });
    }
    // Running out counts as a no, even when the cancel button is hidden. With 0 the box waits for
    // a tap.
    if (mContent.delayTime > 0) {
        runAction(act::sequence(act::wait(mContent.delayTime), act::call([this] { onCancel(); })));
    }
}

void UIConfirm::showContent() {
    const bool withItem = mContent.showType == ConfirmContent::ItemAndText;
    const bool textOnly = mContent.showType == ConfirmContent::TextOnly;
    widget("IconBg")->setVisible(withItem);
    widget("TextItemName")->setVisible(withItem);
    widget("TextContentWithImg")->setVisible(withItem);
    widget("TextContentWithoutImg")->setVisible(textOnly);
    if (withItem) {
        widget<Picture>("IconItem")->setPicture(mContent.imgItem.itemIcon);
        widget<Text>("TextItemName")->setText(mContent.imgItem.itemName);
        widget<Text>("TextContentWithImg")->setText(mContent.textContent);
    } else if (textOnly) {
        widget<Text>("TextContentWithoutImg")->setText(mContent.textContent);
    } else {
        check(mContent.userDefinedLayout != nullptr, "UIConfirm userDefinedLayout为nil");
        Node* own = root->add(mContent.userDefinedLayout, 10);
        own->setAnchor(mContent.userDefinedLayoutAnchorPoint);
        own->setPosition(mContent.userDefinedLayoutPosition);
    }
}

void UIConfirm::showButtons() {
    Widget* const confirm = widget("BtnConfirm");
    Widget* const cancel = widget("BtnCancel");
    setBtnState(confirm, mContent.isConfirmEnabled);
    setBtnState(cancel, mContent.isCancelEnabled);
    cancel->setVisible(mContent.isCancelEnabled);
    // A button alone stands in the middle.
    if (!mContent.isCancelEnabled) confirm->setX((confirm->x() + cancel->x()) / 2);
    addCallBackToGUIButton(confirm, callback<&UIConfirm::onConfirm>(this));
    addCallBackToGUIButton(cancel, callback<&UIConfirm::onCancel>(this));
}

// Only a yes may be repeated unasked, for it mostly costs something.
void UIConfirm::onConfirm() {
    if (widget<CheckBox>("isShowCheckBox")->isSelected()) the<UIMgr>().skipToday(mSkipKey);
    answer(mOk);
}

void UIConfirm::answer(const Callback<>& chosen) {
    // A closed box stays in the scene until the next step, so a second tap or the delay could
    // still arrive; the flag stops it.
    if (std::exchange(mAnswered, true)) return;
    // First, so that an error in the callback does not leave a box that nobody can answer.
    close();
    chosen();
}

}  // namespace game
