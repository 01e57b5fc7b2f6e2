#pragma once

#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/net/HttpClient.h"

namespace engine {

class Director;

/// The HTTP client over libcurl. One thread of its own runs all requests side by side and hands
/// each answer to the director, so a slow back office holds up neither the game nor the other
/// requests. Bodies and files beyond a fixed size count as failures. What still runs when the
/// client ends is broken off, and its callback is never called.
class CurlClient : public HttpClient {
public:
    /// What trickles in for `stallSeconds` on end has stalled.
    explicit CurlClient(long stallSeconds = 20);
    ~CurlClient() override;

    void post(const std::string& address, Done done, double timeoutSeconds) override;
    void get(const std::string& address, Done done, double connectSeconds) override;
    void download(const std::string& address, const std::string& file,
                  std::function<void(int)> progress, Done done, double connectSeconds) override;

private:
    class Transfer;

    void add(std::unique_ptr<Transfer> transfer);
    void work();
    void startQueued(std::vector<std::unique_ptr<Transfer>>& running);

    Director& mDirector;
    const long mStallSeconds;
    void* mMulti;
    std::mutex mMutex;
    std::vector<std::unique_ptr<Transfer>> mQueued;
    bool mEnding = false;
    std::thread mThread;
};

}  // namespace engine
