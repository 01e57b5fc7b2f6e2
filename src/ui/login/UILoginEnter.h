#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/armature/Armature.h"
#include "src/net/NativeCallbacks.h"
#include "src/ui/login/ServerEntry.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The first screen after the start, and the one that every logout comes back to. The player picks
/// a server and an account; the start button then leads through register, login, queue and the list
/// of roles to the screens where a role is chosen or made.
///
/// On a phone the account is the operator's; elsewhere it is typed, which is meant for test
/// servers.
class UILoginEnter : public UIBase, public OperatorLogin {
public:
    UILoginEnter() : UIBase("res/ui/UILoginEnter.json") {}

    /// The player has picked a server, or none.
    void updateTextServer(const std::optional<ServerEntry>& entry);
    void updateAccountInfo(const std::string& platformId, const std::string& token,
                           const std::string& uid, const std::string& username) override;
    /// The server has let the account in from the queue.
    void admitCallback();
    /// Whether the account may still be waiting for that.
    bool isQueuing() const { return mIsQueuing; }
    /// From the start until it fails. Other screens follow by themselves.
    bool isLoggingIn() const { return mStatus != nullptr && mStatus->isVisible(); }

protected:
    void onEnter() override;

private:
    void reveal();
    void findLastServer();
    void showAccount();
    void setStartEnabled(bool enabled);
    void startAnimation();

    void onStart();
    void startCheck();
    void refuse(const std::string& notice);
    /// The start button sleeps after a refused press until the player has made good what it lacked.
    void offerAnotherTry();
    void initWithLogin();
    void setLoggingIn(bool loggingIn);
    /// Whoever writes another account is no longer let in with the one before.
    void callOff();

    void regCallback(const engine::Value& answer);
    void loginCallback(const engine::Value& answer);
    void getAccountRoleCallback(const engine::Value& answer);
    void fail(const std::vector<std::string>& texts, bool showOperatorLogin);

    void openServerList();
    void showStatus(const std::string& text);
    void hideStatus();
    /// Gives up when the server keeps silent after a request.
    void expectAnswer();
    void stopExpecting();

    std::optional<ServerEntry> thisLogin;
    /// Nothing until the operator has reported a login to this screen; each screen asks anew.
    engine::Value mOperatorAccount;
    bool mIsQueuing = false;
    bool mIsRefused = false;
    engine::Armature* mStartFigure = nullptr;
    engine::Text* mStatus = nullptr;
};

}  // namespace game
