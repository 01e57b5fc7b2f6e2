/*
 * Gives monsters, players and clones their minds and lets those minds act. The bind methods choose
 * the kind of mind and its skills and pass it to add, which keeps it twice: in mMinds for the
 * turns and in mByEntityId for lookup. The two have to change together, as they do in add, forget
 * and destroy. Minds act by turns in update, and at once when an event tells of a finished walk or
 * skill or of a blow. roleDie removes whoever is gone and clears him from the targets of the rest.
 */
#include "src/world/ai/AiMgr.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/tables/MindCheck.h"
#include "src/world/ai/minds/AiCoffin.h"
#include "src/world/ai/minds/AiCure.h"
#include "src/world/ai/minds/AiMate.h"
#include "src/world/ai/minds/AiSpreadFairy.h"
#include "src/world/ai/minds/AiStand.h"
#include "src/world/ai/minds/AiTouch.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"

namespace game {

using engine::callback;
using engine::make;
using engine::the;

namespace {

/// The one skill on the buttons that a hero who fights by himself leaves alone.
constexpr std::string_view SkillForHandsOnly = "1011";

/// A wave comes in one step, and would search all its ways in one step ever after. So a crowd takes
/// turns, over fewer steps than lie between two ticks of one mind.
constexpr std::size_t LeastTurnsInAStep = 4;
constexpr std::size_t StepsForAllTurns = 10;

std::shared_ptr<AiEntity> makeMind(AiClass kind, Monster& monster) {
    switch (kind) {
        case AiClass::AiCure: return make<AiCure>(monster);
        case AiClass::AiSpreadFairy: return make<AiSpreadFairy>(monster);
        case AiClass::AiStand: return make<AiStand>(monster);
        case AiClass::AiTouch: return make<AiTouch>(monster);
        case AiClass::AiCoffin: return make<AiCoffin>(monster);
        // The common mind is made after the switch, so that a value which no case names gets one
        // as well.
        case AiClass::AiMonsterCommon: break;
    }
    return make<AiMonsterCommon>(monster);
}

std::vector<std::string> normalAttacksOf(const Player& hero) {
    const CreateRoleRow* profession = the<Tables>().TB_createRole.find(hero.professionId);
    return profession != nullptr ? profession->normalattackA : std::vector<std::string>{};
}

std::vector<std::string> allAttacksOf(const Player& other) {
    std::vector<std::string> skillIds = normalAttacksOf(other);
    skillIds.insert(skillIds.end(), other.initiativeSkill.begin(), other.initiativeSkill.end());
    return skillIds;
}

void fillEnergy(Player& other) {
    // A role without energyEventInstance is left as it is. Rivals and mates are filled up before
    // they get their minds; the hero and clones are not.
    if (auto& energy = other.energyEventInstance) energy->setEnergyValue(energy->maxEnergy());
}

}  // namespace

AiMgr::AiMgr() = default;
AiMgr::~AiMgr() = default;

void AiMgr::start() {
    if (isStarted()) return;
    auto& events = the<NotifyMgr>();
    events.reg(fight::Died, callback<&AiMgr::roleDie>(this));
    // Leaving is handled like dying, since in both cases the mind has to go and the others have to
    // drop their target.
    events.reg(fight::PlayerLeft, callback<&AiMgr::roleDie>(this));
    events.reg(fight::WalkEnds, callback<&AiMgr::onRoleNeedUpdate>(this));
    events.reg(fight::SkillEnded, callback<&AiMgr::onRoleNeedUpdate>(this));
    events.reg(fight::Struck, callback<&AiMgr::onRoleBehit>(this));
    mTick.start([this](double) { update(); }, 0);
}

void AiMgr::destroy() {
    the<NotifyMgr>().unregWithObj(this);
    mTick.stop();
    // Others may still keep a hold. It is forgotten here, so the next call of hold makes a new one
    // instead of sharing the old.
    mHold.reset();
    mByEntityId.clear();
    mMinds.clear();
}

Minds::Hold AiMgr::hold() {
    Hold held = mHold.lock();
    // The manager only observes the token. All who ask while it lives share the same one, and it
    // expires when the last of them lets go; a strong pointer kept here would make it last for
    // ever.
    if (!held) mHold = held = std::make_shared<char>();
    return held;
}

void AiMgr::bindMonster(Monster& monster) {
    const MonsterRow& row = *monster.monsterData;
    const std::string id = std::to_string(row.mosterId);
    const std::optional<AiClass> kind = aiClassNamed(row.aiClass);
    // A monster whose row names no known kind, or has mistakes in it, gets no mind. That is
    // logged, with the first mistake only, and the game goes on.
    if (!kind) {
        engine::log::complain("配置表找不到该怪要绑定的ai:" + id);
    } else if (const auto mistakes = mindMistakes(row, the<Tables>()); !mistakes.empty()) {
        engine::log::complain("the monster " + id + " stands still: " + mistakes.front().text());
    } else {
        add(makeMind(*kind, monster));
    }
}

void AiMgr::bindClone(Player& clone, std::vector<std::string> skillIds, int difficulty) {
    add(make<AiRole>(clone, skillIds, difficulty));
}

bool AiMgr::isFighting(const Entity& role) const {
    const auto mind = find(role.entityId);
    return mind && mind->isFighting();
}

bool AiMgr::bindingAiToPlayer(Stage& stage) {
    auto* hero = dynamic_cast<Player*>(stage.getCurrentPlayer());
    // The cast gives null both when there is no current player and when it is something other than
    // a Player; nothing is bound then, and the caller hears false.
    if (hero == nullptr) return false;
    std::vector<std::string> skillIds = normalAttacksOf(*hero);
    for (const std::string& id : the<CacheSkillQuickSet>().getNormalSkill()) {
        const bool isEmptySeat = the<Tables>().TB_skilldata.find(id) == nullptr;
        if (!isEmptySeat && id != SkillForHandsOnly) skillIds.push_back(id);
    }
    add(make<AiRole>(*hero, skillIds));
    return true;
}

void AiMgr::bindingAiToRival(Player& rival) {
    fillEnergy(rival);
    add(make<AiRole>(rival, allAttacksOf(rival)));
}

void AiMgr::bindMate(Player& mate) {
    fillEnergy(mate);
    add(make<AiMate>(mate, allAttacksOf(mate)));
}

void AiMgr::add(std::shared_ptr<AiEntity> mind) {
    engine::check(mind != nullptr, "there is no mind to add");
    // find passes over the dead, so only a living mind blocks a second one of the same id. The
    // first then stays and the new one is dropped before its onEnter.
    if (find(mind->entityId) != nullptr) return engine::log::debug("repeat ai id error");
    // A former role of this id may have left without a word.
    forget(mind->entityId);
    mind->onEnter();
    // The map takes its copy first, because the next line moves the pointer away and leaves `mind`
    // empty.
    mByEntityId[mind->entityId] = mind;
    mMinds.push_back(std::move(mind));
}

void AiMgr::unbindingAiByRole(const Entity* role) {
    if (role != nullptr) forget(role->entityId);
}

void AiMgr::forget(const std::string& entityId) {
    // The extracted entry holds the mind until the end of the statement, so it can still be
    // compared while it is erased from the vector. An id that is not in the map changes nothing.
    if (const auto gone = mByEntityId.extract(entityId)) std::erase(mMinds, gone.mapped());
}

std::shared_ptr<AiEntity> AiMgr::find(const std::string& entityId) const {
    const auto found = mByEntityId.find(entityId);
    // A mind that has died counts as absent although it stays in both containers until forget
    // removes it, so callers need only test for null.
    return found == mByEntityId.end() || found->second->isDied() ? nullptr : found->second;
}

void AiMgr::update() {
    const double now = the<engine::Clock>().processClock();
    // 20 minds get 4 turns, the least there is, and 100 get 100 / 10 + 1 = 11, so ten steps are
    // enough to reach them all.
    std::size_t turns = std::max(LeastTurnsInAStep, mMinds.size() / StepsForAllTurns + 1);
    // Minds come and go by what the others do, and any of them may begin a hold.
    for (const std::shared_ptr<AiEntity>& mind : std::vector(mMinds)) {
        if (turns == 0 || !getRunState()) return;
        // A mind that is not due costs no turn. Due ones that find no turn left wait for a later
        // step.
        if (!mind->checkUpdate(now)) continue;
        --turns;
        // The loop runs over a copy, so a mind may have been removed or replaced since the step
        // began. Only the one still registered under its id acts; if nobody living is, what
        // remains under that id is removed.
        const std::shared_ptr<AiEntity> present = find(mind->entityId);
        if (present == mind) mind->update();
        if (!present) forget(mind->entityId);
    }
}

void AiMgr::onRoleNeedUpdate(const NotifyEvent& event) {
    // This update comes on top of the turns, so a role goes on as soon as its walk or skill has
    // ended.
    if (const auto mind = find(event.data["entityId"].text())) mind->update();
}

void AiMgr::onRoleBehit(const NotifyEvent& event) {
    const auto mind = find(event.data["behitEntityId"].text());
    if (!mind) return;
    const Role& victim = mind->blackboard.model;
    Entity* attacker = victim.stage().getEntity(event.data["hitEntityId"].text());
    // A blow draws no answer if it comes from a flying prop or from someone the stage no longer
    // knows.
    if (attacker == nullptr || attacker->entityType == ENTITYTYPE::FLYPROP) return;
    if (!isEnemyEntity(victim, *attacker)) return;
    // The attacker has to be on the blackboard before the update, so that the mind can take him
    // into account this very time.
    mind->blackboard.tempTarget = attacker;
    mind->update();
}

void AiMgr::roleDie(const NotifyEvent& event) {
    const std::string entityId = event.data["entityId"].text();
    engine::log::debug("AiMgr:roleDie(notifyObj)" + entityId);
    if (find(entityId)) engine::log::debug("移除对象" + entityId);
    // Forgetting comes first, so the loop below visits only the minds that remain.
    forget(entityId);
    for (const std::shared_ptr<AiEntity>& mind : mMinds) {
        Blackboard& board = mind->blackboard;
        // The departed may be any of the three targets of a mind, or several at once, so each is
        // compared by entity id and emptied on its own.
        for (Noticed* noticed : {&board.target, &board.tempTarget, &board.cureTarget}) {
            if (*noticed && noticed->get()->entityId == entityId) *noticed = {};
        }
    }
}

}  // namespace game
