#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/Services.h"

namespace engine {

/// A programming error. It ends the current call from the engine into the game, is reported there
/// once, and the next call goes on. Remembers the call path it was thrown on.
class Error : public std::runtime_error {
public:
    explicit Error(const std::string& text);

    /// The same text for the same call path within one run.
    const std::string& trace() const { return mTrace; }

private:
    std::string mTrace;
};

/// Throws an Error with exactly `text` when `holds` is false.
inline void check(bool holds, const char* text) {
    if (!holds) throw Error(text);
}
inline void check(bool holds, const std::string& text) {
    if (!holds) throw Error(text);
}

/// Where errors of game code end. Every call from the engine into the game goes through `run`,
/// which costs little enough for every action of every node.
class ErrorTrap {
public:
    using Report = std::function<void(const std::string& text, const std::string& trace)>;

    ErrorTrap() = default;
    ErrorTrap(const ErrorTrap&) = delete;
    ErrorTrap& operator=(const ErrorTrap&) = delete;
    ~ErrorTrap();

    /// Who hears of a trapped error. Without one it goes to the console.
    void setReport(Report report) { mReport = std::move(report); }

    /// Runs `call`; false when an error ended it. `where` names the kind of call, for the trace.
    /// When the outermost call has returned, what was let go inside it is freed.
    template <class Call>
    bool run(const char* where, Call&& call) {
        const void* plain = std::addressof(call);
        return runPlain(where, const_cast<void*>(plain),
                        [](void* it) { (*static_cast<std::remove_reference_t<Call>*>(it))(); });
    }

    /// Whether game code is running on the engine's behalf right now.
    bool isRunning() const { return mDepth > 0; }

    /// Keeps `object` whole until the outermost call has returned; without a call it ends at once.
    void keep(std::shared_ptr<const void> object);
    /// Does `work` once the outermost call has returned; without a call at once.
    void afterwards(std::function<void()> work);

    /// For engine code that walks what game code may change: as long as one of these stands,
    /// nothing that is let go is freed.
    class Hold {
    public:
        explicit Hold(ErrorTrap& trap = the<ErrorTrap>()) : mTrap(trap) { ++mTrap.mDepth; }
        ~Hold() { mTrap.leave(); }
        Hold(const Hold&) = delete;
        Hold& operator=(const Hold&) = delete;

    private:
        ErrorTrap& mTrap;
    };

private:
    bool runPlain(const char* where, void* call, void (*invoke)(void*));
    void report(const std::string& text, const std::string& trace);
    void leave() {
        if (mDepth == 1 && !(mKept.empty() && mAfterwards.empty())) settle();
        --mDepth;
    }
    void settle();

    Report mReport;
    std::vector<std::shared_ptr<const void>> mKept;
    std::vector<std::function<void()>> mAfterwards;
    int mDepth = 0;
    bool mReporting = false;
};

/// From now on the console says where the program was when a fault of memory or an abort ends it.
void tellOfCrashes();

/// A C++ type name as people write it, without namespaces.
std::string demangled(const char* typeName);

}  // namespace engine
