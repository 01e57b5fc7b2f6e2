/*
 * Collects the armatures, sounds and pictures of a scene by following references from table to
 * table. Each armature passes through `add`, which drops repeats and keeps the order of first
 * mention. Skills and monsters can lead to further ones, so each walk remembers the ids it has met
 * and ends even when they refer back to each other. The order in the constructor matters, because
 * the hit effects are looked up from the armatures gathered before them.
 */
#include "src/world/resources/SceneResources.h"

#include "engine/base/Errors.h"
#include "src/base/global.h"
#include "src/rules/fight/SkillDataMgr.h"
#include "src/state/role/RoleRecord.h"
#include "src/tables/Tables.h"
#include "src/tables/Ultimates.h"

namespace game {

using namespace engine;

namespace {

/// Light, sparks, dust and marks that any scene may show at any time.
constexpr const char* Everywhere[] = {"13030201", "13030202", "13030203", "13030204", "13030209",
                                      "13030206", "13030211", "26000015", "26000019", "13070001",
                                      "13030073", "26000020", "26000021"};

// For skills that must exist: a missing row is an error here, while `addBarriers` passes over one.
const SkilldataRow& skillRow(const std::string& id) {
    const SkilldataRow* row = the<Tables>().TB_skilldata.find(id);
    check(row != nullptr, "技能表找不到id:" + id);
    return *row;
}

}  // namespace

SceneResources::SceneResources(const SceneCast& cast) {
    const SceneRow* scene = the<Tables>().TB_scene.find(cast.mapId);
    // A map without a row is treated like a town, so nothing particular to fights is gathered for
    // it.
    mIsFight = scene != nullptr && scene->scene_type != SceneRow::Scene_typeIs::town;

    addPlayers();
    // In a town the list is replaced by an empty one. In a fight only active skills count, and
    // unknown rows are passed over.
    for (const int id : mIsFight ? cast.skills : std::vector<int>()) {
        const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(id);
        if (skill != nullptr && skill->skill_type == SkillLevRow::Skill_typeIs::active) {
            addSkill(skill->skillDataID);
        }
    }
    addMonsters(cast.monsters);
    addBarriers(cast.barriers);
    for (const std::string& id : cast.npcs) {
        if (const NpcRow* npc = the<Tables>().TB_npc.find(id)) add(npc->armature);
    }
    // Has to follow players, skills, monsters and barriers, since it searches the armatures known
    // so far; what is added later is not searched.
    if (mIsFight) addHitEffects();
    addDoors(cast.mapId);
    if (mIsFight) {
        for (const AttributeRow& attribute : the<Tables>().TB_attribute) add(attribute.armature);
    }
    for (const char* id : Everywhere) add(id);
    if (!mIsFight) return;
    addDrops();
    add(SlowMotionStreaks);
    add(LostEnemyArrow);
    mPictures.insert({PlainDigits, LoudDigits});
    addHudPictures(cast.mapId);
}

std::vector<std::string> SceneResources::ofSkillPreview(const std::string& figure,
                                                        const std::vector<std::string>& skills) {
    // Starts empty, without the players and common effects that the public constructor would add.
    SceneResources preview;
    preview.addComponents(figure);
    std::set<std::string> met;
    for (const std::string& skill : skills) {
        // Follows `nextPart` until it is empty or already met: A, B, A ends at the second A. As
        // `met` serves all skills, a part shared by two of them is read once.
        for (std::string id = skill; !id.empty() && met.insert(id).second;) {
            const SkilldataRow& row = skillRow(id);
            preview.addSkillFigure(row.armature);
            for (const int buff : row.useSelfBuff) preview.addBuffEffects(buff);
            id = row.nextPart;
        }
    }
    return preview.mArmatures;
}

// Goes through all professions in separate rounds, so that every figure comes before the first
// skill, and the skills before the figures' components. In a town it ends after the figures and
// their sounds.
void SceneResources::addPlayers() {
    std::vector<std::string> figures;
    for (const CreateRoleRow* profession : the<Tables>().TB_createRole.inOrder()) {
        figures.push_back(mIsFight ? profession->armatureFight : profession->armature);
        add(figures.back());
        addSounds(profession->sound);
    }
    if (!mIsFight) return;
    for (const std::string& figure : figures) {
        const ArmatureRow* row = the<Tables>().TB_armature.find(figure);
        check(row != nullptr, "骨骼表找不到id:" + figure);
        for (const std::string& skill : row->defaultSkill) addSkill(skill);
    }
    for (const std::string& figure : figures) addComponents(figure);
}

// Monsters may call others, which may call others again; so the list grows while it is walked.
void SceneResources::addMonsters(std::vector<int> monsters) {
    std::set<int> met;
    // Walks by index, because `push_back` may move the elements and would invalidate iterators.
    for (std::size_t i = 0; i < monsters.size(); ++i) {
        // If 7 calls 8 and 8 calls 7, the list becomes 7, 8, 7 and the last entry is skipped here.
        if (!met.insert(monsters[i]).second) continue;
        const MonsterRow* monster = the<Tables>().TB_monster.find(monsters[i]);
        check(monster != nullptr, "怪物表找不到id:" + std::to_string(monsters[i]));
        add(monster->armature);
        addComponents(monster->armature);
        for (const std::string& skill : monster->skillIds) addSkill(skill);
        for (const std::string& skill : monster->passiveSkillId) addPassiveSkill(skill);
        if (monster->appearEffectArmature) add(monster->appearEffectArmature->armature);
        if (monster->alwaysCallMoster) monsters.push_back(monster->alwaysCallMoster->monster);
        for (const CallAtDeath& call : monster->deadCallMoster) monsters.push_back(call.monster);
        addSounds(monster->sound);
        if (monster->dieEffect) add(monster->dieEffect->armature);
        const ArmatureRow* figure = the<Tables>().TB_armature.find(monster->armature);
        // Without a row for the figure there is neither a death effect of its own nor a head icon
        // to add.
        if (figure == nullptr) continue;
        if (figure->dieEffect) add(figure->dieEffect->armature);
        if (monster->mosterType == MONSTERTYPE_BOSS && !figure->headIcon.empty()) {
            mPictures.insert("res/icon/role/" + figure->headIcon);
        }
    }
}

// An unknown barrier is passed over, unlike an unknown monster. Of its skill only the two sounds
// are taken, not the figures or what follows.
void SceneResources::addBarriers(const std::vector<int>& barriers) {
    for (const int id : barriers) {
        const BarrierRow* barrier = the<Tables>().TB_barrier.find(id);
        if (barrier == nullptr) continue;
        add(barrier->armatureId);
        addComponents(barrier->armatureId);
        const SkilldataRow* skill = the<Tables>().TB_skilldata.find(barrier->skillId);
        if (skill != nullptr) addSounds({skill->soundId, skill->hitSoundId});
    }
}

void SceneResources::addHitEffects() {
    // Walks a copy, as `add` appends to `mArmatures` and could move it during the loop. The
    // effects found here are therefore not searched in turn.
    for (const std::string& figure : std::vector(mArmatures)) {
        const ActionBoxDataRow* boxes = the<Tables>().ActionBoxData.find(figure);
        if (boxes == nullptr) continue;
        for (const auto& [movement, action] : boxes->actions) {
            // Only the first box of an action is read below, so there must be one.
            if (action.abox.empty()) continue;
            add(action.abox.front().attr.l1id);
            add(action.abox.front().attr.l2id);
        }
    }
    // Takes the effects of all barriers in the table, whether or not they are in the cast.
    for (const BarrierRow& barrier : the<Tables>().TB_barrier) {
        if (!barrier.beHitEffect) continue;
        for (const std::string& effect : *barrier.beHitEffect) add(effect);
    }
}

void SceneResources::addDoors(int mapId) {
    const auto* ground = the<Tables>().ScenesGridAndDistributeData.find(mapId);
    if (ground == nullptr) return;
    for (const DoorPlace& place : ground->doorDistributeData) {
        if (const DoorRow* door = the<Tables>().TB_door.find(place.id)) add(door->armatureId);
    }
}

void SceneResources::addDrops() {
    for (const DropItemBehaviorRow& drop : the<Tables>().TB_dropItemBehavior) {
        // Without a movement it is a picture.
        if (drop.selfArmatureRes.action.empty()) {
            mPictures.insert(drop.selfArmatureRes.res);
        } else {
            add(drop.selfArmatureRes.res);
        }
        for (const auto& effect :
             {drop.shineArmature, drop.roleShineArmature, drop.getBeginAppendArmature,
              drop.getEndAppendArmature, drop.dropAnimEndAppendArmature}) {
            if (effect) add(effect->armature);
        }
    }
    // Every piece of equipment and every item in the tables is included, whatever the map.
    for (const EquipmentRow& piece : the<Tables>().TB_equipment) mPictures.insert(piece.drop_icon);
    for (const PropsItemRow& item : the<Tables>().TB_propsItem) mPictures.insert(item.drop_icon);
}

void SceneResources::addHudPictures(int mapId) {
    const Tables& tables = the<Tables>();
    for (const BuffRow& buff : tables.TB_Buff) mPictures.insert(buff.icon);
    for (const CreateRoleRow& profession : tables.TB_createRole) {
        mPictures.insert(RoleRecord::getProfessionHeadByProfession(profession.id));
    }
    for (const BarrageRow& talk : tables.TB_barrage) {
        if (!std::to_string(talk.id).starts_with(std::to_string(mapId))) continue;
        for (const BarrageLine& said : talk.barrageData) {
            if (said.head != "-1") mPictures.insert(said.head);
        }
    }
}

// The chain is gathered in an object of its own, whose `mKnown` starts empty. Otherwise
// `addSkillStep` would leave out followers merely because the scene already has their armature.
// `add` then removes the repeats while merging.
void SceneResources::addSkill(const std::string& skillId) {
    SceneResources chain;
    std::set<std::string> met;
    chain.addSkillStep(skillId, met);
    for (const std::string& armature : chain.mArmatures) add(armature);
    mSounds.merge(chain.mSounds);
}

void SceneResources::addSkillStep(const std::string& skillId, std::set<std::string>& met) {
    // An empty id ends the chain, and one already met ends a circle.
    if (skillId.empty() || !met.insert(skillId).second) return;
    const SkilldataRow& skill = skillRow(skillId);
    addSkillFigure(skill.armature);
    addSounds({skill.soundId, skill.hitSoundId});
    if (skill.tipsType) add(skill.tipsType->armature);
    if (!skill.other.empty()) {
        // They fill the screen, and are too large to be read at the moment they are wanted.
        for (const UltimateSkill& ultimate : UltimateSkills) add(ultimate.armature);
        addSounds({UltimateSkill::Sound});
    }
    for (const std::string& next : skill.nextSkill) {
        // A follower whose armature this chain already has is left out, together with what only it
        // leads to. The test for empty comes first, since `skillRow` demands a row. `nextPart`
        // below is followed without regard to its armature.
        if (!next.empty() && !mKnown.contains(skillRow(next).armature)) addSkillStep(next, met);
    }
    addSkillStep(skill.nextPart, met);
}

void SceneResources::addPassiveSkill(const std::string& skillId) {
    const PassiveSkillDataRow* skill = the<Tables>().TB_passiveSkillData.find(skillId);
    // Of the passive skills only those that throw something contribute; each parameter then names
    // a component whose armature is added.
    if (!skill || skill->actionType != PassiveSkillDataRow::ActionTypeIs::throwProp) return;
    for (const std::string& prop : skill->actionParam)
        add(SkillDataMgr::getSkillComponentDataByAuto(prop).armature);
}

void SceneResources::addSkillFigure(const std::string& armature) {
    add(armature);
    addComponents(armature);
}

void SceneResources::addBuffEffects(int buffId) {
    const BuffRow* buff = the<Tables>().TB_Buff.find(buffId);
    if (buff == nullptr) return;
    for (const ArmatureAction& effect : buff->special_effects) add(effect.armature);
}

void SceneResources::addComponents(const std::string& armature) {
    for (const std::string& id : the<SkillDataMgr>().getSkillComponentList(armature)) add(id);
}

void SceneResources::addSounds(const std::vector<int>& sounds) {
    for (const int sound : sounds) {
        // Zero means that the table names no sound.
        if (sound != 0) mSounds.insert(sound);
    }
}

void SceneResources::add(const std::string& armature) {
    // Both an empty id and "0" mean no armature. The set finds repeats and the vector keeps the
    // order, so 5, 3, 5 is stored as 5, 3.
    if (armature.empty() || armature == "0" || !mKnown.insert(armature).second) return;
    mArmatures.push_back(armature);
}

}  // namespace game
