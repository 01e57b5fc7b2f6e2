#pragma once

#include <functional>
#include <string>

#include "engine/armature/Armature.h"

namespace game {

struct Preview;

/// Shows one figure at a time in a box of the layout: a boss, a mount, the hero. Figures load in
/// the background, and only the one that was asked for last is ever shown, however the loads
/// overtake each other.
class FigurePreview : public engine::Owner {
public:
    explicit FigurePreview(engine::Node& box) : mBox(&box) {}
    FigurePreview(const FigurePreview&) = delete;

    /// The former figure leaves at once. This one will play "stand" with its feet `placement.x`
    /// from the middle of the box and `placement.y` above its bottom, and `shown` may then change
    /// that. An id that no table lists shows nothing.
    void show(const std::string& armatureId, const Preview& placement,
              std::function<void(engine::Armature&)> shown = {});
    void clear();
    /// None while it loads.
    engine::Armature* figure() const { return mFigure.get(); }

private:
    engine::Weak<engine::Node> mBox;
    engine::Weak<engine::Armature> mFigure;
    int mLatest = 0;
};

}  // namespace game
