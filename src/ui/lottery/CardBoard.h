#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/widget/Widgets.h"
#include "src/ui/lottery/TurnCardEntry.h"

namespace game {

/// The six cards on their table, and how they move. A fresh board lies open in any order until it
/// is tapped; then it is shuffled. That only looks random: afterwards each card lies in its own
/// place, where the server has it.
class CardBoard : public engine::Owner {
public:
    static constexpr int Cards = 6;
    static constexpr double FlipSeconds = 0.6;

    /// `picked` hears of a tap on a card's back, with its index from 0.
    CardBoard(const engine::Widget& root, std::function<void(int index)> picked);
    CardBoard(const CardBoard&) = delete;

    /// These in place of all others, wherever those were on their way.
    void deal(std::vector<TurnCardEntry> cards);
    /// Turns that card face up and gives it; none when there is no such card.
    std::optional<TurnCardEntry> turn(int index);

private:
    struct Faces {
        engine::Widget* back;
        engine::Widget* front;
    };

    engine::Point pointOf(int index) const;
    Faces makeFaces(int index);
    void layOpen();
    void shuffle();
    void showHint();

    engine::Widget& mPanel;
    const engine::Widget& mBack;
    const engine::Widget& mFront;
    engine::Text& mHint;
    const std::function<void(int)> mPicked;
    std::vector<TurnCardEntry> cards;
    std::vector<Faces> mFaces;
    bool mIsOpen = false;
};

}  // namespace game
