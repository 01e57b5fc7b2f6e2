#pragma once

#include "engine/widget/Widget.h"
#include "src/net/Requests.h"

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
    void setRewardBtn(bool isTaken);
    void reward();
    void resaveReward(const engine::Value& answer);

    const VIPRow& mLevel;
    Requests mRequests;
};

}  // namespace game
