/*
 * Runs the question whether a fallen hero rises, from the server's offer to the request sent back.
 * The constructor settles which of four cases applies: refused, world boss, first fight or
 * ordinary. `onEnter` then fills in the texts, fades them in, shows the buttons and starts the
 * countdown, in that order. Button and countdown share the same two ways out,
 * `onSurgenceBtnClicked` and `backToTown`. Events can close the panel before either is taken.
 */
#include "src/ui/hud/fight/UIResurgence.h"

#include "src/base/NumberHelpers.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/PlotMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr double FadeInSeconds = 1;
constexpr double ReadingSeconds = 3.5;

}  // namespace

// `mIsFirstFight` reads the two offer fields, so they must stay declared before it: members are
// initialised in the order of declaration.
UIResurgence::UIResurgence(const Value& offer)
    : UIBase("res/ui/UIResurgence_1.json"),
      isAllowResurgence(offer["can_resurgence"].flag()),
      needCoinNum(amountOf(offer["cost_money"])),
      mIsWorldBoss(isSceneOfType(SCENE_TYPE_WORLDBOSS)),
      mIsFirstFight(isAllowResurgence && needCoinNum == 0 && the<SceneMgr>().isNewPlayerScene()) {}

// 99999 is written out in full; 100000 is the first price handed to `exactAmount`.
std::string UIResurgence::getNeedMoneyText(std::int64_t price) {
    return price < 100000 ? std::to_string(price) : exactAmount(price);
}

void UIResurgence::onEnter() {
    UIBase::onEnter();
    // A world boss's scene goes on after a victory, with the fallen still in it.
    if (!mIsWorldBoss) {
        the<NotifyMgr>().reg(CacheLevelClearing::WON, callback<&UIResurgence::close>(this));
    }
    // A fallen hero's hit points change only when he gets up.
    the<NotifyMgr>().reg(fight::HpOf + entityIdOf(ENTITYTYPE::PLAYER, the<DTRole>().mPlayerID),
                         callback<&UIResurgence::close>(this));
    the<NotifyMgr>().reg(DTRole::CHANGED, callback<&UIResurgence::onRoleChanged>(this));
    whenTapped("resurgenceBtn", [this] { onSurgenceBtnClicked(); });
    whenTapped("backBtn", [this] { backToTown(); });
    if (isAllowResurgence) {
        initAllowResurgenceUI();
    } else {
        initNotAllowResurgenceUI();
    }
    casecadeFadeInNode(root, FadeInSeconds);
    // Buttons come once the fade is over, after 1 second. The countdown follows at once if he may
    // rise; if not, the refusal can be read for another 3.5 seconds before `startReciprocal`
    // replaces it.
    runAction(act::sequence(act::wait(FadeInSeconds), act::call([this] { showButtons(); }),
                            act::wait(isAllowResurgence ? 0 : ReadingSeconds),
                            act::call([this] { startReciprocal(); })));
}

void UIResurgence::initAllowResurgenceUI() {
    // Shows the money he has now; the event only tells of later changes.
    onRoleChanged();
    setShadowedText("needCoinNum", getNeedMoneyText(needCoinNum));
    if (mIsWorldBoss) {
        setText(root, "needCaption", "自动复活");
    } else if (!mIsFirstFight) {
        setShadowedText("text", "起来再战？数完就回城");
        // Elsewhere others wait for him, or going home costs a try.
        widget("advice")->setVisible(isSceneOfType(SCENE_TYPE_ONE) &&
                                     the<OpenIconMgr>().checkIfInOpenList("qianghua"));
    }
    for (const char* name : {"coins", "baseBg"}) widget(name)->setVisible(!mIsFirstFight);
    // One more than the first number shown, because `tick` lowers it before showing it and runs
    // once at the start. From 10 the player sees 9 down to 1, and the decision falls after 9
    // seconds; from 15, after 14.
    curReciprocalNumIndex = mIsWorldBoss ? 15 : 10;
}

void UIResurgence::initNotAllowResurgenceUI() {
    widget("coins")->setVisible(false);
    widget("baseBg")->setVisible(false);
    setShadowedText("text", "该副本无法复活");
    curReciprocalNumIndex = 4;
}

void UIResurgence::setShadowedText(const std::string& name, const std::string& text) {
    setText(root, name, text);
    setText(root, name + "Shadow", text);
}

void UIResurgence::showButtons() {
    // At a world boss he rises by himself, unless he would rather keep his money.
    if (mIsWorldBoss || !isAllowResurgence) return showAlone("backBtn");
    if (mIsFirstFight) {
        // The coins are hidden in a first fight, so the button takes their height.
        widget("resurgenceBtn")->setY(widget("coins")->y());
        return showAlone("resurgenceBtn");
    }
    widget("resurgenceBtn")->setVisible(true);
    widget("backBtn")->setVisible(true);
}

void UIResurgence::showAlone(const std::string& name) {
    Widget* button = widget(name);
    // The background serves as the centre line even while it is invisible.
    button->setX(widget("baseBg")->x());
    button->setVisible(true);
}

void UIResurgence::startReciprocal() {
    // Without the timer nothing decides for him here.
    if (mIsFirstFight) return;
    widget("reciprocalNum")->setVisible(true);
    if (!isAllowResurgence) setShadowedText("text", "即将回城");
    if (mIsWorldBoss) setShadowedText("text", "等待复活");
    reciprocalScheduleEntry.start([this](double) { tick(); }, 1);
    // Shows the first number now instead of a second later.
    tick();
}

void UIResurgence::tick() {
    // Nobody pays to rise when all is over. Where the next boss follows, it is over for a moment.
    if (the<SceneMgr>().getMap()->ectypeResult) return close();
    // His allies have won the map without him, and the story goes on in front of the question.
    if (the<PlotMgr>().isPlayState()) return;
    if (--curReciprocalNumIndex > 0) {
        auto* digits = widget<DigitLabel>("reciprocalNum");
        digits->setText(std::to_string(curReciprocalNumIndex));
        // Each new number starts at one and a half times its size and shrinks to normal.
        digits->setScale(1.5f);
        return digits->runAction(act::scaleTo(0.06, 1));
    }
    // Stopped before the decision, so that it is made once even if the panel stays open.
    reciprocalScheduleEntry.stop();
    if (!mIsWorldBoss) return backToTown();
    // The call below then only gives a notice and leaves the panel open, so this text and the way
    // back to town remain.
    if (the<DTRole>().money < needCoinNum) {
        setShadowedText("text", "金币不足，无法复活");
        widget("reciprocalNum")->setVisible(false);
    }
    onSurgenceBtnClicked();
}

void UIResurgence::onSurgenceBtnClicked() {
    // Checked here because both the button and the countdown arrive at this point; nothing is sent
    // when the money is short.
    if (the<DTRole>().money < needCoinNum) return showNotice("金币不足", 2.2);
    send(protocolno::COMMON_SCENE_REBIRTH);
    close();
}

void UIResurgence::onRoleChanged() {
    setShadowedText("curCoinNum", std::to_string(the<DTRole>().money));
}

void UIResurgence::backToTown() {
    // Only asks the server; the panel is not closed here.
    send(protocolno::COMMON_SCENE_CHANGE);
}

}  // namespace game
