/*
 * Runs an entity through its life on the stage and ties its components together. Each step counts
 * the time left, updates the components, and only then lets Element measure the move, by which the
 * shadow, the name, the bound components and the health bar are carried along. Some companions
 * hang beside the entity in its parent and not in it, so they are moved, hidden and removed by
 * hand. What it has let loose is held by id or by weak reference, because it may leave the stage
 * earlier, and onExit thaws or ends what remains.
 */
#include "src/world/entity/Entity.h"

#include <algorithm>

#include "src/base/NodeHelpers.h"
#include "src/state/role/CacheBuff.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/FrameEvents.h"
#include "src/world/resources/SoundMgr.h"

using engine::Color;
using engine::the;

namespace game {

namespace {

constexpr int ProjectileShadowOpacity = 100;
constexpr float NameFontSize = 28;
constexpr float NameOutline = 2;
constexpr float NameMaxWidth = 600;
constexpr float NameAboveHead = 20;

bool hasShadow(ENTITYTYPE type) {
    using enum ENTITYTYPE;
    return type == PLAYER || type == MONSTER || type == NPC || type == BARRIER ||
           type == DROPITEM || type == FLYPROP;
}

Color monsterNameColor(const MonsterRow* monster) {
    switch (monster ? monster->mosterType : 0) {
        case MONSTERTYPE_NORMAL: return colors::White;
        case MONSTERTYPE_ELITE: return {210, 60, 180};
        case MONSTERTYPE_BOSS: return colors::Red;
        default: return colors::Black;
    }
}

Color nameColor(const Entity& entity) {
    switch (entity.entityType) {
        case ENTITYTYPE::PLAYER: return entity.isCurrent ? Color{141, 222, 35} : colors::White;
        case ENTITYTYPE::MONSTER: return monsterNameColor(entity.monsterData);
        case ENTITYTYPE::NPC: return {238, 201, 96};
        case ENTITYTYPE::FLYPROP: return {0, 200, 200};
        case ENTITYTYPE::BARRIER: return {50, 50, 50};
        default: return colors::Black;
    }
}

}  // namespace

Entity::Entity(Stage& stage, ENTITYTYPE type, std::int64_t number) : Element(stage, type, number) {}

// Its life

void Entity::init(const Look& look) {
    Element::init(look);
    showChangeInstance.initHpBar();
    // Does nothing without a flypropId, and throws for an id that TB_flyprop does not have.
    updateFlyprop();
    hitRecordInstance.updateRecord();
    if (!hasShadow(entityType)) return;
    mShadow = engine::make<Shadow>();
    if (entityType == ENTITYTYPE::FLYPROP) mShadow->setOpacity(ProjectileShadowOpacity);
    if (const ArmatureRow* row = armatureData()) setShadow(row->shadowOffset, row->shadowSize);
}

void Entity::onEnter() {
    Element::onEnter();
    initNameLabel();
    initBuff();
    fixArmautrePlistFollowType(armature());
}

// The shadow is a sibling of the entity, which needs a parent first. Its fixed order of 100 puts
// it under figures whose order comes from their depth, which starts near 10000.
void Entity::onAfterEnter() {
    Element::onAfterEnter();
    if (!mShadow) return;
    parent()->addChild(mShadow, ZORDER_SHADOW);
    mShadow->follow(*this);
}

// The components come before Element::update, so a position that they change is seen in this same
// step and the followers do not lag behind by one.
Element::Moved Entity::update(float seconds) {
    checkRemainTime(seconds);
    updateInfoInstance.update(seconds);
    buffInfoInstance.update(seconds);
    playActionInstance.update(seconds);
    if (damageCDInstance) damageCDInstance->update(seconds);

    const Moved moved = Element::update(seconds);
    if (moved.node || moved.armature) {
        if (mShadow) mShadow->follow(*this);
        updateNameLabelPosition();
    }
    if (moved.node) {
        for (const auto& bound : mBoundComponents) {
            if (bound) bound->setPosition(position() + bound->positionOffset);
        }
    }
    if (moved.armature) {
        // Takes the new place of the display as the starting point; otherwise the armature would
        // count as moved in every later step.
        noteArmaturePosition();
        showChangeInstance.updateHpBarPosition();
    }
    return moved;
}

// With 0.05 seconds left and steps of 0.02, about 0.03 and 0.01 remain, and the third step goes
// below 0 and ends it. The time is cleared before dealDie, so this death is dealt once. Without a
// remainTime nothing is counted.
void Entity::checkRemainTime(double seconds) {
    if (!remainTime || (*remainTime -= seconds) > 0) return;
    remainTime.reset();
    updateInfoInstance.dealDie();
}

void Entity::onWillRemove() {
    Element::onWillRemove();
    if (mShadow) mShadow->removeFromParent();
    mShadow.reset();
    if (mNameLabel) mNameLabel->removeFromParent();
    mNameLabel.reset();
}

void Entity::onExit() {
    Element::onExit();
    // Nobody else would ever thaw what it has left behind.
    resumeEffects();
    removeFlyPropTips();
    removeAllCreateEntity();
}

void Entity::removeFlyPropTips() {
    for (const Entity* other : stage().getEntities()) {
        if (other->entityType == ENTITYTYPE::FLYPROPTIPS && other->belongEntityId == entityId) {
            stage().removeEntity(other->entityId);
        }
    }
}

void Entity::dealloc() {
    Element::dealloc();
    // Sounds go by the id, which by now may be that of its successor.
    if (stage().getEntity(entityId) == nullptr) the<SoundMgr>().stopAllSoundByEntity(entityId);
}

// Movements and buffs

void Entity::animationStartEvent(const std::string& movement) {
    Element::animationStartEvent(movement);
    hitRecordInstance.addActionCount();
}

void Entity::frameEvent(const engine::FrameEvent& event) {
    if (const auto table = getEventFormatTable(event.text)) applyFrameBuffs(*table);
}

// A buff named in both lists is added first and then taken away again.
void Entity::applyFrameBuffs(const EventFormatTable& event) {
    for (const int buffId : event.addbuff) {
        buffInfoInstance.addBuffs({{.buffId = buffId}}, BUFF_FROM_TYPE::FRAMEEVENT);
    }
    buffInfoInstance.removeBuffs(event.removebuff);
}

void Entity::initBuff() {
    if (entityType != ENTITYTYPE::PLAYER) return;
    std::vector<ServerBuff> buffs = the<CacheBuff>().getBuffsByPlayerId(id);
    // What has run out is known until the server takes it away.
    std::erase_if(buffs, [](const ServerBuff& buff) { return buff.time <= 0; });
    buffInfoInstance.addServerBuffs(buffs);
}

// Adds into a fresh pair, so the stored original and buff values stay as they are. Other kinds and
// other keys get nothing, which is not the same as a pair of zeros.
std::optional<AttributePair> Entity::getOrginValue(Attr key) const {
    if (!isPlayerOrMonster() || (key != Attr::cooldown && key != Attr::suckBlood)) return {};
    AttributePair sum{0, 0};
    sum += orginAttribute.pair(key);
    return sum += buffAttribute.pair(key);
}

void Entity::setAiValid(bool isValid) {
    // The turn is forced and happens while isAiValid still gives the old answer.
    if (!isValid) turnTo(ROLESTATE_STAND, true);
    mIsAiValid = isValid;
}

// Striking

void Entity::takeSideOf(const Entity& other) {
    team = other.team;
    friendTeams = other.friendTeams;
    enemyTeams = other.enemyTeams;
}

// The owner's flag decides for what he has let loose. When he has left the stage, or there never
// was one, the entity's own flag counts.
bool Entity::isReportedElsewhere() const {
    const Entity* owner = getBelongEntity();
    return !(owner != nullptr ? owner : this)->isHurtEnemyValid;
}

bool Entity::isHitValid(int frame) const {
    return !hitRecordInstance.isRecordedFrameIndex(frame) &&
           !(damageCDInstance && damageCDInstance->isCD());
}

// Asks about the target's state and this one's own record, not about distance or team. The weight
// of the skill is held against the weight of the state that the target is in.
bool Entity::isBeHitValid(const Entity& target) const {
    return target.isOnStage() && !target.isDead() && !target.attribute.is(Attr::unbeatable) &&
           target.isCanBeHit && StateMgr::isHitPriority(skillWeight, target.stateWeight) &&
           hitRecordInstance.isHitValid(target.entityId);
}

// Looks the boxes up again only when the movement or the armature has changed. A result of none is
// kept as well, so a movement without boxes is not searched for at each call.
const ActionBoxes* Entity::boxes() const {
    const std::string& armatureRes = getArmatureRes();
    const std::string& movement = getAction();
    if (movement != mKnownBoxes.action || armatureRes != mKnownBoxes.armatureRes) {
        mKnownBoxes = {armatureRes, movement, AnimationBoxMgr::getBoxs(armatureRes, movement)};
    }
    return mKnownBoxes.boxes;
}

const FlypropRow* Entity::updateFlyprop() {
    if (flypropId == 0) return nullptr;
    const FlypropRow* row = the<Tables>().TB_flyprop.find(flypropId);
    if (row == nullptr) {
        throw engine::Error("Entity:updateFlyprop flypropData为nil, flypropId为" +
                            std::to_string(flypropId));
    }
    // Replaces the whole struct: a former skill becomes null, so that read goes to the
    // projectile's row, and the level values return to 1.
    skillData = {.flyprop = row};
    skillWeight = StateMgr::getFlypropWeight(row);
    hitPause = row->pauseHitTime;
    beHitPause = row->pauseBeHitTime;
    isCanBeHit = row->isCanBeHit;
    // A row without a rest leaves a damageCDInstance that is already there untouched.
    if (row->damageCD > 0) createDamageCDInstance(row->damageCD, DAMAGECDTYPE::ALWAYS);
    return row;
}

// How it looks

void Entity::initNameLabel() {
    // Entering a second time keeps the label that exists.
    if (!shownName || mNameLabel) return;
    const auto label = createLabel(*shownName, NameFontSize, nameColor(*this));
    label->setOutline(NameOutline);
    label->setMaxWidth(NameMaxWidth);
    mNameLabel = label;
    if (isCurrent) {
        parent()->addChild(label, ShowChange::ZORDER_LABEL);
    } else {
        addChild(label, -1);
    }
    updateNameLabelPosition();
}

// A body height of 150 and a display 30 above the ground give 150 + 20 + 30 = 200. The hero's
// label hangs in the parent, so at (400, 120) it goes to (400, 320); another's label is a child
// and goes to (0, 200).
void Entity::updateNameLabelPosition() {
    if (!mNameLabel) return;
    const float height = getMountHeight().value_or(bodyHeight()) + NameAboveHead + getZPoint();
    mNameLabel->setPosition((isCurrent ? position() : engine::Point{}) + engine::Point{0, height});
}

std::optional<float> Entity::nameHeight() const {
    const ArmatureRow* row = armatureData();
    if (row == nullptr || row->nameHeight <= 0) return std::nullopt;
    return static_cast<float>(row->nameHeight);
}

float Entity::bodyHeight() const {
    return nameHeight().value_or(display().contentSize().height * armatureRatio().y);
}

void Entity::setShadow(engine::Point offset, std::optional<engine::Size> size) {
    if (!mShadow) return;
    mShadow->setShape(offset, size);
    mShadow->follow(*this);
}

void Entity::setVisible(bool isVisible) {
    Element::setVisible(isVisible);
    // The hero's label is not a child of his node and would stay in sight without this.
    if (mNameLabel) mNameLabel->setVisible(isVisible);
}

void Entity::setAllVisible(bool isVisible) {
    setVisible(isVisible);
    if (mShadow) mShadow->setVisible(isVisible);
}

// Stopping an action halfway leaves its tint or opacity where it was, so both are set back.
void Entity::stopDisplay() {
    display().stopAllActions();
    display().setOpacity(255);
    reSetArmatureColor();
}

// While selected, another call changes nothing, not even for a different colour.
void Entity::selected(Color color) {
    if (!std::exchange(mIsSelected, true)) display().setColor(color);
}

void Entity::unselected() {
    if (std::exchange(mIsSelected, false)) display().setColor(colors::White);
}

// What it has made

void Entity::addCreateEntityId(const std::string& createdId) {
    if (!createdId.empty() && !isHaveCreateEntityId(createdId)) {
        mCreateEntityIds.push_back(createdId);
    }
}

// The id is taken out before dealDie, so a death that leads back here finds nothing more to do.
// For one that has already left, only the id goes.
void Entity::removeCreateEntityId(const std::string& createdId) {
    Entity* created = stage().getEntity(createdId);
    if (std::erase(mCreateEntityIds, createdId) > 0 && created != nullptr) {
        created->updateInfoInstance.dealDie();
    }
}

// Passes a copy of the front id, because erasing shifts the strings that a reference would point
// to. Each pass drops at least that id, and ids added on the way are ended too.
void Entity::removeAllCreateEntity() {
    while (!mCreateEntityIds.empty()) removeCreateEntityId(std::string(mCreateEntityIds.front()));
}

bool Entity::isHaveCreateEntityId(const std::string& createdId) const {
    return std::ranges::find(mCreateEntityIds, createdId) != mCreateEntityIds.end();
}

// Unbinding first keeps a component from being listed twice and clears out those that are gone.
void Entity::bindSkillComponent(Element& component) {
    unbindSkillComponent(component);
    mBoundComponents.emplace_back(&component);
}

void Entity::unbindSkillComponent(const Element& component) {
    std::erase_if(mBoundComponents,
                  [&](const auto& bound) { return !bound || bound.get() == &component; });
}

void Entity::onTurned(float /*scaleX*/) {
    for (const auto& bound : mBoundComponents) {
        // Uses setDirection and not updateDirection, so a bound component turns even if its own
        // facing is locked.
        if (bound) bound->setDirection(direction() == ELEMENTDIRE::RIGHT ? 1 : -1);
    }
}

// Stores the action count of this moment, by which pauseEffects later tells the effects of one
// action from those of earlier ones.
void Entity::addEffect(Element& effect) {
    std::erase_if(mEffects, [](const SkillEffect& former) { return !former.element; });
    mEffects.push_back({&effect, hitRecordInstance.actionCount()});
    if (isFrozen()) effect.setFrozen(true);
}

void Entity::pauseEffects(int actionCount) {
    for (const SkillEffect& effect : mEffects) {
        if (effect.element && effect.createActionCount == actionCount) {
            effect.element->setFrozen(true);
        }
    }
}

// Thaws all effects whatever their count, since the action may have changed since they were
// frozen.
void Entity::resumeEffects() {
    for (const SkillEffect& effect : mEffects) {
        if (effect.element) effect.element->setFrozen(false);
    }
}

// The entries stay in the list; addEffect sweeps them out once their elements are gone.
void Entity::removeEffects(std::string_view armatureRes) {
    for (const SkillEffect& effect : mEffects) {
        if (effect.element && effect.element->getArmatureRes() == armatureRes) {
            stage().removeEntity(effect.element->entityId);
        }
    }
}

}  // namespace game
