#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/LiveList.h"

namespace engine {

/// Repeating calls that belong to no node: they run on through scene changes until removed.
class Scheduler {
public:
    using Id = std::int64_t;

    /// Calls `callback` every `interval` seconds, the first time after one interval; 0 means every
    /// step. It gets the seconds since its last call. Never called twice in one step; what is left
    /// over counts for the next call, so a timer does not drift.
    Id schedule(std::function<void(double seconds)> callback, double interval);
    /// Calls `callback` once, after `delay` seconds.
    Id once(std::function<void()> callback, double delay);
    /// Ends an entry for good, also from inside any callback. An id that has ended does nothing.
    void unschedule(Id id);

    /// How many entries have not ended.
    std::size_t count() const;

    /// One step of `seconds`.
    void step(double seconds);

private:
    struct Entry : LiveMember {
        Id id = 0;
        std::function<void(double)> callback;
        double interval = 0;
        double waited = 0;
        double sinceCall = 0;
    };
    Entry* find(Id id) const;

    LiveList<Entry> mEntries;  // by ascending id
    Id mLastId = 0;
};

/// An entry that ends with whoever holds this.
class Timer {
public:
    Timer() = default;
    ~Timer() { stop(); }
    Timer(const Timer&) = delete;
    Timer& operator=(const Timer&) = delete;

    void start(std::function<void(double seconds)> callback, double interval);
    void stop();
    bool isRunning() const { return mId != 0; }

private:
    Scheduler::Id mId = 0;
};

}  // namespace engine
