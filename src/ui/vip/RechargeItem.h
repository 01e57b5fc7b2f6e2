#pragma once

#include "engine/widget/Widget.h"

namespace game {

struct RechargeRow;

/// One row of the recharge screen: a package's card, and perhaps a second beside it.
class RechargeItem : public engine::Widget {
public:
    RechargeItem(const RechargeRow& data1, const RechargeRow* data2);

private:
    static std::shared_ptr<engine::Widget> createItem(const RechargeRow& package);
};

}  // namespace game
