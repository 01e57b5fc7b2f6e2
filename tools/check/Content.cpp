/*
 * Reads from the armature listing what figures can do, and collects the complaints of all checks.
 * Each complaint about a row goes through complain, which traces it to the row where the value is
 * written, drops repeats and folds those about the same missing thing into one. The texts are kept
 * in the order in which they were found, and mistakes() only adds the numbers.
 */
#include "tools/check/Content.h"

#include <algorithm>
#include <sstream>

#include "engine/base/Errors.h"
#include "engine/data/Json.h"
#include "src/base/NumberHelpers.h"

namespace game {
namespace {

std::string told(std::string_view place, const Mistake& mistake) {
    return std::string(place) + (mistake.field.empty() ? ": " : ", ") + mistake.text();
}

}  // namespace

std::optional<int> Content::Movement::frameOf(const std::string& event) const {
    const auto found = events.find(event);
    // The frames are sorted, so the beginning is the earliest. The set is never empty, because an
    // event is entered together with its frame.
    return found == events.end() ? std::nullopt : std::optional(*found->second.begin());
}

bool Content::Movement::hasEventAt(const std::string& event, int frame) const {
    return events.contains(event) && events.at(event).contains(frame);
}

// Keeps references to all three arguments, which must outlive it.
Content::Content(const engine::Files& package, const Tables& tables, const RowLines& lines)
    : files(package), tables(tables), mLines(lines) {
    const auto listing = engine::readJson(files.read("res/armatures.json"));
    // Without a listing no figure is known, and movement() gives null for whatever is asked.
    if (!listing) return;
    for (const auto& [_, figure] : listing->entries()) {
        // Stored with the folder in front, as hasFigure() compares it with whole paths.
        mPlaces.emplace("res/" + figure["file"].text(), figure["id"].text());
        auto& movements = mFigures[figure["id"].text()];
        for (const auto& [name, made] : figure["movements"].entries()) {
            Movement& movement = movements[name.text()];
            movement.frames = whole(made["frames"]);
            movement.loops = made["loop"].flag();
            for (const auto& [_, event] : made["events"].entries()) {
                // One entry may hold several events: "movestart_addbuff=1" enters movestart and
                // addbuff at the same frame, and the 1 goes to the buffs.
                std::istringstream pieces(event[2].text());
                for (std::string piece; std::getline(pieces, piece, '_');) {
                    const std::size_t equals = piece.find('=');
                    const std::string word = piece.substr(0, equals);
                    movement.events[word].insert(whole(event[1]));
                    // emplace leaves an id that is already there alone, so the line that named it
                    // first stays.
                    if (equals != std::string::npos && word.ends_with("buff"))
                        mBuffsOfFrames.emplace(piece.substr(equals + 1), event[3].text());
                }
            }
        }
    }
}

const Content::Movement* Content::movement(const std::string& figure,
                                           const std::string& name) const {
    const auto movements = mFigures.find(figure);
    if (movements == mFigures.end()) return nullptr;
    const auto found = movements->second.find(name);
    return found == movements->second.end() ? nullptr : &found->second;
}

bool Content::anyFigureCan(const std::string& movement) const {
    return std::ranges::any_of(
        mFigures, [&](const auto& figure) { return figure.second.contains(movement); });
}

void Content::complain(const void* row, const Mistake& mistake) {
    const RowLines::Row* const place = mLines.find(row);
    if (place == nullptr) throw engine::Error("the check speaks of a row that no table has");
    // Whoever mends a row mends those that are like it.
    const RowLines::Row* const origin = &place->origin(mistake.field);
    // Rows that take the value over from one origin would all say the same, so only the first gets
    // past here.
    if (!mOrigins.insert({origin, mistake.text()}).second) return;
    if (mistake.wrong.starts_with("there is no ")) {
        const auto [first, isNew] =
            mMissing.try_emplace(place->path + mistake.right + mistake.wrong, mTold.size());
        if (!isNew) {
            mTold[first->second].rows.insert(origin);
            return;
        }
    }
    mTold.push_back({told(place->place(mistake.field, mistake.wrong), mistake), {origin}});
}

bool Content::isWritten(const void* row, std::string_view field) const {
    const RowLines::Row* const place = mLines.find(row);
    return place != nullptr && place->lineOf(field) > 0;
}

bool Content::isOwn(const void* row, std::string_view field) const {
    const RowLines::Row* const place = mLines.find(row);
    // A line above the row's own start was written for a row that it is like.
    return place != nullptr && place->lineOf(field) >= place->line;
}

void Content::expectOf(std::string_view path, bool holds, std::string_view right,
                       std::string_view wrong) {
    if (holds) return;
    const std::string text = told(path, {"", std::string(right), std::string(wrong)});
    // There is no row to tell repeats by, so the text itself is compared.
    if (std::ranges::count(mTold, text, &Told::text) == 0) mTold.push_back({text, {}});
}

std::vector<std::string> Content::mistakes() const {
    std::vector<std::string> texts;
    // The text already names the first row, so three rows give andMore(2). Complaints about a
    // whole table have no rows, and taking 1 from 0 would wrap around.
    for (const auto& [text, rows] : mTold)
        texts.push_back(text + andMore(rows.empty() ? 0 : rows.size() - 1));
    return texts;
}

}  // namespace game
