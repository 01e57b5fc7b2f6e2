/*
 * Finds faults in the layout of texts by letting each visible widget draw into a recording
 * renderer and comparing the rectangles that come out. The drawings are listed parents first, and
 * this order stands for the order of painting: what comes earlier lies below, what comes later
 * above. blemishesOf takes one text after another, drops the letters that later pop-ups touch, and
 * then asks the helpers about cuts, edges, covers and collisions. Letters dropped from a text stay
 * dropped when later texts are compared with it. coveredByNotice works apart from this: it raises
 * a real notice and compares boxes with it.
 */
#include "tests/screens/Blemishes.h"

#include <algorithm>
#include <ranges>
#include <span>

#include "engine/draw/Texture.h"
#include "engine/play/Seen.h"
#include "engine/scene/Director.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ScrollView.h"
#include "src/ui/notices/UITips.h"
#include "src/world/scene/SceneMgr.h"

namespace game {
namespace {

using namespace engine;

/// The picture of a letter has a blank rim, and outlines may touch.
constexpr float LetterRim = 1.5f;
constexpr int CornersOfLetter = 6;

// Takes two opposite corners in whatever order, so a mirrored node still gets a positive size: (5,
// 1) and (2, 4) give a box at (2, 1) of 3 by 3.
Rect around(Point a, Point b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

Point lowerLeftOf(const Rect& box) {
    return {box.x, box.y};
}

Point upperRightOf(const Rect& box) {
    return {box.x + box.width, box.y + box.height};
}

bool holds(const Rect& outer, const Rect& inner) {
    return outer.contains(lowerLeftOf(inner)) && outer.contains(upperRightOf(inner));
}

Rect boxOf(const Node& node) {
    const Size size = node.contentSize();
    return around(node.toWorld({}), node.toWorld({size.width, size.height}));
}

/// What one node draws by itself, in the scene's units.
class Drawing : public Renderer {
public:
    explicit Drawing(Node& drawn) : node(&drawn) {
        // The transform has to be set before the node draws, because triangles() uses it at once
        // to place the letters.
        mState.transform = drawn.worldTransform();
        drawn.draw(*this);
    }

    /// A stretched picture or a coloured panel: something made to hold other things.
    bool isFrame() const { return mPictures > 1 || mIsColoured; }
    /// What may lie over other things, as windows and menus do.
    bool isPopUp() const { return isFrame() && dynamic_cast<const Button*>(node) == nullptr; }
    // One picture is enough here, while isFrame() needs at least two picture calls or a rectangle.
    bool isGround() const { return mPictures > 0 || mIsColoured; }

    const Node* node;
    std::vector<Rect> letters;
    bool clips = false;

private:
    void setState(const State& state) override { mState = state; }
    const State& state() const override { return mState; }
    void picture(const std::shared_ptr<Texture>&, const Rect&, const Rect&) override {
        ++mPictures;
    }
    void rectangle(const Rect&, Color, float) override { mIsColoured = true; }
    void triangles(const std::shared_ptr<Texture>& texture, const Corner* corners,
                   int count) override {
        // Letters are told from other triangles by their texture, which has no file name.
        if (!texture->file().empty()) return;
        const Point rim{LetterRim, LetterRim};
        for (int at = 0; at < count; at += CornersOfLetter) {
            // The first and third corner of each six lie opposite each other. The rim goes off
            // before the transform, so it scales with the text: a letter of 23 by 23 counts as 20
            // by 20.
            letters.push_back(around(mState.transform.apply(corners[at].place + rim),
                                     mState.transform.apply(corners[at + 2].place - rim)));
        }
    }
    // Only the fact is kept; cutterOf() measures against the whole box of the node, so popClip()
    // has nothing to undo.
    void pushClip(const Rect&, bool) override { clips = true; }
    void popClip() override {}
    void frame(Node&) override {}

    State mState;
    int mPictures = 0;
    bool mIsColoured = false;
};

void collectDrawings(Node& node, std::vector<Drawing>& drawings) {
    if (!node.isVisible() || node.opacity() == 0) return;
    // Its texts come from beyond the edge and go there.
    if (node.className().find("Marquee") != std::string::npos) return;
    // A node that is no widget gets no drawing of its own, but its children are still visited.
    if (dynamic_cast<Widget*>(&node) != nullptr) drawings.emplace_back(node);
    for (const auto& child : node.children()) collectDrawings(*child, drawings);
}

bool isWithin(const Node* node, const Node* holder) {
    while (node != nullptr && node != holder) node = node->parent();
    return node != nullptr;
}

/// Whether the lists around the node show that place. A list hides what it will show later.
bool isScrolledInto(const Node& node, const Rect& place) {
    // Begins at the parent, so a list is not measured against its own box. Every list further up
    // must hold the whole place.
    for (const Node* above = node.parent(); above != nullptr; above = above->parent()) {
        if (dynamic_cast<const ScrollView*>(above) && !holds(boxOf(*above), place)) return false;
    }
    return true;
}

/// Whether a list that moves up and down has no room for the letter at its sides.
bool isCutByList(const Node& holder, const Rect& letter) {
    // The holder must be a ScrollView, which cutterOf() checks before it calls this.
    const auto* list = dynamic_cast<const ScrollView*>(&holder);
    const Rect box = boxOf(holder);
    // A list whose content is wider than itself can scroll sideways, so nothing counts as cut
    // there. Otherwise, in a list from 0 to 200, a letter from 195 to 210 is cut, while one wholly
    // outside is not.
    return list->innerSize().width <= list->contentSize().width && box.overlaps(letter) &&
           (letter.x < box.x || upperRightOf(letter).x > upperRightOf(box).x);
}

std::string told(const Drawing& drawing) {
    // A nameless node is told by its nearest named ancestor, so that the message points to
    // something that can be found.
    const Node* named = drawing.node;
    while (named->name().empty() && named->parent() != nullptr) named = named->parent();
    const std::string text = textOf(*drawing.node);
    return (text.empty() ? "a picture" : '"' + text + '"') + " (" + named->name() + ")";
}

bool anyTouches(const std::vector<Rect>& letters, const Rect& box) {
    return std::ranges::any_of(letters, [&](const Rect& letter) { return letter.overlaps(box); });
}

bool allLieIn(const std::vector<Rect>& letters, const Rect& box) {
    // True for no letters at all, so a text whose letters have all been scrolled away gives no
    // complaint.
    return std::ranges::all_of(letters, [&](const Rect& letter) { return holds(box, letter); });
}

/// The first drawing around the text that cuts a letter off, or none.
const Drawing* cutterOf(const Drawing& text, std::span<const Drawing> below) {
    for (const Drawing& holder : below) {
        if (!isWithin(text.node, holder.node)) continue;
        // Lists are handled before the clipping test; otherwise letters scrolled out above or
        // below would count as cut.
        if (dynamic_cast<const ScrollView*>(holder.node) != nullptr) {
            const auto isCut = [&](const Rect& letter) {
                return isCutByList(*holder.node, letter);
            };
            if (std::ranges::any_of(text.letters, isCut)) return &holder;
        } else if (holder.clips && !allLieIn(text.letters, boxOf(*holder.node))) {
            return &holder;
        }
    }
    return nullptr;
}

/// The frame whose edge runs through the text, unless a picture on top of it carries the text.
const Drawing* frameLeftBy(const Drawing& text, std::span<const Drawing> upToText) {
    // Goes from the text itself downwards, since a button may carry its letters on its own
    // picture. The first ground that holds them all settles the matter; a plain picture that holds
    // only some is passed over.
    for (const Drawing& ground : upToText | std::views::reverse) {
        const Rect box = boxOf(*ground.node);
        if (!ground.isGround() || !anyTouches(text.letters, box)) continue;
        if (allLieIn(text.letters, box)) return nullptr;
        if (ground.isFrame() && isScrolledInto(*ground.node, box)) return &ground;
    }
    return nullptr;
}

/// The picture or button that hides some of the letters but not all, or none.
const Drawing* coverOf(const Drawing& text, std::span<const Drawing> above) {
    for (const Drawing& cover : above) {
        // Pop-ups are left out because blemishesOf() has already dropped the letters they touch.
        if (!cover.isGround() || cover.isPopUp()) continue;
        const Rect box = boxOf(*cover.node);
        const auto hidden = std::ranges::count_if(text.letters, [&](const Rect& letter) {
            return holds(box, letter) && isScrolledInto(*cover.node, letter);
        });
        // Of six letters, one to five must lie wholly under the cover; none or all six give no
        // complaint.
        if (hidden > 0 && hidden < std::ssize(text.letters)) return &cover;
    }
    return nullptr;
}

}  // namespace

std::vector<std::string> blemishesOf(const Node& screen) {
    std::vector<Drawing> drawings;
    for (const auto& child : screen.children()) collectDrawings(*child, drawings);
    // The span and the pointers from the helpers point into the vector, so it must not grow from
    // here on.
    const std::span<Drawing> all = drawings;
    const Rect display{0, 0, Director::DesignSize.width, Director::DesignSize.height};

    std::vector<std::string> blemishes;
    for (std::size_t at = 0; at < all.size(); ++at) {
        Drawing& text = all[at];
        // An edit box moves its own text.
        if (dynamic_cast<const EditBox*>(text.node) != nullptr) text.letters.clear();
        for (const Drawing& above : all.subspan(at + 1)) {
            if (text.letters.empty() || !above.isPopUp()) continue;
            const Rect box = boxOf(*above.node);
            std::erase_if(text.letters, [&](const Rect& letter) { return box.overlaps(letter); });
        }
        if (text.letters.empty()) continue;

        // Has to come before scrolled letters are dropped, because a letter cut at the side of a
        // list does not lie wholly in it and would be dropped too.
        if (const Drawing* cutter = cutterOf(text, all.first(at))) {
            blemishes.push_back(told(text) + " is cut by " + told(*cutter));
        }
        std::erase_if(text.letters,
                      [&](const Rect& letter) { return !isScrolledInto(*text.node, letter); });
        if (!allLieIn(text.letters, display)) {
            blemishes.push_back(told(text) + " leaves the display");
        } else if (const Drawing* frame = frameLeftBy(text, all.first(at + 1))) {
            blemishes.push_back(told(text) + " crosses the edge of " + told(*frame));
        }
        if (const Drawing* cover = coverOf(text, all.subspan(at + 1))) {
            blemishes.push_back(told(text) + " is partly hidden by " + told(*cover));
        }
        // Looks only at earlier texts, so a pair is told once, and with the letters that are left
        // of both.
        for (const Drawing& other : all.first(at)) {
            // A shadow overlaps its text on purpose; it is known by its name, as "titleShadow" for
            // "title", and by being drawn earlier.
            const bool isItsShadow = other.node->name() == text.node->name() + "Shadow";
            const auto meets = [&](const Rect& letter) { return anyTouches(text.letters, letter); };
            if (!isItsShadow && std::ranges::any_of(other.letters, meets)) {
                blemishes.push_back(told(text) + " runs into " + told(other));
            }
        }
    }
    return blemishes;
}

std::vector<std::string> coveredByNotice(const Node& screen) {
    const auto* tips = dynamic_cast<UITips*>(the<SceneMgr>().getScene()->tipsLayer.get());
    tips->roleTips->setRoleTips({{"你获得了一千二百金币"}}, 0);
    const Rect notice = boxOf(*findNodeByName(tips, "tipsFrame"));
    std::vector<std::string> covered;
    for (const Node* node : allShown(screen)) {
        const bool isForFingers =
            dynamic_cast<const Button*>(node) || dynamic_cast<const EditBox*>(node);
        if (isForFingers && isWithinReach(*node) && boxOf(*node).overlaps(notice)) {
            covered.push_back(node->name() + " lies under notices");
        }
    }
    return covered;
}

}  // namespace game
