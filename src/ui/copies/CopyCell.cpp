/*
 * Fills a clone of a model card with a copy's fixed data, then with the parts that depend on the
 * role. The second step can be run again on the same card when stars, level or quests change. It
 * reads the role, copy and quest state afresh on each call and keeps nothing itself.
 */
#include "src/ui/copies/CopyCell.h"

#include <algorithm>

#include "engine/widget/Picture.h"
#include "src/base/NodeHelpers.h"
#include "src/rules/quests/QuestRules.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Lines.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

namespace {

bool isWithinReach(const GamelevelRow& copy) {
    // A precondition of 0 asks for no earlier copy; then the level alone decides.
    return the<DTRole>().mLevel >= copy.needRoleLevel &&
           (copy.precondition == 0 || the<CacheFuben>().isPassedFuBen(copy.precondition));
}

bool isGoalOfQuest(const GamelevelRow& copy) {
    const CacheTask& quests = the<CacheTask>();
    return std::ranges::any_of(quests.getTaskIdTable(), [&](int id) {
        const PlotQuestRow* quest = the<Tables>().TB_plotQuest.find(id);
        // A quest counts only while it is incomplete, so the mark goes once its goal is met, even
        // before the quest is handed in.
        return quest != nullptr && quest->followType == PlotQuestRow::FollowTypeIs::scene &&
               quest->follow == copy.fubenID &&
               quests.getStateWithId(id) == QUEST_STATUS_INCOMPLETE;
    });
}

}  // namespace

std::shared_ptr<Widget> makeCopyCell(const Widget& model, const GamelevelRow& copy) {
    const auto cell = model.clone();
    cell->setName(nameOfCopyCell(copy));
    // Needed when the model itself is hidden in the layout.
    cell->setVisible(true);
    setText(cell.get(), "fubenName", copy.fubenName);
    setPicture(cell.get(), "view", copy.fubenBg);
    setPicture(cell.get(), "boss_head", copy.monsterHead)->setVisible(!copy.monsterHead.empty());
    showProgress(*cell, copy);
    return cell;
}

void showProgress(Widget& cell, const GamelevelRow& copy) {
    constexpr float GlowScale = 0.8f;
    for (const auto& star : partOf(&cell, "starPanel")->children()) {
        // The tags carry the rank: with 2 stars, those tagged 1 and 2 show and 3 is hidden.
        star->setVisible(star->tag() <= the<CacheFuben>().getFubenStar(copy.fubenID));
    }
    partOf(&cell, "maskLayer")->setVisible(!isWithinReach(copy));
    Widget* const seal = partOf(&cell, "questMark");
    const bool isGoal = isGoalOfQuest(copy);
    seal->setVisible(isGoal);
    // A seal that already has children keeps its glow, so another call adds no second one.
    if (!isGoal || !seal->children().empty()) return;
    if (const auto glow = createArmature("26000040")) {
        addCentred(*seal, glow)->setScale(GlowScale);
        glow->play(0);
    }
}

std::string nameOfCopyCell(const GamelevelRow& copy) {
    return "name_" + std::to_string(copy.fubenID);
}

}  // namespace game
