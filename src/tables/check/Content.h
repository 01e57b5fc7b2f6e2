#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/file/Files.h"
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

    explicit Content(const engine::Files& package);

    const engine::Files& files;
    const Tables tables;

    /// That movement of the figure called so inside its file; none when it can't do that.
    const Movement* movement(const std::string& figure, const std::string& name) const;
    bool anyFigureCan(const std::string& movement) const;

    /// Unless it `holds`, notes "TB_VIP, row 3: what", once.
    void expect(bool holds, std::string_view table, const engine::Key& row, std::string_view what);
    /// A mistake that says itself where it is.
    void complain(std::string mistake) { mMistakes.push_back(std::move(mistake)); }
    const std::vector<std::string>& mistakes() const { return mMistakes; }

private:
    std::map<std::string, std::map<std::string, Movement>> mFigures;
    std::vector<std::string> mMistakes;
};

}  // namespace game
