/*
 * Keeps the tree of nodes: who owns whom, in which order siblings are drawn, where they lie and
 * when they enter, exit and are cleaned up. Adding and removing drive enter(), exit() and
 * cleanup(), which pass down the sub-tree and call the handlers through tell(). Since handlers may
 * change the tree at any point, these methods work on copied lists and check mParent, mRunning and
 * mArrival again before they go on. Actions and updates are objects shared with the Director,
 * which walks them in each step. visit() and isDrawnBefore() must agree on the drawing order.
 */
#include "engine/scene/Node.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <typeinfo>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/scene/Director.h"
#include "engine/scene/NodeWork.h"
#include "engine/scene/Renderer.h"

namespace engine {
namespace {

/// Counts the additions to all trees, so that no two have the same number.
std::int64_t lastArrival = 0;

}  // namespace

Node::Node() = default;

Node::~Node() {
    // A child may live on through another shared pointer, and its plain parent pointer would then
    // dangle.
    for (const auto& child : mChildren) child->mParent = nullptr;
    if (mActions) {
        mActions->stopAll();
        mActions->ended = true;
    }
    stopUpdate();
}

std::string Node::className() const {
    return demangled(typeid(*this).name());
}

// The tree

// No two arrivals are equal, so the order is the same however often it is made.
bool Node::comesBefore(const Node& sibling) const {
    return mZ != sibling.mZ ? mZ < sibling.mZ : mArrival < sibling.mArrival;
}

const std::vector<std::shared_ptr<Node>>& Node::children() const {
    if (!mChildrenSorted) {
        const auto before = [](const auto& one, const auto& other) {
            return one->comesBefore(*other);
        };
        // Often the list is in order already, for example after adding a sibling with the same z,
        // since arrival numbers only grow.
        if (!std::is_sorted(mChildren.begin(), mChildren.end(), before)) {
            std::sort(mChildren.begin(), mChildren.end(), before);
        }
        mChildrenSorted = true;
    }
    return mChildren;
}

void Node::addChild(std::shared_ptr<Node> child, int z) {
    check(child != nullptr, "addChild: there is no child");
    // Starts at this node itself, so neither it nor one of its ancestors can become its child.
    // Such a ring would make the loops up to the root endless.
    for (const Node* above = this; above != nullptr; above = above->mParent) {
        check(above != child.get(), "addChild: a node can't hang below itself");
    }
    const ErrorTrap::Hold hold;
    Node& added = *child;
    if (added.mParent != nullptr) {
        // The returned pointer can be dropped, because `child` still owns the node. There is an
        // exit but no cleanup(), so actions and updates stay.
        added.mParent->takeOut(&added);
        added.exit();
    }
    added.mParent = this;
    // Lets the next cleanup() call onCleanup again, even if this node never enters.
    added.mCleanedUp = false;
    added.mZ = z;
    // A fresh number places the node last among siblings of equal z, and tells letGo() and
    // removeAllChildren() that it was added again.
    added.mArrival = ++lastArrival;
    mChildren.push_back(std::move(child));
    mChildrenSorted = false;
    if (entersChildren()) added.enter();
}

// What is added to the current scene enters at once, also before the scene itself has entered.
bool Node::entersChildren() const {
    if (mRunning) return true;
    if (!Services::has<Director>() || !the<Director>().isSceneWaiting()) return false;
    const Node* root = this;
    while (root->mParent != nullptr) root = root->mParent;
    return root == the<Director>().scene();
}

std::shared_ptr<Node> Node::takeOut(Node* child) {
    const auto found = std::find_if(mChildren.begin(), mChildren.end(),
                                    [child](const auto& one) { return one.get() == child; });
    if (found == mChildren.end()) return nullptr;
    auto taken = std::move(*found);
    // Taking one out leaves the others in order, so mChildrenSorted stays as it is. The child's
    // mParent is left to the caller.
    mChildren.erase(found);
    return taken;
}

void Node::removeChild(Node* child) {
    const ErrorTrap::Hold hold;
    if (auto gone = takeOut(child)) {
        Node& node = *gone;
        the<ErrorTrap>().keep(std::move(gone));
        letGo(node);
    }
}

// The child is out of the list already but still knows its parent, for its own handlers. One of
// them may add it somewhere again; then it lives on there.
void Node::letGo(Node& child) {
    // If the child has arrival 7 and its onExit adds it elsewhere, it gets a higher number. The
    // comparisons then fail, and neither the clean-up nor the reset of mParent hits its new life.
    const std::int64_t arrival = child.mArrival;
    child.exit();
    if (child.mArrival == arrival) child.cleanup();
    if (child.mArrival == arrival) child.mParent = nullptr;
}

void Node::removeChildByTag(std::int64_t tag) {
    // An unknown tag gives a null pointer, which matches no child, so nothing happens.
    removeChild(childByTag(tag));
}

void Node::removeAllChildren() {
    const ErrorTrap::Hold hold;
    const auto gone = children();
    mChildren.clear();
    for (const auto& child : gone) the<ErrorTrap>().keep(child);
    // With a last arrival of 20, a child that a handler puts back here gets at least 21 and is
    // passed over below. One that went to another parent fails the mParent test.
    const std::int64_t last = lastArrival;
    for (const auto& child : gone) {
        // The handlers of one may put back another.
        if (child->mParent == this && child->mArrival <= last) letGo(*child);
    }
}

void Node::removeFromParent() {
    if (mParent != nullptr) mParent->removeChild(this);
}

void Node::removeNextStep() {
    if (mLeavesNextStep) return;
    mLeavesNextStep = true;
    the<Director>().post(whileAlive(this, [this] {
        // cleanup() lowers the flag. A node that was removed and added again before the step is
        // therefore not taken out by the old request.
        if (mLeavesNextStep) removeFromParent();
        mLeavesNextStep = false;
    }));
}

Node* Node::childByTag(std::int64_t tag) const {
    for (const auto& child : children()) {
        if (child->mTag == tag) return child.get();
    }
    return nullptr;
}

Scene* Node::scene() const {
    const Node* root = this;
    while (root->mParent != nullptr) root = root->mParent;
    return dynamic_cast<Scene*>(const_cast<Node*>(root));
}

// Place and shape

void Node::setRotation(float degrees) {
    mRotation = degrees;
    const float radians = degrees * std::numbers::pi_v<float> / 180;
    // Kept with the angle so that localTransform(), which runs for each visit and each place
    // query, needs no trigonometry.
    mSine = std::sin(radians);
    mCosine = std::cos(radians);
}

void Node::setZOrder(int z) {
    if (z == mZ) return;
    mZ = z;
    // The arrival number stays, so a node that goes to z 5 and back to 0 regains its old place
    // among its siblings.
    if (mParent != nullptr) mParent->mChildrenSorted = false;
}

// Made anew wherever it is needed: a few multiplications cost less than telling a whole sub-tree
// that its parent moved.
Transform Node::localTransform() const {
    // The signs make angles clockwise with y pointing up: at 90 degrees and scale 1, a point at
    // (10, 0) is turned to (0, -10) before the position is added.
    Transform local{mCosine * mScaleX, -mSine * mScaleX, mSine * mScaleY,
                    mCosine * mScaleY, mPosition.x,      mPosition.y};
    if (mAnchor != Point{}) {
        const Size size = contentSize();
        const Point pivot{mAnchor.x * size.width, mAnchor.y * size.height};
        // Moves the box so that the anchor point lands on mPosition. For an anchor of (0.5, 0.5)
        // and a size of 100 by 40, unturned and unscaled, the box begins 50 to the left and 20
        // below.
        local.tx -= local.a * pivot.x + local.c * pivot.y;
        local.ty -= local.b * pivot.x + local.d * pivot.y;
    }
    return local;
}

Transform Node::childTransform(const Node&) const {
    return {};
}

Transform Node::worldTransform() const {
    Transform world = localTransform();
    const Node* below = this;
    for (const Node* above = mParent; above != nullptr; above = above->mParent) {
        // The order matters: a point passes through the child's transform, then the parent's
        // childTransform(), then the parent's own. visit() multiplies in the same order, so places
        // asked for match what is drawn.
        world = above->localTransform() * above->childTransform(*below) * world;
        below = above;
    }
    return world;
}

Point Node::toWorld(Point inside) const {
    return worldTransform().apply(inside);
}
Point Node::toNode(Point inScene) const {
    return worldTransform().inverse().apply(inScene);
}

// A global z of 0 means none of its own, so the nearest ancestor with another value decides. A
// child with 0 below a parent with 3 is drawn at 3.
int Node::drawnGlobalZ() const {
    const Node* node = this;
    while (node->mGlobalZ == 0 && node->mParent != nullptr) node = node->mParent;
    return node->mGlobalZ;
}

bool Node::isDrawnBefore(const Node& other) const {
    const int globalZ = drawnGlobalZ(), otherGlobalZ = other.drawnGlobalZ();
    if (globalZ != otherGlobalZ) return globalZ < otherGlobalZ;

    // Up to the nearest common parent; what counts are its two children on the way there.
    const auto depth = [](const Node* node) {
        int count = 0;
        while ((node = node->mParent) != nullptr) ++count;
        return count;
    };
    const Node *one = this, *two = &other, *belowOne = nullptr, *belowTwo = nullptr;
    // Brings both to the same depth first. At depths 1 and 3, `ahead` is -2 and `two` climbs
    // twice; after that both climb together until they meet.
    int ahead = depth(one) - depth(two);
    for (; ahead > 0; --ahead) one = (belowOne = one)->mParent;
    for (; ahead < 0; ++ahead) two = (belowTwo = two)->mParent;
    while (one != two) {
        one = (belowOne = one)->mParent;
        two = (belowTwo = two)->mParent;
    }
    // This node is an ancestor of the other, or the same node. An ancestor is drawn first unless
    // the branch to the other has a z below 0; a node is not drawn before itself.
    if (belowOne == nullptr) return belowTwo != nullptr && belowTwo->mZ >= 0;
    if (belowTwo == nullptr) return belowOne->mZ < 0;
    return belowOne->comesBefore(*belowTwo);
}

// Look

bool Node::isShown() const {
    for (const Node* node = this; node != nullptr; node = node->mParent) {
        if (!node->mVisible) return false;
    }
    return true;
}

bool Node::isHit(Point inScene) const {
    // The point is brought into the node's own coordinates, so turning, scaling and scrolling are
    // accounted for. Visibility is not; isShown() answers that.
    return Rect{0, 0, contentSize().width, contentSize().height}.contains(toNode(inScene));
}

void Node::setOpacity(int opacity) {
    mOpacity = std::clamp(opacity, 0, 255);
}

void Node::visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) {
    if (!mVisible) return;
    const Transform here = parent * localTransform();
    const float ownOpacity = opacity * static_cast<float>(mOpacity) / 255;
    const Color ownColor = tint * mColor;
    // Without cascading the children are drawn at full opacity, so only a cascading node may skip
    // its whole sub-tree here.
    if (mCascading && ownOpacity == 0) return;

    // This is the live list and not a copy, so drawing must not add, remove or reorder children.
    // `next` runs on through both loops: those below 0 come before the node's own drawing, the
    // rest after it.
    const auto& below = children();
    std::size_t next = 0;
    const auto visitNext = [&] {
        Node& child = *below[next++];
        child.visit(renderer, here * childTransform(child), mCascading ? ownOpacity : 1,
                    mCascading ? ownColor : Color{});
    };
    while (next < below.size() && below[next]->mZ < 0) visitNext();
    if (ownOpacity > 0) {
        Renderer::State state;
        state.transform = here;
        state.opacity = ownOpacity;
        state.color = ownColor;
        state.globalZ = drawnGlobalZ();
        state.shader = mShader;
        renderer.setState(state);
        the<ErrorTrap>().run("draw", [&] { draw(renderer); });
    }
    while (next < below.size()) visitNext();
}

// Life

bool Node::tell(void (Node::*handler)()) {
    return the<ErrorTrap>().run("life of a node", [this, handler] { (this->*handler)(); });
}

// In all three the handlers may change the tree. Lists are therefore copied, and a child is passed
// over when it left or was dealt with already.

void Node::enter() {
    const ErrorTrap::Hold hold;
    mRunning = true;
    mCleanedUp = false;
    // A failed onEnter doesn't stop the entry; the children and onEnterFinished still follow.
    if (!tell(&Node::onEnter)) tell(&Node::onEnterFailed);
    const auto below = children();
    for (const auto& child : below) {
        // A handler may have taken this node out, which clears mRunning. Children added during
        // onEnter have entered inside addChild() and must not enter twice.
        if (mRunning && child->mParent == this && !child->mRunning) child->enter();
    }
    if (mRunning) tell(&Node::onEnterFinished);
}

void Node::exit() {
    const ErrorTrap::Hold hold;
    // Cleared before any handler runs, so an exit() from inside one doesn't call this node's exit
    // handlers a second time.
    const bool wasRunning = std::exchange(mRunning, false);
    if (wasRunning) tell(&Node::onExitBegins);
    const auto below = children();
    for (const auto& child : below) {
        // Children are told even if this node wasn't running: in a scene that still waits, they
        // may have entered before it.
        if (child->mParent == this) child->exit();
    }
    if (wasRunning) tell(&Node::onExit);
}

void Node::cleanup() {
    const ErrorTrap::Hold hold;
    mLeavesNextStep = false;
    stopAllActions();
    stopUpdate();
    // onCleanup comes once until enter() or addChild() lowers the flag again. The children are
    // visited regardless, since each has its own flag.
    if (!std::exchange(mCleanedUp, true)) {
        ++mCleanups;
        tell(&Node::onCleanup);
    }
    const auto below = children();
    for (const auto& child : below) {
        if (child->mParent == this) child->cleanup();
    }
}

void Node::pause() {
    mPaused = true;
}
void Node::resume() {
    mPaused = false;
}

// Actions and updates

void Node::runAction(std::shared_ptr<Action> action, std::int64_t tag) {
    check(action != nullptr, "runAction: there is no action");
    if (tag != 0) action->setTag(tag);
    if (!mActions) mActions = std::make_shared<NodeActions>(*this);
    mActions->start(std::move(action));
    the<Director>().mActions.add(mActions);
}

void Node::stopAllActions() {
    if (mActions) mActions->stopAll();
}

void Node::stopAction(std::int64_t tag) {
    if (mActions) mActions->stop(tag);
}

Action* Node::action(std::int64_t tag) const {
    return mActions ? mActions->find(tag) : nullptr;
}

bool Node::hasActions() const {
    return mActions && !mActions->isEmpty();
}

// A node has one update at most: a new one replaces the old, and an empty function just stops it.
void Node::setUpdate(std::function<void(float)> update, int priority) {
    stopUpdate();
    if (!update) return;
    mUpdate = std::make_shared<NodeUpdate>(*this, std::move(update), priority);
    the<Director>().mUpdates.add(mUpdate);
}

void Node::stopUpdate() {
    // The Director's list shares this object, so the mark is needed besides dropping the node's
    // own pointer.
    if (mUpdate) mUpdate->ended = true;
    mUpdate.reset();
}

Node* findNodeByName(const Node* root, std::string_view name) {
    if (root == nullptr) return nullptr;
    // All direct children are compared before any sub-tree is searched. If the first child holds
    // an "icon" and the second is itself named "icon", the second is found. The root's own name is
    // not compared.
    for (const auto& child : root->children()) {
        if (child->name() == name) return child.get();
    }
    for (const auto& child : root->children()) {
        if (Node* found = findNodeByName(child.get(), name)) return found;
    }
    return nullptr;
}

}  // namespace engine
