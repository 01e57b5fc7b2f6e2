#pragma once

#include "engine/base/Services.h"
#include "src/state/copies/EliteMgr.h"
#include "src/ui/items/Entrances.h"

namespace game {

/// Leads those who come from an item to the elite copies.
class EliteWay : public EliteEntrance {
public:
    void goToEliteLevel(int levelId) override {
        EliteMgr& elite = engine::the<EliteMgr>();
        if (levelId != 0) elite.selectFubenID = levelId;
        elite.requestEliteData();
    }
};

}  // namespace game
