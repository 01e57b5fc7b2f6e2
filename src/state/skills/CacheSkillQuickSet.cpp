#include "src/state/skills/CacheSkillQuickSet.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/tables/Tables.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

constexpr const char* EmptySeat = "0";

/// Rows of one skill share all but the last two digits.
int groupOf(int row) {
    return row < 100 ? row : row / 100;
}

/// What came as text goes back as text; what the client has seated itself is a number.
template <class List>
Value seatsToValue(const List& seats, const std::set<int>& texts) {
    Value list = Value::list({});
    for (const int row : seats) {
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

template <std::size_t Count>
void takeSeats(const Value& list, std::array<int, Count>& seats) {
    for (std::size_t seat = 0; seat < Count; ++seat) {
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
    mUnansweredSaves = 0;
    mWaiting.clear();
    updateData();
}

void CacheSkillQuickSet::GetSkillQuickKeyCallBack(const Value& message) {
    engine::log::debug("技能数据回调:" + message["r"].text() + " " +
                       std::to_string(msgno::PLAYER_GET_KEY_SEAT_SUC));
    if (message["r"].whole() != msgno::PLAYER_GET_KEY_SEAT_SUC) {
        engine::log::debug("UISkill:GetSkillQuickKey is fail " + message["r"].text());
        mSeats = {};
        mIsLayoutKnown = false;
        return;
    }
    const Value& layout = message["p"];
    mRowsAsText = rowsAsText(layout);
    Seats seats;
    for (const auto& [seat, row] : layout["normal"].entries()) {
        seats.normal.push_back(whole(row));
    }
    takeSeats(layout["ultimate"], seats.ultimate);
    takeSeats(layout["assist"], seats.assist);
    // A save that is still on its way was written before this news and would undo it on the server.
    // One that only comes back is no news, or both sides would go on telling each other for ever.
    const bool isOverwritten = mUnansweredSaves > 0 && seats != mLastSaved;
    const bool isToBeSaved = !mWaiting.empty() || isOverwritten;
    setSkillQuickPositon(seats);
    if (isToBeSaved) saveSkillQuickKey(mSeats);
}

void CacheSkillQuickSet::setSkillQuickPositon(const Seats& seats) {
    mSeats = seats;
    mIsLayoutKnown = true;
    for (const int row : std::exchange(mWaiting, {})) seat(row);
    updateData();
}

void CacheSkillQuickSet::saveSkillQuickKey(const Seats& seats) {
    const Value layout = Value::table({{"normal", seatsToValue(seats.normal, mRowsAsText)},
                                       {"ultimate", seatsToValue(seats.ultimate, mRowsAsText)},
                                       {"assist", seatsToValue(seats.assist, mRowsAsText)}});
    const bool isSent = the<GnetMgr>().send(protocolno::PLAYER_SET_KEY_SEAT_INFOR,
                                            Value::table({{"key_seat", layout}}),
                                            callback<&CacheSkillQuickSet::recvSaved>());
    if (!isSent) return;
    ++mUnansweredSaves;
    mLastSaved = seats;
}

void CacheSkillQuickSet::recvSaved(const Value& message) {
    int& unanswered = the<CacheSkillQuickSet>().mUnansweredSaves;
    if (unanswered > 0) --unanswered;
    tellRefusal(message);
}

void CacheSkillQuickSet::setSkillPostion(int row) {
    if (!mIsLayoutKnown) {
        mWaiting.push_back(row);
        return;
    }
    seat(row);
    saveSkillQuickKey(mSeats);
    updateData();
}

void CacheSkillQuickSet::seat(int row) {
    const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(row);
    if (skill == nullptr || skill->skill_type != SkillLevRow::Skill_typeIs::active) return;
    mRowsAsText.erase(row);
    bool isSeated = false;
    for (int& seated : mSeats.normal) {
        if (groupOf(seated) != groupOf(row)) continue;
        seated = row;
        isSeated = true;
    }
    if (!isSeated) mSeats.normal.push_back(row);
}

void CacheSkillQuickSet::updateData() {
    const auto toData = [this](int row) { return dataOf(row); };
    mDataSeats.normal.resize(mSeats.normal.size());
    std::ranges::transform(mSeats.normal, mDataSeats.normal.begin(), toData);
    std::ranges::transform(mSeats.ultimate, mDataSeats.ultimate.begin(), toData);
    std::ranges::transform(mSeats.assist, mDataSeats.assist.begin(), toData);
}

std::string CacheSkillQuickSet::dataOf(int row) {
    if (row == 0) return EmptySeat;
    const Tables& tables = the<Tables>();
    const SkillLevRow* skill = tables.TB_skill_lev.find(row);
    if (skill == nullptr || skill->skillDataID.empty()) return EmptySeat;
    if (const SkillLevArmatureRow* group = tables.TB_skill_lev_armature.find(groupOf(row))) {
        for (const std::string& blow : group->skillDataID) {
            mHurtFactors[blow] = {skill->hurtRatio, skill->fixed_hurt};
        }
    }
    return skill->skillDataID;
}

std::vector<std::string> CacheSkillQuickSet::getSeatedSkills() const {
    const auto& seats = mDataSeats.normal;
    return {seats.begin(), std::ranges::find(seats, EmptySeat)};
}

std::optional<int> CacheSkillQuickSet::getSkillIndex(const std::string& skillDataId) const {
    const std::vector<std::string> seated = getSeatedSkills();
    const auto found = std::ranges::find(seated, skillDataId);
    if (found == seated.end()) return {};
    return static_cast<int>(found - seated.begin()) + 1;
}

}  // namespace game
