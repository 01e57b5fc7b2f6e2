/*
 * Lists the story chapters the role has found and shows the sections of the chosen one. Choosing a
 * tab rebuilds the chapter list for that type and then chooses its first chapter, which in turn
 * fills the section list from the cached story ids. The number of a list cell is turned into a
 * chapter id through mChapterIds, so that vector and the list must be cleared and filled together.
 */
#include "src/ui/skyBook/PenPage.h"

#include <algorithm>
#include <ranges>

#include "src/state/growth/CacheSkyBook.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

namespace {

constexpr Color IdleChapter{181, 121, 1};

std::shared_ptr<Widget> createMiaoBijieCell(const std::string& story) {
    constexpr float FontSize = 24;
    constexpr float Width = 560;
    constexpr float Indent = 10;
    constexpr Color Faded{207, 187, 151};
    // One row is measured from a sample character, as the box needs its height before the text is
    // laid out in it.
    const float rowHeight = createLabel("我", FontSize)->contentSize().height;
    const Size box{Width, rowHeight * static_cast<float>(PenPage::rowsOf(story))};
    const auto cell = make<Widget>();
    cell->setContentSize(box);
    Text* const text = cell->add(createLabel(story, FontSize, Faded));
    text->setBox(box);
    text->setAlign(HorizontalAlign::Left, VerticalAlign::Top);
    text->setAnchor({0, 0});
    text->setPosition({Indent, 0});
    return cell;
}

}  // namespace

PenPage::PenPage(Widget& page)
    : mPage(page),
      mTypes(page, {{"btn_miaobi_zhuxian"}}, [this](int tab) { createMiaoBiZhangList(tab + 1); }),
      mChapters(
          *partOf<ListView>(&page, "lv_miaobiLeftList"),
          *partOf<Button>(&page, "btn_miaobi_zhangCell"),
          [this](int cell) { createMiaoBiJieList(mChapterIds[cell]); }, IdleChapter) {
    // The right side stays hidden until a chapter with sections is drawn. The tab is chosen in the
    // body because its callback uses mChapters and mChapterIds, which are constructed after
    // mTypes.
    partOf(&page, "Panel_miaobi_rightBack")->setVisible(false);
    mTypes.choose(0);
}

int PenPage::rowsOf(std::string_view story) {
    constexpr int BytesOfCharacter = 3;
    constexpr int CharactersInRow = 20;
    int rows = 0;
    for (const auto line : std::views::split(story, '\n')) {
        // The length is in bytes, and the division below rounds up: a line of 63 bytes is 21
        // characters and takes (21 + 19) / 20 = 2 rows. A blank line between two others still
        // takes one.
        const int characters = static_cast<int>(std::ranges::distance(line)) / BytesOfCharacter;
        rows += std::max(1, (characters + CharactersInRow - 1) / CharactersInRow);
    }
    return rows;
}

void PenPage::createMiaoBiZhangList(int type) {
    mChapters.clear();
    mChapterIds.clear();
    Button* last = nullptr;
    for (const auto& [id, stories] : the<CacheSkyBook>().getMiaoBiData()) {
        const auto* chapter = the<Tables>().TB_MPenChapter.find(id);
        // The table holds the type as text, so type 1 matches "1". A found chapter without a row
        // is passed over before its id is stored, which keeps ids and cells in step.
        if (chapter == nullptr || chapter->chapterType != std::to_string(type)) continue;
        mChapterIds.push_back(id);
        last = &mChapters.add();
        last->setTitle(chapter->chapterName);
    }
    if (last == nullptr) return;
    partOf(last, "Img_new")->setVisible(true);
    mChapters.choose(0);
}

void PenPage::createMiaoBiJieList(int chapterId) {
    ListView& sections = *partOf<ListView>(&mPage, "LV_miaobi_jie");
    sections.removeAllItems();
    const auto& chapters = the<CacheSkyBook>().getMiaoBiData();
    const auto found = chapters.find(chapterId);
    if (found == chapters.end() || found->second.empty()) return;
    // Sorted in a copy, since the cache is only read here; ascending ids give the order of the
    // sections.
    std::vector<int> storyIds = found->second;
    std::ranges::sort(storyIds);
    for (const int id : storyIds) {
        if (const auto* row = the<Tables>().TB_MPenStory.find(id)) {
            sections.append(createMiaoBijieCell(row->story));
        }
    }
    sections.jumpToTop();
    partOf(&mPage, "Panel_miaobi_rightBack")->setVisible(true);
}

}  // namespace game
