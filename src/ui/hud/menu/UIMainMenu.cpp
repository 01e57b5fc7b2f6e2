/*
 * Builds the menu's buttons, gives the unlocked ones their places and slides them out and in.
 * setMenuTableData refills mUnlocked, slotsOf turns it into places, and slideOut and menuBack move
 * the buttons accordingly. Events reach onProgress and activityBtnChange, while openIcon queues
 * celebrations in mUnlocks, whose front is the one under way. A key in mArriving keeps its place
 * but stays hidden until its turn is over. A row's buttonIcon is at once picture stem, button name
 * and menu key, so these must agree.
 */
#include "src/ui/hud/menu/UIMainMenu.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/scene/Actions.h"
#include "engine/widget/Button.h"
#include "src/base/NotifyMgr.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkill.h"
#include "src/tables/Tables.h"
#include "src/ui/hud/menu/MenuKeys.h"
#include "src/ui/hud/menu/UnlockEffect.h"
#include "src/ui/hud/town/UIChatShow.h"
#include "src/world/scene/GameScene.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* MenuPictures = "res/ui/UIMainMenu/";
constexpr float SlotSize = 100;
constexpr double OPENTIME = 0.3;
constexpr int SlideTag = 101;
// The two pictures of the toggle.
constexpr int ClosedTag = 1;
constexpr int OpenTag = 2;

/// From wherever it is, in place of any slide under way.
void slideButton(Widget& button, ActionPtr move) {
    // Without this, two moves would pull at the button. Stopping a closing slide also drops the
    // hiding at its end, which would otherwise strike a button that has just been slid out again.
    button.stopAction(SlideTag);
    button.runAction(std::move(move), SlideTag);
}

}  // namespace

UIMainMenu::UIMainMenu(UIChatShow& chat)
    : HudPanel("res/ui/UIMainMenu/UIMainMenu.json"),
      mChat(chat),
      menu_btn(widget("menu_btn")),
      menu(root->add(make<Widget>(), 1)) {
    menu->setAnchor({0, 0});
    // The order matters: slotsOf needs the rows read here and the buttons made by
    // createButtonList, and the loop below uses those buttons without a check.
    setMenuTableData();
    initButtons();
    createButtonList();
    badges.start();
    // The top bar stands in its place from the start; the other groups wait hidden until the menu
    // opens.
    for (const auto& [button, place] : slotsOf(POSUP)) {
        button->setPosition(place);
        offer(*button, true);
    }
    tracker.start();
    for (const char* event : {OpenIconMgr::TOLD, CacheTask::CHANGED, DTRole::CHANGED}) {
        the<NotifyMgr>().reg(event, callback<&UIMainMenu::onProgress>(this));
    }
}

void UIMainMenu::onEnter() {
    the<NewGuideMgr>().resumeInTown();
    runAction(act::call([this] { afterEntering(); }));
}

void UIMainMenu::afterEntering() {
    the<OpenIconMgr>().checkIfOpenIconNow();
    the<NewGuideMgr>().checkIfOpenGuide(NewGuideMgr::Town);
    the<NotifyMgr>().reg(TopBarEvent, callback<&UIMainMenu::activityBtnChange>(this));
    openForNews();
}

/// What there is to do may be told after the town.
void UIMainMenu::openForNews() {
    if (!mAwaitsNews) return;
    // An empty quest list means that the news has not come, so the next change asks again. Once
    // there are quests, or the menu has been moved, the waiting is over, and the menu opens by
    // itself at most once.
    mAwaitsNews = the<CacheTask>().getTasks().empty();
    if (isHaveBtnChange()) autoOpenMenu();
}

void UIMainMenu::onExit() {
    HudPanel::onExit();
    // The tracker and the badges are registered under their own addresses, so each has to be taken
    // off by name.
    the<NotifyMgr>().unregWithObj(&tracker);
    the<NotifyMgr>().unregWithObj(&badges);
    // A row left here would make the next openIcon count two and wait for an effect that is gone
    // with its scene.
    mUnlocks.clear();
}

bool UIMainMenu::isHaveBtnChange() const {
    const auto isThere = [this](const std::string& key) {
        return getIconByName(key) != nullptr && the<OpenIconMgr>().checkIfInOpenList(key);
    };
    const CacheTask& quests = the<CacheTask>();
    return (isThere("jineng") && the<CacheSkill>().isHaveSkillCanUpgrade()) ||
           (isThere("renwu") &&
            quests.getAcceptabilityTaskCount() + quests.getCompleteTaskCount() > 0);
}

// The buttons

void UIMainMenu::createButtonList() {
    for (const MainMenuRow* row : the<Tables>().TB_mainMenu.byId()) {
        // Rows of these two groups are celebrated in playUnlock but get no button.
        if (row->positionNumber == MAINGUIDE || row->positionNumber == DAILYCHALLENGE) continue;
        const std::string stem = MenuPictures + row->buttonIcon;
        Button* button = menu->add(make<Button>(stem + "_N.png", stem + "_S.png"));
        button->setName(row->buttonIcon);
        // Slot 0 is the spot of upPosModel itself. The buttons of the other groups start on the
        // toggle, so their first slide comes out of it.
        button->setPosition(row->positionNumber == POSUP ? placeOf(POSUP, 0)
                                                         : menu_btn->position());
        offer(*button, false);
        addCallBackToGUIButton(button, [this](Widget& tapped) { btnClick(tapped.name()); });
    }
}

void UIMainMenu::initButtons() {
    addCallBackToGUIButton(menu_btn, [this](Widget&) {
        if (menuControlFlag) {
            menuBack();
        } else {
            autoOpenMenu();
        }
    });
    // These come with the layout and not from the table, so they are wired here to the same
    // btnClick.
    for (const char* key : {"youjian", "shezhi"}) {
        addCallBackToGUIButton(widget(key), [this, key](Widget&) { btnClick(key); });
    }
    for (const char* side : {"xianshi", "buxianshi"}) {
        // Either button does the same, because just one of the pair is shown: the flag flips, then
        // the pair is drawn anew from it.
        addCallBackToGUIButton(widget(side), [this](Widget&) {
            the<SceneMgr>().showOrHideOtherPlayers();
            showPlayersSwitch();
        });
    }
    showPlayersSwitch();
}

void UIMainMenu::showPlayersSwitch() {
    const bool areShown = the<SceneMgr>().isShowOtherPlayer;
    offer(*widget("xianshi"), areShown);
    offer(*widget("buxianshi"), !areShown);
}

void UIMainMenu::btnClick(const std::string& key) {
    openMenuFunction(key);
    if (key == "youjian") badges.stopMailBlink();
}

Widget* UIMainMenu::getIconByName(const std::string& key) const {
    return findNodeByName<Widget>(menu, key);
}

// Their places

void UIMainMenu::setMenuTableData() {
    OpenIconMgr& icons = the<OpenIconMgr>();
    icons.initOpenList();
    mUnlocked = the<Tables>().TB_mainMenu.byId();
    std::erase_if(mUnlocked, [&](const MainMenuRow* row) {
        return !icons.checkIfInOpenList(row->buttonIcon);
    });
    // Stable, so rows with the same sequenceNumber stay in the order of byId and do not change
    // places from one call to the next.
    std::ranges::stable_sort(mUnlocked, {}, &MainMenuRow::sequenceNumber);
}

std::vector<UIMainMenu::Slot> UIMainMenu::slotsOf(Group group) const {
    std::vector<Slot> slots;
    for (const MainMenuRow* row : mUnlocked) {
        if (row->positionNumber != group || mWithdrawn.contains(row->buttonIcon)) continue;
        // Counted from the slots filled so far, so a skipped row leaves no gap: of three rows with
        // the second withdrawn, the third gets slot 2.
        const int slot = static_cast<int>(slots.size()) + 1;
        slots.push_back({getIconByName(row->buttonIcon), placeOf(group, slot)});
    }
    return slots;
}

Point UIMainMenu::placeOf(Group group, int slot) const {
    // Slots count from 1, in steps of 100. Slot 2 of POSVERTICAL lies 200 above the toggle; slot 3
    // of POSHORIZON2 lies 300 to its left and 100 up, so the second row leaves the column free.
    const float away = SlotSize * static_cast<float>(slot);
    switch (group) {
        case POSUP: return widget("upPosModel")->position() + Point{-away, 0};
        case POSVERTICAL: return menu_btn->position() + Point{0, away};
        case POSHORIZON2: return menu_btn->position() + Point{-away, SlotSize};
        default: return menu_btn->position() + Point{-away, 0};
    }
}

void UIMainMenu::slideOut(Group group) {
    for (const auto& [button, place] : slotsOf(group)) {
        // An arriving button is moved as well, but unseen, so it already lies in its place when it
        // is shown.
        offer(*button, !mArriving.contains(button->name()));
        slideButton(*button, act::easeBackOut(act::moveTo(OPENTIME, place)));
    }
}

void UIMainMenu::autoOpenMenu() {
    setOpen(true);
    for (const Group group : {POSHORIZON1, POSHORIZON2, POSVERTICAL}) slideOut(group);
}

bool UIMainMenu::isSliding() const {
    return std::ranges::any_of(
        menu->children(), [](const auto& button) { return button->action(SlideTag) != nullptr; });
}

void UIMainMenu::menuBack() {
    setOpen(false);
    for (const Group group : {POSHORIZON1, POSHORIZON2, POSVERTICAL}) {
        for (const Slot& slot : slotsOf(group)) {
            // Hidden after the move, so that the button can be seen sliding back into the toggle.
            const auto hide = [button = slot.button] { offer(*button, false); };
            slideButton(*slot.button, act::sequence(act::moveTo(OPENTIME, menu_btn->position()),
                                                    act::call(hide)));
        }
    }
}

void UIMainMenu::setOpen(bool isOpen) {
    menuControlFlag = isOpen;
    // Opening or closing by hand ends the waiting too; otherwise late news could open a menu that
    // the player has just closed.
    mAwaitsNews = false;
    if (Node* const sign = menu_btn->childByTag(ClosedTag)) sign->setVisible(!isOpen);
    if (Node* const sign = menu_btn->childByTag(OpenTag)) sign->setVisible(isOpen);
    mChat.moveChatMsgLayer(isOpen);
}

void UIMainMenu::activityBtnChange(const NotifyEvent& event) {
    const std::string key = event.data["btnName"].text();
    // This also makes the lookup below sure to find a button, since createButtonList made one for
    // each row of the top bar.
    const bool isInBar = std::ranges::any_of(mUnlocked, [&](const MainMenuRow* row) {
        return row->buttonIcon == key && row->positionNumber == POSUP;
    });
    if (!isInBar) return;
    if (!event.data["isShow"].flag()) {
        mWithdrawn.insert(key);
        // False for a button that was not withdrawn, so a repeated "show" does not make it vanish
        // and arrive again.
        offer(*getIconByName(key), false);
    } else if (mWithdrawn.erase(key) > 0) {
        // The others make room first.
        mArriving.insert(key);
        // For 0.3 seconds the neighbours slide apart around a hidden button; then the key leaves
        // mArriving and the second slideOut shows it.
        runAction(act::sequence(act::wait(OPENTIME), act::call([this, key] {
                                    mArriving.erase(key);
                                    slideOut(POSUP);
                                })));
    }
    slideOut(POSUP);
}

/// What the role has reached may be told after the town.
void UIMainMenu::onProgress() {
    const std::size_t before = mUnlocked.size();
    setMenuTableData();
    openForNews();
    // Role and quests change often. Without a new count the buttons are left alone, so slides
    // under way are not started over.
    if (mUnlocked.size() == before) return;
    slideOut(POSUP);
    if (menuControlFlag) autoOpenMenu();
}

// A new button

void UIMainMenu::openIcon(const std::string& key) {
    log::debug("openIcon = " + key);
    setMenuTableData();
    const auto row = std::ranges::find(mUnlocked, key, &MainMenuRow::buttonIcon);
    // A key that the table or the open list lacks gets no celebration.
    if (row == mUnlocked.end()) return;
    const int group = (*row)->positionNumber;
    // Has to come before the slide, or slideOut would show the button ahead of its celebration.
    mArriving.insert(key);
    if (group == POSUP) {
        slideOut(POSUP);
    } else {
        autoOpenMenu();
    }
    // Lifts the lock that the tracker sets when a quest is handed in.
    tracker.setBtnEnabled(true);
    mUnlocks.push_back(*row);
    // A second key waits in the queue: onIconOpened starts it when the first effect has ended.
    if (mUnlocks.size() == 1) playUnlock(false);
}

void UIMainMenu::playUnlock(bool isNext) {
    const std::string key = mUnlocks.front()->buttonIcon;
    const int group = mUnlocks.front()->positionNumber;
    // What has no button of its own flies to the one that leads to it.
    const std::string buttonKey = group == DAILYCHALLENGE ? "meiritiaozhan"
                                  : group == MAINGUIDE    ? "juese"
                                                          : key;
    const std::string folder = group == MAINGUIDE ? "res/icon/function/" : MenuPictures;
    // The effect hangs in the scene and not in this panel, so its callback is bound to the life of
    // the panel.
    const auto ended = whileAlive(this, [this, key, buttonKey] { onIconOpened(key, buttonKey); });
    the<SceneMgr>().getScene()->addChild(
        make<UnlockEffect>(folder + key + "_N.png", getIconByName(buttonKey), isNext, ended),
        UnlockEffect::ZOrder);
}

void UIMainMenu::onIconOpened(const std::string& key, const std::string& buttonKey) {
    mArriving.erase(key);
    // Taken off before the next playUnlock, which reads the front.
    mUnlocks.pop_front();
    if (!mUnlocks.empty()) playUnlock(true);
    // The button that leads to it may not have come yet.
    Widget* button = getIconByName(buttonKey);
    if (button && the<OpenIconMgr>().checkIfInOpenList(buttonKey)) offer(*button, true);
    the<NewGuideMgr>().checkIfOpenGuide(NewGuideMgr::Town);
}

}  // namespace game
