#pragma once

#include "engine/widget/ScrollView.h"

namespace engine {

enum class Gravity { Left, Top, Center, Right, Bottom };

/// Rows of their own sizes, one after another. New rows count from the next layout pass, which runs
/// once a step, so a jump after filling belongs into the next step.
class ListView : public ScrollView {
public:
    explicit ListView(Size size = {}, Direction direction = Direction::Vertical);

    void setGravity(Gravity gravity);
    void setItemMargin(float margin);
    float itemMargin() const { return mMargin; }
    void setBackgroundPicture(const std::string& path, const Rect& middle);

    void append(std::shared_ptr<Widget> item);
    /// `index` counts from 0.
    void insert(std::shared_ptr<Widget> item, int index);
    Widget* item(int index) const;
    const std::vector<Widget*>& items() const { return mItems; }
    int indexOf(const Widget* item) const;
    void removeItem(int index);
    void removeAllItems();
    /// Places the items now instead of in the next step.
    void layOut();

protected:
    std::shared_ptr<Widget> copyAlone() const override;

private:
    std::vector<Widget*> mItems;
    Gravity mGravity = Gravity::Left;
    float mMargin = 0;
    bool mDirty = false;
};

}  // namespace engine
