/*
 * Hangs a bouncing arrow on a cell by the sign of `isEquipFightUp`: above 0 the one for better,
 * below 0 the one for worse, and at 0 none.
 */
#include "src/ui/bag/PowerMark.h"

#include "engine/scene/Actions.h"
#include "src/state/attributes/PlayerAttributes.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

void addPowerMark(Widget& cell, const ItemRecord& piece) {
    const int verdict = isEquipFightUp(piece);
    if (verdict == 0) return;
    const std::string name = verdict > 0 ? "com_fightUp" : "com_fightDown";
    Picture* const mark = cell.add(createImage("res/ui/GenericUI/" + name + ".png"), 100);
    mark->setName(name);
    mark->setAnchor({1, 0});
    // The arrow is anchored at its own right edge, so it ends 2 short of the cell's, whatever its
    // width.
    mark->setPosition({cell.contentSize().width - 2, 4});
    mark->runAction(act::forever(act::jumpBy(0.7, {}, 5, 1)));
}

}  // namespace game
