/*
 * Parses the written values of tables by moving the cursor `mAt` through `mText`, with `mDepth`
 * counting the groups it is in. `record` picks a field of the form for each part, sets `mField`
 * and calls the field's `read`, which comes back here for texts, numbers, lists or nested records.
 * `mField` then decides which words count, whether 0 means none, and what a proofreader minds. The
 * first mistake ends the reading by moving the cursor to the end; `finish` has to come last, as it
 * also reports leftovers and returns the mistake, empty if there is none.
 */
#include "src/tables/Reader.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <set>
#include <utility>

#include "engine/base/Parsing.h"
#include "engine/text/Utf8.h"
#include "src/tables/Form.h"

namespace game {

using engine::trimmed;
namespace {

bool isBlank(char sign) {
    return sign == ' ' || sign == '\t' || sign == '\n' || sign == '\r';
}

/// Columns or rows that a scene may have at most.
constexpr int LargestGround = 2000;

/// Six digits behind it colour the text that follows.
constexpr std::string_view ColourMark = "#0x";

/// What stands in for a text that is still to be written.
constexpr std::string_view Fillers[] = {"TODO", "TBD",  "FIXME", "XXX",  "xxx",    "待定",  "待补",
                                        "待填", "待写", "占位",  "测试", "新场景", "未命名"};

/// Also with a plus sign before it.
template <class N>
std::optional<N> signedNumberIn(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(1);
    return engine::numberIn<N>(text);
}

/// A new line may also be written as \\n.
std::string withNewLines(std::string text) {
    // The search goes on from the new line just put in, which can't be the start of another match.
    for (std::size_t at = text.find("\\n"); at != std::string::npos; at = text.find("\\n", at))
        text.replace(at, 2, "\n");
    return text;
}

/// A text over several lines keeps its lines, but not the blanks that set them in.
std::string unfolded(std::string_view text) {
    // Lines are trimmed before a written \\n is turned into a new line, so blanks around a written
    // one stay while those around a real line break go.
    std::string result;
    while (true) {
        const std::size_t end = text.find('\n');
        result += trimmed(text.substr(0, end));
        if (end == std::string_view::npos) return withNewLines(std::move(result));
        result += '\n';
        text.remove_prefix(end + 1);
    }
}

}  // namespace

void Reader::expected(std::string_view what) {
    expected(what, mAt);
}

void Reader::expected(std::string_view what, std::size_t at) {
    // Later mistakes are mostly consequences of the first, so they are dropped. With the cursor at
    // the end `next` gives '\0' and `take` finds no comma, which lets the loops of the callers run
    // out without a check after each step.
    if (failed()) return;
    mMistake = what;
    mMistakeAt = at;
    mAt = mText.size();
}

int Reader::mistakeLine() const {
    // Counts from 0: a mistake on the first line gives 0.
    return static_cast<int>(std::ranges::count(mText.substr(0, mMistakeAt), '\n'));
}

const std::string& Reader::finish() {
    skipBlanks();
    // When a number is read from "12 abc", `token` stops at the blank, and the "abc" left over is
    // reported here.
    if (!failed() && mAt < mText.size()) {
        const std::string_view rest = mText.substr(mAt);
        expected("expected nothing more behind the value, but there is \"" +
                 std::string(trimmed(rest.substr(0, rest.find('\n')))) + "\"");
    }
    return mMistake;
}

void Reader::skipBlanks() {
    while (mAt < mText.size() && isBlank(mText[mAt])) ++mAt;
}

char Reader::next() {
    // Blanks are passed for good, even when a caller such as `take` then doesn't find its sign.
    // '\0' stands for the end.
    skipBlanks();
    return mAt < mText.size() ? mText[mAt] : '\0';
}

bool Reader::take(char sign) {
    if (next() != sign) return false;
    ++mAt;
    return true;
}

bool Reader::enter() {
    // The outermost group is written without brackets, so there nothing is taken. A successful
    // call has to be paired with `leave`; a failed one leaves the depth as it was.
    if (!isOutermost() && !take('(')) return false;
    ++mDepth;
    return true;
}

bool Reader::leave() {
    // Goes down first, so that the question is whether the group just left was the outermost one,
    // which has no bracket to close.
    --mDepth;
    return isOutermost() || take(')');
}

std::string_view Reader::token() {
    skipBlanks();
    const std::size_t start = mAt;
    const bool isInBrackets = take('(');
    skipBlanks();
    const std::size_t inside = mAt;
    while (mAt < mText.size() && !isBlank(mText[mAt]) && mText[mAt] != ',' && mText[mAt] != ')')
        ++mAt;
    const std::size_t end = mAt;
    // One value may stand in brackets of its own: "(5)" gives "5". In "(5, 6)" no closing bracket
    // follows the 5, so "(5" is returned with its bracket, which is no number and shows up in the
    // caller's message.
    const bool isAlone = !isInBrackets || take(')');
    return isAlone ? mText.substr(inside, end - inside) : mText.substr(start, end - start);
}

std::int64_t Reader::whole(std::int64_t least, std::int64_t most) {
    const std::string_view written = token();
    // An empty line is no id.
    const bool mayBeNone = isOutermost() && mField && mField->isReference() && !mField->isNeeded;
    if (written.empty() && mayBeNone) return 0;
    // Numbers are tried before words. One outside the limits is still returned, but the mistake is
    // noted by then.
    if (const auto number = signedNumberIn<std::int64_t>(written)) {
        if (*number < least || *number > most)
            expected("expected a number from " + std::to_string(least) + " to " +
                     std::to_string(most) + ", but found " + std::string(written));
        proofread(static_cast<double>(*number), written);
        return *number;
    }
    const bool hasWords = mField != nullptr && !mField->words.empty();
    if (hasWords) {
        const auto word = std::ranges::find(mField->words, written, &Word::text);
        if (word != mField->words.end()) return word->number;
    }
    expected("expected " + (hasWords ? mField->expected() : "a whole number") + ", but found \"" +
             std::string(written) + "\"");
    return 0;
}

double Reader::decimal() {
    const std::string_view written = token();
    const auto number = signedNumberIn<double>(written);
    // Infinity and NaN are turned down too, even if the parser knows them.
    if (!number || !std::isfinite(*number)) {
        expected("expected a number, but found \"" + std::string(written) + "\"");
        return 0;
    }
    proofread(*number, written);
    return *number;
}

void Reader::proofreadTwice(std::string_view name) {
    if (mIsProofreader)
        expected("expected everything once, but " + std::string(name) + " stands twice");
}

void Reader::proofread(double number, std::string_view written) {
    if (!mIsProofreader || mField == nullptr) return;
    // The fraction is cut off for the word lookup, so 2.5 is looked up as 2, while the limits are
    // held against the full number.
    if (!mField->hasWordFor(static_cast<std::int64_t>(number)) || number < mField->least ||
        number > mField->most)
        expected("expected " + mField->expected() + ", but found " + std::string(written));
}

/// Texts for players are in their language.
void Reader::proofread(std::string_view text) {
    if (!mIsProofreader || mField == nullptr) return;
    // The place of a mistake comes from the distance between the pointers, so a text that isn't
    // empty has to be a view into `mText`, not an unfolded copy. An empty one may point nowhere,
    // as the one from `named` does, and takes the cursor instead.
    const std::size_t start =
        text.empty() ? mAt : static_cast<std::size_t>(text.data() - mText.data());
    const auto expected = [&](const std::string& what, std::size_t at = 0) {
        Reader::expected(what, start + at);
    };
    if (text.empty()) {
        if (mField->isNeeded) expected("expected " + mField->expected() + ", but there are none");
        return;
    }
    if (!mField->isShown) return;
    // On the outermost level `text` leaves quotes standing, while within a group it has taken them
    // off. The second quote has to be the last sign, so "one" or "two" passes with its quotes.
    if (text.size() > 1 && text.front() == '"' && text.find('"', 1) == text.size() - 1)
        expected(
            "expected words without \"quotes\" around them, since players would read those too");
    for (const std::string_view filler : Fillers) {
        if (text.starts_with(filler))
            expected("expected words for the players, but found \"" + std::string(filler) + "\"");
    }
    // Counts characters rather than bytes, after the indentation is gone and with \\n as one sign.
    // For a shown text `most` is thus a number of letters; unless the field sets it, it is
    // infinite and any length passes.
    const std::size_t letters = engine::decodeUtf8(unfolded(text)).size();
    if (static_cast<double>(letters) > mField->most)
        expected("expected at most " + engine::numberText(mField->most) +
                 " letters, for which screens have room, but there are " + std::to_string(letters));
    const auto isForeign = [](char sign) { return static_cast<unsigned char>(sign) < 0x80; };
    // In UTF-8 the bytes of signs beyond ASCII are 0x80 or higher, so a single Chinese character
    // is enough to pass, while a text of nothing but Latin letters, digits and ASCII signs is
    // reported.
    if (std::ranges::all_of(text, isForeign))
        expected("expected words for the players, but found \"" + std::string(text) + "\"");
    constexpr std::size_t ColourDigits = 6;
    for (std::size_t at = text.find(ColourMark); at != std::string_view::npos;
         at = text.find(ColourMark, at + 1)) {
        const std::string_view rest = text.substr(at + ColourMark.size());
        // When the digits reach the end of the text the search gives npos, which `min` turns into
        // the length. "#0xff00" counts 4 and is reported; more than six are fine, because the text
        // that follows may begin with a digit or a letter up to f.
        const std::size_t digits =
            std::min(rest.find_first_not_of("0123456789abcdefABCDEF"), rest.size());
        if (digits < ColourDigits)
            expected(
                "expected six digits of a colour behind #0x, but found " + std::to_string(digits),
                at);
    }
}

void Reader::proofreadRemark(std::string_view text) {
    // Where a text is coloured, the sign also ends a colour.
    const bool isColoured = text.find(ColourMark) != std::string_view::npos;
    if (!mIsProofreader || mField == nullptr || !mField->isShown || isColoured) return;
    for (std::size_t at = text.find('#'); at != std::string_view::npos;
         at = text.find('#', at + 1)) {
        const bool isApart = at == 0 || isBlank(text[at - 1]);
        const std::string_view behind = text.substr(at + 1, 1);
        // At the end of the text `behind` is empty and compares as less than "0", so a lone #
        // there is reported as well. "a #1" passes for its digit and "a#b" because the sign isn't
        // apart.
        const bool hasNumber = behind >= "0" && behind <= "9";
        if (isApart && !hasNumber)
            expected("expected remarks on lines of their own, since players would read \"" +
                         std::string(text.substr(at, text.find('\n', at) - at)) + "\"",
                     static_cast<std::size_t>(text.data() - mText.data()) + at);
    }
}

void Reader::proofreadItem(std::string_view item) {
    // `mCounted` is the field whose list or map is being read. It equals `mField` for the list's
    // own items, but not for texts in records inside the list, where `record` has set another
    // field.
    const bool isShownItem = mField != nullptr && mField->isShown && mField == mCounted;
    if (!mIsProofreader || !isShownItem) return;
    if (item.empty()) return expected("expected words behind each comma, but there are none");
    // Only a narrow comma parts items, so a line break within one means that the line above ended
    // without it, perhaps with a wide comma.
    const std::size_t end = item.find('\n');
    if (end == std::string_view::npos) return;
    expected(
        "expected a narrow comma at the line's end, or \\n for a new one, but there is neither",
        static_cast<std::size_t>(item.data() - mText.data()) + end);
}

bool Reader::flag() {
    const std::string_view written = token();
    if (written == "1" || written == "yes") return true;
    if (written != "0" && written != "no") {
        expected("expected yes or no (1 or 0), but found \"" + std::string(written) + "\"");
    }
    return false;
}

std::string_view Reader::named(std::string_view written) const {
    // A 0 in place of an id means none. In a field that refers to nothing, "0" stays a text.
    const bool isNone = written == "0" && mField != nullptr && mField->isReference();
    return isNone ? std::string_view() : written;
}

std::string Reader::text() {
    // Out here the text is all that is left, commas, brackets and quotes included. Within a group
    // it ends at a comma or bracket unless it is quoted.
    if (isOutermost()) {
        const std::string_view all = named(trimmed(mText.substr(mAt)));
        mAt = mText.size();
        proofreadRemark(all);
        proofread(all);
        return unfolded(all);
    }
    if (take('"')) {
        // The next quote ends the text, as there is no way to write one inside it. Unlike
        // outermost texts, quoted ones keep their indentation.
        const std::size_t end = mText.find('"', mAt);
        if (end == std::string_view::npos) {
            expected("expected a closing quote \"");
            return {};
        }
        const std::string_view quoted = named(mText.substr(mAt, end - mAt));
        mAt = end + 1;
        proofread(quoted);
        return withNewLines(std::string(quoted));
    }
    if (enter()) {
        // Only an id may have brackets of its own.
        if (mField != nullptr && mField->isReference() && next() != '(') {
            // Reads the inside of the brackets by calling itself one level deeper, where the
            // closing bracket ends the plain text. Asking for a second bracket beforehand keeps it
            // from nesting further.
            std::string id = text();
            if (leave()) return id;
        }
        expected(
            "expected a text; the outermost brackets are left out, and a text with a bracket needs "
            "\"quotes\"");
        return {};
    }
    const std::size_t start = mAt;
    // The outermost group has no bracket that could end the text.
    const bool isInBrackets = mDepth > 1;
    while (mAt < mText.size() && mText[mAt] != ',' && (mText[mAt] != ')' || !isInBrackets)) ++mAt;
    const std::string_view plain = named(trimmed(mText.substr(start, mAt - start)));
    // The order decides which message is told, since the first one stays: an empty item of a shown
    // list is explained as a comma too many before `proofread` can call it missing.
    proofreadRemark(plain);
    proofreadItem(plain);
    proofread(plain);
    return withNewLines(std::string(plain));
}

GridCell Reader::gridCell() {
    skipBlanks();
    GridCell cell;
    const char* const end = mText.data() + mText.size();
    // The cursor stays put until both numbers are read, so that the message below can quote the
    // tile from its start. "89_6" gives column 89 and row 6. Negative numbers get through here;
    // the limits are checked where the cells are collected.
    const auto column = std::from_chars(mText.data() + mAt, end, cell.column);
    if (column.ec == std::errc() && column.ptr != end && *column.ptr == '_') {
        const auto row = std::from_chars(column.ptr + 1, end, cell.row);
        if (row.ec == std::errc()) {
            mAt = static_cast<std::size_t>(row.ptr - mText.data());
            return cell;
        }
    }
    expected("expected a tile such as 89_6, but found \"" + std::string(token()) + "\"");
    return {};
}

std::vector<std::int64_t> Reader::barred() {
    std::vector<std::int64_t> numbers;
    std::string_view written = token();
    while (!written.empty() && !failed()) {
        // "14020301|2" gives 14020301 and 2. A bar at the end adds nothing, since what is left is
        // empty and ends the loop, but "5||2" is a mistake for the empty part between the bars.
        const std::size_t bar = written.find('|');
        const auto number = signedNumberIn<std::int64_t>(written.substr(0, bar));
        if (!number)
            expected("expected numbers such as 14020301|2, but found \"" + std::string(written) +
                     "\"");
        numbers.push_back(number.value_or(0));
        written.remove_prefix(bar == std::string_view::npos ? written.size() : bar + 1);
    }
    return numbers;
}

/// The name in front of a colon; empty when no colon follows.
std::string_view Reader::key() {
    skipBlanks();
    std::size_t end = mAt;
    while (end < mText.size() && (std::isalnum(static_cast<unsigned char>(mText[end])) ||
                                  mText[end] == '_' || mText[end] == '-')) {
        ++end;
    }
    // The colon has to follow directly. Without one the cursor stays in front of the word, so it
    // can be read as a value.
    if (end == mAt || end == mText.size() || mText[end] != ':') return {};
    const std::string_view name = mText.substr(mAt, end - mAt);
    mAt = end + 1;
    return name;
}

// Parts are given in order or by name, and after a named one the order goes on behind it. With
// fields a, b, c and d that all belong, "1, c: 3, 4" sets a to 1, c to 3 and d to 4, and b keeps
// what it had.
void Reader::record(const Form& form, void* record) {
    if (!enter())
        return expected("expected a bracket ( before the parts of " + std::string(form.name()));
    const Field* const outerField = mField;
    const std::optional<int> outerLastPart = mLastPart;
    std::set<const Field*> given;
    std::size_t place = 0;
    bool isMore = next() != ')' && next() != '\0';
    const std::size_t start = mAt;
    while (isMore && !failed()) {
        skipBlanks();
        const std::size_t part = mAt;
        const std::string_view name = key();
        const Field* field = name.empty() ? nullptr : form.find(name);
        mLastPart.reset();
        if (field == nullptr) {
            // A colon may belong to a text.
            mAt = part;
            field = form.at(place, record);
            // Lets `list` take the commas that follow as its own when the last field comes by its
            // place: in "5, 1, 2, 3" a list in second and last place gets 1, 2 and 3. A part given
            // by name doesn't have this.
            if (field != nullptr && field == &form.fields().back()) mLastPart = mDepth;
        }
        if (field == nullptr)
            return expected("expected nothing behind the last part of " + std::string(form.name()) +
                            ", but there is more; a text with a comma needs \"quotes\"");
        place = form.placeOf(*field) + 1;
        // A part left empty, as in "1,,3", is skipped: its field keeps its value and doesn't count
        // as given.
        if (next() != ',') {
            mField = field;
            // The field for all others may come again and again, as it stands for a different name
            // each time.
            if (!given.insert(field).second && !field->isOthers) proofreadTwice(field->name);
            field->read(*this, name, record);
        }
        isMore = take(',');
    }
    // The record may be an item of a list, whose Counting and remaining items need the field that
    // was set outside.
    mField = outerField;
    mLastPart = outerLastPart;
    for (const Field& field : form.fields()) {
        if (mIsProofreader && field.isNeeded && !given.contains(&field))
            expected("expected " + field.expected() + " for " + std::string(field.name) +
                         ", but there is none",
                     start);
    }
    if (!leave())
        expected("expected a comma or a closing bracket ) after a part of " +
                 std::string(form.name()));
}

/// Whether the brackets around a list of one are left out.
bool Reader::isSingle(bool ofGroups) {
    // An outermost list lacks its own brackets anyway, so "1, 2, 3" is an ordinary list of three.
    // For records, a start without a bracket means that these are the parts of a single one.
    if (isOutermost()) return ofGroups && next() != '\0' && (next() != '(' || isBareRecord());
    if (next() != '(') return true;
    // For records one bracket begins the record and two begin a list: "(1, 2)" is one record,
    // "((1, 2), (3, 4))" are two.
    return ofGroups && !opensList();
}

bool Reader::isBareRecord() {
    if (mField == nullptr || !mField->itemsBeginWithGroup || opensList()) return false;
    // Looks behind the bracket and comes back. A name with a colon there shows that the bracket
    // belongs to the record itself; otherwise it belongs to the record's first part, as in "(1,
    // 2), 5".
    const std::size_t start = mAt++;
    const bool isNamedPart = !key().empty();
    mAt = start;
    return !isNamedPart;
}

bool Reader::opensList() const {
    // The cursor has to stand on the opening bracket. "()" counts as a list too, an empty one.
    const std::size_t inside = mText.find_first_not_of(" \t\r\n", mAt + 1);
    return inside == std::string_view::npos || mText[inside] == '(' || mText[inside] == ')';
}

// Counts the things in one list or map and judges the number in its destructor, so that the early
// returns of `list` and `map` are covered too. A list inside a list of the same field isn't
// judged, as the limits are for the outer one.
class Reader::Counting {
public:
    explicit Counting(Reader& reader)
        : mReader(reader), mOuter(std::exchange(reader.mCounted, reader.mField)) {
        reader.skipBlanks();
        mStart = reader.mAt;
    }
    ~Counting() {
        mReader.mCounted = mOuter;
        const Field* const field = mReader.mField;
        if (!mReader.mIsProofreader || field == mOuter) return;
        if (mCount == 0 && field->isNeeded)
            mReader.expected("expected " + field->expected() + ", but there is none", mStart);
        if (field->mostItems == 0) return;
        if (mCount >= field->leastItems && mCount <= field->mostItems) return;
        mReader.expected("expected " + std::string(field->leastItems > 0 ? "" : "at most ") +
                             std::to_string(field->mostItems) +
                             (field->mostItems == 1 ? " thing" : " things") + ", but there are " +
                             std::to_string(mCount),
                         mStart);
    }
    void operator++() { ++mCount; }

private:
    Reader& mReader;
    const Field* const mOuter;
    std::size_t mStart;
    std::size_t mCount = 0;
};

void Reader::list(bool ofGroups, const std::function<void()>& item) {
    Counting counted(*this);
    // Has to be asked before `enter` changes the depth. `mLastPart` holds the depth of the record
    // whose last part this is, so lists nested deeper don't match.
    const bool endsRecord = mLastPart == mDepth;
    if (isSingle(ofGroups)) {
        do {
            ++counted;
            item();
        } while (endsRecord && !failed() && take(','));
        return;
    }
    // Can't fail: when `isSingle` says no, the list is either outermost or the next sign is its
    // bracket.
    enter();
    bool isMore = next() != ')' && next() != '\0';
    while (isMore && !failed()) {
        ++counted;
        item();
        isMore = take(',');
    }
    if (!leave()) expected("expected a comma or a closing bracket ) in a list");
}

void Reader::map(const std::function<void(std::string_view key)>& entry) {
    Counting counted(*this);
    if (!enter()) return expected("expected a bracket ( before the entries");
    bool isMore = next() != ')' && next() != '\0';
    while (isMore && !failed()) {
        const std::string_view name = key();
        if (name.empty()) return expected("expected a name and a colon before each entry");
        ++counted;
        entry(name);
        isMore = take(',');
    }
    if (!leave()) expected("expected a comma or a closing bracket ) after an entry");
}

void readValue(Reader& r, std::vector<GridCell>& cells) {
    r.list(false, [&] {
        const GridCell from = r.gridCell();
        const GridCell to = r.takeRangeMark() ? r.gridCell() : from;
        const auto isTile = [](GridCell cell) {
            return std::min(cell.column, cell.row) >= 1 &&
                   std::max(cell.column, cell.row) <= LargestGround;
        };
        // Checked before the cells are filled in, which bounds what a single range can add to the
        // list.
        if (!isTile(from) || !isTile(to)) {
            return r.expected("expected columns and rows from 1 to " +
                              std::to_string(LargestGround));
        }
        // The two corners may come in either order. A range from 5_2 to 3_1 covers columns 3 to 5
        // and rows 1 to 2, six cells beginning with 3_1 and 3_2. Cells of overlapping ranges are
        // added again.
        for (int column = std::min(from.column, to.column);
             column <= std::max(from.column, to.column); ++column) {
            for (int row = std::min(from.row, to.row); row <= std::max(from.row, to.row); ++row) {
                cells.push_back({column, row});
            }
        }
    });
}

}  // namespace game
