/*
 * Writes each message as one line to stderr; debug lines pass only while the switch is on.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <mutex>
#include <set>
#include <string>

namespace engine::log {
namespace {

bool debugging = false;

void write(std::string_view text) {
    // The precision bounds the read, for a string_view need not end in a null byte.
    std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());
}

}  // namespace

void debug(std::string_view text) {
    if (debugging) write(text);
}

void line(std::string_view text) {
    write(text);
}

void complain(std::string_view text) {
    static std::mutex guard;
    static std::set<std::string, std::less<>> said;
    const std::lock_guard lock(guard);
    if (said.emplace(text).second) write(text);
}

void setDebug(bool on) {
    debugging = on;
}
bool isDebug() {
    return debugging;
}

}  // namespace engine::log
