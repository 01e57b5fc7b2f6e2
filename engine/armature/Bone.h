#pragma once

#include "engine/scene/Node.h"

namespace engine {

class Armature;
class Sprite;

/// A joint of a figure. What is added to it moves with it and is drawn above the figure. Hiding it
/// hides its part of the figure and those that hang on it.
class Bone : public Node {
public:
    Bone(Armature& figure, int index, const std::string& name);

    /// Shows the picture `path` instead of the authored part, centred on the joint. The sprite can
    /// be hidden and given other pictures later; an empty path shows nothing.
    Sprite* replaceDisplay(const std::string& path);
    /// What `replaceDisplay` made; none while the authored part is shown, which it is again once
    /// the sprite has been taken off the bone.
    Sprite* display() const;

    /// The part shown now as a sprite of its own, placed in the scene where the figure shows it;
    /// none when there is nothing to see.
    std::shared_ptr<Sprite> spriteOfDisplay() const;

private:
    friend class Armature;
    Armature& mFigure;
    int mIndex;
    Weak<Sprite> mReplacement;
};

}  // namespace engine
