/*
 * Builds a scrolling list of skills: full rows first, then small tiles three abreast. `show`
 * clones the items and records them in `mItems` by skill class; `refresh` and `showFrames` later
 * update those same widgets without rebuilding. Touches pass through `onItemTouch`, which moves
 * the selection and then calls the function given to the constructor.
 */
#include "src/ui/skills/SkillList.h"

#include "src/ui/common/lines/Lines.h"
#include "src/ui/skills/SkillFacts.h"
#include "src/ui/skills/SkillKeys.h"

namespace game {

using namespace engine;

namespace {

constexpr float ITEMDISTANCE_X = 5;
constexpr float ITEMDISTANCE_Y = 10;
constexpr std::size_t TilesAbreast = 3;

/// It bobs all the time, so that a refresh neither restarts nor displaces it.
void letArrowBob(Node& arrow) {
    constexpr float Rise = 15;
    constexpr double Seconds = 0.5;
    arrow.runAction(act::forever(
        act::sequence(act::moveBy(Seconds, {0, Rise}), act::moveBy(Seconds, {0, -Rise}))));
}

void loadSkillItemInfo(const Widget& item, const SkillFacts& skill) {
    const SkillLevRow& row = skill.row;
    partOf(&item, "skillitem_type")
        ->setVisible(skill.isShownAsPassive() || row.skill_type == TYPE_FINAL);
    // Level 0 selects the picture for an unlearned skill.
    setPicture(&item, "skillIcon",
               row.skillIcon + (skill.level == 0 ? SKILLICON_PNG_D : SKILLICON_PNG_N));
    partOf(&item, "skill_updateFlag")->setVisible(skill.canUpgrade());
    // A skill without a blow gets an empty combination, which clears keys left from before.
    showCombination(*partOf(&item, "skill_combine"), skill.blow() ? skill.blow()->skillKey : "");
    setText(&item, "skill_name", row.name);
    // An active skill shows its level even at 0. For a passive one at level 0, the words tell
    // whether it can be learned now.
    if (!skill.isYetToGrasp()) {
        setText(&item, "skill_level", "Lv." + std::to_string(skill.level), colors::White);
    } else if (skill.canUpgrade()) {
        setText(&item, "skill_level", "可领悟", colors::Green);
    } else {
        setText(&item, "skill_level", "未领悟", colors::Red);
    }
}

}  // namespace

SkillList::SkillList(const Node* root, std::function<void(int)> tapped)
    : mList(*convertListView(partOf(root, "skill_scrolPan"), Direction::Vertical, Gravity::Left)),
      mWidth(partOf(root, "skill_scrollPos")->contentSize().width),
      mFaces(loadPart("res/ui/UISkillItem.json")),
      mTapped(std::move(tapped)) {
    mList.setItemMargin(ITEMDISTANCE_Y);
    mList.setBounce(true);
}

void SkillList::show(const std::vector<int>& rows, const std::vector<int>& tiles) {
    mList.removeAllItems();
    // The list owns the items and this map holds bare pointers, so both are emptied together.
    mItems.clear();
    for (const int skillClass : rows) mList.append(makeItem("row", skillClass));
    for (std::size_t index = 0; index < tiles.size(); ++index) {
        const auto tile = makeItem("tile", tiles[index]);
        const Size size = tile->contentSize();
        const std::size_t column = index % TilesAbreast;
        // Every third tile opens a new panel as wide as the list, and the tiles that follow join
        // the last panel. Seven tiles take three panels, the last with one tile.
        if (column == 0) mList.append(make<Panel>(Size{mWidth, size.height}));
        tile->setAnchor({0, 0});
        // With tiles 100 wide, the three stand at 0, 105 and 210.
        tile->setPosition({static_cast<float>(column) * (size.width + ITEMDISTANCE_X), 0});
        mList.items().back()->addChild(tile);
    }
    mList.jumpToTop();
    // The first row starts out selected, without a call to `mTapped`. With no rows the selection
    // is 0, even if there are tiles.
    mSelected = rows.empty() ? 0 : rows.front();
    showFrames();
    refresh();
}

std::shared_ptr<Widget> SkillList::makeItem(const char* face, int skillClass) {
    auto item = partOf(mFaces.get(), face)->clone();
    item->setTag(skillClass);
    // Started once per item; `refresh` just shows or hides the arrow.
    letArrowBob(*partOf(item.get(), "skill_updateFlag"));
    // The handler keeps `this`, so the `SkillList` must stay in place as long as its items can be
    // touched.
    whenTouched(partOf(item.get(), "skillItemBtn"),
                [this, skillClass](Widget&, TouchPhase phase) { onItemTouch(skillClass, phase); });
    mItems[skillClass] = item.get();
    return item;
}

void SkillList::refresh() {
    for (const auto& [skillClass, item] : mItems) {
        // A class that the skill book lacks is skipped and keeps what its item showed.
        if (const auto skill = SkillFacts::of(skillClass)) loadSkillItemInfo(*item, *skill);
    }
}

void SkillList::onItemTouch(int skillClass, TouchPhase phase) {
    // The selection changes when the touch ends. Frames are drawn next and `mTapped` comes last,
    // so the caller already finds the new selection in place.
    if (phase == TouchPhase::Ended) mSelected = skillClass;
    // While a touch begins, the pressed item is framed beside the selected one. Any other phase
    // passes 0 and takes that second frame away, so a touch that is broken off leaves the
    // selection unchanged.
    showFrames(phase == TouchPhase::Began ? skillClass : 0);
    if (phase == TouchPhase::Ended) mTapped(skillClass);
}

void SkillList::showFrames(int pressed) {
    for (const auto& [skillClass, item] : mItems) {
        partOf(item, "skill_selectframe")
            ->setVisible(skillClass == mSelected || skillClass == pressed);
    }
}

}  // namespace game
