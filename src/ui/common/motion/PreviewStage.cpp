/*
 * Builds a small stage with its own view and ground, and puts a model of the own hero on it. The
 * stage drives its own steps through an update callback, so it needs no scene to move it.
 */
#include "src/ui/common/motion/PreviewStage.h"

#include "src/state/role/DTRole.h"
#include "src/world/role/Player.h"

namespace game {

using namespace engine;

namespace {

// Id, level and hit points are fixed; only the profession is taken from the real role.
constexpr std::int64_t ModelId = 10000;
constexpr int ModelLevel = 60;
constexpr double ModelHp = 1200;
/// About half a figure.
constexpr float Wings = 80;

}  // namespace

// The ground is narrower than the view by 80 on both sides: a width of 300 leaves 80 to 220, so a
// figure at the edge stays in sight.
PreviewStage::PreviewStage(Size size)
    : mView{0, 0, size.width, size.height},
      mGround(Rect{Wings, 0, size.width - 2 * Wings, size.height}) {
    setUpdate([this](float seconds) { step(seconds); });
}

Player* PreviewStage::addModel(const std::string& armatureId, Point place, const HaloData& halo) {
    const auto model = Player::create(*this, {.id = ModelId,
                                              .professionId = the<DTRole>().profession,
                                              .level = ModelLevel,
                                              .armatureId = armatureId,
                                              .position = place,
                                              .direction = ELEMENTDIRE::RIGHT,
                                              .hp = ModelHp,
                                              .haloData = halo});
    if (!model) return nullptr;
    model->fixDirection(ELEMENTDIRE::RIGHT);
    addEntity(model);
    return model.get();
}

}  // namespace game
