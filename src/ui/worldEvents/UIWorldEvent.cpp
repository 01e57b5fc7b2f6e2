/*
 * Fetches the round's events, chooses and orders them, and shows the list beside the details of
 * the selected one. The answer passes through eventsToShow into mShown, and an index into that
 * vector ties the rest together: a cell's tag is its index plus one, select stores the index, and
 * the start button sends the id found there. Names, rewards and drops come from the table row of
 * the event, while the server gives only its id and state.
 */
#include "src/ui/worldEvents/UIWorldEvent.h"

#include <algorithm>
#include <array>

#include "engine/widget/Widgets.h"
#include "src/base/NumberHelpers.h"
#include "src/base/ShaderUtil.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/challenges/WorldEventMgr.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/Taps.h"
#include "src/ui/worldEvents/RumourMarquee.h"

namespace game {

using namespace engine;

namespace {

using EventEntry = UIWorldEvent::Entry;

// The tag by which select finds the frame inside a cell's panel. The layout has to carry it, or no
// cell is marked as chosen.
constexpr int EventHighlightTag = 450;

std::string nameOfEventType(int type) {
    constexpr std::array Names{"送信、传话", "常规战斗", "百妖斩",   "BOSS战",  "收集道具",
                               "护送、守护", "杀异鬼",   "限定条件", "极限挑战"};
    // Types count from 1, so type 4 gives "BOSS战"; anything outside 1 to 9 gives an empty name.
    return type >= 1 && type <= std::ssize(Names) ? Names[type - 1] : "";
}

int degreeOf(const EventEntry& entry) {
    const WorldEventRow* event = the<Tables>().TB_worldEvent.find(entry.id);
    // An id without a row counts as degree 0, so it ranks with the easiest when the list is cut.
    return event ? event->degree : 0;
}

/// Of too many the easiest. By their state, and within one the hardest first.
std::vector<EventEntry> eventsToShow(const Value& list) {
    constexpr std::size_t MostShown = 100;
    std::vector<EventEntry> entries;
    for (const auto& [place, entry] : list.entries()) {
        entries.push_back({whole(entry["id"]), countOf(entry["state"])});
    }
    // This first sort only decides who survives the cut; the order on the screen is made by the
    // second. The cut has to come between them, or it would drop events by their state and not by
    // their degree.
    std::ranges::stable_sort(entries, {}, degreeOf);
    entries.resize(std::min(entries.size(), MostShown));
    std::ranges::stable_sort(entries, {}, [](const EventEntry& entry) {
        // The state is compared first and then the negated degree, which puts higher degrees in
        // front: untried events of degree 10 and 30 and a won one of 50 come out as 30, 10, 50.
        return std::pair(entry.state, -degreeOf(entry));
    });
    return entries;
}

std::shared_ptr<Widget> makeEventCell(const EventEntry& entry) {
    const auto cell = loadPart("res/ui/UIWorldRightCell.json");
    cell->setName(std::to_string(entry.id));
    const WorldEventRow* event = the<Tables>().TB_worldEvent.find(entry.id);
    // Without a row the cell stays as the layout made it. It still takes its place in the list, so
    // that the tags keep matching the indices of mShown.
    if (event == nullptr) return cell;
    Picture* const view = setPicture(cell.get(), "worldRightCell_pic", event->IconPath);
    view->setScaleX(1.1f);
    view->setScaleY(1.2f);
    setText(cell.get(), "worldRightCell_title", event->name);
    setText(cell.get(), "EventTypeLabel", nameOfEventType(event->eventType));
    setText(cell.get(), "worldRight_difValue", std::to_string(event->degree) + "级");
    setText(cell.get(), "worldRightCell_desc", event->Desc);
    // What follows is for events already tried. A state that is neither won nor failed would be
    // greyed too, but with its mark hidden.
    if (entry.state == UIWorldEvent::Untried) return cell;

    const bool isWon = entry.state == UIWorldEvent::Succeeded;
    setPicture(cell.get(), "we_state",
               isWon ? "res/ui/UIWorldEvent/jbcg.png" : "res/ui/UIWorldEvent/jbsb.png")
        ->setVisible(isWon || entry.state == UIWorldEvent::Failed);
    const std::string grey =
        createShaderProgram("res/shader/default.vsh", "res/shader/greyScale.fsh");
    view->setShader(grey);
    partOf(cell.get(), "worldRightCellBg")->setShader(grey);
    return cell;
}

}  // namespace

void UIWorldEvent::onEnter() {
    UIBase::onEnter();
    whenTapped("worldE_back_btn", [this] { close(); });
    widget("mLDListView")->addChild(make<RumourMarquee>());
    fetch(protocolno::WORLD_EVENTS_QUERY_LIST, {},
          [this](const Value& answer) { recvWorldEventData(answer); });
    tellGuide();
}

void UIWorldEvent::recvWorldEventData(const Value& answer) {
    if (!isCallbackSuccess(answer)) return;
    mShown = eventsToShow(answer["p"]);
    widget("noEvent")->setVisible(mShown.empty());
    // Leaving here also keeps the start button without a handler, so its mShown.at is not reached
    // with an empty list.
    if (mShown.empty()) return;
    whenTapped("worldE_start_btn",
               [this] { the<WorldEventMgr>().sendStartEvent(mShown.at(mSelected).id); });
    auto* const list = widget<ListView>("mEventListView");
    for (int index = 0; index < std::ssize(mShown); ++index) {
        const auto cell = makeEventCell(mShown[index]);
        cell->setTag(index + 1);
        whenTappedIn(cell.get(), "worldRightCellPanel", [this, index] { select(index); });
        list->append(cell);
    }
    select(0);
}

void UIWorldEvent::select(int index) {
    mSelected = index;
    for (const auto& cell : widget<ListView>("mEventListView")->items()) {
        const Widget* const panel = partOf(cell.get(), "worldRightCellPanel");
        if (Node* const frame = panel->childByTag(EventHighlightTag)) {
            frame->setVisible(cell->tag() == index + 1);
        }
    }
    // An event without a row falls back on a default one, so that the details of the event
    // selected before are overwritten and do not stay on the screen.
    static const WorldEventRow Unknown;
    const WorldEventRow* found = the<Tables>().TB_worldEvent.find(mShown.at(index).id);
    const WorldEventRow& event = found ? *found : Unknown;
    setText(root, "title", event.name);
    setText(root, "eventTask", event.content);
    setText(root, "eventCondition", event.eventTaiget);
    setText(root, "powerConsume", event.energy);
    widget<Button>("worldE_start_btn")->setTitle(mShown[index].state == Failed ? "再战" : "开始");
    showRewards(event);
    showDrops(event);
}

void UIWorldEvent::showRewards(const WorldEventRow& event) {
    // An amount of 0 becomes an empty text, which is how the loop below knows a reward that is not
    // given.
    const auto amount = [](int value) { return value == 0 ? "" : std::to_string(value); };
    const PropsItemRow* gift = ItemCatalogue().isProps(event.giftId);
    // Each kind has a layout and a label that are named after it.
    const std::pair<std::string, std::string> rewards[] = {{"Exp", amount(event.exp)},
                                                           {"Money", amount(event.money)},
                                                           {"BindGold", amount(event.bindGold)},
                                                           {"Box", gift ? gift->name : ""}};
    const Widget* const places = widget("RewardLayer");
    // This runs for every selection, so the cells of the former event have to go before new ones
    // are added.
    for (const auto& place : places->children()) place->removeAllChildren();
    int taken = 0;
    for (const auto& [kind, text] : rewards) {
        if (text.empty()) continue;
        const auto cell = loadPart("res/ui/UIWorldReward" + kind + "Cell.json");
        setText(cell.get(), kind + "Number", text);
        // The count grows only for rewards that are given, so they close up: without Money,
        // BindGold takes RewardPos2, right after Exp.
        partOf(places, "RewardPos" + std::to_string(++taken))->addChild(cell);
    }
}

void UIWorldEvent::showDrops(const WorldEventRow& event) {
    const ItemCatalogue items;
    std::vector<std::shared_ptr<Widget>> cells;
    for (const int id : event.dropItem) {
        if (!items.getItem(id)) continue;
        // The reference points into the vector and holds only until the next emplace_back, which
        // comes after its last use here.
        const auto& cell = cells.emplace_back(loadPart("res/ui/UIWorldRewardItemCell.json"));
        setPicture(cell.get(), "ItemIcon", items.getIcon(id));
        setPicture(cell.get(), "ItemQuality", items.getQualityTexture(id));
    }
    fillRow(*widget("rewardPanel"), cells);
}

}  // namespace game
