/*
 * Fills a page view with a picture for each row of TB_teamdata and remembers its frame by copy id.
 * The constructor builds the pages and wires the arrows; select then works on the remembered
 * frames. Both derive a copy's place from its id less one, so the ids have to run from 1 without
 * gaps.
 */
#include "src/ui/team/TeamCopies.h"

#include "src/rules/quests/QuestRules.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

constexpr int CopyColumns = 2;
// Has to equal CopyColumns times the two rows of a TeamPages page, or select turns to the wrong
// page.
constexpr int CopiesOfAPage = 4;

}  // namespace

TeamCopies::TeamCopies(const Widget& root, const std::string& label,
                       const std::function<void(const TeamdataRow&)>& tapped)
    : mView(*partOf<PageView>(&root, "PageView")),
      mPages(mView, *partOf<Text>(&root, label), CopyColumns, [&root](int page, int count) {
          // Pages count from 1 here, so a single page hides both arrows.
          partOf(&root, "slideable_left")->setVisible(page > 1);
          partOf(&root, "slideable_right")->setVisible(page < count);
      }) {
    const auto turnBy = [&view = mView](int pages) {
        return [&view, pages](Widget&) { view.scrollToPage(view.currentPage() + pages); };
    };
    addCallBackToGUIButton(partOf(&root, "slideable_left"), turnBy(-1));
    addCallBackToGUIButton(partOf(&root, "slideable_right"), turnBy(1));

    const std::vector<const TeamdataRow*> copies = the<Tables>().TB_teamdata.inOrder();
    mPages.makeRoomFor(static_cast<int>(copies.size()));
    for (const TeamdataRow* copy : copies) {
        constexpr Color Dark{50, 50, 50};
        const bool isTooHigh = copy->fubenlv > the<DTRole>().mLevel;
        const auto cell = loadPart("res/ui/TeamCopyItem.json");
        setPicture(cell.get(), "copyIcon", copy->gamecopyicon)
            ->setColor(isTooHigh ? Dark : colors::White);
        setText(cell.get(), "copyName", copy->gamecopyname);
        setText(cell.get(), "copyLevel", levelAhead(copy->fubenlv))->setVisible(isTooHigh);
        if (tapped) {
            cell->setTouchEnabled(true);
            addCallBackToGUIButton(cell.get(), [tapped, copy](Widget&) { tapped(*copy); });
        }
        mFrames[copy->id] = partOf(cell.get(), "bgSelect");
        mPages.put(copy->id - 1, cell);
    }
}

void TeamCopies::select(int copyId) {
    for (const auto& [id, frame] : mFrames) frame->setVisible(id == copyId);
    // Copy 5 gives (5 - 1) / 4 = 1, the second page. An unknown id hides every frame and leaves
    // the page as it is.
    if (mFrames.contains(copyId)) mView.scrollToPage((copyId - 1) / CopiesOfAPage);
}

}  // namespace game
