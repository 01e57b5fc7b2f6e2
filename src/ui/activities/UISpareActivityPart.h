#pragma once

#include <memory>

#include "src/ui/stack/UIBase.h"

namespace game {

/// A window round one of the activities' parts that the centre does not use, so that it can be
/// opened by its type and tried like any screen.
class UISpareActivityPart : public UIBase {
public:
    /// These take the key of an activity, and show the month card when told none.
    static std::shared_ptr<UIBase> withActiveContentH(const engine::Value& activityType);
    static std::shared_ptr<UIBase> withActiveItem(const engine::Value& activityType);
    /// Shows the activity's first reward.
    static std::shared_ptr<UIBase> withRewardItem(const engine::Value& activityType);

    explicit UISpareActivityPart(std::shared_ptr<engine::Widget> part) : mPart(std::move(part)) {}

protected:
    void onEnter() override;

private:
    const std::shared_ptr<engine::Widget> mPart;
};

}  // namespace game
