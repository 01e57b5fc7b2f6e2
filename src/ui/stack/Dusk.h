#pragma once

#include "engine/draw/ClipBox.h"

namespace game {

/// What stays of a veil that has been taken away: it lifts softly. Whatever opens next takes it
/// away and finds the scene still dark, so that nothing flashes between two windows.
class Dusk : public engine::ClipBox {
public:
    /// What was bright in the veil's hole stays bright.
    explicit Dusk(int opacity, const engine::Rect& hole = {});

    /// Whatever darkens the scene anew takes away all that still lifts there.
    static void endAll(const engine::Node& scene);
};

}  // namespace game
