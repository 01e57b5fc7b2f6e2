#pragma once

#include "engine/widget/Panel.h"

namespace engine {

/// Pages of the view's size, one shown at a time.
class PageView : public Panel {
public:
    explicit PageView(Size size = {});

    void addPage(std::shared_ptr<Widget> page);
    void removePage(int index);
    void removeAllPages();
    int pageCount() const { return static_cast<int>(mPages.size()); }
    Widget* page(int index) const;
    /// From 0. Reads the new page as soon as `scrollToPage` was called.
    int currentPage() const { return mCurrent; }
    void scrollToPage(int index, double seconds = 0.3);
    void setSwiping(bool on) { mSwiping = on; }
    /// Hears of every turn, possibly again for the same page.
    void setPageListener(std::function<void(int page)> listener) { mTurned = std::move(listener); }

protected:
    std::shared_ptr<Widget> copyAlone() const override;

private:
    std::vector<Widget*> mPages;
    int mCurrent = 0;
    bool mSwiping = true;
    std::function<void(int)> mTurned;
};

}  // namespace engine
