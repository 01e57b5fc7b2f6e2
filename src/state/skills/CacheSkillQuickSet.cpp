/*
 * Keeps which skill lies on which fight button, as rows of the skill book, and derives from them
 * the skill data ids and hurt factors. The server's layout comes first; the learned skills are
 * then laid over it, which raises outdated rows and seats those that have no place. Every change
 * of the seats must be followed by updateData(), which renews the derived data and pushes CHANGED.
 * Changes go back to the server only once its own layout is known.
 */
#include "src/state/skills/CacheSkillQuickSet.h"

#include <algorithm>
#include <span>
#include <utility>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/skills/CacheSkill.h"
#include "src/tables/Tables.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

constexpr const char* EmptySeat = "0";

/// Rows of one skill share all but the last two digits.
int groupOf(int row) {
    // Row 10052305 gives 100523, the same as all its levels. Numbers below 100 stay as they are:
    // divided, they would become 0, the group of an empty seat, and seatIn() would write them over
    // every empty seat.
    return row < 100 ? row : row / 100;
}

/// What came as text goes back as text; what the client has seated itself is a number.
template <class List>
Value seatsToValue(const List& seats, const std::set<int>& texts) {
    Value list = Value::list({});
    for (const int row : seats) {
        // Goes by the row, not by the seat. If 10052303 came as text and is raised to 10052304,
        // the new row is not in the set and goes back as a number. An empty seat is sent as text
        // in any case.
        list.append(row == 0 || texts.contains(row) ? Value(std::to_string(row)) : Value(row));
    }
    return list;
}

std::set<int> rowsAsText(const Value& layout) {
    std::set<int> rows;
    for (const auto& [kind, seats] : layout.entries()) {
        for (const auto& [seat, row] : seats.entries()) {
            if (row.isText()) rows.insert(whole(row));
        }
    }
    return rows;
}

/// Raises the skill where it lies, else puts it on the first empty seat. False when there is none.
bool seatIn(std::span<int> seats, int row) {
    const auto isSameSkill = [row](int seated) { return groupOf(seated) == groupOf(row); };
    // Replaces every seat of the same skill, so a skill that lies on two buttons is raised on both
    // and keeps them. With 10052303 seated, 10052304 takes its place and no empty seat is used.
    std::ranges::replace_if(seats, isSameSkill, row);
    if (std::ranges::count(seats, row) > 0) return true;
    const auto empty = std::ranges::find(seats, 0);
    if (empty == seats.end()) return false;
    *empty = row;
    return true;
}

template <std::size_t Count>
void takeSeats(const Value& list, std::array<int, Count>& seats) {
    for (std::size_t seat = 0; seat < Count; ++seat) {
        // The message counts seats from 1 and the array from 0.
        seats[seat] = whole(list[seat + 1]);
    }
}

}  // namespace

void CacheSkillQuickSet::registerMsg() {
    init();
    the<GnetMgr>().reg(protocolno::PLAYER_GET_KEY_SEAT_INFOR,
                       callback<&CacheSkillQuickSet::GetSkillQuickKeyCallBack>(this));
}

void CacheSkillQuickSet::init() {
    mSeats = {};
    mRowsAsText.clear();
    mHurtFactors.clear();
    mIsLayoutKnown = false;
    // Must follow the resets, since it works from mSeats. Listeners hear of it only if there were
    // normal seats before.
    updateData();
}

void CacheSkillQuickSet::GetSkillQuickKeyCallBack(const Value& message) {
    engine::log::debug("技能数据回调:" + message["r"].text() + " " +
                       std::to_string(msgno::PLAYER_GET_KEY_SEAT_SUC));
    if (whole(message["r"]) != msgno::PLAYER_GET_KEY_SEAT_SUC) {
        engine::log::debug("UISkill:GetSkillQuickKey is fail " + message["r"].text());
        // The learned skills still get buttons for this session, but with the layout marked
        // unknown setSkillPostion() does not save them over what the server holds.
        mSeats = {};
        mIsLayoutKnown = false;
        return seatLearned();
    }
    const Value& layout = message["p"];
    mRowsAsText = rowsAsText(layout);
    Seats seats;
    for (const auto& [seat, row] : layout["normal"].entries()) {
        // The normal seats may be of any number, so they grow with the message; the other two
        // kinds have a fixed size.
        seats.normal.push_back(whole(row));
    }
    takeSeats(layout["ultimate"], seats.ultimate);
    takeSeats(layout["assist"], seats.assist);
    setSkillQuickPositon(seats);
}

void CacheSkillQuickSet::setSkillQuickPositon(const Seats& seats) {
    mSeats = seats;
    mIsLayoutKnown = true;
    // The layout may name older levels than the role has by now. This raises them and also renews
    // the derived data.
    seatLearned();
}

void CacheSkillQuickSet::saveSkillQuickKey(const Seats& seats) {
    const Value layout = Value::table({{"normal", seatsToValue(seats.normal, mRowsAsText)},
                                       {"ultimate", seatsToValue(seats.ultimate, mRowsAsText)},
                                       {"assist", seatsToValue(seats.assist, mRowsAsText)}});
    the<GnetMgr>().send(protocolno::PLAYER_SET_KEY_SEAT_INFOR, Value::table({{"key_seat", layout}}),
                        callback<&tellRefusal>());
}

void CacheSkillQuickSet::setSkillPostion(int row) {
    // Seating comes first, as both the derived data and the saved layout are taken from mSeats.
    seat(row);
    updateData();
    if (mIsLayoutKnown) saveSkillQuickKey(mSeats);
}

void CacheSkillQuickSet::seatLearned() {
    for (const auto& [skillClass, level] : the<CacheSkill>().getAllSkillData()) {
        seat(skillClass + level);
    }
    updateData();
}

void CacheSkillQuickSet::seat(int row) {
    const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(row);
    if (skill == nullptr) return;
    if (skill->skill_type == SkillLevRow::Skill_typeIs::ultimate) seatIn(mSeats.ultimate, row);
    // A normal skill that finds no empty seat gets a new one at the end, while an ultimate one is
    // left out when its seats are full. Skills of other types, such as passive ones, get no seat
    // here.
    if (skill->skill_type == SkillLevRow::Skill_typeIs::active && !seatIn(mSeats.normal, row)) {
        mSeats.normal.push_back(row);
    }
}

void CacheSkillQuickSet::updateData() {
    const auto toData = [this](int row) { return dataOf(row); };
    std::vector<std::string> normal(mSeats.normal.size());
    std::ranges::transform(mSeats.normal, normal.begin(), toData);
    std::ranges::transform(mSeats.ultimate, mDataSeats.ultimate.begin(), toData);
    std::ranges::transform(mSeats.assist, mDataSeats.assist.begin(), toData);
    // The exchange stores the new list in any case and hands back the old one to compare. It
    // stands last, so listeners find all three kinds renewed. Only a change of the normal seats is
    // told.
    if (std::exchange(mDataSeats.normal, normal) != normal) the<NotifyMgr>().push(CHANGED);
}

std::string CacheSkillQuickSet::dataOf(int row) {
    if (row == 0) return EmptySeat;
    const Tables& tables = the<Tables>();
    const SkillLevRow* skill = tables.TB_skill_lev.find(row);
    if (skill == nullptr || skill->skillDataID.empty()) return EmptySeat;
    // Besides giving the id, this notes the hurt factors of the seated level for each blow of the
    // skill. The blows are listed once per skill, under the row without its level: 10052305 looks
    // up 100523. A higher level overwrites the factors of the one before.
    if (const SkillLevArmatureRow* group = tables.TB_skill_lev_armature.find(groupOf(row))) {
        for (const std::string& blow : group->skillDataID) {
            mHurtFactors[blow] = {skill->hurtRatio, skill->fixed_hurt};
        }
    }
    return skill->skillDataID;
}

std::optional<int> CacheSkillQuickSet::getSkillIndex(const std::string& skillDataId) const {
    const auto& seats = mDataSeats.normal;
    const auto found = std::ranges::find(seats, skillDataId);
    if (found == seats.end()) return {};
    // Seats are counted from 1 here, so the first normal seat gives 1.
    return static_cast<int>(found - seats.begin()) + 1;
}

}  // namespace game
