#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/data/Value.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

/// What the server tells of a role: the own one or another player's. The role sheet shows either.
class RoleRecord {
public:
    static constexpr int DTROLE_BODY_GRID_COUNT = 8;

    std::string name;
    int profession = 0;
    int sex = 0;
    /// All experience since the role was created; the level follows from it.
    std::int64_t exp = 0;
    /// True qi, which skills are raised with.
    std::int64_t SP = 0;
    std::int64_t money = 0;
    std::int64_t gold = 0;
    std::int64_t lock_gold = 0;
    std::int64_t recharge_gold = 0;
    std::int64_t honor = 0;
    int vip = 0;
    /// VIP level to 1 once its gift was taken.
    engine::Value vip_data;
    int energy = 0;
    int max_energy = 0;
    int buy_energy = 0;
    /// 0 without one. Of another player the server may not tell it.
    static constexpr std::int64_t UnknownGuild = -1;
    std::int64_t guildID = 0;
    /// How far the smithy has to cool down, and 1 while strengthening is allowed.
    int strgcd_time = 0;
    int strgcd_status = 0;
    std::int64_t playerid = 0;
    /// {up_lev, up_quality}, each a list of one level for each slot.
    engine::Value equip_up_data;
    engine::Value halo_data;
    engine::Value mount_data;
    /// What the server told that this client knows nothing of.
    std::map<std::string, engine::Value> others;

    int mLevel = 0;
    std::string mGuildName;
    /// Slot 1 to 8 to what is worn there.
    std::map<int, ItemRecord> mBodyGrid;

    /// Takes every field that the server named. Nothing but the server's own fields can be written
    /// this way.
    void take(const engine::Value& fields);

    /// The level that profession and experience give; 0 for a profession without levels.
    int getLevel() const { return getLevelByProAndExp(profession, exp); }
    static int getLevelByProAndExp(int profession, std::int64_t exp);

    /// What is worn in that slot, or nothing.
    const ItemRecord* getBodyItem(int slot) const;
    /// Of an empty slot these are 0.
    int getBodyItemID(int slot) const { return bodyValue(slot, &ItemRecord::itemID); }
    int getBodyItemStr(int slot) const { return bodyValue(slot, &ItemRecord::itemStr); }
    int getBodyItemTime(int slot) const { return bodyValue(slot, &ItemRecord::itemTime); }
    int getBodyItemStep(int slot) const { return bodyValue(slot, &ItemRecord::itemStep); }
    bool isBodyGridEmpty() const { return mBodyGrid.empty(); }
    /// The slots that hold this item.
    std::map<int, ItemRecord> getBodyListbyItemID(int itemId) const;
    /// The picture of the empty slot.
    static std::string getBodyBgImg(int slot);

    /// Pictures and names of professions; "" where there is none.
    std::string getProfessionTexture() const {
        return getProfessionTextureByProfession(profession);
    }
    static std::string getProfessionTextureByProfession(int profession);
    /// The hero himself, down to the waist.
    static std::string getProfessionPortrait(int profession);
    static std::string getProfessionHeadByProfession(int profession);
    static std::string getProfessionSmallHeadTexByProfession(int profession);
    std::string getProfessionStr() const;

    bool operator==(const RoleRecord&) const = default;

private:
    int bodyValue(int slot, int ItemRecord::*field) const;
};

/// "拳师" for 1 to "双子" for 4.
std::string professionName(int profession);

}  // namespace game
