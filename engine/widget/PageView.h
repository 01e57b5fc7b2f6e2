#pragma once

#include "engine/widget/ScrollView.h"

namespace engine {

/// Pages of the view's size, one shown at a time.
class PageView : public ScrollView {
public:
    explicit PageView(Size size = {});

    void addPage(std::shared_ptr<Widget> page);
    void removeAllPages();
    /// A page that left the view by itself no longer counts.
    int pageCount() const { return static_cast<int>(inner().children().size()); }
    /// None when there is no such page.
    Widget* page(int index) const;
    /// From 0. Reads the new page as soon as `scrollToPage` was called.
    int currentPage() const { return mCurrent; }
    void scrollToPage(int index, double seconds = 0.3);
    void setSwiping(bool on) { mSwiping = on; }
    /// Hears of every turn in the step after it, possibly again for the same page.
    void setPageListener(std::function<void(int page)> listener) { mTurned = std::move(listener); }
    void takeLook(const Widget& other) override;
    void takeContents(const Widget& other) override;
    void addContent(std::shared_ptr<Widget> content, int) override { addPage(std::move(content)); }
    void setContentSize(Size size) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<PageView>(); }
    bool canDrag() const override { return mSwiping; }
    void letGo(Point speed) override;
    void step(float seconds) override;

private:
    void placePages();

    int mPlaced = 0;  // how many pages there were then
    int mCurrent = 0;
    bool mSwiping = true;
    bool mHasTurned = false;
    std::function<void(int)> mTurned;
};

}  // namespace engine
