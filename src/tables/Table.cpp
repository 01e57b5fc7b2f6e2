/*
 * Looks rows up by key and fills or empties a table. read and proofread both go through take,
 * which starts from an empty table and leaves the text to TableReader; add makes one row and
 * enters it under its id. The rows belong to `all`, and the two maps by number and by text only
 * point to them.
 */
#include "src/tables/Table.h"

#include <algorithm>
#include <utility>

#include "src/tables/Form.h"
#include "src/tables/TableReader.h"

namespace game {

engine::Value AnyTable::value(const engine::Key& key, std::string_view field) const {
    const void* const found = row(key);
    const Field* const described = mForm.find(field);
    return found == nullptr || described == nullptr ? engine::Value() : described->value(found);
}

const void* AnyTable::row(const engine::Key& key) const {
    if (!key.isNumber()) return row(std::string_view(key.text()));
    // A number beyond int has no row; a bare cast could turn 4294967297 into 1 and find a wrong
    // one.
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
    // The id is read into the new row by its own field, so a key that the field cannot read fails
    // here, before either map is touched.
    idField.read(reader, {}, row.get());
    mistake = reader.finish();
    if (!mistake.empty()) return nullptr;

    const engine::Value id = idField.value(row.get());
    const bool isNew = id.isNumber()
                           ? mRows->byNumber.emplace(static_cast<int>(id.whole()), row.get()).second
                           : mRows->byText.emplace(id.text(), row.get()).second;
    // emplace leaves the earlier row in place; the new one ends with this return.
    if (!isNew) {
        mistake = "expected every row once, but this one stood before";
        return nullptr;
    }
    // Moving the pointer leaves the row at its address, so what the map holds stays right.
    return mRows->all.emplace_back(std::move(row)).get();
}

std::vector<int> AnyTable::ascendingIds() const {
    std::vector<int> ids;
    for (const auto& [id, found] : mRows->byNumber) ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

void AnyTable::clear() {
    // Copies of the table may share the old rows, so these are let go rather than emptied.
    mRows = std::make_shared<Rows>();
}

std::vector<std::string> AnyTable::read(std::string_view text, const Names* attributes) {
    return take(text, nullptr, attributes);
}

std::vector<std::string> AnyTable::proofread(std::string_view text, RowLines& lines) {
    return take(text, &lines, nullptr);
}

std::vector<std::string> AnyTable::take(std::string_view text, RowLines* lines,
                                        const Names* attributes) {
    clear();
    std::vector<std::string> mistakes = TableReader(*this, text, lines, attributes).read();
    if (!mistakes.empty() && lines == nullptr) clear();
    return mistakes;
}

}  // namespace game
