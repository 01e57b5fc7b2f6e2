#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Services.h"
#include "tables/Rows.h"

namespace engine {
class Files;
}

namespace game {

/// The designers' tables: every rule and every piece of content that can be tuned without a
/// programmer. Each table stands under its own name, with typed, constant rows:
///
///     const SkilldataRow* skill = the<Tables>().TB_skilldata.find("1101");
///
/// They are read once, after resources have been updated, and never change afterwards. What fields
/// they have is written in `forms/`; what stands in them, in the folder `data/`.
class Tables : public AllTables {
public:
    /// Reads all tables of the process-wide files.
    Tables();
    /// Reads all tables of `files`. A downloaded table with a mistake, or with an id that no table
    /// has, is refused whole: the packaged one stays in force, and the console says why.
    explicit Tables(const engine::Files& files);
    /// Proofreads all tables of `files`, for those who check what designers wrote.
    Tables(const engine::Files& files, RowLines& lines, std::vector<std::string>& mistakes);

    /// The table called `name`, or nothing.
    const AnyTable* find(std::string_view name) const;
    /// The table that a drop names. Stops the call when there is none.
    const AnyTable& related(std::string_view name) const;
};

/// The items that a role of this profession gets, in their order.
std::vector<ItemCount> itemsFor(int profession, const std::vector<ProfessionItem>& items);

/// Whether a role of this profession and level can find the gift in its box.
bool isGiftFor(const GiftRow& gift, int profession, int level);

}  // namespace game
