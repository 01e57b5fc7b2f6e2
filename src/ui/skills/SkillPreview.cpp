/*
 * Plays the parts of a skill on a scaled stage, one after another, with a row of keys that follows
 * along. `selectSkillPlayinfo` stores the part ids and key letters, and `playSkillAnimation`
 * resets the stage, borrows the figures and starts part 0. From there each `SkillEnded` event of
 * the model moves `mPart` on, until the parts run out and a delayed action takes the model home.
 */
#include "src/ui/skills/SkillPreview.h"

#include "src/base/NodeHelpers.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/motion/PreviewStage.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/resources/SceneResources.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/role/Player.h"

namespace game {

using namespace engine;

namespace {

/// So that a leap and a thrown blade stay in sight.
constexpr float StageScale = 0.72f;
constexpr double RestAfterSkill = 1;
// By this tag `setRoleRestore` stops a pending walk home, which would otherwise break into a skill
// begun during the wait.
constexpr std::int64_t RestTag = 1;

}  // namespace

SkillPreview::SkillPreview(const Node* root) : mKeyRow(*partOf(root, "play_skill_combine")) {
    Widget* const roleLayer = partOf(root, "panel_role");
    const Size size = roleLayer->contentSize();
    const Point home = partOf(root, "role_position")->position();
    // The layout's measures are divided by the scale that the stage then applies: an x of 360
    // becomes 500 in the stage, and 500 × 0.72 is 360 again.
    mHome = {home.x / StageScale, home.y / StageScale};
    mStage =
        roleLayer->add(make<PreviewStage>(Size{size.width / StageScale, size.height / StageScale}));
    mStage->setScale(StageScale);
    mStage->runAction(act::call(whileAlive(this, [this] { createRole(); })));
    the<NotifyMgr>().reg(fight::SkillEnded, callback<&SkillPreview::skillEndCallBack>(this));
}

void SkillPreview::createRole() {
    const CreateRoleRow* hero = the<Tables>().TB_createRole.find(the<DTRole>().profession);
    if (hero == nullptr) return;
    mFigures.borrow({hero->armatureFight}, [this, figure = hero->armatureFight] {
        mRole = mStage->addModel(figure, mHome);
    });
}

void SkillPreview::selectSkillPlayinfo(const SkilldataRow* skill) {
    skillCombineIds = skill ? skill->Section : std::vector<std::string>();
    skillCombineImgs = skill ? skill->skillKey : "";
    mKeyRow.removeAllChildren();
    const float width = COMBINEWIDTH * static_cast<float>(skillCombineImgs.size());
    // Half of the width that the keys leave free goes before the first one, which centres the row.
    float x = (mKeyRow.contentSize().width - width) / 2;
    for (const char key : skillCombineImgs) {
        mKeyRow.addChild(createSkillCombineImg(key, KeyLook::AtRest, x));
        x += COMBINEWIDTH;
    }
}

void SkillPreview::playSkillAnimation(const SkillLevRow& skill) {
    // A second tap on the skill that is being cast does not start it over.
    if (!mRole || (mRole->state == ROLESTATE_SKILL && mRole->skillId == skill.skillDataID)) return;
    // Comes before the check of the type, so that a skill with nothing to play still ends the one
    // before it.
    setRoleRestore();
    if (skill.skill_type != TYPE_INITIATIVE || skillCombineIds.empty()) return;
    the<SoundMgr>().stopAllSoundByEntity(mRole->entityId);
    const auto figures = SceneResources::ofSkillPreview(mRole->armatureId(), skillCombineIds);
    // If skill A is asked for at turn 5 and B at turn 6, the load for A finds 5 against 6 and does
    // nothing.
    mFigures.borrow(figures, [this, turn = mTurn] {
        if (turn != mTurn) return;
        mPart = 0;
        playPart();
    });
}

// Needs `mRole`, and an `mPart` below the number of part ids.
void SkillPreview::playPart() {
    showKey(KeyLook::Lit);
    mRole->skillActionSpecialInstance.enterToSkill(skillCombineIds[*mPart]);
}

void SkillPreview::skillEndCallBack(const NotifyEvent& event) {
    // An end that is reported during a reset finds `mPart` already empty and is ignored, as is
    // that of another entity.
    if (!mPart || !mRole || event.data["entityId"].text() != mRole->entityId) return;
    showKey(KeyLook::Done);
    // With three parts the count goes to 1 and 2, which play, and then to 3, which ends the skill.
    if (++*mPart < skillCombineIds.size()) return playPart();
    mPart.reset();
    const auto goHome = whileAlive(this, [this] { setRoleRestore(); });
    mStage->runAction(act::sequence(act::wait(RestAfterSkill), act::call(goHome)), RestTag);
}

void SkillPreview::showKey(KeyLook look) {
    // A skill may have more parts than keys; the surplus ones play without a key.
    if (*mPart >= skillCombineImgs.size()) return;
    setKeyLook(static_cast<Picture&>(*mKeyRow.children()[*mPart]), skillCombineImgs[*mPart], look);
}

void SkillPreview::setRoleRestore() {
    if (!mRole) return;
    // Both are settled before the model is touched, so that neither a late load nor a late end can
    // carry the old skill on.
    ++mTurn;
    mPart.reset();
    mStage->stopAction(RestTag);
    removeSkillcomPonents();
    // The table of states lets a skill end in standing only unforced.
    if (!mRole->stateEventInstance.turnTo(ROLESTATE_STAND, true)) mRole->turnTo(ROLESTATE_STAND);
    mRole->setPosition(mHome);
    mRole->display().setY(0);
    mRole->setDirection(1);
    mRole->fixDirection(ELEMENTDIRE::RIGHT);
}

void SkillPreview::removeSkillcomPonents() {
    for (const Element* element : mStage->getElements()) {
        if (element->entityType == ENTITYTYPE::FLYPROP) mStage->removeEntity(element->entityId);
    }
}

}  // namespace game
