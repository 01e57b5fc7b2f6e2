#pragma once

#include "engine/scene/Scheduler.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The hero has fallen: he may pay to get up where he lies, or go back to town. When the countdown
/// runs out it decides for him: back to town, but at a world boss up again. It also ends when he
/// stands, or with the fight, so that he sees the result, keeps his share and pays for nothing. In
/// a first fight, which comes only once, it waits for him, and he can only get up.
class UIResurgence : public UIBase {
public:
    /// {can_resurgence, cost_money}
    explicit UIResurgence(const engine::Value& offer);

    /// From 100000 on in ten thousands.
    static std::string getNeedMoneyText(std::int64_t price);

protected:
    void onEnter() override;

private:
    void onRoleChanged();
    void initAllowResurgenceUI();
    void initNotAllowResurgenceUI();
    void setShadowedText(const std::string& name, const std::string& text);
    void showButtons();
    void showAlone(const std::string& name);
    void startReciprocal();
    void tick();
    void onSurgenceBtnClicked();
    void backToTown();

    const bool isAllowResurgence;
    const std::int64_t needCoinNum;
    const bool mIsWorldBoss;
    const bool mIsFirstFight;
    int curReciprocalNumIndex = 0;
    engine::Timer reciprocalScheduleEntry;
};

}  // namespace game
