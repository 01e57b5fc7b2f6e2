#include "engine/base/Worker.h"

#include <exception>
#include <future>

#include "engine/base/Log.h"

namespace engine {

Worker::Worker() : mThread([this] { work(); }) {}

Worker::~Worker() {
    {
        const std::lock_guard lock(mMutex);
        mEnding = true;
    }
    mWake.notify_one();
    mThread.join();
}

void Worker::run(std::function<void()> job) {
    {
        const std::lock_guard lock(mMutex);
        mJobs.push_back(std::move(job));
    }
    mWake.notify_one();
}

void Worker::finish() {
    if (const std::lock_guard lock(mMutex); mJobs.empty()) return;
    std::promise<void> done;
    run([&done] { done.set_value(); });
    done.get_future().wait();
}

void Worker::work() {
    for (;;) {
        std::function<void()> job;
        {
            std::unique_lock lock(mMutex);
            mWake.wait(lock, [this] { return mEnding || !mJobs.empty(); });
            if (mEnding) return;
            job = std::move(mJobs.front());
        }
        try {
            job();
        } catch (const std::exception& error) {
            log::complain(std::string("background work failed: ") + error.what());
        }
        // It keeps its place until it is done: without jobs the worker is idle.
        const std::lock_guard lock(mMutex);
        mJobs.pop_front();
    }
}

}  // namespace engine
