#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Node.h"
#include "src/base/NodeHelpers.h"

namespace game {

/// A piece of the heads-up display with a layout of its own. Unlike a screen it is on no stack and
/// takes only the touches that fall on its buttons. Its subscriptions and pending answers end when
/// it leaves the scene.
class HudPanel : public engine::Node {
public:
    explicit HudPanel(const std::string& layout);

    /// The layout's widget of that name and kind. A layout without it is an error.
    template <class T = engine::Widget>
    T* widget(std::string_view name) const {
        return partOf<T>(root, name);
    }

protected:
    void onExit() override;
    /// A scene may be replaced before it has entered, and then nothing exits.
    void onCleanup() override { onExit(); }

    engine::Widget* const root;
};

}  // namespace game
