#pragma once

#include "engine/data/Value.h"
#include "engine/widget/Widget.h"

namespace game {

struct VIPRow;

/// The page of one VIP level: its privileges, and its gift, which is claimed once.
class VipItem : public engine::Widget {
public:
    explicit VipItem(const VIPRow& level);

    void showWhetherTaken();

private:
    void showPrivileges();
    void showGifts();
    void reward();
    void resaveReward(const engine::Value& answer);

    const VIPRow& mLevel;
};

}  // namespace game
