/*
 * Shows the helper with the number of rewards from Reminders, and opens UIEveryDayTask when she is
 * touched.
 */
#include "src/ui/hud/town/UIHelperSprite.h"

#include "src/state/service/Reminders.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

UIHelperSprite::UIHelperSprite() : HudPanel("res/ui/UIHelperSprite.json") {
    // Without a figure the panel still works: the number and the mark are set before showNumber
    // asks for her.
    if (auto figure = createArmature("13030089")) {
        helperArmature = widget("pointHelperQues")->add(std::move(figure));
        helperArmature->setScaleX(-1);  // she looks into the scene
    }
    addCallBackToGUIButton(widget("TouchBodyLayer"),
                           [](Widget&) { the<UIMgr>().openByType("UIEveryDayTask"); });
    the<NotifyMgr>().reg(Reminders::GOALS_CHANGED, callback<&UIHelperSprite::showNumber>(this));
    showNumber();
}

void UIHelperSprite::showNumber() {
    const int number = the<Reminders>().rewardNumber;
    setText(root, "RewardNumber", number);
    widget("RewardMark")->setVisible(number > 0);
    if (helperArmature == nullptr) return;
    helperArmature->play(0);
    // Comes after play and holds her at the first frame, so she moves just while there is a
    // reward.
    if (number == 0) helperArmature->standAtFrame(0);
}

}  // namespace game
