#pragma once

#include "engine/widget/Picture.h"
#include "engine/widget/Text.h"

namespace engine {

/// A picture for each state and a title. Grows a little while pressed. Dimmed it shows its disabled
/// picture, or a greyed normal one when there is none.
class Button : public Widget {
public:
    explicit Button(const std::string& normal = "", const std::string& pressed = "",
                    const std::string& disabled = "");

    /// Any of them may be empty.
    void setPictures(const std::string& normal, const std::string& pressed,
                     const std::string& disabled);
    void setNormalPicture(const std::string& path);
    void setNineSlice(const Rect& middle);
    void setZoomOnPress(bool zooms) { mZooms = zooms; }

    void setTitle(const std::string& title) { mTitle.setText(title); }
    const std::string& title() const { return mTitle.text(); }
    std::string shownText() const override { return title(); }
    std::string face() const override { return mNormal + " " + title(); }
    void setTitleColor(Color color) { mTitle.setTextColor(color); }
    void setTitleSize(float size) { mTitle.setFontSize(size); }
    /// For all that a title can do besides. It stands in the middle of the button.
    Text& titleText() { return mTitle; }

    void setContentSize(Size size) override;
    void setBright(bool bright) override;
    void setHighlighted(bool highlighted) override;
    void draw(Renderer& renderer) override;
    void visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<Button>(); }
    void onTouch(const Touch& touch, bool inside) override;

private:
    void showState();

    Picture mFace;
    Text mTitle;
    std::string mNormal;
    std::string mPressed;
    std::string mDisabled;
    bool mZooms = true;
    bool mFixedSize = false;
    float mZoom = 1;
};

}  // namespace engine
