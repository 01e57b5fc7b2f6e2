/*
 * Runs strengthening attempts on one chosen piece, singly or in a row. One tap puts the piece into
 * mChosen, another a stone into mSmithyStoneID; sendAttempt sends both and keeps the piece in
 * mAttempt until showStrengthened or endAttempt takes it out. After an answer the hammer plays,
 * with mIsHammering set, and onWorkEnded either starts the next automatic attempt or settles the
 * state. Changes of items come in through followItems, and lookAgain puts them off while an
 * attempt or the hammer is under way. setState keeps the buttons in line with mStrState.
 */
#include "src/ui/smithy/StrengthenTab.h"

#include <algorithm>

#include "src/base/NotifyMgr.h"
#include "src/base/Screens.h"
#include "src/rules/fight/FightingPower.h"
#include "src/rules/items/SmithyRules.h"
#include "src/state/bag/DTBag.h"
#include "src/state/bag/ItemNotice.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/Grids.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

namespace {

constexpr Color GainGreen{10, 224, 10};
constexpr int Certain = 100;
constexpr int RiskyBelow = 70;

void tellOutcome(bool isTaken) {
    tellAtLength(isTaken ? "装备强化成功." : "装备强化失败.");
}

bool isAdmitSmithy() {
    const DTRole& role = the<DTRole>();
    if (role.isCanSmithy && role.strgcd_time < smithy::MostCoolDown) return true;
    tellAtLength("冷却中,请等待或者花费元宝消除CD时间");
    return false;
}

void continueGuide() {
    the<NotifyMgr>().push(NewGuideMgr::ContinueGuide);
}

/// What strengthening leads to: the next skill that it wakes, or the next step if there is one.
std::string aimOf(const ItemRecord& piece) {
    const EquipmentRow* row = the<DTBag>().isEquip(piece.itemID);
    if (row == nullptr) return "";
    for (const SkillAtLevel& skill : row->skill_id_list) {
        const auto* woken = the<Tables>().TB_passiveSkillData.find(skill.skill);
        // Skills already awake are passed over: at +5, with skills at 5 and 10, the one at 10 is
        // named. The first match in the row's order is taken.
        if (woken == nullptr || skill.level <= piece.itemStr) continue;
        return levelText(skill.level) + "(激活)" + woken->skillTxt;
    }
    const bool canRise = row->can_step && piece.itemStep < row->max_step;
    return canRise ? levelText(row->max_strengthen) + "后可进阶（属性不变）"
                   : "属性不变，也不可进阶";
}

}  // namespace

StrengthenTab::StrengthenTab(const Workbench& bench)
    : mBench(bench),
      mChooser(bench.root,
               {.worn = {"btn_body", "layRole"},
                .bag = {"btn_bag", "imgPagBg"},
                .slots = "btnBody",
                .pages = {"pagBag", "btnLeft", "btnRight", "labPage", "SimithyPageNum_"}},
               {.tapped = [this](const PointedItem& piece, Widget&) { choose(piece); },
                .viewChanged =
                    [this] {
                        mDetail.hide();
                        forgetChoice();
                    }}),
      mDetail(bench.root, "layTipDetail") {
    bench.whenTapped("btnStr", [this] { strengthenOnce(); });
    bench.whenTapped("btnAutoStr", [this] { toggleAuto(); });
    bench.whenTapped("btnClose", [this] { closeDetail(); });
    for (int kind = 1; kind <= smithy::StoneKinds; ++kind) {
        CheckBox* const box = bench.widget<CheckBox>("CheckBox", kind);
        const auto changed = [this, kind](bool isTicked) { updateCBShow(kind, isTicked); };
        whenTicked(*box, changed);
        // The picture passes on the opposite of the box's present state and leaves the box alone,
        // since updateCBShow sets all the boxes itself.
        bench.whenTapped("Image" + std::to_string(kind), [=] { changed(!box->isSelected()); });
        getItemGrid(*bench.widget("Image", kind), smithy::stonesOf(kind).front(), 1);
        bench.widget<Text>("LabelStone", kind)
            ->setText("成功率+" + std::to_string(smithy::StoneBonus[kind - 1]) + "%");
    }
}

void StrengthenTab::initStrengthenUI() {
    // Comes before begin, so that the cells are drawn from the arranged bag.
    the<DTBag>().arrangeItem();
    mChooser.begin();
}

void StrengthenTab::leave() {
    // An attempt under way still plays out; in Stopping, onWorkEnded starts no further one and
    // continueStr refuses a late yes.
    if (mStrState == State::Auto) setState(State::Stopping);
}

void StrengthenTab::followItems() {
    mChooser.drawWorn();
    mChooser.drawBag();
    lookAgain();
}

// The choice

void StrengthenTab::choose(const PointedItem& piece) {
    if (isRunning() || piece.item.itemCount == 0) return;
    mChosen = piece;
    mFormer.clear();
    mBench.widget("layTip")->setVisible(true);
    updateLayTip();
    mDetail.slideIn();
}

void StrengthenTab::forgetChoice() {
    mBench.widget("layTip")->setVisible(false);
    mChosen = {};
    // Set directly, since setState(Idle) would also push the guide on. The buttons catch up when
    // choose calls updateLayTip. mAttempt is left alone, as its answer may still come.
    mStrState = State::Idle;
}

void StrengthenTab::closeDetail() {
    mDetail.slideOut();
    forgetChoice();
}

// Each call with Idle tells the guide to go on, even if the state was Idle before. btnAutoStr is
// the cancel button in Auto and is off in all states but that and Idle.
void StrengthenTab::setState(State state) {
    mStrState = state;
    const bool isIdle = state == State::Idle;
    mBench.widget("PanelStoneControl")->setTouchEnabled(!isIdle);
    mBench.setOn({"btnStr"}, isIdle);
    mBench.setOn({"btnClose"}, !isRunning());
    mBench.setOn({"btnAutoStr"}, isIdle || state == State::Auto);
    mBench.widget<Button>("btnAutoStr")->setTitle(state == State::Auto ? "取  消" : "自动强化");
    if (isIdle) continueGuide();
}

// The detail

void StrengthenTab::updateLayTip() {
    constexpr float TitleSize = 30;
    const auto [id, count, time, level, step] = mChosen.item;
    if (count == 0) return;
    showPiece(*mBench.widget("imgDetail"), id, level, step);
    showLine(*mBench.widget("LVTitle"), {itemTip(id)}, TitleSize);
    setText(&mBench.root, "labFighting", the<FightingPower>().getEquipFighting(id, level));
    const bool isAtMaximum = isStrengthenedFully(mChosen.item);
    mBench.widget("PanelCanSmithy")->setVisible(!isAtMaximum);
    mBench.widget("PanelWithMaxLevel")->setVisible(isAtMaximum);
    if (isAtMaximum) {
        showMaximum();
    } else {
        showNextLevel();
    }
    // Reaching the maximum replaces Auto, which ends an automatic run: a piece with a maximum of
    // 10 that goes from +9 to +10 is AtMaximum by the time onWorkEnded asks for Auto. Otherwise
    // the state is set to itself, to refresh the buttons.
    setState(isAtMaximum ? State::AtMaximum : mStrState);
}

void StrengthenTab::showMaximum() {
    const auto [id, count, time, level, step] = mChosen.item;
    const EquipSummary summary = the<FightingPower>().getEquipMainAttInfo(id);
    std::vector<TipLine> steps = captioned("阶位", stepText(step));
    steps.push_back(the<CacheRefineSoul>().isEquipCanForge(id, level, step)
                        ? TipLine{"（可升至" + stepText(step + 1) + "）"}
                        : TipLine{"（不可进阶）", colors::Grey});
    showChange(*mBench.widget("lab_mainAttr_str_V"), captioned(summary.name, summary.value));
    showChange(*mBench.widget("lab_jieshu_str_V"), steps);
    showChange(*mBench.widget("lab_level_str_V"),
               captioned("等级", std::to_string(the<DTBag>().getLv(id))));
}

void StrengthenTab::showNextLevel() {
    const auto [id, count, time, level, step] = mChosen.item;
    const EquipSummary summary = the<FightingPower>().getEquipMainAttInfo(id);
    showChange(*mBench.widget("LVMainAttr"), captioned(summary.name, summary.value));
    showChange(*mBench.widget("LVForm"), captioned("阶位", stepText(step)));
    if (the<DTBag>().isCanStrengthen(id)) {
        showChange(*mBench.widget("LVStr"), captioned("强化", levelText(level) + " "),
                   {{" " + levelText(level + 1), GainGreen}});
    } else {
        showChange(*mBench.widget("LVStr"), captioned("强化", "（不可强化）", colors::Grey));
    }
    setText(&mBench.root, "labOtherGain", aimOf(mChosen.item));
    showStones();
}

int StrengthenTab::baseRate() const {
    return smithy::baseChance(the<Tables>(), mChosen.item.itemStep);
}

void StrengthenTab::countStones() {
    for (int kind = 1; kind <= smithy::StoneKinds; ++kind) {
        showLeft(*mBench.widget<Text>("LabelLastNum", kind), countInBag(smithy::stonesOf(kind)));
    }
}

void StrengthenTab::showStones() {
    countStones();
    // Renews the last choice, since the last stone of that kind may be gone. With none left it
    // passes false, which unticks the box without the notice of missing material.
    updateCBShow(mLastSelectStone,
                 mLastSelectStoneState && countInBag(smithy::stonesOf(mLastSelectStone)) > 0);
}

// Leaves at most one box ticked. `kind` counts from 1, hence the kind - 1 for StoneBonus. If the
// bag holds no stone of that kind, the tick is taken back and the chance is the base alone.
void StrengthenTab::updateCBShow(int kind, bool isTicked) {
    mSmithyStoneID = isTicked ? firstInBag(smithy::stonesOf(kind)) : std::nullopt;
    if (isTicked && !mSmithyStoneID) tellAtLength("材料不足");
    mLastSelectStone = kind;
    mLastSelectStoneState = mSmithyStoneID.has_value();
    for (int each = 1; each <= smithy::StoneKinds; ++each) {
        mBench.widget<CheckBox>("CheckBox", each)
            ->setSelected(each == kind && mLastSelectStoneState);
    }
    // mRate keeps the full sum and only the label is capped: a base of 80 and a bonus of 30 give
    // 110, a notice and a shown 100.
    mRate = baseRate() + (mSmithyStoneID ? smithy::StoneBonus[kind - 1] : 0);
    if (mRate > Certain) tellAtLength("您的强化成功率超过了100%.");
    setText(&mBench.root, "labSuccessRate", std::min(mRate, Certain));
    // A failure sets the strengthening to 0, so a piece at +0 has nothing to lose.
    mBench.widget("labRisk")->setVisible(mRate < Certain && mChosen.item.itemStr > 0);
}

// Attempts

bool StrengthenTab::hasStone() const {
    if (!mSmithyStoneID) tellAtLength("请选择强化材料");
    return mSmithyStoneID.has_value();
}

void StrengthenTab::strengthenOnce() {
    if (!isAdmitSmithy()) return;
    const bool canRise = the<DTBag>().isCanStrengthen(mChosen.item.itemID);
    if (!canRise) tellAtLength("装备已强化到最高等级");
    if (!canRise || !hasStone()) return continueGuide();
    // Only a request that went out changes the state to Single, so a refused one does not leave
    // the tab waiting for an answer.
    if (sendAttempt()) setState(State::Single);
}

void StrengthenTab::toggleAuto() {
    if (mStrState == State::Idle) {
        setState(State::Auto);
        return autoStr();
    }
    // There is no attempt to wait for when another dialog has pushed the question aside.
    setState(mAttempt || mIsHammering ? State::Stopping : State::Idle);
}

// Runs before each attempt of an automatic series, so below 70 the question comes anew each time;
// exactly 70 goes on unasked.
void StrengthenTab::autoStr() {
    if (!isAdmitSmithy() || !hasStone()) return setState(State::Idle);
    if (mRate >= RiskyBelow) return continueStr();
    the<Screens>().openConfirm("", {.textContent = "成功率低于70%,是否继续？"},
                               callback<&StrengthenTab::continueStr>(this),
                               callback<&StrengthenTab::cancelStr>(this));
}

void StrengthenTab::continueStr() {
    // The stones may have gone while the question stood.
    const bool canGoOn = mStrState == State::Auto && isAdmitSmithy() && hasStone();
    if (!canGoOn || !sendAttempt()) setState(State::Idle);
}

// Gives false when nothing went out. Callers ask hasStone first, since the stone is read with
// value(). mAttempt is set only after a successful send, so that it stands for a request without
// an answer.
bool StrengthenTab::sendAttempt() {
    if (mIsHammering || tellToWaitForBag()) return false;
    if (!isStillThere()) {
        closeDetail();
        return false;
    }
    if (!the<DTBag>().sendStrEquip(mChosen.place, mSmithyStoneID.value())) return false;
    mAttempt = mChosen;
    return true;
}

void StrengthenTab::showStrengthened(const ItemPlace& place, bool isTaken) {
    // Taken out at once, so that a further answer counts as one that nobody waits for.
    auto piece = std::exchange(mAttempt, {});
    if (!piece) {
        // He has been told that no answer comes, and goes on with something else.
        tellOutcome(isTaken);
        return lookAgain();
    }
    if (piece->place == place) {
        // The bag may still hold the old record when the answer comes, so the new one is worked
        // out here: +7 becomes +8, or 0 on failure. Until the bag catches up, isStillThere finds
        // the piece by its record in mFormer.
        mFormer.push_back(*piece);
        piece->item.itemStr = isTaken ? piece->item.itemStr + 1 : 0;
        mChooser.draw(*piece);
        // The choice follows only if it is still this piece; by now another may be chosen, or
        // none.
        if (mChosen.place == place && mChosen.item.itemID == piece->item.itemID) mChosen = *piece;
    }
    mIsHammering = true;
    mBench.play({.piece = mBench.widget("imgDetail"),
                 .isAutomatic = mStrState != State::Single,
                 .isGood = isTaken,
                 .atResult =
                     [this, isTaken] {
                         tellOutcome(isTaken);
                         updateLayTip();
                     },
                 .atEnd = [this] { onWorkEnded(); }});
}

void StrengthenTab::onWorkEnded() {
    // Cleared first, because lookAgain and sendAttempt turn back while it is set. lookAgain may
    // close the detail and so change the state, which is therefore read only afterwards.
    mIsHammering = false;
    lookAgain();
    if (mStrState == State::Auto) return autoStr();
    setState(isRunning() ? State::Idle : mStrState);
}

// Gives up waiting for an answer. One that still comes finds mAttempt empty, and its outcome is
// told without the hammer.
void StrengthenTab::endAttempt() {
    if (!std::exchange(mAttempt, {})) return;
    if (isRunning()) setState(State::Idle);
    lookAgain();
}

bool StrengthenTab::isStillThere() const {
    return mChosen.isStillThere() || std::ranges::any_of(mFormer, &PointedItem::isStillThere);
}

void StrengthenTab::lookAgain() {
    // While an answer or the hammer is awaited, the bag and mChosen may differ for good reason;
    // endAttempt and onWorkEnded call this again once that is over.
    if (mAttempt || mIsHammering || mChosen.item.itemCount == 0) return;
    const bool hasStone = !mSmithyStoneID || countInBag({*mSmithyStoneID}) > 0;
    // The bag has caught up with mChosen, so older records no longer pass for the piece.
    if (mChosen.isStillThere()) mFormer.clear();
    if (hasStone && isStillThere()) return countStones();
    // Here the chosen stone has run out or the piece's record has changed. If the place still
    // holds the same itemID, its record is taken over as it stands, say at another level, and
    // updateLayTip also picks a stone anew; a different itemID closes the detail.
    const PointedItem now = PointedItem::at(mChosen.place);
    if (now.item.itemID != mChosen.item.itemID) return closeDetail();
    mChosen = now;
    updateLayTip();
}

}  // namespace game
