/*
 * Implements a value that is nothing, a flag, a number, a text or a table, with reads that fall
 * back to a default instead of failing. A table is split into a gapless list and a sorted rest,
 * and its writers keep that split, so that lookup, comparison and listing can rely on it. Writing
 * goes through own(), which makes or separates the shared table, while reading goes through
 * shared(). operator[] also tries the other form of a key; has(), set() and at() take it exactly
 * as given.
 */
#include "engine/data/Value.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/base/Parsing.h"

namespace engine {
namespace {

// operator[] returns a reference, so a miss needs an object that outlives the call.
const Value nothing;

std::optional<double> realIn(std::string_view text) {
    const auto number = numberIn<double>(text);
    return number && std::isfinite(*number) ? number : std::nullopt;
}

/// Up to here a real number holds every whole one.
constexpr std::int64_t WholeLimit = std::int64_t{1} << 53;

// The comparison is negated so that NaN fails too and no number too large for the integer reaches
// the cast. The cast cuts towards zero: -2.9 gives -2.
std::optional<std::int64_t> withoutFraction(double number) {
    if (!(std::abs(number) <= static_cast<double>(WholeLimit))) return std::nullopt;
    return static_cast<std::int64_t>(number);
}

std::optional<std::int64_t> wholeIn(std::string_view text) {
    // Just beyond the limit, the way through a real number would round to another id.
    if (const auto whole = numberIn<std::int64_t>(text)) {
        return *whole >= -WholeLimit && *whole <= WholeLimit ? whole : std::nullopt;
    }
    const auto real = realIn(text);
    return real ? withoutFraction(*real) : std::nullopt;
}

}  // namespace

std::int64_t Key::whole(std::int64_t otherwise) const {
    if (isNumber()) return std::get<std::int64_t>(mKey);
    return wholeIn(std::get<std::string>(mKey)).value_or(otherwise);
}

std::string Key::text() const {
    return isNumber() ? std::to_string(std::get<std::int64_t>(mKey)) : std::get<std::string>(mKey);
}

std::optional<Key> Key::twin() const {
    if (isNumber()) return Key(text());
    const std::string& digits = std::get<std::string>(mKey);
    const auto number = numberIn<std::int64_t>(digits);
    // Writing the number back and comparing lets through just the spelling that text() produces:
    // "07" gives 7, which is written "7", so it has no twin.
    return number && std::to_string(*number) == digits ? std::optional<Key>(*number) : std::nullopt;
}

// What stands under 1 to n without a gap is in `items`, everything else in `others`, in order. So
// the key behind the last item is never among the others. A new entry may move those beside
// it; under the sanitizers it always does, so that they find whoever still holds one.
struct Value::Table {
    std::vector<Value> items;
    // Sorted by key without repeats, which the binary search in place() depends on.
    std::vector<Entry> others;

    std::vector<Entry>::iterator place(const Key& key) {
        return std::lower_bound(others.begin(), others.end(), key,
                                [](const Entry& entry, const Key& k) { return entry.first < k; });
    }

    bool isItem(const Key& key) const {
        // Key 0 must be ruled out first: it would pass the unsigned comparison and lead to index
        // -1.
        return key.isNumber() && key.whole() >= 1 &&
               static_cast<std::uint64_t>(key.whole()) <= items.size();
    }

    bool isNext(const Key& key) const {
        return key.isNumber() && key.whole() == static_cast<std::int64_t>(items.size()) + 1;
    }

    Value* find(const Key& key) {
        if (isItem(key)) return &items[static_cast<std::size_t>(key.whole() - 1)];
        const auto found = place(key);
        return found != others.end() && found->first == key ? &found->second : nullptr;
    }

    Value& append(Value value) {
#ifdef SANITIZED
        items.shrink_to_fit();
#endif
        items.push_back(std::move(value));
        // Kept as an index, because the items moved over below may reallocate the vector and end
        // up behind the new one.
        const std::size_t added = items.size() - 1;
        // The new item may close the gap to others.
        auto first = place(Key(items.size() + 1));
        auto last = first;
        // isNext() moves on with each item taken: with items 1 and 2 and others 4, 5 and 9, the
        // new item is 3, then 4 and 5 follow, and 9 stays.
        for (; last != others.end() && isNext(last->first); ++last) {
            items.push_back(std::move(last->second));
        }
        others.erase(first, last);
        return items[added];
    }

    Value& put(const Key& key, Value value) {
        if (isItem(key)) return items[static_cast<std::size_t>(key.whole() - 1)] = std::move(value);
        // The next key must go through append(), which also pulls in the entries that now join the
        // list.
        if (isNext(key)) return append(std::move(value));
        auto at = place(key);
        if (at != others.end() && at->first == key) return at->second = std::move(value);
#ifdef SANITIZED
        others.shrink_to_fit();
        at = place(key);
#endif
        return others.emplace(at, key, std::move(value))->second;
    }

    void remove(const Key& key) {
        if (!isItem(key)) {
            const auto at = place(key);
            if (at != others.end() && at->first == key) others.erase(at);
            return;
        }
        // What stood behind the gap is no longer part of the list.
        const auto gap = static_cast<std::size_t>(key.whole() - 1);
        std::vector<Entry> behind;
        for (std::size_t i = gap + 1; i < items.size(); ++i) {
            behind.emplace_back(i + 1, std::move(items[i]));
        }
        items.resize(gap);
        // With items 1 to 4, taking out 2 leaves item 1 and sends 3 and 4 here. No other key lies
        // between them, so the whole run fits in at one place.
        others.insert(place(key), std::make_move_iterator(behind.begin()),
                      std::make_move_iterator(behind.end()));
    }
};

Value Value::list(std::initializer_list<Value> items) {
    return list(std::vector<Value>(items));
}

Value Value::list(std::vector<Value> items) {
    Value made;
    Table& table = made.own();
    const auto gap =
        std::find_if(items.begin(), items.end(), [](const Value& v) { return v.isNothing(); });
    const auto whole = static_cast<std::size_t>(gap - items.begin());
    // The list ends at the first hole: of a, nothing, c, the first is item 1, and c goes to the
    // others under 3.
    for (std::size_t i = whole; i < items.size(); ++i) {
        if (!items[i].isNothing()) table.others.emplace_back(i + 1, std::move(items[i]));
    }
    items.resize(whole);
    table.items = std::move(items);
    return made;
}

Value Value::table(std::initializer_list<Entry> entries) {
    return table(std::vector<Entry>(entries));
}

Value Value::table(std::vector<Entry> entries) {
    const auto before = [](const Entry& a, const Entry& b) { return a.first < b.first; };
    if (!std::is_sorted(entries.begin(), entries.end(), before)) {
        // Stable, so that entries of one key keep their given order and the loop below can take
        // the last.
        std::stable_sort(entries.begin(), entries.end(), before);
    }
    Value made;
    Table& table = made.own();
    for (std::size_t i = 0; i < entries.size(); ++i) {
        auto& [key, value] = entries[i];
        // The last of a repeated key decides even when it is nothing: 1 with a, then 1 with
        // nothing, leaves no entry 1.
        const bool isRepeated = i + 1 < entries.size() && entries[i + 1].first == key;
        if (isRepeated || value.isNothing()) continue;
        if (table.isNext(key)) {
            table.items.push_back(std::move(value));
        } else {
            if (table.others.empty()) table.others.reserve(entries.size() - i);
            table.others.emplace_back(std::move(key), std::move(value));
        }
    }
    return made;
}

// A value that is no table loses its content here. The copy goes one level deep: tables inside
// stay shared until they are written themselves. Writing through a reference from at() bypasses
// this check, so do it before the value is copied.
Value::Table& Value::own() {
    auto* shared = std::get_if<std::shared_ptr<Table>>(&mData);
    if (shared == nullptr) return *mData.emplace<std::shared_ptr<Table>>(std::make_shared<Table>());
    if (shared->use_count() > 1) *shared = std::make_shared<Table>(**shared);
    return **shared;
}

const Value::Table* Value::shared() const {
    const auto* table = std::get_if<std::shared_ptr<Table>>(&mData);
    return table != nullptr ? table->get() : nullptr;
}

std::int64_t Value::whole(std::int64_t otherwise) const {
    if (const auto* number = std::get_if<double>(&mData)) {
        return withoutFraction(*number).value_or(otherwise);
    }
    if (const auto* text = std::get_if<std::string>(&mData))
        return wholeIn(*text).value_or(otherwise);
    return otherwise;
}

double Value::number(double otherwise) const {
    if (const auto* number = std::get_if<double>(&mData)) return *number;
    if (const auto* text = std::get_if<std::string>(&mData))
        return realIn(*text).value_or(otherwise);
    return otherwise;
}

std::string Value::text(std::string_view otherwise) const {
    if (const auto* text = std::get_if<std::string>(&mData)) return *text;
    if (const auto* number = std::get_if<double>(&mData)) return numberText(*number);
    return std::string(otherwise);
}

bool Value::flag(bool otherwise) const {
    if (const auto* flag = std::get_if<bool>(&mData)) return *flag;
    // The default travels through number() as 1 or 0, so a text that is no number, a table and
    // nothing all give it back.
    return number(otherwise ? 1 : 0) != 0;
}

const Value& Value::operator[](const Key& key) const {
    auto* table = const_cast<Table*>(shared());
    if (table == nullptr) return nothing;
    if (const Value* found = table->find(key)) return *found;
    // Most tables have no texts for keys that a number could be found under.
    const bool hasTexts = !table->others.empty() && !table->others.back().first.isNumber();
    if (key.isNumber() && !hasTexts) return nothing;
    const auto twin = key.twin();
    const Value* found = twin ? table->find(*twin) : nullptr;
    return found != nullptr ? *found : nothing;
}

// With an entry under "7" alone, has(7) is false although operator[] finds it.
bool Value::has(const Key& key) const {
    auto* table = const_cast<Table*>(shared());
    return table != nullptr && table->find(key) != nullptr;
}

Value& Value::set(const Key& key, Value value) & {
    if (value.isNothing()) {
        own().remove(key);
    } else {
        own().put(key, std::move(value));
    }
    return *this;
}

Value& Value::at(const Key& key) & {
    Table& table = own();
    Value* found = table.find(key);
    return found != nullptr ? *found : table.put(key, {});
}

Value& Value::append(Value value) & {
    // Unlike in set(), nothing stops short of own(), so a value that is no table keeps its
    // content.
    if (!value.isNothing()) own().append(std::move(value));
    return *this;
}

std::size_t Value::length() const {
    const Table* table = shared();
    return table != nullptr ? table->items.size() : 0;
}

std::size_t Value::size() const {
    const Table* table = shared();
    return table != nullptr ? table->items.size() + table->others.size() : 0;
}

std::vector<Value::Entry> Value::entries() const {
    std::vector<Entry> all;
    const Table* table = shared();
    if (table == nullptr) return all;
    all.reserve(size());
    auto other = table->others.begin();
    // The items fit between the others in one run: 0, 5 and "a" beside items 1 and 2 come out as
    // 0, 1, 2, 5, "a".
    for (; other != table->others.end() && other->first < Key(1); ++other) all.push_back(*other);
    for (std::size_t i = 0; i < table->items.size(); ++i) all.emplace_back(i + 1, table->items[i]);
    all.insert(all.end(), other, table->others.end());
    return all;
}

bool Value::operator==(const Value& other) const {
    const Table* one = shared();
    const Table* two = other.shared();
    if (one == nullptr || two == nullptr || one == two) return mData == other.mData;
    // The same keys are split the same way in both tables, so comparing part by part is enough.
    return one->items == two->items && one->others == two->others;
}

std::string numberText(double number) {
    // The bound keeps the cast within 64 bits and stops infinity, which equals its own trunc(). So
    // 3.0 becomes "3", while 0.1 + 0.2 goes on to the format below and becomes "0.3".
    if (number == std::trunc(number) && std::abs(number) < 0x1.0p63) {
        return std::to_string(static_cast<std::int64_t>(number));
    }
    char text[32];
    std::snprintf(text, sizeof text, "%.14g", number);
    return text;
}

}  // namespace engine
