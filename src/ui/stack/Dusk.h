#pragma once

#include "engine/draw/ColorBox.h"

namespace game {

/// What stays of a veil that has been taken away: it lifts softly. Whatever opens next takes it
/// away and finds the scene still dark, so that nothing flashes between two windows.
class Dusk : public engine::ColorBox {
public:
    explicit Dusk(int opacity);
};

}  // namespace game
