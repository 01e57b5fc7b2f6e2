/*
 * Looks up the ids that rows name and lists those found nowhere. visitReferences() tells the row's
 * key first and then lets each field call number() or text() of the Finder, which passes ids that
 * name something on to look(). There has() tries the possible targets, and an id that none of them
 * knows becomes a line in missing.
 */
#include "src/tables/check/ReferenceCheck.h"

#include <algorithm>

#include "src/tables/Tables.h"

namespace game {

// Lives for one call of missingRows(). row has to be set before the fields of that row are
// visited, since look() writes it into the line.
class ReferenceCheck::Finder : public References {
public:
    Finder(ReferenceCheck& check, std::string_view table, std::string_view into)
        : mCheck(check), mTable(table), mInto(into) {}

    void number(const Field& field, std::int64_t id) override {
        if (id > 0) look(field, id);
    }
    void text(const Field& field, std::string_view id) override {
        if (!id.empty() && id != "0" && id != "-1") look(field, id);
    }

    std::string row;
    std::vector<std::string> missing;

private:
    void look(const Field& field, const engine::Key& id) {
        const auto isAskedFor = [&](std::string_view target) {
            return mInto.empty() || target.substr(0, target.find('.')) == mInto;
        };
        // A target is a table or a table and a field, such as TB_attribute.key; only the part
        // before the dot is compared with mInto. One fitting target is enough to go on, and then
        // all targets of the field are tried.
        if (std::ranges::none_of(field.tables, isAskedFor)) return;
        if (std::ranges::any_of(field.tables, [&](auto target) { return mCheck.has(target, id); }))
            return;
        // What is missing for many rows is told once.
        if (!mTold.emplace(&field, id).second) return;
        // The id is told once for each field, so two fields that name the same missing id give two
        // lines.
        std::string targets;
        for (const std::string_view target : field.tables) {
            targets += (targets.empty() ? "" : " or ") + std::string(target);
        }
        missing.push_back(std::string(mTable) + ", row " + row + ", " + std::string(field.name) +
                          ": there is no " + id.text() + " in " + targets);
    }

    ReferenceCheck& mCheck;
    std::string_view mTable;
    std::string_view mInto;
    std::set<std::pair<const Field*, engine::Key>> mTold;
};

std::vector<std::string> ReferenceCheck::missingRows(const AnyTable& table, std::string_view into) {
    Finder finder(*this, table.name(), into);
    visitReferences(table, finder, [&](const std::string& key) { finder.row = key; });
    // A member of a local object is not moved by itself on return, so without std::move the lines
    // would be copied.
    return std::move(finder.missing);
}

bool ReferenceCheck::has(std::string_view target, const engine::Key& id) {
    if (target == "tables") return mTables.find(id.text()) != nullptr;
    const std::size_t dot = target.find('.');
    const AnyTable& table = mTables.related(target.substr(0, dot));
    if (dot == std::string_view::npos) return table.has(id);
    // The values of a field are gathered the first time it is asked for and kept, so later changes
    // to the table would go unseen. The map keeps just a view of target, whose text has to outlive
    // this object.
    const auto [values, isNew] = mValues.try_emplace(target);
    if (isNew) {
        const Field* const field = table.form().find(target.substr(dot + 1));
        for (const auto& row : table.rows()) values->second.insert(field->value(row.get()).text());
    }
    return values->second.contains(id.text());
}

void visitReferences(const AnyTable& table, References& to,
                     const std::function<void(const std::string& key)>& begin) {
    const std::vector<Field>& fields = table.form().fields();
    for (const auto& row : table.rows()) {
        // The first field of a form serves as the key of its rows.
        begin(fields.front().value(row.get()).text());
        for (const Field& field : fields) field.visit(row.get(), field, to);
    }
}

}  // namespace game
