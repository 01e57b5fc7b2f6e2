#pragma once

#include <memory>
#include <optional>
#include <string>

namespace engine {
class Bone;
class Sprite;
}  // namespace engine

namespace game {

class Entity;

/// Lets a drop be a piece of the monster that has dropped it: its horn, its helmet. Which bones
/// will do stands in TB_boneDrop.
class CutBoneAction {
public:
    explicit CutBoneAction(Entity& owner) : mOwner(owner) {}

    /// Any of the row's bones that the body has and shows.
    std::optional<std::string> getRandomExitBoneNameByBoneDropId(int boneDropId) const;
    /// What the bone shows now, as a sprite of its own; none when it shows nothing.
    std::shared_ptr<engine::Sprite> getBoneRefSpriteWithBoneName(const std::string& name) const;
    std::shared_ptr<engine::Sprite> getRandomExitBoneRefSpriteByDropId(int boneDropId) const;
    /// With all that hangs on it.
    void hideBoneByName(const std::string& name);

private:
    engine::Bone* boneNamed(const std::string& name) const;

    Entity& mOwner;
};

}  // namespace game
