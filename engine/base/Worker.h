#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

/// One thread that does jobs in the order they came, or several that take them in that order. What
/// a job finds goes back to the game with `Director::post`. Ending the worker waits for the running
/// jobs and drops those behind them.
class Worker {
public:
    explicit Worker(int threads = 1);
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
    std::vector<std::thread> mThreads;
};

}  // namespace engine
