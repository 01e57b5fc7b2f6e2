/*
 * Builds the text ids by which entities are told apart and hands out numbers for those the client
 * makes itself. entityIdOf joins the word of a kind to a decimal number, so MONSTER and 12 give
 * "monster12". getLocalEntityId draws on one running counter that starts at LOCAL_ENTITY_IDS.
 */
#include "src/world/entity/EntityIds.h"

#include "engine/base/Services.h"

namespace game {

namespace {

struct LocalIdCounter {
    std::int64_t last = LOCAL_ENTITY_IDS;
};

}  // namespace

std::string_view typeWord(ENTITYTYPE type) {
    // clang-format off
    switch (type) {
        // Leaves the switch for the empty word, so entityIdOf gives the bare number for this kind.
        case ENTITYTYPE::NONE:        break;
        case ENTITYTYPE::EFFECT:      return "effect";
        case ENTITYTYPE::PLAYER:      return "player";
        case ENTITYTYPE::MONSTER:     return "monster";
        case ENTITYTYPE::NPC:         return "npc";
        case ENTITYTYPE::EFFECTPlOT:  return "EFFECTPlOT";
        case ENTITYTYPE::FLYPROP:     return "flyprop";
        case ENTITYTYPE::BARRIER:     return "barrier";
        case ENTITYTYPE::DOOR:        return "door";
        case ENTITYTYPE::FLYPROPTIPS: return "flypropTips";
        case ENTITYTYPE::FLYPROPDIE:  return "flypropDie";
        case ENTITYTYPE::DROPITEM:    return "dropItem";
    }
    // clang-format on
    return {};
}

std::string getFormatId(std::int64_t id) {
    return std::to_string(id);
}

std::string entityIdOf(ENTITYTYPE type, std::int64_t id) {
    return std::string(typeWord(type)) + getFormatId(id);
}

std::int64_t getLocalEntityId() {
    // Counts up before returning, so the first id is 429496729600001 and passes isLocalEntity.
    return ++engine::the<LocalIdCounter>().last;
}

}  // namespace game
