/*
 * Plays two movements of one figure and turns its frame events into the title's appearance and the
 * call of `reveal`. A timer started by play does both if the figure is late or silent. The two
 * ways can overlap: mHasTitle lets the title appear once, and end empties mReveal, which also
 * tells playFigures that it comes too late.
 */
#include "src/ui/login/LoginIntro.h"

#include <utility>

#include "engine/draw/TextureCache.h"
#include "engine/scene/Director.h"
#include "src/base/NodeHelpers.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* IntroFile = "res/ui/effect/13030083/13030083.export";

}  // namespace

std::shared_ptr<Armature> LoginIntro::createFigure() {
    auto figure = createArmature(IntroFile, "13030083");
    if (figure) {
        figure->setPosition({Director::DesignSize.width / 2, Director::DesignSize.height / 2});
    }
    return figure;
}

void LoginIntro::play(std::function<void()> reveal) {
    mReveal = std::move(reveal);
    runAction(act::sequence(act::wait(CueSeconds), act::call([this] { skip(); })));
    // Its sheet is as large as the whole landscape, which need not wait for it.
    whenFigureIsRead(this, IntroFile, [this] { playFigures(); });
}

void LoginIntro::playFigures() {
    if (!mReveal) return;
    for (const char* movement : {"action1", "action"}) {
        const auto figure = createFigure();
        if (!figure) return skip();
        figure->setFrameHandler([this](Armature&, const FrameEvent& event) {
            if (event.text == "showTitle") showTitle();
            if (event.text == "showOtherUI") end();
        });
        add(figure)->play(movement);
    }
}

void LoginIntro::skip() {
    showTitle();
    end();
}

/// The game's name appears from left to right, behind the intro's flash.
void LoginIntro::showTitle() {
    constexpr double Seconds = 0.6;
    constexpr float CentreY = 480;
    constexpr int TitleZ = -1;
    // Both figures carry the same handler and the timer may come first, so a second call has to do
    // nothing.
    if (std::exchange(mHasTitle, true)) return;
    const TextureFormatScope fullColour;
    auto title = createImage("res/ui/UILoginEnter/title.png");
    const Size size = title->contentSize();
    title->setPosition({size.width / 2, size.height / 2});
    // The picture stays put inside a clipping panel that is anchored at its left edge; widening
    // the panel from 0 to the title's width uncovers it rightwards.
    auto uncovered = make<Panel>(Size{0, size.height});
    uncovered->setClipping(true);
    uncovered->setAnchor({0, 0.5f});
    uncovered->setPosition({(Director::DesignSize.width - size.width) / 2, CentreY});
    uncovered->addChild(title);
    add(uncovered, TitleZ)
        ->runAction(act::changing(
            Seconds, [](Node&) { return 0.0f; }, size.width,
            [height = size.height](Node& node, float width) {
                node.setContentSize({width, height});
            }));
}

void LoginIntro::end() {
    stopAllActions();
    // Emptied before the call, so that whatever `reveal` sets off cannot run it again.
    if (const auto reveal = std::exchange(mReveal, {})) reveal();
}

}  // namespace game
