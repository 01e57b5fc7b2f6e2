#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/signIn/SignSheet.h"

// A role keeps "signIn": the record that a `SignSheet` reads, and the "month" that it is of.

namespace practice {

namespace {

using game::SignSheet;

game::DateTime dateOfServer(Session& session) {
    return session.server().calendar().date();
}

/// Empty again when a month has begun.
Value signRecordOf(Session& session) {
    const game::DateTime date = dateOfServer(session);
    const int month = date.year * 12 + date.month;
    const Value kept = session.kept("signIn");
    return kept["month"].whole() == month ? kept : Value::table({{"month", month}});
}

SignSheet signSheetOf(Session& session) {
    return SignSheet::of(signRecordOf(session));
}

void markDay(Session& session, int day, SignSheet::Day state) {
    Value record = signRecordOf(session);
    record.at("sign").set(day, static_cast<int>(state));
    session.keep("signIn", record);
}

bool maySignIn(Session& session) {
    return signSheetOf(session).stateOf(dateOfServer(session).day) == SignSheet::Day::Unsigned;
}

void remindOfSignIn(Session& session) {
    if (maySignIn(session)) session.push(protocolno::SIGN_CAN_SIGN);
}

/// The client reads "dt" in its device's zone, which is this machine's. So it is told the instant
/// that has the server's date there, and both mean the same day wherever the game is played.
void tellSignData(Session& session, const Request& request) {
    session.reply(request, msgno::SUCCESS,
                  signRecordOf(session).set("dt", game::localTime(dateOfServer(session))));
}

void signToday(Session& session, const Request& request) {
    if (!maySignIn(session)) return session.reply(request, msgno::SIGN_DONE_TODAY);
    const int today = dateOfServer(session).day;
    markDay(session, today, SignSheet::Day::Signed);
    session.reply(request, msgno::SUCCESS, Value::table({{"day", today}}));
}

void makeUpDay(Session& session, const Request& request) {
    const SignSheet sheet = signSheetOf(session);
    const auto missed = sheet.getSupplySignDayId(dateOfServer(session).day);
    if (!missed) return session.reply(request, msgno::SIGN_NONE_MISSED);
    if (!pay(session, "gold", sheet.getSupplySignCost())) {
        return session.reply(request, msgno::SCENE_NOT_GOLD);
    }
    markDay(session, *missed, SignSheet::Day::MadeUp);
    session.reply(request, msgno::SUCCESS, Value::table({{"day", *missed}}));
}

void claimSignBox(Session& session, const Request& request) {
    const auto* box = session.tables().TB_sign.find(whole(request.payload["reward_id"]));
    if (box == nullptr) return session.reply(request, msgno::FAILED);
    const SignSheet sheet = signSheetOf(session);
    if (sheet.getIsHasReward(box->id)) return session.reply(request, msgno::ACTIVE_REWARD_TAKEN);
    if (sheet.getDayNumBySignType(box->sign_type) < box->day_num) {
        return session.reply(request, msgno::ACTIVE_REWARD_UNEARNED);
    }
    Value record = signRecordOf(session);
    record.at("reward").set(box->id, 1);
    session.keep("signIn", record);
    session.reply(request, msgno::SUCCESS, Value::table({{"reward_id", box->id}}));
    give(session, box->sign_award, {});
}

/// He has come on most days of this month, but not yet today.
void fitOutSignIn(Session& session) {
    constexpr int MissesEvery = 7;
    for (int day = 1; day < dateOfServer(session).day; ++day) {
        if (day % MissesEvery != 0) markDay(session, day, SignSheet::Day::Signed);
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
