#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

class Value;

/// Whole numbers and what counts as one: the members of a plain enum too, but no flags.
template <class N>
concept WholeNumber = std::convertible_to<N, std::int64_t> && !std::same_as<N, bool> &&
                      (std::integral<N> || std::is_enum_v<N>);

/// The key of a table: a whole number or a text. 1 and "1" are different keys. Numbers come before
/// texts, each in ascending order.
class Key {
public:
    Key(WholeNumber auto number) : mKey(static_cast<std::int64_t>(number)) {}
    Key(std::string text) : mKey(std::move(text)) {}
    Key(std::string_view text) : mKey(std::string(text)) {}
    Key(const char* text) : mKey(std::string(text)) {}

    bool isNumber() const { return mKey.index() == 0; }
    /// The number, also of a text that is written as one; `otherwise` for other texts.
    std::int64_t whole(std::int64_t otherwise = 0) const;
    /// The text; of a number its digits.
    std::string text() const;
    /// The same id in its other form, "7" for 7 and 7 for "7"; none for texts that are no whole
    /// number or write one in another way, such as "07".
    std::optional<Key> twin() const;

    auto operator<=>(const Key&) const = default;

private:
    std::variant<std::int64_t, std::string> mKey;
};

/// What is sent, received, stored and read as data: nothing, a flag, a number, a text or a table.
/// Payloads, table text, layouts and JSON all share it, and everybody reads them the same way:
///
///     const int level = message["p"]["lev"].whole(1);
///     for (const auto& [id, record] : message["p"].entries()) ...
///
/// Reading never fails: what is missing reads as nothing, and nothing reads as the default given.
/// A table keyed 1 to n is a list; whether it was sent as a list or as a map makes no difference.
/// Copies are cheap: tables are shared until one of the copies changes.
class Value {
public:
    using Entry = std::pair<Key, Value>;

    Value() = default;
    Value(std::nullptr_t) {}
    Value(std::same_as<bool> auto flag) : mData(flag) {}
    Value(WholeNumber auto number) : mData(static_cast<double>(number)) {}
    Value(std::floating_point auto number) : mData(static_cast<double>(number)) {}
    Value(std::string text) : mData(std::move(text)) {}
    Value(std::string_view text) : mData(std::string(text)) {}
    Value(const char* text) : mData(std::string(text)) {}

    /// A list with these items, keyed from 1. `Value::list({})` is an empty table, not nothing.
    static Value list(std::initializer_list<Value> items);
    static Value list(std::vector<Value> items);
    /// A table with these keys; an entry of nothing is left out, of a repeated key the last counts.
    static Value table(std::initializer_list<Entry> entries = {});
    static Value table(std::vector<Entry> entries);

    bool isNothing() const { return mData.index() == 0; }
    bool isFlag() const { return mData.index() == 1; }
    bool isNumber() const { return mData.index() == 2; }
    bool isText() const { return mData.index() == 3; }
    bool isTable() const { return mData.index() == 4; }

    /// The number without its fraction; texts that are written as a number count as one. One beyond
    /// 2^53, to either side, reads as `otherwise`, so a thousand of them can be added or negated.
    std::int64_t whole(std::int64_t otherwise = 0) const;
    double number(double otherwise = 0) const;
    /// The text; of a number its decimal digits.
    std::string text(std::string_view otherwise = "") const;
    /// A flag as it is; a number, also one written as text, is true unless 0.
    bool flag(bool otherwise = false) const;

    /// The entry under `key`, or nothing. With a whole number, an entry keyed by the same number as
    /// text is found too, and the other way round, because the server sends ids in both forms.
    const Value& operator[](const Key& key) const;
    /// Whether exactly this key is there.
    bool has(const Key& key) const;
    /// Puts `value` under `key`; nothing takes the key out. What was no table becomes one.
    Value& set(const Key& key, Value value) &;
    [[nodiscard]] Value set(const Key& key, Value value) && {
        return std::move(set(key, std::move(value)));
    }
    /// The entry under exactly this key, to be changed in place before another is added. A missing
    /// one is made and must be given something.
    Value& at(const Key& key) &;
    /// Puts `value` behind the last item of the list; nothing changes nothing.
    Value& append(Value value) &;

    /// How many items stand under 1, 2, 3 ... without a gap.
    std::size_t length() const;
    /// How many entries there are in all.
    std::size_t size() const;
    /// All entries in ascending order of their keys; none for anything but a table.
    std::vector<Entry> entries() const;

    /// Same kind and same content, tables entry by entry.
    bool operator==(const Value& other) const;
    /// A server may write a number as text, so ask for `whole()` or `number()`.
    bool operator==(WholeNumber auto) const = delete;
    bool operator==(std::floating_point auto) const = delete;

private:
    struct Table;
    /// The table for writing: made when there is none, copied when others share it.
    Table& own();
    const Table* shared() const;

    std::variant<std::monostate, bool, double, std::string, std::shared_ptr<Table>> mData;
};

/// Whole numbers as digits, others with up to 14 significant digits and no trailing zeros.
std::string numberText(double number);

}  // namespace engine
