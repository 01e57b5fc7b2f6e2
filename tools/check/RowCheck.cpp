/*
 * Checks that the rows of a table are complete and agree with each other. For every table it asks
 * for rows, for counted steps without gap or double and for texts that no other row repeats, as
 * far as the table's form calls for it. Certain tables are then checked for bands that join and
 * for slots that have every level. Findings go to the shared Content, and a check carries on after
 * one.
 */
#include "src/tables/Form.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// A gap or a number that stands twice is told at the row where it shows.
void checkSteps(Content& content, const AnyTable& table) {
    const Steps& steps = table.form().steps();
    // An empty table has no steps to compare; checkRows already complains of it unless its form
    // allows that.
    if (steps.field.empty() || table.size() == 0) return;
    const Field& counted = *table.form().find(steps.field);
    const Field* const each = steps.each.empty() ? nullptr : table.form().find(steps.each);
    std::map<std::string, std::map<std::int64_t, const void*>> groups;
    const std::string end = steps.last > 0 ? " to " + std::to_string(steps.last) : " on";
    // A first step below zero leaves the range out of the message, and without a last step it
    // stays open: 1 and 10 read "from 1 to 10", 1 and 0 read "from 1 on".
    const std::string range = steps.first < 0 ? "" : " from " + std::to_string(steps.first) + end;
    const auto right = [&](const std::string& group) {
        return "every " + std::string(steps.field) + range + " once" +
               (each ? " for " + std::string(steps.each) + " " + group : "");
    };
    const auto complain = [&](const void* row, const std::string& group, const std::string& wrong) {
        content.complain(row, {std::string(steps.field), right(group), wrong});
    };
    for (const auto& row : table.rows()) {
        const std::int64_t number = counted.value(row.get()).whole();
        const std::string group = each ? each->value(row.get()).text() : "";
        // The map keeps the first row with a number, and the complaint goes to the later one.
        if (!groups[group].emplace(number, row.get()).second)
            complain(row.get(), group, std::to_string(number) + " stands twice");
    }
    for (const auto& [group, rows] : groups) {
        // Without a fixed first step a group may begin anywhere. Its rows are never empty, because
        // a group is made only when a row goes in.
        std::int64_t next = steps.first >= 0 ? steps.first : rows.begin()->first;
        for (const auto& [number, row] : rows) {
            // With 1, 2, 5 the row of 5 hears that 3 is missing, and counting goes on from 6, so a
            // wide gap is told once. As the numbers ascend, only the first of a group can lie
            // below `next`, namely when it is less than the first step.
            if (number != next)
                complain(row, group,
                         number > next ? std::to_string(next) + " is missing before it"
                                       : "it is " + std::to_string(number));
            next = number + 1;
        }
        // A missing end has no later row to show it, so the last row of the group is told: with 10
        // wanted and 8 reached, `next` is 9 and the message says 8.
        if (steps.last > 0 && next <= steps.last)
            complain(rows.rbegin()->second, group, "it ends with " + std::to_string(next - 1));
    }
}

/// Texts that were copied with a row and forgotten; the first of them says enough.
void checkOwnTexts(Content& content, const AnyTable& table) {
    // Shared by all fields, so a row is told once even if several of its texts are copies.
    std::set<const void*> told;
    for (const Field& field : table.form().fields()) {
        if (!field.isOwn) continue;
        std::map<std::string, const void*> texts;
        for (const auto& row : table.rows()) {
            const std::string text = field.value(row.get()).text();
            if (text.empty()) continue;
            const auto [first, isNew] = texts.emplace(text, row.get());
            // The row is marked as told only when its text is a repeat, because the second
            // condition is not evaluated for a new text.
            if (isNew || !told.insert(row.get()).second) continue;
            const std::string other = table.form().fields().front().value(first->second).text();
            content.complain(row.get(), {std::string(field.name), "words of its own",
                                         "row " + other + " says the same"});
        }
    }
}

/// Bands of ranks or levels follow each other, so that nobody falls between two or gets twice.
template <class Row, class Id>
void checkBands(Content& content, const Table<Row, Id>& table, const char* field,
                const auto& bandOf) {
    // Sorted by where the bands begin. Two bands may begin alike, and a multimap keeps both, so
    // that the second shows up as an overlap.
    std::multimap<int, const Row*> bands;
    for (const Row& row : table) bands.emplace(bandOf(row).first, &row);
    int next = 1;
    for (const auto& [first, row] : bands) {
        const int last = bandOf(*row).second;
        // After 1 to 10 and 11 to 20 a band from 15 is expected to begin with 21. A gap fails the
        // same way, and the first band has to begin with 1.
        if (first != next) {
            content.expect(false, *row, field,
                           "to begin with " + std::to_string(next) + ", where the row before ends",
                           "it begins with " + std::to_string(first));
        } else {
            content.expect(last >= first, *row, field,
                           "to end with " + std::to_string(first) + " or more",
                           "it ends with " + std::to_string(last));
        }
        // Counting goes on from the end that this band really has, so later bands are measured
        // against it and not against the one expected.
        next = last + 1;
    }
}

/// Ids made of a profession, a body slot and a level: a slot has every level up to its last.
template <class Row>
void checkSlots(Content& content, const Table<Row, int>& table) {
    constexpr std::size_t SlotDigits = 2;
    std::map<std::string, std::map<std::int64_t, const Row*>> slots;
    for (const Row& row : table) {
        const std::string id = std::to_string(row.id);
        // The id 1215 is level 15 of slot "12"; the inner map puts the levels in order of number,
        // not of text.
        slots[id.substr(0, SlotDigits)][engine::Key(id.substr(SlotDigits)).whole()] = &row;
    }
    for (const auto& [slot, levels] : slots) {
        std::int64_t last = 0;
        for (const auto& [level, row] : levels) {
            // Levels begin with 1. With 1, 2, 4 the row of level 4 is told that 3 is missing, and
            // the check goes on from 4.
            content.expect(level == last + 1, *row, "id", "every level of a slot",
                           slot + std::to_string(last + 1) + " is missing before it");
            last = level;
        }
    }
}

void checkRanks(Content& content) {
    const auto ranks = [](const auto& row) { return std::pair(row.minRank, row.maxRank); };
    const Tables& t = content.tables;
    checkBands(content, t.TB_arena_ereward, "minRank", ranks);
    checkBands(content, t.TB_arena_hreward, "minRank", ranks);
    checkBands(content, t.TB_arena_random, "minRank", ranks);
    // This table keeps its band in one key with a first and a last, so it needs its own way to
    // read the pair.
    checkBands(content, t.TB_maze_reward, "key",
               [](const MazeRewardRow& row) { return std::pair(row.key.first, row.key.last); });
    checkBands(content, t.TB_bag, "b_level",
               [](const BagRow& row) { return std::pair(row.b_level, row.e_level); });
}

}  // namespace

void checkRows(Content& content) {
    for (const AnyTable* table : content.tables.all()) {
        content.expectOf(table->path(), table->size() > 0 || table->form().mayBeEmpty(), "rows",
                         "there are none");
    }
    for (const AnyTable* table : content.tables.all()) {
        checkSteps(content, *table);
        checkOwnTexts(content, *table);
    }
    checkRanks(content);
    checkSlots(content, content.tables.TB_qianghua);
    checkSlots(content, content.tables.TB_jinglian);
}

}  // namespace game
