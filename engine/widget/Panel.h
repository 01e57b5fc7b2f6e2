#pragma once

#include "engine/widget/Widget.h"

namespace engine {

/// Groups widgets, with a background colour if wanted. With touch on it stops touches, with touch
/// off they pass. It may clip what it holds.
class Panel : public Widget {
public:
    explicit Panel(Size size = {});

    void setBackground(Color color, int opacity);
    void setClipping(bool clips) { mClips = clips; }

    void draw(Renderer& renderer) override;
    void visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<Panel>(); }
    bool isClipping() const override { return mClips; }

private:
    Color mBackground{0, 0, 0};
    int mBackgroundOpacity = 0;
    bool mClips = false;
    bool mClipPushed = false;
};

}  // namespace engine
