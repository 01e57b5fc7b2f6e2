#include "src/ui/notices/UITips.h"

#include <algorithm>

#include "engine/base/Services.h"
#include "engine/layout/Layouts.h"
#include "engine/scene/Director.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/notices/FightUpEffect.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/story/PlotMgr.h"

namespace game {

using namespace engine;

void UITips::onEnter() {
    if (roleTips != nullptr) return;
    const auto layout = the<Layouts>().load("res/ui/UITips/UITips.export", Layouts::Form::Binary);
    if (!layout) return;
    mLayout = add(layout);
    roleTips = add(make<UIRoleTips>());
    roleTips->setAnchor({0.5f, 0});
    obtainItemTips = add(make<UIRoleTips>());
    obtainItemTips->setPosition({160, Director::DesignSize.height / 2 - 50});
    pressTips = add(make<UIRoleTips>());
    place();
    setUpdate([this](float) { place(); });
}

void UITips::place() {
    if (roleTips == nullptr) return;
    // The arena has no boss, and its result comes where his bar would end.
    const bool isFightInSight =
        sceneType > SCENE_TYPE_TOWN && sceneType != SCENE_TYPE_ARENA && !the<UIMgr>().isAnyOpen();
    const char* mark = isFightInSight ? "fightTipsPos" : "roleTipsPos";
    if (the<UIMgr>().getTopUIType() == "UILevelClearing") mark = "resultTipsPos";
    Point base = partOf(mLayout, mark)->position();
    // What wraps takes more room than there is above.
    base.y = std::min(base.y, Director::DesignSize.height - roleTips->height());
    roleTips->setPosition(base);
    // The last blow may bring news, and a cut-scene begin while one still reads them.
    roleTips->setWaiting(FightUpEffect::isInTheWay());
    obtainItemTips->setWaiting(the<PlotMgr>().isPlayState());
}

void UITips::showPressTip(const std::string& reason) {
    if (pressTips == nullptr || !pressTips->children().empty()) return;
    pressTips->setRoleTips({{reason, colors::Red}}, 1);
    // It ends where the buttons do, however long it is.
    const float width = partOf(pressTips, "tipsFrame")->contentSize().width;
    pressTips->setPosition(partOf(mLayout, "pressTipPos")->position() - Point{width / 2, 0});
}

}  // namespace game
