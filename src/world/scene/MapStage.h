#pragma once

#include <vector>

#include "src/world/entity/EntityIds.h"
#include "src/world/entity/StageFloor.h"
#include "src/world/ground/Ground.h"

namespace game {

class MapScene;
class Player;

/// The ground layer of a map, as its entities know it. It has the camera follow the hero, and tells
/// the HUD who comes and goes.
class MapStage : public StageFloor {
public:
    MapStage(MapScene& map, const ScenesGridAndDistributeDataRow& row) : mMap(map), mGround(&row) {}

    int getSceneId() const override;
    SceneType getSceneType() const override;
    bool isPreview() const override { return false; }
    bool hasEctypeResult() const override;
    Ground& ground() override { return mGround; }
    engine::Rect view() const override;
    void playEffectShack(float x = 0, float y = 30, float seconds = 1) override;
    void showForeground(bool isShown) override;

    std::vector<Entity*> getEntitiesByType(ENTITYTYPE type) const;
    Player* getPlayer(std::int64_t id) const;
    Player* hero() const;

    /// Has the HUD apply its auto-fight switch, where there is such a thing: in all fights but the
    /// arena's.
    void applyAutoFight(bool rebind) const;

protected:
    void wasAdded(Element& element) override;
    void hasLeft(Element& element) override;

private:
    void letFight(Player& other) const;

    MapScene& mMap;
    Ground mGround;
};

}  // namespace game
