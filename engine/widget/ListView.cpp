/*
 * Keeps widgets in order and places them one after another inside a scrolling area. The items are
 * children of inner(), and mItems holds their order beside it. As an item can leave inner()
 * without the list being told, readers go through items(), which first drops those that left.
 * Changes only set mDirty, and prepare() lays out once before a step or a drawing, however many
 * changes came before.
 */
#include "engine/widget/ListView.h"

#include <algorithm>

namespace engine {

ListView::ListView(Size size, Direction direction) : ScrollView(size, direction) {}

void ListView::setGravity(Gravity gravity) {
    mGravity = gravity;
    mDirty = true;
}

void ListView::setItemMargin(float margin) {
    mMargin = margin;
    mDirty = true;
}

void ListView::append(std::shared_ptr<Widget> item) {
    insert(std::move(item), static_cast<int>(mItems.size()));
}

void ListView::insert(std::shared_ptr<Widget> item, int index) {
    // First, so that the index counts only items still in the list. The clamp then takes -3 as the
    // front and 99 as the end of a short list.
    dropLeavers();
    mItems.insert(mItems.begin() + std::clamp(index, 0, static_cast<int>(mItems.size())), item);
    mDirty = true;
    inner().addChild(std::move(item));
}

// Const, since readers call it too; the members it changes are mutable. An item belongs to the
// list only as long as its parent is inner(). Any later call may shorten the vector that items()
// handed out.
void ListView::dropLeavers() const {
    const auto left =
        std::erase_if(mItems, [this](const auto& item) { return item->parent() != &inner(); });
    if (left > 0) mDirty = true;
}

const std::vector<std::shared_ptr<Widget>>& ListView::items() const {
    dropLeavers();
    return mItems;
}

Widget* ListView::item(int index) const {
    const auto& all = items();
    return index >= 0 && index < static_cast<int>(all.size()) ? all[index].get() : nullptr;
}

int ListView::indexOf(const Widget* item) const {
    const auto& all = items();
    const auto found =
        std::find_if(all.begin(), all.end(), [item](const auto& one) { return one.get() == item; });
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

void ListView::removeItem(int index) {
    // An index out of range gives no item and removes nothing. Otherwise the item loses its parent
    // here, and dropLeavers() then takes it out of mItems.
    if (Widget* gone = item(index)) inner().removeChild(gone);
    dropLeavers();
}

void ListView::removeAllItems() {
    inner().removeAllChildren();
    dropLeavers();
}

void ListView::layOut() {
    const auto& all = items();
    // Cleared after items(), which may set it when it drops somebody.
    mDirty = false;
    const bool across = direction() == Direction::Horizontal;
    const Size view = contentSize();
    // Margins lie only between items: three of 40 with a margin of 10 take 140. An empty list is
    // caught first, as its unsigned size less 1 would wrap.
    float length = all.empty() ? 0 : mMargin * static_cast<float>(all.size() - 1);
    for (const auto& item : all)
        length += across ? item->contentSize().width : item->contentSize().height;
    setInnerSize(across ? Size{length, view.height} : Size{view.width, length});

    const Size area = innerSize();
    float at = 0;
    for (const auto& item : all) {
        const Size size = item->contentSize();
        Point corner;
        // Gravity works only across the direction of the list. A value that does not fit, such as
        // Left in a horizontal list, puts items at the top; in a vertical one Top or Bottom puts
        // them at the left.
        if (across) {
            const float room = area.height - size.height;
            corner = {at, mGravity == Gravity::Bottom   ? 0
                          : mGravity == Gravity::Center ? room / 2
                                                        : room};
        } else {
            const float room = area.width - size.width;
            // Heights grow upwards, so a vertical list is filled from its upper end. In an area
            // 300 high, items of 40 with a margin of 10 get their lower edges at 260 and 210.
            corner = {mGravity == Gravity::Right    ? room
                      : mGravity == Gravity::Center ? room / 2
                                                    : 0,
                      area.height - at - size.height};
        }
        const Point anchor = item->anchor();
        // A position is where the anchor stands, so the corner is shifted by the anchor's share of
        // the size.
        item->setPosition(corner + Point{anchor.x * size.width, anchor.y * size.height});
        at += (across ? size.width : size.height) + mMargin;
    }
}

void ListView::prepare() {
    dropLeavers();
    if (mDirty) layOut();
}

void ListView::step(float seconds) {
    prepare();
    ScrollView::step(seconds);
}

void ListView::draw(Renderer& renderer) {
    prepare();
    ScrollView::draw(renderer);
}

void ListView::takeLook(const Widget& other) {
    ScrollView::takeLook(other);
    const auto& list = static_cast<const ListView&>(other);
    mGravity = list.mGravity;
    mMargin = list.mMargin;
}

void ListView::takeContents(const Widget& other) {
    // Clones, as a widget has one parent and the other list keeps its own items.
    for (const auto& item : static_cast<const ListView&>(other).items()) append(item->clone());
}

}  // namespace engine
