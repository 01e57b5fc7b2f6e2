/*
 * Ties the controls of the settings screen to PlayerSettings. A switch writes its setting and
 * saves at once, while the slider only notes its number in curPlayerNum. The back button applies
 * that number, then saves, then closes; saving earlier would miss it.
 */
#include "src/ui/settings/UISetting.h"

#include "src/base/PlayerSettings.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int MostPlayersShown = 20;

void switchSound(bool isOn) {
    if (!isOn) the<SoundMgr>().StopAllSoundByEffect();
}

void switchMusic(bool isOn) {
    // Switching off has stopped the music, so switching on must start that of the present scene.
    if (isOn) return the<SoundMgr>().PlayerSoundByMapId(the<SceneMgr>().getSceneId());
    the<SoundMgr>().StopAllSound();
}

}  // namespace

void UISetting::onEnter() {
    UIBase::onEnter();
    PlayerSettings& settings = the<PlayerSettings>();
    wireSwitch("CBSound", settings.isOpenSound, switchSound);
    wireSwitch("CBMusic", settings.isOpenMusic, switchMusic);
    wireSwitch("CBRoll", settings.isOpenRollShow);
    wireSlider();
    whenTapped("BtnGM", [] { the<UIMgr>().openByType("UIHelp"); });
    whenTapped("BtnLoginAgain", [] {
        the<PlayerSettings>().save();
        the<UIMgr>().openLoginAgain(false);
    });
    whenTapped("BtnBack", [this] {
        updatePlayerShow();
        the<PlayerSettings>().save();
        close();
    });
}

// `setting` is kept by reference for as long as the box can be ticked, so it has to be a field of
// PlayerSettings and not a local copy. It is written before `then` runs, which may thus rely on
// the new value.
void UISetting::wireSwitch(const char* name, bool& setting, void (*then)(bool)) {
    auto* box = widget<CheckBox>(name);
    box->setSelected(setting);
    whenTicked(*box, [&setting, then](bool isOn) {
        setting = isOn;
        the<PlayerSettings>().save();
        if (then != nullptr) then(isOn);
    });
}

void UISetting::wireSlider() {
    const int shown = the<PlayerSettings>().lastScreenPlayerNum;
    setText(root, "LabelPlayer", shown);
    auto* slider = widget<Slider>("SliderPlayer");
    slider->setPercent(percentOf(shown, MostPlayersShown));
    slider->setChangeListener([this](float percent) {
        // The fraction is cut off: 60 percent gives 12 players, 59 percent gives 11.8 and so 11.
        curPlayerNum = static_cast<int>(MostPlayersShown * percent / 100);
        setText(root, "LabelPlayer", *curPlayerNum);
    });
}

void UISetting::updatePlayerShow() const {
    PlayerSettings& settings = the<PlayerSettings>();
    // If the slider was not moved, the last number is kept and the difference below is 0. Going
    // from 15 to 10 passes 5, so the last number may be overwritten only afterwards.
    settings.screenPlayerNum = curPlayerNum.value_or(settings.lastScreenPlayerNum);
    the<SceneMgr>().removeOtherPlayers(settings.lastScreenPlayerNum - settings.screenPlayerNum);
    settings.lastScreenPlayerNum = settings.screenPlayerNum;
}

}  // namespace game
