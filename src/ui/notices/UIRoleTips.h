#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "src/base/Tips.h"

namespace game {

/// A stack of floating notices. A new line starts at the base and pushes the older ones up; each
/// waits, rises and fades. Four are kept, of which two are shown and the others wait for their
/// turn. What is said again while it is there stays longer instead of coming twice.
class UIRoleTips : public engine::Node {
public:
    /// Narrow lines without a frame that wrap, for what was picked up. There is no way back. All
    /// four are shown, and each piece has a line of its own.
    void setObtainItemMode() { mIsObtainItemMode = true; }
    void setRoleTips(const std::vector<TipLine>& notice, double seconds);

private:
    struct Notice {
        std::vector<TipLine> runs;
        double seconds;
        std::string words() const;
    };
    struct Line {
        std::shared_ptr<engine::Node> node;
        /// What carries the text and moves.
        engine::Node* frame = nullptr;
        /// How far it pushes the older lines up.
        float room = 0;
        /// Of the frame, before it rises.
        float restY = 0;
        std::string words{};
    };
    Line makeLine(const std::vector<TipLine>& notice) const;
    void show(const Notice& notice);
    void stay(const Line& line, double seconds);
    void drop(engine::Node* node);

    std::deque<Line> tipsCellTable;
    std::deque<Notice> mWaiting;
    bool mIsObtainItemMode = false;
};

}  // namespace game
