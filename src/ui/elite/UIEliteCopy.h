#pragma once

#include <optional>

#include "src/ui/common/lists/RowList.h"
#include "src/ui/common/motion/FigurePreview.h"
#include "src/ui/stack/UIBase.h"

namespace game {

struct CreamlevelRow;

/// The elite copies: chapters, the levels of one, and of one level its boss, its records and the
/// two rewards that it gives once. `EliteMgr` opens it with what the server has just told, and only
/// levels that the server has named are listed.
class UIEliteCopy : public UIBase {
public:
    UIEliteCopy();

protected:
    void onEnter() override;

private:
    void selectChapter(int chapterId);
    void selectLevel(int levelId);
    void fillChapter(engine::Widget& entry, int chapterId);
    void showRecords();
    void challenge();

    /// The level that it begins on, and its chapter whenever that is chosen; 0 for the first.
    const int selectFubenID;
    std::optional<RowList> mChapters;
    std::optional<RowList> mLevels;
    std::optional<FigurePreview> mBoss;
    int mChapterId = 0;
    const CreamlevelRow* mLevel = nullptr;
};

}  // namespace game
