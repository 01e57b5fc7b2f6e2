/*
 * Stores the server's tables of keys and values in typed role fields and answers questions about
 * them, such as level, worn items and pictures. take() finds a writer for each key in ServerFields
 * and puts unknown keys into `others`. Keys that a message leaves out are not touched, so partial
 * updates can be merged into a filled record.
 */
#include "src/state/role/RoleRecord.h"

#include <array>

#include "engine/base/Log.h"
#include "src/base/NumberHelpers.h"
#include "src/tables/player_excel.h"

using engine::Value;

namespace game {

namespace {

// The present content is passed as the fallback, here and for the numbers below, so a value that
// can't be read as the field's type does not wipe it.
void takeValue(std::string& field, const Value& value) {
    field = value.text(field);
}
void takeValue(int& field, const Value& value) {
    field = whole(value, field);
}
void takeValue(std::int64_t& field, const Value& value) {
    field = value.whole(field);
}
// Replaced whole and not merged: a new `vip_data` drops the levels that it doesn't repeat.
void takeValue(Value& field, const Value& value) {
    field = value;
}

// With the member as template argument, each field gets its own function of one common signature.
// That lets a single map serve fields of different types, while the overloads of takeValue() pick
// the conversion.
template <auto Field>
void takeField(RoleRecord& record, const Value& value) {
    takeValue(record.*Field, value);
}

using Take = void (*)(RoleRecord&, const Value&);
// A new server field needs an entry here besides its member. A key such as "mLevel" has none, so
// it would end up in `others` and leave the member alone.
const std::map<std::string, Take> ServerFields = {
    {"name", takeField<&RoleRecord::name>},
    {"profession", takeField<&RoleRecord::profession>},
    {"sex", takeField<&RoleRecord::sex>},
    {"exp", takeField<&RoleRecord::exp>},
    {"SP", takeField<&RoleRecord::SP>},
    {"money", takeField<&RoleRecord::money>},
    {"gold", takeField<&RoleRecord::gold>},
    {"lock_gold", takeField<&RoleRecord::lock_gold>},
    {"recharge_gold", takeField<&RoleRecord::recharge_gold>},
    {"honor", takeField<&RoleRecord::honor>},
    {"vip", takeField<&RoleRecord::vip>},
    {"vip_data", takeField<&RoleRecord::vip_data>},
    {"energy", takeField<&RoleRecord::energy>},
    {"max_energy", takeField<&RoleRecord::max_energy>},
    {"buy_energy", takeField<&RoleRecord::buy_energy>},
    {"guildID", takeField<&RoleRecord::guildID>},
    {"strgcd_time", takeField<&RoleRecord::strgcd_time>},
    {"strgcd_status", takeField<&RoleRecord::strgcd_status>},
    {"playerid", takeField<&RoleRecord::playerid>},
    {"equip_up_data", takeField<&RoleRecord::equip_up_data>},
    {"halo_data", takeField<&RoleRecord::halo_data>},
    {"mount_data", takeField<&RoleRecord::mount_data>},
};

/// Only three professions have pictures.
std::string professionPicture(int profession, int digits) {
    if (profession < 1 || profession > 3) return "";
    // The digit is repeated to choose the size of picture: profession 2 with 3 digits gives
    // "res/icon/pro/222.png".
    return "res/icon/pro/" + std::string(digits, static_cast<char>('0' + profession)) + ".png";
}

}  // namespace

void RoleRecord::take(const Value& fields) {
    for (const auto& [key, value] : fields.entries()) {
        const auto known = ServerFields.find(key.text());
        if (known != ServerFields.end()) {
            known->second(*this, value);
        } else {
            others[key.text()] = value;
        }
    }
}

// Level 0 is the sign of failure that callers check for; otherPlayerOf() then skips the
// attributes.
int RoleRecord::getLevelByProAndExp(int profession, std::int64_t exp) {
    const PlayerLevRow* row = engine::the<player_excel>().get_player(profession, exp);
    if (row != nullptr) return row->lv;
    engine::log::complain("no levels for profession " + std::to_string(profession));
    return 0;
}

// The pointer leads into `mBodyGrid`, so it must not be kept beyond a change of the outfit that
// erases the slot.
const ItemRecord* RoleRecord::getBodyItem(int slot) const {
    const auto found = mBodyGrid.find(slot);
    return found == mBodyGrid.end() ? nullptr : &found->second;
}

int RoleRecord::bodyValue(int slot, int ItemRecord::*field) const {
    const ItemRecord* item = getBodyItem(slot);
    return item ? item->*field : 0;
}

std::map<int, ItemRecord> RoleRecord::getBodyListbyItemID(int itemId) const {
    std::map<int, ItemRecord> list = mBodyGrid;
    // Works on a copy, so the role keeps its outfit, and the keys of the result are still slot
    // numbers.
    std::erase_if(list, [itemId](const auto& worn) { return worn.second.itemID != itemId; });
    return list;
}

std::string RoleRecord::getBodyBgImg(int slot) {
    static constexpr std::array<const char*, DTROLE_BODY_GRID_COUNT> pictures = {
        "weapon", "cloth", "belt", "necklace", "ring", "shoes", "hat", "trousers"};
    if (slot < 1 || slot > DTROLE_BODY_GRID_COUNT) return "";
    // Slots count from 1 and the array from 0: slot 8 takes pictures[7], "trousers".
    return "res/icon/body/" + std::string(pictures[slot - 1]) + ".png";
}

std::string RoleRecord::getProfessionTextureByProfession(int profession) {
    return professionPicture(profession, 1);
}

std::string RoleRecord::getProfessionPortrait(int profession) {
    // The path comes from the table and not from the numbered pictures, so it isn't bound to
    // professions 1 to 3.
    const CreateRoleRow* row = engine::the<Tables>().TB_createRole.find(profession);
    return row != nullptr ? row->pvpAllbodypath : "";
}

std::string RoleRecord::getProfessionHeadByProfession(int profession) {
    return professionPicture(profession, 2);
}

std::string RoleRecord::getProfessionSmallHeadTexByProfession(int profession) {
    return professionPicture(profession, 3);
}

std::string RoleRecord::getProfessionStr() const {
    return professionName(profession);
}

std::string professionName(int profession) {
    static constexpr std::array names = {"未知", "拳师", "枪手", "舞姬", "双子"};
    // 0 is a valid index here and gives "未知", while -1 and 5 give "".
    return profession < 0 || profession >= std::ssize(names) ? "" : names[profession];
}

}  // namespace game
