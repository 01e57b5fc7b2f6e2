#pragma once

#include <functional>
#include <string>

#include "src/base/NodeHelpers.h"

namespace game {

/// What the four tabs of the smithy work on: their common layout, and the anvil on its left, where
/// a piece is hammered and from where it flies to the bag. Work that has begun ends also when its
/// tab is hidden by then.
class Workbench {
public:
    struct Work {
        /// Where the piece is shown.
        engine::Widget* piece = nullptr;
        bool isAutomatic = false;
        bool isGood = true;
        /// When it can be seen how it has turned out, and when the fire has calmed down again.
        std::function<void()> atResult{};
        std::function<void()> atEnd{};
    };

    /// Lights the fire.
    explicit Workbench(engine::Widget& layout);

    template <class T = engine::Widget>
    T* widget(std::string_view name) const {
        return partOf<T>(&root, name);
    }
    /// "CheckBox" and 3 name "CheckBox3".
    template <class T = engine::Widget>
    T* widget(const std::string& prefix, int number) const {
        return widget<T>(prefix + std::to_string(number));
    }
    void whenTapped(std::string_view name, std::function<void()> tapped) const;
    /// Touchable and bright, or neither.
    void setOn(std::initializer_list<std::string_view> buttons, bool isOn) const;

    void play(const Work& work) const;
    /// A copy of `icon` rests a moment and then flies to the lower left corner.
    void playEffectGetItem(const engine::Widget& icon) const;

    engine::Widget& root;
};

}  // namespace game
