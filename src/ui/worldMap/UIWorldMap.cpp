/*
 * Puts a button on the map for each town of the table when the screen opens. addTown decides how
 * it looks: a closed town tells when it opens, and the one the role stands in gets a pin and takes
 * no taps. For the others a tap asks first, and SceneMgr switches the scene once that is agreed
 * to.
 */
#include "src/ui/worldMap/UIWorldMap.h"

#include "engine/widget/Widgets.h"
#include "src/base/NodeHelpers.h"
#include "src/rules/quests/QuestRules.h"
#include "src/state/copies/CacheWorldMap.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Asking.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

std::string whenOpen(const WorldMapRow& town) {
    // The row's type decides which of its two conditions counts: the quest or the level.
    if (town.activeType == WorldMapRow::ActiveTypeIs::byQuest)
        return questAhead(the<Tables>(), town.activeQuestId);
    return levelAhead(town.activeLevel);
}

void addWhenOpen(Button& button, const WorldMapRow& town) {
    constexpr float BelowPicture = 44;
    Text* const text = button.add(createLabel(whenOpen(town), 18));
    text->setOutline(2);
    text->setAlign(HorizontalAlign::Center);
    text->setAnchor({0.5f, 1});
    text->setPosition({button.contentSize().width / 2, BelowPicture});
}

}  // namespace

void UIWorldMap::onEnter() {
    UIBase::onEnter();
    whenTapped("btnExit", [this] { close(); });
    for (const WorldMapRow& town : the<Tables>().TB_worldMap) addTown(town);
}

void UIWorldMap::addTown(const WorldMapRow& town) {
    const std::string icon = "res/icon/worldMap/" + town.townIcon;
    Button* const button =
        root->add(make<Button>(icon + "_N.png", icon + "_S.png", icon + "_D.png"));
    button->setName(town.townIcon);
    button->setTag(town.id);
    button->setPosition(town.position);
    // The handler keeps a reference to the row, so the table's rows have to outlive this screen.
    // askToTravel copies just the id for the lambda it hands on.
    addCallBackToGUIButton(button, [this, &town](Widget&) { askToTravel(town); });

    const bool isOpen = the<CacheWorldMap>().isTownOpen(town.id);
    setBtnState(button, isOpen);
    if (!isOpen) addWhenOpen(*button, town);
    // The rest is for the town the role stands in. If that town counts as closed, it gets its
    // condition and no pin.
    if (!isOpen || town.id != the<SceneMgr>().getSceneId()) return;
    button->setTouchEnabled(false);
    button->setHighlighted(true);
    Picture* const pin = button->add(make<Picture>("res/ui/UIWorldMap/sign.png"));
    pin->setName("sign");
    pin->setAnchor({0.5f, 0});
    pin->setPosition({button->contentSize().width / 2, 0});
}

void UIWorldMap::askToTravel(const WorldMapRow& town) {
    askThen(this, "是否前往 【" + town.townName + "】",
            [id = town.id] { the<SceneMgr>().switchTo(id); });
}

}  // namespace game
