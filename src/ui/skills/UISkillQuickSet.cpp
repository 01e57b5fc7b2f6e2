#include "src/ui/skills/UISkillQuickSet.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/ui/common/UIEffect.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

constexpr double GuideSeconds = 3;
constexpr int EmptySeat = 0;
constexpr const char* NoUltimate = "res/ui/UISkill/skill_final_null.png";

std::string seatIcon(int row, const char* otherwise) {
    const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(row);
    return skill && !skill->skillIcon.empty() ? skill->skillIcon + SKILLICON_PNG_N : otherwise;
}

/// Which presses lead to it, as in "AAC"; empty without a skill.
std::string keysOf(int row) {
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
    mButtons.clear();
    for (const char key : std::string_view(skillType == TYPE_FINAL ? "123" : "ABCDEF")) {
        const std::string name = std::string("skillquickset_btn_") + key;
        whenTapped(name, [this, seat = mButtons.size()] { reSetPostion(seat); });
        mButtons.push_back(widget<Button>(name));
    }
    if (mWay == SKILLQUICK_WAY::guide) {
        reSetPostion(std::nullopt);
        schel.start([this](double) { closeUI(); }, GuideSeconds);
    }
    updateUI();
}

void UISkillQuickSet::onExit() {
    UIBase::onExit();
    schel.stop();
}

void UISkillQuickSet::closeUI() {
    if (mWay == SKILLQUICK_WAY::guide) the<NotifyMgr>().push(SkillGuideEnd);
    schel.stop();
    auto& keys = the<CacheSkillQuickSet>();
    if (keys.isLayoutKnown()) keys.saveSkillQuickKey(keys.getSkillQuickPositon());
    close();
}

std::span<int> UISkillQuickSet::seatsIn(CacheSkillQuickSet::Seats& seats) const {
    if (skillType == TYPE_INITIATIVE) return seats.normal;
    return skillType == TYPE_FINAL ? seats.ultimate : std::span<int>();
}

void UISkillQuickSet::reSetPostion(std::optional<std::size_t> seat) {
    auto& keys = the<CacheSkillQuickSet>();
    CacheSkillQuickSet::Seats seats = keys.getSkillQuickPositon();
    const std::span<int> rows = seatsIn(seats);
    if (!keys.isLayoutKnown() || (seat && *seat >= rows.size())) return;
    std::ranges::replace_if(
        rows, [this](int row) { return skillClassOf(row) == skillClassOf(mRow); }, EmptySeat);
    const auto chosen = seat ? rows.begin() + static_cast<std::ptrdiff_t>(*seat)
                             : std::ranges::find(rows, EmptySeat);
    if (chosen != rows.end()) *chosen = mRow;
    keys.setSkillQuickPositon(seats);
    updateUI();
}

void UISkillQuickSet::updateUI() {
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
    const auto holds = [rows](int row) { return std::ranges::count(rows, row) > 0; };
    setText(root, "labHint",
            holds(mRow)        ? "放好了。想换个位置，点一下就行"
            : holds(EmptySeat) ? "点一个位置，把新技能放上去"
                               : "位置满了。点谁，新技能就换下谁");
}

void UISkillQuickSet::showNormalSeat(std::size_t seat, int row) {
    mButtons[seat]->setNormalPicture(seatIcon(row, "res/icon/skill/null.png"));
    setText(root, std::string("skillquickset_keys_") + "ABCDEF"[seat], keysOf(row));
    if (mWay != SKILLQUICK_WAY::guide || row != mRow) return;
    if (const auto effect = UIEffect::create("26000017")) {
        mHighlight = addCentred(*mButtons[seat], effect);
        effect->playerAction();
    }
}

void UISkillQuickSet::showUltimateSeat(std::size_t seat, int row) {
    setPicture(root, "skillquickset_skillicon" + std::to_string(seat + 1),
               seatIcon(row, NoUltimate));
    mButtons[seat]->setNormalPicture(row == EmptySeat ? NoUltimate
                                                      : "res/ui/GenericUI/G_skill_final_bg_N.png");
}

}  // namespace game
