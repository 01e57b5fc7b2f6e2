/*
 * Leads from the intro to the choice of a role. Start checks server and account, connects, then
 * sends register, login and, once LoginQueue reports the admission, the request for roles; the
 * callbacks send or show what comes next. A timer under AnswerTag watches the requests. fail drops
 * the connection and unlocks the widgets, while refuse alone leaves the button dead until the lack
 * is made good. mIsQueuing decides whether an admission counts, and LoginFlags tells the next
 * attempt what has to be set up again.
 */
#include "src/ui/login/UILoginEnter.h"

#include <utility>

#include "engine/net/HttpClient.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NumberHelpers.h"
#include "src/base/PlayerSettings.h"
#include "src/base/Tips.h"
#include "src/base/config.h"
#include "src/net/NativeCalls.h"
#include "src/net/htHelper.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/login/AccountBox.h"
#include "src/ui/login/CliffView.h"
#include "src/ui/login/LoginIntro.h"
#include "src/ui/login/UIServerList.h"
#include "src/ui/login/UpdateNotice.h"
#include "src/ui/stack/LifePoints.h"
#include "src/ui/stack/LoginFlags.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/resources/SoundMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int LoginMusic = 26030145;
constexpr double AnswerSeconds = 10;

// Separate tags let the wait for the server and the wait for the button's movement be stopped
// independently.
enum Wait : std::int64_t { AnswerTag = 1, CueTag };

enum Layer { LandscapeZ = -2, IntroZ = -1, StartZ = 1, StatusZ = 2 };

bool isOperatorLogin() {
    return the<NativeCalls>().isAndroid() && the<Config>().isSDKEnable();
}

}  // namespace

void UILoginEnter::onEnter() {
    UIBase::onEnter();
    // Now, while a layout that lacks one can still give way to the packaged one.
    for (const char* name : {"BtnSelectServer", "BtnStart", "TextAccountBg"}) widget(name);
    for (const char* name : {"TextServer", "TextAccount"}) widget<Text>(name);
    the<PlayerSettings>().load();
    root->setVisible(false);
    add(make<CliffView>(CliffView::Front::Cliff), LandscapeZ);
    add(make<LoginIntro>(), IntroZ)->play([this] { reveal(); });
    the<SoundMgr>().PlayerBackSoundBySoundId(LoginMusic);
}

void UILoginEnter::reveal() {
    whenTapped("BtnSelectServer", [this] { openServerList(); });
    whenTapped("BtnStart", [this] { onStart(); });
    setStartEnabled(true);
    root->setVisible(true);
    // Cascading passes the root's opacity on to the widgets, so that the layout fades in as one.
    root->setCascading(true);
    root->setOpacity(1);
    root->runAction(act::fadeIn(0.4));

    // Loaded first, because findLastServer has nothing to look up without it. The stored name
    // shows until the list arrives.
    thisLogin = ServerEntry::loadLast();
    findLastServer();
    showAccount();
    setText(root, "TextServer", thisLogin ? thisLogin->name : "请选择服务器");
    widget("TextServer")->setTouchEnabled(true);
    whenTapped("TextServer", [this] { openServerList(); });
    startAnimation();
    if (isOperatorLogin()) {
        the<htHelper>().sendLoginStepLog(PRESERVE_CHANNEL_LOGIN);
        the<NativeCalls>().showLogin();
    }
    the<htHelper>().sendLoginStepLog(PRESERVE_HOMEPAGE);
    the<UpdateNotice>().isOpenUpdateNotice();
}

/// It may have moved since the last login, or have another name.
void UILoginEnter::findLastServer() {
    const std::string address = the<Config>().serverListUrl();
    if (!thisLogin || address.empty()) return;
    the<HttpClient>().post(address, whileAlive(this, [this](const HttpAnswer& answer) {
                               const auto list =
                                   ServerEntry::readList(answer.isGood() ? answer.body : "");
                               if (!list || !thisLogin) return;
                               // Looks up the server chosen by now, so a choice made while the
                               // request ran is kept and merely refreshed.
                               thisLogin = thisLogin->asIn(*list);
                               setText(root, "TextServer", thisLogin->name);
                           }));
}

void UILoginEnter::showAccount() {
    Text* account = widget<Text>("TextAccount");
    addCallBackToGUIButton(account, [](Widget&) { the<NativeCalls>().showLogin(); });
    account->setTouchEnabled(isOperatorLogin());
    if (isOperatorLogin()) {
        account->setText(mOperatorAccount.isNothing() ? "未登录" : "已登录");
        return;
    }
    // Added beside the text and one step above it, so that the box gets the touch. Beginning to
    // write calls off a login under way.
    account->parent()->add(
        make<AccountBox>(*account, widget("TextAccountBg")->contentSize(), [this] { callOff(); }),
        account->zOrder() + 1);
}

/// The button can be seen to be dead while it is.
void UILoginEnter::setStartEnabled(bool enabled) {
    setBtnState(widget("BtnStart"), enabled);
}

void UILoginEnter::startAnimation() {
    const auto figure = LoginIntro::createFigure();
    if (!figure) return;
    mStartFigure = add(figure, StartZ);
    // action4 comes first; a completed movement is followed by action2, until onStart installs its
    // own handler.
    mStartFigure->setMovementHandler([](Armature& played, MovementEvent event, const std::string&) {
        if (event == MovementEvent::Complete) played.play("action2");
    });
    mStartFigure->play("action4");
}

void UILoginEnter::openServerList() {
    // The text and the button beside it may be touched at once.
    if (the<UIMgr>().get<UIServerList>() == nullptr) the<UIMgr>().open<UIServerList>();
}

void UILoginEnter::updateTextServer(const std::optional<ServerEntry>& entry) {
    thisLogin = entry;
    setText(root, "TextServer", entry ? entry->name : "请选择服务器");
    setStartEnabled(true);
    hideStatus();
}

void UILoginEnter::updateAccountInfo(const std::string& platformId, const std::string& token,
                                     const std::string& uid, const std::string& username) {
    setText(root, "TextAccount", "已登录");
    // This table is what startCheck sends as the register request, unchanged.
    mOperatorAccount = Value::table(
        {{"plat", platformId}, {"token", token}, {"uid", uid}, {"username", username}});
    offerAnotherTry();
}

void UILoginEnter::offerAnotherTry() {
    // During a running login the flag is false, so a late report from the operator does not wake
    // the button.
    if (std::exchange(mIsRefused, false)) setStartEnabled(true);
}

void UILoginEnter::onStart() {
    // Dead at once, so that a second press cannot start a second check while the movement plays.
    setStartEnabled(false);
    if (mStartFigure == nullptr) return startCheck();
    mStartFigure->setMovementHandler([this](Armature&, MovementEvent event, const std::string&) {
        if (event == MovementEvent::Complete) startCheck();
    });
    const auto goOn = [this] {
        // The timer won: a movement that completes later must not run the check again.
        mStartFigure->setMovementHandler({});
        startCheck();
    };
    stopAction(CueTag);
    runAction(act::sequence(act::wait(LoginIntro::CueSeconds), act::call(goOn)), CueTag);
    mStartFigure->play("action3");
}

void UILoginEnter::startCheck() {
    stopAction(CueTag);
    // Whoever has opened the list of servers since, or writes, has thought better of it.
    if (the<UIMgr>().getTopUI() != this || the<Keys>().writer() != nullptr)
        return setStartEnabled(true);
    // Set ahead of the checks, so that a return through refuse leaves it true; it is cleared once
    // they have passed.
    mIsRefused = true;
    if (!thisLogin) return refuse("请选择服务器");
    if (isOperatorLogin() && mOperatorAccount.isNothing()) return refuse("请先登录");
    the<NativeCalls>().setServerName(thisLogin->name, thisLogin->id);
    // The address has to be in place before initWithLogin connects.
    the<GnetMgr>().setIPAndPort(thisLogin->ip, thisLogin->port);
    initWithLogin();
    the<LoginFlags>().serverID = thisLogin->id;

    const std::string& account = widget<Text>("TextAccount")->text();
    if (account.empty()) {
        // An earlier attempt may have locked the choice of a server.
        setLoggingIn(false);
        // setLoggingIn(false) has just woken the button; after a refusal it must sleep until, say,
        // the player begins to write and callOff wakes it.
        setStartEnabled(false);
        return refuse("账号为空");
    }
    mIsRefused = false;
    setLoggingIn(true);
    if (!the<GnetMgr>().isConnect()) return fail({"无法连接服务器"}, false);
    expectAnswer();
    send(protocolno::AUTH_REGISTER,
         isOperatorLogin() ? mOperatorAccount : Value::table({{"plat", 0}, {"token", account}}),
         callback<&UILoginEnter::regCallback>(this));
}

void UILoginEnter::refuse(const std::string& notice) {
    showRedNotice(notice);
}

void UILoginEnter::initWithLogin() {
    auto& flags = the<LoginFlags>();
    // The one-time setup belongs to the first attempt; later ones initialise the connection
    // instead.
    const bool isFirst = std::exchange(flags.loginFrist, false);
    // Each connects, and a server that is silent holds up the picture.
    if (isFirst) {
        the<LifePoints>().initMgrWithLoginOnce();
    } else {
        the<GnetMgr>().init();
    }
    if (isFirst || flags.needLoginAgain) the<LifePoints>().initMgrWithLoginEveryTime();
    // Left as it is without a connection, so that an attempt that failed does not count as the
    // renewed login.
    if (the<GnetMgr>().isConnect()) flags.needLoginAgain = false;
}

void UILoginEnter::setLoggingIn(bool loggingIn) {
    setStartEnabled(!loggingIn);
    for (const char* name : {"TextServer", "BtnSelectServer"}) {
        // The account box is not locked: writing in it is the way to call a login off.
        widget(name)->setTouchEnabled(!loggingIn);
    }
    if (loggingIn) {
        showStatus("登陆中请稍后......");
    } else {
        hideStatus();
    }
}

void UILoginEnter::callOff() {
    stopExpecting();
    // Takes back this screen's callbacks, so that an answer for the former account cannot carry
    // the login on.
    the<GnetMgr>().unregWithObj(this);
    mIsQueuing = false;
    setLoggingIn(false);
}

void UILoginEnter::regCallback(const Value& answer) {
    if (whole(answer["r"]) != msgno::SUCCESS) return fail({"注册失败", "请重新登录账号"}, false);
    expectAnswer();
    // Set before the request goes out, because LoginQueue drops places in the queue as long as
    // this is false.
    mIsQueuing = true;
    send(protocolno::AUTH_LOGIN, Value::list({protocolno::PROTOCOL_VERSIONS_NO}),
         callback<&UILoginEnter::loginCallback>(this));
}

void UILoginEnter::loginCallback(const Value& answer) {
    // Success means a place in the queue, not entry. The wait there may be long, so no timer runs
    // until admitCallback sends its request.
    stopExpecting();
    setStartEnabled(true);
    switch (whole(answer["r"])) {
        case msgno::SUCCESS: return showStatus("排队中请稍后......");
        case msgno::AUTH_LOGIN_ACCOUNT_FAILURE: return fail({"重复登录"}, true);
        case msgno::AUTH_LOGIN_VERSIONS_ERROR:
            return fail({"版本和服务器版本不匹配", "请彻底关闭游戏再重新登录"}, true);
        default: return fail({"登陆失败"}, true);
    }
}

void UILoginEnter::admitCallback() {
    // Admitted a second time, he would get a second screen of roles, which could not be left.
    if (!std::exchange(mIsQueuing, false)) return;
    // Remembered here and not at the start, so that an account the server turned away is not
    // stored.
    if (!isOperatorLogin()) AccountBox::remember(widget<Text>("TextAccount")->text());
    expectAnswer();
    send(protocolno::ACCOUNT_ROLES_GET, Value::list({}),
         callback<&UILoginEnter::getAccountRoleCallback>(this));
}

void UILoginEnter::getAccountRoleCallback(const Value& answer) {
    stopExpecting();
    if (whole(answer["r"]) != msgno::SUCCESS) return fail({"获取角色信息失败"}, true);
    widget("BtnStart")->setVisible(false);
    if (mStartFigure != nullptr) mStartFigure->setVisible(false);
    const bool hasRoles = answer["p"]["listrole"].size() > 0;
    the<UIMgr>().openByType(hasRoles ? "UIAccountRolesSelect" : "UICreateRole");
}

void UILoginEnter::fail(const std::vector<std::string>& texts, bool showOperatorLogin) {
    mIsQueuing = false;
    the<GnetMgr>().closeConnect();
    // Makes the next attempt go through the every-time setup again.
    the<LoginFlags>().needLoginAgain = true;
    if (showOperatorLogin && isOperatorLogin()) the<NativeCalls>().showLogin();
    setLoggingIn(false);
    for (const std::string& text : texts) refuse(text);
}

void UILoginEnter::expectAnswer() {
    // One timer at a time: each request starts the ten seconds anew.
    stopExpecting();
    const auto giveUp = [this] {
        // A lost line has brought its own dialog by now.
        if (the<GnetMgr>().isConnect()) fail({"服务器没有回应"}, true);
    };
    runAction(act::sequence(act::wait(AnswerSeconds), act::call(giveUp)), AnswerTag);
}

void UILoginEnter::stopExpecting() {
    stopAction(AnswerTag);
}

void UILoginEnter::showStatus(const std::string& text) {
    // Made when first needed and then kept; isLoggingIn reads its visibility, so showing or hiding
    // it also changes that answer.
    if (mStatus == nullptr) {
        mStatus = add(createLabel("", 25, colors::Red), StatusZ);
        mStatus->setOutline(2);
        mStatus->setPosition(
            {Director::DesignSize.width / 2, Director::DesignSize.height / 2 + 10});
    }
    mStatus->setText(text);
    mStatus->setVisible(true);
}

void UILoginEnter::hideStatus() {
    if (mStatus != nullptr) mStatus->setVisible(false);
}

}  // namespace game
