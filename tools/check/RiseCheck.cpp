/*
 * Complains where a value that should rise from row to row falls instead. Each check puts rows
 * into an order, by counted step, by id, by place in the table or along a chain of advancement,
 * and hands them to checkRise. That reads the numbers of each rising field through Amounts,
 * compares neighbours and decides which of the two rows to blame. checkRises runs all of them on
 * the same Content, which collects the complaints.
 */
#include <algorithm>

#include "src/tables/Form.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// The numbers of one field: its own, or those of the attributes that it names.
class Amounts : public References {
public:
    // Both members are built before this body runs, so the visit can already call number, text and
    // amount to fill the map.
    Amounts(const void* row, const Field& field) { field.visit(row, field, *this); }

    void number(const Field& field, std::int64_t number) override {
        // A reference is no amount itself but the name under which the amounts after it are
        // stored.
        if (field.isReference()) {
            mOf = std::to_string(number);
        } else {
            amount(field, static_cast<double>(number));
        }
    }
    void text(const Field&, std::string_view name) override { mOf = name; }
    // If a name comes twice, the later amount replaces the earlier one.
    void amount(const Field&, double amount) override { mAmounts[mOf] = amount; }

    /// What has become less since then: "6"; or nothing.
    std::optional<std::string> lessThan(const Amounts& before) const {
        // Goes through the earlier names only, so a name that is gone counts as fallen and a new
        // one does not: from {1: 5, 2: 3} to {1: 6} the answer is "2".
        for (const auto& [name, amount] : before.mAmounts) {
            const auto now = mAmounts.find(name);
            if (now == mAmounts.end() || now->second < amount) return name;
        }
        return std::nullopt;
    }
    std::string of(const std::string& name) const {
        const auto found = mAmounts.find(name);
        // A name that is gone reads as 0, so a complaint can still show a number for it.
        return engine::numberText(found == mAmounts.end() ? 0 : found->second);
    }

private:
    // Stays empty for a field that holds a plain number, which is then stored under the empty
    // name.
    std::string mOf;
    std::map<std::string, double> mAmounts;
};

/// How a mistake speaks of the neighbours of a row; ranks begin with the best.
struct Neighbours {
    const char* lower = "the row before";
    const char* higher = "the next row";
};

/// Of two neighbours that fall, the one is wrong without which the others rise.
void checkRise(Content& content, const AnyTable& table, const std::vector<const void*>& rows,
               const Neighbours& names = {}) {
    for (const Field& rising : table.form().fields()) {
        if (!rising.isRising) continue;
        std::vector<Amounts> steps;
        // The steps stand in the same order as the rows, so one index serves both.
        for (const void* row : rows) steps.emplace_back(row, rising);
        const auto rises = [&](std::size_t from, std::size_t to) {
            return !steps[to].lessThan(steps[from]);
        };
        for (std::size_t at = 1; at < steps.size(); ++at) {
            const auto less = steps[at].lessThan(steps[at - 1]);
            if (!less) continue;
            // In 10, 20, 5, 30 the 5 is blamed, because 20 to 30 rises without it. In 10, 50, 20,
            // 30 the 50 is blamed, because 50 to 30 still falls while 10 to 20 rises. At the end
            // of the list only the row two before can speak against the later row; with just two
            // rows the earlier one is blamed.
            const bool isLaterWrong = at + 1 < steps.size() && rises(at - 1, at + 1);
            const bool isWrong = isLaterWrong || (at > 1 && !rises(at - 2, at));
            // A plain number has the empty name, and the message then leaves out the "for" part.
            const std::string of = less->empty() ? "" : " for " + *less;
            const std::string before = steps[at - 1].of(*less), now = steps[at].of(*less);
            const std::string field(rising.name);
            if (isWrong) {
                content.complain(rows[at],
                                 {field, "at least " + before + of + ", as " + names.lower + " has",
                                  "it is " + now});
            } else {
                content.complain(rows[at - 1],
                                 {field, "at most " + now + of + ", as " + names.higher + " has",
                                  "it is " + before});
            }
        }
    }
}

/// The steps of a table, apart for each thing that has steps of its own.
void checkStepsOf(Content& content, const AnyTable& table) {
    const Steps& steps = table.form().steps();
    if (steps.field.empty()) return;
    std::map<std::string, std::map<std::int64_t, const void*>> groups;
    for (const auto& row : table.rows()) {
        const Field* const each = table.form().find(steps.each);
        const std::string group = steps.each.empty() ? "" : each->value(row.get()).text();
        // The inner map sorts the rows by their number, whatever their order in the table. Of two
        // rows with the same number the later one stays; checkSteps is what tells of the double.
        groups[group][table.form().find(steps.field)->value(row.get()).whole()] = row.get();
    }
    for (const auto& [_, group] : groups) {
        std::vector<const void*> rows;
        for (const auto& [_, row] : group) rows.push_back(row);
        checkRise(content, table, rows);
    }
}

/// The levels of things whose ids begin alike: of a body slot, after profession and slot, or of a
/// skill.
template <class Row>
void checkLevels(Content& content, const Table<Row, int>& table, const auto& thingOf) {
    std::map<std::string, std::vector<const void*>> things;
    // Rows keep the order of byId within their thing, and checkRise takes that order as the rising
    // one.
    for (const Row* row : table.byId()) things[thingOf(std::to_string(row->id))].push_back(row);
    for (const auto& [_, rows] : things) checkRise(content, table, rows);
}

/// A higher level has room for no less, and a better place is paid no worse.
void checkBandsRise(Content& content) {
    const auto rowsOf = [](const AnyTable& table) {
        std::vector<const void*> rows;
        for (const auto& row : table.rows()) rows.push_back(row.get());
        return rows;
    };
    const Tables& tables = content.tables;
    checkRise(content, tables.TB_bag, rowsOf(tables.TB_bag));
    for (const AnyTable* ranks : std::initializer_list<const AnyTable*>{&tables.TB_arena_ereward,
                                                                        &tables.TB_arena_hreward}) {
        std::vector<const void*> places = rowsOf(*ranks);
        // Rewards are compared from the last row to the first, so that the first has to pay the
        // most. The names of the neighbours are swapped to match, since they speak of the order in
        // the table.
        std::ranges::reverse(places);
        checkRise(content, *ranks, places, {"the next row", "the row before"});
    }
}

bool comesBack(const Tables& tables, const AdvanceRow& first) {
    std::set<int> met;
    const AdvanceRow* step = &first;
    // The ids met are kept because the chain can run into a circle without `first`: from 1 to 2 to
    // 3 and back to 2 it stops when 2 comes again, and the answer is false. A chain that simply
    // ends leaves `step` null.
    while (step != nullptr && step->advanced_id != first.id && met.insert(step->id).second)
        step = tables.TB_advance.find(step->advanced_id);
    return step != nullptr && step->advanced_id == first.id;
}

/// Pieces that become each other are worn alike, and each is better than the last.
void checkLines(Content& content) {
    const Tables& tables = content.tables;
    std::set<int> goals;
    for (const AdvanceRow& row : tables.TB_advance) {
        // In every circle one step leads back.
        content.expect(row.advanced_id > row.id || !comesBack(tables, row), row, "advanced_id",
                       "a piece that never becomes this one again", "it does");
        goals.insert(row.advanced_id);
    }
    const auto isLikeness = [](const EquipmentRow& a, const EquipmentRow& b) {
        return a.dress_location == b.dress_location && a.profession == b.profession;
    };
    for (const EquipmentRow* first : tables.TB_equipment.byId()) {
        // Lines begin only at pieces that no other becomes, since the rest are reached from there.
        // This needs all goals gathered beforehand. A closed circle has no such beginning and gets
        // only the complaint above.
        if (goals.contains(first->id)) continue;
        std::vector<const EquipmentRow*> line{first};
        while (const AdvanceRow* step = tables.TB_advance.find(line.back()->id)) {
            const EquipmentRow* next = tables.TB_equipment.find(step->advanced_id);
            // A piece that already stands in the line would make this loop endless.
            if (next == nullptr || std::ranges::count(line, next) > 0) break;
            const AdvanceRow* after = tables.TB_advance.find(next->id);
            const EquipmentRow* last =
                after ? tables.TB_equipment.find(after->advanced_id) : nullptr;
            // When the next piece does not fit, the one after it decides who is blamed. If that
            // one fits again, the piece between is the odd one; otherwise the step itself leads to
            // the wrong piece. Either way the line ends here, and only its fitting part is
            // compared below.
            if (isLikeness(*line.back(), *next)) {
                line.push_back(next);
            } else if (last != nullptr && isLikeness(*line.back(), *last)) {
                content.expect(
                    false, *next, "dress_location",
                    "the place and profession of " + line.back()->name + ", which becomes it",
                    "it is for another");
                break;
            } else {
                content.expect(false, *step, "advanced_id",
                               "a piece for the same place and profession",
                               next->name + " is for another");
                break;
            }
        }
        checkRise(content, tables.TB_equipment, {line.begin(), line.end()});
    }
}

}  // namespace

void checkRises(Content& content) {
    for (const AnyTable* table : content.tables.all()) checkStepsOf(content, *table);
    // The first two digits name the slot, so 1215 belongs to "12". For skills the last two digits
    // are the level instead, so 30107 belongs to "301".
    const auto slot = [](const std::string& id) { return id.substr(0, 2); };
    checkLevels(content, content.tables.TB_qianghua, slot);
    checkLevels(content, content.tables.TB_jinglian, slot);
    checkLevels(content, content.tables.TB_skill_lev,
                [](const std::string& id) { return id.substr(0, id.size() - 2); });
    checkBandsRise(content);
    checkLines(content);
}

}  // namespace game
