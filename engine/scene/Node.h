#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Geometry.h"

namespace engine {

class Action;
class NodeActions;
class Renderer;
class Scene;
struct NodeUpdate;

/// Everything on the screen and everything that groups it. A parent owns its children. Game code
/// extends nodes and uses plain pointers to them within a call; whoever keeps one across steps
/// holds a `Weak`, because any callback may remove any node. What is removed stays whole until the
/// outermost callback has returned.
///
/// A node's place is that of its anchor point, counted from the lower-left corner of its parent's
/// content box. Angles are clockwise.
class Node : public Owner, public std::enable_shared_from_this<Node> {
public:
    Node();
    ~Node() override;
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    /// The name of the class as text, such as "UIBag".
    virtual std::string className() const;

    // Who it is
    const std::string& name() const { return mName; }
    void setName(std::string name) { mName = std::move(name); }
    std::int64_t tag() const { return mTag; }
    void setTag(std::int64_t tag) { mTag = tag; }

    // The tree
    Node* parent() const { return mParent; }
    /// The children in drawing order. Copy the list before doing anything that may change it.
    const std::vector<std::shared_ptr<Node>>& children() const;
    /// Adds `child`, which leaves its former parent without a clean-up: what it was doing goes on.
    /// When this node hangs in the current scene, the whole sub-tree has entered before the call
    /// returns. Siblings are drawn by ascending z and, where it is equal, in the order of adding;
    /// those below 0 also lie below their parent.
    void addChild(std::shared_ptr<Node> child, int z = 0);
    /// Adds and hands the child back, for calls that go on with it.
    template <class T>
    T* add(std::shared_ptr<T> child, int z = 0) {
        T* plain = child.get();
        addChild(std::move(child), z);
        return plain;
    }
    /// Exit, clean-up, and out of the tree. A child that is not here changes nothing.
    void removeChild(Node* child);
    void removeChildByTag(std::int64_t tag);
    void removeAllChildren();
    void removeFromParent();
    /// Leaves the tree at the next step, paused or not. Until then all stays as it is.
    void removeNextStep();
    /// The first direct child with this tag, or none.
    Node* childByTag(std::int64_t tag) const;
    /// The scene this node hangs in, or none.
    Scene* scene() const;

    // Place and shape
    Point position() const { return mPosition; }
    void setPosition(Point position) { mPosition = position; }
    float x() const { return mPosition.x; }
    float y() const { return mPosition.y; }
    void setX(float x) { setPosition({x, mPosition.y}); }
    void setY(float y) { setPosition({mPosition.x, y}); }
    Point anchor() const { return mAnchor; }
    void setAnchor(Point anchor) { mAnchor = anchor; }
    float scaleX() const { return mScaleX; }
    float scaleY() const { return mScaleY; }
    void setScaleX(float scale) { mScaleX = scale; }
    void setScaleY(float scale) { mScaleY = scale; }
    void setScale(float both) { mScaleX = mScaleY = both; }
    float rotation() const { return mRotation; }
    void setRotation(float degrees);
    /// Without the node's own scale.
    virtual Size contentSize() const { return mSize; }
    virtual void setContentSize(Size size) { mSize = size; }
    int zOrder() const { return mZ; }
    void setZOrder(int z);
    int globalZ() const { return mGlobalZ; }
    /// A node with a higher global z is drawn above everything with a lower one, and so are its
    /// children unless they have one of their own.
    void setGlobalZ(int z) { mGlobalZ = z; }

    /// Whether this node lies below `other`, which hangs in the same tree.
    bool isDrawnBefore(const Node& other) const;

    /// From this node's content box to the scene and back, as everything stands at this moment.
    Point toWorld(Point inside) const;
    Point toNode(Point inScene) const;
    Transform worldTransform() const;

    // Look
    bool isVisible() const { return mVisible; }
    virtual void setVisible(bool visible) { mVisible = visible; }
    /// Visible itself and in all its parents.
    bool isShown() const;
    /// Whether a finger at this place of the scene is on it.
    virtual bool isHit(Point inScene) const;
    /// The words and pictures on it that tell what a tap does; nothing on what has none.
    virtual std::string face() const { return {}; }
    int opacity() const { return mOpacity; }
    /// Kept between 0 and 255.
    virtual void setOpacity(int opacity);
    Color color() const { return mColor; }
    virtual void setColor(Color tint) { mColor = tint; }
    /// Whether opacity and tint reach the children.
    bool isCascading() const { return mCascading; }
    void setCascading(bool on) { mCascading = on; }
    /// A shader from `ShaderCache` for this node alone; empty for the usual one.
    void setShader(std::string name) { mShader = std::move(name); }
    const std::string& shader() const { return mShader; }

    // Life
    /// True from enter until exit begins.
    bool isRunning() const { return mRunning; }
    /// How often the node was cleaned up. Whatever listens on its behalf ends when this changes.
    int cleanups() const { return mCleanups; }
    /// Stops this node's own actions and updates, not those of its children.
    void pause();
    void resume();
    bool isPaused() const { return mPaused; }

    // Actions, see Actions.h
    /// Starts `action` in the next step. It ends with the node's clean-up. A tag of 0 is none; it
    /// can also be set on the action itself, before or later.
    void runAction(std::shared_ptr<Action> action, std::int64_t tag = 0);
    void stopAllActions();
    void stopAction(std::int64_t tag);
    /// The running action with this tag, or none.
    Action* action(std::int64_t tag) const;
    bool hasActions() const;

    // Updates
    /// Calls `update` every step while the node runs and is not paused; lower priorities first.
    void setUpdate(std::function<void(float seconds)> update, int priority = 0);
    void stopUpdate();

    /// Draws the node itself, without its children.
    virtual void draw(Renderer&) {}
    /// Draws the node and its children in their order. Overridden by what clips or moves them.
    virtual void visit(Renderer& renderer, const Transform& parent, float opacity, Color tint);

protected:
    /// From this node's content box to its parent's.
    Transform localTransform() const;

    // What happens to a node in its life, in this order. It may enter and exit several times.
    virtual void onEnter() {}
    /// An error ended `onEnter` and has been reported.
    virtual void onEnterFailed() {}
    virtual void onEnterFinished() {}
    virtual void onExitBegins() {}
    virtual void onExit() {}
    virtual void onCleanup() {}

    /// Where a child's coordinates begin, on top of this node's transform; for scrolling
    /// containers.
    virtual Transform childTransform(const Node& child) const;

private:
    friend class Director;

    bool comesBefore(const Node& sibling) const;
    bool entersChildren() const;
    std::shared_ptr<Node> takeOut(Node* child);
    void letGo(Node& child);
    void enter();
    void exit();
    void cleanup();
    /// Calls one of the six above; false when an error ended it.
    bool tell(void (Node::*handler)());
    int drawnGlobalZ() const;

    std::string mName;
    std::int64_t mTag = 0;
    Node* mParent = nullptr;
    mutable std::vector<std::shared_ptr<Node>> mChildren;
    mutable bool mChildrenSorted = true;
    Point mPosition;
    Point mAnchor;
    Size mSize;
    float mScaleX = 1;
    float mScaleY = 1;
    float mRotation = 0;
    float mSine = 0;
    float mCosine = 1;
    int mZ = 0;
    int mGlobalZ = 0;
    std::int64_t mArrival = 0;  // grows with every addition to any tree
    int mOpacity = 255;
    Color mColor;
    bool mVisible = true;
    bool mCascading = false;
    bool mRunning = false;
    bool mPaused = false;
    bool mCleanedUp = false;
    int mCleanups = 0;
    bool mLeavesNextStep = false;
    std::string mShader;
    std::shared_ptr<NodeActions> mActions;
    std::shared_ptr<NodeUpdate> mUpdate;
};

/// A node to be remembered across steps: reads as none once the node has ended.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T* node) : mNode(node), mLife(node ? node->life() : std::weak_ptr<void>()) {}

    T* get() const { return mLife.expired() ? nullptr : mNode; }
    T* operator->() const { return get(); }
    explicit operator bool() const { return get() != nullptr; }
    void reset() { *this = Weak(); }

private:
    T* mNode = nullptr;
    std::weak_ptr<void> mLife;
};

/// Makes a node, ready to be added: `make<Sprite>("res/misc/shadow.png")`.
template <class T, class... Args>
std::shared_ptr<T> make(Args&&... args) {
    return std::make_shared<T>(std::forward<Args>(args)...);
}

/// The node's first direct child with this name; else the first find in its children's sub-trees,
/// searched in order by the same rule; else none. Direct children win over all grandchildren.
Node* findNodeByName(const Node* root, std::string_view name);

/// The same, as the type that is expected there; none when it is of another type.
template <class T>
T* findNodeByName(const Node* root, std::string_view name) {
    return dynamic_cast<T*>(findNodeByName(root, name));
}

}  // namespace engine
