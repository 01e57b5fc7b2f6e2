/*
 * Turns a typed exchange code into something for a role in play, and answers in JSON. exchangeCode
 * finds the role, exchangeAny brings the code into one form and picks the branch, and an Exchange
 * carries the outcome and the sentence for the player back. The codes for a VIP level and for the
 * month card are limited by the role's present state and can work again; those in exchangeOnce are
 * remembered under "codes" and work once.
 */
#include "practice/service/Codes.h"

#include <algorithm>
#include <cctype>

#include "engine/data/Json.h"
#include "practice/growth/Souls.h"
#include "practice/role/Prize.h"
#include "practice/server/Server.h"
#include "practice/service/Activities.h"
#include "practice/service/Recharge.h"
#include "src/rules/growth/GuildRules.h"

namespace practice {

namespace {

constexpr int IngotsOfSmallRecharge = 60;
constexpr int SoulsOfEachKind = 100;

struct Exchange {
    bool isDone;
    std::string message;
};

// Books just what is lacking, so the role also receives that many ingots. With a level at 1000 and
// 300 recharged so far, 700 are booked; with 1000 or more nothing is booked and the answer is a
// refusal.
Exchange exchangeForVip(Role& role, const game::VIPRow& level) {
    const std::int64_t lacking = level.recharge_gold - role.kept("basic")["recharge_gold"].whole();
    if (lacking <= 0) return {false, "已经达到这一VIP等级"};
    bookRecharge(role, lacking);
    return {true, "兑换成功，你已成为VIP" + std::to_string(level.vip_lev)};
}

Exchange exchangeForMonthCard(Role& role) {
    if (hasMonthCard(role)) return {false, "月卡还没有到期"};
    beginMonthCard(role);
    return {true, "兑换成功，月卡今日生效"};
}

Exchange exchangeOnce(Role& role, const std::string& code) {
    if (role.kept("codes").has(code)) return {false, "这个兑换码已经用过了"};
    Prize prize;
    if (code == "CHONGZHI") {
        bookRecharge(role, IngotsOfSmallRecharge);
    } else if (code == "GONGHUI") {
        prize.items = {{game::GuildToken, 1}};
    } else if (code == "HUNPO") {
        for (const game::SoulRow& soul : role.tables().TB_soul) {
            prize.souls.push_back({soul.id, SoulsOfEachKind});
        }
    } else {
        // Returns ahead of the keep below, so an unknown code leaves no trace in the role's
        // record.
        return {false, "没有这个兑换码"};
    }
    award(role, prize);
    announceSouls(role, prize.souls);
    role.keep("codes", role.kept("codes").set(code, true));
    return {true, "兑换成功"};
}

Exchange exchangeAny(Role& role, std::string code) {
    // Codes are compared in capitals without spaces: "vip 3" becomes "VIP3". The lambda takes
    // unsigned char because toupper is undefined for most negative values, which bytes of Chinese
    // text are where char is signed.
    std::erase(code, ' ');
    std::ranges::transform(code, code.begin(), [](unsigned char c) { return std::toupper(c); });
    if (code == "YUEKA") return exchangeForMonthCard(role);
    for (const game::VIPRow& level : role.tables().TB_VIP) {
        if (code == "VIP" + std::to_string(level.vip_lev)) return exchangeForVip(role, level);
    }
    return exchangeOnce(role, code);
}

}  // namespace

std::string activityList() {
    // The raw literal keeps \n as two characters, which JSON reads as a line break. The 60 under
    // CHONGZHI repeats IngotsOfSmallRecharge by hand, so the two have to be changed together.
    return R"({"ok": "true", "result": [
        {"index": 1, "actType": 2, "actId": 1},
        {"index": 2, "actType": 2, "actId": 7},
        {"index": 3, "actType": 2, "actId": 2},
        {"index": 4, "actType": 2, "actId": 8},
        {"index": 5, "actType": 2, "actId": 10},
        {"index": 6, "actType": 2, "actId": 11},
        {"index": 7, "actType": 1, "title": "掌柜告示",
         "textTitle": "练习场里不收银子", "textTitleColor": "#ECCF90", "textTitleSize": 32,
         "textTime": "长期有效", "textTimeColor": "#7FC7AB", "textTimeSize": 20,
         "content": "要充值才有的东西，在这里都凭兑换码领取。\n到“兑换码”一页输入口令即可。共有四种，往下还有。",
         "contentColor": "#F4ECD8", "contentSize": 20,
         "awardContent": [
            {"awardLimit": "VIP1 至 VIP10", "awardStr": [
                {"awardType": 2, "awardText": "补足充值，直升这一VIP等级", "textColor": "#ECCF90"}]},
            {"awardLimit": "YUEKA", "awardStr": [
                {"awardType": 2, "awardText": "一张月卡，到期后可以再领", "textColor": "#ECCF90"}]},
            {"awardLimit": "CHONGZHI", "awardStr": [
                {"awardType": 1, "itemId": 2, "itemCount": 60},
                {"awardType": 2, "awardText": "算作一次充值", "textColor": "#ECCF90"}]},
            {"awardLimit": "GONGHUI", "awardStr": [
                {"awardType": 1, "itemId": 14010010, "itemCount": 1}]}]},
        {"index": 8, "actType": 3, "title": "兑换码"}]})";
}

std::string exchangeCode(Server& server, std::int64_t playerId, const std::string& code) {
    Role* const role = playerId != 0 ? server.playing(playerId) : nullptr;
    const Exchange result = role ? exchangeAny(*role, code) : Exchange{false, "角色不在线"};
    return engine::writeJson(
        Value::table({{"status", result.isDone ? "7" : "0"}, {"content", result.message}}));
}

}  // namespace practice
