/*
 * Wraps a `TabGroup` so that a change of tab first restyles the tabs and then runs the page's own
 * callback.
 */
#include "src/ui/skyBook/Bookmarks.h"

namespace game {

using namespace engine;

Bookmarks::Bookmarks(const Node& page, const std::vector<TabGroup::Tab>& tabs,
                     std::function<void(int)> chosen)
    : mCount(static_cast<int>(tabs.size())),
      mTabs(&page, tabs, [this, chosen = std::move(chosen)](int tab) {
          showLooks();
          chosen(tab);
      }) {}

void Bookmarks::showLooks() const {
    constexpr Color Idle{250, 211, 137};
    // Goes over all tabs, since the one chosen before is not remembered and must lose its look.
    for (int tab = 0; tab < mCount; ++tab) {
        const bool isChosen = tab == current();
        Text* const name = partOf<Text>(&mTabs.button(tab), "lab_name");
        name->setTextColor(isChosen ? colors::White : Idle);
        name->setFontSize(isChosen ? 28 : 24);
        if (Node* sign = findNodeByName(&mTabs.button(tab), "img_title")) {
            sign->setScale(isChosen ? 1.2f : 1);
        }
    }
}

}  // namespace game
