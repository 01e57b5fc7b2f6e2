#pragma once

#include "engine/widget/ScrollView.h"

namespace engine {

enum class Gravity { Left, Top, Center, Right, Bottom };

/// Rows of their own sizes, one after another. They are placed once a step, and before the list
/// jumps or scrolls.
class ListView : public ScrollView {
public:
    explicit ListView(Size size = {}, Direction direction = Direction::Vertical);

    /// Where items stand that are narrower than the list, or lower than a horizontal one.
    void setGravity(Gravity gravity);
    void setItemMargin(float margin);
    float itemMargin() const { return mMargin; }

    void append(std::shared_ptr<Widget> item);
    /// `index` counts from 0.
    void insert(std::shared_ptr<Widget> item, int index);
    /// None when there is no such item.
    Widget* item(int index) const;
    /// In their order. An item that left the list by itself is no longer among them.
    const std::vector<std::shared_ptr<Widget>>& items() const;
    /// -1 when it is not in the list.
    int indexOf(const Widget* item) const;
    void removeItem(int index);
    void removeAllItems();
    /// Places the items now instead of in the next step.
    void layOut();

    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;
    void takeContents(const Widget& other) override;
    void addContent(std::shared_ptr<Widget> content, int) override { append(std::move(content)); }

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<ListView>(); }
    void step(float seconds) override;
    void prepare() override;

private:
    /// Forgets the items that have left the list by themselves.
    void dropLeavers() const;

    mutable std::vector<std::shared_ptr<Widget>> mItems;
    mutable bool mDirty = false;
    Gravity mGravity = Gravity::Left;
    float mMargin = 0;
};

}  // namespace engine
