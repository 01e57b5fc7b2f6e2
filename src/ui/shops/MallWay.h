#pragma once

#include "engine/base/Services.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/items/Entrances.h"

namespace game {

/// Leads those who come from the menu, the chat or an item to the mall.
class MallWay : public MallEntrance {
public:
    void sendGetGoods() override { engine::the<CacheMall>().sendGetGoods(); }
};

}  // namespace game
