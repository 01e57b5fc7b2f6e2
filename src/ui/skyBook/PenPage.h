#pragma once

#include <string_view>
#include <vector>

#include "src/ui/common/lists/ChoiceList.h"
#include "src/ui/skyBook/Bookmarks.h"

namespace game {

/// The sky book's first page: the chapters of a kind of story that the role has found, and the
/// sections of the chosen one.
class PenPage {
public:
    explicit PenPage(engine::Widget& page);

    void refresh() { mTypes.choose(mTypes.current()); }

    /// How many rows a section is given: twenty characters of three bytes fill one.
    static int rowsOf(std::string_view story);

private:
    void createMiaoBiZhangList(int type);
    void createMiaoBiJieList(int chapterId);

    engine::Widget& mPage;
    Bookmarks mTypes;
    ChoiceList mChapters;
    std::vector<int> mChapterIds;
};

}  // namespace game
