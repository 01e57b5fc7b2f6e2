/*
 * Builds hidden rows for the runs of a sweep and then shows them in a chain of animations.
 * makeRunRow fills a row and hides its tagged pieces; reveal walks the same pieces through popsOf
 * and lets the last of them call onRevealed, which scrolls on and reveals the next row. After the
 * last row the close button and the list become usable. Closing lets UITollgate send another sweep
 * and opens a new screen for the first waiting result, handing it the rest of the queue.
 */
#include "src/ui/copies/UISwap.h"

#include "engine/scene/Actions.h"
#include "engine/widget/Widgets.h"
#include "src/base/NumberHelpers.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/copies/UITollgate.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int MostRuns = 100;
constexpr double SecondsBetweenPops = 0.15;

/// How a piece of a row appears: it grows by so much in so long, and shrinks again.
struct Pop {
    Node* node;
    // One way: growing takes this long and shrinking as long again.
    double seconds;
    float growth;
};

/// The parts of a row are tagged from 1 on, and so is what each of them holds.
std::vector<Pop> popsOf(const Widget& row) {
    constexpr int AmountsTag = 3;
    std::vector<Pop> pops;
    for (int tag = 1; Node* const part = row.childByTag(tag); ++tag) {
        const bool isAmounts = tag == AmountsTag;
        // The frame of the amounts is shown without a movement of its own; its pieces grow by half
        // instead of a fifth.
        pops.push_back(isAmounts ? Pop{part, 0, 0} : Pop{part, 0.1, 0.1f});
        for (int inner = 1; Node* const piece = part->childByTag(inner); ++inner) {
            pops.push_back({piece, 0.05, isAmounts ? 0.5f : 0.2f});
        }
    }
    return pops;
}

constexpr int SmallAbreast = 8;
constexpr int MostGoods = 2 * SmallAbreast;

/// More than five stand smaller, in up to two lines.
void layOut(Widget& frame, const std::vector<std::shared_ptr<Widget>>& cells) {
    constexpr int LargeAbreast = 5;
    constexpr float LargeGap = 25, SmallScale = 0.68f, LineHeight = 66;
    if (std::ssize(cells) <= LargeAbreast) return fillRow(frame, cells, LargeGap);
    const auto [width, height] = frame.contentSize();
    const bool isTwoLines = std::ssize(cells) > SmallAbreast;
    for (int place = 0; place < std::ssize(cells); ++place) {
        Widget* const cell = frame.add(cells[place]);
        // With ten cells, place 9 falls in column 1 of the second line: line is 0.5 - 1 = -0.5, so
        // the cell stands 33 below the middle.
        const float line = isTwoLines ? 0.5f - static_cast<float>(place / SmallAbreast) : 0;
        cell->setScale(SmallScale);
        cell->setAnchor({0.5f, 0.5f});
        cell->setPosition({(static_cast<float>(place % SmallAbreast) + 0.5f) * width / SmallAbreast,
                           height / 2 + line * LineHeight});
    }
}

std::shared_ptr<Widget> makeRunRow(int number, const Value& run) {
    const auto row = loadPart("res/ui/UISwapResult.json");
    row->setTag(number);
    setText(row.get(), "resultTiltle", "第" + std::to_string(number) + "次");

    std::vector<std::shared_ptr<Widget>> cells;
    for (const auto& [place, goods] : run["goodsTable"].entries()) {
        if (std::ssize(cells) == MostGoods) break;
        cells.push_back(getRewardsGrid(whole(goods[1]), countOf(goods[2])));
        // The size is taken after the cell is in, so the tags run from 1, where popsOf begins.
        cells.back()->setTag(std::ssize(cells));
    }
    layOut(*partOf(row.get(), "rewardFrame"), cells);
    for (const char* amount : {"exp", "money", "sp"}) {
        setText(row.get(), amount, amountOf(run[amount]));
    }

    row->setVisible(false);
    for (const Pop& pop : popsOf(*row)) pop.node->setVisible(false);
    return row;
}

}  // namespace

void UISwap::onEnter() {
    UIBase::onEnter();
    whenTapped("closeBtn", [this] { leave(); });
    // What the last sweep has brought would stand among these rows.
    the<FightUpEffect>().clear();
    mList = widget<ListView>("swapListView");
    int rows = 0;
    for (const auto& [place, run] : mRuns.entries()) {
        if (rows == MostRuns) break;
        mList->append(makeRunRow(++rows, run));
    }
    // Without rows no reveal would run, and nothing would give the close button back.
    if (rows == 0) return;
    offer(*widget("closeBtn"), false);
    mList->setTouchEnabled(false);
    reveal(0);
}

void UISwap::reveal(int row) {
    mList->item(row)->setVisible(true);
    std::vector<Pop> pops = popsOf(*mList->item(row));
    if (mList->item(row + 1) == nullptr) pops.push_back({widget("closeBtn"), 0.1, 0.2f});
    double delay = 0;
    for (const Pop& pop : pops) {
        // The scale is read from the piece, since small cells stand at 0.68: a growth of 0.2 takes
        // one to 0.816 and back.
        const float scale = pop.node->scaleX();
        std::vector steps{act::wait(delay), act::show(),
                          act::scaleTo(pop.seconds, scale * (1 + pop.growth)),
                          act::scaleTo(pop.seconds, scale)};
        if (&pop == &pops.back()) steps.push_back(act::call([this, row] { onRevealed(row); }));
        pop.node->runAction(act::sequence(steps));
        // The next piece starts 0.15 seconds later whether or not this one is done; a pop of 0.1
        // each way lasts 0.2, so the two overlap.
        delay += SecondsBetweenPops;
    }
}

void UISwap::onRevealed(int row) {
    constexpr double ScrollSeconds = 1;
    const int last = static_cast<int>(mList->items().size()) - 1;
    if (row == last) {
        offer(*widget("closeBtn"), true);
        mList->setTouchEnabled(true);
        return;
    }
    // The last row has returned above, so last is at least 1 here. After row 0 of five the list
    // goes to 25 percent.
    mList->scrollToPercent(100 * static_cast<float>(row + 1) / static_cast<float>(last),
                           ScrollSeconds);
    reveal(row + 1);
}

void UISwap::leave() {
    if (auto* copies = the<UIMgr>().get<UITollgate>()) copies->endSweep();
    close();
    if (mWaiting.empty()) return;
    UISwap* const next = the<UIMgr>().open<UISwap>(mWaiting.front());
    mWaiting.pop_front();
    next->mWaiting.swap(mWaiting);
}

}  // namespace game
