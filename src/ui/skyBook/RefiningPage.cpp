/*
 * Lets the player pick a class, then a formula, then learn it or refine with it. A class button
 * fills mFormulas and the list cell by cell, and choosing a cell sets mFormula and draws the right
 * page from it. The amount, the prices and the given piece all hang on mFormula, so it must be set
 * before any of them is drawn. Refining sends either an amount or the place of one piece,
 * depending on the formula's class and material.
 */
#include "src/ui/skyBook/RefiningPage.h"

#include <algorithm>
#include <array>

#include "src/state/growth/CacheSkyBook.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/items/ItemDetail.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;

namespace {

// The place in this array plus one is the class, so the order matters: the fourth button gives 4,
// which is Materials.
constexpr std::array ClassButtons = {"btn_wuqi", "btn_yifu", "btn_shipin", "btn_cailiao"};
/// The class that makes no equipment.
constexpr int Materials = 4;

/// What is worn of that item, then what lies in the bag.
std::vector<ForgeCandidate> getRoleAndBagDataByItem(int itemId) {
    // Each piece keeps its place beside its record, because refining names the piece to the server
    // by place. The order decides which piece is offered first: a worn one comes before those in
    // the bag.
    std::vector<ForgeCandidate> pieces;
    for (const auto& [slot, item] : the<DTRole>().getBodyListbyItemID(itemId)) {
        pieces.push_back({{ItemPlace::Body, slot}, item});
    }
    for (const auto& [grid, item] : the<DTBag>().getItemListByItemID(itemId)) {
        pieces.push_back({{ItemPlace::Bag, grid}, item});
    }
    return pieces;
}

// Empty for a piece without strength, which lets the caller hide the label.
std::string strengthOf(const ItemRecord& piece) {
    return piece.itemStr > 0 ? "+" + std::to_string(piece.itemStr) : "";
}

void showIconOn(Button& button, int itemId) {
    const std::string icon = the<DTBag>().getIcon(itemId);
    button.setPictures(icon, icon, "");
}

void createlianYaoCell(Button& cell, const FireMonRow& formula) {
    const CacheSkyBook& book = the<CacheSkyBook>();
    setText(&cell, "lab_cell_name", formula.formulaName);
    setPicture(&cell, "Img_cell_headIcon", the<DTBag>().getIcon(formula.formulaTarget));
    // A formula that is not learned keeps the lock and the count as the template cell has them.
    if (!book.isHaveExistCache(formula.formulaId)) return;
    const int craftable = book.getKeLianHuaCount(formula);
    partOf(&cell, "img_cellLock")->setVisible(false);
    partOf(&cell, "img_showCount")->setVisible(craftable > 0);
    setText(&cell, "Label_count", craftable);
}

}  // namespace

// The buttons that read mFormula are wired while it is still null. The right page is therefore
// hidden here and shown only once a formula has been drawn.
RefiningPage::RefiningPage(Widget& page, const Widget& choiceCell)
    : mPage(page),
      mChoiceCell(choiceCell),
      mCells(*partOf<ListView>(&page, "LV_list_zhang"), *partOf<Button>(&page, "btn_lianyao_cell"),
             [this](int cell) { createLianYaoRightPage(*mFormulas[cell]); }) {
    for (int index = 0; index < std::ssize(ClassButtons); ++index) {
        whenTapped(ClassButtons[index], [this, index] {
            mClass = index + 1;
            createLianYaoList();
        });
    }
    whenTapped("btn_CloseList", [this] { showList(false); });
    whenTapped("btn_dstIcon_bcak",
               [this] { showItem({.item = {.itemID = mFormula->formulaTarget}}); });
    whenTapped("btn_firstIcon_back", [this] { askForPiece(); });
    whenTapped("btn_downCount", [this] { setCount(nCurrentLianHuaCount - 1); });
    whenTapped("btn_UpCount", [this] { setCount(nCurrentLianHuaCount + 1); });
    whenTapped("btn_lianhua", [this] { refine(); });
    whenTapped("btn_xuexi",
               [this] { the<CacheSkyBook>().client2ServerLearnLianYaoData(mFormula->formulaId); });
    partOf(&page, "Panel_right_Content")->setVisible(false);
    showList(false);
}

void RefiningPage::whenTapped(std::string_view name, std::function<void()> tapped) const {
    whenTappedIn(&mPage, name, std::move(tapped));
}

// The list

void RefiningPage::showList(bool isOut) const {
    partOf(&mPage, "panelList")->setVisible(isOut);
    partOf(&mPage, "Panel_lianyao_leftBack")->setVisible(!isOut);
}

void RefiningPage::createLianYaoList() {
    mCells.clear();
    // The formulas are filtered before any cell is added, so that cell n always stands for
    // mFormulas[n], which is how the choice callback finds its formula.
    mFormulas = the<Tables>().TB_fireMon.byId();
    std::erase_if(mFormulas, [this](const FireMonRow* row) { return row->formulaType != mClass; });
    for (const FireMonRow* formula : mFormulas) createlianYaoCell(mCells.add(), *formula);
    showList(true);
    // A class without formulas has no cell to choose, and the right page is left as it was.
    if (!mFormulas.empty()) mCells.choose(0);
}

// The formula

void RefiningPage::createLianYaoRightPage(const FireMonRow& formula) {
    // Comes first, since setCount and showMaterial read the formula from the member and not from
    // the parameter.
    mFormula = &formula;
    const CacheSkyBook& book = the<CacheSkyBook>();
    const bool isLearned = book.isHaveExistCache(formula.formulaId);
    setCount(1);
    showIconOn(*partOf<Button>(&mPage, "btn_dstIcon_bcak"), formula.formulaTarget);
    setPicture(&mPage, "imgTargetFrame", the<DTBag>().getQualityTexture(formula.formulaTarget));
    setText(&mPage, "labTarget", the<DTBag>().getName(formula.formulaTarget));
    showMaterial();
    partOf(&mPage, "Panel_xiaohao")->setVisible(formula.formulaType == Materials);
    Widget* const refineButton = partOf(&mPage, "btn_lianhua");
    refineButton->setVisible(isLearned);
    // A learned formula shows the refine button, but greyed unless there is enough for at least
    // one. One that is not learned offers the learn button in its place.
    setBtnState(refineButton, isLearned && book.getKeLianHuaCount(formula) > 0);
    offer(*partOf(&mPage, "btn_xuexi"), !isLearned);
    partOf(&mPage, "panelUnchosen")->setVisible(false);
    partOf(&mPage, "Panel_right_Content")->setVisible(true);
}

void RefiningPage::showMaterial() {
    // Zero means that the formula takes no material item; the panel is then hidden and the piece
    // is left alone, as refine does not look at it in that case.
    const int material = mFormula->materialItem;
    partOf(&mPage, "panelMaterial")->setVisible(material != 0);
    if (material == 0) return;
    showIconOn(*partOf<Button>(&mPage, "btn_firstIcon_back"), material);
    setText(&mPage, "labMaterial", the<DTBag>().getName(material));
    setFirstMaterialItem(0);
}

void RefiningPage::showSoul(int number, int soulId, std::int64_t count) const {
    const SoulRow* soul = the<Tables>().TB_soul.find(soulId);
    Widget* const panel = partOf(&mPage, "Panel_hun" + std::to_string(number));
    // A soul id without a row in the table hides its panel, so a formula may use fewer than two
    // souls.
    panel->setVisible(soul != nullptr);
    if (soul == nullptr) return;
    setPicture(panel, "Img_cell_headIcon" + std::to_string(number), soul->icon);
    setText(panel, "labSoul", soul->name);
    setText(panel, "Lab_hunCount", count);
}

void RefiningPage::setFirstMaterialItem(int piece) {
    // The pieces are gathered anew, as those worn or in the bag may have changed since the
    // question was opened. An index past the end leaves mPiece empty and the strength label
    // hidden.
    const auto pieces = getRoleAndBagDataByItem(mFormula->materialItem);
    mPiece = {};
    if (piece < std::ssize(pieces)) mPiece = {pieces[piece].place, pieces[piece].item};
    const std::string strength = strengthOf(mPiece.item);
    setText(&mPage, "lab_strength", strength)->setVisible(!strength.empty());
}

void RefiningPage::setCount(int count) {
    // At least 1, because std::clamp needs its upper bound to be no lower than its lower one. With
    // enough for 5, tapping up at 5 asks for 6 and stays at 5; with enough for none the count
    // rests at 1, and the price of one is still shown.
    const int most = std::max(1, the<CacheSkyBook>().getKeLianHuaCount(*mFormula));
    nCurrentLianHuaCount = std::clamp(count, 1, most);
    setText(&mPage, "Lbl_lianhuaCount", nCurrentLianHuaCount);
    showPrice(*mFormula);
}

/// Of as many as are to be made.
void RefiningPage::showPrice(const FireMonRow& formula) const {
    // Held in 64 bits so that the products below are not cut to the width of an int.
    const std::int64_t times = nCurrentLianHuaCount;
    setText(&mPage, "labMaterialCount", formula.materialItemNum * times);
    showSoul(1, formula.materialSoul1, formula.materialSoul1Num * times);
    showSoul(2, formula.materialSoul2, formula.materialSoul2Num * times);
    // The same label serves both states: the gold for the whole amount once the formula is
    // learned, and the level needed to learn it before that.
    setText(&mPage, "Label_ConsumeGold",
            the<CacheSkyBook>().isHaveExistCache(formula.formulaId)
                ? "消耗金币" + std::to_string(formula.cost * times)
                : "等级" + std::to_string(formula.requireLevel) + "以上可以学习");
}

// Choosing a piece and refining

void RefiningPage::askForPiece() {
    const auto pieces = getRoleAndBagDataByItem(mFormula->materialItem);
    if (pieces.empty()) return askThen(this, "你当前没有材料", [] {});
    // The index is read when the player confirms, not when the question opens, so it is the piece
    // marked last.
    askThen(this,
            ConfirmContent{.showType = ConfirmContent::OwnNode,
                           .userDefinedLayout = getSelectMaterialLayer(pieces)},
            [this] { setFirstMaterialItem(selectIndex); });
}

std::shared_ptr<Widget> RefiningPage::getSelectMaterialLayer(
    const std::vector<ForgeCandidate>& pieces) {
    constexpr float Gap = 10;
    // The half one shows that there are more.
    constexpr float MostAbreast = 4.5f;
    // The mark is kept from the question before, and there may be fewer pieces now.
    if (selectIndex >= std::ssize(pieces)) selectIndex = 0;
    const Size cellSize = mChoiceCell.contentSize();
    const float pitch = cellSize.width + Gap;
    const float abreast = std::min(static_cast<float>(pieces.size()), MostAbreast);
    // The gap after the last whole cell is taken off. With cells 100 wide the pitch is 110: two
    // pieces give 210, while six are held to 4.5 and give 485, with the rest reached by scrolling.
    const auto layer =
        make<ListView>(Size{pitch * abreast - Gap, cellSize.height}, Direction::Horizontal);
    layer->setName("choices");
    layer->setItemMargin(Gap);
    // The list is captured as a plain pointer, since its own cells hold this callback and a shared
    // one would keep the list alive in a circle. The tag of each cell is its index in pieces, so
    // exactly the chosen one gets the mark.
    const auto choose = [this, row = layer.get()](int chosen) {
        selectIndex = chosen;
        for (const auto& cell : row->items()) {
            partOf(cell.get(), "choiceMark")->setVisible(cell->tag() == chosen);
        }
    };
    for (int index = 0; index < std::ssize(pieces); ++index) {
        const auto cell = mChoiceCell.clone();
        layer->append(cell);
        cell->setTag(index);
        cell->setVisible(true);
        Button* const icon = partOf<Button>(cell.get(), "btn_itemIcon");
        showIconOn(*icon, pieces[index].item.itemID);
        addCallBackToGUIButton(icon, whileAlive(this, [choose, index](Widget&) { choose(index); }));
        setText(cell.get(), "lab_itemStr", strengthOf(pieces[index].item));
    }
    // Only now are all cells in the list, so the mark can be set on one and taken off the others.
    choose(selectIndex);

    constexpr float QuestionHeight = 48;
    const Size row = layer->contentSize();
    // The sheet is taller than the list by the height of the question, which hangs from the top
    // edge while the list fills the bottom.
    const auto sheet = make<Panel>(Size{row.width, row.height + QuestionHeight});
    layer->setAnchor({0, 0});
    sheet->addChild(layer);
    Text* const question = sheet->add(createLabel("把哪一件放进炉里？", 22));
    question->setAnchor({0.5f, 1});
    question->setPosition({row.width / 2, row.height + QuestionHeight});
    return sheet;
}

void RefiningPage::refine() {
    if (tellToWaitForBag()) return;
    CacheSkyBook& book = the<CacheSkyBook>();
    const int id = mFormula->formulaId;
    // A material is made in the chosen amount, while a piece is made one at a time. A formula
    // without a material item has no place to send and takes the same call with a count of 1.
    if (mFormula->formulaType == Materials) {
        return book.client2ServerComposeLianYaoData(id, nCurrentLianHuaCount);
    }
    if (mFormula->materialItem == 0) return book.client2ServerComposeLianYaoData(id, 1);
    // If the piece has gone from its place, nothing is sent: the first of those left is put on
    // view, and the player has to tap again.
    if (!mPiece.isStillThere()) return setFirstMaterialItem(0);
    book.client2ServerComposeLianYaoDataEquit(id, mPiece.place);
}

}  // namespace game
