/*
 * Gives tests a small HTTP server on the loopback address and a fixture that points the real
 * client at it. The server's own thread takes one connection at a time, looks the path up in a
 * table and answers, while the test fills the table and reads the last request under the same
 * mutex.
 */
#pragma once

#include <gtest/gtest.h>

#include <atomic>
#include <map>
#include <mutex>
#include <string>
#include <thread>

#include "engine/base/Services.h"
#include "engine/file/Storage.h"
#include "engine/net/CurlClient.h"
#include "engine/net/TcpSocket.h"
#include "tests/support/LoopbackServer.h"
#include "tests/support/TempFolder.h"

namespace engine {

/// Answers each request from a table of paths; what is not there gets a 404, "cut" a broken answer,
/// and "301 /new" leads elsewhere.
class WebServer {
public:
    WebServer() : mThread([this] { serve(); }) {}
    ~WebServer() {
        // Set before connecting: the connection only wakes the thread out of accept(), and the
        // flag tells it to leave instead of reading a request.
        mEnding = true;
        TcpSocket().connect("127.0.0.1", mServer.port());
        mThread.join();
    }

    std::string address(const std::string& path) const {
        return "http://127.0.0.1:" + std::to_string(mServer.port()) + path;
    }
    void put(const std::string& path, std::string body) {
        const std::lock_guard lock(mMutex);
        mBodies[path] = std::move(body);
    }
    std::string lastRequest() {
        const std::lock_guard lock(mMutex);
        return mLastRequest;
    }

private:
    void serve() {
        for (;;) {
            mServer.accept();
            if (mEnding) return;
            const std::string request = mServer.receiveUntil("\r\n\r\n");
            const std::lock_guard lock(mMutex);
            mLastRequest = request;
            // In "GET /a HTTP/1.1" the path starts at 4 and ends before the next space, at 6.
            const auto start = request.find(' ') + 1;
            const auto found =
                mBodies.find(request.substr(start, request.find(' ', start) - start));
            const bool isThere = found != mBodies.end();
            const std::string body = isThere ? found->second : "nothing here";
            // A cut body promises ten bytes more than it sends: 13 announced, 3 delivered.
            const bool isCut = body == "cut";
            const std::string status = isThere ? "200 OK" : "404 Not Found";
            // Curl reads no page that leads elsewhere and ends the line.
            const std::string head =
                body.starts_with("30") ? body.substr(0, 3) + " Moved\r\nLocation: " + body.substr(4)
                                       : status + "\r\nConnection: close";
            mServer.send("HTTP/1.1 " + head + "\r\nContent-Length: " +
                         std::to_string(body.size() + (isCut ? 10 : 0)) + "\r\n\r\n" + body);
        }
    }

    LoopbackServer mServer;
    std::mutex mMutex;
    std::map<std::string, std::string> mBodies;
    std::string mLastRequest;
    std::atomic<bool> mEnding = false;
    // Declared last, so that the thread starts only once everything serve() uses has been built.
    std::thread mThread;
};

/// The real HTTP client, and somebody for it to ask.
class WithWebServer : public testing::Test {
protected:
    WithWebServer() {
        Services::provide<Storage>(std::make_unique<Storage>(mRoot / "settings.json"));
        Services::provide<HttpClient>(std::make_unique<CurlClient>());
    }
    // Runs before the members go, so the services are cleared while the server and the folder
    // still exist.
    ~WithWebServer() override { Services::clear(); }

    TempFolder mRoot;
    WebServer mServer;
};

}  // namespace engine
