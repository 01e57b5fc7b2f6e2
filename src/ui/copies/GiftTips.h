#pragma once

#include <deque>

#include "engine/scene/Node.h"
#include "src/base/Tips.h"

namespace game {

struct Settlement;

/// Names what a first clearing and three stars have brought, in lines that push each other up and
/// then float away. No more than four are seen at once.
class GiftTips : public engine::Node {
public:
    explicit GiftTips(const Settlement& result);

private:
    void showTip(const TipLine& line, float size);

    /// The oldest first.
    std::deque<engine::Weak<engine::Node>> mTips;
};

}  // namespace game
