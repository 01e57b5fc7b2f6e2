/*
 * Lays out lottery cards as pairs of widgets, a back and a front at the same spot, of which one is
 * shown. deal() rebuilds the pairs from the entries and sets mIsOpen, which makeFaces() reads. On
 * an open board a tap on the panel runs shuffle(), which turns the backs up and sends each pair to
 * its own place. A tap on a back goes out through mPicked, and turn() then flips that card.
 */
#include "src/ui/lottery/CardBoard.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "engine/base/Random.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

constexpr int CardColumns = 3;
constexpr float CardGap = 30;
constexpr int FrontTags = 1000;
constexpr double HalfFlip = CardBoard::FlipSeconds / 2;
constexpr double DealSeconds = 0.5;

ActionPtr turnAway() {
    return act::sequence(act::scaleTo(HalfFlip, 0, 1), act::hide());
}

/// The other face of one that turns away.
ActionPtr turnUp() {
    // Narrows the hidden face to zero width while the other one turns away, so that it can widen
    // from there once shown: 0.3 s each of the 0.6 s flip.
    return act::sequence(act::scaleTo(HalfFlip, 0, 1), act::show(), act::scaleTo(HalfFlip, 1, 1));
}

}  // namespace

CardBoard::CardBoard(const Widget& root, std::function<void(int)> picked)
    : mPanel(*partOf(&root, "panel_card")),
      mBack(*partOf(&root, "card_img_back")),
      mFront(*partOf(&root, "card_img_front")),
      mHint(*partOf<Text>(&root, "panelText")),
      mPicked(std::move(picked)) {
    addCallBackToGUIButton(&mPanel, whileAlive(this, [this](Widget&) { shuffle(); }));
}

// The centre of the card's place. Index 0 to 2 give row 1 and 3 to 5 give row 0, so index 4 lies
// in column 1, row 0.
Point CardBoard::pointOf(int index) const {
    const Size card = mBack.contentSize();
    const auto column = static_cast<float>(index % CardColumns);
    const auto row = static_cast<float>((Cards - 1 - index) / CardColumns);
    return {column * (card.width + CardGap) + card.width / 2,
            row * (card.height + CardGap) + card.height / 2};
}

void CardBoard::deal(std::vector<TurnCardEntry> dealt) {
    cards = std::move(dealt);
    mPanel.removeAllChildren();
    mFaces.clear();
    // One turned card means a board already in play, whose other cards lie face down at once
    // without a shuffle. An empty board counts as closed too.
    mIsOpen = !cards.empty() && std::ranges::none_of(cards, &TurnCardEntry::isTurned);
    for (int index = 0; index < std::ssize(cards); ++index) mFaces.push_back(makeFaces(index));
    if (mIsOpen) layOpen();
    mPanel.setTouchEnabled(mIsOpen);
    showHint();
}

CardBoard::Faces CardBoard::makeFaces(int index) {
    const TurnCardEntry& card = cards[index];
    const bool isFaceUp = mIsOpen || card.isTurned;
    const auto lay = [&](const Widget& model, const char* name, int tag, bool isShown) {
        Widget* const face = mPanel.add(model.clone());
        face->setName(name);
        face->setTag(tag);
        face->setPosition(pointOf(index));
        face->setVisible(isShown);
        return face;
    };
    Widget* const back = lay(mBack, "cardBack", index + 1, !isFaceUp);
    back->setTouchEnabled(!isFaceUp);
    addCallBackToGUIButton(back, whileAlive(this, [this, index](Widget&) { mPicked(index); }));

    Widget* const front = lay(mFront, "cardFront", FrontTags + index + 1, isFaceUp);
    const TipLine words = card.words();
    setText(front, "itemNameAndCount", words.text, words.color);
    setPicture(front, "itemIcon", lotteryPictureOf(card.item_id));
    return {back, front};
}

void CardBoard::layOpen() {
    // Each pair draws a random place out of those left, so no two share one. There must be no more
    // cards than the six places.
    std::vector<int> free(Cards);
    std::iota(free.begin(), free.end(), 0);
    for (const auto& [back, front] : mFaces) {
        const auto place = free.begin() + the<Random>().whole(0, std::ssize(free) - 1);
        back->setPosition(pointOf(*place));
        front->setPosition(pointOf(*place));
        free.erase(place);
    }
}

void CardBoard::shuffle() {
    mIsOpen = false;
    mPanel.setTouchEnabled(false);
    showHint();
    const Point middle{mPanel.contentSize().width / 2, mPanel.contentSize().height / 2};
    for (int index = 0; index < std::ssize(mFaces); ++index) {
        const auto wander = [&] {
            return act::sequence(act::moveTo(DealSeconds, middle),
                                 act::moveTo(DealSeconds, pointOf(index)));
        };
        Widget* const back = mFaces[index].back;
        // The front waits out the second half of the back's flip, so both set off after 0.6 s and
        // the hidden front arrives with its back at 1.6 s.
        mFaces[index].front->runAction(act::sequence(turnAway(), act::wait(HalfFlip), wander()));
        back->runAction(
            act::sequence(turnUp(), wander(), act::call([back] { back->setTouchEnabled(true); })));
    }
}

std::optional<TurnCardEntry> CardBoard::turn(int index) {
    if (index >= std::ssize(cards)) return std::nullopt;
    cards[index].isTurned = true;
    // A back that takes taps lies face down and at rest, so it can flip.
    if (const auto [back, front] = mFaces[index]; back->isTouchEnabled()) {
        back->setTouchEnabled(false);
        back->runAction(turnAway());
        front->runAction(turnUp());
        showHint();
    } else {
        // New cards have come between the tap and its answer.
        deal(cards);
    }
    return cards[index];
}

void CardBoard::showHint() {
    // all_of is true for an empty board, so that one also asks for a refresh.
    const bool isSpent = std::ranges::all_of(cards, &TurnCardEntry::isTurned);
    mHint.setText(isSpent ? "没有牌可翻了! 请点击刷新按钮" : "请点击任意牌面洗牌");
    mHint.setVisible(isSpent || mIsOpen);
}

}  // namespace game
