#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/scene/Scheduler.h"
#include "engine/widget/EditBox.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Asks for a count, typed or stepped; holding a step button repeats it. Opened with `chooseCount`
/// of `Asking.h`.
class UIUpDown : public UIBase {
public:
    /// What is bought, and what one costs in ingots; the dialog then shows the total.
    struct PriceLine {
        std::string itemName;
        double unitPrice = 0;
        /// So many come at a time; where they are more, the dialog names them all.
        int bundle = 1;
    };

    explicit UIUpDown(std::optional<PriceLine> priceLine = {});

    /// Called with the count when the player confirms. The dialog is off the stack by then.
    void setFunc(std::function<void(int)> callback) { mCallback = std::move(callback); }
    /// Never below 1; the count becomes the largest legal one.
    void setRange(int min, int max);
    void setInitVal(int value);
    /// Whether the field holds a whole number within the range.
    bool isLegal() const;
    /// Puts a legal count in the place of an illegal text: the least for what is too small, else the
    /// largest.
    void setDefaultVal();
    void add() { stepChecked(1); }
    void sub() { stepChecked(-1); }
    void ok();
    void cancel();

protected:
    void onEnter() override;

private:
    void onButton(engine::Widget& button, engine::TouchPhase phase);
    void onEdit(engine::EditEvent event);
    void startHold(int direction);
    void stopHold();
    void stepChecked(int direction);
    void step(int direction);
    void showCount();
    void showPrice();

    int mMin = 1;
    int mMax = 999;
    int mCurrVal = 1;
    std::function<void(int)> mCallback;
    std::optional<PriceLine> mPriceLine;
    engine::EditBox* mTextField = nullptr;
    engine::Text* goldNum = nullptr;
    engine::Timer mSchLongPress;
    engine::Timer mSchStep;
    bool mIsLongPress = false;
};

}  // namespace game
