#include "engine/base/Errors.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <string_view>
#include <typeinfo>
#include <utility>

#include "engine/base/Log.h"

// A phone tells of crashes itself; errors name no call path there.
#ifdef __GLIBC__
#include <execinfo.h>
#endif

namespace engine {
namespace {

/// From who fills it outwards; what a short path leaves over is null.
using Frames = std::array<void*, 24>;

/// What the standard library throws does not remember where that was.
thread_local Frames newestThrow;

// Addresses relative to their module: the same path reads the same however the program was loaded.
std::string callPath(const Frames& frames) {
    std::string path;
    for (std::size_t i = 1; i < frames.size(); ++i) {
        Dl_info info{};
        if (dladdr(frames[i], &info) == 0) continue;
        char line[32];
        std::snprintf(line, sizeof line, "+%zx",
                      static_cast<char*>(frames[i]) - static_cast<char*>(info.dli_fbase));
        path += info.dli_sname != nullptr ? demangled(info.dli_sname) : std::string("?");
        path += line;
        path += '\n';
    }
    return path;
}

}  // namespace

Error::Error(const std::string& text) : std::runtime_error(text) {
#ifdef __GLIBC__
    Frames frames{};
    backtrace(frames.data(), static_cast<int>(frames.size()));
    mTrace = callPath(frames);
#endif
}

bool ErrorTrap::runPlain(const char* where, void* call, void (*invoke)(void*)) {
    const Hold inside(*this);
    try {
        invoke(call);
        return true;
    } catch (const Error& error) {
        report(error.what(), std::string(where) + '\n' + error.trace());
    } catch (const std::exception& error) {
        report(error.what(), std::string(where) + '\n' + callPath(newestThrow));
    } catch (...) {
        report("unknown error", std::string(where) + '\n' + callPath(newestThrow));
    }
    return false;
}

ErrorTrap::~ErrorTrap() {
    ++mDepth;
    settle();
}

void ErrorTrap::keep(std::shared_ptr<const void> object) {
    if (mDepth > 0) mKept.push_back(std::move(object));
}

void ErrorTrap::afterwards(std::function<void()> work) {
    const Hold inside(*this);
    mAfterwards.push_back(std::move(work));
}

// What runs or ends here may let go more, so both lists are emptied before they are gone through.
void ErrorTrap::settle() {
    while (!mKept.empty() || !mAfterwards.empty()) {
        const auto works = std::exchange(mAfterwards, {});
        for (const auto& work : works) run("afterwards", work);
        if (!works.empty()) continue;
        auto ending = std::exchange(mKept, {});
        ending.clear();
    }
}

void ErrorTrap::report(const std::string& text, const std::string& trace) {
    // An error while reporting one must not start a second report.
    if (!mReport || mReporting) {
        log::line("error: " + text + "\n" + trace);
        return;
    }
    mReporting = true;
    try {
        mReport(text, trace);
    } catch (const std::exception& error) {
        log::line(std::string("the report of an error failed: ") + error.what());
    }
    mReporting = false;
}

void tellOfCrashes() {
// The sanitizers say more.
#if defined(__GLIBC__) && !defined(SANITIZED)
    // The first call takes memory, and there may be none when it matters.
    void* caller = nullptr;
    backtrace(&caller, 1);
    // An endless recursion leaves no room on this thread's usual stack.
    static std::array<char, 64 << 10> room;
    stack_t stack{};
    stack.ss_sp = room.data();
    stack.ss_size = room.size();
    sigaltstack(&stack, nullptr);
    struct sigaction action {};
    action.sa_handler = [](int signal) {
        std::array<void*, 64> frames;
        const int count = backtrace(frames.data(), static_cast<int>(frames.size()));
        backtrace_symbols_fd(frames.data(), count, STDERR_FILENO);
        // Now it does what it does without a handler, so exit status and core dump stay.
        std::raise(signal);
    };
    action.sa_flags = SA_ONSTACK | SA_RESETHAND;
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        sigaction(signal, &action, nullptr);
    }
#endif
}

std::string demangled(const char* typeName) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> full(
        abi::__cxa_demangle(typeName, nullptr, nullptr, &status), &std::free);
    std::string name = status == 0 ? full.get() : typeName;
    constexpr std::string_view Unnamed = "(anonymous namespace)::";
    for (auto at = name.find(Unnamed); at != std::string::npos; at = name.find(Unnamed)) {
        name.erase(at, Unnamed.size());
    }
    if (name.find('(') != std::string::npos) return name;
    const auto colon = name.rfind("::");
    return colon == std::string::npos ? name : name.substr(colon + 2);
}

}  // namespace engine

#ifdef __GLIBC__

// Every throw of the program comes by here, also those of the standard library.
namespace __cxxabiv1 {

extern "C" void __cxa_throw(void* thrown, std::type_info* type, void (*destroy)(void*)) {
    engine::newestThrow = {};
    backtrace(engine::newestThrow.data(), static_cast<int>(engine::newestThrow.size()));
    static const auto next =
        reinterpret_cast<decltype(&__cxa_throw)>(dlsym(RTLD_NEXT, "__cxa_throw"));
    next(thrown, type, destroy);
    std::abort();
}

}  // namespace __cxxabiv1

#endif
