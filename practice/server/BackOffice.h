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
struct Response;
}  // namespace httplib

namespace practice {

/// Newer resources as the client fetches them.
struct Package {
    /// The version that it leads to.
    std::string version;
    std::string content;
};
/// The files of a folder as one archive, named as they stand below it; the folder's name is the
/// version. Throws an Error for a folder that clients could not take.
Package packFolder(const std::filesystem::path& folder);

/// The operator's web pages that the client asks: the server list, notices, newer resources,
/// activities, and the places for its reports. Answers on threads of its own and shares nothing
/// with the game server, to which it only hands exchange codes.
class BackOffice {
public:
    struct Settings {
        /// 0 takes any free port.
        int port = 0;
        /// What the login screen shows once; empty for none.
        std::string notice{};
        /// Newer resources, a folder for each version and named after it. A client is led from one
        /// to the next; one whose version is not among them begins with the first.
        std::vector<std::filesystem::path> updates{};
        /// How long a package is on its way, so that somebody can watch it.
        double updateSeconds = 0;
    };
    using Parameters = std::multimap<std::string, std::string>;
    /// Gives the answer to a role's exchange code, none while nothing can be confirmed; called on
    /// the back office's threads.
    using CodeDesk = std::function<std::string(std::int64_t playerId, const std::string& code)>;

    explicit BackOffice(Settings settings);
    ~BackOffice();

    /// Lists the game server on that port as the one to play on.
    void start(const std::string& address, int gamePort, CodeDesk desk);
    /// Returns when no page is being answered any more.
    void stop();
    int port() const { return mPort; }
    /// From now on every page fails, or none.
    void setGone(bool isGone) { mGone = isGone; }

    /// The last few hundred reports to the page of that name, such as "loginStepLog.do".
    std::vector<Parameters> reports(const std::string& page) const;

private:
    using Answer = std::function<std::string(const httplib::Request&)>;

    /// A page is there unless its answer is empty.
    void page(const std::string& pattern, const char* type, Answer answer);
    void addPages(int gamePort);
    void addActivityPages(CodeDesk desk);
    std::string keepReport(const httplib::Request& request);
    std::string serverList(const httplib::Request& request, int gamePort) const;
    /// What leads on from this version; none when it is the newest.
    const Package* packageAfter(const std::string& version) const;
    void sendPackage(const httplib::Request& request, httplib::Response& response) const;

    const Settings mSettings;
    std::vector<Package> mPackages;
    std::unique_ptr<httplib::Server> mHttp;
    int mPort = 0;
    std::atomic<bool> mGone = false;
    std::map<std::string, std::vector<Parameters>> mReports;
    mutable std::mutex mGuard;
    std::thread mThread;
};

}  // namespace practice
