#pragma once

namespace game {

class Entity;
struct ScaledEffect;

/// A projectile's burst. It plays in place of the projectile, which is removed when it has ended.
class FlyPropDie {
public:
    explicit FlyPropDie(Entity& projectile) : mProjectile(projectile) {}

    /// A burst that is playing goes at once, and this one follows a step later.
    void createArmature(const ScaledEffect& burst);

private:
    void show(const ScaledEffect& burst);

    Entity& mProjectile;
};

}  // namespace game
