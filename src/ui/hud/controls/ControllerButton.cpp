/*
 * Shows the three fight buttons and the skill row, and remembers the latest press. A touch or an
 * outside call reaches buttonCallback, which stores the press with its time and nudges the hero;
 * getOptions hands it out while it is fresh. showSkills rebuilds everything but the buttons and
 * fills mSeats, the places on which sweeps and energy shades are laid, and mBars. Cooldown, energy
 * and barring each have a shade of their own, so one can end while another stays.
 */
#include "src/ui/hud/controls/ControllerButton.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/draw/ProgressPicture.h"
#include "engine/draw/Sprite.h"
#include "src/base/NodeHelpers.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/tables/Tables.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/SceneGuide.h"

namespace game {

using namespace engine;

namespace {

constexpr int ShownSeats = 9;
constexpr float SeatScale = 0.5f;
constexpr const char* ShadePicture = "res/icon/skill/cd.png";

/// The dash, which button C casts by itself.
std::string dashOf(int profession) {
    return profession == 1 ? "1031" : profession == 2 ? "2031" : "";
}

}  // namespace

ControllerButton::ControllerButton(Widget& btnLayer, std::function<bool()> isActive)
    : mLayer(btnLayer), mIsActive(std::move(isActive)) {
    setPosition(btnLayer.position());
    // Buttons are made once, here; seatOfButton later finds them by tag and relies on their being
    // there.
    addButton(OPTIONTYPE::SKILL_A, "A");
    addButton(OPTIONTYPE::SKILL_B, "B");
    addButton(OPTIONTYPE::SKILL_C, "C");
}

void ControllerButton::showSkills() {
    // Works on a copy of the list, since removing a child changes the original. The buttons must
    // have tags other than 0 to outlive this.
    for (const std::shared_ptr<Node>& part : std::vector(children())) {
        if (part->tag() == 0) part->removeFromParent();
    }
    // Bars and energy shades are held by plain pointers to nodes just removed, so both lists are
    // emptied before anything uses them.
    mBars.clear();
    mSeats.clear();
    mSeats.emplace(dashOf(the<DTRole>().profession), seatOfButton(OPTIONTYPE::SKILL_C));
    addSkills();
    addBar(seatOfButton(OPTIONTYPE::SKILL_A));
    addBar(seatOfButton(OPTIONTYPE::SKILL_B));
    // Button C gets its bar here, through the seat of the dash; A and B have no seat in mSeats and
    // got theirs above.
    for (const auto& [skillId, seat] : mSeats) addBar(seat);

    const Player* hero = the<SceneMgr>().getCurrentPlayer();
    if (hero == nullptr) return;
    showSkillsBarred(hero->isKeptFromSkills());
    // The old shades went with the old row, so energy and running cooldowns are laid on again from
    // the hero's present state.
    if (hero->energyEventInstance) showEnergy(hero->energyEventInstance->getCurrentEnergy());
    for (auto& [skillId, seat] : mSeats) {
        const double rest = hero->skillCDInstance.getCD(skillId);
        if (rest > 0) addSweep(skillId, seat, rest);
    }
}

void ControllerButton::addButton(int tag, const std::string& letter) {
    const std::string picture = "res/icon/skill/skill_" + letter;
    Button* button = add(make<Button>(picture + "1.png", picture + "2.png", picture + "2.png"));
    button->setName("button" + letter);
    button->setTag(tag);
    button->setPosition(partOf(&mLayer, "skill_" + letter)->position());
    button->setTouchEnabled(true);
    button->setTouchListener([this, tag](Widget&, TouchPhase phase) {
        // The isActive test applies to touches only; whoever calls buttonCallback directly decides
        // for himself.
        if (phase == TouchPhase::Began && mIsActive()) buttonCallback(tag);
    });
}

ControllerButton::Seat ControllerButton::seatOfButton(int tag) const {
    const Node* const button = childByTag(tag);
    return {button->position(), button->contentSize().width};
}

void ControllerButton::addSkills() {
    const std::vector<std::string>& skills = the<CacheSkillQuickSet>().getNormalSkill();
    const int count = std::min(static_cast<int>(skills.size()), ShownSeats);
    // Centres the row on seat 5. Four skills give 5 - 1 = 4 and fill seats 4 to 7; nine give 5 - 4
    // = 1. More than nine are cut off.
    const int firstSeat = (ShownSeats + 1) / 2 - (count - 1) / 2;
    for (int seat = 1; seat <= ShownSeats; ++seat) {
        // These texts belong to the layout and survive a rebuild, so keys of a longer earlier row
        // would remain.
        partOf<Text>(&mLayer, "desc" + std::to_string(seat))->setText("");
    }
    for (int i = 0; i < count; ++i) {
        const std::string seat = std::to_string(firstSeat + i);
        const SkilldataRow* skill = the<Tables>().TB_skilldata.find(skills[i]);
        const bool hasIcon = skill && !skill->skillIcon.empty();
        partOf<Text>(&mLayer, "desc" + seat)->setText(skill ? skill->skillKey : "");
        Node* icon =
            add(make<Sprite>(hasIcon ? skill->skillIcon + "_1.png" : "res/icon/skill/null.png"));
        Node* frame = add(make<Sprite>("res/ui/GenericUI/com_skill_frame.png"), 1);
        for (Node* part : {icon, frame}) {
            part->setPosition(partOf(&mLayer, "show" + seat)->position());
            part->setScale(SeatScale);
        }
        // An unknown skill gets the empty picture but no seat, so nothing ever shades it.
        if (skill) {
            mSeats.emplace(skills[i],
                           Seat{icon->position(), icon->contentSize().width * SeatScale});
        }
    }
}

void ControllerButton::buttonCallback(int tag) {
    // The guide hears of every press, even one that the checks below turn away.
    the<SceneGuide>().clickFightingFunc(tag);
    const MapScene* map = the<SceneMgr>().getMap();
    if (map == nullptr || map->ectypeResult) return;
    // Stored before the hero is called, so that a combo which asks for the press at once finds
    // this one.
    optionList = tag;
    mPressedAt = the<Clock>().processClock();
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    if (hero != nullptr) hero->skillOptionInstance.turnToSkillWithOptionList();
}

std::optional<int> ControllerButton::getOptions(double seconds) const {
    // Reading does not use the press up; removeOptions does. A press at 10.0 asked for with 0.5 is
    // found at 10.4 and not at 10.6.
    return the<Clock>().processClock() - mPressedAt <= seconds ? optionList : std::nullopt;
}

Widget* ControllerButton::getButton(int tag) const {
    // Gives null both for an unknown tag and for a child that is not a Button.
    return dynamic_cast<Button*>(childByTag(tag));
}

void ControllerButton::showSkillButtonCD(const std::string& skillId, double seconds) {
    // The dash may be on button C and in the row, so each seat of the skill gets its sweep.
    for (auto [found, end] = mSeats.equal_range(skillId); found != end; ++found) {
        addSweep(skillId, found->second, seconds);
    }
    the<SceneGuide>().endGuideSkillTips(skillId);
}

void ControllerButton::addSweep(const std::string& skillId, Seat& seat, double seconds) {
    // A sweep removes itself when it has run out, which is why the seat holds it weakly and has to
    // ask first.
    if (seat.sweep) seat.sweep->removeFromParent();
    const auto sweep = make<ProgressPicture>(ShadePicture, ProgressPicture::Kind::Radial);
    sweep->setName("sweep" + skillId);
    cover(seat, sweep);
    sweep->runAction(act::sequence(act::progressTo(seconds, 0), act::removeSelf()));
    seat.sweep = sweep.get();
}

void ControllerButton::showEnergy(double energy) {
    for (auto& [skillId, seat] : mSeats) {
        const SkilldataRow* skill = the<Tables>().TB_skilldata.find(skillId);
        if (skill == nullptr || !skill->skillConsume) continue;
        // Made at the first need and then only shown or hidden; it stays until showSkills rebuilds
        // the row.
        if (seat.energyShade == nullptr) {
            const auto shade = make<Sprite>(ShadePicture);
            shade->setName("shade" + skillId);
            cover(seat, shade);
            seat.energyShade = shade.get();
        }
        // A skill that costs exactly what is left can be used: cost 30 with energy 30 is not
        // shaded.
        seat.energyShade->setVisible(skill->skillConsume->amount > energy);
    }
}

void ControllerButton::addBar(const Seat& seat) {
    const auto bar = make<Sprite>(ShadePicture);
    bar->setVisible(false);
    cover(seat, bar);
    mBars.push_back(bar.get());
}

void ControllerButton::showSkillsBarred(bool areBarred) {
    for (Node* bar : mBars) bar->setVisible(areBarred);
}

void ControllerButton::cover(const Seat& seat, std::shared_ptr<Node> shade) {
    shade->setAnchor({0.5f, 0.5f});
    shade->setPosition(seat.place);
    // Fits the shade to the seat: a picture 100 wide on a seat of 50 is scaled by 0.5. The lower
    // bound of 1 avoids a division by zero for a picture without width.
    shade->setScale(seat.width / std::max(shade->contentSize().width, 1.0f));
    addChild(std::move(shade), 1);
}

}  // namespace game
