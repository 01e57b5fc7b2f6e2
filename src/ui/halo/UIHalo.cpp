/*
 * Shows the halos as pages and, apart from them, the level that is trained. The pages are built
 * once on entry; afterwards a push from `UIHaloMgr` or a change in the bag redraws level, stars
 * and button through `updateHaloData`. Turning a page runs only `setBtn`. Taps send requests and
 * leave the drawing to those events.
 */
#include "src/ui/halo/UIHalo.h"

#include "src/state/bag/DTBag.h"
#include "src/state/growth/UIHaloMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/AttributeRows.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/motion/PreviewStage.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

using namespace engine;

namespace {

// Step 2 with level 3 gives "2阶3级".
std::string haloRank(const HaloRow& row) {
    return std::to_string(row.step) + "阶" + std::to_string(row.lev) + "级";
}

}  // namespace

void UIHalo::onEnter() {
    UIBase::onEnter();
    whenTapped("btn_back", [this] { close(); });
    whenTapped("btn_upLevel", [] { the<UIHaloMgr>().sendUpLevel(); });
    whenTapped("btn_show", [this] {
        UIHaloMgr& halos = the<UIHaloMgr>();
        if (const HaloRow* halo = selectedHalo()) {
            // The flag is false for the halo that is worn and true for another, so one button both
            // puts on and takes off.
            halos.sendUseHalo(halo->id, halos.haloData.cur_halo_id != halo->id);
        }
    });
    whenTapped("img_material", [this] {
        // `showCost` leaves the item's id in the picture's tag, so the tap needs no look at the
        // level row.
        showItem({.item = {.itemID = static_cast<int>(widget("img_material")->tag())}});
    });
    // The pages come first, since `updateHaloData` ends in `setBtn`, which reads `mPages` and the
    // current page.
    initPageView();
    updateHaloData();
    for (const char* event : {UIHaloMgr::UPDATED, DTBag::GRID_CHANGED}) {
        the<NotifyMgr>().reg(event, callback<&UIHalo::updateHaloData>(this));
    }
}

void UIHalo::initPageView() {
    constexpr float Scale = 1.3f;
    constexpr float FeetHeight = 50;
    PageView* const view = widget<PageView>("pv_halo");
    const Size size = view->contentSize();
    // The stage is enlarged by 1.3, so it is made smaller by the same factor to fill the page: a
    // width of 260 becomes 200 and is drawn as 260 again. The feet are divided likewise and end up
    // 50 above the page's lower edge.
    const Size seen{size.width / Scale, size.height / Scale};
    const CreateRoleRow* hero = the<Tables>().TB_createRole.find(the<DTRole>().profession);
    mPages = UIHaloMgr::getVisibleHalos();
    for (const HaloRow* halo : mPages) {
        const auto page = make<Panel>(size);
        view->addPage(page);
        PreviewStage* const stage = page->add(make<PreviewStage>(seen));
        stage->setScale(Scale);
        // Without a row for the profession the page stays, only empty, so that page numbers still
        // match the places in `mPages`.
        if (hero == nullptr) continue;
        stage->addModel(hero->armature, {seen.width / 2, FeetHeight / Scale},
                        {.cur_halo_id = halo->id});
    }
    view->setPageListener([this](int) { setBtn(); });
}

void UIHalo::updateHaloData() {
    const HaloData& halo = the<UIHaloMgr>().haloData;
    const HaloRow* level = haloRowOf(the<Tables>(), halo);
    // Without a row for the present level only the training part is hidden; stars and button are
    // still brought up to date.
    widget("training")->setVisible(level != nullptr);
    if (level != nullptr) showLevel(*level);
    showStarRow(root, "img_star_", [&](int star) { return star <= halo.lev; });
    setBtn();
}

void UIHalo::showLevel(const HaloRow& level) {
    // Levels follow each other by id, so the rows must be numbered without gaps. A missing
    // successor marks the top level.
    const HaloRow* next = the<Tables>().TB_halo.find(level.id + 1);
    const std::int64_t exp = the<UIHaloMgr>().haloData.exp;
    const auto coming = next ? next->add_property : std::vector<AttributeValue>();
    showAttributeRows(root, attributeSteps(level.add_property, coming));
    setText(root, "lb_class", level.halo_name + " " + haloRank(level));
    // A level that asks for no experience counts as full: it reads "MAX" and gets a whole bar,
    // without a fraction of `up_exp`.
    const bool isFull = level.up_exp <= 0;
    setText(root, "lb_progress", isFull ? "MAX" : fractionText(exp, level.up_exp));
    widget<LoadingBar>("pb_level")
        ->setPercent(isFull ? 100 : percentOf(static_cast<double>(exp), level.up_exp));
    showCost(level, next == nullptr);
}

void UIHalo::showCost(const HaloRow& level, bool isTop) {
    const bool hasItem = !level.up_items.empty();
    // The top level loses the button and the cost, but keeps the material if its row names one. Of
    // several items only the first is shown.
    widget("btn_upLevel")->setVisible(!isTop);
    widget("material")->setVisible(hasItem);
    widget("cost")->setVisible(hasItem && !isTop);
    if (!hasItem) return;
    const DTBag& bag = the<DTBag>();
    const ItemCount& item = level.up_items.front();
    setPicture(root, "img_material", bag.getIcon(item.id))->setTag(item.id);
    setText(root, "lb_material", bag.getItemCountByItemID(item.id));
    const Text* name = setText(root, "lb_upLevel_tips_material", "【" + bag.getName(item.id) + "】",
                               bag.getQualityColor(item.id));
    placeAfter(*setText(root, "lb_upLevel_tips_nb", "X" + std::to_string(item.count)), *name);
}

const HaloRow* UIHalo::selectedHalo() const {
    const int page = widget<PageView>("pv_halo")->currentPage();
    return page < std::ssize(mPages) ? mPages[page] : nullptr;
}

void UIHalo::setBtn() {
    const int page = widget<PageView>("pv_halo")->currentPage();
    widget("Image_left")->setVisible(page > 0);
    widget("Image_right")->setVisible(page == 0 || page + 1 < std::ssize(mPages));
    const HaloRow* selected = selectedHalo();
    if (selected == nullptr) return;
    setText(root, "lb_halo_name", selected->halo_name);
    const HaloData& halo = the<UIHaloMgr>().haloData;
    const bool isReached = halo.hasReached(*selected);
    Button* const button = widget<Button>("btn_show");
    // A halo not yet reached has its button disabled, and the title names the rank it needs
    // instead of an action.
    setBtnState(button, isReached);
    button->setTitle(!isReached                         ? haloRank(*selected)
                     : halo.cur_halo_id == selected->id ? "取消显示"
                                                        : "显示");
}

}  // namespace game
