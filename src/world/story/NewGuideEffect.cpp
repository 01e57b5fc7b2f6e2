/*
 * Builds the guide's marks and labels as plain nodes: a figure that plays by itself, and a text
 * centred on a frame.
 */
#include "src/world/story/NewGuideEffect.h"

#include "src/base/NodeHelpers.h"
#include "src/tables/Tables.h"
#include "src/world/entity/Element.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

NewGuideEffect::NewGuideEffect(const GuideMark& mark) {
    // The mark's z is its height and moves only the figure. The node itself stays on the ground,
    // where its y gives the depth.
    add(makeGuideFigure(mark.effect, mark.rotation))->setY(static_cast<float>(mark.position.z));
    setPosition({static_cast<float>(mark.position.x), static_cast<float>(mark.position.y)});
    // Reads y, so the position has to be set first.
    setZOrder(zOrderAtDepth(y()));
}

std::shared_ptr<Node> makeGuideFigure(const GuideEffect& effect, double quarterTurns) {
    const std::string& id = effect.armature;
    const auto figure = createArmature("res/ui/effect/" + id + "/" + id + ".export", id);
    // Callers can add the result and move it without asking whether the figure exists.
    if (!figure) return make<Node>();
    figure->play(effect.action);
    figure->setRotation(static_cast<float>(90 * quarterTurns));
    return figure;
}

std::shared_ptr<Node> makeGuideLabel(const std::string& text, Point place) {
    constexpr float FontSize = 22;
    constexpr float Margin = 14;
    const auto frame = createImage("res/ui/GenericUI/G_newGuideFrame.png");
    const Size size = frame->contentSize();
    frame->setPosition(place);
    Text* const words = frame->add(createLabel(text, FontSize, {0, 0, 0}));
    // A frame 300 wide leaves 272 for the words.
    words->setBox({size.width - 2 * Margin, size.height});
    words->setAlign(HorizontalAlign::Center, VerticalAlign::Center);
    words->setPosition({size.width / 2, size.height / 2});
    return frame;
}

}  // namespace game
