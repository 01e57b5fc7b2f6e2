#include "src/tables/RowLines.h"

#include <algorithm>

namespace game {

int RowLines::Row::lineOf(std::string_view field) const {
    const auto found = fields.find(field);
    return found == fields.end() ? 0 : found->second;
}

std::string RowLines::Row::place(std::string_view field) const {
    return path + ", line " + std::to_string(std::max(line, lineOf(field))) + ", row " + key;
}

std::string RowLines::Row::origin(std::string_view field) const {
    const bool isOwn = model == nullptr || lineOf(field) >= line || field.empty();
    return isOwn ? place(field) : model->origin(field);
}

RowLines::Row& RowLines::add(const void* row, Row place, const void* model) {
    place.model = find(model);
    if (place.model != nullptr) place.fields = place.model->fields;
    return mRows[row] = std::move(place);
}

const RowLines::Row* RowLines::find(const void* row) const {
    const auto found = mRows.find(row);
    return found == mRows.end() ? nullptr : &found->second;
}

}  // namespace game
