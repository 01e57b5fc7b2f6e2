/*
 * Shows the progress of the resource update and sets it going. Entering the scene hands the screen
 * to GameAssetsManager, which from then on reports back through setProgress and setString until it
 * starts the game.
 */
#include "src/app/UIAssetLoading.h"

#include "engine/draw/TextureCache.h"
#include "engine/layout/Layouts.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/widget/Widgets.h"
#include "src/app/GameAssetsManager.h"
#include "src/base/GameVersion.h"
#include "src/base/config.h"
#include "src/net/htHelper.h"

namespace game {

using namespace engine;

void UIAssetLoading::create() {
    auto scene = make<Scene>();
    scene->addChild(make<UIAssetLoading>());
    the<Director>().show(scene);
}

void UIAssetLoading::onEnter() {
    // Comes before the layout is loaded, since init may find a finished update and empty the
    // caches. The check itself waits for a timer, so the texts below are set first.
    the<GameAssetsManager>().init(this);
    {
        const TextureFormatScope fullColour;
        if (auto layout = the<Layouts>().load("res/ui/UILoading.json")) root = add(layout);
    }
    if (root != nullptr) {
        // When there is nothing new, it would only flash before the login.
        constexpr double SecondsUnseen = 0.3;
        root->setVisible(false);
        root->runAction(act::sequence(act::wait(SecondsUnseen), act::show()));
    }
    if (auto* version = findNodeByName<Text>(root, "load_version")) version->setVisible(false);
    setProgress(0);
    // Must follow setProgress, which writes its own text to the same label.
    setString("正在检测版本....");
    the<htHelper>().sendLoginStepLog(PRESERVE_VERSION);
}

void UIAssetLoading::setString(const std::string& text) {
    if (auto* label = findNodeByName<Text>(root, "load_label")) label->setText(text);
}

void UIAssetLoading::setProgress(int percent) {
    if (auto* bar = findNodeByName<LoadingBar>(root, "load_loadingBar")) {
        bar->setPercent(static_cast<float>(percent));
    }
    setString("很用力的更新中（" + std::to_string(percent) + "%）......");
    // Read again at each report, because the version moves on with every package installed.
    if (auto* version = findNodeByName<Text>(root, "load_version")) {
        version->setText(GameVersion::GetCurrentVersion());
    }
}

}  // namespace game
