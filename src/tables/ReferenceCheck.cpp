/*
 * Walks the references in a table's rows and gathers the ids that lead nowhere. missingRows has
 * visitReferences go through the rows; before each field its callback notes in the Finder where
 * that field stands, and the field then hands its ids to number or text, which pass on to look
 * those that name something. There has decides whether a target knows the id, and idsOf lists the
 * names from which a hint is made.
 */
#include "src/tables/ReferenceCheck.h"

#include <algorithm>

#include "src/tables/Nearest.h"
#include "src/tables/Tables.h"

namespace game {

class ReferenceCheck::Finder : public References {
public:
    Finder(ReferenceCheck& check, const Form& form, std::string_view into)
        : mCheck(check), mForm(&form), mInto(into) {}

    void number(const Field& field, std::int64_t id) override {
        if (id > 0) look(field, id);
    }
    void text(const Field& field, std::string_view id) override {
        const bool isHero = id == "-1" && std::ranges::count(field.tables, "TB_npc") > 0;
        if (!id.empty() && !isHero) look(field, id);
    }

    // Set by the callback in missingRows before a field is visited. look needs them because the
    // field it is given may be a part deep inside the row's own.
    const void* row = nullptr;
    std::string_view rowField;
    bool isForServers = false;
    std::vector<LooseEnd> missing;

private:
    void look(const Field& field, const engine::Key& id) {
        const auto isAskedFor = [&](std::string_view target) {
            // Only what stands before the dot is compared, so TB_attribute.key counts as the table
            // TB_attribute.
            return mInto.empty() || target.substr(0, target.find('.')) == mInto;
        };
        if (std::ranges::none_of(field.tables, isAskedFor)) return;
        // A part inside a field for servers need not be marked itself, so the mark of the row's
        // own field counts too.
        if (mCheck.mFor == For::client && (field.isForServers || isForServers)) return;
        if (std::ranges::any_of(field.tables, [&](auto target) { return mCheck.has(target, id); }))
            return;
        const std::string name = field.isOthers ? id.text() : std::string(rowField);
        // What is missing for many rows is told once.
        const auto [told, isNew] = mTold.try_emplace({field.tables.front(), id}, missing.size());
        // For a new id, mTold has kept missing.size(), the place its entry is about to get: 0 for
        // the first, 1 for the second. So one push_back has to follow for each new id; a repeat
        // joins the others of that entry.
        if (!isNew) {
            missing[told->second].others.emplace_back(row, name);
            return;
        }
        std::string right = "a row of ";
        for (const std::string_view target : field.tables) {
            right += (target == field.tables.front() ? "" : " or ") + std::string(target);
        }
        if (field.name != rowField && !field.isOthers) right += " for " + std::string(field.name);
        std::vector<std::string> known;
        for (const std::string_view target : field.tables) {
            const std::vector<std::string> ids = mCheck.idsOf(target);
            known.insert(known.end(), ids.begin(), ids.end());
        }
        if (field.isOthers) {
            right = "a field of this table or " + right;
            for (const Field& other : mForm->fields()) known.emplace_back(other.name);
        }
        right += perhaps(id.text(), known);
        missing.push_back({row, {name, right, "there is no " + id.text()}});
    }

    ReferenceCheck& mCheck;
    const Form* mForm;
    std::string_view mInto;
    /// Each with its place among the `missing`.
    std::map<std::pair<std::string_view, engine::Key>, std::size_t> mTold;
};

std::vector<LooseEnd> ReferenceCheck::missingRows(const AnyTable& table, std::string_view into) {
    Finder finder(*this, table.form(), into);
    visitReferences(table, finder, [&](const void* row, const Field& field) {
        finder.row = row;
        finder.rowField = field.name;
        finder.isForServers = field.isForServers;
    });
    return std::move(finder.missing);
}

bool ReferenceCheck::has(std::string_view target, const engine::Key& id) {
    if (target == "tables") return mTables.find(id.text()) != nullptr;
    if (target.find('.') == std::string_view::npos) return mTables.related(target).has(id);
    // Values behind a dotted target are gathered on the first question and kept as long as this
    // ReferenceCheck, so later changes to the tables go unseen.
    const auto [values, isNew] = mValues.try_emplace(target);
    if (isNew) {
        for (const std::string& value : idsOf(target)) values->second.insert(value);
    }
    return values->second.contains(id.text());
}

std::vector<std::string> ReferenceCheck::idsOf(std::string_view target) const {
    std::vector<std::string> ids;
    if (target == "tables") {
        for (const AnyTable* table : mTables.all()) ids.emplace_back(table->name());
        return ids;
    }
    const std::size_t dot = target.find('.');
    // Without a dot, substr takes the whole name. TB_attribute.key is split into the table
    // TB_attribute and its field key, which the form has to know.
    const AnyTable& table = mTables.related(target.substr(0, dot));
    if (dot == std::string_view::npos) return game::idsOf(table);
    const Field* const field = table.form().find(target.substr(dot + 1));
    for (const auto& row : table.rows()) ids.push_back(field->value(row.get()).text());
    return ids;
}

void visitReferences(const AnyTable& table, References& to,
                     const std::function<void(const void* row, const Field& field)>& begin) {
    for (const auto& row : table.rows()) {
        for (const Field& field : table.form().fields()) {
            begin(row.get(), field);
            field.visit(row.get(), field, to);
        }
    }
}

}  // namespace game
