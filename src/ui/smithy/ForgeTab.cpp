/*
 * Lists the pieces that CacheRefineSoul offers for a step up, shows the chosen one in a sliding
 * detail and sends the request to raise it. A tap on a cell copies its candidate into
 * mSelectEquipTab, and the detail is drawn from that copy. A tap on btn_forge copies it once more
 * into mSent, from which playForgeEffect draws the result. updateDetailView and its helpers
 * dereference mSelectEquipTab unchecked, so a piece has to be chosen before they run. While
 * mIsHammering is set, a change of items redraws the list but not the detail.
 */
#include "src/ui/smithy/ForgeTab.h"

#include "src/rules/fight/FightingPower.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

ForgeTab::ForgeTab(const Workbench& bench)
    : mBench(bench),
      mPages(bench.root,
             {"forgePageView", "btnForgeLeft", "btnForgeRight", "labForgePage", "ForgePageNum_"},
             [this](int index) {
                 // The pages can have cells beyond the last candidate; a tap on one of those does
                 // nothing.
                 if (index >= std::ssize(mCandidates)) return;
                 mSelectEquipTab = mCandidates[index];
                 showDetail(true);
             }),
      mDetail(bench.root, "panel_detail") {
    bench.whenTapped("btn_forge", [this] { clickGoToForgeCallBack(); });
    bench.whenTapped("btn_close", [this] { showDetail(false); });
    bench.whenTapped("btn_scroll", [this] { showDetail(false); });
    bench.whenTapped("btn_equip", [this] {
        // The last choice outlasts the closing of the detail, so this button can bring it back;
        // before the first choice there is nothing to show.
        if (mSelectEquipTab) {
            showDetail(true);
        } else {
            refreshForge();
        }
    });
}

void ForgeTab::initForgeUI() {
    mDetail.hide();
    markView(false);
    refreshForge();
}

void ForgeTab::refreshForge() {
    // mCandidates and pieces are filled in step, so that the index that mPages reports for a cell
    // is also the index in mCandidates.
    mCandidates.clear();
    std::vector<ItemRecord> pieces;
    for (const auto& [place, item] : the<CacheRefineSoul>().getEquipList()) {
        mCandidates.push_back({place, item});
        pieces.push_back(item);
    }
    mPages.show(pieces);
    mBench.widget("panel_noEquipLab")->setVisible(pieces.empty());
    setText(&mBench.root, "lab_notItem", "没有可进阶装备\n（强化满级装备才可进阶）");
}

void ForgeTab::followItems() {
    refreshForge();
    // During the hammering a redraw would replace the picture under the hammer and could switch
    // btn_forge on again.
    if (mSelectEquipTab && !mIsHammering) updateDetailView();
}

void ForgeTab::showDetail(bool isShown) {
    markView(isShown);
    if (!isShown) return mDetail.slideOut();
    updateDetailView();
    mDetail.slideIn();
}

void ForgeTab::markView(bool isDetail) {
    mBench.widget("imgEquip")->setVisible(isDetail);
    mBench.widget("btn_scroll")->setBright(isDetail);
    mBench.widget("btn_equip")->setBright(!isDetail);
}

void ForgeTab::updateDetailView() {
    const auto [id, count, time, level, step] = mSelectEquipTab->item;
    const bool canRise = the<CacheRefineSoul>().isEquipCanForge(id, level, step);
    mBench.setOn({"btn_forge"}, canRise);
    mBench.widget<Button>("btn_forge")->setTitle(canRise ? "进  阶" : "不可进阶");
    showItemName(&mBench.root, "lab_equipName", id);
    setText(&mBench.root, "labFighting2", the<FightingPower>().getEquipFighting(id, level));
    showValues(canRise);
    updateMaterialPanel();
    showPiece(*mBench.widget("imgEquip"), id, level, step);
}

void ForgeTab::showValues(bool canRise) {
    const auto [id, count, time, level, step] = mSelectEquipTab->item;
    const EquipSummary summary = the<FightingPower>().getEquipMainAttInfo(id);
    Widget& area = *mBench.widget("forgePanel_attr");
    std::vector<TipLine> power = captioned(summary.name, summary.value);
    if (canRise) power.push_back({"（不变）"});
    // A piece that cannot rise gets an empty second half, for which showChange draws no arrow. One
    // at +10 and step 2 that can rise shows +10 turning into a red 0, and 2阶 into 3阶.
    const auto then = [canRise](const std::string& text, Color color) {
        return canRise ? std::vector<TipLine>{{text, color}} : std::vector<TipLine>();
    };
    showChanges(area,
                {{power},
                 {captioned("强化", levelText(level)), then("0", colors::Red)},
                 {captioned("阶位", stepText(step)), then(stepText(step + 1), colors::Yellow)},
                 {captioned("等级", std::to_string(the<DTBag>().getLv(id)))}});
}

void ForgeTab::updateMaterialPanel() {
    const ItemRecord& piece = mSelectEquipTab->item;
    Widget& area = *mBench.widget("panel_material");
    if (the<CacheRefineSoul>().isEquipMaxStep(piece.itemID, piece.itemStep)) {
        area.removeAllChildren();
        addCentred(area, createLabel("已到达最高阶", 22));
        return;
    }
    std::vector<Change> lines = {{{{"进阶材料", colors::Yellow}}, {}, 24}};
    // The price stands in the row of the step to be reached: a piece at step 2 reads row 3.
    // Without such a row only the caption is shown.
    if (const EquipadvanceRow* target = the<Tables>().TB_equipadvance.find(piece.itemStep + 1)) {
        for (const auto& [first, second, needed] : target->cost_material) {
            // Both ids count together towards one need: 3 of the first and 2 of the second meet a
            // need of 5. Only the first gives the line its name.
            const int held = countInBag({first, second});
            std::vector<TipLine> runs = heldOfNeeded(held, needed);
            if (held >= needed) runs.back().color = colors::Green;
            runs.insert(runs.begin(), {the<DTBag>().getName(first) + "        "});
            lines.push_back({runs});
        }
    }
    showChanges(area, lines);
}

void ForgeTab::clickGoToForgeCallBack() {
    if (!mSelectEquipTab || tellToWaitForBag()) return;
    // The piece may have gone from its place since it was chosen; then nothing is sent and the
    // list is drawn anew.
    if (!mSelectEquipTab->isStillThere()) {
        refreshForge();
        return showDetail(false);
    }
    mSent = *mSelectEquipTab;
    the<CacheRefineSoul>().client2ServerComposeRefineSoulDataEquip(mSent.item.itemID, mSent.place);
}

void ForgeTab::playForgeEffect() {
    // A smithy that was opened after the request knows of no piece.
    if (mSent.item.itemCount == 0) return refreshForge();
    Widget* const picture = mBench.widget("imgEquip");
    mIsHammering = true;
    mBench.setOn({"btn_forge", "btn_close"}, false);
    // Holds its own copy of the sent record and shows what a rise leaves: strengthening 0 and one
    // step more, so +10 at step 2 is drawn as +0 at step 3.
    const auto showRisen = [picture, sent = mSent.item] {
        showPiece(*picture, sent.itemID, 0, sent.itemStep + 1);
    };
    mBench.play({.piece = picture, .atResult = showRisen, .atEnd = [this, picture] {
                     mIsHammering = false;
                     showNotice("进阶成功", DoneTip);
                     // Both go on whatever the piece; the next updateDetailView sets btn_forge by
                     // what the piece chosen then can do.
                     mBench.setOn({"btn_forge", "btn_close"}, true);
                     mBench.playEffectGetItem(*picture);
                     refreshForge();
                     showDetail(false);
                 }});
}

}  // namespace game
