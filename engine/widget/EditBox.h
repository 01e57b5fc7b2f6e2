#pragma once

#include "engine/input/Keys.h"
#include "engine/text/EditedText.h"
#include "engine/text/TextLines.h"
#include "engine/widget/Picture.h"
#include "engine/widget/Text.h"

namespace engine {

/// What happens while somebody writes. Text is there to be read and set in each of them.
enum class EditEvent { Began, Changed, Inserted, Deleted, Ended, Return };

/// A line to write in, or several. Opens the phone's keyboard while it has the focus; keys and taps
/// move its caret and mark, as does the mouse when it is drawn over the text. What an input method is
/// composing stands there underlined, in the place of what is marked. Serves as the text field of
/// layouts too. Every change comes as Inserted or Deleted and then as Changed.
/// Writing ends with Ended and Return, whether it was confirmed or the player touched something
/// else; what is still being composed then belongs to the text, and in a line the blanks around it
/// do not.
///
/// Nothing of what somebody writes is cut off. A box with a limit counts while it is written in,
/// and what is too long stays there with its count in red: whoever wants the text asks `isTooLong`.
class EditBox : public Widget, public TextNode, public Keys::Writer {
public:
    using EditListener = std::function<void(EditBox&, EditEvent)>;
    /// How long a text is.
    using Measure = std::function<int(const std::string&)>;

    explicit EditBox(Size size = {}, const std::string& background = "");
    ~EditBox() override;

    /// Another text than before puts the caret at its end. Nothing comes back from before it, nor from
    /// before an empty one.
    void setText(const std::string& text) override;
    const std::string& text() const override { return mText.text(); }
    std::string shownText() const override;
    /// Whether nothing stands there, nor is being composed.
    bool isEmpty() const { return mText.size() + mComposed.size() == 0; }
    void setPlaceholder(const std::string& text, Color color = {150, 150, 150});
    void setFontSize(float size) { mShown.setFontSize(size); }
    void setTextColor(Color color) { mTextColor = color; }
    void setAlign(HorizontalAlign align) { mAlign = align; }
    /// 0 for no limit.
    void setMaxLength(int length) { mMaxLength = length; }
    /// By which the limit counts; by characters if none is set.
    void setMeasure(Measure measure) { mMeasure = std::move(measure); }
    int length() const;
    /// What keys take as one; characters if none is set.
    void setUnits(EditedText::Units units) { mText.setUnits(std::move(units)); }
    bool isTooLong() const { return mMaxLength > 0 && length() > mMaxLength; }
    /// Takes nothing but digits, and no more than the limit. Each tap marks them all.
    void setNumbersOnly(bool only) { mNumbersOnly = only; }
    /// The text begins in the upper left corner and wraps, and Enter breaks the line.
    void setMultiline(bool isMultiline) { mMultiline = isMultiline; }
    /// Beginning to write marks the text, since mostly another takes its place.
    void setSelecting(bool isSelecting) { mSelecting = isSelecting; }
    void setBackground(const std::string& path, const Rect& middle = {});
    void setEditListener(EditListener listener) { mEdited = std::move(listener); }
    /// Tab leads there while it is shown.
    void setNext(EditBox* next) { mNext = next; }
    /// Where a click belongs to the writing, as on a button that writes something, and does not end
    /// it.
    void setHelper(std::function<bool(Point)> isOnHelper) { mIsOnHelper = std::move(isOnHelper); }

    void beginWriting();
    void endWriting();
    bool isWriting() const;
    /// What is written next, now or later, takes the whole text's place, unless the caret moves or
    /// the writing ends before.
    void selectAll() { mText.markAll(); }

    void write(const std::string& text) override;
    void compose(const std::string& text, int caret) override;
    void edit(EditKey key, Held held) override;
    std::string marked() const override { return mText.marked(); }
    void leave() override { mIsLeft = true; }
    Rect caretBox() const override;
    void setContentSize(Size size) override;
    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<EditBox>(); }
    void onTouch(const Touch& touch, bool inside) override;
    void onExit() override;

private:
    void giveKeysBack();
    void dropOuterBlanks();
    void takeTap(const Touch& touch);
    void takeDrag(const Touch& touch);
    bool accepts(char32_t character) const;
    std::u32string accepted(const std::string& text) const;
    /// What is being composed becomes text, and the input method begins anew.
    void settle();
    void tellChange(EditEvent event);
    std::size_t placeAt(Point inScene) const;

    /// The text with what is being composed.
    std::u32string shownCharacters() const;
    std::size_t shownCaret() const;
    bool isCounting() const;
    std::string countText() const;
    /// What the count takes from the text's room.
    Size countRoom() const;
    float wrapWidth() const;
    TextLines lines() const;
    /// Scrolls until the caret is in sight. The upper left corner of the text then.
    Point followCaret(const TextLines& lines) const;
    /// Of the caret as it is drawn, in the box's own units.
    Rect caretIn(const TextLines& lines) const;
    /// What is marked, a line below what is being composed, and the caret.
    void drawWriting(Renderer& renderer, const TextLines& lines);
    void drawCount(Renderer& renderer);

    Picture mBackground;
    Text mShown;
    Text mCount;
    EditedText mText;
    std::string mPlaceholder;
    Color mPlaceholderColor{150, 150, 150};
    Color mTextColor;
    HorizontalAlign mAlign = HorizontalAlign::Left;
    int mMaxLength = 0;
    Measure mMeasure;
    bool mNumbersOnly = false;
    bool mMultiline = false;
    bool mSelecting = false;
    /// The player has been in another window since his last tap.
    bool mIsLeft = false;
    bool mIsDragged = false;
    /// Where the last tap was.
    Point mTapped;
    std::u32string mComposed;
    std::size_t mComposedCaret = 0;
    /// How much of the text has left the box, to the left or upwards.
    mutable float mScrolled = 0;
    /// Where the caret was drawn last, and since when; it blinks from then on.
    Rect mCaret;
    double mMovedAt = 0;
    EditListener mEdited;
    Weak<EditBox> mNext;
    std::function<bool(Point)> mIsOnHelper;
    /// Notices touches elsewhere while somebody writes.
    std::shared_ptr<TouchHandler> mElsewhere;
};

}  // namespace engine
