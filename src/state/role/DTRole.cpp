/*
 * Keeps the own role's state in step with the server's pushes and, on request, builds a picture of
 * another player. A push is first merged into the inherited record or the body grid, and only then
 * do events tell the listeners, who can therefore read the new state at once. The level is worked
 * out from the experience and is not read from a message. registerMsg() also resets the role, so
 * what a push has filled in before that call is lost.
 */
#include "src/state/role/DTRole.h"

#include <array>
#include <cstdlib>
#include <utility>

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/NativeCalls.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/rules/fight/FightingPower.h"
#include "src/rules/fight/Passives.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

bool isBodySlot(int slot) {
    return slot >= 1 && slot <= RoleRecord::DTROLE_BODY_GRID_COUNT;
}

// Reads level and equipment from the record and the rest from the sheet, so `mLevel` and
// `mBodyGrid` have to be filled in before the call.
PlayerSources sourcesOfOther(const RoleRecord& record, const Value& sheet) {
    std::vector<int> skills;
    for (const auto& [place, row] : sheet["passive_data"].entries()) skills.push_back(whole(row));
    return {.profession = record.profession,
            .level = record.mLevel,
            .equips = record.mBodyGrid,
            .heroBooks = heroBookExpOf(sheet["tbook_exp"]),
            .passiveSkills = getPassiveSkill(engine::the<Tables>(), skills),
            .halo = HaloData::of(sheet["halo_data"]),
            .mounts = MountData::of(sheet["mount_data"]),
            .equipUp = EquipUpData::of(sheet["equip_up_data"])};
}

OtherPlayer otherPlayerOf(std::int64_t playerId, const Value& sheet) {
    OtherPlayer other;
    other.playerId = playerId;
    RoleRecord& record = other.record;
    // Set ahead of take(): a sheet that names the guild overwrites it, and one that doesn't keeps
    // -1. The default of 0 would claim that the player has no guild.
    record.guildID = RoleRecord::UnknownGuild;
    record.take(sheet["player"]);
    record.mGuildName = sheet["player"]["mGuildName"].text();
    for (const auto& [slot, values] : sheet["equip_data"].entries()) {
        if (isBodySlot(whole(slot))) record.mBodyGrid[whole(slot)] = ItemRecord::of(values);
    }
    record.mLevel = record.getLevel();
    // Level 0 means that the tables have no levels for this profession. The attributes then stay
    // empty and the fight power 0, but the record and the worn pieces are still handed out.
    if (record.mLevel == 0) return other;

    const PlayerSources sources = sourcesOfOther(record, sheet);
    const auto& rules = the<AttributeSources>();
    other.attribute = rules.getPlayerStaticAttribute(sources);
    other.fighting = the<FightingPower>().getFighting(rules.getPlayerOrginAttribute(sources));
    return other;
}

}  // namespace

void DTRole::registerMsg() {
    init();
    mRequests.clear();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::PLAYER_UPDATE_CURRENCY, callback<&DTRole::recvNoticeRoleAttr>(this));
    line.reg(protocolno::PLAYER_UPDATE_BASIC, callback<&DTRole::recvUpdateRole>(this));
    line.reg(protocolno::PLAYER_GET_EQUIP_DATA, callback<&DTRole::recvGetEquips>(this));
    line.reg(protocolno::PLAYER_EQUIP_UPDATE, callback<&DTRole::recvUpdateEquips>(this));
}

void DTRole::init() {
    // What the next hero's record leaves out is 0, and not what the former one had.
    static_cast<RoleRecord&>(*this) = {};
    // These members belong to DTRole itself, so emptying the record above does not reach them.
    mPlayerID = 0;
    mGuildPower = 0;
    mFight = 0;
    mMp.reset();
    mHitCombo = 0;
}

void DTRole::recvUpdateRole(const Value& message) {
    const Value& news = message["p"];
    take(news);
    // Has to follow take(), because getLevel() works with the profession and experience in the
    // record. Without "exp" in the push the level is left alone.
    if (news.has("exp")) followLevel();
    isCanSmithy = strgcd_status == 1;
    reportToPhone(news);
    the<NotifyMgr>().push(CHANGED);
}

/// Several levels at once are one rise; the first level after a login is none.
void DTRole::followLevel() {
    const int before = mLevel;
    mLevel = getLevel();
    // After init() the level is 0, so a login at level 30 goes from 0 to 30 silently, while a
    // later rise from 30 to 32 is pushed once as {30, 32}. The new level is stored in either case.
    if (before <= 0 || mLevel <= before) return;
    the<NativeCalls>().setLevel(mLevel);
    the<NotifyMgr>().push(LEVEL_UP, Value::table({{"before", before}, {"level", mLevel}}));
}

// `news` only decides what gets reported; the values come from the record, which must already have
// taken the push and followed the level.
void DTRole::reportToPhone(const Value& news) const {
    auto& phone = the<NativeCalls>();
    if (news.has("gold")) phone.setMoneyNum(gold, NativeCalls::Currency::Gold);
    if (news.has("money")) phone.setMoneyNum(money, NativeCalls::Currency::Money);
    if (news.has("lock_gold")) phone.setMoneyNum(lock_gold, NativeCalls::Currency::LockGold);
    if (news.has("playerid")) phone.setRoleData(playerid, name, mLevel);
}

/// Tells the change alone; the new sums come with the record.
void DTRole::recvNoticeRoleAttr(const Value& message) {
    static constexpr std::array<std::pair<const char*, const char*>, 6> currencies = {{
        {"SP", "真气"},
        {"exp", "经验"},
        {"gold", "元宝"},
        {"lock_gold", "绑定元宝"},
        {"money", "金币"},
        {"strgcd_time", "强化冷却时间"},
    }};
    for (const auto& [key, name] : currencies) {
        const std::int64_t change = message["p"][key].whole();
        if (change == 0) continue;
        // The verb carries the sign and the number is shown without it: -500 for "money" reads
        // "你消耗了" and then "500金币".
        the<Tips>().showRoleTips({{change > 0 ? "你获得了" : "你消耗了"},
                                  {std::to_string(std::abs(change)) + name, colors::Yellow}},
                                 LongTip);
    }
}

void DTRole::recvGetEquips(const Value& message) {
    if (whole(message["r"]) != msgno::PLAYER_GET_EQUIP_DATA_SUC) return;
    // This answer is the complete outfit, so a slot it leaves out is empty afterwards.
    // recvUpdateEquips() changes only the slots it is told of and must not clear. An answer with
    // another code leaves the grid as it was.
    mBodyGrid.clear();
    for (const auto& [slot, values] : message["p"].entries()) {
        if (isBodySlot(whole(slot))) wear(whole(slot), ItemRecord::of(values));
    }
    the<NotifyMgr>().push(WORN);
    the<NotifyMgr>().push(STRENGTH_CHANGED);
}

void DTRole::recvUpdateEquips(const Value& message) {
    for (const auto& [key, values] : message["p"].entries()) {
        const int slot = whole(key);
        if (!isBodySlot(slot)) continue;
        wear(slot, ItemRecord::of(values));
        the<NotifyMgr>().push(WORN, slot);
    }
    // Pushed once, after the last slot: changes in slots 5 and 6 give two WORN events but a single
    // STRENGTH_CHANGED, sent when the grid is complete.
    the<NotifyMgr>().push(STRENGTH_CHANGED);
}

// A count of 0 or less is how a message empties a slot. Erasing the entry, instead of storing an
// item without a count, lets getBodyItem() return null and isBodyGridEmpty() tell the truth.
void DTRole::wear(int slot, const ItemRecord& item) {
    if (item.itemCount > 0) {
        mBodyGrid[slot] = item;
    } else {
        mBodyGrid.erase(slot);
    }
}

void DTRole::sendUseRole(std::int64_t playerId) {
    const Value wish = Value::table({{"playerid", playerId}});
    // Where no town has come he asks anew, and does not wait for what it would have told.
    if (!mRequests.sendOnly(protocolno::ACCOUNT_ROLES_USE, wish,
                            callback<&DTRole::recvUseRole>(this))) {
        return;
    }
    // What has been told since the login is about him, unless another is known.
    const std::int64_t known = playerid != 0 ? playerid : mPlayerID;
    // With 7 known and 9 chosen the record is emptied; with 7 chosen again, or nobody known yet,
    // what has been pushed so far is kept.
    if (known != 0 && known != playerId) static_cast<RoleRecord&>(*this) = {};
    // Known at once: the town may come without the answer, and he has to find himself there.
    mPlayerID = playerId;
}

void DTRole::recvUseRole(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    // The id that the server names replaces the one that sendUseRole() assumed.
    mPlayerID = message["p"]["playerid"].whole();
    the<NativeCalls>().setServer(message["p"]["name"].text());
    the<NotifyMgr>().push(ENTERED);
}

void DTRole::sendGetOtherRole(std::int64_t playerId) {
    // Remembers the latest request only. After asking for 5 and then 8, the answer about 5 no
    // longer matches and is dropped without touching `mOtherPlayer`.
    mOtherPlayerID = playerId;
    const auto open = [this, playerId](const Value& answer) {
        const int code = whole(answer["r"]);
        if (code != msgno::PLAYER_GET_OTHER_INFOR) return printErrorCode(code);
        // He may have tapped on somebody else since.
        if (playerId != mOtherPlayerID) return;
        mOtherPlayer = otherPlayerOf(playerId, answer["p"]);
        the<NotifyMgr>().push(OTHER_TOLD, Value::table({{"playerId", playerId}}));
    };
    mRequests.send(protocolno::PLAYER_GET_OTHER_INFOR, Value::list({playerId}), open);
}

void DTRole::sendGetVipAwards(int level, Requests::Answer answer) {
    // Writes the same 1 that `vip_data` holds for a gift already taken, so readers see the claim
    // without waiting for a push of the record.
    const auto keep = [this, level](const Value&) {
        vip_data.set(level, 1);
        the<NotifyMgr>().push(CHANGED);
    };
    mRequests.sendAndFollow(protocolno::PLAYER_GET_VIP_AWARDS, Value::list({level}), keep,
                            std::move(answer));
}

}  // namespace game
