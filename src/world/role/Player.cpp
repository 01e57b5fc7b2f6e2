/*
 * Builds a figure in a hero's shape from a record and works out its attributes. The constructor
 * first finds out whether it is the own hero, since that decides whether sourcesOf reads the
 * caches or the record; halo, mounts, passive skills and attributes then follow from these
 * sources. init comes after the constructor and, in a fight, reports a passive skill against dying
 * to the server.
 */
#include "src/world/role/Player.h"

#include "engine/base/Log.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/rules/fight/Passives.h"
#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/attributes/PlayerSkills.h"
#include "src/state/role/DTRole.h"

using engine::the;
using engine::Value;

namespace game {

namespace {

PlayerSources sourcesOf(const Player::Record& record, bool isCurrent) {
    if (isCurrent) {
        // Only profession and level are taken from the record here; its equipment, skills, halo
        // and mounts go unheeded for the own hero.
        PlayerSources own = getCurrentPlayerSources();
        own.profession = record.professionId;
        own.level = record.level;
        return own;
    }
    return {.profession = record.professionId,
            .level = record.level,
            .equips = record.equips,
            .heroBooks = record.expList,
            .passiveSkills =
                getPassiveSkill(engine::the<Tables>(), record.skillLevIdsForAi, record.equips),
            .halo = record.haloData,
            .mounts = record.mountData,
            .equipUp = record.equipUpData};
}

}  // namespace

std::shared_ptr<Player> Player::create(Stage& stage, const Record& record) {
    const Tables& tables = the<Tables>();
    if (!tables.TB_createRole.find(record.professionId) ||
        !tables.TB_armature.find(record.armatureId)) {
        engine::log::complain("no player of profession " + std::to_string(record.professionId) +
                              " with the armature " + record.armatureId);
        return nullptr;
    }
    auto player = engine::make<Player>(stage, record);
    player->init({.armatureRes = record.armatureId,
                  .position = record.position,
                  .direction = record.direction});
    return player;
}

Player::Player(Stage& stage, const Record& record)
    : Role(stage, ENTITYTYPE::PLAYER, record.id),
      vip(record.vip),
      skillLevIdsForAi(record.skillLevIdsForAi) {
    isCurrent = id == the<DTRole>().mPlayerID;
    shownName = record.name;
    professionId = record.professionId;
    level = record.level;
    clothesId = record.clothesId;
    team = ENTITYTEAM::PLAYER;
    friendTeams = {ENTITYTEAM::PLAYER};
    enemyTeams = {ENTITYTEAM::MONSTER, ENTITYTEAM::BARRIER};

    const PlayerSources sources = sourcesOf(record, isCurrent);
    haloData = sources.halo;
    mountData = sources.mounts;
    passiveSkill = sources.passiveSkills;
    // The own hero's skills come from the cache; those of others are worked out from their rows of
    // the skill book, which the initialiser list has already copied.
    initiativeSkill = isCurrent ? getCurrentPlayerInitiativeSkill()
                                : getInitiativeSkillWithArray(skillLevIdsForAi);
    orginAttribute = the<AttributeSources>().getPlayerOrginAttribute(sources);
    attribute = the<AttributeMgr>().getEntityWholeAttribute(professionId, orginAttribute);
    // Nobody lies dead in a town.
    if (record.hp && stage.isFightType()) attribute.set(Attr::hp, *record.hp);

    // Where several meet, everybody's own client reports what he deals and takes.
    const SceneType scene = stage.getSceneType();
    // A town shown as a preview is no street, so its figures keep both switches on, as the own
    // hero does in any scene.
    const bool isInStreet = scene == SCENE_TYPE_TOWN && !stage.isPreview();
    if (!isCurrent && (isInStreet || isSharedFight(scene))) {
        isChangeHpValid = isHurtEnemyValid = false;
    }
}

void Player::init(const Look& look) {
    Role::init(look);
    if (stage().isFightType() && !stage().isPreview()) sendWillDieSkill();
}

void Player::sendWillDieSkill() const {
    const std::string* highest = nullptr;
    for (const std::string& passiveId : passiveSkill) {
        const PassiveSkillDataRow* row = the<Tables>().TB_passiveSkillData.find(passiveId);
        if (!row || row->startCondition != PassiveSkillDataRow::StartConditionIs::aboutToDie)
            continue;
        // Compared as numbers, because as text "900" would beat "1000". Of several skills that
        // start at the point of death, only the one with the highest id is sent. The pointer leads
        // into passiveSkill, which must not change before the sending.
        if (!highest || Value(passiveId).number() > Value(*highest).number()) highest = &passiveId;
    }
    // With no such skill the server is told nothing.
    if (highest == nullptr) return;
    the<GnetMgr>().send(protocolno::COMMON_SCENE_PLAYER_PASSIVE_SKILL,
                        Value::list({Value::list({id, *highest})}));
}

}  // namespace game
