#pragma once

#include <filesystem>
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

    /// What the client has reported so far to the page of that name, such as "loginStepLog.do".
    std::vector<Parameters> reports(const std::string& page) const;

private:
    void addPages(int gamePort);
    void addReports();
    std::string serverList(const httplib::Request& request, int gamePort) const;
    std::string versionAfter(const std::string& version) const;

    const Settings mSettings;
    Package mPackage;
    std::unique_ptr<httplib::Server> mHttp;
    int mPort = 0;
    std::map<std::string, std::vector<Parameters>> mReports;
    mutable std::mutex mGuard;
    std::thread mThread;
};

}  // namespace practice
