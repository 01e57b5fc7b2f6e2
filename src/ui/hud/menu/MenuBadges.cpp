/*
 * Puts marks on the main menu's buttons and takes them off again, according to what the caches and
 * reminders say. `start` brings every mark up to date and then subscribes the same checks to the
 * events that can change them. Most checks end in `setMark`, which identifies a mark by its name
 * inside the button, so repeating a check never doubles it. Blinking is separate: it is an action
 * on the button itself, recognised by its tag.
 */
#include "src/ui/hud/menu/MenuBadges.h"

#include "engine/scene/Actions.h"
#include "engine/widget/Picture.h"
#include "src/base/NotifyMgr.h"
#include "src/base/Screens.h"
#include "src/state/bag/DTBag.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/ActiveMgr.h"
#include "src/state/service/Reminders.h"
#include "src/state/skills/CacheSkill.h"
#include "src/state/social/CacheFriend.h"
#include "src/state/social/CacheMail.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/menu/UIMainMenu.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

namespace {

constexpr int BlinkTag = 1313;
constexpr int QuestCountTag = 111;

using MarkMaker = std::shared_ptr<Node> (*)(Size button);

/// Gives the mark while it is on.
Node* setMark(Widget* button, const char* name, bool isOn, MarkMaker makeMark) {
    if (button == nullptr) return nullptr;
    Node* mark = findNodeByName(button, name);
    if (!isOn) {
        if (mark != nullptr) mark->removeFromParent();
        return nullptr;
    }
    if (mark != nullptr) return mark;
    // Built only when it is missing, from the button's size, since places are relative to the
    // button.
    const auto made = makeMark(button->contentSize());
    if (!made) return nullptr;
    made->setName(name);
    return button->add(made);
}

std::shared_ptr<Node> markPicture(const std::string& name, Point place) {
    auto mark = createImage("res/ui/GenericUI/" + name + ".png");
    mark->setPosition(place);
    return mark;
}

/// Where the round face of a button has its upper right edge.
Point shoulderOf(Size button) {
    // The offsets are from the centre: a button of 80 by 80 gets its mark at (67, 71).
    return {button.width / 2 + 27, button.height / 2 + 31};
}

std::shared_ptr<Node> bouncingArrow(Size button) {
    constexpr float Bounce = 15;
    // Begins one bounce below the shoulder, so that the top of the movement, not its start,
    // touches it.
    auto arrow = markPicture("com_arrow", shoulderOf(button) - Point{0, Bounce});
    arrow->runAction(
        act::forever(act::sequence(act::moveBy(0.5, {0, Bounce}), act::moveBy(0.5, {0, -Bounce}))));
    return arrow;
}

std::shared_ptr<Node> countMark(Size button) {
    auto mark = markPicture("com_num_bg", shoulderOf(button));
    // Left empty here; `checkTaskFlag` finds the label by its tag and writes the number.
    addCentred(*mark, createLabel("", 18))->setTag(QuestCountTag);
    return mark;
}

std::shared_ptr<Node> warningMark(Size button) {
    return markPicture("com_warn", shoulderOf(button));
}

std::shared_ptr<Node> glowMark(Size button) {
    auto glow = createArmature("26000022");
    // Without the figure `setMark` adds nothing and tries again at the next check.
    if (!glow) return nullptr;
    glow->setScale(0.8f);
    glow->setPosition({button.width / 2, button.height / 2 + 8});
    glow->play(0);
    return glow;
}

void startBlink(Widget& button, double seconds) {
    // A second blink would fight the first over the colour. The running one keeps its own pace,
    // whatever `seconds` says.
    if (button.action(BlinkTag) != nullptr) return;
    button.runAction(act::forever(act::sequence(act::tintTo(seconds, {64, 64, 64}),
                                                act::tintTo(seconds, colors::White))),
                     BlinkTag);
}

void stopBlink(Widget& button) {
    button.stopAction(BlinkTag);
    // The action can be stopped halfway to grey, and the button would stay dark.
    button.setColor(colors::White);
}

}  // namespace

void MenuBadges::start() {
    checkSkillUpdateFlag();
    checkTaskFlag();
    checkActivityFlag();
    // The card turns are read from the reminders just this once; afterwards the event carries the
    // number.
    setUpMenuFlag("fanpai", the<Reminders>().trunCardCount > 0);
    checkSignFlag();
    checkFriendFlag();
    checkMail();

    NotifyMgr& events = the<NotifyMgr>();
    // Whether a skill can be raised is asked again after changes to the role, the skills or the
    // bag.
    for (const char* event : {DTRole::CHANGED, CacheSkill::RAISED, DTBag::GRID_CHANGED}) {
        events.reg(event, callback<&MenuBadges::checkSkillUpdateFlag>(this));
    }
    events.reg(CacheTask::CHANGED, callback<&MenuBadges::checkTaskFlag>(this));
    events.reg(CacheFriend::CHANGED, callback<&MenuBadges::checkFriendFlag>(this));
    events.reg(ActiveMgr::CHANGED, callback<&MenuBadges::checkActivityFlag>(this));
    events.reg(CacheMail::TOLD, callback<&MenuBadges::checkMail>(this));
    events.reg(Reminders::SIGN_SEEN, callback<&MenuBadges::checkSignFlag>(this));
    events.reg(Reminders::CARDS_CHANGED, callback<&MenuBadges::onCardTurns>(this));
    the<CacheMail>().addNoticeListener(callback<&MenuBadges::mailDataUpdate>(this));
}

void MenuBadges::checkSkillUpdateFlag() {
    setMark(mMenu.getIconByName("jineng"), "updateFlag", the<CacheSkill>().isHaveSkillCanUpgrade(),
            bouncingArrow);
}

void MenuBadges::checkTaskFlag() {
    Widget* button = mMenu.getIconByName("renwu");
    if (button == nullptr) return;
    const int count = the<CacheTask>().getAcceptabilityTaskCount();
    if (const Node* mark = setMark(button, "taskFlag", count > 0, countMark)) {
        // Written on every check, as the mark may be an old one with another number. The cast
        // holds because `countMark` puts a text under this tag.
        static_cast<Text*>(mark->childByTag(QuestCountTag))->setText(std::to_string(count));
    }
    // Independent of the number: the button can blink without a count, or show one without
    // blinking.
    if (the<CacheTask>().getCompleteTaskCount() > 0) {
        startBlink(*button, 0.8);
    } else {
        stopBlink(*button);
    }
}

void MenuBadges::checkFriendFlag() {
    const CacheFriend& friends = the<CacheFriend>();
    // Either list is enough, and the mark goes only when both are empty.
    setMark(mMenu.getIconByName("haoyou"), "FriendFlag",
            !friends.getVisitorList().empty() || !friends.getApplyList().empty(), warningMark);
}

void MenuBadges::checkSignFlag() {
    setUpMenuFlag("qiandao", the<Reminders>().remindFlag());
}

void MenuBadges::checkMail() {
    const CacheMail& mails = the<CacheMail>();
    // Can only start the blinking. When no mail is left, `stopMailBlink` still has to be called to
    // end it.
    if (mails.isGetMail() || mails.hasNews()) mailDataUpdate();
}

void MenuBadges::mailDataUpdate() {
    // Whoever has the box open sees the letter come.
    if (openScreen<Node>("UIMail") == nullptr) startBlink(*mMenu.widget("youjian"), 0.3);
}

void MenuBadges::stopMailBlink() {
    stopBlink(*mMenu.widget("youjian"));
}

void MenuBadges::checkActivityFlag() {
    setUpMenuFlag("huodong", the<ActiveMgr>().getAllReceiveCount() > 0);
}

void MenuBadges::onCardTurns(const NotifyEvent& turnsLeft) {
    // Uses the number in the event, so 0 turns left removes the glow.
    setUpMenuFlag("fanpai", turnsLeft.data.whole() > 0);
}

void MenuBadges::setUpMenuFlag(const std::string& key, bool isOn) {
    // All these buttons can share one mark name, because the search stays within the given button.
    setMark(mMenu.getIconByName(key), "activityEff", isOn, glowMark);
}

}  // namespace game
