#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace httplib {
class Server;
struct Request;
}  // namespace httplib

namespace practice {

/// Newer resources as the client fetches them.
struct Package {
    std::string content;
    /// The SHA-256 of the content.
    std::string digest;
};
/// The files of a folder as one archive, named as they stand below it. Throws an Error when there
/// is no such folder.
Package packFolder(const std::filesystem::path& folder);

/// The operator's web pages that the client asks: the server list, notices, newer resources, and
/// the places for its reports. Answers on threads of its own and shares nothing with the game
/// server.
class BackOffice {
public:
    struct Settings {
        /// 0 takes any free port.
        int port = 0;
        /// What the login screen shows once; empty for none.
        std::string notice{};
        /// Every client with another version is offered `updateFolder` as this one; empty for none.
        std::string updateVersion{};
        std::filesystem::path updateFolder{};
    };
    using Parameters = std::multimap<std::string, std::string>;

    explicit BackOffice(Settings settings);
    ~BackOffice();

    /// Lists the game server on that port as the one to play on.
    void start(const std::string& address, int gamePort);
    int port() const { return mPort; }
    /// From now on every page fails, or none.
    void setGone(bool isGone) { mGone = isGone; }

    /// What the client has reported so far to the page of that name, such as "loginStepLog.do".
    std::vector<Parameters> reports(const std::string& page) const;

private:
    using Answer = std::function<std::string(const httplib::Request&)>;

    /// A page is there unless its answer is empty.
    void page(const std::string& pattern, const char* type, Answer answer);
    void addPages(int gamePort);
    std::string keepReport(const httplib::Request& request);
    std::string serverList(const httplib::Request& request, int gamePort) const;
    std::string versionAfter(const std::string& version) const;
    bool isNewest(const std::string& version) const { return versionAfter(version) == version; }

    const Settings mSettings;
    Package mPackage;
    std::unique_ptr<httplib::Server> mHttp;
    int mPort = 0;
    std::atomic<bool> mGone = false;
    std::map<std::string, std::vector<Parameters>> mReports;
    mutable std::mutex mGuard;
    std::thread mThread;
};

}  // namespace practice
