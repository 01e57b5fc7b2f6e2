/*
 * Runs jobs on its own threads. They sleep until run queues a job or the destructor sets the
 * ending flag; one mutex guards both.
 */
#include "engine/base/Worker.h"

#include <exception>

#include "engine/base/Background.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"

namespace engine {

// mThreads is the last member, so queue and mutex exist before a thread starts.
Worker::Worker(int threads) {
    while (std::ssize(mThreads) < threads) mThreads.emplace_back([this] { work(); });
}

Worker::~Worker() {
    {
        const std::lock_guard lock(mMutex);
        mEnding = true;
    }
    mWake.notify_all();
    for (std::thread& thread : mThreads) thread.join();
}

void Worker::run(std::function<void()> job) {
    {
        const std::lock_guard lock(mMutex);
        // The ticket lives in the job and goes with it, whether it ran or was dropped.
        mJobs.push_back([ticket = the<Background>().begin(), job = std::move(job)] { job(); });
    }
    mWake.notify_one();
}

void Worker::work() {
    for (;;) {
        std::function<void()> job;
        {
            std::unique_lock lock(mMutex);
            mWake.wait(lock, [this] { return mEnding || !mJobs.empty(); });
            // Asked before the queue, so waiting jobs are not begun.
            if (mEnding) return;
            job = std::move(mJobs.front());
            mJobs.pop_front();
        }
        try {
            job();
        } catch (const std::exception& error) {
            log::complain(std::string("background work failed: ") + error.what());
        }
    }
}

}  // namespace engine
