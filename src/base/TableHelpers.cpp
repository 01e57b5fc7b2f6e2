/*
 * Searches, joins and scales lists held in table values, whose items count from 1 up to length().
 */
#include "src/base/TableHelpers.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace game {

using engine::Value;

bool isExistInTable(const Value& list, const Value& value) {
    // Both oddities are only logged; the search still runs.
    if (value.isNothing()) engine::log::debug("isExistInTable value is nil");
    if (!list.isTable()) engine::log::debug("isExistInTable _table is not a table type");
    for (std::size_t i = 1; i <= list.length(); ++i) {
        if (list[i] == value) return true;
    }
    return false;
}

Value getArrayByArrayTables(std::initializer_list<Value> lists) {
    Value joined = Value::list({});
    for (const Value& list : lists) {
        engine::check(list.isTable(), "getArrayByTableArray arg不是表");
        for (std::size_t i = 1; i <= list.length(); ++i) joined.append(list[i]);
    }
    return joined;
}

Value formatFrameTimeAbout(const Value& frames, double factor) {
    if (frames.isNumber()) return frames.number() * factor;
    // The first item decides how the whole list is read. With factor 0.1, {2, 4} gives {0.2, 0.4}
    // and {{2, "a"}, {4, "b"}} gives {{0.2, "a"}, {0.4, "b"}}; an empty list has no first item and
    // gives nothing.
    if (!frames[1].isNumber() && !frames[1].isTable()) return {};
    Value scaled = frames;
    for (std::size_t i = 1; i <= frames.length(); ++i) {
        if (frames[1].isNumber()) {
            scaled.set(i, frames[i].number() * factor);
        } else {
            scaled.at(i).set(1, frames[i][1].number() * factor);
        }
    }
    return scaled;
}

}  // namespace game
