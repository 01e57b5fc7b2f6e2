#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "src/tables/Form.h"
#include "src/tables/Mistake.h"

namespace game {

class AnyTable;
class Tables;

/// A field that names something which is not there.
struct LooseEnd {
    const void* row;
    /// Of the row's own field, also when the name stands somewhere inside it.
    Mistake mistake;
    /// The other places that name the same: rows and their fields.
    std::vector<std::pair<const void*, std::string>> others{};
};

/// Finds ids in rows that no table has. Numbers up to 0 and the empty text name nothing and are
/// always right, and so is the hero among people, "-1".
class ReferenceCheck {
public:
    /// Whose references count: a client does without what only servers read.
    enum class For { client, everybody };
    explicit ReferenceCheck(const Tables& tables, For whom = For::everybody)
        : mTables(tables), mFor(whom) {}

    /// Every id in `table` that leads nowhere, with the first row that names it.
    /// With `into`, only the ids that may be rows of the table of that name.
    std::vector<LooseEnd> missingRows(const AnyTable& table, std::string_view into = {});

private:
    class Finder;
    bool has(std::string_view target, const engine::Key& id);
    /// All that a field may name there.
    std::vector<std::string> idsOf(std::string_view target) const;

    const Tables& mTables;
    const For mFor;
    /// The values of fields that are referred to and are not the key, such as TB_attribute.key.
    std::map<std::string_view, std::set<std::string>> mValues;
};

/// Shows every reference of the rows of `table` to `to`, after `begin` has been told the row and
/// which of its fields comes.
void visitReferences(const AnyTable& table, References& to,
                     const std::function<void(const void* row, const Field& field)>& begin);

}  // namespace game
