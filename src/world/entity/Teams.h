#pragma once

#include <initializer_list>
#include <vector>

namespace game {

class Entity;
class Stage;

/// Who is for and who against whom. Everybody has a team and his own opinion of the others, which
/// need not be mutual. All lists are in the order in which their entities came.

/// The last two are the sides of the arena.
enum class ENTITYTEAM { NONE, PEACE, PLAYER, MONSTER, BARRIER, teamA, teamB };

class Teams {
public:
    constexpr Teams(std::initializer_list<ENTITYTEAM> teams = {}) {
        for (const ENTITYTEAM team : teams) add(team);
    }
    constexpr void add(ENTITYTEAM team) { mBits |= bitOf(team); }
    constexpr bool contains(ENTITYTEAM team) const { return (mBits & bitOf(team)) != 0; }
    bool operator==(const Teams&) const = default;

private:
    static constexpr unsigned bitOf(ENTITYTEAM team) { return 1U << static_cast<unsigned>(team); }

    unsigned mBits = 0;
};

bool isFriendEntity(const Entity& entity, const Entity& other);
bool isEnemyEntity(const Entity& entity, const Entity& other);

/// The entity itself is among them when it counts its own team as friendly. The peaceful have
/// neither friends nor enemies, and what has no attributes, such as a marker, is nobody's.
std::vector<Entity*> getFriendsByEntity(const Entity& entity, bool isAliveOnly = false);
std::vector<Entity*> getEnemysByEntity(const Entity& entity, bool isAliveOnly = false);
/// The living players and monsters within the distance who take the entity for their enemy and
/// can be beaten.
std::vector<Entity*> getRangeEnemys(const Entity& entity, double distance);
/// All of a kind that strikes: players, monsters, barriers and projectiles.
std::vector<Entity*> getHitEntities(const Stage& stage);
/// Whether the stage takes one more clone or minion. However many a row calls, it has to remain one
/// that can be played.
bool hasRoomForMinion(const Stage& stage);

}  // namespace game
