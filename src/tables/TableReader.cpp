/*
 * Turns a table's text into rows line by line and gathers the mistakes as sentences. read() tells
 * from the indentation and the bars of a line whether it is a field, a line of cells or the head
 * of a row; both ways of writing end in fill(), which writes into the row that add() made last.
 * Position, key and current row are shared state, so a row has to be begun before its fields.
 * Keys, headings and values are views into the text, which therefore has to outlive the reader.
 * With line records given, the same path checks more strictly and notes where things stand.
 */
#include "src/tables/TableReader.h"

#include <algorithm>
#include <iterator>
#include <sstream>

#include "engine/base/Log.h"
#include "engine/base/Parsing.h"
#include "src/tables/Form.h"
#include "src/tables/Mistake.h"
#include "src/tables/Nearest.h"

namespace game {

using engine::trimmed;
namespace {

/// Where the next bar between cells stands; those inside a value have no blanks around them.
std::size_t findBar(std::string_view text) {
    // The result is the place of the blank before the bar, so callers skip two characters to get
    // behind it. In "a|b | c" the bar at 1 has no blank before it, and 3 is returned.
    for (std::size_t bar = text.find(" |"); bar != std::string_view::npos;
         bar = text.find(" |", bar + 1)) {
        const std::string_view behind = text.substr(bar + 2);
        // A bar may end the line, with or without a carriage return, when the last cell is empty.
        if (behind.empty() || behind.front() == ' ' || behind.front() == '\r') return bar;
    }
    return std::string_view::npos;
}

std::size_t indentOf(std::string_view line) {
    // Counts characters, so a tab is one. A line of blanks gives npos, which is more than any
    // indent; callers therefore ask isEmpty() first.
    return line.find_first_not_of(" \t");
}

bool isEmpty(std::string_view line) {
    const std::string_view content = trimmed(line);
    return content.empty() || content.front() == '#';
}

/// Whoever writes Chinese easily leaves them wide, and they look almost the same. In what players
/// read they are right.
std::string wideSignIn(std::string_view value) {
    for (const std::string_view sign : {"，", "：", "（", "）", "｜"}) {
        if (value.find(sign) != std::string_view::npos)
            return "; " + std::string(sign) + " has to be narrow";
    }
    return "";
}

/// The kitchen ends a table with the names of all its fields. They count only if this version's are
/// among them: else one was renamed, and every row would be without it.
AnyTable::Names fieldsNamedIn(std::string_view text, const Form& form) {
    constexpr std::string_view mark = "\n# fields: ";
    // The last such line counts, and the mark begins with a line break, so it isn't found on the
    // first line of the text.
    const std::size_t start = text.rfind(mark);
    if (start == std::string_view::npos) return {};
    text.remove_prefix(start + mark.size());
    std::istringstream line{std::string(text.substr(0, text.find('\n')))};
    AnyTable::Names names{std::istream_iterator<std::string>(line), {}};
    // With the fields id and step in the form, "id step loop" gives three names, but "id stage"
    // gives none at all.
    const bool isWhole = std::ranges::all_of(
        form.fields(), [&](const Field& field) { return names.contains(field.name); });
    return isWhole ? names : AnyTable::Names();
}

}  // namespace

TableReader::TableReader(AnyTable& table, std::string_view text, RowLines* lines,
                         const AnyTable::Names* attributes)
    : mTable(table), mText(text), mLines(lines), mAttributes(attributes) {
    // The UTF-8 byte order mark would otherwise become part of the first key or heading.
    if (mText.starts_with("\xEF\xBB\xBF")) mText.remove_prefix(3);
    // A proofreader leaves these names empty, so a field unknown to the form is a mistake there
    // even if the table names it.
    if (mLines == nullptr) mNamedFields = fieldsNamedIn(mText, mTable.form());
}

std::vector<std::string> TableReader::read() {
    while (nextLine()) {
        if (isEmpty(mLine)) continue;
        // Indentation is tested before bars, so a field's value may contain " | ".
        if (indentOf(mLine) > 0) {
            // Looks for a bar ahead of the first proper one. "1|2 | 3" fails here, but "1 | a|b"
            // passes, because what stands behind the first proper bar isn't looked at.
            readField();
        } else if (mLine.substr(0, findBar(mLine)).find('|') != std::string_view::npos) {
            // Spreadsheets do that to every line.
            mKey = {};
            complain(mNumber, "",
                     "expected a blank on both sides of each bar between cells, and no bars in an "
                     "empty line");
            // Reading stops, so that the same mistake isn't told for each of the lines below.
            break;
        } else if (findBar(mLine) != std::string_view::npos) {
            readCells();
        } else {
            startRow(mLine);
        }
    }
    // A row is otherwise finished by the next row or line of headings, which the last one doesn't
    // have.
    finishRow();
    // How many more rows wanted the same model is known only at the end. The stored indices still
    // fit, since mistakes are only ever appended.
    for (const auto& [_, missing] : mMissing)
        mMistakes[missing.mistake] += andMore(missing.moreRows);
    return std::move(mMistakes);
}

std::string_view TableReader::lineAt(std::size_t place) const {
    // Without a further line break the length is npos - place, which substr() cuts to the rest of
    // the text. The place may equal the text's size but not exceed it.
    return mText.substr(place, mText.find('\n', place) - place);
}

bool TableReader::nextLine() {
    if (mNext >= mText.size()) return false;
    mLine = lineAt(mNext);
    // The one is for the line break. After a last line without a break, mNext is one past the
    // size, so it has to be compared with < or >= rather than with ==.
    mNext += mLine.size() + 1;
    ++mNumber;
    return true;
}

void TableReader::startRow(std::string_view head) {
    const std::string_view name = trimmed(head.substr(0, head.find(':')));
    const Field* const field = mTable.form().find(name);
    // "step" with nothing behind it is as long as its name and passes as a row's key, while "step:
    // 1" is a field that lost its indentation. The row above then stays the current one, but it is
    // marked wrong and not searched for lacking fields.
    if (name.size() < head.size() && field != nullptr && !field->isOthers) {
        return complain(mNumber, name,
                        "expected fields to be set in, but this one stands at the very left");
    }
    constexpr std::string_view like = " like ";
    head = trimmed(head);
    // "1002 like 1001" gives the key 1002 and the model 1001. The blanks in the mark keep a key
    // that merely contains "like" whole.
    const std::size_t split = head.find(like);
    const bool hasModel = split != std::string_view::npos;
    add(trimmed(head.substr(0, split)), hasModel ? trimmed(head.substr(split + like.size())) : "");
}

void TableReader::add(std::string_view key, std::string_view like) {
    // Has to come first, for it judges the previous row by the key, row and flag that are replaced
    // below.
    finishRow();
    mKey = key;
    mRow = nullptr;
    mIsWrong = false;
    const void* const model = like.empty() ? nullptr : mTable.rowWritten(like);
    std::string mistake;
    if (like.empty() || model != nullptr) {
        mRow = mTable.add(key, model, mistake);
    } else if (const auto missing = mMissing.find(like); missing != mMissing.end()) {
        ++missing->second.moreRows;
    } else if (!mLost.contains(like)) {
        // This is the index that the mistake gets when complain() appends it below, so no other
        // mistake may be added in between.
        mMissing[like] = {mMistakes.size(), 0};
        mistake = "expected a row that stands further up behind \"like\"";
        mistake += standsFurtherDown(like)
                       ? ", but " + std::string(like) + " stands further down"
                       : perhaps(like, idsOf(mTable)) + ", but there is no " + std::string(like);
    }
    if (!mistake.empty()) complain(mNumber, "", mistake);
    if (mRow == nullptr) {
        // A later row that is like this one finds its key here and adds no mistake of its own.
        mLost.insert(key);
    } else if (mLines != nullptr) {
        mPlace = &mLines->add(mRow, {mTable.path(), std::string(key), mNumber}, model);
        const Field& id = mTable.form().fields().front();
        // The key is read as the table's first field as well, so that a badly written id is told
        // on the row's own line.
        Reader proofreader(key, id, true);
        id.read(proofreader, {}, mRow);
        if (!proofreader.finish().empty()) complain(mNumber, id.name, proofreader.finish());
    }
}

void TableReader::finishRow() {
    // What a row lacks that this one is like has been told there.
    const bool isToBeWhole = mLines != nullptr && mRow != nullptr && mPlace->model == nullptr;
    // A lacking field may only be the result of a mistake already told, or of a heading that was
    // emptied.
    if (!isToBeWhole || mIsWrong || mHasWrongHeading) return;
    for (const Field& field : mTable.form().fields()) {
        const bool isKey = &field == &mTable.form().fields().front();
        if (field.isNeeded && !isKey && mPlace->lineOf(field.name) == 0)
            complain(mPlace->line, field.name,
                     "expected " + field.expected() + ", but there is none");
    }
}

void TableReader::readField() {
    const std::size_t indent = indentOf(mLine);
    const std::size_t colon = mLine.find(':');
    // Kept because nextLine() moves mNumber on while the value is gathered.
    const int number = mNumber;
    if (colon == std::string_view::npos)
        return complain(number, "",
                        "expected a field's name, a narrow colon and its value, but found \"" +
                            std::string(trimmed(mLine)) + "\"");
    const std::string_view name = trimmed(mLine.substr(0, colon));
    // The value is one view from behind the colon to the end of its last line, breaks included.
    // That works because the lines lie one behind the other in the same text.
    const char* const start = mLine.data() + colon + 1;
    const char* end = mLine.data() + mLine.size();
    while (mNext < mText.size()) {
        const std::string_view following = lineAt(mNext);
        // With a field set in by 4, a line set in by 8 continues its value and one set in by 4
        // ends it.
        if (isEmpty(following) || indentOf(following) <= indent) break;
        const std::string_view above(start, static_cast<std::size_t>(end - start));
        if (mLines != nullptr && isFieldBelow(above, following)) {
            complain(mNumber + 1, trimmed(following.substr(0, following.find(':'))),
                     "expected fields to be set in alike, but this one is set in further than " +
                         std::string(name) + " and belongs to it; a tab counts as one blank");
            // The line has not been taken yet, so read() goes on with it as a field of its own.
            break;
        }
        nextLine();
        end = mLine.data() + mLine.size();
    }
    const std::string_view value(start, static_cast<std::size_t>(end - start));
    if (mLines == nullptr || !goesOnFurtherDown(value, indent)) return fill(number, name, value);
    complain(mNumber + 1, name,
             "expected no remark and no empty line within a value, but this one ends it");
    // Passes over the rest of the broken value, whose lines would otherwise be read as fields. The
    // field itself stays unfilled.
    while (mNext < mText.size() && (isEmpty(lineAt(mNext)) || indentOf(lineAt(mNext)) > indent))
        nextLine();
}

bool TableReader::goesOnFurtherDown(std::string_view value, std::size_t indent) const {
    std::size_t next = mNext;
    while (next < mText.size() && isEmpty(lineAt(next))) next += lineAt(next).size() + 1;
    // If nothing was skipped, the value was not ended by a remark or an empty line.
    if (next == mNext || next >= mText.size()) return false;
    return indentOf(lineAt(next)) > indent && !isFieldBelow(value, lineAt(next));
}

bool TableReader::isFieldBelow(std::string_view value, std::string_view line) const {
    const std::size_t colon = line.find(':');
    if (colon == std::string_view::npos) return false;
    const Field* const field = mTable.form().find(trimmed(line.substr(0, colon)));
    // Where a row may have any names, those in its values look the same.
    if (field == nullptr || (field->isOthers && !field->isReference())) return false;
    value = trimmed(value);
    // A value that is empty or ends in a comma or an opening bracket goes on below. Under "1," the
    // line "step: 2" is part of the value; under "1" it is a field.
    return !value.empty() && value.back() != ',' && value.back() != '(';
}

void TableReader::readCells() {
    std::vector<std::string_view> cells;
    for (std::string_view rest = mLine;;) {
        const std::size_t bar = findBar(rest);
        cells.push_back(trimmed(rest.substr(0, bar)));
        if (bar == std::string_view::npos) break;
        rest.remove_prefix(bar + 2);
    }
    while (cells.back().empty()) cells.pop_back();
    // A line that begins with the name of the first field holds headings, also further down, where
    // it replaces the earlier ones.
    if (cells.front() == mTable.form().fields().front().name) {
        readHeadings(std::move(cells));
        return;
    }
    startRow(cells.front());
    if (mHeadings.empty()) {
        if (!mHasWrongHeading)
            complain(mNumber, "",
                     "expected a line with the names of the fields above the first row, beginning "
                     "with " +
                         std::string(mTable.form().fields().front().name) + ", but there is none");
        // Keeps this from being told again for the next row, and finishRow() from telling all the
        // fields that could not be filled.
        mHasWrongHeading = true;
        return;
    }
    if (cells.size() > mHeadings.size())
        return complain(mNumber, "", "expected no more cells than there are headings");
    // The first cell has already made the row. An empty cell leaves its field unset, and an empty
    // heading was refused earlier.
    for (std::size_t i = 1; i < cells.size(); ++i) {
        if (!cells[i].empty() && !mHeadings[i].empty()) fill(mNumber, mHeadings[i], cells[i]);
    }
}

bool TableReader::standsFurtherDown(std::string_view key) const {
    // Starts at the break that ends the current line and compares what stands before the first
    // blank, so both "1002 like 1001" and "1002 | 5" are found for 1002.
    for (std::size_t at = mText.find('\n', mNext - 1); at != std::string_view::npos;
         at = mText.find('\n', at + 1)) {
        const std::string_view line = lineAt(at + 1);
        if (trimmed(line.substr(0, line.find(' '))) == key) return true;
    }
    return false;
}

/// A wrong heading is told here once and emptied, not again for every row below it.
void TableReader::readHeadings(std::vector<std::string_view> names) {
    // The row above is still judged by the old headings, so this comes before the flag is reset.
    finishRow();
    mKey = {};
    mRow = nullptr;
    mHasWrongHeading = false;
    for (std::size_t at = 0; at < names.size(); ++at) {
        const auto place = names.begin() + static_cast<std::ptrdiff_t>(at);
        // Compares with the headings to the left only, so the first of two equal ones stays in
        // use.
        const bool isTwice = mLines != nullptr && std::find(names.begin(), place, *place) != place;
        if (findField(*place) != nullptr && !isTwice) continue;
        if (isTwice) {
            complain(mNumber, *place, "expected every heading once, but this one stands twice");
        } else {
            complainOfName(mNumber, *place);
        }
        mHasWrongHeading = mLines != nullptr;
        *place = {};
    }
    mHeadings = std::move(names);
}

void TableReader::fill(int line, std::string_view name, std::string_view value) {
    if (mKey.empty())
        return complain(line, name, "expected a row's id, at the very left, above its fields");
    // Why the row could not be made has been told already.
    if (mRow == nullptr) return;
    const Field* const field = findField(name);
    if (field == nullptr) return complainOfName(line, name);
    if (mLines != nullptr) {
        int& written = mPlace->fields[std::string(name)];
        // A new entry is 0, and a line above the row's own doesn't come from this row. Cells stand
        // on the very line of their row, hence >= and not >.
        if (written >= mPlace->line)
            complain(line, name,
                     "expected every field once in a row, but line " + std::to_string(written) +
                         " has it too");
        written = line;
        if (value.find('\n') != std::string_view::npos)
            mPlace->longValues[std::string(name)] = value;
    }
    Reader reader(value, *field, mLines != nullptr);
    field->read(reader, name, mRow);
    if (reader.finish().empty()) return;
    // Where others may stand, such as attributes, a misspelt field is read as one of them.
    const bool isMisspelt = field->isOthers && !fieldMeant(name).empty();
    const std::string wideSign = field->isShown ? "" : wideSignIn(value);
    complain(line + reader.mistakeLine(), name,
             isMisspelt ? noSuchField(name) : reader.finish() + wideSign);
}

const Field* TableReader::findField(std::string_view name) const {
    const Field* const field = mTable.form().find(name);
    if (field == nullptr || !field->isOthers) return field;
    // A field that takes other names accepts just known attributes if it is a reference and a list
    // of them was given.
    const bool isNewAttribute =
        field->isReference() && mAttributes != nullptr && !mAttributes->contains(name);
    return isNewAttribute || mNamedFields.contains(name) ? nullptr : field;
}

void TableReader::complainOfName(int line, std::string_view name) {
    // In play, a name is a mistake if it resembles a known one and the table doesn't list it as a
    // field. Otherwise it goes to the log and not among the mistakes.
    if (mLines != nullptr || (!mNamedFields.contains(name) && !fieldMeant(name).empty()))
        return complain(line, name, noSuchField(name));
    engine::log::complain(mTable.path() + ": passed over " + std::string(name) +
                          ", a field that this version does not know");
}

void TableReader::complain(int line, std::string_view field, std::string_view what) {
    std::string text = mTable.path() + ", line " + std::to_string(line);
    // add() clears this for the next row, after finishRow() has used it.
    mIsWrong = true;
    if (!mKey.empty()) text += ", row " + std::string(mKey);
    if (!field.empty()) text += ", " + std::string(field);
    mMistakes.push_back(text + ": " + std::string(what));
}

std::string TableReader::fieldMeant(std::string_view name) const {
    std::vector<std::string> names;
    for (const Field& field : mTable.form().fields()) names.emplace_back(field.name);
    // Attributes are suggested only where the form would take such a name at all.
    if (mAttributes != nullptr && mTable.form().find(name) != nullptr)
        names.insert(names.end(), mAttributes->begin(), mAttributes->end());
    return perhaps(name, names);
}

std::string TableReader::noSuchField(std::string_view name) const {
    return "expected a field of this table" + fieldMeant(name) + ", but it has none of that name";
}

}  // namespace game
