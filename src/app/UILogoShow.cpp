/*
 * Plays the logo and then hands over, either to the resource update or straight to the game. The
 * end of the animation, a missing figure and a time limit all lead to handOver, which acts on the
 * first call only.
 */
#include "src/app/UILogoShow.h"

#include <utility>

#include "engine/armature/ArmatureCache.h"
#include "engine/draw/TextureCache.h"
#include "engine/layout/Layouts.h"
#include "engine/scene/Actions.h"
#include "src/app/GameMain.h"
#include "src/app/UIAssetLoading.h"
#include "src/base/config.h"
#include "src/net/htHelper.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* FigureFile = "res/ui/effect/13030082/13030082.export";
/// The figure may be a downloaded one that never ends, and only the updater can bring a better one.
constexpr double LongestSeconds = 8;

}  // namespace

void UILogoShow::create() {
    auto scene = make<Scene>();
    scene->addChild(make<UILogoShow>());
    the<Director>().show(scene);
    the<htHelper>().sendLoginStepLog(PRESERVE_ANIMATION);
}

void UILogoShow::onEnter() {
    // Set up before anything is loaded, so the limit holds whatever becomes of the figure.
    runAction(act::sequence(act::wait(LongestSeconds), act::call([this] { handOver(); })));
    {
        const TextureFormatScope fullColour;
        if (auto layout = the<Layouts>().load("res/ui/UILogoShow.json")) addChild(layout);
    }
    the<ArmatureCache>().add(FigureFile);
    const auto logo = the<ArmatureCache>().create("13030082");
    // A missing logo must not keep anybody from playing.
    if (!logo) return runAction(act::call([this] { handOver(); }));
    logo->setPosition({Director::DesignSize.width / 2, Director::DesignSize.height / 2});
    logo->setMovementHandler(
        [this](Armature& played, MovementEvent event, const std::string& movement) {
            // Two movements run in turn: the end of "action1" starts "action2", and the end of
            // that one, or of any other, hands over.
            if (event != MovementEvent::Complete) return;
            if (movement == "action1") {
                played.play("action2", Armature::Loop::Once);
            } else {
                handOver();
            }
        });
    add(logo)->play("action1", Armature::Loop::Once);
}

void UILogoShow::handOver() {
    // The time limit and the animation can both get here; a second pass would start the game or
    // the update twice.
    if (std::exchange(mHasHandedOver, true)) return;
    // With no root configured there is nowhere to fetch an update from, so the game starts with
    // the resources it has.
    if (the<Config>().CONFIG_SKIP_ASSETSMANAGER || the<Config>().root().empty()) {
        the<GameMain>().enterGameMain();
    } else {
        UIAssetLoading::create();
    }
    the<ArmatureCache>().remove(FigureFile);
}

}  // namespace game
