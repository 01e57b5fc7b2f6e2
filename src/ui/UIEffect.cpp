/*
 * Plays an armature's movement and takes itself off the screen once that is complete. `create`
 * gives null for an empty or unknown id, or when no figure can be made, so callers must check
 * before they call playerAction.
 */
#include "src/ui/UIEffect.h"

#include "engine/armature/ArmatureCache.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

std::shared_ptr<UIEffect> UIEffect::create(const std::string& armatureId) {
    const auto* row = armatureId.empty() ? nullptr : the<Tables>().TB_armature.find(armatureId);
    if (row == nullptr) return nullptr;
    // The file has to be in the cache before a figure can be made from it by name.
    the<ArmatureCache>().add(row->armatureFile);
    auto figure = the<ArmatureCache>().create(row->armature);
    return figure ? make<UIEffect>(std::move(figure)) : nullptr;
}

UIEffect::UIEffect(std::shared_ptr<Armature> figure) : armature(add(std::move(figure))) {
    armature->setMovementHandler([this](Armature&, MovementEvent event, const std::string&) {
        if (event != MovementEvent::Complete) return;
        // The copy keeps the function alive while it runs, even if it calls playerAction and so
        // replaces mDone.
        if (const auto done = mDone) done();
        stopAndRemoveSelf();
    });
}

void UIEffect::playerAction(std::function<void()> done, const std::string& movement) {
    mDone = std::move(done);
    armature->play(movement);
}

void UIEffect::stopAndRemoveSelf() {
    armature->stopAllActions();
    removeSelf();
}

void UIEffect::removeSelf() { removeNextStep(); }

}  // namespace game
