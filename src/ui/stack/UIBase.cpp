#include "src/ui/stack/UIBase.h"

#include "engine/base/Errors.h"
#include "engine/draw/Texture.h"
#include "engine/layout/Layouts.h"
#include "engine/scene/Director.h"
#include "src/base/NotifyMgr.h"
#include "src/ui/stack/ScreenGuide.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

UIBase::UIBase() {
    setContentSize(Director::DesignSize);
}

UIBase::UIBase(std::string resPath) : mResPath(std::move(resPath)) {
    setContentSize(Director::DesignSize);
}

void UIBase::onEnter() {
    mTouches = the<Touches>().add(this, [this](const Touch& touch) { return onTouch(touch); });
    // Whoever enters again begins anew.
    removeChild(std::exchange(root, nullptr));
    const std::string path = mResPath.value_or("res/ui/" + getType() + ".json");
    if (!path.empty()) {
        const TextureFormatScope fullColour;
        if (auto layout = the<Layouts>().load(path)) root = add(layout);
    }
    if (!isNotCheckIfOpenGuide && Services::has<ScreenGuide>()) {
        the<ScreenGuide>().checkIfOpenGuide(getType());
    }
}

void UIBase::onExit() {
    the<Touches>().remove(mTouches);
    the<GnetMgr>().unregWithObj(this);
    the<NotifyMgr>().unregWithObj(this);
}

void UIBase::close() {
    the<UIMgr>().closeWithUI(this);
}

void UIBase::send(int number, const Value& payload, GnetMgr::Callback answer) {
    the<GnetMgr>().send(number, payload, answer);
}

}  // namespace game
