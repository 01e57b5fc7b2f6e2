/*
 * Shows the running count of hits and lets it be spent. The count itself lives in DTRole; a hit
 * and a spending both end in showCount(), which stores the new number, starts its time anew and
 * replays the animations.
 */
#include "src/ui/hud/fight/UICombo.h"

#include "src/state/role/DTRole.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/SceneGuide.h"

namespace game {

using namespace engine;

namespace {

constexpr double ComboSeconds = 3;
constexpr double ComboFadeSeconds = 0.3;

Color colorOfCombo(int count) {
    if (count >= 200) return {255, 97, 0};
    if (count >= 100) return colors::Red;
    return count >= 50 ? Color{255, 128, 128} : colors::White;
}

/// Ends what it was doing, and begins this from there.
void restartAt(Node& node, Point place, int opacity, ActionPtr action) {
    // A stopped action leaves the node half moved or half faded, so place and opacity are set
    // afresh before the next one runs.
    node.stopAllActions();
    node.setVisible(true);
    node.setPosition(place);
    node.setOpacity(opacity);
    node.runAction(std::move(action));
}

}  // namespace

UICombo::UICombo()
    : HudPanel("res/ui/UIComboNum/UIComboNum.json"),
      comboNum(widget<DigitLabel>("comboNum")),
      comboChinese(widget("comboChinese")),
      blackBase(widget("blackBase")),
      comboNumPos(comboNum->position()),
      comboChinesePos(comboChinese->position()),
      blackBasePos(blackBase->position()),
      useComboNum(widget<DigitLabel>("useComboNum")) {
    the<DTRole>().reSetHitCombo();
    root->setCascading(true);
    root->setVisible(false);
}

void UICombo::onPlayerHit() {
    showCount(the<DTRole>().mHitCombo + 1);
    the<SceneGuide>().ultimateGuideFunc(the<SceneMgr>().getSceneId(), the<DTRole>().mHitCombo);
}

void UICombo::useComboCount(int count) {
    const int held = the<DTRole>().mHitCombo;
    // Asking for more than is held changes nothing. Spending 30 of 30 goes through and shows a
    // count of 0.
    if (held < count) return;
    showSpent(count);
    showCount(held - count);
}

void UICombo::showCount(int count) {
    the<DTRole>().setHitCombo(count);
    // Restarting the root also cancels the reset that was pending, so the count lapses 3 seconds
    // after its last change. The reset comes before the fade, not after it.
    restartAt(
        *root, root->position(), 255,
        act::sequence(act::wait(ComboSeconds), act::call([] { the<DTRole>().reSetHitCombo(); }),
                      act::fadeOut(ComboFadeSeconds), act::hide()));

    comboNum->setText(std::to_string(count));
    comboNum->setColor(colorOfCombo(count));
    // Offsets start from the place remembered from the layout, not the current one, so quick hits
    // cannot make the number drift.
    restartAt(*comboNum, comboNumPos + Point{0, 5}, 255,
              act::easeBounceOut(act::moveTo(0.05, comboNumPos)));
    restartAt(*blackBase, blackBasePos + Point{100, 20}, 0,
              act::together(act::moveTo(0.1, blackBasePos), act::fadeIn(0.08)));
    restartAt(*comboChinese, comboChinesePos, 255,
              act::sequence(act::hide(), act::wait(0.04), act::show(), act::moveBy(0.04, {-5, -5}),
                            act::easeBounceOut(act::moveTo(0.05, comboChinesePos))));
}

void UICombo::showSpent(int count) {
    useComboNum->setText("-" + std::to_string(count));
    // Starts 30 to the right of the count's own place and sinks 70 within a second while it fades.
    restartAt(*useComboNum, comboNumPos + Point{30, 0}, 255,
              act::sequence(act::together(act::moveBy(1, {0, -70}), act::fadeOut(1)), act::hide()));
}

}  // namespace game
