/*
 * Sorts the profession's skills into three lists by kind and keeps the list, the stage and the
 * detail panel on one selection. A change of tab or a tap in the list ends in
 * `skill_selectedBriefFunc`, which stores the class in `selectSkillTempID`. The upgrade button
 * sends that class to `CacheSkill`, and the events for skill, role and bag bring the screen up to
 * date through `refresh`.
 */
#include "src/ui/skills/UISkill.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkill.h"
#include "src/ui/common/Grids.h"
#include "src/ui/items/UIBagMoney.h"

namespace game {

using namespace engine;

namespace {

bool asksForPassives(const Value& arguments) {
    const Value& page = arguments.isTable() ? arguments["page"] : arguments;
    return page.text() == "TYPE_PASSIVITY" || whole(page) == TYPE_PASSIVITY;
}

}  // namespace

UISkill::UISkill(const Value& arguments)
    : mFirstTab(asksForPassives(arguments) ? Passive : Active) {}

void UISkill::onEnter() {
    UIBase::onEnter();
    UIBagMoney::addTo(*this);
    initSkillData();
    whenTapped("skill_backBtn", [this] { close(); });
    whenTapped("skillinfo_upgradeBtn", [this] {
        // The id is 0 until a skill has been described, and then there is nothing to ask for.
        if (selectSkillTempID > 0) the<CacheSkill>().UpgradeSkillData(selectSkillTempID);
    });
    // The preview and the list must exist before a tab is chosen, because `showTab` uses both.
    mPreview.emplace(root);
    mList.emplace(root, [this](int skillClass) { onSkillTapped(skillClass); });
    mTabs.emplace(root, std::vector<TabGroup::Tab>{{"skill_initiativeBtn"}, {"skill_passivityBtn"}},
                  [this](int) { showTab(); });
    mTabs->choose(mFirstTab);
    refresh();
    tellGuide();
    // Registered last, since `updateItem` reaches into `mList`, which is empty before this point.
    for (const char* event : {CacheSkill::RAISED, DTRole::CHANGED, DTBag::GRID_CHANGED}) {
        the<NotifyMgr>().reg(event, callback<&UISkill::updateItem>(this));
    }
}

void UISkill::onExit() {
    UIBase::onExit();
    // `mPreview` is empty from here on, so `preview()` may be called only between entering and
    // leaving.
    mPreview.reset();
}

void UISkill::initSkillData() {
    std::vector<const SkillLevRow*> firstRows;
    for (const int skillClass : the<CacheSkill>().getPlayerSkillTable()) {
        // The row of a class's first level is the class plus 1: class 5200 is looked up as row
        // 5201. A class without that row is left out of the lists.
        if (const auto* row = the<Tables>().TB_skill_lev.find(skillClass + 1)) {
            firstRows.push_back(row);
        }
    }
    // Orders by the required role level and then by id, so (10, 5201) comes before (10, 5301), and
    // both before (12, 5101).
    std::ranges::sort(firstRows, {},
                      [](const SkillLevRow* row) { return std::pair(row->player_lev, row->id); });
    // The lists are filled by appending, so a second run without this would double their entries.
    mInitiativeSkillTable = mFinalSkillTable = mPassivitySkillTable = {};
    for (const SkillLevRow* row : firstRows) {
        // A counterattack joins the active skills whatever its own type is, because this is asked
        // before the type is compared with `TYPE_FINAL`.
        const bool isActive =
            row->skill_type == TYPE_INITIATIVE || CacheSkill::isCounterattack(row->id);
        auto& list = isActive                        ? mInitiativeSkillTable
                     : row->skill_type == TYPE_FINAL ? mFinalSkillTable
                                                     : mPassivitySkillTable;
        list.push_back(skillClassOf(row->id));
    }
}

void UISkill::showTab() {
    const bool isActive = mTabs->current() == Active;
    const std::vector<int>& rows = isActive ? mInitiativeSkillTable : mPassivitySkillTable;
    // Stops what the other tab was playing or loading before the key row changes under it.
    mPreview->setRoleRestore();
    mList->show(rows, isActive ? mFinalSkillTable : std::vector<int>());
    const auto first = rows.empty() ? std::nullopt : SkillFacts::of(rows.front());
    // The first skill is only laid out in the key row here; it takes a tap to play it. On the
    // passive tab the row is emptied.
    mPreview->selectSkillPlayinfo(first && isActive ? first->blow() : nullptr);
    if (first) skill_selectedBriefFunc(rows.front());
}

void UISkill::onSkillTapped(int skillClass) {
    skill_selectedBriefFunc(skillClass);
    const auto skill = SkillFacts::of(skillClass);
    if (!skill || mTabs->current() != Active) return;
    mPreview->selectSkillPlayinfo(skill->blow());
    mPreview->playSkillAnimation(skill->row);
}

// Describes the selected skill again, because its price, level and colours depend on the role and
// the bag. The preview is left alone, so a skill that is playing goes on.
void UISkill::refresh() {
    setText(root, "skill_sp", the<DTRole>().SP);
    setText(root, "skill_money", the<DTRole>().money);
    mList->refresh();
    skill_selectedBriefFunc(selectSkillTempID);
}

void UISkill::skill_selectedBriefFunc(int skillClass) {
    const auto skill = SkillFacts::of(skillClass);
    // A class that yields no facts leaves the old selection and the panel as they were.
    if (!skill) return;
    selectSkillTempID = skillClass;
    // Without a next row the skill is at its top level: the level turns red, the requirement reads
    // "?", the prices are 0 and the button is switched off.
    const SkillLevRow* const next = skill->next;
    skill->showOn(root, "能量");
    widget<Text>("skillinfo_level_v")->setTextColor(next ? colors::White : colors::Red);
    setText(root, "skillinfo_levelneed_v", next ? std::to_string(next->player_lev) : "?",
            skill->needsHigherRole() ? colors::Red : colors::White);
    for (const char* line :
         {"skillinfo_cd", "skillinfo_cd_v", "skillinfo_xiaohao", "skillinfo_xiaohao_v"}) {
        widget(line)->setVisible(skill->row.skill_type != TYPE_PASSIVITY);
    }
    const std::string& desc = skill->row.desc;
    setText(root, "skillinfo_desc", desc.empty() ? "" : std::string(10, ' ') + desc);

    Button* const upgrade = widget<Button>("skillinfo_upgradeBtn");
    setBtnState(upgrade, next != nullptr);
    // Whether the skill is still to be learned is asked first, since such a skill can have a next
    // level too.
    upgrade->setTitle(skill->isYetToGrasp() ? "领 悟" : next ? "升 级" : "满 级");
    showNeededItem(*skill);
    showPrice(root, "itemMoney", Currency::Coins, next ? next->money : 0);
    showPrice(root, "itemSp", Currency::TrueQi, next ? next->sp : 0);
    // The tab decides here and not the skill's type, so a counterattack gets the same panel as the
    // active skills around it.
    widget("panel_item_use")->setVisible(mTabs->current() == Active);
    widget("panel_sp_use")->setVisible(mTabs->current() == Passive);
}

// Shows the first item that the next level needs. With 2 held of 5 it reads a red "2" and a green
// "/5". At the top level the item of the present row stands in, with a red "0/0".
void UISkill::showNeededItem(const SkillFacts& skill) {
    Widget& holder = *widget("use_item");
    holder.removeAllChildren();
    // Cleared first, so that a skill that needs no item does not keep the text of the one before.
    for (const char* label : {"useItemName", "mynum", "upLvUseNum"}) setText(root, label, "");
    const std::vector<ItemCount>& items = (skill.next ? *skill.next : skill.row).needItem;
    if (items.empty()) return;

    const ItemCount& item = items.front();
    const DTBag& bag = the<DTBag>();
    const bool isTop = skill.next == nullptr;
    const int held = isTop ? 0 : bag.getItemCountByItemID(item.id);
    addCentred(holder, isTop ? getGrid(GRIDTYPE_ITEM, {item.id}) : getRewardsGrid(item.id));
    setText(root, "useItemName", bag.getName(item.id) + (isTop ? "：" : ""));
    const Text* heldLabel =
        setText(root, "mynum", held, isTop || held < item.count ? colors::Red : colors::Green);
    // Placed by the label of the held count, so that it follows however many digits that has.
    placeAfter(*setText(root, "upLvUseNum", "/" + std::to_string(isTop ? 0 : item.count),
                        isTop ? colors::Red : colors::Green),
               *heldLabel);
}

}  // namespace game
