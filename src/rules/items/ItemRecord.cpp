#include "src/rules/items/ItemRecord.h"

#include <array>

#include "src/base/NumberHelpers.h"

namespace game {

void ItemRecord::take(const engine::Value& values) {
    static constexpr std::array fields = {&ItemRecord::itemID, &ItemRecord::itemCount,
                                          &ItemRecord::itemTime, &ItemRecord::itemStr,
                                          &ItemRecord::itemStep};
    int place = 0;
    for (const auto field : fields) {
        this->*field = whole(values[++place], this->*field);
    }
}

ItemRecord ItemRecord::of(const engine::Value& values) {
    ItemRecord record;
    record.take(values);
    return record;
}

engine::Value ItemRecord::values() const {
    return engine::Value::list({itemID, itemCount, itemTime, itemStr, itemStep});
}

}  // namespace game
