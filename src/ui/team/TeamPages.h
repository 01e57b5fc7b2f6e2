#pragma once

#include <functional>
#include <memory>

#include "engine/widget/Widgets.h"

namespace game {

/// Pages of two rows of cells, which are swiped, and a label such as "1/2".
class TeamPages : public engine::Owner {
public:
    /// `turned` hears of the page, counted from 1, and of how many there are.
    TeamPages(engine::PageView& view, engine::Text& label, int columns,
              std::function<void(int page, int count)> turned = {});
    TeamPages(const TeamPages&) = delete;

    /// Empty pages for so many cells, in place of all others.
    void makeRoomFor(int cells);
    /// Into that place, counted from 0 and row by row.
    void put(int index, std::shared_ptr<engine::Widget> cell);

private:
    void showPage(int index);

    engine::PageView& mView;
    engine::Text& mLabel;
    const int mColumns;
    const std::function<void(int, int)> mTurned;
};

}  // namespace game
