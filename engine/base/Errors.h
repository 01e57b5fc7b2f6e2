#pragma once

#include <functional>
#include <stdexcept>
#include <string>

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

/// Where errors of game code end. Every call from the engine into the game goes through `run`.
class ErrorTrap {
public:
    using Report = std::function<void(const std::string& text, const std::string& trace)>;

    /// Who hears of a trapped error. Without one it goes to the console.
    void setReport(Report report) { mReport = std::move(report); }

    /// Runs `call`; false when an error ended it. `where` names the kind of call, for the trace.
    /// When the outermost call has returned, the nodes that were let go inside it are freed.
    bool run(const char* where, const std::function<void()>& call);

    /// Whether game code is running on the engine's behalf right now.
    bool isRunning() const { return mDepth > 0; }

private:
    void report(const std::string& text, const std::string& trace);

    Report mReport;
    int mDepth = 0;
    bool mReporting = false;
};

/// A C++ type name as people write it, without namespaces.
std::string demangled(const char* typeName);

}  // namespace engine
