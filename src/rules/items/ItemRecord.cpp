/*
 * Reads the five numbers of a stack from a message list, whose places count from 1, and writes
 * them back in the same order, so the two sides must change together.
 */
#include "src/rules/items/ItemRecord.h"

#include <limits>

#include "src/base/NumberHelpers.h"

namespace game {

void ItemRecord::take(const engine::Value& values) {
    itemID = whole(values[1], itemID);
    itemCount = whole(values[2], itemCount);
    // May be a moment of the calendar.
    itemTime = wholeIn(values[3], 0, std::numeric_limits<int>::max()).value_or(itemTime);
    itemStr = whole(values[4], itemStr);
    itemStep = whole(values[5], itemStep);
}

ItemRecord ItemRecord::of(const engine::Value& values) {
    ItemRecord record;
    // Starting from a fresh record, a short list leaves zeros here.
    record.take(values);
    return record;
}

engine::Value ItemRecord::values() const {
    return engine::Value::list({itemID, itemCount, itemTime, itemStr, itemStep});
}

}  // namespace game
