/*
 * Tells what is on the screen by walking the node tree of the running scene. The list collected
 * there feeds the summary, which asks each node for its text, its name and its depth in the tree,
 * and offers a name for tapping only if the node's middle is within reach. The nodes are only
 * read, and the pointers handed out do not own them.
 */
#include "engine/play/Seen.h"

#include <set>
#include <utility>

#include "engine/base/Services.h"
#include "engine/scene/Director.h"
#include "engine/widget/Widget.h"

namespace engine {
namespace {

void collectShown(const Node& node, std::vector<const Node*>& shown) {
    // A hidden or fully transparent node cuts off all below it, so a visible child of a hidden
    // parent is not listed.
    if (!node.isVisible() || node.opacity() == 0) return;
    shown.push_back(&node);
    for (const auto& child : node.children()) collectShown(*child, shown);
}

}  // namespace

std::vector<const Node*> allShown() {
    std::vector<const Node*> shown;
    const Scene* scene = the<Director>().scene();
    if (scene != nullptr && scene->isRunning()) collectShown(*scene, shown);
    return shown;
}

std::vector<const Node*> allShown(const Node& within) {
    std::vector<const Node*> shown;
    collectShown(within, shown);
    return shown;
}

Point middleOf(const Node& node) {
    const Size size = node.contentSize();
    return node.toWorld({size.width / 2, size.height / 2});
}

bool isWithinReach(const Node& node) {
    const Point middle = middleOf(node);
    constexpr Size Screen = Director::DesignSize;
    // A widget must also count its own middle as a hit; for other nodes the screen alone decides.
    const auto* widget = dynamic_cast<const Widget*>(&node);
    return Rect{0, 0, Screen.width, Screen.height}.contains(middle) &&
           (widget == nullptr || widget->isHit(middle));
}

std::string textOf(const Node& node) {
    const auto* widget = dynamic_cast<const Widget*>(&node);
    return widget != nullptr ? widget->shownText() : std::string();
}

std::string whatIsShown() {
    // Sets sort the lines and drop repeats: ten equal labels give one entry.
    std::set<std::string> widgets, texts, classes;
    for (const Node* node : allShown()) {
        const auto* widget = dynamic_cast<const Widget*>(node);
        if (widget && widget->isTouchEnabled() && !node->name().empty() && isWithinReach(*node)) {
            widgets.insert(node->name());
        }
        if (const std::string text = textOf(*node); !text.empty()) texts.insert(text);
        // What stands in the scene itself or one below: screens, HUD, the world.
        const Node* above = node->parent();
        // Holds for the root, its children and its grandchildren.
        if (above == nullptr || above->parent() == nullptr ||
            above->parent()->parent() == nullptr) {
            classes.insert(node->className());
        }
    }
    std::string all;
    for (const auto& [title, lines] :
         {std::pair("open", &classes), {"to tap", &widgets}, {"texts", &texts}}) {
        all += std::string("\n  ") + title + ":";
        const char* separator = " ";
        for (const auto& line : *lines) {
            all += separator + line;
            separator = " | ";
        }
    }
    return all;
}

}  // namespace engine
