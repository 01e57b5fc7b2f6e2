/*
 * Draws a fading ribbon along the path of a bone. Each update ages the knots, drops the old ones
 * from the front and adds the bone's swaying place at the back, and draw joins neighbouring knots
 * into textured strips. Knots stay where they were laid, in the ribbon's own coordinates, so the
 * trail lags behind the wearer.
 */
#include "src/world/role/looks/RibbonAction.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/TextureCache.h"
#include "engine/scene/Renderer.h"
#include "src/base/GeometryHelpers.h"
#include "src/world/entity/Entity.h"

using engine::Point;

namespace game {

namespace {

constexpr const char* RibbonBone = "ribbonbind_bone";
constexpr double FadeSeconds = 0.5;
constexpr double ShortestSegment = 2;
constexpr float SwayHeight = 5;
/// Radians a second.
constexpr double SwaySpeed = 10;
/// While he stands, calm and gust take turns.
constexpr double GustSeconds = 5;
constexpr float GustFactor = 1.5f;

}  // namespace

RibbonAction::RibbonAction(Entity& wearer, float width, engine::Color color,
                           const std::string& picture)
    : mWearer(&wearer), mWidth(width), mTexture(engine::the<engine::TextureCache>().get(picture)) {
    setColor(color);
    setUpdate([this](float seconds) { update(seconds); });
}

void RibbonAction::show(bool isForced) {
    // Force lifts the lock first; without it the call has no effect on a ribbon hidden by force.
    if (isForced) mIsHiddenByForce = false;
    if (!mIsHiddenByForce) setVisible(true);
}

void RibbonAction::hide(bool isForced) {
    if (isForced) mIsHiddenByForce = true;
    setVisible(false);
}

void RibbonAction::checkSkill(std::string_view skillId) {
    // An ordinary hide, so a plain show brings the ribbon back.
    if (skillId.starts_with("1003")) hide();
}

void RibbonAction::update(double seconds) {
    mTime += seconds;
    // Ageing comes before the search for the bone, so the trail fades out even when the wearer is
    // gone.
    for (Knot& knot : mKnots) knot.age += seconds;
    while (!mKnots.empty() && mKnots.front().age >= FadeSeconds) mKnots.pop_front();

    std::optional<Point> place = bonePlace();
    if (!place) return;
    // The first time there is no earlier height, so the rise is 0.
    const float rise = std::abs(place->y - mLastHeight.value_or(place->y));
    mLastHeight = place->y;
    place->y += sway(rise, seconds);
    // A new knot needs a distance of 2 from the last, which keeps the segments from becoming too
    // short to give a direction.
    if (mKnots.empty() || distanceBetween(mKnots.back().place, *place) >= ShortestSegment) {
        mKnots.push_back({*place});
    }
}

std::optional<Point> RibbonAction::bonePlace() const {
    if (!mWearer) return std::nullopt;
    // The skill's armature is asked first, then the body.
    for (engine::Armature* figure : {mWearer->skillArmature.get(), mWearer->armature()}) {
        if (const engine::Bone* bone = figure ? figure->bone(RibbonBone) : nullptr) {
            return toNode(bone->toWorld({}));
        }
    }
    return std::nullopt;
}

float RibbonAction::sway(float rise, double seconds) {
    // The swing moves on only while the height is unchanged; a rise widens it instead.
    if (rise == 0) mAngle += SwaySpeed * seconds;
    // At 12 seconds the remainder is 2, which is calm; at 17 it is 7, a gust. With a rise of 3 the
    // reach is then 8 or 12.
    const bool isGust =
        mWearer->state == ROLESTATE_STAND && std::fmod(mTime, 2 * GustSeconds) >= GustSeconds;
    return (SwayHeight + rise) * (isGust ? GustFactor : 1) * static_cast<float>(std::sin(mAngle));
}

Point RibbonAction::halfWidthAt(std::size_t knot) const {
    // The direction runs from the knot before to the knot after, and the ends use themselves for
    // the missing neighbour. Turned by a right angle, it points to the edge.
    const Point along = directionOf(mKnots[std::min(knot + 1, mKnots.size() - 1)].place -
                                    mKnots[knot == 0 ? 0 : knot - 1].place);
    return Point{-along.y, along.x} * (mWidth / 2);
}

// The picture's height is stretched along the whole ribbon.
void RibbonAction::draw(engine::Renderer& renderer) {
    if (!mTexture) return;
    using Corner = engine::Renderer::Corner;
    const engine::Size size = mTexture->size();
    const auto corner = [&](std::size_t knot, bool isLeft) {
        // The loop below starts at the second knot, so the divisor is at least 1 whenever this
        // runs.
        const float share = static_cast<float>(knot) / static_cast<float>(mKnots.size() - 1);
        return Corner{mKnots[knot].place + halfWidthAt(knot) * (isLeft ? 1.0f : -1.0f),
                      {isLeft ? 0 : size.width, size.height * share}};
    };
    const engine::Renderer::State given = renderer.state();
    for (std::size_t knot = 1; knot < mKnots.size(); ++knot) {
        // Starts from the given state each time, so the fading does not multiply from strip to
        // strip. An age of 0.25 halves the opacity.
        engine::Renderer::State faded = given;
        faded.opacity *= static_cast<float>(1 - mKnots[knot].age / FadeSeconds);
        renderer.setState(faded);
        // Two triangles that share a diagonal fill the strip between two knots.
        const Corner corners[] = {corner(knot - 1, true), corner(knot - 1, false),
                                  corner(knot, true),     corner(knot - 1, false),
                                  corner(knot, false),    corner(knot, true)};
        renderer.triangles(mTexture, corners, 6);
    }
}

}  // namespace game
