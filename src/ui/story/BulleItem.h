#pragma once

#include <string>

#include "engine/widget/Widget.h"

namespace game {

class Entity;

/// A speech bubble over an actor of a cut-scene.
class BulleItem : public engine::Node {
public:
    /// The one that he carries; it is made, hidden, when he has none yet.
    static BulleItem& of(Entity& actor);

    BulleItem();

    /// Shows the line of a cut-scene, or for "@icon@12@07" up to three of the chat's faces. A face
    /// that is not all digits or has no picture is left out.
    void setDialogue(const std::string& text);

private:
    engine::Widget* mLayout;
};

}  // namespace game
