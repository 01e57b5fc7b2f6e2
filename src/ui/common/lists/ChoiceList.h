#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/widget/Button.h"
#include "engine/widget/ListView.h"

namespace game {

/// A short list of copies of a button, of which one is chosen: it is dimmed and shows its part
/// "chosen". Another tap on it does nothing, but the list can be dragged there. Cells that cannot be
/// chosen may stand among them. Long lists are `RowList`'s.
class ChoiceList : public engine::Owner {
public:
    /// `model` is hidden. With `idle`, the chosen cell is titled in white and the others in that.
    ChoiceList(engine::ListView& list, engine::Button& model, std::function<void(int)> chosen,
               std::optional<engine::Color> idle = {});
    ChoiceList(const ChoiceList&) = delete;

    /// Empty, and scrolled to its top.
    void clear();
    /// The next cell, for the caller to fill.
    engine::Button& add();
    /// The same for one that cannot be chosen and is not counted.
    engine::Button& addDeaf();

    /// As a tap on that cell does, counted from 0.
    void choose(int cell);
    /// Of those that can be chosen.
    int size() const { return static_cast<int>(mCells.size()); }

private:
    engine::ListView& mList;
    const engine::Button& mModel;
    const std::function<void(int)> mChosen;
    const std::optional<engine::Color> mIdle;
    std::vector<engine::Button*> mCells;
};

}  // namespace game
