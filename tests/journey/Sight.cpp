/*
 * Answers what the player can know at this moment, either from the tree of visible nodes or from
 * the client's own singletons. `allInFront` chooses the screen on top or else the HUD, and
 * `inFront` and `canAfford` build on its answer, while `sees` looks through everything shown. The
 * nodes handed out still belong to the tree, so they should be asked for again after the game has
 * moved on.
 */
#include "tests/journey/Sight.h"

#include "engine/play/Seen.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/guide/GuideScreens.h"
#include "src/ui/guide/UINewGuide.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"

namespace journey {

using engine::Node;

namespace {

// Goes depth first, a parent before its children, which settles what `inFront` calls the first. A
// hidden or fully transparent node cuts off its whole branch; one that is merely out of reach does
// not, and its children are still tried.
void collectNamed(const Node& node, const std::string& name, std::vector<const Node*>& found) {
    if (!node.isVisible() || node.opacity() == 0) return;
    if (node.name() == name && engine::isWithinReach(node)) found.push_back(&node);
    for (const auto& child : node.children()) collectNamed(*child, name, found);
}

bool hasRedText(const Node& node) {
    if (!node.isVisible()) return false;
    const auto* text = dynamic_cast<const engine::Text*>(&node);
    return (text != nullptr && text->textColor() == colors::Red) ||
           std::ranges::any_of(node.children(), [](const auto& part) { return hasRedText(*part); });
}

}  // namespace

std::vector<const Node*> allInFront(const std::string& name) {
    const UIMgr& screens = the<UIMgr>();
    std::vector<const Node*> found;
    if (const Node* front = screens.isExistUI() ? screens.getTopUI() : screens.getUIMain()) {
        collectNamed(*front, name, found);
    }
    return found;
}

const Node* inFront(const std::string& name) {
    const auto found = allInFront(name);
    return found.empty() ? nullptr : found.front();
}

bool sees(const std::string& name) {
    return std::ranges::any_of(engine::allShown(), [&](const Node* node) {
        return node->name() == name || node->className() == name;
    });
}

// A price that isn't in front counts as too dear. Of several widgets with that name only the first
// is judged.
bool canAfford(const std::string& price) {
    const Node* lines = inFront(price);
    return lines != nullptr && !hasRedText(*lines);
}

std::string topScreen() {
    return the<UIMgr>().isExistUI() ? the<UIMgr>().getTopUIType() : "";
}

const UINewGuide* guideInSight() {
    const UINewGuide* overlay = the<GuideScreens>().overlay();
    return overlay != nullptr && overlay->isVisible() ? overlay : nullptr;
}

const DTRole& role() {
    return the<DTRole>();
}

const Player* hero() {
    return the<SceneMgr>().getCurrentPlayer();
}

bool isInTown() {
    return the<SceneMgr>().getSceneType() == SCENE_TYPE_TOWN;
}

std::string whoStandsWhere() {
    std::ostringstream lines;
    for (const ENTITYTYPE type : {ENTITYTYPE::PLAYER, ENTITYTYPE::MONSTER}) {
        for (const Entity* one : the<SceneMgr>().getEntitiesByType(type)) {
            lines << "\n  " << (one == hero() ? "the hero" : one->entityId) << " at " << one->x()
                  << ' ' << one->y() << " with " << one->attribute[Attr::hp] << " life";
        }
    }
    return lines.str();
}

}  // namespace journey
