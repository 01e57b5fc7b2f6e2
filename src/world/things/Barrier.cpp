/*
 * Runs a barrier as a small state machine whose states are played as movements. A timer or a hit
 * leads to attack(), the end of the movement or of the way leads to onAttackEnd, and from there
 * the barrier dies, cools down or stands again. Every change passes through turnTo(BarrierState),
 * which falls back or refuses when a movement is missing or the change is not allowed, so callers
 * must not assume that they got the state they asked for. The blocked tiles are remembered on
 * entering and given back from that list.
 */
#include "src/world/things/Barrier.h"

#include <algorithm>
#include <array>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "src/rules/fight/AttributeSources.h"
#include "src/world/ground/Ground.h"
#include "src/world/resources/SoundMgr.h"

namespace game {

using engine::the;
namespace act = engine::act;

namespace {

using BarrierAttack = BarrierRow::AttackTypeIs;

// The order must be that of BarrierState: movementOf uses the state as an index, and turnTo by
// name turns the index back into a state.
constexpr std::array<std::string_view, 6> BarrierMovements = {"stand", "trigger", "attack",
                                                              "behit", "cool",    "die"};

std::string movementOf(BarrierState state) {
    return std::string(BarrierMovements[static_cast<std::size_t>(state)]);
}

}  // namespace

std::shared_ptr<Barrier> Barrier::create(Stage& stage, const BarrierRecord& record) {
    const BarrierRow* row = the<Tables>().TB_barrier.find(record.barrierId);
    // A row whose figure is missing counts as no barrier at all, so callers have to expect null in
    // both cases.
    const ArmatureRow* figure = row ? the<Tables>().TB_armature.find(row->armatureId) : nullptr;
    if (!figure) {
        engine::log::complain("There is no barrier " + std::to_string(record.barrierId) + ".");
        return nullptr;
    }
    auto barrier = engine::make<Barrier>(stage, record.id, *row);
    barrier->init({.armatureRes = figure->armature,
                   .position = record.position,
                   .direction = record.direction});
    barrier->friendTeams = {ENTITYTEAM::BARRIER};
    barrier->enemyTeams = {ENTITYTEAM::PLAYER};
    if (row->isAttackValidToAll) barrier->enemyTeams.add(ENTITYTEAM::MONSTER);
    return barrier;
}

Barrier::Barrier(Stage& stage, std::int64_t serverOrLocalId, const BarrierRow& row)
    : Entity(stage, ENTITYTYPE::BARRIER, serverOrLocalId) {
    // Only the address is kept, so the table's row has to outlive the barrier.
    barrierData = &row;
    team = ENTITYTEAM::BARRIER;
    skillId = row.skillId;
    skillData.skill = the<Tables>().TB_skilldata.find(skillId);
    skillWeight = StateMgr::getSkillWeight(skillData.skill);
    orginAttribute = the<AttributeSources>().getBarrierOrginAttribute(row);
    attribute = the<AttributeMgr>().getEntityWholeAttribute(NO_PROFESSION, orginAttribute);
    isCanBeHit = row.isCanBeHit;
    isCanBeDestroy = row.isCanBeDestroy;
    isBeHitMove = false;
    beHitFaceType = static_cast<BEHIT_FACETYPE>(row.beHitFaceChangeType);
    randomDirection = true;
}

void Barrier::onEnter() {
    Entity::onEnter();
    const Entity* hero = stage().getCurrentPlayer();
    if (hero && barrierData->camp == BarrierRow::CampIs::friend_) takeSideOf(*hero);
    // Worked out once, from the position on entering. Later releases use this list, since the
    // barrier may have moved by then.
    mObstructBlocks = getAllObstructBlocks();
    for (const Tile tile : mObstructBlocks) stage().ground().tiles().addBlock(tile);
    // The state is still empty here, which isStateChangeValid lets through. It comes before the
    // timers, whose attacks start from a standing barrier.
    turnTo(BarrierState::stand);
    startAttackTimers();
}

Element::Moved Barrier::update(float seconds) {
    const Moved moved = Entity::update(seconds);
    mSkillFrame.update(seconds);
    return moved;
}

void Barrier::onRemoved() {
    Entity::onRemoved();
    unScheduleAllEntitys();
    // The tiles must be free before the areas are updated, or the update would still find the way
    // blocked.
    releaseBlocks();
    stage().ground().areas().updateWithRemoveBarrier();
}

void Barrier::startAttackTimers() {
    if (barrierData->attackType == BarrierAttack::byInterval) {
        // This timer keeps repeating, whereas mWindUp is stopped by attack() and so strikes once.
        mInterval.start([this](double) { attack(); }, barrierData->attackInterval);
    } else if (barrierData->attackType == BarrierAttack::afterFadeIn) {
        const double seconds = barrierData->fadeInToAttackTime;
        engine::check(seconds > 0, "淡入攻击类型必须填fadeInToAttackTime~");
        setCascading(true);
        setOpacity(0);
        runAction(act::fadeIn(seconds));
        mWindUp.start([this](double) { attack(); }, seconds);
    }
}

void Barrier::unScheduleAllEntitys() {
    mInterval.stop();
    mWindUp.stop();
    mCooldown.stop();
}

void Barrier::beHitSpecial() {
    if (barrierData->attackType != BarrierAttack::whenHit) return;
    // Hits during a wind-up, an attack or a cooldown set off nothing.
    if (mCurState != BarrierState::stand) return;
    if (barrierData->triggerDuration <= 0) return attack();
    turnTo(BarrierState::trigger);
    // Without a trigger movement the state stays at stand, so further hits get this far. The test
    // keeps them from starting the wait over and putting the attack off.
    if (!mWindUp.isRunning()) {
        mWindUp.start([this](double) { attack(); }, barrierData->triggerDuration);
    }
}

void Barrier::turnToBeHit(Entity&, BoxAttackType, std::optional<double>) {
    if (isCanBeDestroy) turnTo(BarrierState::behit);
}

void Barrier::attack() {
    hitRecordInstance.updateRecord();
    mWindUp.stop();
    if (skillData.skill && skillData.skill->move) {
        const auto& [seconds, way] = *skillData.skill->move;
        // The way is written for one facing; the sign mirrors x, while y stays the same.
        const engine::Point offset{static_cast<float>(way.x) * facingSign(),
                                   static_cast<float>(way.y)};
        // The tiles are freed before it moves off and are not blocked again where it arrives.
        releaseBlocks();
        runAction(
            act::sequence(act::moveBy(seconds, offset), act::call([this] { onAttackEnd(); })));
    }
    turnTo(BarrierState::attack);
    if (skillData.skill) the<SoundMgr>().playerSouncById(entityId, skillData.skill->soundId);
}

/// An attack that moves ends twice: with its movement, and with its way.
void Barrier::onAttackEnd() {
    // If the first end has already led to die, the second must not start anything again.
    if (mCurState == BarrierState::die) return;
    mSkillFrame.updateFrameInfo(false);
    if (barrierData->isDieAfterAttack) return turnTo(BarrierState::die);
    if (barrierData->attackCD <= 0) return turnTo(BarrierState::stand);
    turnTo(BarrierState::cool);
    // Without a movement for cool, turnTo has gone to stand instead, and there is no cooldown left
    // to end.
    if (mCurState != BarrierState::cool) return;
    mCooldown.start([this](double) { turnTo(BarrierState::stand); }, barrierData->attackCD);
}

void Barrier::animationCompleteEvent(const std::string&) {
    // Trigger and cool are missing here because timers end them, however long their movements are.
    if (mCurState == BarrierState::behit) {
        turnTo(BarrierState::stand);
    } else if (mCurState == BarrierState::attack) {
        onAttackEnd();
    } else if (mCurState == BarrierState::die && isOnStage()) {
        stage().removeEntity(entityId);
    }
}

void Barrier::turnTo(std::string_view newState, bool) {
    const auto named = std::ranges::find(BarrierMovements, newState);
    if (named == BarrierMovements.end()) return;
    turnTo(static_cast<BarrierState>(named - BarrierMovements.begin()));
}

void Barrier::turnTo(BarrierState newState) {
    buffInfoInstance.removeFrameEventBuffs();
    // All this happens before the checks below, so it also holds for a barrier without a death
    // movement. The hook is taken out before it is called, so a second turn to die finds none.
    if (newState == BarrierState::die) {
        unScheduleAllEntitys();
        if (const auto hook = std::exchange(onSelfDie, nullptr)) hook();
        releaseBlocks();
    }

    // A missing movement would never report its end. So die removes the barrier at once, cool
    // becomes stand, and any other state is refused and leaves the current one.
    if (!isExistAction(movementOf(newState))) {
        if (newState == BarrierState::die) {
            mCurState = newState;
            return stage().removeEntity(entityId);
        }
        if (newState != BarrierState::cool) {
            return engine::log::debug("Barrier:turnTo 找不到动作:" + movementOf(newState) +
                                      "无法播放");
        }
        newState = BarrierState::stand;
    }
    // A refusal comes only from trigger or die, so mCurState has a value for the message.
    if (!isStateChangeValid(newState)) {
        return engine::log::debug("非法切换动作oldState:" + movementOf(*mCurState) +
                                  "newState:" + movementOf(newState));
    }
    mCurState = newState;
    the<SoundMgr>().stopAllSoundByEntity(entityId);
    // Otherwise a cooldown still running would push a later state, such as an attack, back to
    // stand.
    if (newState != BarrierState::cool) mCooldown.stop();
    mSkillFrame.updateFrameInfo(newState == BarrierState::attack && skillData);
    playActionInstance.playMovementName(movementOf(newState));
}

bool Barrier::isStateChangeValid(BarrierState newState) const {
    // A hit must not break off the wind-up, but attack and die may follow it.
    if (mCurState == BarrierState::trigger) return newState != BarrierState::behit;
    return mCurState != BarrierState::die;
}

/// Centred on the tile it stands on, and from there into the depth.
std::vector<Tile> Barrier::getAllObstructBlocks() const {
    if (!barrierData->obstructArea) return {};
    const auto [columns, rows] = *barrierData->obstructArea;
    // With 3 columns, 2 rows and the base at column 10, row 5, this covers columns 9 to 11 and
    // rows 5 to 6. An even width leans to the lower side: 4 columns give 8 to 11.
    const Tile base =
        stage().ground().tiles().getTilePoint(position() + barrierData->obstructOffset);
    std::vector<Tile> tiles;
    for (int column = 0; column < columns; ++column) {
        for (int row = 0; row < rows; ++row) {
            tiles.push_back({base.column - columns / 2 + column, base.row + row});
        }
    }
    return tiles;
}

void Barrier::releaseBlocks() {
    for (const Tile tile : mObstructBlocks) stage().ground().tiles().removeBlock(tile);
    // Death, a moving attack and removal can all come here for the same barrier; the empty list
    // makes the later calls do nothing.
    mObstructBlocks.clear();
}

}  // namespace game
