/*
 * Turns a record of any kind in EntityData into an entity on a stage. addEntity lets std::visit
 * choose the maker and runs it inside the ErrorTrap; getPlayerArmatureId only looks up a figure's
 * name.
 */
#include "src/world/scene/EntityData.h"

#include "engine/base/Errors.h"

namespace game {

namespace {

// A new alternative in EntityData needs an overload here, or std::visit does not compile.
struct EntityMaker {
    using Made = std::shared_ptr<Entity>;

    Made operator()(const Player::Record& record) const { return Player::create(stage, record); }
    Made operator()(const Monster::Record& record) const { return Monster::create(stage, record); }
    Made operator()(const Npc::Record& record) const { return Npc::create(stage, record); }
    Made operator()(const BarrierRecord& record) const { return Barrier::create(stage, record); }
    Made operator()(const DoorRecord& record) const { return Door::create(stage, record); }
    Made operator()(const EffectPlot::Record& record) const {
        return EffectPlot::create(stage, record);
    }

    Stage& stage;
};

}  // namespace

Entity* addEntity(Stage& stage, const EntityData& data) {
    Entity* added = nullptr;
    engine::the<engine::ErrorTrap>().run("entity", [&] {
        const std::shared_ptr<Entity> entity = std::visit(EntityMaker{stage}, data);
        if (entity) stage.addEntity(entity);
        // Set last, so it stays null if making or adding throws. The caller gets a bare pointer
        // and no ownership.
        added = entity.get();
    });
    return added;
}

std::string getPlayerArmatureId(int profession, SceneType sceneType) {
    const CreateRoleRow* row = engine::the<Tables>().TB_createRole.find(profession);
    if (row == nullptr) return "";
    return sceneType == SCENE_TYPE_TOWN ? row->armature : row->armatureFight;
}

}  // namespace game
