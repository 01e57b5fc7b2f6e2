/*
 * Reads the movements of the figures once, in the constructor, and answers later questions from
 * that map. A rule that doesn't hold goes through expect, which puts table and row in front of the
 * text and hands it to complain.
 */
#include "src/tables/check/Content.h"

#include <algorithm>

#include "engine/data/Json.h"
#include "src/base/NumberHelpers.h"

namespace game {

Content::Content(const engine::Files& package) : files(package), tables(package) {
    const auto listing = engine::readJson(files.read("res/armatures.json"));
    // Without a readable listing mFigures stays empty, and each question for a movement is
    // answered with null or false.
    if (!listing) return;
    for (const auto& [_, figure] : listing->entries()) {
        // Entries with the same id share one map, so their movements are merged.
        auto& movements = mFigures[figure["id"].text()];
        for (const auto& [name, made] : figure["movements"].entries()) {
            Movement& movement = movements[name.text()];
            movement.frames = whole(made["frames"]);
            for (const auto& [_, event] : made["events"].entries()) {
                if (event[2].text() == "movestart") movement.starts.insert(event[1].text());
            }
        }
    }
}

const Content::Movement* Content::movement(const std::string& figure,
                                           const std::string& name) const {
    // Uses find because the map is const and a question must not add a figure. The pointer that is
    // returned leads into mFigures.
    const auto movements = mFigures.find(figure);
    if (movements == mFigures.end()) return nullptr;
    const auto found = movements->second.find(name);
    return found == movements->second.end() ? nullptr : &found->second;
}

bool Content::anyFigureCan(const std::string& movement) const {
    return std::ranges::any_of(
        mFigures, [&](const auto& figure) { return figure.second.contains(movement); });
}

void Content::expect(bool holds, std::string_view table, const engine::Key& row,
                     std::string_view what) {
    if (!holds) complain(std::string(table) + ", row " + row.text() + ": " + std::string(what));
}

}  // namespace game
