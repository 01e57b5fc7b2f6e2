/*
 * Keeps one armature per attribute on a body, from playEffect until stopEffect, while update fits
 * each to the hit box and the facing.
 */
#include "src/world/role/looks/BuffEffect.h"

#include "engine/base/Log.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/Entity.h"
#include "src/world/resources/Figures.h"

using engine::the;

namespace game {

void BuffEffect::playEffect(int attributeId, int actionIndex) {
    const AttributeRow* row = the<Tables>().TB_attribute.find(attributeId);
    if (row == nullptr || isExistEffect(attributeId)) return;
    const auto figure = createArmature(row->armature);
    if (!figure) return;
    // Stored before the movement is looked up, so an action index without a name still leaves the
    // figure on show and counted.
    mEffects[attributeId] = mWearer.add(figure, row->zOrder);
    update();

    const auto named = row->actionName.find(actionIndex);
    if (named == row->actionName.end()) return engine::log::debug("特效动作名为空");
    figure->play(figure->hasMovement(named->second) ? named->second : "",
                 engine::Armature::Loop::Forever);
}

void BuffEffect::stopEffect(int attributeId) {
    // The entry goes even if its figure has already vanished, which frees the attribute to be
    // shown again.
    const auto shown = mEffects.extract(attributeId);
    if (shown && shown.mapped()) shown.mapped()->removeFromParent();
}

void BuffEffect::update() {
    for (const auto& [attributeId, figure] : mEffects) {
        if (!figure) continue;
        // The row is followed without a test because playEffect stores only attributes whose row
        // it has found.
        const int place = static_cast<int>(the<Tables>().TB_attribute.find(attributeId)->height);
        figure->setPosition(AnimationBoxMgr::getBeHitBoxPoint(
            mWearer, static_cast<AnimationBoxMgr::BoxPlace>(place)));
        figure->setScaleX(mWearer.facingSign());
    }
}

}  // namespace game
