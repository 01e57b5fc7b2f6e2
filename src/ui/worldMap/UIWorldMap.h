#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

struct WorldMapRow;

/// The map of the towns. Those that are open to the role can be travelled to, and a pin marks the
/// one he stands in. It shows what was open when it was opened.
class UIWorldMap : public UIBase {
protected:
    void onEnter() override;

private:
    void addTown(const WorldMapRow& town);
    void askToTravel(const WorldMapRow& town);
};

}  // namespace game
