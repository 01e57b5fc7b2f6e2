#pragma once

#include "engine/widget/Picture.h"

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

/// A knob on a bar. The listener hears changes that the player makes.
class Slider : public Widget {
public:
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

/// A box that is ticked or not. Its state has changed when the listener hears of it.
class CheckBox : public Widget {
public:
    explicit CheckBox(const std::string& box = "", const std::string& tick = "");
    void setPictures(const std::string& box, const std::string& tick);
    void setSelected(bool selected) { mSelected = selected; }
    bool isSelected() const { return mSelected; }
    void setChangeListener(std::function<void(bool selected)> listener) {
        mChanged = std::move(listener);
    }
    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<CheckBox>(); }
    void onTouch(const Touch& touch, bool inside) override;

private:
    Picture mBox;
    Picture mTick;
    bool mSelected = false;
    std::function<void(bool)> mChanged;
};

}  // namespace engine
