#pragma once

#include <deque>

#include "src/ui/stack/UIBase.h"

namespace game {

/// Offers equipment that is better than what the role wears, one piece after the other.
class UIWearEquipTips : public UIBase {
public:
    /// As the server tells it: equipment id to {bag_index, add_fighting}.
    explicit UIWearEquipTips(const engine::Value& better);

protected:
    void onEnter() override;

private:
    struct Offer {
        int equipId;
        int grid;
        std::string gain;
    };
    void waitForUnlock();
    void showFirst();
    void onWear();

    /// The first one is on display.
    std::deque<Offer> wearList;
};

}  // namespace game
