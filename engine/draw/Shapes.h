#pragma once

#include "engine/draw/Renderer.h"
#include "engine/scene/Actions.h"

namespace engine {

/// A rectangle of one colour. Its anchor is the lower-left corner.
class ColorBox : public Node {
public:
    ColorBox(Color color, int opacity, Size size);
    void draw(Renderer& renderer) override;
};

/// Shows its children only inside its content box, or, inverted, only outside `hole`.
class ClipBox : public Node {
public:
    explicit ClipBox(Size size);
    void setInverted(bool inverted) { mInverted = inverted; }
    /// What the clipping goes by, in the node's own units; the content box unless set. An empty
    /// hole of an inverted box hides nothing.
    void setHole(const Rect& hole);
    void visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) override;

private:
    bool mInverted = false;
    bool mHasHole = false;
    Rect mHole;
};

/// A picture that is filled in part: from one side, or clockwise round its centre.
class ProgressPicture : public Node {
public:
    enum class Kind { FromLeft, FromRight, Radial };

    ProgressPicture(const std::string& path, Kind kind);
    /// 0 to 100, with fractions.
    float percent() const { return mPercent; }
    /// Kept between both.
    void setPercent(float percent);
    void draw(Renderer& renderer) override;

private:
    std::shared_ptr<Texture> mTexture;
    Kind mKind;
    float mPercent = 100;
};

/// Children that follow the camera in part: each shows at this node's place times its ratio plus
/// its offset, in this node's parent. The offset is the child's own position and can be changed
/// like any.
class Parallax : public Node {
public:
    void addLayer(std::shared_ptr<Node> child, int z, Point ratio, Point offset);

protected:
    Transform childTransform(const Node& child) const override;

private:
    struct Layer {
        Weak<Node> child;
        Point ratio;
    };
    std::vector<Layer> mLayers;
};

namespace act {

/// Fills or empties a ProgressPicture evenly from where it is.
ActionPtr progressTo(double seconds, float percent);

}  // namespace act

}  // namespace engine
