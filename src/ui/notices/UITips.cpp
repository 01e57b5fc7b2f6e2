#include "src/ui/notices/UITips.h"

#include "engine/base/Services.h"
#include "engine/layout/Layouts.h"
#include "engine/scene/Director.h"

namespace game {

using namespace engine;

void UITips::onEnter() {
    if (roleTips != nullptr) return;
    const auto layout = the<Layouts>().load("res/ui/UITips/UITips.export", Layouts::Form::Binary);
    if (!layout) return;
    addChild(layout);
    roleTips = add(make<UIRoleTips>());
    if (const Node* place = findNodeByName(layout.get(), "roleTipsPos")) {
        roleTips->setPosition(place->position());
    }
    roleTips->setAnchor({0.5f, 0});
    obtainItemTips = add(make<UIRoleTips>());
    obtainItemTips->setPosition({160, Director::DesignSize.height / 2 - 50});
}

}  // namespace game
