/*
 * Builds, converts and fades widgets and nodes without keeping any state of its own. The touch
 * helpers for widgets lead into whenTouched, which adds the click sound, and the four public fades
 * lead into fadeTree, which walks the tree. A raw pointer that a conversion returns belongs to the
 * node it was added to. Some helpers pass over a null widget quietly, others insist on one through
 * check.
 */
#include "src/base/NodeHelpers.h"

#include "engine/base/Errors.h"
#include "engine/draw/ParticleNode.h"
#include "engine/draw/TextureCache.h"
#include "engine/layout/Layouts.h"
#include "engine/sound/AudioPlayer.h"
#include "src/base/PlayerSettings.h"

namespace game {

using namespace engine;

std::shared_ptr<Widget> loadPart(const std::string& path) {
    const TextureFormatScope fullColour;
    auto layout = the<Layouts>().load(
        path, path.ends_with(".json") ? Layouts::Form::Text : Layouts::Form::Binary);
    check(layout != nullptr, "there is no layout " + path);
    return layout;
}

std::shared_ptr<Text> createLabel(const std::string& text, float size, Color color) {
    auto label = make<Text>(text, size);
    label->setTextColor(color);
    return label;
}

std::shared_ptr<Picture> createImage(const std::string& path) {
    return make<Picture>(path);
}

void offer(Widget& widget, bool isOffered) {
    widget.setVisible(isOffered);
    widget.setTouchEnabled(isOffered);
}

void setBtnState(Widget* widget, bool on) {
    if (widget == nullptr) return;
    widget->setTouchEnabled(on);
    widget->setBright(on);
}

void click() {
    if (Services::has<AudioPlayer>() && the<PlayerSettings>().isOpenSound) {
        the<AudioPlayer>().playEffect("res/sound/button.ogg");
    }
}

void whenTouched(Widget* widget, Widget::Listener handler) {
    if (widget == nullptr) return;
    widget->setTouchListener([handler = std::move(handler)](Widget& touched, TouchPhase phase) {
        if (phase == TouchPhase::Ended) click();
        handler(touched, phase);
    });
}

void whenTicked(CheckBox& box, std::function<void(bool)> handler) {
    box.setChangeListener([handler = std::move(handler)](bool isTicked) {
        // The handler runs before the click, the other way round than in whenTouched: a box that
        // switches isOpenSound off is silent at once, and one that switches it on is heard.
        if (handler) handler(isTicked);
        click();
    });
}

void addCallBackToGUIButton(Widget* widget, std::function<void(Widget&)> handler) {
    whenTouched(widget, [handler = std::move(handler)](Widget& touched, TouchPhase phase) {
        if (phase == TouchPhase::Ended) handler(touched);
    });
}

void addCallBackToGUIButton(Widget* widget, Callback<> handler) {
    addCallBackToGUIButton(widget, [handler](Widget&) { handler(); });
}

// The text needs a parent, and all of it is read before it is removed, since leaving the tree may
// end its life. Only what is set here passes on: a scale or a tag does not, and the width limit is
// 600 whatever it was.
Text* replaceTTf(Text* text, float outlineSize, Outline outline) {
    auto label = make<Text>(text->text(), text->fontSize());
    label->setMaxWidth(600);
    label->setTextColor(text->textColor());
    label->setOutline(outlineSize, outline.color, outline.opacity);
    label->setPosition(text->position());
    label->setAnchor(text->anchor());
    label->setName(text->name());
    Text* added = text->parent()->add(label, text->zOrder());
    text->removeFromParent();
    return added;
}

Rect getWidgetBoundingBox(const Widget* widget) {
    check(widget != nullptr, "getWidgetBoundingBox widget为nil");
    // The position marks the anchor, so the box begins that share of the size before it: x 100,
    // anchor 0.5 and width 40 give a left edge of 80.
    const Size size = widget->contentSize();
    return {widget->x() - widget->anchor().x * size.width,
            widget->y() - widget->anchor().y * size.height, size.width, size.height};
}

void removeSelfByAction(Node* node) {
    if (node != nullptr) node->removeNextStep();
}

void registerRemoveAfterArmaturePlayEnd(Armature* armature) {
    if (armature == nullptr) return;
    armature->setMovementHandler([](Armature& played, MovementEvent event, const std::string&) {
        // The figure is still inside its own handler here, so it leaves with the next step instead
        // of at once.
        if (event == MovementEvent::Complete) played.removeNextStep();
    });
}

void fixArmautrePlistFollowType(Armature* armature) {
    if (armature == nullptr) return;
    for (const Bone* bone : armature->bones()) {
        for (const auto& shown : bone->children()) {
            if (auto* particles = dynamic_cast<ParticleNode*>(shown.get())) {
                particles->setPositionKind(ParticleNode::PositionKind::Grouped);
            }
        }
    }
}

namespace {

/// A node that hands its opacity down fades its children with it. If they faded too, both would
/// multiply, and what lies deep would seem to pop in at the end.
void fadeTree(Node* node, double seconds, bool in, bool isCarried = false) {
    // A carried node is held at 255 and gets no action, so that only its parent's fade shows; with
    // both at half it would stand at a quarter. Any opacity from before is overwritten.
    node->setOpacity(in && !isCarried ? 0 : 255);
    if (!isCarried) node->runAction(in ? act::fadeIn(seconds) : act::fadeOut(seconds));
    // Each level asks only its direct parent: below a carried node that does not cascade, the
    // children run fades of their own again.
    for (const auto& child : node->children())
        fadeTree(child.get(), seconds, in, node->isCascading());
}

void fade(Node* node, double seconds, bool in, std::function<void()> done) {
    fadeTree(node, seconds, in);
    if (done) node->runAction(act::sequence(act::wait(seconds), act::call(std::move(done))));
}

ActionPtr fadeAction(double seconds, bool in) {
    // The node is known only when the action runs, so the tree is walked then, with the children
    // it has by that time. The call returns at once, and the wait gives the action its length.
    return act::sequence(
        act::callWithNode([seconds, in](Node& node) { fade(&node, seconds, in, {}); }),
        act::wait(seconds));
}

}  // namespace

void casecadeFadeInNode(Node* node, double seconds, std::function<void()> done) {
    fade(node, seconds, true, std::move(done));
}

void casecadeFadeOutNode(Node* node, double seconds, std::function<void()> done) {
    fade(node, seconds, false, std::move(done));
}

ActionPtr getCasecadeFadeInAction(double seconds) {
    return fadeAction(seconds, true);
}
ActionPtr getCasecadeFadeOutAction(double seconds) {
    return fadeAction(seconds, false);
}

EditBox* convertInputFiledToEditBox(Widget* field) {
    check(field != nullptr, "convertInputFiledToEditBox");
    const Size size = field->contentSize();
    // The field's scale is worked into the box before it is reset to 1, as it would otherwise act
    // on the child again: 200 wide at 0.5 gives a box of 100.
    auto box = make<EditBox>(Size{size.width * field->scaleX(), size.height * field->scaleY()},
                             "res/public/input.png");
    box->setPosition({0, 0});
    box->setTextColor({0, 0, 0});
    box->setTag(1);
    field->setScale(1);
    field->setOpacity(0);
    // Without this the holder's opacity of 0 would hide the box as well.
    field->setCascading(false);
    field->setTouchEnabled(false);
    return field->add(box, 10);
}

ListView* convertListView(Widget* placeholder, Direction direction, Gravity gravity) {
    check(placeholder != nullptr, "convertListView");
    auto list = make<ListView>(placeholder->contentSize(), direction);
    list->setGravity(gravity);
    list->setBounce(true);
    return placeholder->add(list);
}

}  // namespace game
