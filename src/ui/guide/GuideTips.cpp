/*
 * Carries out the tips that a guide step names in its table row: hiding buttons, flying skill
 * pictures to their buttons, and a banner that spells out a button sequence. Pictures and banner
 * are added to the step's overlay, while the hidden buttons belong to the fight controls and are
 * changed in place. Hiding comes first, and a picture that lands shows its button again. The
 * caller's `arrived` is called from the last landing.
 */
#include "src/ui/guide/GuideTips.h"

#include "engine/scene/Director.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/controls/UIController.h"

namespace game {

using namespace engine;

namespace {

constexpr int TipZ = 100;

// The controls that are no fight buttons, as tips name them.
constexpr int LeaveButton = -100;
constexpr int AutoFightButton = -101;
constexpr int CancelAutoButton = -102;

// Null when there are no fight buttons at the moment, so callers have to check.
Widget* fightButtonWith(int code) {
    const ControllerButton* buttons = the<UIMainMgr>().getFightButtons();
    return buttons ? buttons->getButton(code) : nullptr;
}

/// 0 is A, 1 is B, anything else C.
std::shared_ptr<Picture> makeButtonPicture(int number) {
    const std::string letter = number == 0 ? "A" : number == 1 ? "B" : "C";
    return createImage("res/icon/skill/skill_" + letter + "1.png");
}

// The three negative codes name controls that are withdrawn through `offer`; any other code is
// looked up among the fight buttons and skipped if there is none. Without a controller nothing
// happens.
void colseButton(const std::vector<int>& codes) {
    const UIController* controller = the<UIMainMgr>().getUIController();
    if (controller == nullptr) return;
    for (const int code : codes) {
        switch (code) {
            case LeaveButton: offer(*controller->backBtn, false); break;
            case AutoFightButton: offer(*controller->autoFightBtn, false); break;
            case CancelAutoButton: offer(*controller->cAutoFightBtn, false); break;
            default:
                if (Widget* button = fightButtonWith(code)) button->setVisible(false);
        }
    }
}

void guideButtonTips(const std::vector<int>& codes, Node& overlay,
                     const std::function<void()>& arrived) {
    constexpr float Spacing = 110;
    constexpr double FadeIn = 0.5;
    constexpr double Shown = 0.5;
    constexpr double Flight = 0.6;
    constexpr double Rest = 1;
    // Shared by the landings of all the pictures, which outlast this call. With three of them it
    // falls from 3 to 0, and the one that brings it to 0 calls `arrived`.
    const auto underWay = std::make_shared<std::size_t>(codes.size());
    // The row starts half its width left of the middle: three codes take 330, so the pictures are
    // placed at 165 and 55 left of it and 55 right of it.
    Point place{(Director::DesignSize.width - static_cast<float>(codes.size()) * Spacing) / 2,
                Director::DesignSize.height / 2};
    for (const int code : codes) {
        const int number = code == OPTIONTYPE::SKILL_A ? 0 : code == OPTIONTYPE::SKILL_B ? 1 : 2;
        Picture* const icon = overlay.add(makeButtonPicture(number), TipZ);
        icon->setPosition(place);
        place.x += Spacing;
        Widget* const button = fightButtonWith(code);
        if (button == nullptr) continue;
        // The picture gives way to the real button, which colseButton may have hidden when the
        // step began.
        const auto land = [icon, button, underWay, arrived] {
            icon->setVisible(false);
            button->setVisible(true);
            if (--*underWay == 0) arrived();
        };
        icon->setOpacity(0);
        // From invisible to landed takes 0.5 + 0.5 + 0.6 + 1 = 2.6 seconds. The target is worked
        // out now, in world coordinates, as the button has another parent than the picture.
        icon->runAction(
            act::sequence(act::fadeIn(FadeIn), act::wait(Shown),
                          act::moveTo(Flight, button->parent()->toWorld(button->position())),
                          act::wait(Rest), act::call(land)));
    }
}

std::vector<std::shared_ptr<Widget>> wordsFor(const GuideSkill& skill) {
    constexpr float FontSize = 28;
    constexpr Size IconSize{52, 52};
    std::vector<std::shared_ptr<Widget>> line{createLabel("按顺序按", FontSize, colors::White)};
    const auto addIcon = [&](const std::shared_ptr<Picture>& icon) {
        icon->setContentSize(IconSize);
        line.push_back(icon);
    };
    for (const int button : skill.buttons) {
        // The opening words are already in the line, so its size is 1 at the first button and no
        // separator goes before it. Two buttons give words, picture, separator, picture, words and
        // the skill's own picture.
        if (line.size() > 1) line.push_back(createLabel("》", FontSize, colors::White));
        addIcon(makeButtonPicture(button));
    }
    line.push_back(createLabel(",可释放技能", FontSize, colors::White));
    addIcon(createImage("res/icon/skill/" + skill.icon + "_1.png"));
    return line;
}

void guideSkillTips(const GuideTip& tip, Node& overlay) {
    // Between the bars and the buttons of a fight; in a town, below the rewards that fly by and the
    // number of the new power.
    constexpr Point PlaceInFight{686, 592};
    constexpr Point PlaceInTown{568, 262};
    // The skills are keyed by the profession's number written as text. A profession without an
    // entry gets no banner at all.
    const auto skill = tip.skills.find(std::to_string(the<DTRole>().profession));
    if (skill == tip.skills.end()) return;
    Picture* const banner = overlay.add(createImage("res/ui/GenericUI/G_guide_d.png"), TipZ);
    banner->setPosition(the<UIMainMgr>().getFightButtons() ? PlaceInFight : PlaceInTown);

    const auto line = wordsFor(skill->second);
    // Starts half the line's width left of the banner's middle: in a banner 600 wide, pieces of
    // 400 together begin at 100 and end at 500.
    float x = banner->contentSize().width / 2;
    for (const auto& piece : line) x -= piece->contentSize().width / 2;
    for (const auto& piece : line) {
        // Anchored at the left edge, so that x is where a piece begins and adding its width gives
        // the start of the next.
        piece->setAnchor({0, 0.5f});
        piece->setPosition({x, banner->contentSize().height / 2});
        x += piece->contentSize().width;
        banner->addChild(piece);
    }
}

}  // namespace

// Also called on its own, without an overlay, so it does only the hiding and leaves the other tips
// alone.
void hideGuidedButtons(const NewGuideRow& step) {
    for (const GuideTip& tip : step.uiTips) {
        if (tip.name == "colseButton") colseButton(tip.codes);
    }
}

void runGuideTips(const NewGuideRow& step, Node& overlay, std::function<void()> arrived) {
    hideGuidedButtons(step);
    for (const GuideTip& tip : step.uiTips) {
        if (tip.name == "guideButtonTips") guideButtonTips(tip.codes, overlay, arrived);
        if (tip.name == "guideSkillTips") guideSkillTips(tip, overlay);
    }
}

}  // namespace game
