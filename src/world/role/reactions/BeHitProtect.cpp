#include "src/world/role/reactions/BeHitProtect.h"

#include "engine/base/Clock.h"
#include "src/world/role/Actor.h"

namespace game {

namespace {

constexpr double ProtectWindow = 10;
/// Of the greatest hit points.
constexpr double MostHurtShare = 0.3;
constexpr std::size_t MostFloats = 20;

}  // namespace

// Only a new record pushes the old ones out.
void BeHitProtect::append(std::deque<Record>& records, double hurt) {
    const double now = engine::the<engine::Clock>().processClock();
    records.push_back({now, hurt});
    while (now - records.front().time > ProtectWindow) records.pop_front();
}

void BeHitProtect::updateRecordHurt(double damage) {
    append(mHurtRecord, damage);
}

void BeHitProtect::updateRecordAttackType(BoxAttackType type) {
    if (type == BOX_ATTTYPE_FLOAT) append(mBeHitFloatRecord, 0);
}

bool BeHitProtect::isTriggerProtect() const {
    if (!isProtectable()) return false;
    double hurt = 0;
    for (const Record& record : mHurtRecord) hurt += record.hurt;
    return hurt > MostHurtShare * mRole.attribute[Attr::maxHp] ||
           mBeHitFloatRecord.size() > MostFloats;
}

bool BeHitProtect::isProtectable() const {
    if (mRole.entityType == ENTITYTYPE::PLAYER) return true;
    if (!mRole.monsterData || mRole.monsterData->mosterType != MONSTERTYPE_BOSS) return false;
    // A boss does not fly away from under the skill that the hero has aimed at him.
    const auto* hero = dynamic_cast<const Actor*>(mRole.stage().getCurrentPlayer());
    return hero == nullptr || !hero->skillActionSpecialInstance.isLockedOn(mRole);
}

KnockBack::Reaction BeHitProtect::getFixedAttackTypeStateMoveData() {
    return {BOX_ATTTYPE_FLY, ROLESTATE_BEHITFLY, MoveData{0.4, {650, 0, 50}}};
}

void BeHitProtect::cleanRecord() {
    mHurtRecord.clear();
    mBeHitFloatRecord.clear();
}

}  // namespace game
