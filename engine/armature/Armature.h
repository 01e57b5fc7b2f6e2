#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/armature/ArmatureData.h"
#include "engine/armature/Bone.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Animated.h"
#include "engine/scene/Node.h"

namespace engine {

enum class MovementEvent { Start, Complete, LoopComplete };

struct FrameEvent {
    std::string bone;
    std::string text;
    int frame = 0;         // the frame the event belongs to
    int currentFrame = 0;  // the frame that this step comes to
};

/// A jointed figure that plays movements. Figures are drawn facing left; a negative horizontal
/// scale turns them round. It is an ordinary node: its place is where it stands, which is its
/// anchor at the bottom centre of its content box, or at the centre for figures that float.
class Armature : public Node, private Animated {
public:
    using MovementHandler =
        std::function<void(Armature&, MovementEvent, const std::string& movement)>;
    using FrameHandler = std::function<void(Armature&, const FrameEvent&)>;

    explicit Armature(std::shared_ptr<const ArmatureData> data);
    ~Armature() override;

    /// In the order of the data.
    std::vector<std::string> movements() const;
    bool hasMovement(const std::string& name) const { return mData->movementIndex(name) >= 0; }

    enum class Loop { AsAuthored, Once, Forever };
    /// From its first frame, also when it is running already. An empty name plays the first
    /// movement, an unknown one changes nothing. Reports `Start` before it returns. Changes over
    /// from the present pose in `blendSeconds`; below 0 as authored.
    void play(const std::string& movement, Loop loop = Loop::AsAuthored, double blendSeconds = -1);
    void play(int index, Loop loop = Loop::AsAuthored, double blendSeconds = -1);
    /// Empty without one.
    const std::string& currentMovement() const;
    /// From 0, in frames of the movement; -1 without one.
    int currentFrame() const;
    /// 0 for an unknown movement.
    int frameCount(const std::string& movement) const;
    /// Goes on from there; at the last frame the movement ends with the next step.
    void jumpToFrame(int frame);
    void standAtFrame(int frame);
    void pauseMovement();
    /// A movement that has ended stays so.
    void resumeMovement();
    double speed() const { return mSpeed; }
    /// 1 is as authored.
    void setSpeed(double factor);

    /// One handler each; a new one replaces the old. Both may do anything, also remove this figure.
    void setMovementHandler(MovementHandler handler);
    void setFrameHandler(FrameHandler handler);

    /// None when there is no such bone.
    Bone* bone(const std::string& name);
    std::vector<Bone*> bones();
    const ArmatureData& data() const { return *mData; }
    /// What the bone shows at this moment; none when it shows nothing.
    const ArmatureData::Picture* shownPicture(int bone) const;

    void draw(Renderer& renderer) override;

protected:
    void onEnter() override { beginAnimation(); }
    void onExit() override { endAnimation(); }
    Transform childTransform(const Node& child) const override;

private:
    struct Placed {
        Transform transform;
        float opacity = 1;
        int display = 0;
        bool hidden = false;
    };

    void advance(double seconds) override;
    /// Reports the events up to `frame`; false when a handler has taken the figure elsewhere.
    bool passFrames(int frame);
    void moveTo(int frame);
    void tell(MovementEvent event);
    BonePose poseOf(int bone) const;
    /// Where all bones are now. Worked out when somebody looks, not in every step.
    const std::vector<Placed>& placed() const;
    Bone* boneAt(int index);

    std::shared_ptr<const ArmatureData> mData;
    std::shared_ptr<Texture> mSheet;
    std::shared_ptr<const MovementHandler> mMovementHandler;
    std::shared_ptr<const FrameHandler> mFrameHandler;
    std::vector<std::shared_ptr<Bone>> mBones;  // made when first asked for

    const ArmatureData::Movement* mMovement = nullptr;
    double mFrame = 0;  // with fractions
    std::size_t mNextEvent = 0;
    bool mLoops = false;
    bool mPaused = false;
    bool mEnded = false;  // stands on its last frame for good
    double mSpeed = 1;
    /// Counts every change from outside, so that a step notices what its handlers did.
    int mTurn = 0;

    std::vector<BonePose> mBefore;  // the pose that the movement began from
    double mBlendSeconds = 0;
    double mBlended = 0;

    mutable std::vector<Placed> mPlaced;
    mutable bool mPlacedIsOld = true;
};

}  // namespace engine
