#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Callback.h"
#include "src/net/Requests.h"
#include "src/rules/fight/FinalAttributeMap.h"
#include "src/state/role/RoleRecord.h"

namespace game {

/// Another player, as the server last described them.
struct OtherPlayer {
    std::int64_t playerId = 0;
    RoleRecord record;
    /// As the role sheet shows them; empty for a profession that this client does not know.
    FinalAttributeMap attribute;
    std::int64_t fighting = 0;
};

/// The logged-in role: its record and what it wears, kept true by the server's pushes. Nearly
/// everybody reads its fields. They outlast a logout and stand until the next login.
class DTRole : public RoleRecord, public engine::Owner {
public:
    /// The event after every push that tells of the record: money, true qi, experience.
    static constexpr const char* CHANGED = "onRoleChanged";
    /// The event of the answer that lets him into the game, after which `mPlayerID` stands.
    static constexpr const char* ENTERED = "onRoleEntered";
    /// The event when another player's sheet has come: {playerId}.
    static constexpr const char* OTHER_TOLD = "onOtherRoleTold";
    /// The event of another piece, or none, in a slot of the body: its number; nothing for all.
    static constexpr const char* WORN = "onRoleWorn";
    /// The event of a rise, be it of several levels at once: {before, level}. It comes ahead of
    /// CHANGED.
    static constexpr const char* LEVEL_UP = "onLevelUp";
    /// The event when something beside the record has changed that the role's attributes come from
    /// and that has no event of its own: a worn piece, a slot, a soul.
    static constexpr const char* STRENGTH_CHANGED = "onStrengthChanged";
    /// The event of another `mFight`.
    static constexpr const char* POWER_CHANGED = "updateMajorPower";

    /// The own role's id, by which everybody tells themselves from others; 0 before one is chosen.
    std::int64_t mPlayerID = 0;
    /// Rank in the guild: 1 president to 4 member, 0 without a guild.
    int mGuildPower = 0;
    /// Fight power, as the attribute rules computed it last.
    std::int64_t mFight = 0;
    /// The energy bar, kept across scenes.
    std::optional<double> mMp;
    int mHitCombo = 0;

    /// Whom the last request for another player was about, and what came of it. The role sheet
    /// shows that one when it is opened with {"playerId"}.
    std::int64_t mOtherPlayerID = 0;
    std::optional<OtherPlayer> mOtherPlayer;

    /// Whether the smithy may strengthen. It may until the server says otherwise.
    bool isCanSmithy = true;

    void registerMsg();

    void setGuildID(std::int64_t id) { guildID = id; }
    void setGuildPower(int power) { mGuildPower = power; }
    void setGuildName(const std::string& name) { mGuildName = name; }
    void setHitCombo(int count) { mHitCombo = count; }
    void reSetHitCombo() { mHitCombo = 0; }

    /// Enters the game with a role of the account. The server goes on with that whichever screen is
    /// open by then, so the answer, which tells who the player is, comes here.
    void sendUseRole(std::int64_t playerId);
    /// Opens the role sheet of another player once the server has described them.
    void sendGetOtherRole(std::int64_t playerId);
    /// Claims the gift of a VIP level. Once it is given, `vip_data` says so, and then `answer`
    /// hears of it.
    void sendGetVipAwards(int level, Requests::Answer answer);

private:
    /// Back to what is known before a login.
    void init();

    void recvUpdateRole(const engine::Value& message);
    void recvNoticeRoleAttr(const engine::Value& message);
    void recvGetEquips(const engine::Value& message);
    void recvUpdateEquips(const engine::Value& message);
    void recvUseRole(const engine::Value& message);

    void followLevel();
    void reportToPhone(const engine::Value& news) const;
    void wear(int slot, const ItemRecord& item);

    Requests mRequests;
};

}  // namespace game
