#pragma once

#include <functional>

#include "engine/scene/Node.h"

namespace game {

/// The large figures of both professions on the screens where a role is chosen or made. They load
/// in the background, one after the other; one of them is shown at a time.
class RoleFigures : public engine::Owner {
public:
    static constexpr int Count = 2;

    /// Places the figures into `panel` where its child "role" stands, and calls `done` after the
    /// last. Whoever is shown has the child "shadow" below him.
    void load(engine::Node* panel, std::function<void()> done);
    /// 0 shows none.
    void show(int profession);

private:
    void loadNext(int profession, std::function<void()> done);

    engine::Weak<engine::Node> mPanel;
};

}  // namespace game
