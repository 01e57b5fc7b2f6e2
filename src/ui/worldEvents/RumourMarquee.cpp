/*
 * Lays the fixed notice and the rumours out as one long row and moves it to the left with every
 * update. Each RUMOUR notice builds the row anew but does not set its position, so the text can
 * change in mid-run. The parent's size is read for both the height and the restart, so the node
 * needs its parent before onEnter.
 */
#include "src/ui/worldEvents/RumourMarquee.h"

#include "engine/widget/Text.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NotifyMgr.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/challenges/WorldEventMgr.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

std::string textOfRumour(const Rumour& rumour) {
    const WorldEventRow* event = the<Tables>().TB_worldEvent.find(rumour.eventId);
    return "传闻 " + rumour.name + " 在 " + (event ? event->name : "") + " 里获得 " +
           ItemCatalogue().getName(rumour.itemId);
}

}  // namespace

void RumourMarquee::onEnter() {
    showLines();
    setUpdate([this](float seconds) { advance(seconds); });
    the<NotifyMgr>().reg(WorldEventMgr::RUMOUR, callback<&RumourMarquee::showLines>(this));
}

void RumourMarquee::showLines() {
    constexpr float FontSize = 20;
    constexpr float Gap = 60;
    std::vector<std::shared_ptr<Widget>> lines{
        createLabel("世界事件将在每日0点，8点，16点时刷新。", FontSize, colors::OldGold)};
    for (const Rumour& rumour : the<WorldEventMgr>().getBroadCastData()) {
        lines.push_back(createLabel(textOfRumour(rumour), FontSize));
    }
    float width = 0;
    // The last label counts a gap as well, so the node is 60 wider than the text in it.
    for (const auto& line : lines) width += line->contentSize().width + Gap;
    setContentSize({width, parent()->contentSize().height});
    fillRow(*this, lines, Gap);
}

void RumourMarquee::advance(float seconds) {
    constexpr float Speed = 100;
    const float next = x() - Speed * seconds;
    // A row 800 wide runs on until x would fall below -800, then starts again at the parent's
    // width.
    setX(next < -contentSize().width ? parent()->contentSize().width : next);
}

}  // namespace game
