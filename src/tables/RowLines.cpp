/*
 * Keeps the line numbers of rows and their fields, and turns them into places for messages. add
 * links a row to its model, which has to be noted first; place and origin then tell by comparing
 * lines whether a field is the row's own.
 */
#include "src/tables/RowLines.h"

#include <algorithm>
#include <regex>
#include <set>
#include <sstream>

namespace game {
namespace {

/// Ids, tiles and the like: whatever has three signs, and a digit among them.
std::set<std::string> idsIn(const std::string& text) {
    // The lookahead demands a digit somewhere in the word: "2_1-5_3" gives 2_1 and 5_3, while
    // "row" and "12" give nothing.
    static const std::regex id("(?=\\w*[0-9])\\w{3,}");
    return {std::sregex_token_iterator(text.begin(), text.end(), id), {}};
}

/// In which line of `value` the first of `ids` stands, counted from 0; 0 when none does.
int lineWith(const std::set<std::string>& ids, const std::string& value) {
    std::istringstream lines(value);
    int number = 0;
    for (std::string line; std::getline(lines, line); ++number) {
        for (const std::string& id : idsIn(line)) {
            if (ids.contains(id)) return number;
        }
    }
    return 0;
}

}  // namespace

int RowLines::Row::lineOf(std::string_view field) const {
    const auto found = fields.find(field);
    return found == fields.end() ? 0 : found->second;
}

std::string RowLines::Row::place(std::string_view field, std::string_view wrong) const {
    int at = std::max(line, lineOf(field));
    const auto value = longValues.find(field);
    if (value != longValues.end()) at += lineWith(idsIn(std::string(wrong)), value->second);
    return path + ", line " + std::to_string(at) + ", row " + key;
}

const RowLines::Row& RowLines::Row::origin(std::string_view field) const {
    const bool isOwn = model == nullptr || lineOf(field) >= line || field.empty();
    return isOwn ? *this : model->origin(field);
}

RowLines::Row& RowLines::add(const void* row, Row place, const void* model) {
    place.model = find(model);
    // Replaces whatever fields came in `place`, so the row's own lines are to be entered
    // afterwards, through the returned reference.
    if (place.model != nullptr) place.fields = place.model->fields;
    return mRows[row] = std::move(place);
}

const RowLines::Row* RowLines::find(const void* row) const {
    const auto found = mRows.find(row);
    return found == mRows.end() ? nullptr : &found->second;
}

}  // namespace game
