#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/widget/ListView.h"

namespace game {

/// Fills a list with copies of a row of the layout, one for each id. Only rows in sight exist: they
/// are made as they come near, so a list of a thousand opens as quickly as one of five. That is why
/// a row keeps nothing: `fill` writes all of it from its id, whenever it is asked to.
///
///     mFriends.emplace(*widget<ListView>("listView_friend"), *widget("item_friend"),
///                      [this](Widget& row, RowList::Id id, int index) { fillFriend(row, id); });
///     mFriends->whenSelected([this](RowList::Id id) { showMenu(id); }, "bg_select");
///     mFriends->show(ids);
///
/// The selection is an id too, and so outlasts scrolling and a new `show`. Rows of different sizes,
/// such as lines of chat, go into the `ListView` itself.
class RowList : public engine::Owner {
public:
    using Id = std::int64_t;
    /// `index` is the row's place in the list, from 0. Handlers that it gives to buttons capture
    /// the id: the index may mean another row by the time they run.
    using Fill = std::function<void(engine::Widget& row, Id id, int index)>;

    /// `model` is hidden, or gone if it stood in the list. With several `columns`, so many stand
    /// side by side in a list that runs down.
    RowList(engine::ListView& list, engine::Widget& model, Fill fill, int columns = 1);
    RowList(const RowList&) = delete;

    /// These rows in place of all others. The list stays where it was scrolled to; the selection
    /// ends if its id is not among them.
    void show(std::vector<Id> ids);
    /// Rows whose ids are 0, 1, 2 and so on: for lists that are only ever replaced whole.
    void showCount(std::size_t count);
    /// Fills the same rows anew. Under a finger, this and `show` wait until it is lifted.
    void refresh();
    const std::vector<Id>& ids() const { return mIds; }

    /// A tap on a row selects it and tells `selected`. The row's part named `highlight` is shown
    /// while it is selected.
    void whenSelected(std::function<void(Id)> selected, std::string highlight = "chosen");
    /// Tells nobody. An id that is not listed selects none.
    void select(std::optional<Id> id);
    std::optional<Id> selected() const { return mSelected; }

    /// That row as near to the list's beginning as it can be.
    void scrollTo(Id id);
    /// Scrolls no further than it takes to see that row whole.
    void reveal(Id id);
    /// None while it is out of sight. Not to be kept.
    engine::Widget* rowOf(Id id) const;

private:
    bool isSideways() const;
    /// From the beginning of one line of rows to that of the next.
    float pitch() const;
    float viewLength() const;
    float wholeLength() const;
    void follow();
    void rebuild();
    void addRow(int index);
    void showSelection(engine::Widget& row) const;

    engine::ListView& mList;
    const std::shared_ptr<engine::Widget> mModel;
    /// The list's one item, as long as all rows together.
    const std::shared_ptr<engine::Widget> mStrip;
    const Fill mFill;
    const int mColumns;
    std::vector<Id> mIds;
    /// By their index; each is tagged with its id.
    std::map<int, engine::Widget*> mRows;
    bool mIsStale = false;
    std::optional<Id> mSelected;
    std::function<void(Id)> mOnSelected;
    std::string mHighlight;
};

}  // namespace game
