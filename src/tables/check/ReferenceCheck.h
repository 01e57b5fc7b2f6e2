#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "src/tables/Form.h"

namespace game {

class AnyTable;
class Tables;

/// Finds ids in rows that no table has. 0, -1 and the empty text name nothing and are always right.
class ReferenceCheck {
public:
    explicit ReferenceCheck(const Tables& tables) : mTables(tables) {}

    /// A line for every id in `table` that leads nowhere, with the first row that names it:
    /// "TB_npc, row 11000001, armature: ...".
    /// With `into`, only the ids that may be rows of the table of that name.
    std::vector<std::string> missingRows(const AnyTable& table, std::string_view into = {});

private:
    class Finder;
    bool has(std::string_view target, const engine::Key& id);

    const Tables& mTables;
    /// The values of fields that are referred to and are not the key, such as TB_attribute.key.
    std::map<std::string_view, std::set<std::string>> mValues;
};

/// Shows every reference of the rows of `table` to `to`, after `begin` has been told the row's key.
void visitReferences(const AnyTable& table, References& to,
                     const std::function<void(const std::string& key)>& begin);

}  // namespace game
