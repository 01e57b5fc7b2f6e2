#include <algorithm>
#include <iterator>
#include <vector>

#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "practice/social/Mail.h"
#include "src/rules/signIn/SignSheet.h"

// A role keeps "signIn": the record that a `SignSheet` reads, and the "month" that it is of.

namespace practice {

namespace {

using game::SignSheet;

game::DateTime dateOfServer(Role& role) {
    return role.server().calendar().date();
}

/// What he has earned by signing in and not fetched.
void sendRestOfMonth(Role& role, const SignSheet& sheet) {
    constexpr int RestLetter = 8;
    std::vector<game::ItemCount> items;
    for (const game::SignRow& box : role.tables().TB_sign) {
        if (sheet.mayTake(box)) std::ranges::copy(box.sign_award, std::back_inserter(items));
    }
    if (!items.empty()) sendMail(role, RestLetter, items);
}

/// Begins anew with each month, and then sends what was left of the last. While a clock is behind,
/// the "latest" sheet waits for its month.
Value signRecordOf(Role& role) {
    const game::DateTime date = dateOfServer(role);
    const int month = date.year * 12 + date.month;
    const auto monthOf = [](const Value& sheet) { return sheet["month"].whole(); };
    const Value kept = role.kept("signIn");
    if (monthOf(kept) == month) return kept;
    const Value latest = kept.has("latest") ? kept["latest"] : kept;
    Value sheet = monthOf(latest) == month ? latest : Value::table({{"month", month}});
    if (monthOf(latest) > month) sheet.set("latest", latest);
    role.keep("signIn", sheet);
    const Value& over = monthOf(latest) < month ? latest : kept;
    if (monthOf(over) < month) sendRestOfMonth(role, SignSheet::of(over));
    return sheet;
}

SignSheet signSheetOf(Role& role) {
    return SignSheet::of(signRecordOf(role));
}

void markDay(Role& role, int day, SignSheet::Day state) {
    Value record = signRecordOf(role);
    record.at("sign").set(day, static_cast<int>(state));
    role.keep("signIn", record);
}

bool maySignIn(Role& role) {
    return signSheetOf(role).stateOf(dateOfServer(role).day) == SignSheet::Day::Unsigned;
}

void remindOfSignIn(Role& role) {
    if (maySignIn(role)) role.push(protocolno::SIGN_CAN_SIGN);
}

/// The client reads "dt" in its device's zone, which is this process's: the program's is UTC+8, and
/// that of tests any. So it is told the instant that has the server's date there.
void tellSignData(Role& role, const Request& request) {
    const Value record = signRecordOf(role);
    request.reply(msgno::SUCCESS, Value::table({{"sign", record["sign"]},
                                                {"reward", record["reward"]},
                                                {"dt", game::localTime(dateOfServer(role))}}));
}

void signToday(Role& role, const Request& request) {
    if (!maySignIn(role)) return request.reply(msgno::SIGN_DONE_TODAY);
    const int today = dateOfServer(role).day;
    markDay(role, today, SignSheet::Day::Signed);
    request.reply(msgno::SUCCESS, Value::table({{"day", today}}));
}

void makeUpDay(Role& role, const Request& request) {
    const SignSheet sheet = signSheetOf(role);
    const auto missed = sheet.getSupplySignDayId(dateOfServer(role).day, role.tables());
    if (!missed) return request.reply(msgno::SIGN_NONE_MISSED);
    if (!pay(role, "gold", sheet.getSupplySignCost())) {
        return request.reply(msgno::SCENE_NOT_GOLD);
    }
    markDay(role, *missed, SignSheet::Day::MadeUp);
    request.reply(msgno::SUCCESS, Value::table({{"day", *missed}}));
}

void claimSignBox(Role& role, const Request& request) {
    const auto* box = role.tables().TB_sign.find(whole(request.payload["reward_id"]));
    if (box == nullptr) return request.reply(msgno::FAILED);
    const SignSheet sheet = signSheetOf(role);
    if (sheet.getIsHasReward(box->id)) return request.reply(msgno::ACTIVE_REWARD_TAKEN);
    if (sheet.getDayNumBySignType(box->sign_type) < box->day_num) {
        return request.reply(msgno::ACTIVE_REWARD_UNEARNED);
    }
    Value record = signRecordOf(role);
    record.at("reward").set(box->id, 1);
    role.keep("signIn", record);
    request.reply(msgno::SUCCESS, Value::table({{"reward_id", box->id}}));
    give(role, box->sign_award, {});
}

/// He has come on most days of this month, but not yet today.
void fitOutSignIn(Role& role) {
    constexpr int MissesEvery = 7;
    for (int day = 1; day < dateOfServer(role).day; ++day) {
        if (day % MissesEvery != 0) markDay(role, day, SignSheet::Day::Signed);
    }
}

}  // namespace

void addSignIn(Features& features) {
    features.inGame(protocolno::SIGN_REQUEST_SIGN_DATA, tellSignData);
    features.inGame(protocolno::SIGN_SIGN_TODAY, signToday);
    features.inGame(protocolno::SIGN_SIGN_BEFORE, makeUpDay);
    features.inGame(protocolno::SIGN_REWARD, claimSignBox);
    features.atLogin(remindOfSignIn);
    features.atNewDay(remindOfSignIn);
    features.atOutfit(fitOutSignIn);
}

}  // namespace practice
