#pragma once

#include <functional>
#include <memory>

#include "engine/input/Touches.h"

namespace game {

struct NewGuideRow;

/// The overlay of one step of the guide: all is darkened but a hole, at which a hand points. On
/// screens it lets only the touches in the hole through; in fights it takes none.
class UINewGuide : public engine::Node {
public:
    /// `tapped` hears of a tap in the hole before the control under it does. Without it, the
    /// overlay is only to be looked at.
    UINewGuide(const NewGuideRow& step, std::function<void()> tapped);

    const NewGuideRow& guideData;
    const engine::Rect hole;
    /// What stays bright when it ends; nothing where the banner of a new skill has filled the hole.
    engine::Rect litPlace() const;
    static constexpr int ShadeOpacity = 150;
    /// Of the hole's frame, which lies beside the control: a tap on it does nothing.
    static constexpr float FrameWidth = 12;

private:
    static engine::Point getTargetPos(const NewGuideRow& step);
    void addShade();
    void addPointer();
    void addTexts();
    bool onTouch(const engine::Touch& touch);

    const std::function<void()> mTapped;
    std::shared_ptr<engine::TouchHandler> myListener;
};

}  // namespace game
