#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "src/rules/fight/SkillComponentData.h"
#include "src/world/entity/Element.h"

namespace game {

/// An effect or a projectile that is about to appear: what it is, and where its owner stood and
/// looked when he let it loose.
struct SkillComponentRecord {
    /// The mark that shows where it will land.
    struct Marker {
        std::string entityId;
        engine::Point tipsOffset;
    };

    SkillComponentData data;
    /// Only a skill's own projectiles burst as their row says; a passive skill's just end.
    bool isByEditor = true;
    std::string belongEntityId{};
    /// Where it starts, and how far that is from its owner.
    engine::Point position{};
    engine::Point positionOffset{};
    float height = 0;
    ELEMENTDIRE direction = ELEMENTDIRE::LEFT;
    float originScale = 1;
    std::optional<Marker> tipsEntity{};

    /// Its way on the ground, mirrored by its facing.
    engine::Point formatOffset() const;
};

/// For a component of one of the owner's skills; none when the id names none. A projectile's
/// landing mark is put on the stage at once.
std::optional<SkillComponentRecord> getSkillComponentEntityData(Entity& owner,
                                                                std::string_view componentId);
/// For what a passive skill lets loose, "armature#row of TB_flyprop@movement": a projectile, or
/// without a row an effect.
SkillComponentRecord getSkillComponentEntityDataByAuto(const Entity& owner,
                                                       std::string_view autoId);

/// What effects and projectiles have in common. One is an element and the other an entity, so it is
/// shared as functions.
namespace SkillComponent {

/// An `Effect` or a `FlyProp`; none when its owner has left, except in a preview.
std::shared_ptr<Element> create(Stage& stage, const SkillComponentRecord& record);

/// Builds the component where the record says, and binds it to its owner if it is to follow him.
void init(Element& component, const SkillComponentRecord& record);
/// Tilts it and starts its movement.
void onEnter(Element& component, const SkillComponentRecord& record);

}  // namespace SkillComponent

}  // namespace game
