#pragma once

#include <string>

#include "src/base/NodeHelpers.h"

namespace game {

/// Base of the activities' panels and rows: a widget that is its layout, and as large. They are
/// whole once they are made, so they can be filled before they are shown.
class ActivityPart : public engine::Widget {
protected:
    /// `layout` is the name of a file in "res/ui", without its ending.
    explicit ActivityPart(const std::string& layout);

    template <class T = engine::Widget>
    T& part(std::string_view name) const {
        return *partOf<T>(root, name);
    }

    engine::Widget* root = nullptr;
};

}  // namespace game
