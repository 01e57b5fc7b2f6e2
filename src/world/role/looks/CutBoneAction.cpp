/*
 * Picks a visible bone of the owner at random and hands out its picture or hides it. The name
 * links the steps: whoever wants to hide the very bone whose sprite he took must draw the name
 * once and use it for both.
 */
#include "src/world/role/looks/CutBoneAction.h"

#include <utility>

#include "engine/base/Random.h"
#include "src/world/entity/Entity.h"

using engine::the;

namespace game {

engine::Bone* CutBoneAction::boneNamed(const std::string& name) const {
    return mOwner.armature() ? mOwner.armature()->bone(name) : nullptr;
}

std::optional<std::string> CutBoneAction::getRandomExitBoneNameByBoneDropId(int boneDropId) const {
    const BoneDropRow* row = the<Tables>().TB_boneDrop.find(boneDropId);
    if (row == nullptr) return std::nullopt;
    // A copy, so that shuffling leaves the table's own order alone.
    std::vector<std::string> names = row->boneName;
    // Each place is swapped with one drawn from the whole list, such as 0 to 2 for three names.
    for (std::string& name : names) {
        const auto other = the<engine::Random>().whole(0, std::ssize(names) - 1);
        std::swap(name, names[static_cast<std::size_t>(other)]);
    }
    for (const std::string& name : names) {
        // Missing and hidden bones are passed over, so a bone once hidden is not drawn again.
        if (const engine::Bone* bone = boneNamed(name); bone && bone->isVisible()) return name;
    }
    return std::nullopt;
}

std::shared_ptr<engine::Sprite> CutBoneAction::getBoneRefSpriteWithBoneName(
    const std::string& name) const {
    const engine::Bone* bone = boneNamed(name);
    return bone ? bone->spriteOfDisplay() : nullptr;
}

std::shared_ptr<engine::Sprite> CutBoneAction::getRandomExitBoneRefSpriteByDropId(
    int boneDropId) const {
    const auto name = getRandomExitBoneNameByBoneDropId(boneDropId);
    return name ? getBoneRefSpriteWithBoneName(*name) : nullptr;
}

void CutBoneAction::hideBoneByName(const std::string& name) {
    if (engine::Bone* bone = boneNamed(name)) bone->setVisible(false);
}

}  // namespace game
