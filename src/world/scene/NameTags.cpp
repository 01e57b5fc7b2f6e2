/*
 * Decides which name labels are visible by handing out screen space in order of rank. Labels are
 * collected with their world rectangles, sorted, and then shown only if they overlap none that was
 * placed before.
 */
#include "src/world/scene/NameTags.h"

#include <algorithm>

#include "src/world/entity/Entity.h"

namespace game {

using namespace engine;

namespace {

struct NameTag {
    Node* label = nullptr;
    Rect place;
    int rank = 0;
};

constexpr int BossRank = 1;
constexpr int OthersRank = 3;
/// Above it are the bars and the clock of a fight.
constexpr float BarsBegin = 510;

int rankOf(const Entity& entity) {
    if (entity.entityType == ENTITYTYPE::DROPITEM) return 4;
    // Asked before `isCurrent`, so a dead hero also ranks last.
    if (entity.isDead()) return 5;
    if (entity.isCurrent) return 0;
    if (entity.entityType == ENTITYTYPE::NPC) return 2;
    switch (entity.monsterData ? entity.monsterData->mosterType : 0) {
        case MONSTERTYPE_BOSS: return BossRank;
        case MONSTERTYPE_ELITE: return 2;
        default: return OthersRank;
    }
}

Rect placeOf(const Node& label) {
    const Point corner = label.toWorld({0, 0});
    const Size size = label.contentSize();
    return {corner.x, corner.y, size.width, size.height};
}

}  // namespace

void settleNames(const std::vector<Entity*>& entities, int turn) {
    std::vector<NameTag> tags;
    for (const Entity* entity : entities) {
        Node* const label = entity->nameLabel();
        // The label's own visibility is not asked, so one that the last call hid is a candidate
        // again.
        if (label == nullptr || label->opacity() == 0 || !entity->isVisible()) continue;
        tags.push_back({label, placeOf(*label), rankOf(*entity)});
    }
    std::ranges::stable_sort(tags, {}, &NameTag::rank);
    // An empty range counts as false, which also keeps the remainder below from dividing by zero.
    // With three others and turn 4, the second of them comes first.
    if (const auto others = std::ranges::equal_range(tags, OthersRank, {}, &NameTag::rank)) {
        std::ranges::rotate(others, others.begin() + turn % std::ssize(others));
    }
    std::vector<Rect> taken;
    for (const NameTag& tag : tags) {
        const bool isUnderBars = tag.rank == BossRank && tag.place.y + tag.place.height > BarsBegin;
        const bool hasRoom = !isUnderBars && std::ranges::none_of(taken, [&tag](const Rect& other) {
            return other.overlaps(tag.place);
        });
        tag.label->setVisible(hasRoom);
        // Hidden names take no space, so a lower rank may still be shown there.
        if (hasRoom) taken.push_back(tag.place);
    }
}

}  // namespace game
