/*
 * Shows a contest that the server drives: reqInfo fetches status and clock, then the bracket, and
 * show() draws the names, lines and progress and picks what the one button does. A one-second
 * timer counts the clock on and asks again at each full minute, so mStatus changes with an answer
 * and not with time alone. Requests share one wrapper for refusals and lost answers, save the
 * entry into the fight, which is just sent.
 */
#include "src/ui/guild/contest/UISActivity3.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/base/Clock.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/state/role/DTRole.h"
#include "src/tables/ContestTimes.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/guild/GuildWords.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* UnknownGuild = "??????";

void tellOfContest(const std::string& text) {
    if (!text.empty()) showNotice(text, 2);
}

std::string numbered(const char* name, int number) {
    return name + std::to_string(number);
}

/// 1 for "A" to 8 for "H".
std::optional<int> slotOf(const std::string& label) {
    // "C" gives 3; an empty, longer or lower-case label gives none, and drawBracket passes over
    // its entry.
    if (label.size() != 1 || label[0] < 'A' || label[0] >= 'A' + ContestSlots) return std::nullopt;
    return label[0] - 'A' + 1;
}

/// The entries of a stage, whatever groups they fight in.
std::vector<Value> entriesOf(const Value& bracket, int stage) {
    std::vector<Value> entries;
    for (const auto& [number, group] : bracket[stage].entries()) {
        for (const auto& [place, entry] : group.entries()) entries.push_back(entry);
    }
    return entries;
}

/// Whether the player's own guild has come as far as this stage. Only the first one names guilds.
/// Whoever was never told what his is called, or who fights now, may try.
bool hasReached(const Value& bracket, int stage) {
    const std::string& own = the<DTRole>().mGuildName;
    const std::vector<Value> fighting = entriesOf(bracket, stage);
    if (own.empty() || fighting.empty()) return true;
    // The team label links the stages: the first tells that the own guild is, say, "C", and "C" is
    // then looked for among those who fight now. A guild missing from the first stage takes no
    // part.
    for (const Value& entrant : entriesOf(bracket, 1)) {
        if (nameIn(entrant["guild_name"]) != own) continue;
        return std::ranges::any_of(fighting, [&](const Value& entry) {
            return entry["team_label"] == entrant["team_label"];
        });
    }
    return false;
}

}  // namespace

void UISActivity3::onEnter() {
    UIBase::onEnter();
    clearBracket();
    // Slot 0 lies outside the loop of clearBracket, and no answer gives it another name.
    setText(root, "name_0", UnknownGuild);
    whenTapped("BtnBack", [this] { close(); });
    whenTapped("ruleBtn", [] { the<Screens>().openByType("UISActivity3Rule"); });
    reqInfo();
}

void UISActivity3::request(int message, Answered answered) {
    ask(message, {}, [this, answered](const Value& answer) {
        // Whether the server acted is unknown, so the state is fetched anew rather than the
        // request repeated.
        if (isUnanswered(answer)) return reqInfo();
        const int code = whole(answer["r"]);
        if (code == msgno::SUCCESS) {
            answered(answer["p"]);
        } else {
            // No list or bracket follows a refusal, so nothing else on this path would make the
            // names visible.
            showNames();
            tellOfContest(msgno::get_content(code));
        }
    });
}

void UISActivity3::reqInfo() {
    request(protocolno::GUILD_BLOOD_GET_INFO, [this](const Value& info) {
        mStatus = whole(info["status"]);
        mClock = info["time"].number();
        // Taken together with mClock: tick() adds the time that has passed since this moment.
        mClockSetAt = the<Clock>().processClock();
        mCanGetTax = info["can_get_tax"].flag();
        // Later answers correct the clock of the running timer instead of starting another.
        if (!mTicks.isRunning()) mTicks.start([this](double) { tick(); }, 1);
        // Asked for after the status is stored, because show() reads mStatus and mCanGetTax to
        // decide what to do with the bracket.
        request(protocolno::GUILD_BLOOD_FIGHT_TEAM,
                [this](const Value& bracket) { show(bracket); });
    });
}

/// By real time, which a slow game falls behind: a tick may step over the whole minute. Never before
/// it is full, or the next stage would be heard of a minute late.
void UISActivity3::tick() {
    if (mStatus == SOCIATY_IN_TIME_END) return mTicks.stop();
    const auto minute = [this] { return std::floor(mClock / 60); };
    const double before = minute();
    const double now = the<Clock>().processClock();
    // With the clock at 118.7 and 1.5 seconds gone it becomes 120.2: the minute goes from 1 to 2
    // and the state is asked for. The exchange moves the reference point along, so no second
    // counts twice.
    mClock += now - std::exchange(mClockSetAt, now);
    if (minute() > before) reqInfo();
}

// What is shown

void UISActivity3::show(const Value& bracket) {
    // Progress and button are off unless the status below turns them on, so nothing of the former
    // status lingers.
    widget("pbPanel")->setVisible(false);
    offer(*widget("joinBtn"), false);
    if (mStatus == SOCIATY_IN_SIGN_UP_TIME) {
        showProgress(0);
        showAction("报   名", [this] { joinFight(); });
        // During sign-up the names come from the list of entrants, not from the bracket;
        // getJoinList shows them when it has them.
        return getJoinList();
    }
    showNames();
    if (isStage(mStatus)) {
        showProgress(stageOf(mStatus));
        drawBracket(bracket);
        // The fight can be entered during a stage's preparation, by a guild that is still in the
        // contest.
        if (!isPreparation(mStatus) || !hasReached(bracket, stageOf(mStatus))) return;
        showAction("参   战", [this] { send(protocolno::GUILD_BLOOD_READY_BATTLE); });
    } else if (mStatus == SOCIATY_IN_TIME_END) {
        drawBracket(bracket);
        if (mCanGetTax) showAction("领   奖", [this] { getGetGift(); });
    }
}

/// Once it is known who has one.
void UISActivity3::showNames() {
    for (int slot = 0; slot <= ContestSlots; ++slot)
        widget(numbered("name_", slot))->setVisible(true);
}

void UISActivity3::showProgress(int stage) {
    widget("pbPanel")->setVisible(true);
    // The three stages give 34, 67 and 100 percent; sign-up gives 0.
    widget<LoadingBar>("pb_fight")->setPercent(stage > 0 ? static_cast<float>(stage * 33 + 1) : 0);
    for (int marker = 1; marker <= ContestStages; ++marker) {
        widget(numbered("fight", marker))->setVisible(marker == stage);
        widget(numbered("point", marker))->setVisible(marker != stage);
    }
}

void UISActivity3::showAction(const std::string& title, std::function<void()> action) {
    widget<Button>("joinBtn")->setTitle(title);
    offer(*widget("joinBtn"), true);
    whenTapped("joinBtn", std::move(action));
}

void UISActivity3::clearBracket() {
    for (int slot = 1; slot <= ContestSlots; ++slot) {
        widget(numbered("fightName_", slot))->setZOrder(0);
        setText(root, numbered("name_", slot), UnknownGuild);
        for (int stage = 1; stage <= ContestStages; ++stage) lightSegment(slot, stage, false);
    }
}

void UISActivity3::drawBracket(const Value& bracket) {
    // Lines and names of the former bracket would otherwise stay beside the new ones.
    clearBracket();
    // One stage more than is fought: whoever stands in it has won the last, which lights his last
    // segment.
    for (int stage = 1; stage <= ContestStages + 1; ++stage) {
        for (const Value& entry : entriesOf(bracket, stage)) {
            const auto slot = slotOf(entry["team_label"].text());
            if (!slot) continue;
            // The ways of those who came further lie on top.
            widget(numbered("fightName_", *slot))->setZOrder(stage);
            // An entry in a stage proves that the one before was won. A guild found in stages 1 to
            // 3 gets segments 1 and 2 lit and ends at depth 3.
            if (stage > 1) {
                lightSegment(*slot, stage - 1, true);
            } else {
                setText(root, numbered("name_", *slot), nameIn(entry["guild_name"]));
            }
        }
    }
}

/// Segments 1 to 3 are white; 4 to 6 lie over them in yellow.
void UISActivity3::lightSegment(int slot, int stage, bool isLit) {
    // Stage 1 of slot 2 is "lineW_2_4", the yellow segment; the white one under it is left alone.
    widget(numbered("lineW_", slot) + numbered("_", stage + ContestStages))->setVisible(isLit);
}

// What the button does

void UISActivity3::getJoinList() {
    request(protocolno::GUILD_BLOOD_SHOW_LIST, [this](const Value& entrants) {
        for (int slot = 1; slot <= ContestSlots; ++slot) {
            const Value& entry = entrants["list"][slot];
            // A slot whose status is not 1 goes back to the unknown name, so an entrant shown
            // before does not remain.
            setText(root, numbered("name_", slot),
                    whole(entry["status"]) == 1 ? nameIn(entry["guild_name"]) : UnknownGuild);
        }
        showNames();
        mHasSignedUp = whole(entrants["self_info"]["status"]) == 1;
    });
}

void UISActivity3::joinFight() {
    // Until the list has come it is not known whether the guild is in, so the request is sent and
    // the server decides.
    if (mHasSignedUp.value_or(false)) return tellOfContest("已报名");
    // The new list brings both the guild's name and mHasSignedUp, so neither is set by hand.
    request(protocolno::GUILD_BLOOD_SIGN_UP, [this](const Value&) { getJoinList(); });
}

void UISActivity3::getGetGift() {
    request(protocolno::GUILD_GET_TAX, [](const Value&) { tellOfContest("领取成功"); });
}

}  // namespace game
