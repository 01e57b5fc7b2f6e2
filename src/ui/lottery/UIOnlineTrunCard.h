#pragma once

#include <optional>

#include "src/ui/common/lists/RowList.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/lottery/CardBoard.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The lottery of six cards. Each turn wins what one of them hides; turns come with time or for
/// ingots. The server has chosen the prizes and keeps all counts. While this is closed, `Reminders`
/// knows the turns for the menu.
class UIOnlineTrunCard : public UIBase {
public:
    UIOnlineTrunCard() : UIBase("res/ui/UIOnlineTurnCard.json") {}

protected:
    void onEnter() override;
    void dealloc() override;

private:
    void listPrizes();
    void fetchBoard();
    void fetchTurns();
    void takeBoard(const engine::Value& board);
    void takeTurns(const engine::Value& board);
    void onTurnsTold(const NotifyEvent& told);
    void tellTurns(const engine::Value& answer);
    void showTurns(int turnsLeft);
    void turnCard(int index);
    void onTurned(int index, const engine::Value& answer);
    void askForNewCards();
    void refreshCards();
    void buyTurns(int times);

    std::optional<CardBoard> mBoard;
    std::optional<RowList> mPrizes;
    Countdown mUntilFreeTurn;
    int trunCardCount = 0;
    /// How often he has turned a card or bought turns here.
    int mChanges = 0;
    /// None while the board is asked for: what was free may cost something by now.
    std::optional<int> freeRefreshCount;
    /// From the tap until the card lies open.
    bool isTurnCarding = false;
};

}  // namespace game
