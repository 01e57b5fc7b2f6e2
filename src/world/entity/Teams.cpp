/*
 * Answers who on a stage is friend, enemy or target of whom. Each query filters a fresh copy of
 * the stage's entities, so results keep the order of arrival and may be walked while entities come
 * and go, but they should not be kept for later steps.
 */
#include "src/world/entity/Teams.h"

#include "src/base/GeometryHelpers.h"
#include "src/world/entity/Entity.h"

namespace game {

namespace {

template <class Test>
std::vector<Entity*> entitiesWhere(const Stage& stage, const Test& holds) {
    std::vector<Entity*> entities = stage.getEntities();
    std::erase_if(entities, [&](const Entity* entity) { return !holds(*entity); });
    return entities;
}

std::vector<Entity*> membersOf(Teams teams, const Entity& asker, bool isAliveOnly) {
    // Whoever is at peace has neither friends nor enemies here, whatever its team sets hold.
    if (asker.team == ENTITYTEAM::PEACE) return {};
    return entitiesWhere(asker.stage(), [&](const Entity& other) {
        // Those without attributes are left out. The asker is not, and so counts among its own
        // friends if its team is in the set.
        return teams.contains(other.team) && !other.attribute.empty() &&
               !(isAliveOnly && other.isDead());
    });
}

}  // namespace

bool isFriendEntity(const Entity& entity, const Entity& other) {
    // Only the first one's set is asked, so the answer can differ when the two are swapped.
    return entity.friendTeams.contains(other.team);
}

bool isEnemyEntity(const Entity& entity, const Entity& other) {
    return entity.enemyTeams.contains(other.team);
}

std::vector<Entity*> getFriendsByEntity(const Entity& entity, bool isAliveOnly) {
    return membersOf(entity.friendTeams, entity, isAliveOnly);
}

std::vector<Entity*> getEnemysByEntity(const Entity& entity, bool isAliveOnly) {
    return membersOf(entity.enemyTeams, entity, isAliveOnly);
}

std::vector<Entity*> getRangeEnemys(const Entity& entity, double distance) {
    return entitiesWhere(entity.stage(), [&](const Entity& other) {
        // Asked from the other's side: those who regard this entity as their enemy, unlike
        // getEnemysByEntity, which goes by the entity's own set.
        return other.isPlayerOrMonster() && isEnemyEntity(other, entity) && !other.isDead() &&
               !other.attribute.is(Attr::unbeatable) &&
               distanceBetween(entity.position(), other.position()) <= distance;
    });
}

std::vector<Entity*> getHitEntities(const Stage& stage) {
    return entitiesWhere(stage, [](const Entity& entity) {
        return entity.isPlayerOrMonster() || entity.entityType == ENTITYTYPE::BARRIER ||
               entity.entityType == ENTITYTYPE::FLYPROP;
    });
}

bool hasRoomForMinion(const Stage& stage) {
    constexpr std::size_t MostMinions = 50;
    const auto minions = entitiesWhere(stage, [](const Entity& entity) {
        return entity.isPlayerOrMonster() && isLocalEntity(entity.id);
    });
    // With 49 there is room for one more, with 50 there is none. The dead count as long as they
    // are listed.
    return minions.size() < MostMinions;
}

}  // namespace game
