#pragma once

namespace game {

/// What happens in a scene, for those who follow it: the names of the events and their data.
namespace fight {
/// {behitEntityId, hitEntityId}, while the hit is dealt out.
constexpr const char* Struck = "onRoleBehit";
/// {entityId}
constexpr const char* Died = "oneRoleDie";
/// {bossEntityId, currentHp}
constexpr const char* BossHurt = "onABossHurt";
/// The id of the entity whose damage the server has been told.
constexpr const char* HurtReported = "onHurtReported";
// These two are told for each player: his entity's id follows the name.
constexpr const char* HpOf = "updatePlayerHp";
constexpr const char* EnergyOf = "onSkillConsume";

/// {entityId}
constexpr const char* SkillEnded = "onRoleSkillEnd";
/// {entityId}: he has come to where he was sent.
constexpr const char* WalkEnds = "onRoleRunWillStop";
/// {entityId}: another player is gone from the scene.
constexpr const char* PlayerLeft = "onPlayerLeave";

/// The hero goes through a door.
constexpr const char* DoorEntered = "onEnterDoor";
/// {doorId}: auto-fight has a door to go to.
constexpr const char* DoorOpened = "updateAutoFight";
// The hero comes to the area of a trap, and leaves it: the id of its barrier as text.
constexpr const char* TrapEntered = "onNormalTileEventEnter";
constexpr const char* TrapLeft = "onNormalTileEventLeave";
}  // namespace fight

}  // namespace game
