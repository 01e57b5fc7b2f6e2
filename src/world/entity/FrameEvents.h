#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

/// What a frame of a movement says: pieces joined by "_", each a key or a key, "=" and a value, as
/// in "movestart_addbuff=30000001".

constexpr const char* FRAMEEVENT_HITBACK = "hitback";
constexpr const char* FRAMEEVENT_MOVESTART = "movestart";
constexpr const char* FRAMEEVENT_ADDBUFF = "addbuff";
constexpr const char* FRAMEEVENT_REMOVEBUFF = "removebuff";
constexpr const char* FRAMEEVENT_CLIMBUPMOVE = "climbupmove";
constexpr const char* FRAMEEVENT_DIEEFFECT = "die";
/// Whoever dies in the air goes on from here.
constexpr const char* FRAMEEVENT_FALL = "fall";

struct EventFormatTable {
    /// These two keys may repeat; a value that is no number is left out.
    std::vector<int> addbuff;
    std::vector<int> removebuff;
    /// Every other key with its last value, "1" when it has none.
    std::map<std::string, std::string, std::less<>> values;

    bool has(std::string_view key) const { return values.contains(key); }
};

/// Nothing for an empty text.
std::optional<EventFormatTable> getEventFormatTable(std::string_view text);

}  // namespace game
