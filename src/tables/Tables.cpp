/*
 * Fills the tables from their texts, taking a downloaded one where there is one and the packaged
 * one where that has mistakes. All tables are read before any ids are followed, since a row may
 * lead into any other table. Downloaded tables with loose ends are then replaced by their packaged
 * ones until nothing changes. A second constructor proofreads instead and hands the mistakes to
 * its caller. The functions at the end look up tables and choose what suits a role.
 */
#include "src/tables/Tables.h"

#include <algorithm>
#include <set>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Parsing.h"
#include "engine/file/Files.h"
#include "src/tables/Form.h"
#include "src/tables/ReferenceCheck.h"

namespace game {

using engine::trimmed;
namespace {

void tell(const AnyTable& table, const std::vector<std::string>& mistakes) {
    engine::log::line("refused " + table.path() + ", " + std::to_string(mistakes.size()) +
                      " mistake(s):");
    for (const std::string& mistake : mistakes) engine::log::line("  " + mistake);
}

void readPackaged(AnyTable& table, const engine::Files& files) {
    const auto mistakes = table.read(files.readPackaged(table.path()));
    if (!mistakes.empty()) tell(table, mistakes);
}

/// A text cut at any place may still read as a table, so a whole one says where it ends.
std::vector<std::string> readDownloaded(AnyTable& table, const engine::Files& files,
                                        const AnyTable::Names& attributes) {
    const std::string text = files.read(table.path());
    const std::string_view written = trimmed(text);
    // The mark has to be a line of its own: a text that ends in "x # end" is refused, and so is
    // one that is empty.
    if (written == "# end" || written.ends_with("\n# end")) return table.read(text, &attributes);
    return {table.path() + ": it is cut short, for its last line is not \"# end\""};
}

/// The ids in a downloaded table that lead nowhere, and those of packaged tables that lead to rows
/// which it lacks.
std::vector<std::string> looseEnds(const Tables& tables, const AnyTable& update,
                                   const std::set<const AnyTable*>& updated) {
    if (update.size() == 0 && !update.form().mayBeEmpty()) return {"it has no rows"};
    ReferenceCheck check(tables, ReferenceCheck::For::client);
    const auto told = [&](const AnyTable& table, std::string_view into) {
        std::vector<std::string> lines;
        for (const LooseEnd& end : check.missingRows(table, into)) {
            const std::string row = table.form().fields().front().value(end.row).text();
            lines.push_back(table.path() + ", row " + row + ", " + end.mistake.text());
        }
        return lines;
    };
    // The update's own ids come first. The other tables are searched only while nothing has been
    // found, and just for ids that lead into this one. Those updated themselves are left out, as
    // they get their own turn.
    std::vector<std::string> missing = told(update, "");
    for (const AnyTable* other : tables.all()) {
        if (missing.empty() && !updated.contains(other)) missing = told(*other, update.name());
    }
    return missing;
}

}  // namespace

AllTables::AllTables() = default;
AllTables::~AllTables() = default;

Tables::Tables() : Tables(engine::the<engine::Files>()) {}

Tables::Tables(const engine::Files& files) {
    // Holds the tables whose downloaded text is in force; the loop below takes out those it sends
    // back.
    std::set<const AnyTable*> updated;
    AnyTable::Names attributes;
    const auto take = [&](AnyTable& table) {
        if (!files.isDownloaded(table.path())) {
            readPackaged(table, files);
        } else if (const auto mistakes = readDownloaded(table, files, attributes);
                   mistakes.empty()) {
            updated.insert(&table);
        } else {
            tell(table, mistakes);
            readPackaged(table, files);
        }
    };
    // Comes first because its keys tell readDownloaded() which attributes the other tables may
    // name. The list is still empty while this table itself is read.
    take(TB_attribute);
    for (const AttributeRow& row : TB_attribute) attributes.insert(row.key);
    for (AnyTable* table : all()) {
        if (table != &TB_attribute) take(*table);
    }
    // Going back to one packaged table can take rows away that another update counts on.
    for (bool isSettled = false; !isSettled;) {
        isSettled = true;
        for (AnyTable* table : all()) {
            if (!updated.contains(table)) continue;
            const std::vector<std::string> missing = looseEnds(*this, *table, updated);
            if (missing.empty()) continue;
            tell(*table, missing);
            readPackaged(*table, files);
            updated.erase(table);
            isSettled = false;
        }
    }
}

Tables::Tables(const engine::Files& files, RowLines& lines, std::vector<std::string>& mistakes) {
    for (AnyTable* table : all()) {
        // There is no falling back here: the text is proofread as it stands, whether or not it has
        // an end mark.
        const auto found = table->proofread(files.read(table->path()), lines);
        mistakes.insert(mistakes.end(), found.begin(), found.end());
    }
}

const AnyTable* Tables::find(std::string_view name) const {
    const auto tables = all();
    const auto found = std::ranges::find(tables, name, &AnyTable::name);
    return found == tables.end() ? nullptr : *found;
}

const AnyTable& Tables::related(std::string_view name) const {
    const AnyTable* const table = find(name);
    if (table == nullptr) throw engine::Error("掉落物品表关联表找不到" + std::string(name));
    return *table;
}

std::vector<ItemCount> itemsFor(int profession, const std::vector<ProfessionItem>& items) {
    std::vector<ItemCount> own;
    for (const ProfessionItem& item : items) {
        // Profession 0 stands for all: a role of profession 2 gets the items marked 0 and 2.
        if (item.profession == 0 || item.profession == profession)
            own.push_back({item.id, item.count});
    }
    return own;
}

bool isGiftFor(const GiftRow& gift, int profession, int level) {
    // Both bounds belong to the range: from 10 to 19, levels 10 and 19 find the gift and level 20
    // doesn't.
    return (gift.profession == 0 || gift.profession == profession) && gift.lowLevel <= level &&
           level <= gift.highLevel;
}

}  // namespace game
