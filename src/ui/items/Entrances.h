#pragma once

namespace game {

// Places that a way to obtain leads to and that open only once the server has answered. Their
// features lend these in `GameMain`.

class EliteEntrance {
public:
    virtual ~EliteEntrance() = default;
    /// Asks for the elite copies; their screen will open on that level.
    virtual void goToEliteLevel(int levelId) = 0;
};

class MallEntrance {
public:
    virtual ~MallEntrance() = default;
    /// Asks for the goods; the mall opens with the answer.
    virtual void sendGetGoods() = 0;
};

}  // namespace game
