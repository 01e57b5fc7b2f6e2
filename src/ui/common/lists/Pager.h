#pragma once

#include <functional>

#include "engine/widget/Widgets.h"

namespace game {

/// Two arrows and a label such as "2 / 5". An arrow that leads nowhere is dimmed. With a page view
/// it turns that and follows its swipes; without one it only counts, for screens that fill one page
/// anew.
class Pager : public engine::Owner {
public:
    /// Any of them may be missing.
    struct Controls {
        engine::Widget* previous = nullptr;
        engine::Widget* next = nullptr;
        engine::Text* label = nullptr;
        engine::PageView* view = nullptr;
    };

    /// `turned` hears of every other page that is shown, counted from 0.
    explicit Pager(const Controls& controls, std::function<void(int page)> turned = {});
    Pager(const Pager&) = delete;

    /// As many pages as so many things need, and at least one. Tells nobody.
    void setCount(std::size_t things, int perPage = 1);
    /// Or to the nearest page there is.
    void turnTo(int page);
    int page() const { return mPage; }

private:
    void take(int page);
    void show();

    const Controls mControls;
    const std::function<void(int)> mTurned;
    /// 0 until it is known.
    int mCount = 0;
    int mPage = 0;
};

/// Adds so many pages of empty cell buttons to `view`, spread evenly over it and filled row by row.
/// They are named "cell", tagged from 1 on, and handed back in that order.
std::vector<engine::Button*> addCellPages(engine::PageView& view, int pages, int rows, int columns,
                                          const std::function<void(int cell)>& tapped);

}  // namespace game
