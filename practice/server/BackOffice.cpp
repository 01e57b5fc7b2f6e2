#include "practice/server/BackOffice.h"

#include <httplib.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <future>
#include <semaphore>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "practice/service/Codes.h"

namespace practice {

using engine::Value;

namespace {

/// Lower ids are kept for test servers, which the client does not list.
constexpr int FirstServerId = 10002;
constexpr std::array ServerNames = {"桃花坞", "云梦泽", "青丘山", "昆仑墟", "蓬莱洲", "琅琊台",
                                    "姑苏城", "临安府", "长安道", "洛阳宫", "江陵渡", "敦煌关"};
constexpr const char* Json = "application/json";
constexpr const char* Text = "text/plain";
constexpr const char* Zip = "application/zip";

/// Everybody is served by a thread of his own. Those for whom no desk is free wait outside, where they
/// cost the server no file: it needs some to save the world.
class Desks : public httplib::TaskQueue {
public:
    /// Newer versions of the library want to hear that there was room.
    using Taken = decltype(std::declval<httplib::ThreadPool&>().enqueue({}));

    Taken enqueue(std::function<void()> serve) override {
        mFree.acquire();
        std::erase_if(mServed, [](const std::future<void>& one) {
            return one.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        });
        mServed.push_back(std::async(std::launch::async, [this, serve = std::move(serve)] {
            serve();
            mFree.release();
        }));
        return Taken(true);
    }
    void shutdown() override { mServed.clear(); }

private:
    std::counting_semaphore<> mFree{64};
    std::vector<std::future<void>> mServed;
};

}  // namespace

BackOffice::BackOffice(Settings settings)
    : mSettings(std::move(settings)), mHttp(std::make_unique<httplib::Server>()) {
    for (const auto& folder : mSettings.updates) mPackages.push_back(packFolder(folder));
}

BackOffice::~BackOffice() {
    stop();
}

void BackOffice::stop() {
    mHttp->stop();
    if (mThread.joinable()) mThread.join();
}

void BackOffice::start(const std::string& address, int gamePort, CodeDesk desk) {
    // Whoever connects and says nothing occupies one of many, for a second.
    mHttp->new_task_queue = [] { return new Desks; };
    mHttp->set_keep_alive_timeout(1);
    mHttp->set_read_timeout(1);
    // An idle connection would hold up the end of the server.
    mHttp->set_keep_alive_max_count(1);
    addPages(gamePort);
    addActivityPages(std::move(desk));
    mHttp->set_pre_routing_handler([this](const httplib::Request&, httplib::Response& response) {
        if (!mGone) return httplib::Server::HandlerResponse::Unhandled;
        response.status = 503;
        return httplib::Server::HandlerResponse::Handled;
    });
    // The library lets five wait at the door, and whoever comes sixth comes a second late. It also
    // shares a port that another server has, and callers would reach now one, now the other.
    socket_t door = INVALID_SOCKET;
    mHttp->set_socket_options([&door](socket_t opened) {
        const int yes = 1;
        setsockopt(opened, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        door = opened;
    });
    if (mSettings.port == 0) {
        mPort = mHttp->bind_to_any_port(address);
    } else if (mHttp->bind_to_port(address, mSettings.port)) {
        mPort = mSettings.port;
    }
    const std::string reason = std::strerror(errno);
    engine::check(mPort > 0, "cannot listen on " + address + ", port " +
                                 std::to_string(mSettings.port) + ": " + reason);
    listen(door, SOMAXCONN);
    mThread = std::thread([this] { mHttp->listen_after_bind(); });
    // A stop that comes before the thread has begun would be lost.
    while (!mHttp->is_running()) std::this_thread::yield();
}

std::vector<BackOffice::Parameters> BackOffice::reports(const std::string& page) const {
    const std::lock_guard lock(mGuard);
    const auto found = mReports.find(page);
    return found == mReports.end() ? std::vector<Parameters>() : found->second;
}

void BackOffice::page(const std::string& pattern, const char* type, Answer answer) {
    const auto respond = [type, answer](const httplib::Request& request,
                                        httplib::Response& response) {
        const std::string content = answer(request);
        if (content.empty()) response.status = 404;
        response.set_content(content, type);
    };
    mHttp->Get(pattern, respond);
    // Whoever posts asks in the address and may send no body at all, so none is waited for.
    mHttp->Post(pattern, [respond](const httplib::Request& request, httplib::Response& response,
                                   const httplib::ContentReader&) { respond(request, response); });
}

void BackOffice::addPages(int gamePort) {
    using httplib::Request;
    page("/server/serverlist", Json,
         [this, gamePort](const Request& request) { return serverList(request, gamePort); });
    page("/admin/gameManage!getGameNoticeList.do", Json, [this](const Request&) {
        return engine::writeJson(
            mSettings.notice.empty()
                ? Value::table({{"ok", "false"}})
                : Value::table({{"ok", "true"}, {"result", mSettings.notice}}));
    });
    page("/upclient/version/([^/]+)/version.txt", Text, [this](const Request& request) {
        const Package* next = packageAfter(request.matches[1]);
        return next != nullptr ? next->version : request.matches[1].str();
    });
    mHttp->Get("/upclient/version/([^/]+)/res.zip",
               [this](const Request& request, httplib::Response& response) {
                   sendPackage(request, response);
               });
    const Answer keep = [this](const Request& request) { return keepReport(request); };
    page("/admin/liuCunData!(loginStepLog.do|gameErrorLog.do)", Text, keep);
    page("/admin/gameManage!(versionUpdateLog.do)", Text, keep);
}

void BackOffice::addActivityPages(CodeDesk desk) {
    using httplib::Request;
    page("/admin/gameManage!getGameActivityList.do", Json,
         [](const Request&) { return activityList(); });
    page("/admin/gameManage!exchangeCode.do", Json, [desk](const Request& request) {
        const Value playerId(request.get_param_value("playerId"));
        return desk(playerId.whole(), request.get_param_value("code"));
    });
}

std::string BackOffice::keepReport(const httplib::Request& request) {
    if (request.has_param("error")) {
        engine::log::line("a client reports: " + request.get_param_value("error"));
    }
    const std::lock_guard lock(mGuard);
    constexpr std::size_t MostReports = 300;
    std::vector<Parameters>& kept = mReports[request.matches[1]];
    if (kept.size() == MostReports) kept.erase(kept.begin());
    kept.push_back(request.params);
    return "ok";
}

std::string BackOffice::serverList(const httplib::Request& request, int gamePort) const {
    // Under whatever name the client has reached this machine, it reaches the game server too.
    const std::string host = request.get_header_value("Host");
    const std::string address = host.substr(0, host.rfind(':'));
    Value servers = Value::table();
    int id = FirstServerId;
    for (const char* name : ServerNames) {
        servers.set(
            std::to_string(id),
            Value::table({{"id", id}, {"name", name}, {"ip", address}, {"port", gamePort}}));
        ++id;
    }
    return engine::writeJson(servers, true);
}

const Package* BackOffice::packageAfter(const std::string& version) const {
    const auto held = std::find_if(mPackages.begin(), mPackages.end(),
                                   [&](const Package& one) { return one.version == version; });
    const auto next = held == mPackages.end() ? mPackages.begin() : held + 1;
    return next == mPackages.end() ? nullptr : &*next;
}

void BackOffice::sendPackage(const httplib::Request& request, httplib::Response& response) const {
    const Package* const package = packageAfter(request.matches[1]);
    if (package == nullptr) {
        response.status = 404;
        return;
    }
    constexpr std::size_t Pieces = 40;
    const std::size_t piece = package->content.size() / Pieces + 1;
    const std::chrono::duration<double> pause(mSettings.updateSeconds / Pieces);
    response.set_content_provider(
        package->content.size(), Zip,
        [this, package, piece, pause](std::size_t from, std::size_t most, httplib::DataSink& sink) {
            std::this_thread::sleep_for(pause);
            sink.write(package->content.data() + from, std::min(piece, most));
            // The line breaks off with the rest of the back office.
            return !mGone && mHttp->is_running();
        });
}

}  // namespace practice
