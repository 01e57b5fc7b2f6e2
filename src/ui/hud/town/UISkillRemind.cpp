/*
 * Shows one queued skill at a time as a button above the hero and leads on from it after a tap or
 * three seconds. The queue belongs to `CacheSkill`: its first entry is shown, and is erased only
 * when the button has had its turn, so one cut short can come back. Every new button goes through
 * `popupSkillItem`, whose guards hold it back while another stands, the screen it led to is alive
 * or the town is out of sight. `curSkillID` and `skillType` carry the choice from `createIcon` to
 * `leadOn`.
 */
#include "src/ui/hud/town/UISkillRemind.h"

#include <algorithm>

#include "src/base/NotifyMgr.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/skills/CacheSkill.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/town/UITaskAni.h"
#include "src/ui/skills/UISkillInfo.h"
#include "src/ui/skills/UISkillQuickSet.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/role/Player.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr double RemindSeconds = 3;
/// In the very middle of the screen stands the hero, whose face is to be seen.
constexpr float AboveHero = 100;
// Added to `AboveHero` while he rides, which puts the button at 145 instead of 100.
constexpr float HigherOnHorse = 45;

/// The skill's icon in its frame and two lines beside it. A long name makes it wider.
std::shared_ptr<Button> makeRemindButton(const SkillLevRow& skill) {
    constexpr Size Usual{270, 85};
    constexpr float FrameSide = 84;
    constexpr float IconSide = 70;
    constexpr float Margin = 12;
    auto button = make<Button>("res/ui/UISkill/skill_bg.png");
    button->setName("skillItem");
    button->setNineSlice({35, 33, 10, 10});
    const auto addRound = [&](const std::string& path, float side) {
        Picture* const picture = button->add(createImage(path));
        picture->setContentSize({side, side});
        picture->setPosition({FrameSide / 2, Usual.height / 2 + 3});
    };
    addRound(
        skill.skill_type == TYPE_FINAL ? UltimateFrame : "res/ui/GenericUI/com_skill_frame.png",
        FrameSide);
    addRound(skill.skillIcon + SKILLICON_PNG_N, IconSide);

    const bool isLearned = the<CacheSkill>().getAllSkillData().contains(skillClassOf(skill.id));
    const std::string news = isLearned ? "领悟新技能:" : "可领悟新技能:";
    Text* const name = button->add(createLabel(news + skill.name, 20));
    Text* const hint = button->add(
        createLabel(skill.skill_type == TYPE_PASSIVITY ? "点击查看技能详情" : "点击设置快捷键", 20,
                    colors::Green));
    const Size line = name->contentSize();
    for (Text* const label : {name, hint}) label->setAnchor({0, 0.5f});
    // Both lines are placed by the height of the first. At a height of 24 the name comes to 42.5 +
    // 12 + 5 = 59.5 and the hint one line lower, to 35.5.
    name->setPosition({FrameSide, Usual.height / 2 + line.height / 2 + 5});
    hint->setPosition({FrameSide, name->y() - line.height});
    // A name line wider than 174 pushes the button beyond its usual 270: a line of 200 makes it 84
    // + 200 + 12 = 296.
    button->setContentSize({std::max(Usual.width, FrameSide + line.width + Margin), Usual.height});
    return button;
}

}  // namespace

UISkillRemind::UISkillRemind() {
    the<NotifyMgr>().reg(SkillGuideEnd, callback<&UISkillRemind::popupNextSkillItem>(this));
    the<NotifyMgr>().reg(CacheSkill::LEARNED,
                         callback<&UISkillRemind::updateActiveSkilldata>(this));
}

void UISkillRemind::onCleanup() {
    // The timer and the notices hold callbacks into this node, so both must end with it.
    schel.stop();
    the<NotifyMgr>().unregWithObj(this);
}

/// A hand-in's rewards and its new button are celebrated first; and nobody who reads or chooses
/// something is disturbed.
bool UISkillRemind::isTownInSight() {
    return isSceneOfType(SCENE_TYPE_TOWN) && !the<UIMgr>().isAnyOpen() &&
           !the<UIMainMgr>().isUnlocking() && !UITaskAni::isAnyPlaying();
}

/// Told in each step while the queue is not empty.
void UISkillRemind::updateActiveSkilldata() {
    // With a button in sight this changes nothing, since `popupSkillItem` returns at once. Out of
    // sight the button goes but its queue entry stays, and a later call shows it again for its
    // full time.
    if (skillItem == nullptr || isTownInSight()) return popupSkillItem();
    schel.stop();
    removeChild(std::exchange(skillItem, nullptr));
}

void UISkillRemind::popupNextSkillItem() {
    // Forgotten even if that screen is still alive, or the guard on `mLedTo` would hold back the
    // next skill.
    mLedTo.reset();
    popupSkillItem();
}

void UISkillRemind::popupSkillItem() {
    const auto queue = the<CacheSkill>().getActiveSkillList();
    if (mLedTo || skillItem != nullptr || queue->empty() || !isTownInSight()) return;
    if (const auto* skill = the<Tables>().TB_skill_lev.find(queue->begin()->first))
        createIcon(*skill);
}

void UISkillRemind::createIcon(const SkillLevRow& skill) {
    curSkillID = skill.id;
    skillType = skill.skill_type;
    skillItem = add(makeRemindButton(skill));
    const Player* const hero = the<SceneMgr>().getCurrentPlayer();
    skillItem->setY(AboveHero + (hero && hero->isMount() ? HigherOnHorse : 0));
    addCallBackToGUIButton(skillItem, [this](Widget&) { removeItem(true); });
    schel.start([this](double) { removeItem(false); }, RemindSeconds);
}

void UISkillRemind::removeItem(bool isTapped) {
    // A stopped timer means that the button's turn is over already: a second tap, or one just
    // after the timeout, must not lead on twice.
    if (!schel.isRunning()) return;
    schel.stop();
    // Put off to an action, because this runs inside the callback of the very button that `leadOn`
    // removes, or of the timer that it may start anew.
    runAction(act::call([this, isTapped] { leadOn(isTapped); }));
}

void UISkillRemind::leadOn(bool isTapped) {
    removeChild(std::exchange(skillItem, nullptr));
    // Erased before the next look at the queue, or `popupSkillItem` would find the same skill at
    // its head.
    the<CacheSkill>().getActiveSkillList()->erase(curSkillID);
    // A passive skill that was not tapped opens no screen, and the next in the queue follows
    // directly. Any other type opens the quick slots even when its time ran out.
    if (skillType == TYPE_PASSIVITY && !isTapped) return popupSkillItem();
    if (skillType == TYPE_PASSIVITY) {
        mLedTo = the<UIMgr>().open<UISkillInfo>(skillClassOf(curSkillID), SKILLQUICK_WAY::guide);
    } else {
        mLedTo = the<UIMgr>().open<UISkillQuickSet>(curSkillID, SKILLQUICK_WAY::guide);
    }
}

}  // namespace game
