#pragma once

#include "src/ui/common/lists/TabGroup.h"

namespace game {

/// The tabs within a page of the sky book. The chosen one stands out by its "lab_name", which is
/// larger and white, and by its "img_title" if it has one.
class Bookmarks {
public:
    Bookmarks(const engine::Node& page, const std::vector<TabGroup::Tab>& tabs,
              std::function<void(int)> chosen);

    /// As a tap on that one does, counted from 0.
    void choose(int tab) { mTabs.choose(tab); }
    int current() const { return mTabs.current(); }

private:
    void showLooks() const;

    const int mCount;
    TabGroup mTabs;
};

}  // namespace game
