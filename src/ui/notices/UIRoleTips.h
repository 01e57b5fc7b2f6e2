#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/widget/Widget.h"
#include "src/base/Tips.h"

namespace game {

/// A stack of floating notices. A new line starts at the base and pushes the older ones up; each
/// waits, rises and fades. At most four are shown. A refusal, whose last word is red, stays longer
/// when it is said again instead of coming twice.
class UIRoleTips : public engine::Node {
public:
    /// Narrow lines without a frame that wrap, for what was picked up, each piece with a line of
    /// its own. There is no way back.
    void setObtainItemMode() { mIsObtainItemMode = true; }
    void setRoleTips(const std::vector<TipLine>& notice, double seconds);
    /// Unseen lines wait until they can be read.
    void setWaiting(bool isWaiting);
    /// From the base to where the oldest line began to rise.
    float height() const;

protected:
    void onEnter() override;

private:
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
    void stay(const Line& line, double seconds);
    void drop(engine::Node* node);

    /// Kept as the model of all lines, so that none has to be read in the middle of a fight.
    std::shared_ptr<engine::Widget> mCell;
    std::deque<Line> tipsCellTable;
    bool mIsObtainItemMode = false;
};

}  // namespace game
