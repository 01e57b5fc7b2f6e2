/*
 * Gives the smithy's tabs access to their layout and plays the work at the anvil. A piece of work
 * runs in two stages, the second chained to the end of the first: the blow with the fire flaring,
 * then the result, whose end is passed on to the caller's atEnd.
 */
#include "src/ui/smithy/Workbench.h"

#include "src/ui/common/motion/Flight.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/notices/FightUpEffect.h"
#include "src/ui/smithy/Smithing.h"
#include "src/ui/stack/Taps.h"
#include "src/world/resources/Figures.h"
#include "src/world/resources/SoundMgr.h"

namespace game {

using namespace engine;

namespace {

/// "action1" glows for ever; "action3" lasts as long as the work, "action2" as its result.
constexpr const char* FireFigure = "26000014";

}  // namespace

Workbench::Workbench(Widget& layout) : root(layout) {
    if (const auto fire = createArmature(FireFigure)) {
        widget("fire")->addChild(fire);
        fire->play("action1");
    }
}

void Workbench::whenTapped(std::string_view name, std::function<void()> tapped) const {
    widget(name)->setTouchEnabled(true);
    whenTappedIn(&root, name, std::move(tapped));
}

void Workbench::setOn(std::initializer_list<std::string_view> buttons, bool isOn) const {
    for (const std::string_view name : buttons) setBtnState(widget(name), isOn);
}

// Returns at once, so the callbacks carry a copy of `work`; the widget behind work.piece has to
// live until the result is shown. The hold is taken here and kept by showResult, so it spans the
// blow too.
void Workbench::play(const Work& work) const {
    Widget* const fire = widget("fire");
    Widget* const sparks = widget("sparks");
    const auto showResult = [work, fire, sparks, hold = the<FightUpEffect>().hold()] {
        const auto feel = [work] { showOutcome(*work.piece, work.isGood); };
        Flourish{.figure = HammerFigure,
                 .movement = work.isGood ? "action3" : "action2",
                 .event = "glass",
                 .atEvent = work.isGood ? std::function<void()>() : feel}
            .playOn(*sparks);
        // Good work is shown as such right away; failed work waits for the figure's "glass" event,
        // while atResult doesn't wait for it.
        if (work.isGood) feel();
        if (work.atResult) work.atResult();
        Flourish{.figure = FireFigure, .movement = "action2", .atEnd = work.atEnd}.playOn(*fire);
    };
    Flourish{.figure = HammerFigure,
             .movement = work.isAutomatic ? "action4" : "action1",
             .event = "lighting",
             .atEvent = [] { the<SoundMgr>().playerSouncById("", BlowSound); }}
        .playOn(*sparks);
    Flourish{.figure = FireFigure, .movement = "action3", .atEnd = showResult}.playOn(*fire);
}

void Workbench::playEffectGetItem(const Widget& icon) const {
    flyToBag(root, icon.clone(), icon);
}

}  // namespace game
