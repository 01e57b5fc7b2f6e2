/*
 * Gathers what the caches hold about the own role into one PlayerSources and passes it to the
 * shared attribute and power rules. Nothing is kept between calls except mFight, which
 * updateCurrentFighting alone writes here; the others compute afresh and store nothing.
 */
#include "src/state/attributes/PlayerAttributes.h"

#include <utility>

#include "src/base/NotifyMgr.h"
#include "src/rules/fight/FightingPower.h"
#include "src/state/attributes/PlayerSkills.h"
#include "src/state/growth/HeroBookMgr.h"
#include "src/state/growth/UIHaloMgr.h"
#include "src/state/growth/UIMountMgr.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::the;

PlayerSources getCurrentPlayerSources() {
    const DTRole& role = the<DTRole>();
    // Designated initialisers must follow the order in which PlayerSources declares its fields.
    return {.profession = role.profession,
            .level = role.mLevel,
            .equips = role.mBodyGrid,
            .heroBooks = the<HeroBookMgr>().expList,
            .passiveSkills = getCurrentPlayerPassiveSkill(),
            .halo = the<UIHaloMgr>().haloData,
            .mounts = the<UIMountMgr>().mountData,
            .equipUp = EquipUpData::of(role.equip_up_data)};
}

OriginAttributeSet getCurrentPlayerStaticOrginAttribute() {
    return the<AttributeSources>().getPlayerOrginAttribute(getCurrentPlayerSources());
}

FinalAttributeMap getCurrentPlayerStaticAttribute() {
    return the<AttributeSources>().getPlayerStaticAttribute(getCurrentPlayerSources());
}

std::int64_t getCurrentFighting() {
    return the<FightingPower>().getFighting(getCurrentPlayerStaticOrginAttribute());
}

std::int64_t updateCurrentFighting(const OriginAttributeSet& origin) {
    // Counts the attributes that the caller passes, not those the caches would give now.
    const std::int64_t now = the<FightingPower>().getFighting(origin);
    // exchange stores the new power before the push, so a listener that reads mFight finds the new
    // value. From 1200 to 1250 it notifies; a second 1250 stays silent.
    if (std::exchange(the<DTRole>().mFight, now) != now) {
        the<NotifyMgr>().push(DTRole::POWER_CHANGED);
    }
    return now;
}

int isEquipFightUp(const ItemRecord& piece) {
    const DTRole& role = the<DTRole>();
    // The piece is judged for the role's profession, against what is worn now.
    return the<FightingPower>().isEquipFightUp(piece, role.profession, role.mBodyGrid);
}

}  // namespace game
