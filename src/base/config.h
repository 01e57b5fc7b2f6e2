#pragma once

#include <string>

namespace game {

/// How far a player has come on the way from the icon into the game. Reported to the back office.
enum LoginStep {
    PRESERVE_OPEN = 1,
    PRESERVE_ANIMATION = 2,
    PRESERVE_VERSION = 3,
    PRESERVE_CHANNEL_LOGIN = 4,
    PRESERVE_HOMEPAGE = 5,
    PRESERVE_CREATEROLE = 6,
    ROLEACTION_SUCCESSSCENE = 7,
};

/// Operators' channels that the client treats in a way of their own.
inline constexpr const char* PLATFORM_XIAOMI = "10002";
inline constexpr const char* PLATFORM_UC = "10003";

/// How this client was built and started: switches, the back office's address and the operator's
/// account. `the<Config>()` holds the shipped values; the program's command line and tests change
/// them before anything reads them.
class Config {
public:
    /// Debug output and the frame statistics.
    bool isDebug = false;
    /// Fights show their attack and body boxes.
    bool IS_BOXSHOW = false;
    /// Straight from the logo to the login, without looking for newer resources.
    bool CONFIG_SKIP_ASSETSMANAGER = false;
    /// No guide for new players.
    bool CONFIG_SKIP_NEWGUIDE = false;
    /// The test back office instead of the real one; its server list keeps the low numbers.
    bool CONFIG_TEST_SERVER = false;

    /// Scheme, host and, where it is not the usual one, port. Empty: there is none, and nothing is
    /// asked or reported.
    std::string backOfficeRoot;
    std::string testBackOfficeRoot = "http://127.0.0.1:8080";
    /// The game server before one was chosen. Empty: no connection is tried.
    std::string defaultServerIp;
    int defaultServerPort = 8888;
    /// With a key, which only a release is built with, resource packages must carry a signature
    /// made with it.
    std::string packageKey;

    /// The operator's channel and account. The token is never written anywhere.
    std::string PLATFORM_ID = "0";
    std::string PLATFORM_UID;
    std::string PLATFORM_TOKEN;
    std::string PLATFORM_NAME;
    /// Whether phones log in through the operator.
    bool isSDKEnable() const { return true; }

    /// The back office in use. Devices and accounts are told to it, so a real one that is not
    /// spoken to over https counts as none.
    std::string root() const {
        if (CONFIG_TEST_SERVER) return testBackOfficeRoot;
        return backOfficeRoot.starts_with("https://") ? backOfficeRoot : "";
    }
    /// Where the folders of the resource versions lie.
    std::string getCurrentHttpUrl() const { return under("/upclient/version/"); }
    std::string ACTIVITY_LIST_PATH() const {
        return under("/admin/gameManage!getGameActivityList.do?");
    }
    std::string EXCHANGE_CODE() const { return under("/admin/gameManage!exchangeCode.do?"); }
    std::string noticeUrl() const { return under("/admin/gameManage!getGameNoticeList.do"); }
    std::string updateLogUrl() const { return under("/admin/gameManage!versionUpdateLog.do"); }
    std::string serverListUrl() const { return under("/server/serverlist"); }
    /// Base of the reports on login steps and errors.
    std::string HTURL() const { return under("/admin/"); }

private:
    std::string under(const char* path) const { return root().empty() ? "" : root() + path; }
};

}  // namespace game
