#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Node.h"

namespace engine {

class Bone;
struct ArmatureData;

enum class MovementEvent { Start, Complete, LoopComplete };

struct FrameEvent {
    std::string bone;
    std::string text;
    int frame = 0;         // the frame the event belongs to
    int currentFrame = 0;  // the frame shown
};

/// A jointed figure that plays movements. Figures are drawn facing left. It is an ordinary node.
class Armature : public Node {
public:
    using MovementHandler = std::function<void(Armature&, MovementEvent, const std::string& movement)>;
    using FrameHandler = std::function<void(Armature&, const FrameEvent&)>;

    explicit Armature(std::shared_ptr<const ArmatureData> data);
    ~Armature() override;

    /// In the order of the data.
    std::vector<std::string> movements() const;
    bool hasMovement(const std::string& name) const;

    enum class Loop { AsAuthored, Once, Forever };
    /// From its first frame, also when it is running already. An empty name plays the first movement,
    /// an unknown one changes nothing. Reports `Start` before it returns.
    void play(const std::string& movement, Loop loop = Loop::AsAuthored, double blendSeconds = -1);
    void play(int index, Loop loop = Loop::AsAuthored, double blendSeconds = -1);
    /// Empty without one.
    const std::string& currentMovement() const;
    /// From 0, in frames of the movement; -1 without one.
    int currentFrame() const;
    int frameCount(const std::string& movement) const;
    void jumpToFrame(int frame);
    void standAtFrame(int frame);
    void pauseMovement();
    void resumeMovement();
    double speed() const { return mSpeed; }
    void setSpeed(double factor) { mSpeed = factor; }

    /// One handler each; a new one replaces the old. Both may do anything, also remove this figure.
    void setMovementHandler(MovementHandler handler);
    void setFrameHandler(FrameHandler handler);

    /// None when there is no such bone.
    Bone* bone(const std::string& name) const;
    const std::vector<Bone*>& bones() const;

    Size contentSize() const override;
    void visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) override;

protected:
    void onEnter() override;
    void onExit() override;

private:
    friend class ArmaturePlayer;
    /// Goes on by one step and reports what happened in it.
    void advance(double seconds);

    struct State;
    std::unique_ptr<State> mState;
    double mSpeed = 1;
};

/// A joint of a figure and what is shown there.
class Bone {
public:
    virtual ~Bone() = default;
    virtual const std::string& name() const = 0;
    /// What the bone shows now; none when it shows nothing.
    virtual Node* display() const = 0;
    /// Hangs a node on the bone, moving with it.
    virtual void attach(std::shared_ptr<Node> node) = 0;
    /// Shows `picture` instead of the authored one; empty shows nothing.
    virtual void replaceDisplay(const std::string& picture) = 0;
    virtual void setHidden(bool hidden) = 0;
    /// The current picture as a sprite of its own at the same place in the scene.
    virtual std::shared_ptr<Node> spriteOfDisplay() const = 0;
};

}  // namespace engine
