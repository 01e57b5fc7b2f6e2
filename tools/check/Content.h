#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/file/Files.h"
#include "src/tables/Mistake.h"
#include "src/tables/RowLines.h"
#include "src/tables/Tables.h"

namespace game {

/// A package while it is checked: its tables and files, what its figures can do, and the mistakes
/// that were found so far. Every subject of the check is a function that is handed this.
class Content {
public:
    struct Movement {
        int frames = 0;
        bool loops = false;
        /// The frames of each event, such as "movestart"; "addbuff=1" counts as "addbuff".
        std::map<std::string, std::set<int>> events;

        /// The first that has it.
        std::optional<int> frameOf(const std::string& event) const;
        bool hasEventAt(const std::string& event, int frame) const;
    };

    /// `lines` say where the rows of `tables` are written.
    Content(const engine::Files& package, const Tables& tables, const RowLines& lines);

    const engine::Files& files;
    const Tables& tables;

    /// That movement of the figure called so inside its file; none when it can't do that.
    const Movement* movement(const std::string& figure, const std::string& name) const;
    /// Whether it is in that file; of a file that is missing nothing more is asked.
    bool hasFigure(const std::string& file, const std::string& figure) const {
        return !files.exists(file) || mPlaces.contains({file, figure});
    }
    bool anyFigureCan(const std::string& movement) const;
    /// What the frames of figures give and take, each id with the line that names it first.
    const std::map<std::string, std::string>& buffsOfFrames() const { return mBuffsOfFrames; }

    /// Unless it `holds`, notes what would be right there and what is wrong, once:
    ///
    ///     content.expect(row.price > 0, row, "price", "a price", "it costs nothing");
    ///     data/TB_shop.txt, line 9, row 5, price: expected a price, but it costs nothing
    ///
    /// `row` is one of `tables`, `field` the field to be mended; empty for the whole row.
    template <class Row>
    void expect(bool holds, const Row& row, std::string_view field, std::string_view right,
                std::string_view wrong) {
        static_assert(!std::is_pointer_v<Row>, "the row itself");
        if (!holds) complain(&row, {std::string(field), std::string(right), std::string(wrong)});
    }
    /// The same for a whole table or file: "data/TB_VIP.txt".
    void expectOf(std::string_view path, bool holds, std::string_view right,
                  std::string_view wrong);

    /// The same for those who know their row by its address alone.
    void complain(const void* row, const Mistake& mistake);

    /// Whether the row or one that it is like has a line for that field.
    bool isWritten(const void* row, std::string_view field) const;
    /// Whether the row has that line itself.
    bool isOwn(const void* row, std::string_view field) const;
    /// What "there is no" for many rows of a table stands there once, with their number.
    std::vector<std::string> mistakes() const;

private:
    struct Told {
        std::string text;
        std::set<const RowLines::Row*> rows;
    };

    /// Those of rows that others are like, which would repeat them.
    std::set<std::pair<const RowLines::Row*, std::string>> mOrigins;

    const RowLines& mLines;
    std::map<std::string, std::map<std::string, Movement>> mFigures;
    std::map<std::string, std::string> mBuffsOfFrames;
    /// Each figure behind its file.
    std::set<std::pair<std::string, std::string>> mPlaces;
    std::vector<Told> mTold;
    /// By table and what is missing there: its place among the `mTold`.
    std::map<std::string, std::size_t> mMissing;
};

}  // namespace game
