/*
 * Looks up a halo's row and loops its armature; an id without a row just takes the old halo away.
 */
#include "src/world/role/looks/HaloEffect.h"

#include "src/tables/Tables.h"

namespace game {

void HaloEffect::playEffect(int haloId) {
    if (haloId == shownId()) return;
    const HaloRow* row = engine::the<Tables>().TB_halo.find(haloId);
    if (engine::Armature* halo = show(haloId, "res/halo/", row ? row->halo_pic : "")) {
        halo->play("", engine::Armature::Loop::Forever);
    }
}

}  // namespace game
