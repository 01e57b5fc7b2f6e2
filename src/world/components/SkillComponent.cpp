/*
 * Builds skill components and the records they start from. A record keeps the owner's position,
 * direction and scale as they were when it was made, so the component can be created from it
 * later. create picks Effect or FlyProp; both call the shared init from their own create and the
 * shared onEnter from theirs. The owner is held by id and looked up when needed, as he may be gone
 * by then.
 */
#include "src/world/components/SkillComponent.h"

#include "src/rules/fight/SkillDataMgr.h"
#include "src/world/components/Effect.h"
#include "src/world/components/FlyProp.h"
#include "src/world/components/FlyPropTips.h"

namespace game {

using engine::Point;
using engine::the;

namespace {

SkillComponentRecord startingAt(const Entity& owner, SkillComponentData data, float scale) {
    // Copied out first, because data is moved into the record below and start.z is still needed
    // there.
    const auto start = data.position;
    const Point offset{static_cast<float>(start.x) * scale * owner.facingSign(),
                       static_cast<float>(start.y) * scale};
    return {.data = std::move(data),
            .belongEntityId = owner.entityId,
            .position = owner.position() + offset,
            .positionOffset = offset,
            // Drawn to scale with all that it shows.
            .height = static_cast<float>(start.z),
            .direction = owner.direction(),
            .originScale = scale};
}

}  // namespace

// Mirrors only x: a distance of (200, 10) becomes (-200, 10) when the direction is not the default
// one.
Point SkillComponentRecord::formatOffset() const {
    const auto forward = static_cast<float>(data.moveData.distance.x);
    return {direction == Element::defaultDirection ? forward : -forward,
            static_cast<float>(data.moveData.distance.y)};
}

std::optional<SkillComponentRecord> getSkillComponentEntityData(Entity& owner,
                                                                std::string_view componentId) {
    auto data = the<SkillDataMgr>().getSkillComponentData(componentId);
    if (!data) return std::nullopt;
    SkillComponentRecord record = startingAt(owner, std::move(*data), owner.scaleX());

    const FlypropRow* row = the<SkillDataMgr>().getFlyprop(record.data.id);
    if (row && !row->tipsType.empty()) {
        // The mark joins the stage now, before the projectile exists. Its offset gives an aimed
        // projectile its target, and FlyProp::onEnter registers its id.
        const auto marker = FlyPropTips::create(owner.stage(), record, *row);
        owner.stage().addEntity(marker);
        record.tipsEntity = {marker->entityId, marker->tipsOffset()};
    }
    return record;
}

SkillComponentRecord getSkillComponentEntityDataByAuto(const Entity& owner,
                                                       std::string_view autoId) {
    SkillComponentRecord record =
        startingAt(owner, SkillDataMgr::getSkillComponentDataByAuto(autoId), 1);
    // Makes FlyProp::endWith skip the row's burst.
    record.isByEditor = false;
    return record;
}

std::shared_ptr<Element> SkillComponent::create(Stage& stage, const SkillComponentRecord& record) {
    // Returns null when the owner has left before the component is made, except in a preview.
    if (!stage.getEntity(record.belongEntityId) && !stage.isPreview()) return nullptr;
    if (record.data.isEffect) return Effect::create(stage, record);
    return FlyProp::create(stage, record);
}

void SkillComponent::init(Element& component, const SkillComponentRecord& record) {
    // Set before init, which for a FlyProp looks up the owner to take his side.
    component.belongEntityId = record.belongEntityId;
    component.positionOffset = record.positionOffset;
    component.init({.armatureRes = record.data.armature,
                    .position = record.position,
                    .height = record.height,
                    .direction = record.direction,
                    .armatureRatio = record.data.scale,
                    .originScale = record.originScale,
                    .zOrderType = static_cast<ZORDERTYPE>(record.data.zOrder)});
    Entity* owner = component.getBelongEntity();
    if (owner == nullptr) return;
    if (owner->isReportedElsewhere()) {
        component.setCascading(true);
        component.setOpacity(OpacityOfOthers);
    }
    if (record.data.isBindRole) owner->bindSkillComponent(component);
}

void SkillComponent::onEnter(Element& component, const SkillComponentRecord& record) {
    // Mirrored with the facing: 30 degrees become -30 for a facing sign of -1.
    component.display().setRotation(static_cast<float>(record.data.rotation) *
                                    component.facingSign());
    if (engine::Armature* armature = component.armature()) armature->play(record.data.action);
}

}  // namespace game
