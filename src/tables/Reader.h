#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Geometry.h"
#include "src/tables/Encodings.h"

namespace game {

class Form;
struct Field;
template <class T>
const Form& formOf();

/// A word that designers may write in place of a number.
struct Word {
    std::string_view text;
    int number;
};

/// Reads the value of one field as a designer has written it:
///
///     14020261                        a number or a text, up to the end of the line
///     0.2, (30, 0, 10)                a record: its parts in order, or by name as in "count: 3"
///     (14020261, 2), (14020262, 5)    a list
///     1: 20001, GE: 20002             a map
///
/// The outermost brackets are left out, and so are those around a list of one or one that ends a
/// record. A number or an id may have brackets of its own. Texts inside a record or a list stand in
/// quotes when they hold a comma or a bracket.
///
/// A mistake ends the reading; `finish` then says what was expected, and `mistakeLine` where.
class Reader {
public:
    explicit Reader(std::string_view text) : mText(text) {}
    /// For the value of `field`, whose words may stand for numbers. A proofreader also minds what
    /// its form says of it.
    Reader(std::string_view text, const Field& field, bool isProofreader)
        : mText(text), mField(&field), mIsProofreader(isProofreader) {}

    std::int64_t whole(std::int64_t least, std::int64_t most);
    double decimal();
    std::string text();
    bool flag();
    GridCell gridCell();
    /// Whether a second tile follows that ends a rectangle.
    bool takeRangeMark() { return take('-'); }
    /// Numbers with a bar between them.
    std::vector<std::int64_t> barred();
    /// The letters up to the next comma, blank or bracket.
    std::string_view token();

    void record(const Form& form, void* record);
    /// Calls `item` for each item. Records, lists and maps are groups: they bring their own
    /// brackets.
    void list(bool ofGroups, const std::function<void()>& item);
    void map(const std::function<void(std::string_view key)>& entry);

    void expected(std::string_view what);
    /// The same for what only a proofreader minds: what stands twice.
    void proofreadTwice(std::string_view name);
    bool failed() const { return !mMistake.empty(); }
    bool isAtEnd() { return next() == '\0'; }
    /// Whether the value is "(...), (...)", with no further brackets around or inside.
    bool isListOfGroups() { return isOutermost() && next() == '(' && !opensList(); }
    /// Looks for something behind the value, and tells what is wrong; empty when all is well.
    const std::string& finish();
    /// In which line of the value the mistake stands, counted from 0.
    int mistakeLine() const;

private:
    void skipBlanks();
    char next();
    bool take(char sign);
    /// Into the brackets around a group or an id, and out again; false when they are missing. Those
    /// around the outermost group are left out.
    bool enter();
    bool leave();
    std::string_view key();
    bool isSingle(bool ofGroups);
    /// Whether the bracket that comes next is not an item's of a list, but belongs to the first part
    /// of the only one.
    bool isBareRecord();
    /// Whether the bracket that comes next is a list's, which holds groups or nothing.
    bool opensList() const;
    /// Whether the brackets around a group are left out here.
    bool isOutermost() const { return mDepth == 0; }
    /// The same, for a mistake in a part that is read already.
    void expected(std::string_view what, std::size_t at);
    /// Minds how many things a list or map of the field holds, but not those inside it.
    class Counting;
    /// In place of the name of a row or a file, 0 is none.
    std::string_view named(std::string_view written) const;
    void proofread(double number, std::string_view written);
    void proofread(std::string_view text);
    /// Of a text without quotes: a remark behind it would be part of it.
    void proofreadRemark(std::string_view text);
    /// Of a list's text without quotes: nothing stands behind its comma, or that was left out or is
    /// a wide one.
    void proofreadItem(std::string_view item);

    std::string_view mText;
    std::size_t mAt = 0;
    /// How many brackets that is in, counting those that are left out.
    int mDepth = 0;
    /// The depth of the part that is being read if its record ends with it.
    std::optional<int> mLastPart;
    /// The one that is being read, which may be part of a record.
    const Field* mField = nullptr;
    bool mIsProofreader = false;
    /// The one whose list or map is being read.
    const Field* mCounted = nullptr;
    std::string mMistake;
    std::size_t mMistakeAt = 0;
};

inline void readValue(Reader& r, int& number) {
    number =
        static_cast<int>(r.whole(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
inline void readValue(Reader& r, std::int64_t& number) {
    number =
        r.whole(std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max());
}
inline void readValue(Reader& r, double& number) {
    number = r.decimal();
}
inline void readValue(Reader& r, float& number) {
    number = static_cast<float>(r.decimal());
}
inline void readValue(Reader& r, bool& flag) {
    flag = r.flag();
}
inline void readValue(Reader& r, std::string& text) {
    text = r.text();
}
inline void readValue(Reader& r, ChancePerMillion& chance) {
    chance.parts = static_cast<int>(r.whole(0, ChancePerMillion::certain));
}
inline void readValue(Reader& r, PipeText& numbers) {
    numbers.numbers = r.barred();
}
inline void readValue(Reader& r, GridCell& cell) {
    cell = r.gridCell();
}
/// "2_1-5_3" stands for all tiles of that rectangle.
void readValue(Reader& r, std::vector<GridCell>& cells);

template <class T>
constexpr bool isGroup = std::is_class_v<T>;
template <>
inline constexpr bool isGroup<std::string> = false;
template <>
inline constexpr bool isGroup<PipeText> = false;

/// Written without a value, it is nothing: so a row takes away what the one that it is like has.
template <class T>
void readValue(Reader& r, std::optional<T>& value) {
    if (!r.isAtEnd()) readValue(r, value.emplace());
}

template <class T>
void readValue(Reader& r, std::vector<T>& values) {
    r.list(isGroup<T>, [&] { readValue(r, values.emplace_back()); });
}

/// Rewards in a row without brackets around them are one list, not a list for each.
template <class T>
void readValue(Reader& r, std::vector<std::vector<T>>& lists) {
    if (isGroup<T> && r.isListOfGroups()) return readValue(r, lists.emplace_back());
    r.list(true, [&] { readValue(r, lists.emplace_back()); });
}

template <class K, class T>
void readValue(Reader& r, std::map<K, T>& values) {
    r.map([&](std::string_view key) {
        Reader keyReader(key);
        K place{};
        readValue(keyReader, place);
        if (keyReader.failed()) return r.expected(keyReader.finish());
        if (values.contains(place)) r.proofreadTwice(key);
        readValue(r, values[place]);
    });
}

template <class T>
void readValue(Reader& r, T& record) {
    r.record(formOf<T>(), &record);
}

}  // namespace game
