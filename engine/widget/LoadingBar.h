#pragma once

#include "engine/draw/Texture.h"
#include "engine/widget/Widget.h"

namespace engine {

/// A picture filled from the left by a percentage.
class LoadingBar : public Widget {
public:
    explicit LoadingBar(const std::string& picture = "");
    void setPicture(const std::string& path);
    /// Clamped to 0 to 100, with fractions.
    void setPercent(float percent);
    float percent() const { return mPercent; }
    void setContentSize(Size size) override;
    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<LoadingBar>(); }

private:
    std::shared_ptr<Texture> mTexture;
    bool mFixedSize = false;
    float mPercent = 100;
};

}  // namespace engine
