#pragma once

#include "engine/scene/Actions.h"
#include "engine/scene/Renderer.h"

namespace engine {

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

namespace act {

/// Fills or empties a ProgressPicture evenly from where it is.
ActionPtr progressTo(double seconds, float percent);

}  // namespace act

}  // namespace engine
