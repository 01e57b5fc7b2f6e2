#include "src/tables/Table.h"

#include <algorithm>
#include <utility>

#include "src/tables/Form.h"
#include "src/tables/RowLines.h"

namespace game {

engine::Value AnyTable::value(const engine::Key& key, std::string_view field) const {
    const void* const found = row(key);
    const Field* const described = mForm.find(field);
    return found == nullptr || described == nullptr ? engine::Value() : described->value(found);
}

const void* AnyTable::row(const engine::Key& key) const {
    if (!key.isNumber()) return row(std::string_view(key.text()));
    return std::in_range<int>(key.whole()) ? row(static_cast<int>(key.whole())) : nullptr;
}

const void* AnyTable::rowWritten(std::string_view key) const {
    const void* const found = row(key);
    return found != nullptr ? found : row(static_cast<int>(engine::Key(key).whole()));
}

void* AnyTable::add(std::string_view key, const void* model, std::string& mistake) {
    const Field& idField = mForm.fields().front();
    RowPointer row = mForm.make(model);
    Reader reader(key);
    idField.read(reader, {}, row.get());
    mistake = reader.finish();
    if (!mistake.empty()) return nullptr;

    const engine::Value id = idField.value(row.get());
    const bool isNew = id.isNumber()
                           ? mByNumber.emplace(static_cast<int>(id.whole()), row.get()).second
                           : mByText.emplace(id.text(), row.get()).second;
    if (!isNew) {
        mistake = "expected every row once, but this one stood before";
        return nullptr;
    }
    return mRows.emplace_back(std::move(row)).get();
}

std::vector<int> AnyTable::ascendingIds() const {
    std::vector<int> ids;
    for (const auto& [id, found] : mByNumber) ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

void AnyTable::clear() {
    mByNumber.clear();
    mByText.clear();
    mRows.clear();
}

/// Cuts the text of a table into its rows and fields. Rows are written in one of two ways:
///
///     12001001                        id | step | success
///         mosterName: 竹妖             1  | 0    | 100
///         mosterLevel: 3              2  | 1    | 85
///
/// Lines that are set in further than a field belong to that field.
class TableReader {
public:
    /// With `lines` it also minds what a game in play passes over.
    TableReader(AnyTable& table, std::string_view text, RowLines* lines)
        : mTable(table), mText(text), mLines(lines) {
        if (mText.starts_with("\xEF\xBB\xBF")) mText.remove_prefix(3);
    }

    std::vector<std::string> read() {
        while (nextLine()) {
            if (isEmpty(mLine)) continue;
            if (indentOf(mLine) > 0) {
                readField();
            } else if (findBar(mLine) != std::string_view::npos) {
                readCells();
            } else {
                startRow(mLine);
            }
        }
        finishRow();
        return std::move(mMistakes);
    }

private:
    /// Where the next bar between cells stands; those inside a value have no blanks around them.
    static std::size_t findBar(std::string_view text) {
        for (std::size_t bar = text.find(" |"); bar != std::string_view::npos;
             bar = text.find(" |", bar + 1)) {
            const std::string_view behind = text.substr(bar + 2);
            if (behind.empty() || behind.front() == ' ' || behind.front() == '\r') return bar;
        }
        return std::string_view::npos;
    }

    static std::size_t indentOf(std::string_view line) { return line.find_first_not_of(" \t"); }
    static bool isEmpty(std::string_view line) {
        const std::string_view content = trimmed(line);
        return content.empty() || content.front() == '#';
    }

    std::string_view lineAt(std::size_t place) const {
        return mText.substr(place, mText.find('\n', place) - place);
    }

    bool nextLine() {
        if (mNext >= mText.size()) return false;
        mLine = lineAt(mNext);
        mNext += mLine.size() + 1;
        ++mNumber;
        return true;
    }

    void startRow(std::string_view head) {
        constexpr std::string_view like = " like ";
        head = trimmed(head);
        const std::size_t split = head.find(like);
        const bool hasModel = split != std::string_view::npos;
        add(trimmed(head.substr(0, split)),
            hasModel ? trimmed(head.substr(split + like.size())) : "");
    }

    void readField() {
        const std::size_t indent = indentOf(mLine);
        const std::size_t colon = mLine.find(':');
        const int number = mNumber;
        if (colon == std::string_view::npos)
            return complain(number, "",
                            "expected a field's name, a colon and its value; a row begins at the "
                            "very left");
        const std::string_view name = trimmed(mLine.substr(0, colon));
        const char* const start = mLine.data() + colon + 1;
        const char* end = mLine.data() + mLine.size();
        while (mNext < mText.size()) {
            const std::string_view following = lineAt(mNext);
            if (isEmpty(following) || indentOf(following) <= indent) break;
            nextLine();
            end = mLine.data() + mLine.size();
        }
        fill(number, name, {start, static_cast<std::size_t>(end - start)});
    }

    void readCells() {
        std::vector<std::string_view> cells;
        for (std::string_view rest = mLine;;) {
            const std::size_t bar = findBar(rest);
            cells.push_back(trimmed(rest.substr(0, bar)));
            if (bar == std::string_view::npos) break;
            rest.remove_prefix(bar + 2);
        }
        while (cells.back().empty()) cells.pop_back();
        if (cells.front() == mTable.form().fields().front().name) {
            readHeadings(std::move(cells));
            return;
        }
        startRow(cells.front());
        if (mHeadings.empty())
            return complain(mNumber, "",
                            "expected a line with the names of the fields above the first row");
        if (cells.size() > mHeadings.size())
            return complain(mNumber, "", "expected no more cells than there are headings");
        for (std::size_t i = 1; i < cells.size(); ++i) {
            if (!cells[i].empty() && !mHeadings[i].empty()) fill(mNumber, mHeadings[i], cells[i]);
        }
    }

    /// A wrong heading is told here once and emptied, not again for every row below it.
    void readHeadings(std::vector<std::string_view> names) {
        mKey = {};
        for (std::string_view& name : names) {
            if (mTable.form().find(name) != nullptr) continue;
            complain(mNumber, name, NoSuchField);
            name = {};
        }
        mHeadings = std::move(names);
    }

    void finishRow() {
        // What a row lacks that this one is like has been told there.
        if (mPlace == nullptr || mRow == nullptr || mPlace->model != nullptr) return;
        for (const Field& field : mTable.form().fields()) {
            const bool isThere = !field.isNeeded || mPlace->lineOf(field.name) > 0;
            if (!isThere && &field != &mTable.form().fields().front())
                complain(mPlace->line, field.name,
                         "expected " + field.expected() + ", but there is none");
        }
    }

    void add(std::string_view key, std::string_view like) {
        finishRow();
        mKey = key;
        mRow = nullptr;
        const void* const model = like.empty() ? nullptr : mTable.rowWritten(like);
        if (!like.empty() && model == nullptr)
            return complain(
                mNumber, "",
                "expected a row that stands further up behind \"like\", but there is no " +
                    std::string(like));
        std::string mistake;
        mRow = mTable.add(key, model, mistake);
        if (mRow == nullptr) return complain(mNumber, "", mistake);
        if (mLines == nullptr) return;
        mPlace = &mLines->add(mRow, {mTable.path(), std::string(key), mNumber}, model);
    }

    void fill(int line, std::string_view name, std::string_view value) {
        if (mKey.empty())
            return complain(line, name, "expected a row's id, at the very left, above its fields");
        if (mRow == nullptr) return;
        const Field* const field = mTable.form().find(name);
        if (field == nullptr) return complain(line, name, NoSuchField);
        if (mLines != nullptr) {
            int& written = mPlace->fields[std::string(name)];
            if (written >= mPlace->line)
                complain(line, name,
                         "expected every field once in a row, but line " + std::to_string(written) +
                             " has it too");
            written = line;
        }
        Reader reader(value, *field, mLines != nullptr);
        field->read(reader, name, mRow);
        if (!reader.finish().empty()) complain(line, name, reader.finish());
    }

    void complain(int line, std::string_view field, std::string_view what) {
        std::string text = mTable.path() + ", line " + std::to_string(line);
        if (!mKey.empty()) text += ", row " + std::string(mKey);
        if (!field.empty()) text += ", " + std::string(field);
        mMistakes.push_back(text + ": " + std::string(what));
    }

    static constexpr const char* NoSuchField = "this table has no field of that name";

    AnyTable& mTable;
    std::string_view mText;
    std::string_view mLine;
    std::size_t mNext = 0;
    int mNumber = 0;
    std::string_view mKey;
    void* mRow = nullptr;
    RowLines* mLines;
    RowLines::Row* mPlace = nullptr;
    std::vector<std::string_view> mHeadings;
    std::vector<std::string> mMistakes;
};

std::vector<std::string> AnyTable::read(std::string_view text) {
    return take(text, nullptr);
}

std::vector<std::string> AnyTable::proofread(std::string_view text, RowLines& lines) {
    return take(text, &lines);
}

std::vector<std::string> AnyTable::take(std::string_view text, RowLines* lines) {
    clear();
    std::vector<std::string> mistakes = TableReader(*this, text, lines).read();
    if (!mistakes.empty() && lines == nullptr) clear();
    return mistakes;
}

}  // namespace game
