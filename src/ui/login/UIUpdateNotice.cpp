/*
 * Shows the notice as a single panel in a list view and closes on a tap.
 */
#include "src/ui/login/UIUpdateNotice.h"

#include "src/base/NodeHelpers.h"

namespace game {

using namespace engine;

void UIUpdateNotice::onEnter() {
    UIBase::onEnter();
    constexpr float Width = 580;
    auto text = createLabel(mNotice, 25);
    text->setBox({Width, 0});
    text->setAnchor({0, 0});
    // The text must have its width by now, as its own height sizes the panel.
    auto panel = make<Panel>(Size{Width, text->contentSize().height});
    panel->setTouchEnabled(true);
    panel->addChild(text);
    widget<ListView>("ListView")->append(panel);
    whenTapped("Button1", [this] { close(); });
}

}  // namespace game
