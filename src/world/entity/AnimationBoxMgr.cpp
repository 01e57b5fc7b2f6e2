/*
 * Decides by overlapping boxes who is struck in a step. check() goes through those who can hit;
 * strike() finds the ground that the hitter's active attack boxes cover, takes those nearby from a
 * Crowd sorted by x, and leaves the exact test to isInRange(). The enemies found go to the
 * hitter's skill, and after that the frame is recorded. The Crowd lives for one check() and is
 * shared by all its hitters. The remaining functions hand out boxes for drawing, for the screen
 * and for placing effects.
 */
#include "src/world/entity/AnimationBoxMgr.h"

#include <algorithm>

#include "src/base/GeometryHelpers.h"
#include "src/world/entity/Entity.h"

namespace game::AnimationBoxMgr {

namespace {

struct Span {
    double from;
    double to;

    // Two spans miss each other only when one ends before the other begins. With both ends
    // included, 0 to 10 meets 10 to 20.
    bool overlaps(const Span& other) const { return from <= other.to && other.from <= to; }
};

/// A box where it is on the stage.
struct PlacedBox {
    Span depth;
    Span across;
    Span height;

    bool isIntersect(const PlacedBox& other) const {
        return depth.overlaps(other.depth) && across.overlaps(other.across) &&
               height.overlaps(other.height);
    }
};

/// Frames count from 0, their boxes from 1.
const FrameBox* getBox(const HitBox& track, int frame) {
    const auto found = track.frames.find(frame + 1);
    return found == track.frames.end() ? nullptr : &found->second;
}

// A frame can have a box that is not valid. Fights and the drawn boxes pass over it, while
// getWorldBoxs() and getBeHitBoxRect() use getBox() and still take it.
const FrameBox* getActiveBox(const HitBox& track, int frame) {
    const FrameBox* box = getBox(track, frame);
    return box != nullptr && box->valid ? box : nullptr;
}

/// The depth of a box does not grow with its entity.
PlacedBox place(const FrameBox& box, const Entity& entity, double height) {
    const double scale = entity.scaleX();
    const double width = box.width * scale;
    const double x = box.x * scale;
    // Mirroring swaps the edges: a box with x -30 and width 20 covers -30 to -10, and reversed it
    // starts at 30 - 20 = 10 and covers 10 to 30.
    const double left = entity.x() + (entity.isReverseDirection() ? -x - width : x);
    // The entity's height is scaled together with the box: height 50, box.y 10 and scale 2 give a
    // bottom of 120.
    const double bottom = (height + box.y) * scale;
    return {{entity.y() + box.near, entity.y() + box.far},
            {left, left + width},
            {bottom, bottom + box.height * scale}};
}

/// Only a projectile takes its boxes up with it; whoever strikes from a leap reaches the ground.
PlacedBox placeAttack(const FrameBox& box, const Entity& hitter) {
    return place(box, hitter, hitter.entityType == ENTITYTYPE::FLYPROP ? hitter.getZPoint() : 0);
}

// The body is taken from the target's own current frame, not from the attacker's. One active box
// that meets the attack is enough.
bool touchesBody(const PlacedBox& attack, const Entity& target) {
    const ActionBoxes* boxes = target.boxes();
    if (boxes == nullptr) return false;
    const int frame = target.getCurrentFrameIndex();
    return std::ranges::any_of(boxes->bbox, [&](const HitBox& track) {
        const FrameBox* body = getActiveBox(track, frame);
        return body != nullptr && attack.isIntersect(place(*body, target, target.getZPoint()));
    });
}

// The skill's row decides for all boxes, unless there is no skill or the row leaves it to the box.
BoxAttackType attackTypeOf(const Entity& hitter, const FrameBox& box) {
    const SkilldataRow* skill = hitter.skillData.skill;
    const bool isByBox = !skill || skill->attackType == SkilldataRow::AttackTypeIs::byBox;
    return static_cast<BoxAttackType>(isByBox ? box.attackType : skill->attackType);
}

/// Everybody who has a body in this step, from left to right. A blow asks only those near it, so
/// the cost of a fight grows with the number of fighters and not with its square.
class Crowd {
public:
    explicit Crowd(const Stage& stage) {
        for (Entity* entity : stage.getEntities()) {
            const ActionBoxes* boxes = entity->boxes();
            if (boxes == nullptr || entity->attribute.empty()) continue;
            // The size before the insertion serves as a running number, which keeps the stage's
            // order after the sort by x.
            mMembers.push_back({entity->x(), mMembers.size(), entity});
            for (const HitBox& track : boxes->bbox) {
                const FrameBox* body = getActiveBox(track, entity->getCurrentFrameIndex());
                if (body == nullptr) continue;
                // The body may face either way, so the farther edge counts for both sides: x -30
                // and width 50 reach 30 one way and 20 the other, which makes 30.
                const double reach = std::max(-body->x, body->x + body->width);
                mWidestReach = std::max(mWidestReach, reach * entity->scaleX());
            }
        }
        // The binary search in getValidEnemys() needs this order.
        std::ranges::sort(mMembers, {}, &Member::x);
    }

    /// The enemies that the boxes touch: the nearest first, and of equals who came first.
    std::vector<Entity*> getValidEnemys(const Entity& hitter, const std::vector<HitBox>& boxes,
                                        int frame, Span across) const {
        std::vector<Member> found;
        // Members are sorted by their feet, yet a body reaches beyond them, so the search is
        // widened on both sides. An attack over 100 to 160 with a widest reach of 30 looks at feet
        // from 70 to 190. This only narrows the choice; isInRange() decides.
        auto near = std::ranges::lower_bound(mMembers, across.from - mWidestReach, {}, &Member::x);
        for (; near != mMembers.end() && near->x <= across.to + mWidestReach; ++near) {
            const Entity& other = *near->entity;
            // Only the presence of a value counts here; which attack type it holds does not
            // matter.
            if (isEnemyEntity(hitter, other) && isInRange(hitter, other, boxes, frame)) {
                found.push_back(*near);
            }
        }
        std::ranges::sort(found, {}, [&](const Member& member) {
            return std::pair(distanceBetween(hitter.position(), member.entity->position()),
                             member.arrival);
        });
        std::vector<Entity*> enemies;
        for (const Member& member : found) enemies.push_back(member.entity);
        return enemies;
    }

private:
    // The x is a copy made when the crowd was gathered, so the order holds while blows are dealt.
    // The entity is not owned.
    struct Member {
        double x;
        std::size_t arrival;
        Entity* entity;
    };

    std::vector<Member> mMembers;
    /// How far any body reaches from its feet.
    double mWidestReach = 0;
};

/// What the frame's attack boxes cover across the ground; nothing in wind-up and recovery.
std::optional<Span> attackSpan(const Entity& hitter, const std::vector<HitBox>& boxes, int frame) {
    // One span from the leftmost to the rightmost edge, gaps included. Boxes over 0 to 10 and 50
    // to 60 give 0 to 60; whoever stands in the gap is sorted out by the test of each box.
    std::optional<Span> all;
    for (const HitBox& track : boxes) {
        const FrameBox* box = getActiveBox(track, frame);
        if (box == nullptr) continue;
        const Span one = placeAttack(*box, hitter).across;
        all = all ? Span{std::min(all->from, one.from), std::max(all->to, one.to)} : one;
    }
    return all;
}

/// The first who needs the crowd gathers it.
void strike(Entity& hitter, int frame, std::optional<Crowd>& crowd) {
    if (!hitter.isHitValid(frame) || hitter.team == ENTITYTEAM::PEACE) return;
    const ActionBoxes* boxes = hitter.boxes();
    if (boxes == nullptr || boxes->abox.empty()) return;
    std::vector<Entity*> enemies;
    if (const auto across = attackSpan(hitter, boxes->abox, frame)) {
        if (!crowd) crowd.emplace(hitter.stage());
        enemies = crowd->getValidEnemys(hitter, boxes->abox, frame, *across);
    }
    // Also called with an empty list, when no attack box is active in this frame or nobody is
    // touched.
    hitter.skillValidInstance.skillToAll(boxes->abox, frame, enemies);
    // The cooldown starts only when somebody was struck, and only for a hitter that has one.
    if (!enemies.empty() && hitter.damageCDInstance) hitter.damageCDInstance->setCD();
}

/// Counted from its foot point, as the figure is drawn.
std::vector<engine::Rect> rectsOf(const std::vector<HitBox>& tracks, const Entity& entity) {
    // Left unmirrored; getBoxesToDraw() passes the facing along beside the rectangles.
    const auto scaled = [&](double length) { return static_cast<float>(length) * entity.scaleX(); };
    std::vector<engine::Rect> rects;
    for (const HitBox& track : tracks) {
        if (const FrameBox* box = getActiveBox(track, entity.getCurrentFrameIndex())) {
            rects.push_back(
                {scaled(box->x), scaled(box->y), scaled(box->width), scaled(box->height)});
        }
    }
    return rects;
}

}  // namespace

void check(Stage& stage) {
    std::optional<Crowd> crowd;
    for (Entity* hitter : getHitEntities(stage)) {
        // Asked at each hitter's turn, since blows dealt earlier in this loop may have changed who
        // is still there.
        if (!hitter->isOnStage()) continue;
        const int frame = hitter->getCurrentFrameIndex();
        strike(*hitter, frame, crowd);
        // Must follow strike(), which asks isHitValid() about this frame before it is recorded.
        // The frame is recorded even if strike() gave up early.
        hitter->hitRecordInstance.recordFrameIndex(frame);
    }
}

// The pointer leads into the tables: the caller does not own it.
const ActionBoxes* getBoxs(const std::string& armatureRes, const std::string& action) {
    const ActionBoxDataRow* row = engine::the<Tables>().ActionBoxData.find(armatureRes);
    if (row == nullptr) return nullptr;
    const auto found = row->actions.find(action);
    return found == row->actions.end() ? nullptr : &found->second;
}

// The first attack box speaks for the whole movement, whichever box really hits.
const BoxEffect* getBoxsAttribute(const std::string& armatureRes, const std::string& action) {
    const ActionBoxes* boxes = getBoxs(armatureRes, action);
    return boxes == nullptr || boxes->abox.empty() ? nullptr : &boxes->abox.front().attr;
}

std::optional<BoxAttackType> isInRange(const Entity& hitter, const Entity& target,
                                       const std::vector<HitBox>& attackBoxes, int frame) {
    for (const HitBox& track : attackBoxes) {
        const FrameBox* box = getActiveBox(track, frame);
        if (box == nullptr || !touchesBody(placeAttack(*box, hitter), target)) continue;
        // This answer does not depend on the box, so trying the others would be of no use.
        if (!hitter.isBeHitValid(target)) break;
        // If several boxes touch, the first in stored order sets the type.
        return attackTypeOf(hitter, *box);
    }
    return std::nullopt;
}

std::vector<DrawBoxTool::Fighter> getBoxesToDraw(Stage& stage) {
    std::vector<DrawBoxTool::Fighter> fighters;
    for (const Entity* entity : getHitEntities(stage)) {
        const ActionBoxes* boxes = entity->boxes();
        if (boxes == nullptr) continue;
        fighters.push_back({entity->position(), entity->getZPoint(), entity->isReverseDirection(),
                            rectsOf(boxes->abox, *entity), rectsOf(boxes->bbox, *entity)});
    }
    return fighters;
}

std::vector<engine::Rect> getWorldBoxs(const Entity& entity) {
    std::vector<engine::Rect> found;
    const ActionBoxes* boxes = entity.boxes();
    if (boxes == nullptr) return found;
    const engine::Point feet = entity.toWorld({});
    for (const HitBox& track : boxes->bbox) {
        const FrameBox* box = getBox(track, entity.getCurrentFrameIndex());
        if (box == nullptr) continue;
        // place() gives stage coordinates across the ground, so the entity's x is taken off again
        // before the feet's place on the screen is added. The height already counts from the foot
        // point.
        const auto [depth, across, height] = place(*box, entity, entity.getZPoint());
        found.push_back({feet.x + static_cast<float>(across.from - entity.x()),
                         feet.y + static_cast<float>(height.from),
                         static_cast<float>(across.to - across.from),
                         static_cast<float>(height.to - height.from)});
    }
    return found;
}

// Neither scaled nor mirrored, unlike what place() returns. Since the rectangle is unscaled, the
// entity's height is added as it is.
std::optional<engine::Rect> getBeHitBoxRect(const Entity& entity) {
    const ActionBoxes* boxes = entity.boxes();
    if (boxes == nullptr || boxes->bbox.empty()) return std::nullopt;
    const FrameBox* box = getBox(boxes->bbox.front(), entity.getCurrentFrameIndex());
    if (box == nullptr) return std::nullopt;
    return engine::Rect{static_cast<float>(box->x), static_cast<float>(box->y) + entity.getZPoint(),
                        static_cast<float>(box->width), static_cast<float>(box->height)};
}

engine::Point getBeHitBoxPoint(const Entity& entity, BoxPlace where) {
    const auto box = getBeHitBoxRect(entity);
    if (!box) return {};
    const float share = where == BoxPlace::Top ? 1 : where == BoxPlace::Bottom ? 0 : 0.5f;
    // The middle is mirrored as a point, so no width has to be taken off: x -30 and width 40 have
    // their middle at -10, which turns into 10. With y 5 and height 100, Bottom is 5, Centre 55
    // and Top 105.
    return {(box->x + box->width / 2) * entity.facingSign(), box->y + box->height * share};
}

}  // namespace game::AnimationBoxMgr
