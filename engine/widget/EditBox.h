#pragma once

#include "engine/input/Keys.h"
#include "engine/widget/Picture.h"
#include "engine/widget/Text.h"

namespace engine {

/// What happens while somebody writes. Text is there to be read and set in each of them.
enum class EditEvent { Began, Changed, Inserted, Deleted, Ended, Return };

/// One line to write in. Opens the phone's keyboard while it has the focus. Serves as the text
/// field of layouts too. Every change comes as Inserted or Deleted and then as Changed. Writing
/// ends with Ended and Return, whether it was confirmed or the player touched something else.
class EditBox : public Widget, public TextNode, public Keys::Writer {
public:
    using EditListener = std::function<void(EditBox&, EditEvent)>;

    explicit EditBox(Size size = {}, const std::string& background = "");
    ~EditBox() override;

    void setText(const std::string& text) override;
    const std::string& text() const override { return mText; }
    std::string shownText() const override { return mText.empty() ? mPlaceholder : mText; }
    void setPlaceholder(const std::string& text, Color color = {150, 150, 150});
    void setFontSize(float size) { mShown.setFontSize(size); }
    void setTextColor(Color color) { mTextColor = color; }
    void setAlign(HorizontalAlign align) { mAlign = align; }
    /// In characters; 0 for no limit.
    void setMaxLength(int characters) { mMaxLength = characters; }
    void setNumbersOnly(bool only) { mNumbersOnly = only; }
    void setBackground(const std::string& path, const Rect& middle = {});
    void setEditListener(EditListener listener) { mEdited = std::move(listener); }

    void beginWriting();
    void endWriting();
    bool isWriting() const;

    void write(const std::string& text) override;
    void erase() override;
    void confirm() override;
    void setContentSize(Size size) override;
    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<EditBox>(); }
    void onTouch(const Touch& touch, bool inside) override;
    void onExit() override;

private:
    void giveKeysBack();

    Picture mBackground;
    Text mShown;
    std::string mText;
    std::string mPlaceholder;
    Color mPlaceholderColor{150, 150, 150};
    Color mTextColor;
    HorizontalAlign mAlign = HorizontalAlign::Left;
    int mMaxLength = 0;
    bool mNumbersOnly = false;
    EditListener mEdited;
    /// Notices touches elsewhere while somebody writes.
    std::shared_ptr<TouchHandler> mElsewhere;
};

}  // namespace engine
