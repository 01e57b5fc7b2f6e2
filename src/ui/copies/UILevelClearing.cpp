/*
 * Runs the result screen after a copy as a chain of effects and cues. An opening effect leads to
 * the grade effect, whose frame events start short rolls that count the figures up; the frame
 * update advances these rolls. The last cue also opens the gifts and offers the button to leave. A
 * timer sends every cue after some seconds, so the screen completes even if an effect is missing
 * or lacks its events.
 */
#include "src/ui/copies/UILevelClearing.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/armature/Armature.h"
#include "engine/armature/ArmatureCache.h"
#include "engine/scene/Actions.h"
#include "engine/widget/Widgets.h"
#include "src/net/protocolno.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/copies/GiftTips.h"
#include "src/ui/copies/GoodsCells.h"

namespace game {

using namespace engine;

namespace {

constexpr double RollSeconds = 0.5;
/// By then all is shown, whatever the figures have told.
constexpr double SecondsToWaitForCues = 6;
// These must match the names in onCue, since the timer sends just this list.
constexpr std::array Cues{"ShowTime", "ShowMoney", "ShowExp", "ShowSp", "ShowDeath"};

/// Plays that movement of an effect in the middle of `holder`, and keeps no file for it. None when
/// there is no such effect.
Armature* playResultEffect(const std::string& id, Node& holder, int movement = 0) {
    const std::string file = "res/ui/effect/" + id + "/" + id + ".export";
    ArmatureCache& figures = the<ArmatureCache>();
    figures.add(file);
    const auto effect = figures.create(id);
    figures.remove(file);
    if (!effect) return nullptr;
    addCentred(holder, effect);
    effect->play(movement);
    return effect.get();
}

/// Once, when it has ended or come round; at once without an effect.
void afterEffect(Armature* effect, std::function<void()> then) {
    if (effect == nullptr) return then();
    effect->setMovementHandler([then](Armature& played, MovementEvent event, const std::string&) {
        if (event == MovementEvent::Start) return;
        played.setMovementHandler({});
        then();
    });
}

/// From five times its size down to its own.
void dropIn(Text& label, double progress) {
    // The scale is 5 at progress 0, 3 at one half and 1 at the end.
    label.setScale(static_cast<float>(4 * (1 - progress) + 1));
}

}  // namespace

UILevelClearing::UILevelClearing() : mResult(the<CacheLevelClearing>().getLevelClearingTable()) {
    isNotCheckIfOpenGuide = true;
}

int UILevelClearing::gradeOf(const Settlement& result) {
    constexpr int GoodSeconds = 180;
    if (isSceneOfType(SCENE_TYPE_SOCIATYFIGHT)) return 1;
    // Without deaths and within 180 seconds this gives 1; deaths alone give 2, slowness alone 3,
    // both 4. The effect's movements count from 0, so the caller subtracts 1.
    return 1 + (result.dieCount > 0 ? 1 : 0) + (result.time > GoodSeconds ? 2 : 0);
}

void UILevelClearing::onEnter() {
    UIBase::onEnter();
    whenTapped("resceneBtn", [this] { send(protocolno::COMMON_SCENE_CHANGE); });
    // The button is wired before this, so a screen without a result can still be left.
    if (!mResult) return;
    // Withheld until the ShowDeath cue offers it again.
    offer(*widget("resceneBtn"), false);
    setUpdate([this](float seconds) { advanceRolls(seconds); });
    ring();
    afterEffect(playResultEffect("26000036", *widget("clearingTag")), [this] { showGrade(); });
    runAction(act::sequence(act::wait(SecondsToWaitForCues), act::call([this] {
                                for (const char* cue : Cues) onCue(cue);
                            })));
}

void UILevelClearing::showGrade() {
    // A tap only sets a flag here; the next update acts on it.
    whenTapped("clearingLayer", [this] { mIsSkipped = true; });
    if (Armature* const grade =
            playResultEffect("26000033", *widget("clearingLayerBg"), gradeOf(*mResult) - 1)) {
        grade->setFrameHandler([this](Armature&, const FrameEvent& event) { onCue(event.text); });
    }
}

void UILevelClearing::onCue(const std::string& cue) {
    // Frame events and the timer both lead here. A cue that has already come is ignored, so no
    // roll, gift or list starts twice.
    if (!mCues.insert(cue).second) return;
    if (cue == "ShowTime") {
        startRoll([this](double progress) { showTime(progress); });
    } else if (cue == "ShowMoney") {
        startRoll([this](double progress) { showAmount("moneyLabel", mResult->money, progress); });
    } else if (cue == "ShowExp") {
        startRoll([this](double progress) { showAmount("expLabel", mResult->expGain, progress); });
    } else if (cue == "ShowSp") {
        startRoll([this](double progress) {
            showAmount("spLabel", mResult->SP, progress);
            // The progress is capped at exactly 1 and the roll is dropped in that same update, so
            // this comparison holds once.
            if (progress == 1) showRewardList();
        });
    } else if (cue == "ShowDeath") {
        startRoll([this](double progress) { showDeaths(progress); });
        // Gifts and button come with the cue itself and don't wait for the roll of the deaths.
        openGifts();
        offer(*widget("resceneBtn"), true);
    }
}

void UILevelClearing::startRoll(std::function<void(double)> show) {
    // Forgets an earlier tap, which would otherwise finish the new roll at once.
    mIsSkipped = false;
    mRolls.push_back({std::move(show)});
}

void UILevelClearing::advanceRolls(double seconds) {
    for (Roll& roll : mRolls) {
        // The exchange uses the tap up on the first roll in the list: one at 0.2 seconds jumps to
        // 0.5 and ends, while the others go on at their pace.
        roll.seconds = std::exchange(mIsSkipped, false) ? RollSeconds : roll.seconds + seconds;
        roll.show(std::min(roll.seconds / RollSeconds, 1.0));
    }
    // Dropped only after being shown, so each roll has displayed its final value.
    std::erase_if(mRolls, [](const Roll& roll) { return roll.seconds >= RollSeconds; });
}

void UILevelClearing::showTime(double progress) {
    const auto seconds = static_cast<std::int64_t>(mResult->time * progress);
    dropIn(*setText(root, "timeLabel", minutesText(seconds)), progress);
}

void UILevelClearing::showAmount(const char* label, std::int64_t amount, double progress) {
    // The line has room for eight digits.
    constexpr std::int64_t MostInDigits = 99'999'999;
    const auto shown = static_cast<std::int64_t>(static_cast<double>(amount) * progress);
    // The final amount picks the form, not the one shown: 120,000,000 is shortened even at half,
    // where 60,000,000 would fit, so the form doesn't change midway.
    setText(root, label, amount > MostInDigits ? shortAmount(shown) : std::to_string(shown));
}

void UILevelClearing::showDeaths(double progress) {
    // Until the roll ends the label shows passing numbers from mFlicker; the true count appears
    // only at progress 1.
    const std::int64_t shown = progress == 1 ? mResult->dieCount : mFlicker.whole(1, 999);
    dropIn(*setText(root, "deathLabel", shown), progress);
}

void UILevelClearing::showRewardList() {
    // A missing rewards table counts as empty, and souls follow the items in the same list.
    std::vector<ItemCount> goods = mResult->rewardsTable.value_or(std::vector<ItemCount>());
    goods.insert(goods.end(), mResult->soulTable.begin(), mResult->soulTable.end());
    // With nothing gained, the guide isn't told and the list stays as it was.
    if (goods.empty()) return;
    tellGuide();
    offer(*widget("rewardsLayer"), true);
    auto* const list = widget<ScrollView>("oneListLayer");
    offer(*list, true);
    showGoods(*list, goods);
}

void UILevelClearing::openGifts() {
    constexpr float GiftScale = 0.8f;
    if (mResult->reward_first.empty() && mResult->chapter_reward.empty()) return;
    Armature* const gift = playResultEffect("26000051", *widget("giftLayerBg"));
    if (gift != nullptr) gift->setScale(GiftScale);
    // Without the effect the tips come at once.
    afterEffect(gift, [this] {
        widget("giftLayerBg")->setVisible(false);
        // Added to the screen itself, since the gift's holder has just been hidden.
        add(make<GiftTips>(*mResult));
    });
}

}  // namespace game
