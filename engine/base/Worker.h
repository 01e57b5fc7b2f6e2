#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

/// One thread that does jobs in the order they came. What a job finds goes back to the game with
/// `Director::post`. Ending the worker waits for the running job and drops those behind it.
class Worker {
public:
    Worker();
    ~Worker();
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;

    void run(std::function<void()> job);

private:
    void work();

    std::mutex mMutex;
    std::condition_variable mWake;
    std::deque<std::function<void()>> mJobs;
    bool mEnding = false;
    std::thread mThread;
};

}  // namespace engine
