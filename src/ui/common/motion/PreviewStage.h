#pragma once

#include "src/rules/growth/GrowthRecords.h"
#include "src/world/entity/StageFloor.h"
#include "src/world/ground/Ground.h"

namespace game {

class Player;

/// A little stage inside a screen, on which a model of the own hero shows a skill or a halo with
/// the very code that plays them in a scene. It steps by itself and knows nothing of the map behind
/// the screen. Nobody is hurt here, and nothing shakes.
class PreviewStage : public StageFloor {
public:
    /// `size`: what is seen of it, before any scale. Its edges stop a dash.
    explicit PreviewStage(engine::Size size);

    /// Puts the model there, facing right for good. None when that figure can't be made.
    Player* addModel(const std::string& armatureId, engine::Point place, const HaloData& halo = {});

    int getSceneId() const override { return 0; }
    SceneType getSceneType() const override { return SCENE_TYPE_TOWN; }
    bool isPreview() const override { return true; }
    Ground& ground() override { return mGround; }
    engine::Rect view() const override { return mView; }
    void playEffectShack(float, float, float) override {}
    void showForeground(bool) override {}

private:
    const engine::Rect mView;
    Ground mGround;
};

}  // namespace game
