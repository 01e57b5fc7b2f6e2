#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/armature/Armature.h"

namespace game {

/// A figure that plays one movement and leaves when it has ended. Played in a loop it stays until
/// its owner removes it.
class UIEffect : public engine::Node {
public:
    /// None without an armature id, or when the figure can't be made.
    static std::shared_ptr<UIEffect> create(const std::string& armatureId);

    explicit UIEffect(std::shared_ptr<engine::Armature> figure);

    /// The figure's first movement when no name is given; `done` is called when it has ended.
    void playerAction(std::function<void()> done = {}, const std::string& movement = "");
    void stopAndRemoveSelf();
    void removeSelf();

private:
    engine::Armature* const armature;
    std::function<void()> mDone;
};

}  // namespace game
