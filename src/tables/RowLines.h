#pragma once

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

namespace game {

/// Where the rows of the tables and their fields are written, for whoever tells designers what is
/// wrong with them.
class RowLines {
public:
    struct Row {
        /// "data/TB_sound.txt"
        std::string path;
        std::string key;
        int line = 0;
        /// The row that it is like, if any.
        const Row* model = nullptr;
        /// By field; those that came with `like` stand further up, in the row that wrote them.
        std::map<std::string, int, std::less<>> fields{};
        /// What the row itself has written over several lines.
        std::map<std::string, std::string, std::less<>> longValues{};

        /// Where `field` is written; 0 when it is left out.
        int lineOf(std::string_view field) const;
        /// "data/TB_sound.txt, line 7, row 26030001" for where `field` is written, or where the row
        /// begins when it has that from another row or left it out. Of a value over several lines
        /// it is the one with an id or a tile that `wrong` speaks of.
        std::string place(std::string_view field, std::string_view wrong = {}) const;
        /// The row in which `field` has become what it is: this one, or the one that it is like.
        const Row& origin(std::string_view field) const;
    };

    /// Notes a new row of a table, with the fields that it takes over from `model`, if any.
    Row& add(const void* row, Row place, const void* model);
    /// Nothing for what is no row of a table.
    const Row* find(const void* row) const;

private:
    std::unordered_map<const void*, Row> mRows;
};

}  // namespace game
