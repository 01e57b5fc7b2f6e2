/*
 * Darkens the screen for one guide step, leaves a hole over the target and puts a figure and texts
 * on top. The constructor works out the hole first, because the shade, the frame, the pointer and
 * the touch test all read it. A touch handler is added just when a `tapped` callback was given;
 * from then on every event goes through onTouch, which decides anew whether the controls below may
 * have it.
 */
#include "src/ui/guide/UINewGuide.h"

#include <algorithm>

#include "engine/draw/ClipBox.h"
#include "engine/draw/ColorBox.h"
#include "engine/scene/Director.h"
#include "src/base/NodeHelpers.h"
#include "src/base/global.h"
#include "src/state/quests/CacheTask.h"
#include "src/tables/Tables.h"
#include "src/ui/quests/UITask.h"
#include "src/ui/smithy/UISmithy.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/story/NewGuideEffect.h"

namespace game {

using namespace engine;

namespace {

// Higher than the hole's frame, which is added at 1, so that the frame cannot cover the figure or
// the texts.
constexpr int AboveShade = 2;

/// Such a banner fills the hole, and a tap on it is for nobody who stands behind it in town.
bool showsSkill(const NewGuideRow& step) {
    return std::ranges::count(step.uiTips, "guideSkillTips", &GuideTip::name) > 0;
}

/// What is left of it inside its frame.
Rect insideOf(const Rect& hole) {
    // A hole of 100 by 60 leaves 76 by 36. One narrower than 24 gets a negative width, which
    // holeAt tests for.
    constexpr float Frame = UINewGuide::FrameWidth;
    return {hole.x + Frame, hole.y + Frame, hole.width - 2 * Frame, hole.height - 2 * Frame};
}

/// The whole screen for a step that only a tap in it ends, if no finger could find it.
Rect holeAt(Point corner, const NewGuideRow& step, bool isToBeTapped) {
    const Rect screen{0, 0, Director::DesignSize.width, Director::DesignSize.height};
    const Rect hole{corner.x, corner.y, static_cast<float>(step.operateW),
                    static_cast<float>(step.operateH)};
    const Rect inside = insideOf(hole);
    // A hole 20 wide has -4 left inside its frame, so a step that waits for a tap gets the whole
    // screen instead. Without a callback the hole stays as the table has it, even if empty.
    const bool canBeTapped = inside.width > 0 && inside.height > 0 && inside.overlaps(screen);
    return canBeTapped || !isToBeTapped ? hole : screen;
}

}  // namespace

// `guideData` is a reference, so the row must outlive the overlay. `hole` is declared before
// `mTapped` and so still sees `tapped` before it is moved from.
UINewGuide::UINewGuide(const NewGuideRow& step, std::function<void()> tapped)
    : guideData(step),
      hole(holeAt(getTargetPos(step), step, tapped != nullptr)),
      mTapped(std::move(tapped)) {
    setContentSize(Director::DesignSize);
    addShade();
    addPointer();
    addTexts();
    if (mTapped) {
        myListener =
            the<Touches>().add(this, [this](const Touch& touch) { return onTouch(touch); });
    }
}

Rect UINewGuide::litPlace() const {
    return mTapped && showsSkill(guideData) ? Rect() : hole;
}

Point UINewGuide::getTargetPos(const NewGuideRow& step) {
    constexpr int DailyQuestStep = 600002;
    constexpr int BestPieceStep = 300003;
    if (step.isSpecialDeal) {
        // The target of these steps lies on a live screen, so its place is asked for there. If the
        // quest screen is not open, the table's place below serves instead.
        if (step.id == BestPieceStep) return UISmithy::getTheBestChoose();
        auto* quests = the<UIMgr>().get<UITask>();
        if (step.id == DailyQuestStep && quests) return quests->getTaskPosByType(TASK_TYEP_DAILY);
    }
    return {static_cast<float>(step.operateX), static_cast<float>(step.operateY)};
}

void UINewGuide::addShade() {
    ClipBox* const around = add(make<ClipBox>(Director::DesignSize));
    // Inverted, the box draws its content outside the hole.
    around->setInverted(true);
    around->setHole(hole);
    // In a fight, whoever strikes already is done with it before it darkens.
    constexpr double StillBright = 1, Darkening = 0.4;
    // Without a callback the shade starts clear and is full after 1.4 seconds. With one it starts
    // at its final opacity, so the same fade changes nothing.
    const int opacityAtFirst = mTapped ? ShadeOpacity : 0;
    around->add(make<ColorBox>(Color{0, 0, 0}, opacityAtFirst, Director::DesignSize))
        ->runAction(act::sequence(act::wait(StillBright), act::fadeTo(Darkening, ShadeOpacity)));
    // The fallback hole of holeAt is as wide as the screen and gets no frame.
    if (hole.width >= Director::DesignSize.width) return;

    Picture* const frame = add(createImage("res/ui/GenericUI/com_frame.png"), 1);
    const Size drawn = frame->contentSize();
    // Only the pixel in the middle is stretched, so the corners keep their size whatever the hole
    // measures.
    frame->setNineSlice({drawn.width / 2, drawn.height / 2, 1, 1});
    frame->setContentSize({hole.width, hole.height});
    frame->setAnchor({0, 0});
    frame->setPosition({hole.x, hole.y});
}

void UINewGuide::addPointer() {
    if (!guideData.uiGuideEffect) return;
    const GuideArrow& arrow = *guideData.uiGuideEffect;
    const Point middle{hole.x + hole.width / 2, hole.y + hole.height / 2};
    // A special step's target is found at run time, so the figure follows the hole; the label
    // keeps its place from the table.
    add(makeGuideFigure(arrow.effect, arrow.turns), AboveShade)
        ->setPosition(guideData.isSpecialDeal ? middle : arrow.position);
    if (arrow.label.empty() || arrow.labelPosition == Point()) return;
    addChild(makeGuideLabel(arrow.label, arrow.labelPosition), AboveShade);
}

void UINewGuide::addTexts() {
    constexpr float FontSize = 26;
    constexpr double ReadingSeconds = 5;
    using EndsBy = GuideEnd::KindIs;
    const int end = guideData.endGuideCondition.kind;
    const bool isForWholeFight = end == EndsBy::cleared || end == EndsBy::never;
    for (const GuideText& tip : guideData.centerTextTips) {
        Text* const label = add(createLabel(tip.text, FontSize, colors::White), AboveShade);
        label->setOutline(3);
        label->setPosition(tip.position);
        // In these steps the texts are gone after 5.5 seconds while the shade stays. In others
        // they last as long as the overlay.
        if (isForWholeFight) {
            label->runAction(act::sequence(act::wait(ReadingSeconds), act::fadeOut(0.5)));
        }
    }
}

bool UINewGuide::onTouch(const Touch& touch) {
    const Rect inside = insideOf(hole);
    // Both ends count: a finger that slid into the hole or out of it has not tapped it.
    const bool isInside = inside.contains(touch.start) && inside.contains(touch.place);
    // Set anew for each event: a press and its release in the hole reach the control below, but
    // moves do not, so nothing there can be dragged.
    myListener->swallows = !isInside || touch.phase == TouchPhase::Moved || showsSkill(guideData);
    if (isInside && touch.phase == TouchPhase::Ended) mTapped();
    return true;
}

}  // namespace game
