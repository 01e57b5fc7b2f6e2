/*
 * Lists what a package held in a row of cells and, on the OK button, sends the same things flying
 * and closes. The constructor fills itemDataPool, which both the cells and the flight read by
 * then.
 */
#include "src/ui/items/UIChestShow.h"

#include "engine/scene/Director.h"
#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/common/motion/Flight.h"

namespace game {

using namespace engine;

UIChestShow::UIChestShow(const Value& arguments) : mPackage(whole(arguments["package"])) {
    constexpr std::size_t MostCells = 200;
    for (const auto& [key, count] : arguments["items"].entries()) {
        if (itemDataPool.size() == MostCells) break;
        const int itemId = whole(key);
        // A key that gives id 0 keeps its text in the pair; otherwise that text stays empty.
        itemDataPool.push_back({itemId == 0 ? key.text() : "", itemId, amountOf(count)});
    }
}

void UIChestShow::onEnter() {
    UIBase::onEnter();
    const std::string name = the<DTBag>().getName(mPackage);
    setText(root, "Label_3", name);
    setText(root, "Label_4", "你开启了[" + name + "]，获得了：");

    ListView& list = *widget<ListView>("itemListView");
    Widget& entry = *widget("entry");
    // A few stand in the middle.
    const float taken =
        static_cast<float>(itemDataPool.size()) * (entry.contentSize().width + list.itemMargin());
    // A list 500 wide whose cells take 300 has 200 to spare: it shrinks to 300 and moves right by
    // 100. A full row spares 0 and stays put.
    const float spare = std::max(list.contentSize().width - taken, 0.0f);
    list.setContentSize({list.contentSize().width - spare, list.contentSize().height});
    list.setX(list.x() + spare / 2);
    mCells.emplace(list, entry, [this](Widget& holder, RowList::Id, int index) {
        addCentred(holder, rewardCell(itemDataPool[index]));
    });
    mCells->showCount(itemDataPool.size());

    whenTapped("okBtn", [this] {
        flyOut();
        close();
    });
}

void UIChestShow::flyOut() const {
    // The flight is given the scene, not this window, which closes right after.
    flyRewards(*scene(), itemDataPool, [](const Node&) { return Point{40, 20}; });
}

}  // namespace game
