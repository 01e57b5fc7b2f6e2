#pragma once

#include <functional>
#include <map>
#include <string>

#include "src/ui/team/TeamPages.h"

namespace game {

struct TeamdataRow;

/// The team dungeons as pictures, four to a page, in a layout that holds the piece `teamCopies`.
/// One of them is framed, and those above the player's level are dark.
class TeamCopies {
public:
    /// `label` names the text that counts the pages. Without `tapped` they take no touches.
    TeamCopies(const engine::Widget& root, const std::string& label,
               const std::function<void(const TeamdataRow&)>& tapped = {});

    /// Frames that one alone and turns to its page.
    void select(int copyId);

private:
    engine::PageView& mView;
    TeamPages mPages;
    std::map<int, engine::Widget*> mFrames;
};

}  // namespace game
