#pragma once

#include "engine/scene/Scheduler.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The contest of the guilds: how far it is, the bracket of eight, and one button that signs up,
/// enters the fight or claims the prize. It asks again whenever the server's clock passes a whole
/// minute, until the contest is over.
class UISActivity3 : public UIBase {
public:
    UISActivity3() : UIBase("res/ui/UIBloodFight.json") {}

protected:
    void onEnter() override;

private:
    using Answered = std::function<void(const engine::Value& payload)>;
    /// A refusal is told to the player and changes nothing.
    void request(int message, Answered answered);
    void reqInfo();
    void tick();

    void show(const engine::Value& bracket);
    void showProgress(int stage);
    void showAction(const std::string& title, std::function<void()> action);
    void showNames();
    void clearBracket();
    void drawBracket(const engine::Value& bracket);
    /// Lights the slot's way out of that stage, or puts it out.
    void lightSegment(int slot, int stage, bool isLit);

    void getJoinList();
    void joinFight();
    void getGetGift();

    int mStatus = 0;
    bool mCanGetTax = false;
    /// None until the list of those who have has come.
    std::optional<bool> mHasSignedUp;
    /// The server's, in seconds.
    double mClock = 0;
    double mClockSetAt = 0;
    engine::Timer mTicks;
};

}  // namespace game
