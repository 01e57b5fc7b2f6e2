#include "src/ui/hud/HudPanel.h"

#include "engine/draw/Texture.h"
#include "engine/layout/Layouts.h"
#include "src/base/NotifyMgr.h"
#include "src/net/GnetMgr.h"

namespace game {

using namespace engine;

namespace {

std::shared_ptr<Widget> loadPanel(const std::string& path) {
    const TextureFormatScope fullColour;
    auto layout = the<Layouts>().load(
        path, path.ends_with(".json") ? Layouts::Form::Text : Layouts::Form::Binary);
    check(layout != nullptr, "the HUD has no layout " + path);
    return layout;
}

}  // namespace

HudPanel::HudPanel(const std::string& layout) : root(add(loadPanel(layout))) {}

void HudPanel::onExit() {
    the<GnetMgr>().unregWithObj(this);
    the<NotifyMgr>().unregWithObj(this);
}

}  // namespace game
