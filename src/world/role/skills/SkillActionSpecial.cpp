/*
 * Enters skills against a stored list of target ids and runs what goes with them: a dash, a
 * marker, a chase, a follow-up and an ultimate. Entering works out the dash from the first id in
 * the actor's dstEntityHitTable, turns him to that target and hands skill and dash to
 * stateEventInstance. Marker, lock-on and chase read the same table later, so a change to it
 * reaches all of them. Start, end, frame and hit calls are passed on to the current ultimate,
 * which is replaced when the next one starts and finished when the actor leaves.
 */
#include "src/world/role/skills/SkillActionSpecial.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "src/base/NodeHelpers.h"
#include "src/tables/Marks.h"
#include "src/world/resources/Figures.h"
#include "src/world/role/Actor.h"
#include "src/world/role/skills/Ultimate.h"

using engine::the;

namespace game {

namespace {

/// The type of the skills that may choose their follow-up.
constexpr const char* ChoosingSkillType = "2";

// The knife's chasing skills are known by their ids.
constexpr std::string_view ChasePrefix = "1003";
constexpr std::size_t ShortestChaseId = 8;
constexpr double ChasePeriod = 0.3;

}  // namespace

SkillActionSpecial::SkillActionSpecial(Actor& actor) : mActor(actor) {}
SkillActionSpecial::~SkillActionSpecial() = default;

// Entering with targets

bool SkillActionSpecial::enterToSkill(const std::string& skillId,
                                      const std::vector<Entity*>& targets) {
    // Ids are kept, not pointers, and firstTarget looks the entity up afresh at each use. The
    // pointers given here must not be null.
    mActor.dstEntityHitTable.clear();
    for (const Entity* target : targets) mActor.dstEntityHitTable.push_back(target->entityId);
    return enterToSkill(skillId);
}

bool SkillActionSpecial::enterToSkill(const std::string& skillId) {
    mChaseTime = 0;
    const SkilldataRow* skill = the<Tables>().TB_skilldata.find(skillId);
    if (skill == nullptr) return false;

    // Measured before the skill starts, because turnToSkill takes the dash along. Measuring also
    // sets the actor's yDirection and may fill mSavedDash.
    const auto dash = skill->specialSkillType ? dashOf(*skill->specialSkillType) : std::nullopt;
    if (const Entity* target = firstTarget()) {
        mActor.showChangeInstance.setDirectionByPos(target->position());
    }
    if (!mActor.stateEventInstance.turnToSkill(skillId, dash)) return false;
    // The skill's own buffs may have ended it already.
    if (const Entity* target = firstTarget();
        target && skill->tipsType && !mActor.skillId.empty()) {
        ShowTipsEffect(*skill->tipsType, *target);
    }
    return true;
}

// The saved dash goes too, so a later part of kind keptWay gets no dash instead of one measured
// for an earlier target.
void SkillActionSpecial::aimAtNobody() {
    mActor.dstEntityHitTable.clear();
    mSavedDash.reset();
}

void SkillActionSpecial::faceWhomItReaches(const SkilldataRow& skill) {
    if (skill.stopsBefore <= 0) return;
    // The range's x is its centre, so the far edge lies half a width beyond it: x 100 and width 80
    // reach 140. The same distance is tried on both sides.
    const float reach = skill.activeRange.x + skill.activeRange.width / 2;
    const Entity* behind = nullptr;
    for (const Entity* enemy : getEnemysByEntity(mActor, true)) {
        if (!enemy->isCanBeHit) continue;
        const engine::Point way = enemy->position() - mActor.position();
        if (std::abs(way.x) > reach || std::abs(way.y) > skill.activeRange.height / 2) continue;
        // Forward is against facingSign: with sign 1, an enemy at way.x -50 gives -50 and is
        // ahead, one at +50 is behind. The first one ahead, or level with the actor, ends the
        // search without a turn, whatever type he is. Of several behind, the last in the list is
        // taken.
        if (way.x * mActor.facingSign() <= 0) return;
        if (enemy->isPlayerOrMonster()) behind = enemy;
    }
    if (behind != nullptr) mActor.showChangeInstance.setDirectionByPos(behind->position());
}

Entity* SkillActionSpecial::firstTarget() const {
    const auto& targets = mActor.dstEntityHitTable;
    return targets.empty() ? nullptr : mActor.stage().getEntity(targets.front());
}

bool SkillActionSpecial::isLockedOn(const Entity& target) const {
    const SkilldataRow* skill = mActor.skillData.skill;
    const auto& targets = mActor.dstEntityHitTable;
    return skill && (skill->specialSkillType || skill->tipsType) &&
           std::ranges::find(targets, target.entityId) != targets.end();
}

// The reach kinds return their dash for this skill. The keep kinds store it and return none, so
// this skill gets no dash, and without a target they overwrite an older one with nothing. Kind
// keptWay reads the store without emptying it. Kind choose has no dash; skillEndCheck deals with
// it.
std::optional<MoveData> SkillActionSpecial::dashOf(const SpecialSkill& special) {
    using Kind = SpecialSkill::KindIs;
    switch (special.kind) {
        case Kind::reachInTime: return GetPosToPos(special.data, false);
        case Kind::reachAtSpeed: return GetPosToPos(special.data, true);
        case Kind::keepInTime: mSavedDash = GetPosToPos(special.data, false); break;
        case Kind::keepAtSpeed: mSavedDash = GetPosToPos(special.data, true); break;
        case Kind::keptWay: return mSavedDash;
    }
    return std::nullopt;
}

// The actor will face its target, so forward and its depth facing lead there.
std::optional<MoveData> SkillActionSpecial::GetPosToPos(double value, bool isSpeed) {
    const Entity* target = firstTarget();
    // A speed is the divisor below, so zero, negative values and NaN are refused. A time is taken
    // as it is.
    if (target == nullptr || (isSpeed && !(value > 0))) return std::nullopt;
    const engine::Point way = target->position() - mActor.position();
    mActor.yDirection = way.y > 0 ? ELEMENTDIRE::UP : ELEMENTDIRE::DOWN;
    // Forward is negative x, and the sign of y has moved into yDirection. For a way of (30, 40), a
    // speed of 100 gives hypot 50 / 100 = 0.5 seconds and the offset (-30, 40); given as a time,
    // the value itself is the duration.
    return MoveData{isSpeed ? std::hypot(way.x, way.y) / value : value,
                    {-std::abs(way.x), std::abs(way.y), std::nullopt}};
}

// The marker

void SkillActionSpecial::ShowTipsEffect(const ScaledEffect& marker, const Entity& target) {
    // The old marker goes first, so there is one at most, and none if the new figure cannot be
    // made.
    showTipsEffectOver();
    const auto figure = createArmature(marker.armature);
    if (!figure) return;
    // The position is taken once and the figure is put on the ground, not on the target, so it
    // does not follow him.
    figure->setPosition(target.position());
    figure->setScaleX(marker.scale.x * mActor.scaleX());
    figure->setScaleY(marker.scale.y * mActor.scaleY());
    registerRemoveAfterArmaturePlayEnd(figure.get());
    figure->play(marker.action);
    mMarker = mActor.stage().getGround().add(figure);
}

void SkillActionSpecial::showTipsEffectOver() {
    if (mMarker) mMarker->removeFromParent();
    mMarker.reset();
}

// The run of a skill

void SkillActionSpecial::skillStartCheck(const SkilldataRow& skill) {
    const UltimateSkill* ultimate = UltimateSkill::find(skill.skillId);
    // An ultimate that gives way to another is finished at once, before it is replaced. Before a
    // plain skill it is merely told that its skill has ended, and may play on.
    if (mUltimate && ultimate) {
        mUltimate->finish();
    } else if (mUltimate) {
        mUltimate->skillEnded();
    }
    if (ultimate) mUltimate = std::make_unique<Ultimate>(mActor, skill, *ultimate);
}

bool SkillActionSpecial::skillEndCheck(const SkilldataRow& skill) {
    showTipsEffectOver();
    const auto& special = skill.specialSkillType;
    // Both the type and the kind must ask for a choice; otherwise false tells the caller that no
    // follow-up has started.
    if (skill.skillType != ChoosingSkillType || !special ||
        special->kind != SpecialSkill::KindIs::choose) {
        return false;
    }
    const std::string next = findSpecialSkillId(skill);
    return !next.empty() && mActor.stateEventInstance.turnToSkill(next);
}

void SkillActionSpecial::skillLeft() {
    showTipsEffectOver();
    mActor.removeEffects(Marks::Danger);
    // A dead caster's ultimate ends here at once; a living one's may outlast the skill while its
    // own armature still plays.
    if (mUltimate && mActor.isDead()) {
        mUltimate->finish();
    } else if (mUltimate) {
        mUltimate->skillEnded();
    }
}

void SkillActionSpecial::actorLeft() {
    showTipsEffectOver();
    // His movement may still come to a frame that would begin it.
    if (const auto last = std::exchange(mUltimate, nullptr)) last->finish();
}

void SkillActionSpecial::skillFrameCallBack(const EventFormatTable& event) {
    if (mUltimate) mUltimate->casterFrameEvent(event);
}

bool SkillActionSpecial::deferHit(const Entity& victim, const HitOutcome& outcome) {
    return mUltimate && mUltimate->keepHit(victim, outcome);
}

// The follow-up

std::string SkillActionSpecial::findSpecialSkillId(const SkilldataRow& skill) const {
    if (!skill.specialSkillType) return "";
    const std::vector<SkillChoice>& choices = skill.specialSkillType->choices;
    // Choices are numbered from 1. If the first asks for an enemy with yes 2 and no 3, an enemy in
    // the area leads to choices[1], whose skill is returned on the second pass. A number outside
    // the list ends the search with an empty id.
    int number = 1;
    // More questions than there are would go round in a circle.
    for (std::size_t asked = 0; asked < choices.size(); ++asked) {
        if (number < 1 || number > std::ssize(choices)) break;
        const SkillChoice& choice = choices[static_cast<std::size_t>(number - 1)];
        if (choice.kind == SkillChoice::KindIs::skill) return choice.skill;
        if (choice.kind != SkillChoice::KindIs::enemyInArea) break;
        number = isEnemyIn(choice.area) ? choice.yes : choice.no;
    }
    return "";
}

// The area's x and y are its centre, x counted forward from the actor.
bool SkillActionSpecial::isEnemyIn(const engine::Rect& area) const {
    if (area.width <= 0 || area.height <= 0) return false;
    // With the actor at x 100, area.x 50 and width 40, facing sign 1 gives 30 to 70 and sign -1
    // gives 130 to 170.
    const engine::Rect placed{mActor.x() - area.x * mActor.facingSign() - area.width / 2,
                              mActor.y() + area.y - area.height / 2, area.width, area.height};
    return std::ranges::any_of(getEnemysByEntity(mActor), [&](const Entity* enemy) {
        // Players count in any case, monsters only if their row has CBtnValid set.
        const bool counts = enemy->entityType == ENTITYTYPE::PLAYER ||
                            (enemy->monsterData && enemy->monsterData->CBtnValid);
        return counts && placed.contains(enemy->position());
    });
}

// The chase

bool SkillActionSpecial::isChasing() const {
    return !mActor.isCurrent && mActor.professionId == ROLE_PROFESSION_KNIFE &&
           mActor.skillId.size() >= ShortestChaseId && mActor.skillId.starts_with(ChasePrefix);
}

void SkillActionSpecial::update(double seconds) {
    if (!isChasing()) return;
    // Time gathers while there is no target too, so one that appears late may be followed at once.
    // In steps of 0.125 seconds the third, at 0.375, gives the order to move, and counting begins
    // again at zero.
    mChaseTime += seconds;
    if (const Entity* target = firstTarget(); target && mChaseTime > ChasePeriod) {
        mActor.moveActionInstance.moveToDst(target->position());
        mChaseTime = 0;
    }
}

}  // namespace game
