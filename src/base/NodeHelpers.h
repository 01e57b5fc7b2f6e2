#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/armature/Armature.h"
#include "engine/base/Errors.h"
#include "engine/scene/Actions.h"
#include "engine/widget/Widgets.h"

namespace game {

using engine::findNodeByName;

/// The node and widget chores of every screen, HUD part and scene object.

/// What `findNodeByName` finds, for parts that a layout must have: one without it is an error.
template <class T = engine::Widget>
T* partOf(const engine::Node* root, std::string_view name) {
    T* found = findNodeByName<T>(root, name);
    if (found == nullptr)
        throw engine::Error("the layout has no fitting part named " + std::string(name));
    return found;
}

/// A text in the usual font; its width is its content width.
std::shared_ptr<engine::Text> createLabel(const std::string& text, float size,
                                          engine::Color color = {});
std::shared_ptr<engine::Picture> createImage(const std::string& path);

/// A layout that is a part of a screen, such as a row or a page. A missing one is an error.
std::shared_ptr<engine::Widget> loadPart(const std::string& path);

/// Shown and touchable, or neither.
void offer(engine::Widget& widget, bool isOffered);
/// Touchable and bright, or neither. Does nothing without a widget.
void setBtnState(engine::Widget* widget, bool on);

/// What a tap sounds like. The calls below see to it by themselves.
void click();

/// `handler` hears of every touch that ends on the widget, after a click; it replaces any earlier
/// listener.
void addCallBackToGUIButton(engine::Widget* widget, std::function<void(engine::Widget&)> handler);
/// The same with an operation: `addCallBackToGUIButton(back, callback<&UIFail::onBackBtn>(this))`.
void addCallBackToGUIButton(engine::Widget* widget, engine::Callback<> handler);
/// The same for a widget that answers before the finger is lifted: it hears of every phase.
void whenTouched(engine::Widget* widget, engine::Widget::Listener handler);
/// The same for a box that is ticked or not, which may have no handler.
void whenTicked(engine::CheckBox& box, std::function<void(bool)> handler = {});

struct Outline {
    engine::Color color{0, 0, 0};
    int opacity = 255;
};
/// Puts an outlined label in the place of a layout's text, which leaves the tree.
engine::Text* replaceTTf(engine::Text* text, float outlineSize = 1, Outline outline = {});

/// The box a widget covers in its parent, its scale left out.
engine::Rect getWidgetBoundingBox(const engine::Widget* widget);

/// Out of the tree with the next action step; nothing for none.
void removeSelfByAction(engine::Node* node);
/// The figure leaves the tree when a movement played once has ended.
void registerRemoveAfterArmaturePlayEnd(engine::Armature* armature);
/// Particles that the figure's bones emit move along with it.
void fixArmautrePlistFollowType(engine::Armature* armature);

/// Fades every node of the tree by itself; `done` is called once, on the top node.
void casecadeFadeInNode(engine::Node* node, double seconds, std::function<void()> done = {});
void casecadeFadeOutNode(engine::Node* node, double seconds, std::function<void()> done = {});
/// The same as an action as long as the fade, for use inside others.
engine::ActionPtr getCasecadeFadeInAction(double seconds);
engine::ActionPtr getCasecadeFadeOutAction(double seconds);

/// An edit box in the place of a layout's text field, which stays as its invisible holder.
engine::EditBox* convertInputFiledToEditBox(engine::Widget* field);
/// A list as large as `placeholder`, added to it.
engine::ListView* convertListView(engine::Widget* placeholder, engine::Direction direction,
                                  engine::Gravity gravity);

}  // namespace game
