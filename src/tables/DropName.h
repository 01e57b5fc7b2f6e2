#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

class Reader;
class Tables;

/// How a dropped thing is called: parts joined by "..", each one of
///
///     value                       the number or count of the drop
///     "金币"                      a fixed text
///     TB_propsItem[key].name      the name in that table's row of the drop
///
/// It is read when the tables load; nothing else is understood, and nothing in it is ever run.
class DropName {
public:
    bool isEmpty() const { return mParts.empty(); }
    /// The name of a drop with this value, whose row has the key `key`.
    std::string compose(const Tables& tables, double value, int key) const;
    /// The tables that it takes names from.
    std::vector<std::string> tables() const;

    friend void readValue(Reader& reader, DropName& name);

private:
    enum class Kind { Value, Text, RowName };
    struct Part {
        Kind kind;
        /// The fixed text, or the table.
        std::string text;
    };

    std::vector<Part> mParts;
};

void readValue(Reader& reader, DropName& name);

}  // namespace game
