/*
 * Brings monsters onto the stage: it looks up the row, fills in figures and sides, plays the
 * entrance and hands the monster over to Minds. create first makes the object and then inits it,
 * because the starting place needs mMoveVec from the constructor. onEnter begins the walk and the
 * effect and settles the side; onAfterEnter asks for a mind, at once or when the time of the
 * entrance is over.
 */
#include "src/world/role/Monster.h"

#include "engine/base/Log.h"
#include "src/base/NodeHelpers.h"
#include "src/rules/fight/AttributeSources.h"
#include "src/world/resources/Figures.h"
#include "src/world/role/Minds.h"

using engine::the;
using engine::whileAlive;
namespace act = engine::act;

namespace game {

namespace {

/// One who comes from further up begins so much smaller for each point of depth.
constexpr float ScalePerDepth = 0.0005f;

// A percentage: 80 gives 0.8. Zero or less counts as natural size.
float ownScale(const MonsterRow& row) {
    return row.modelScale > 0 ? static_cast<float>(row.modelScale) / 100 : 1;
}

}  // namespace

std::shared_ptr<Monster> Monster::create(Stage& stage, const Record& record) {
    const MonsterRow* row = the<Tables>().TB_monster.find(record.monsterId);
    if (row == nullptr) {
        engine::log::complain("no monster " + std::to_string(record.monsterId));
        return nullptr;
    }
    auto monster = engine::make<Monster>(stage, record, *row);
    // For one who walks in, this gives back the way's own point: bound for (500, 200) from (300,
    // 150), mMoveVec is (200, 50) and it starts at (300, 150).
    monster->init({.armatureRes = row->armature,
                   .position = record.position - monster->mMoveVec,
                   .direction = record.direction,
                   .originScale = ownScale(*row)});
    return monster;
}

Monster::Monster(Stage& stage, const Record& record, const MonsterRow& row)
    : Role(stage, ENTITYTYPE::MONSTER, record.id), monsterId(record.monsterId) {
    monsterData = &row;
    shownName = row.mosterName;
    level = row.mosterLevel;
    flypropId = row.flyPropId;
    passiveSkill = row.passiveSkillId;
    isBeHitMove = row.isBeHitMove;
    dieEffect = row.dieEffect;
    team = ENTITYTEAM::MONSTER;
    friendTeams = {ENTITYTEAM::MONSTER};
    enemyTeams = {ENTITYTEAM::PLAYER};

    orginAttribute = the<AttributeSources>().getMonsterOrginAttribute(row);
    attribute = the<AttributeMgr>().getEntityWholeAttribute(NO_PROFESSION, orginAttribute);
    // Comes after the whole attribute, which would otherwise overwrite it. A record with no hp
    // left makes one that is dead on entering.
    if (record.hp) attribute.set(Attr::hp, *record.hp);

    isAppear = row.appearAction.has_value();
    if (walksIn()) {
        const EntranceWay& way = row.appearAction->way;
        mMoveVec =
            record.position - engine::Point{static_cast<float>(way.x), static_cast<float>(way.y)};
    }
}

bool Monster::walksIn() const {
    return monsterData->appearAction && monsterData->appearAction->kind == Entrance::KindIs::walk;
}

void Monster::onEnter() {
    Role::onEnter();
    if (walksIn() && !isDead()) playAppearAction();
    playAppearEffect();
    initTeamInfo();
}

// The entrance is timed by the ground, since a change of state ends the monster's own actions.
void Monster::onAfterEnter() {
    Role::onAfterEnter();
    if (!monsterData->appearAction) return bindingAiToSelf();
    const auto arrive = whileAlive(this, [this] {
        isAppear = false;
        bindingAiToSelf();
    });
    // Times the entrances of other kinds too, which have no walk to end them. If the monster dies
    // meanwhile, bindingAiToSelf gives it no mind.
    stage().getGround().runAction(
        act::sequence(act::wait(monsterData->appearAction->way.seconds), act::call(arrive)));
}

void Monster::playAppearAction() {
    const double seconds = monsterData->appearAction->way.seconds;
    const float scale = ownScale(*monsterData);
    // With mMoveVec.y at -200 it begins at 1 - 200 * 0.0005 = 0.9 of its own scale and grows to
    // the full one on the way. Coming from below, it keeps its scale throughout.
    setScale(mMoveVec.y > 0 ? scale : scale * (1 + mMoveVec.y * ScalePerDepth));
    // Has to precede the actions below, which the change of state would end.
    turnTo(ROLESTATE_RUN);
    runAction(act::scaleTo(seconds, scale));
    runAction(act::sequence(act::moveBy(seconds, mMoveVec), act::call([this] {
                                isAppear = false;
                                turnTo(ROLESTATE_STAND);
                            })));
}

void Monster::playAppearEffect() {
    if (!monsterData->appearEffectArmature) return;
    // A step later, so that a cut-scene which hides the monster at once is not spoilt by it.
    const auto show = whileAlive(this, [this, place = position(), order = zOrder()] {
        const auto& look = *monsterData->appearEffectArmature;
        const auto effect = mIsShowAppearEffect ? createArmature(look.armature) : nullptr;
        if (!effect) return;
        effect->setPosition(place);
        effect->setScale(static_cast<float>(look.scale));
        registerRemoveAfterArmaturePlayEnd(effect.get());
        effect->play(look.action, engine::Armature::Loop::Once);
        mAppearEffect = stage().getGround().add(effect, order);
    });
    stage().getGround().runAction(act::call(show));
}

void Monster::setAllVisible(bool isVisible) {
    Role::setAllVisible(isVisible);
    remvoeAppearEffect();
}

void Monster::remvoeAppearEffect() {
    mIsShowAppearEffect = false;
    if (mAppearEffect) mAppearEffect->removeFromParent();
}

void Monster::initTeamInfo() {
    // Without a hero on the stage, a friendly one keeps the sides from the constructor, with
    // players as enemies.
    const Entity* hero = stage().getCurrentPlayer();
    if (hero && monsterData->camp == MonsterRow::CampIs::friend_) takeSideOf(*hero);
}

void Monster::bindingAiToSelf() {
    if (!isOnStage() || isDead()) return;
    if (auto* minds = follower<Minds>()) minds->bindMonster(*this);
}

}  // namespace game
