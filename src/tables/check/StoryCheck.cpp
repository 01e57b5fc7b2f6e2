/*
 * Checks that quests lead somewhere and have their target and guide entries, and that cut-scenes
 * start at a step that exists and come to an end. The two checks share no state.
 */
#include "src/tables/check/Subjects.h"

namespace game {
namespace {

void checkQuests(Content& content) {
    using Follow = PlotQuestRow::FollowTypeIs;
    for (const PlotQuestRow& row : content.tables.TB_plotQuest) {
        // Each bracket holds at once unless followType is the one it speaks of, so just one table
        // is decisive. A followType other than these three passes. People are looked up by text,
        // the others by number.
        const bool leads = (row.followType != Follow::scene ||
                            content.tables.TB_gamelevel.find(row.follow) != nullptr) &&
                           (row.followType != Follow::npc ||
                            content.tables.TB_npc.find(std::to_string(row.follow)) != nullptr) &&
                           (row.followType != Follow::elite ||
                            content.tables.TB_creamlevel.find(row.follow) != nullptr);
        content.expect(leads, "TB_plotQuest", row.refid, "follow leads to nothing that is there");
        content.expect(!row.target.empty(), "TB_plotQuest", row.refid, "a quest needs a target");
        constexpr std::size_t states = 4;
        content.expect(
            row.questGuideTitle.size() == states && row.questGuideIcon.size() == states,
            "TB_plotQuest", row.refid,
            "questGuideTitle and questGuideIcon need an entry for each of the four states");
    }
}

void checkCutScenes(Content& content) {
    for (const TriggerPlotRow& row : content.tables.TB_triggerPlot) {
        for (const auto* plots : {&row.beginPlot, &row.processPlot, &row.endPlot}) {
            for (const auto& [profession, first] : *plots) {
                content.expect(content.tables.TB_plot.find(first) != nullptr, "TB_triggerPlot",
                               row.id, "there is no step " + std::to_string(first) + " in TB_plot");
            }
        }
    }
    for (const PlotRow& row : content.tables.TB_plot) {
        // Follows the steps from this row until there is no next one or a step comes again. With
        // 1, 2, 3 and back to 2, the second 2 is not inserted, step stays set and the row is told.
        // Each row starts afresh, so rows that merely lead into such a circle are told too.
        std::set<int> seen;
        const PlotRow* step = &row;
        while (step != nullptr && seen.insert(step->plotId).second)
            step = content.tables.TB_plot.find(step->nextId);
        content.expect(step == nullptr, "TB_plot", row.plotId, "the cut-scene never ends");
    }
}

}  // namespace

void checkStory(Content& content) {
    checkQuests(content);
    checkCutScenes(content);
}

}  // namespace game
