/*
 * Plays the movements of a skeletal figure and draws its bones as textured triangles. Starting a
 * movement sets the frame and the next event; each advance then moves the frame on and calls the
 * handlers for what it passes. Poses are worked out from the frame only when something asks for
 * them, and are kept until the frame changes. Handlers may start, move or pause the figure while
 * it advances, so a turn counter goes up with each such change and tells the advance to stop.
 */
#include "engine/armature/Armature.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/Errors.h"
#include "engine/base/Services.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TextureCache.h"

namespace engine {

namespace {

// Also bounds how many frames, and so how many rounds of a loop, a step of given length can pass.
constexpr double MaxSpeed = 100;

// The angle is in degrees. With 90 and both scales 1, the first four values come out as 0, -1, 1,
// 0.
Transform transformOf(const BonePose& pose) {
    const float radians = pose.angle * std::numbers::pi_v<float> / 180;
    const float sine = std::sin(radians), cosine = std::cos(radians);
    return {cosine * pose.scaleX, -sine * pose.scaleX, sine * pose.scaleY,
            cosine * pose.scaleY, pose.place.x,        pose.place.y};
}

}  // namespace

// The sheet is read through mData because data has been moved from by then, so mData must be
// declared before mSheet.
Armature::Armature(std::shared_ptr<const ArmatureData> data)
    : mData(std::move(data)), mSheet(the<TextureCache>().get(mData->sheet)) {
    setContentSize(mData->size);
    setAnchor(mData->anchor);
    setCascading(true);
}

Armature::~Armature() = default;

// Playing

std::vector<std::string> Armature::movements() const {
    std::vector<std::string> names;
    for (const auto& movement : mData->movements) names.push_back(movement.name);
    return names;
}

// An empty name means the first movement. A negative index, for a name that is not found, leaves
// the figure as it is.
void Armature::play(const std::string& movement, Loop loop, double blendSeconds) {
    play(movement.empty() ? 0 : mData->movementIndex(movement), loop, blendSeconds);
}

void Armature::play(int index, Loop loop, double blendSeconds) {
    if (index < 0 || index >= static_cast<int>(mData->movements.size())) return;
    const ArmatureData::Movement& next = mData->movements[static_cast<std::size_t>(index)];
    if (blendSeconds < 0) blendSeconds = next.blendSeconds;
    // Before the first movement there is no pose to blend from, and poseOf needs a movement.
    if (mMovement == nullptr) blendSeconds = 0;
    if (blendSeconds > 0) {
        // Gathered in a list of its own, since poseOf still reads mBefore while an earlier blend
        // is under way. The new blend then starts from the mixed pose, without a jump.
        std::vector<BonePose> before;
        before.reserve(mData->bones.size());
        for (int bone = 0; bone < static_cast<int>(mData->bones.size()); ++bone) {
            before.push_back(poseOf(bone));
        }
        mBefore = std::move(before);
    }
    mBlendSeconds = blendSeconds;
    mBlended = 0;
    mMovement = &next;
    mLoops = loop == Loop::AsAuthored ? next.loops : loop == Loop::Forever;
    mPaused = false;
    // Comes after mMovement is set, whose length and events it uses. The handler is told last, so
    // that whatever it starts is not overwritten here.
    moveTo(0);
    tell(MovementEvent::Start);
}

const std::string& Armature::currentMovement() const {
    static const std::string none;
    return mMovement == nullptr ? none : mMovement->name;
}

int Armature::currentFrame() const {
    return mMovement == nullptr ? -1 : static_cast<int>(mFrame);
}

int Armature::frameCount(const std::string& movement) const {
    const int index = mData->movementIndex(movement);
    return index < 0 ? 0 : mData->movements[static_cast<std::size_t>(index)].frames;
}

// Events before the frame are skipped, but one on the frame itself is still to come: with events
// at 0, 5 and 8, moving to 5 leaves 5 as the next. This relies on events sorted by frame and on a
// movement of at least one frame.
void Armature::moveTo(int frame) {
    if (mMovement == nullptr) return;
    mFrame = std::clamp(frame, 0, mMovement->frames - 1);
    const auto& events = mMovement->events;
    mNextEvent = 0;
    while (mNextEvent < events.size() && events[mNextEvent].frame < mFrame) ++mNextEvent;
    mEnded = false;
    ++mTurn;
    mPlacedIsOld = true;
}

void Armature::jumpToFrame(int frame) {
    moveTo(frame);
    mPaused = false;
}

// Dropping the blend shows the frame's own pose at once. Being paused, the figure does not report
// events on that frame until it is resumed.
void Armature::standAtFrame(int frame) {
    moveTo(frame);
    mBlendSeconds = 0;
    mPaused = true;
}

void Armature::pauseMovement() {
    mPaused = true;
    // Stops an advance that is calling the handler right now, even if the handler resumes before
    // it returns.
    ++mTurn;
}

void Armature::resumeMovement() {
    mPaused = false;
}

void Armature::setSpeed(double factor) {
    // Also turns what is no number into standing still.
    mSpeed = factor > 0 ? std::min(factor, MaxSpeed) : 0;
}

void Armature::setMovementHandler(MovementHandler handler) {
    mMovementHandler =
        handler ? std::make_shared<const MovementHandler>(std::move(handler)) : nullptr;
}

void Armature::setFrameHandler(FrameHandler handler) {
    mFrameHandler = handler ? std::make_shared<const FrameHandler>(std::move(handler)) : nullptr;
}

void Armature::tell(MovementEvent event) {
    // The handler may set another one, and the figure may end before it returns.
    const auto handler = mMovementHandler;
    if (!handler) return;
    // A copy, because the name belongs to the data, which may go together with the figure during
    // the call.
    const std::string movement = currentMovement();
    the<ErrorTrap>().run("movement event", [&] { (*handler)(*this, event, movement); });
}

// With 10 frames at 24 a second, a looping figure at frame 8 that advances 0.25 s aims for 14: it
// passes the events up to 9, tells LoopComplete, and goes on from 0 to 4.
void Armature::advance(double seconds) {
    if (mMovement == nullptr || mPaused || mEnded) return;
    // Keeps the figure alive to the end of this call, even if a handler lets go of its last owner.
    const std::shared_ptr<Node> alive = weak_from_this().lock();
    mPlacedIsOld = true;
    // Blending runs in plain seconds, whatever the speed of the movement.
    mBlended += seconds;

    const int frames = mMovement->frames;
    const bool wasAtEnd = !mLoops && mFrame >= frames - 1;
    double target = mFrame + seconds * mSpeed * mData->framesPerSecond;
    while (mLoops && target >= frames) {
        if (!passFrames(frames - 1)) return;
        target -= frames;
        mFrame = 0;
        mNextEvent = 0;
        const int turn = mTurn;
        tell(MovementEvent::LoopComplete);
        if (mTurn != turn || !isRunning()) return;
    }
    if (!passFrames(std::min(static_cast<int>(target), frames - 1))) return;
    if (mLoops || (target < frames && !wasAtEnd)) {
        // Without looping, a target of 9.5 in 10 frames stops at 9, and the step after that
        // completes the movement.
        mFrame = std::min<double>(target, mLoops ? target : frames - 1);
        return;
    }
    // The last frame has been seen by one step at least, unless the movement ran faster than steps.
    mFrame = frames - 1;
    // Set before the handler is told, so that a movement started by the handler is not marked as
    // ended.
    mEnded = true;
    tell(MovementEvent::Complete);
}

// Tells the events up to and including the frame. False means that a handler has changed the
// playing or the figure no longer runs; the caller must then return without touching the frame.
bool Armature::passFrames(int frame) {
    const int turn = mTurn;
    while (mNextEvent < mMovement->events.size() && mMovement->events[mNextEvent].frame <= frame) {
        // The index moves on before the call, so the event is not told twice. Without a handler,
        // events are passed over and not kept for later.
        const ArmatureData::Event& event = mMovement->events[mNextEvent++];
        const auto handler = mFrameHandler;
        if (!handler) continue;
        // Whoever asks or pauses now finds the figure at the event, and nothing gets lost after it.
        mFrame = std::max<double>(mFrame, event.frame);
        const FrameEvent told{mData->bones.front().name, event.text, event.frame, frame};
        the<ErrorTrap>().run("frame event", [&] { (*handler)(*this, told); });
        if (mTurn != turn || !isRunning()) return false;
    }
    return true;
}

// Bones and drawing

BonePose Armature::poseOf(int bone) const {
    const int frame = static_cast<int>(mFrame);
    int next = frame + 1;
    // After the last frame the pose glides towards the first only if the movement was also
    // authored to loop. One that is merely made to loop holds its last frame and then jumps.
    if (next >= mMovement->frames) next = mLoops && mMovement->loops ? 0 : frame;
    const BonePose here = mMovement->pose(bone, frame), there = mMovement->pose(bone, next);
    const BonePose pose = here.towards(there, static_cast<float>(mFrame - frame));
    if (mBlended >= mBlendSeconds) return pose;
    const BonePose& before = mBefore[static_cast<std::size_t>(bone)];
    // 0.1 s into a blend of 0.4 s gives a quarter of the way. The length cannot be zero here, as
    // the line above has returned by then.
    BonePose blended = before.towards(pose, static_cast<float>(mBlended / mBlendSeconds));
    // What it shows changes at once.
    blended.opacity = pose.opacity;
    blended.display = pose.display;
    return blended;
}

const std::vector<Armature::Placed>& Armature::placed() const {
    if (!mPlacedIsOld) return mPlaced;
    mPlacedIsOld = false;
    mPlaced.resize(mData->bones.size());
    const Transform origin{
        1, 0, 0, 1, mData->anchor.x * mData->size.width, mData->anchor.y * mData->size.height};
    for (std::size_t i = 0; i < mPlaced.size(); ++i) {
        const BonePose pose = poseOf(static_cast<int>(i));
        const int parent = mData->bones[i].parent;
        // Parents must stand before their children in the list, or a child would be placed by its
        // parent's old transform. Hiding passes down to children, opacity does not.
        const Placed* above = parent < 0 ? nullptr : &mPlaced[static_cast<std::size_t>(parent)];
        mPlaced[i] = {(above ? above->transform : origin) * transformOf(pose), pose.opacity,
                      pose.display, above != nullptr && above->hidden};
        if (i < mBones.size() && mBones[i] && !mBones[i]->isVisible()) mPlaced[i].hidden = true;
    }
    return mPlaced;
}

// Bone nodes are made on first request and owned here, so one that was taken off the figure is put
// back as the same node. The index must be valid.
Bone* Armature::boneAt(int index) {
    const auto at = static_cast<std::size_t>(index);
    mBones.resize(mData->bones.size());
    if (!mBones[at]) mBones[at] = make<Bone>(*this, index, mData->bones[at].name);
    if (mBones[at]->parent() != this) addChild(mBones[at]);
    return mBones[at].get();
}

Bone* Armature::bone(const std::string& name) {
    const int index = mData->boneIndex(name);
    return index < 0 ? nullptr : boneAt(index);
}

std::vector<Bone*> Armature::bones() {
    std::vector<Bone*> all;
    for (int i = 0; i < static_cast<int>(mData->bones.size()); ++i) all.push_back(boneAt(i));
    return all;
}

Transform Armature::childTransform(const Node& child) const {
    const auto* bone = dynamic_cast<const Bone*>(&child);
    if (bone == nullptr || &bone->mFigure != this || mMovement == nullptr) return {};
    return placed()[static_cast<std::size_t>(bone->mIndex)].transform;
}

const ArmatureData::Picture* Armature::shownPicture(int bone) const {
    if (mMovement == nullptr) return nullptr;
    const auto at = static_cast<std::size_t>(bone);
    const Placed& place = placed()[at];
    const auto& displays = mData->bones[at].displays;
    // A bone that has been given a display of its own no longer shows the figure's picture.
    const bool replaced = at < mBones.size() && mBones[at] && mBones[at]->display() != nullptr;
    if (place.hidden || place.opacity <= 0 || replaced) return nullptr;
    if (place.display < 0 || place.display >= static_cast<int>(displays.size())) return nullptr;
    const auto& display = displays[static_cast<std::size_t>(place.display)];
    return &mData->pictures[static_cast<std::size_t>(display.picture)];
}

void Armature::draw(Renderer& renderer) {
    if (mMovement == nullptr || !mSheet) return;
    if (!mBones.empty()) mPlacedIsOld = true;  // one of them may have been hidden or shown
    const std::vector<Placed>& places = placed();
    const Renderer::State given = renderer.state();
    // One list for all figures, so that drawing allocates nothing.
    thread_local std::vector<Renderer::Corner> corners;
    corners.clear();
    float opacity = 1;
    bool glow = false;

    const auto paint = [&] {
        if (corners.empty()) return;
        // Each batch starts from the state as it was given, so the opacities of earlier batches do
        // not multiply up.
        Renderer::State state = given;
        state.opacity *= opacity;
        state.blend = glow ? Blend::Additive : Blend::Normal;
        renderer.setState(state);
        renderer.triangles(mSheet, corners.data(), static_cast<int>(corners.size()));
        corners.clear();
    };
    for (const ArmatureData::Piece& piece : mData->order) {
        const auto bone = static_cast<std::size_t>(piece.bone);
        const ArmatureData::Picture* picture = shownPicture(piece.bone);
        if (picture == nullptr) continue;
        const Placed& place = places[bone];
        const auto& display = mData->bones[bone].displays[static_cast<std::size_t>(place.display)];
        if (piece.outline) {
            if (display.outline < 0) continue;
            picture = &mData->pictures[static_cast<std::size_t>(display.outline)];
        }
        // What has been gathered must be painted with the old opacity and blending first.
        // Opacities of 1, 1, 0.5, 0.5, 1 make three batches, since the drawing order may not be
        // changed to save one.
        if (place.opacity != opacity || display.glow != glow) {
            paint();
            opacity = place.opacity;
            glow = display.glow;
        }
        const Rect& part = picture->part;
        const float left = picture->corner.x, right = left + picture->size.width;
        // Heights grow upwards in the figure but downwards in the sheet, so the top edge goes with
        // part.y.
        const float top = picture->corner.y, bottom = top - picture->size.height;
        const Renderer::Corner square[4] = {
            {place.transform.apply({left, top}), {part.x, part.y}},
            {place.transform.apply({right, top}), {part.x + part.width, part.y}},
            {place.transform.apply({right, bottom}), {part.x + part.width, part.y + part.height}},
            {place.transform.apply({left, bottom}), {part.x, part.y + part.height}}};
        for (const int corner : {0, 1, 2, 0, 2, 3}) corners.push_back(square[corner]);
    }
    paint();
}

}  // namespace engine
