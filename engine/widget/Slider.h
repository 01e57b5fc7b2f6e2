/*
 * Declares a slider whose bar, fill and knob are members that it draws itself, not children in the
 * tree. Code and touches both change the percentage, but only a touch calls the change listener.
 */
#pragma once

#include "engine/widget/LoadingBar.h"
#include "engine/widget/Picture.h"

namespace engine {

/// A knob on a bar. The listener hears changes that the player makes.
class Slider : public Widget {
public:
    // Without arguments this gives the empty slider that makeSame returns, which takeLook then
    // fills.
    explicit Slider(const std::string& bar = "", const std::string& fill = "",
                    const std::string& knob = "");
    void setPictures(const std::string& bar, const std::string& fill, const std::string& knob);
    void setPercent(float percent);
    float percent() const { return mPercent; }
    void setChangeListener(std::function<void(float percent)> listener) {
        mChanged = std::move(listener);
    }
    void setContentSize(Size size) override;
    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<Slider>(); }
    void onTouch(const Touch& touch, bool inside) override;

private:
    Picture mBar;
    LoadingBar mFill;
    Picture mKnob;
    float mPercent = 0;
    std::function<void(float)> mChanged;
};

}  // namespace engine
