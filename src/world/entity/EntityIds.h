#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game {

/// How those on a stage are told apart. The server numbers each kind by itself, so an entity id is
/// the word of its kind and its number: "monster12". What the client makes by itself is numbered
/// from a range that the server never uses.

enum class ENTITYTYPE {
    /// Only something to look at, which nobody looks up.
    NONE,
    EFFECT,
    PLAYER,
    MONSTER,
    NPC,
    EFFECTPlOT,
    FLYPROP,
    BARRIER,
    DOOR,
    FLYPROPTIPS,
    FLYPROPDIE,
    DROPITEM,
};

std::string_view typeWord(ENTITYTYPE type);
/// Plain decimal digits.
std::string getFormatId(std::int64_t id);
std::string entityIdOf(ENTITYTYPE type, std::int64_t id);

constexpr std::int64_t LOCAL_ENTITY_IDS = 429496729600000;
/// The client keeps the hit points of these itself; those of all others are the server's.
constexpr bool isLocalEntity(std::int64_t id) {
    return id >= LOCAL_ENTITY_IDS;
}
/// One that was never given before, whatever scenes and logins have passed.
std::int64_t getLocalEntityId();

}  // namespace game
