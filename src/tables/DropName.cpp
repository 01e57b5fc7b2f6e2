/*
 * Reads the written form of a drop's name into parts once, and later joins these parts into the
 * name of a particular drop. `readValue` fills the list in written order; `compose` walks it and
 * looks up row names in the tables at that time, while `tables` lists which tables it will need.
 */
#include "src/tables/DropName.h"

#include "engine/base/Errors.h"
#include "engine/base/Parsing.h"
#include "src/tables/Reader.h"
#include "src/tables/Tables.h"

namespace game {

using engine::trimmed;

std::string DropName::compose(const Tables& tables, double value, int key) const {
    std::string name;
    for (const Part& part : mParts) {
        if (part.kind == Kind::Value) {
            name += engine::numberText(value);
        } else if (part.kind == Kind::Text) {
            name += part.text;
        } else {
            name += tables.related(part.text).value(key, "name").text();
        }
    }
    return name;
}

std::vector<std::string> DropName::tables() const {
    std::vector<std::string> names;
    for (const Part& part : mParts) {
        if (part.kind == Kind::RowName) names.push_back(part.text);
    }
    return names;
}

void readValue(Reader& reader, DropName& name) {
    constexpr std::string_view rowName = "[key].name";
    const std::string written = reader.text();
    // `rest` and the parts are views into `written`, which has to outlive the loop.
    std::string_view rest = trimmed(written);
    while (!rest.empty()) {
        // A fixed text may hold dots itself.
        const std::size_t textEnd = rest.front() == '"' ? rest.find('"', 1) : 0;
        const std::size_t dots =
            textEnd == std::string_view::npos ? textEnd : rest.find("..", textEnd);
        const std::string_view part = trimmed(rest.substr(0, dots));
        if (part == "value") {
            name.mParts.push_back({DropName::Kind::Value, {}});
        } else if (part.size() >= 2 && part.front() == '"' && part.back() == '"') {
            name.mParts.push_back(
                {DropName::Kind::Text, std::string(part.substr(1, part.size() - 2))});
        } else if (part.starts_with("TB_") && part.ends_with(rowName)) {
            // Keeps what stands before the suffix: TB_propsItem[key].name is stored as
            // TB_propsItem.
            name.mParts.push_back({DropName::Kind::RowName,
                                   std::string(part.substr(0, part.size() - rowName.size()))});
        } else {
            return reader.expected(
                "expected value, a \"text\" or TB_...[key].name, with .. between them; found " +
                std::string(part));
        }
        rest = dots == std::string_view::npos ? std::string_view() : trimmed(rest.substr(dots + 2));
    }
}

}  // namespace game
