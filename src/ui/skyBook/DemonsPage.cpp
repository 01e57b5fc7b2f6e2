/*
 * Lists the souls of one quality as cells and shows the chosen one beside them, with its model,
 * texts and grades. A quality tab runs `createBaiYaoList`, which rebuilds the cells and chooses
 * the first, and that choice fills the right side through `createBaiYaoCellRightPage`. `mSouls`
 * and the cells share one order, so the number of a cell finds its soul. `mChosen` is the soul
 * that the button hands to `goGet`.
 */
#include "src/ui/skyBook/DemonsPage.h"

#include <algorithm>

#include "src/state/bag/DTBag.h"
#include "src/state/growth/CacheBaiYao.h"
#include "src/ui/soulForge/SoulLooks.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;

namespace {

// Bound to the attribute columns of a soul row and to the property rows of the layout, so it can't
// change without them.
constexpr int MostGrades = 5;

/// As many as it has stars.
std::vector<SoulGrade> gradesOf(const SoulRow& soul) {
    std::vector grades = {soul.activeAttr1, soul.activeAttr2, soul.activeAttr3, soul.activeAttr4,
                          soul.activeAttr5};
    // Three stars keep the first three grades. The clamp holds a larger number to five, where
    // resizing would add blank grades, and a negative one to none.
    grades.resize(std::clamp(soul.star, 0, MostGrades));
    return grades;
}

int ownedOf(const SoulRow& soul) {
    return the<CacheBaiYao>().getBaiYaoCountById(soul.id);
}

std::string frameOf(const SoulRow& soul) {
    // Items of that quality have no frame.
    constexpr int Red = 6;
    return soul.quality == Red ? "res/public/bag_box_r.png"
                               : the<DTBag>().getQualityTextureByQuality(soul.quality);
}

// Puts one mark on the cell for each grade reached, beginning at the place of the layout's own
// mark. With grades at 1, 5 and 10 and 6 owned there are two, the second one mark's width plus 2
// further right.
void createBaiYaoCell(Button& cell, const SoulRow& soul) {
    constexpr float Gap = 2;
    showFramed(cell, frameOf(soul), soul.icon);
    const Picture* const model = partOf<Picture>(&cell, "img_baiyaoCell_hunLevel");
    Point place = model->position();
    for (const SoulGrade& grade : gradesOf(soul)) {
        // Stops at the first grade that is missed, so the counts are expected to rise from grade
        // to grade.
        if (grade.count > ownedOf(soul)) break;
        Picture* const mark = cell.add(std::static_pointer_cast<Picture>(model->clone()), 6);
        mark->setName("gradeMark");
        mark->setPicture(soulMark(soul.quality));
        mark->setVisible(true);
        mark->setPosition(place);
        place.x += model->contentSize().width + Gap;
    }
}

}  // namespace

// Tabs count from 0 and qualities from 1, so the first tab lists quality 1.
DemonsPage::DemonsPage(Widget& page, std::function<void(const SoulRow&)> goGet)
    : mPage(page),
      mQualities(page, qualityTabs(), [this](int tab) { createBaiYaoList(tab + 1); }),
      mCells(*partOf<ListView>(&page, "lv_baiyaoLeftList"),
             *partOf<Button>(&page, "btn_baiyao_cell"),
             [this](int cell) { createBaiYaoCellRightPage(*mSouls[cell]); }),
      mModel(*partOf(&page, "img_armatureBack")) {
    whenTappedIn(&page, "btn_GetHun", [this, goGet = std::move(goGet)] {
        // Nothing is chosen while the quality shown has no souls.
        if (mChosen != nullptr) goGet(*mChosen);
    });
    partOf(&page, "Panel_baiyao_rightBack")->setVisible(false);
    // Has to wait for the constructor's body, because the callback of the tabs uses `mCells`,
    // which is built after `mQualities`.
    mQualities.choose(0);
}

void DemonsPage::createBaiYaoList(int quality) {
    mCells.clear();
    // Forgotten along with the cells, so that the button can't hand on a soul of the former
    // quality if the new list is empty.
    mChosen = nullptr;
    mSouls = the<Tables>().TB_soul.byId();
    std::erase_if(mSouls, [quality](const SoulRow* soul) { return soul->quality != quality; });
    for (const SoulRow* soul : mSouls) createBaiYaoCell(mCells.add(), *soul);
    if (!mSouls.empty()) mCells.choose(0);
}

void DemonsPage::createBaiYaoCellRightPage(const SoulRow& soul) {
    mChosen = &soul;
    setText(&mPage, "lab_baiyao_text", soul.describe);
    setText(&mPage, "Lab_armtureName", soul.name);
    const float middle = partOf(&mPage, "img_armatureBack")->contentSize().width / 2;
    // The table gives the scale in percent: 80 becomes 0.8.
    mModel.show(soul.modeId,
                {.scale = soul.scale / 100.0, .x = soul.XOffset, .y = soul.Yoffset + middle});
    createRightProperty(soul);
    setPicture(&mPage, "img_hunIcon", soulMark(soul.quality));
    setText(&mPage, "lab_hunCount", ownedOf(soul));
    partOf(&mPage, "Panel_baiyao_rightBack")->setVisible(true);
}

void DemonsPage::createRightProperty(const SoulRow& soul) const {
    constexpr Color Reached{255, 182, 18};
    constexpr Color Missed{148, 148, 148};
    const std::vector<SoulGrade> grades = gradesOf(soul);
    // Goes through all five rows and not just the soul's grades, so that rows left by a soul with
    // more stars are hidden: three stars show rows 1 to 3 and hide 4 and 5.
    for (int index = 0; index < MostGrades; ++index) {
        Widget* const row = partOf(&mPage, "Panel_property_cell_" + std::to_string(index + 1));
        row->setVisible(index < std::ssize(grades));
        if (index >= std::ssize(grades)) continue;
        const SoulGrade& grade = grades[index];
        const auto told = attributeSteps({{grade.attribute, grade.value}});
        // If `attributeSteps` returns nothing, a blank step stands in, as `front` must not be
        // called on an empty list.
        const AttributeStep gain = told.empty() ? AttributeStep{} : told.front();
        // Owning exactly the count is enough, by the same measure as the marks on the cell.
        const bool isReached = grade.count <= ownedOf(soul);
        const Color color = isReached ? Reached : Missed;
        setPicture(row, "Img_baiyaoCell_star", soulMark(isReached ? soul.quality : 0));
        setText(row, "lab_baiyaoCell_hun", grade.count, color);
        setText(row, "lab_baiyaoCell_property", gain.name, color);
        setText(row, "lab_baiyaoCell_addPro", "+" + gain.value, color);
    }
}

}  // namespace game
