#include "src/ui/login/UILoginEnter.h"

#include <utility>

#include "engine/data/Json.h"
#include "engine/draw/Texture.h"
#include "engine/file/Storage.h"
#include "src/base/NodeHelpers.h"
#include "src/base/PlayerSettings.h"
#include "src/base/Tips.h"
#include "src/base/config.h"
#include "src/net/NativeCalls.h"
#include "src/net/htHelper.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/login/CliffView.h"
#include "src/ui/login/LoginFlags.h"
#include "src/ui/login/UIServerList.h"
#include "src/ui/login/UpdateNotice.h"
#include "src/ui/roles/UIAccountRolesSelect.h"
#include "src/ui/roles/UICreateRole.h"
#include "src/ui/stack/LifePoints.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/resources/Figures.h"
#include "src/world/resources/SoundMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* FigureFile = "res/ui/effect/13030083/13030083.export";
constexpr const char* Figure = "13030083";
constexpr int LoginMusic = 26030145;
constexpr const char* AccountKey = "accountData";
constexpr double AnswerSeconds = 10;
/// The figure may be a downloaded one that never gives its cue.
constexpr double CueSeconds = 5;

enum Wait : std::int64_t { AnswerTag = 1, CueTag };

enum Layer { LandscapeZ = -3, TitleZ = -2, AnimationZ = -1, StartZ = 1, StatusZ = 2 };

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
    playIntro();
    the<SoundMgr>().PlayerBackSoundBySoundId(LoginMusic);
}

void UILoginEnter::awaitCue(std::function<void()> goOn) {
    stopAction(CueTag);
    runAction(act::sequence(act::wait(CueSeconds), act::call(std::move(goOn))), CueTag);
}

void UILoginEnter::playIntro() {
    // Without its picture the screen still has to be usable.
    const auto skip = [this] {
        showTitle();
        reveal();
    };
    awaitCue(skip);
    const Point centre{Director::DesignSize.width / 2, Director::DesignSize.height / 2};
    for (const char* movement : {"action1", "action"}) {
        const auto figure = createArmature(FigureFile, Figure);
        if (!figure) return skip();
        figure->setPosition(centre);
        figure->setFrameHandler([this](Armature&, const FrameEvent& event) {
            if (event.text == "showTitle") showTitle();
            if (event.text == "showOtherUI") reveal();
        });
        add(figure, AnimationZ)->play(movement);
    }
}

/// The game's name appears from left to right, behind the intro's flash.
void UILoginEnter::showTitle() {
    constexpr double Seconds = 0.6;
    constexpr float CentreY = 480;
    if (std::exchange(mHasTitle, true)) return;
    const TextureFormatScope fullColour;
    auto title = createImage("res/ui/UILoginEnter/title.png");
    const Size size = title->contentSize();
    title->setPosition({size.width / 2, size.height / 2});
    auto uncovered = make<Panel>(Size{0, size.height});
    uncovered->setClipping(true);
    uncovered->setAnchor({0, 0.5f});
    uncovered->setPosition({(Director::DesignSize.width - size.width) / 2, CentreY});
    uncovered->addChild(title);
    add(uncovered, TitleZ)
        ->runAction(act::changing(
            Seconds, [](Node&) { return 0.0f; }, size.width,
            [height = size.height](Node& node, float width) {
                node.setContentSize({width, height});
            }));
}

void UILoginEnter::reveal() {
    if (root->isVisible()) return;
    stopAction(CueTag);
    whenTapped("BtnSelectServer", [this] { openServerList(); });
    whenTapped("BtnStart", [this] { onStart(); });
    setStartEnabled(true);
    root->setVisible(true);
    root->setCascading(true);
    root->setOpacity(1);
    root->runAction(act::fadeIn(0.4));

    thisLogin = ServerEntry::loadLast();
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

void UILoginEnter::showAccount() {
    Text* account = widget<Text>("TextAccount");
    addCallBackToGUIButton(account, [](Widget&) { the<NativeCalls>().showLogin(); });
    account->setTouchEnabled(isOperatorLogin());
    if (isOperatorLogin()) {
        account->setText("未登录");
        return;
    }
    layEditBoxOverAccount();
    const auto stored = readJson(the<Storage>().text(AccountKey));
    const std::string& typed = the<LoginFlags>().account;
    setAccount(typed.empty() && stored ? (*stored)["lastLoginUser"].text() : typed);
}

// The text stays the place where the account stands; the box over it is only there to write in.
void UILoginEnter::layEditBoxOverAccount() {
    Text* account = widget<Text>("TextAccount");
    auto box = make<EditBox>(widget("TextAccountBg")->contentSize());
    box->setName("EditAccount");
    box->setAnchor({0.5f, 0.5f});
    box->setPosition(account->position());
    box->setFontSize(account->fontSize());
    box->setAlign(HorizontalAlign::Center);
    box->setEditListener([this, account](EditBox& edited, EditEvent event) {
        if (event == EditEvent::Began) {
            edited.setText(account->text());
            account->setVisible(false);
        } else if (event == EditEvent::Return) {
            account->setVisible(true);
            setAccount(edited.text());
            the<LoginFlags>().account = edited.text();
            edited.setText("");
        }
    });
    mEdit = account->parent()->add(box, account->zOrder() + 1);
}

void UILoginEnter::setAccount(const std::string& account) {
    constexpr float Usual = 24, InTwoLines = 17;
    Text* text = widget<Text>("TextAccount");
    const bool fits = createLabel(account, Usual)->contentSize().width <= text->contentSize().width;
    text->setFontSize(fits ? Usual : InTwoLines);
    text->setText(account);
    mEdit->setPlaceholder(account.empty() ? "点此输入账号" : "");
}

/// The button can be seen to be dead while it is.
void UILoginEnter::setStartEnabled(bool enabled) {
    setBtnState(widget("BtnStart"), enabled);
}

void UILoginEnter::startAnimation() {
    const auto figure = createArmature(FigureFile, Figure);
    if (!figure) return;
    figure->setPosition({Director::DesignSize.width / 2, Director::DesignSize.height / 2});
    mStartFigure = add(figure, StartZ);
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
    the<LoginFlags>().isPlatformLogin = true;
    setText(root, "TextAccount", "已登录");
    mOperatorAccount = Value::table(
        {{"plat", platformId}, {"token", token}, {"uid", uid}, {"username", username}});
}

void UILoginEnter::forgetAccountInfo() {
    the<LoginFlags>().isPlatformLogin = false;
}

void UILoginEnter::onStart() {
    setStartEnabled(false);
    if (mStartFigure == nullptr) return startCheck();
    mStartFigure->setMovementHandler([this](Armature&, MovementEvent event, const std::string&) {
        if (event == MovementEvent::Complete) startCheck();
    });
    awaitCue([this] {
        mStartFigure->setMovementHandler({});
        startCheck();
    });
    mStartFigure->play("action3");
}

void UILoginEnter::startCheck() {
    stopAction(CueTag);
    auto& flags = the<LoginFlags>();
    if (!thisLogin) return refuse("请选择服务器");
    if (isOperatorLogin() && !flags.isPlatformLogin) return refuse("请先登录");
    the<NativeCalls>().setServerName(thisLogin->name, thisLogin->id);
    // What an earlier press from the queue has asked is not answered on the next line.
    the<GnetMgr>().unregWithObj(this);
    stopExpecting();
    initWithLogin();
    the<GnetMgr>().setIPAndPort(thisLogin->ip, thisLogin->port);
    the<GnetMgr>().init();
    flags.serverID = thisLogin->id;

    const std::string& account = widget<Text>("TextAccount")->text();
    if (account.empty()) return refuse("账号为空");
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
    if (flags.loginFrist) {
        the<LifePoints>().initMgrWithLoginOnce();
        the<LifePoints>().initMgrWithLoginEveryTime();
        flags.loginFrist = false;
    } else if (flags.needLoginAgain) {
        the<LifePoints>().initMgrWithLoginEveryTime();
        the<GnetMgr>().connectAgain();
    }
    if (the<GnetMgr>().isConnect()) flags.needLoginAgain = false;
}

void UILoginEnter::setLoggingIn(bool loggingIn) {
    setStartEnabled(!loggingIn);
    for (const char* name : {"TextServer", "BtnSelectServer"}) {
        widget(name)->setTouchEnabled(!loggingIn);
    }
    if (loggingIn) {
        showStatus("登陆中请稍后......");
    } else {
        hideStatus();
    }
}

void UILoginEnter::regCallback(const Value& answer) {
    stopExpecting();
    if (answer["r"].whole() != msgno::SUCCESS) return fail({"注册失败", "请重新登录账号"}, false);
    expectAnswer();
    send(protocolno::AUTH_LOGIN, Value::list({protocolno::PROTOCOL_VERSIONS_NO}),
         callback<&UILoginEnter::loginCallback>(this));
}

void UILoginEnter::loginCallback(const Value& answer) {
    stopExpecting();
    setStartEnabled(true);
    switch (answer["r"].whole()) {
        case msgno::SUCCESS: return showStatus("排队中请稍后......");
        case msgno::AUTH_LOGIN_ACCOUNT_FAILURE: return fail({"重复登录"}, true);
        case msgno::AUTH_LOGIN_VERSIONS_ERROR:
            return fail({"版本和服务器版本不匹配", "请彻底关闭游戏再重新登录"}, true);
        default: return fail({"登陆失败"}, true);
    }
}

void UILoginEnter::admitCallback() {
    if (!isOperatorLogin()) {
        const Value record = Value::table({{"lastLoginUser", widget<Text>("TextAccount")->text()}});
        the<Storage>().set(AccountKey, writeJson(record));
        the<Storage>().flush();
    }
    expectAnswer();
    send(protocolno::ACCOUNT_ROLES_GET, Value::list({}),
         callback<&UILoginEnter::getAccountRoleCallback>(this));
}

void UILoginEnter::getAccountRoleCallback(const Value& answer) {
    stopExpecting();
    if (answer["r"].whole() != msgno::SUCCESS) return fail({"获取角色信息失败"}, true);
    widget("BtnStart")->setVisible(false);
    if (mStartFigure != nullptr) mStartFigure->setVisible(false);
    if (answer["p"]["listrole"].size() == 0) {
        the<UIMgr>().open<UICreateRole>();
    } else {
        the<UIMgr>().open<UIAccountRolesSelect>();
    }
}

void UILoginEnter::fail(const std::vector<std::string>& texts, bool showOperatorLogin) {
    the<GnetMgr>().closeConnect();
    the<LoginFlags>().needLoginAgain = true;
    if (showOperatorLogin && isOperatorLogin()) the<NativeCalls>().showLogin();
    setLoggingIn(false);
    for (const std::string& text : texts) refuse(text);
}

void UILoginEnter::expectAnswer() {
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
    if (mStatus == nullptr) {
        mStatus = add(createLabel("", 25, TipRed), StatusZ);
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
