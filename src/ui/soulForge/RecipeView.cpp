/*
 * Fills the part of the soul forge that describes one entry. Forge pieces and pills both go
 * through showRecipe, which draws the product, the souls and the right panel; then they add their
 * own attributes and their fee or chance. No state is kept beyond the layout, so the widgets hold
 * what the last call left in them; that is why showRecipe shows again what setDefaultInfo hides.
 */
#include "src/ui/soulForge/RecipeView.h"

#include <algorithm>
#include <array>

#include "src/rules/fight/FightingPower.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/soulForge/SoulLooks.h"

namespace game {

using namespace engine;

namespace {

constexpr int MaterialSlots = 3;
constexpr Color Bright{90, 255, 0};
constexpr float LineGap = 10;
const std::string Unknown = "？？？";

// Cost types count from 1 and the units from 0: type 2 with 50 gives "消耗绑定元宝：50". An amount of 0
// or a type outside 1 to 3 gives no text.
std::string feeOf(const EquipmentRow& target) {
    constexpr std::array Units = {"金币", "绑定元宝", "元宝"};
    const int unit = target.forge_cost_type;
    if (unit < 1 || unit > std::ssize(Units) || target.forge_cost_num == 0) return "";
    return std::string("消耗") + Units[unit - 1] + "：" + std::to_string(target.forge_cost_num);
}

}  // namespace

void RecipeView::createForgeRightPage(const EquipmentRow& source) const {
    const bool isLearned = the<CacheRefineSoul>().isLearnedForgeRecipe(source.id);
    showRecipe(source.name, source.forge_goal_id, source.forge_soul_material, isLearned);
    const EquipmentRow* target = the<DTBag>().isEquip(source.forge_goal_id);
    if (isLearned && target != nullptr) updateItemInfo(*target);
}

void RecipeView::createPharmaceuticalRightPage(const PharmaceuticalRow& pill) const {
    showRecipe(pill.name, pill.id, pill.material_num, true);
    updatePharmaceuticalInfo(pill);
}

void RecipeView::setDefaultInfo(const std::string& terms) const {
    for (int index = 0; index < MaterialSlots; ++index) {
        Widget& slot = materialSlot(index);
        slot.setVisible(true);
        setText(&slot, "soul_name", Unknown);
        partOf(&slot, "soul_count")->setVisible(false);
        partOf(&slot, "soul_icon")->setVisible(false);
    }
    setText(&mRoot, "lab_itemname", Unknown);
    setText(&mRoot, "lab_success", terms);
    showPanels(true);
    // An empty list still clears away the attributes of the entry shown before.
    showAttributes({}, 0);
    partOf(&mRoot, "labNothing")->setVisible(true);
    partOf(&mRoot, "btn_lianyao_cell_select")->setVisible(false);
}

void RecipeView::showRecipe(const std::string& name, int product,
                            const std::vector<ItemCount>& souls, bool isLearned) const {
    Button* const result = partOf<Button>(&mRoot, "btn_lianyao_cell_select");
    result->setVisible(true);
    showFramed(*result, the<DTBag>().getQualityTexture(product), the<DTBag>().getIcon(product));
    for (int index = 0; index < MaterialSlots; ++index) {
        Widget& slot = materialSlot(index);
        // A slot past the end of `souls`, or whose soul isn't in the table, is hidden: with two
        // souls the third slot vanishes.
        const SoulRow* soul =
            index < std::ssize(souls) ? the<Tables>().TB_soul.find(souls[index].id) : nullptr;
        slot.setVisible(soul != nullptr);
        if (soul == nullptr) continue;
        setText(&slot, "soul_name", soul->name);
        setText(&slot, "soul_count", "×" + std::to_string(souls[index].count))->setVisible(true);
        setPicture(&slot, "soul_icon", soulMark(soul->quality))->setVisible(true);
    }
    setText(&mRoot, "lab_itemname", name.empty() ? Unknown : name);
    partOf(&mRoot, "labNothing")->setVisible(false);
    showPanels(isLearned);
}

void RecipeView::showPanels(bool isLearned) const {
    partOf(&mRoot, "pan_info_refine")->setVisible(isLearned);
    partOf(&mRoot, "pan_info_learn")->setVisible(!isLearned);
}

Widget& RecipeView::materialSlot(int index) const {
    return *partOf(&mRoot, "material" + std::to_string(index + 1));
}

void RecipeView::updateItemInfo(const EquipmentRow& target) const {
    constexpr float GapAfterMain = 15;
    const EquipSummary main = the<FightingPower>().getEquipMainAttInfo(target.id);
    std::vector<Line> lines = {Line{{main.name + ": " + main.value}}};
    for (const AttributeValue& added : the<DTBag>().getAdditiveAttribute(target.id)) {
        const std::string text = bonusText(added);
        // The first bonus without text ends the list, so those after it aren't looked at.
        if (text.empty()) break;
        lines.push_back({{text, colors::Dim}});
    }
    showAttributes(lines, GapAfterMain);
    setText(&mRoot, "lab_success", feeOf(target), Bright);
}

void RecipeView::updatePharmaceuticalInfo(const PharmaceuticalRow& pill) const {
    std::vector<Line> lines;
    for (const AttributeValue& added : pill.attr_id) {
        const auto told = attributeSteps({added});
        // There may be nothing told of an attribute, so this is checked before told[0] is read;
        // that or a value of 0 ends the list.
        if (told.empty() || added.value == 0) break;
        lines.push_back({{told[0].name + "："}, {"+" + told[0].value, Bright}});
    }
    showAttributes(lines, LineGap);
    const int chance = pill.suc_ratio;
    // A chance of 100 or more is bright green, 50 to 99 white, less is red.
    const Color odds = chance >= 100 ? Bright : chance >= 50 ? colors::White : colors::Red;
    setText(&mRoot, "lab_success", "成功率：" + std::to_string(chance) + "%", odds);
}

void RecipeView::showAttributes(const std::vector<Line>& lines, float gapAfterFirst) const {
    constexpr float Top = 15;
    constexpr float Side = 5;
    ScrollView& view = *partOf<ScrollView>(&mRoot, "scrollview_item_info");
    const Size box = view.contentSize();
    view.inner().removeAllChildren();
    Node* const sheet = view.inner().add(make<Node>());
    float depth = Top;
    for (const Line& runs : lines) {
        RichText* const line = sheet->add(makeLine(runs));
        // A line that is too wide is wrapped before its height is read, so that the next one
        // starts below all of its rows.
        if (line->contentSize().width > box.width - 2 * Side) {
            line->setBox({box.width - 2 * Side, 0});
        }
        line->setAnchor({0, 1});
        line->setPosition({Side, -depth});
        depth += line->contentSize().height + (&runs == &lines.front() ? gapAfterFirst : LineGap);
    }
    // At least as high as the view, or a few short lines would not start at its upper edge.
    view.setInnerSize({box.width, std::max(box.height, depth)});
    sheet->setPosition({0, view.innerSize().height});
    view.jumpToTop();
}

}  // namespace game
