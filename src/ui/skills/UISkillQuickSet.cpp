/*
 * Lets the player move one skill to another seat of the key layout. `onEnter` reads the skill's
 * type, which decides the panel, the buttons and, through `seatsIn`, the group of seats that the
 * other methods work on. A tap runs `reSetPostion`, which swaps two seats in a copy, hands the
 * copy to `CacheSkillQuickSet` and redraws from there. `onExit` has the layout saved.
 */
#include "src/ui/skills/UISkillQuickSet.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/ui/common/UIEffect.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

constexpr double GuideSeconds = 3;
/// As many as the fight's HUD shows.
constexpr std::string_view NormalSeats = "ABCDEFGHI";
constexpr const char* NoUltimate = "res/ui/UISkill/skill_final_null.png";

// A row that the table lacks and a skill without an icon both give `otherwise`.
std::string seatIcon(int row, const char* otherwise) {
    const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(row);
    return skill && !skill->skillIcon.empty() ? skill->skillIcon + SKILLICON_PNG_N : otherwise;
}

/// Which presses lead to it, as in "AAC"; empty without a skill.
std::string keysOf(int row) {
    // Goes from the row of the skill book by its `skillDataID` to the row that holds the keys; a
    // gap at either step gives an empty text.
    const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(row);
    const SkilldataRow* blow =
        skill ? the<Tables>().TB_skilldata.find(skill->skillDataID) : nullptr;
    return blow ? blow->skillKey : "";
}

}  // namespace

UISkillQuickSet::UISkillQuickSet(const Value& arguments)
    : UISkillQuickSet(whole(arguments[1]), static_cast<SKILLQUICK_WAY>(whole(arguments[2]))) {}

void UISkillQuickSet::onEnter() {
    UIBase::onEnter();
    if (const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(mRow)) {
        skillType = skill->skill_type;
        setText(root, "labName", skill->name);
        setPicture(root, "imgSkill", skill->skillIcon + SKILLICON_PNG_N);
        placeAfter(*setText(root, "labKeys", keysOf(mRow)), *widget("labName"), 20);
    }
    widget("skillquickset_pan1")->setVisible(skillType == TYPE_INITIATIVE);
    widget("skillquickset_pan2")->setVisible(skillType == TYPE_FINAL);
    whenTapped("skillquickset_back", [this] { closeUI(); });
    // The place of a button in this list is its seat number, so the list has to start empty.
    mButtons.clear();
    // Both choices become a `string_view`, so the loop does not meet the zero that ends the
    // literal "123". A passive skill runs through the letters as well, but its panels are hidden
    // and `seatsIn` gives it no seats.
    for (const char key : skillType == TYPE_FINAL ? "123" : NormalSeats) {
        const std::string name = std::string("skillquickset_btn_") + key;
        // The size is taken before the button is added, and so is that button's own index: 0 for
        // A, 8 for I.
        whenTapped(name, [this, seat = mButtons.size()] { reSetPostion(seat); });
        mButtons.push_back(widget<Button>(name));
    }
    // Runs once per entry, because it shifts the panel from wherever it stands.
    if (skillType == TYPE_INITIATIVE) showNormalPlaces();
    closeSoon();
    updateUI();
}

void UISkillQuickSet::onExit() {
    UIBase::onExit();
    // Also when a fight has begun meanwhile.
    auto& keys = the<CacheSkillQuickSet>();
    // Saved on every exit, whether or not a seat has changed, but never while the layout is
    // unknown.
    if (keys.isLayoutKnown()) keys.saveSkillQuickKey(keys.getSkillQuickPositon());
}

void UISkillQuickSet::closeSoon() {
    if (mWay == SKILLQUICK_WAY::guide) schel.start([this](double) { closeUI(); }, GuideSeconds);
}

void UISkillQuickSet::closeUI() {
    if (mWay == SKILLQUICK_WAY::guide) the<NotifyMgr>().push(SkillGuideEnd);
    close();
}

// The span points into the caller's `seats`: writing through it changes them, and they must
// outlive it.
std::span<int> UISkillQuickSet::seatsIn(CacheSkillQuickSet::Seats& seats) const {
    if (skillType == TYPE_INITIATIVE) return seats.normal;
    return skillType == TYPE_FINAL ? seats.ultimate : std::span<int>();
}

void UISkillQuickSet::reSetPostion(std::size_t seat) {
    // Comes before the checks, so that even a tap that changes nothing puts off the closing.
    closeSoon();
    auto& keys = the<CacheSkillQuickSet>();
    CacheSkillQuickSet::Seats seats = keys.getSkillQuickPositon();
    const std::span<int> rows = seatsIn(seats);
    // Compared by class, because the seat may hold the row of another level of the same skill.
    const auto own = std::ranges::find(rows, skillClassOf(mRow), skillClassOf);
    // Covers a place beyond the known seats, a skill that has no seat yet, and a passive one, for
    // which `rows` is empty.
    if (seat >= rows.size() || own == rows.end()) return;
    // With the skill on seat 0 a tap on seat 3 turns a, b, c, d into d, b, c, a. A tap on its own
    // seat changes nothing.
    std::swap(*own, rows[seat]);
    keys.setSkillQuickPositon(seats);
    updateUI();
}

/// As many as there are, in the middle.
void UISkillQuickSet::showNormalPlaces() {
    const std::size_t count = the<CacheSkillQuickSet>().getSkillQuickPositon().normal.size();
    for (std::size_t seat = count; seat < mButtons.size(); ++seat) {
        mButtons[seat]->parent()->setVisible(false);
    }
    const float pitch = mButtons[1]->parent()->x() - mButtons[0]->parent()->x();
    // With nine buttons and six seats three are hidden, and the panel moves right by one and a
    // half pitches. The `min` keeps the unsigned subtraction from wrapping if there are more seats
    // than buttons.
    const auto hidden = static_cast<float>(mButtons.size() - std::min(count, mButtons.size()));
    Widget* const places = widget("skillquickset_pan1_bg");
    places->setX(places->x() + hidden * pitch / 2);
}

void UISkillQuickSet::updateUI() {
    // The effect hangs on the button where the skill was last, which a swap may have changed.
    if (mHighlight) mHighlight->removeFromParent();
    CacheSkillQuickSet::Seats seats = the<CacheSkillQuickSet>().getSkillQuickPositon();
    const std::span<int> rows = seatsIn(seats);
    for (std::size_t seat = 0; seat < std::min(rows.size(), mButtons.size()); ++seat) {
        if (skillType == TYPE_FINAL) {
            showUltimateSeat(seat, rows[seat]);
        } else {
            showNormalSeat(seat, rows[seat]);
        }
    }
}

void UISkillQuickSet::showNormalSeat(std::size_t seat, int row) {
    mButtons[seat]->setNormalPicture(seatIcon(row, "res/icon/skill/null.png"));
    setText(root, std::string("skillquickset_keys_") + NormalSeats[seat], keysOf(row));
    // Only the guide way marks the seat of the new skill, again by class and not by row.
    if (mWay != SKILLQUICK_WAY::guide || skillClassOf(row) != skillClassOf(mRow)) return;
    if (const auto effect = UIEffect::create("26000017")) {
        mHighlight = addCentred(*mButtons[seat], effect);
        effect->playerAction();
    }
}

void UISkillQuickSet::showUltimateSeat(std::size_t seat, int row) {
    // The layout counts its icons from 1, so seat 0 is "skillquickset_skillicon1".
    setPicture(root, "skillquickset_skillicon" + std::to_string(seat + 1),
               seatIcon(row, NoUltimate));
    // Row 0 is an empty seat, for which the button takes the same picture as the icon.
    mButtons[seat]->setNormalPicture(row == 0 ? NoUltimate
                                              : "res/ui/GenericUI/G_skill_final_bg_N.png");
}

}  // namespace game
