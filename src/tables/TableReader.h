#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "src/tables/RowLines.h"
#include "src/tables/Table.h"

namespace game {

struct Field;

/// Cuts the text of a table into its rows and fields. Rows are written in one of two ways:
///
///     12001001                        id | step | success
///         mosterName: 竹妖             1  | 0    | 100
///         mosterLevel: 3              2  | 1    | 85
///
/// Lines that are set in further than a field belong to that field.
class TableReader {
public:
    /// With `lines` it is a proofreader, who minds what a game in play passes over. `attributes` as
    /// for `AnyTable::read`.
    TableReader(AnyTable& table, std::string_view text, RowLines* lines,
                const AnyTable::Names* attributes);

    /// The mistakes, each with its place.
    std::vector<std::string> read();

private:
    std::string_view lineAt(std::size_t place) const;
    bool nextLine();
    void startRow(std::string_view head);
    void add(std::string_view key, std::string_view like);
    void finishRow();
    void readField();
    /// Whether a line that is set in further than a field is another one, since the value above it
    /// is finished.
    bool isFieldBelow(std::string_view value, std::string_view line) const;
    /// Whether more of a field's value stands below a remark or an empty line, which has ended it.
    bool goesOnFurtherDown(std::string_view value, std::size_t indent) const;
    void readCells();
    void readHeadings(std::vector<std::string_view> names);
    void fill(int line, std::string_view name, std::string_view value);
    void complain(int line, std::string_view field, std::string_view what);
    bool standsFurtherDown(std::string_view key) const;
    /// Nothing also for what only a newer version knows.
    const Field* findField(std::string_view name) const;
    /// Of a name that is no field. An update may be newer, so a game in play does without one that
    /// the table itself names as a field, or that is unlike any.
    void complainOfName(int line, std::string_view name);
    /// ", perhaps loop" for a "lopp", or nothing.
    std::string fieldMeant(std::string_view name) const;
    /// What is said of a field that the form does not have.
    std::string noSuchField(std::string_view name) const;

    AnyTable& mTable;
    std::string_view mText;
    std::string_view mLine;
    std::size_t mNext = 0;
    int mNumber = 0;
    std::string_view mKey;
    void* mRow = nullptr;
    /// The fields that the table's own version has, as far as it says so.
    AnyTable::Names mNamedFields;
    std::vector<std::string_view> mHeadings;
    bool mHasWrongHeading = false;
    RowLines* mLines;
    const AnyTable::Names* mAttributes;
    RowLines::Row* mPlace = nullptr;
    /// Whether something in this row has been told; what it lacks may come of that.
    bool mIsWrong = false;
    /// Rows that could not be made. Those like them are passed over in silence.
    std::set<std::string_view> mLost;
    struct Missing {
        std::size_t mistake;
        std::size_t moreRows;
    };
    /// The rows that others are like and that don't stand above them; each is told once.
    std::map<std::string_view, Missing> mMissing;
    std::vector<std::string> mMistakes;
};

}  // namespace game
