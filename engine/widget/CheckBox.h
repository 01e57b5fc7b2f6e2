#pragma once

#include "engine/widget/Picture.h"

namespace engine {

/// A box that is ticked or not. Its state has changed when the listener hears of it.
class CheckBox : public Widget {
public:
    explicit CheckBox(const std::string& box = "", const std::string& tick = "");
    void setPictures(const std::string& box, const std::string& tick);
    void setSelected(bool selected) { mSelected = selected; }
    bool isSelected() const { return mSelected; }
    std::string face() const override { return mSelected ? "ticked" : "empty"; }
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
