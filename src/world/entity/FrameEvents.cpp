/*
 * Parses the text on a movement's frame into buff ids to add, buff ids to remove and a map of all
 * other keys. For "movestart_addbuff=30000001" the map holds movestart as "1" and addbuff holds
 * 30000001.
 */
#include "src/world/entity/FrameEvents.h"

#include "engine/base/Parsing.h"
#include "src/base/StringHelpers.h"

namespace game {

namespace {

void appendBuffId(std::vector<int>& ids, const Texts& parts) {
    // A buff key without "=" and a value names no buff, so it adds nothing.
    if (parts.size() < 2) return;
    if (const auto id = engine::numberIn<int>(parts[1])) ids.push_back(*id);
}

}  // namespace

std::optional<EventFormatTable> getEventFormatTable(std::string_view text) {
    if (text.empty()) return std::nullopt;
    EventFormatTable table;
    for (const std::string& piece : split(text, "_")) {
        const Texts parts = split(piece, "=");
        if (parts.empty()) continue;
        if (parts[0] == FRAMEEVENT_ADDBUFF) {
            appendBuffId(table.addbuff, parts);
        } else if (parts[0] == FRAMEEVENT_REMOVEBUFF) {
            appendBuffId(table.removebuff, parts);
        } else {
            table.values[parts[0]] = parts.size() > 1 ? parts[1] : "1";
        }
    }
    return table;
}

}  // namespace game
