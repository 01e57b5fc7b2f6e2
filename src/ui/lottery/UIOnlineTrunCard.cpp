#include "src/ui/lottery/UIOnlineTrunCard.h"

#include "engine/input/Touches.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/state/service/Reminders.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int freeRefreshCountMax = 3;
/// In ingots.
constexpr int TurnPrice = 10;
constexpr int RefreshPrice = 10;
constexpr double CardTipSeconds = 1.5;

void tellSpent(const std::string& success, int ingots) {
    the<Tips>().showRoleTips({{success}, {std::to_string(ingots) + "元宝", colors::Yellow}},
                             CardTipSeconds);
}

/// Nobody reads any while what is returned is kept.
std::shared_ptr<void> hideNotices() {
    const GameScene* scene = the<SceneMgr>().getScene();
    if (scene == nullptr || !scene->tipsLayer) return nullptr;
    scene->tipsLayer->setVisible(false);
    return {nullptr, [notices = scene->tipsLayer](std::nullptr_t) {
                if (notices) notices->setVisible(true);
            }};
}

}  // namespace

void UIOnlineTrunCard::onEnter() {
    UIBase::onEnter();
    UIBagMoney::addTo(*this);
    whenTapped("back_btn", [this] { close(); });
    whenTapped("refresh_btn", [this] { askForNewCards(); });
    whenTapped("count_add_btn", [this] {
        chooseCount(
            this, std::nullopt, [this](int times) { buyTurns(times); },
            UIUpDown::PriceLine{"翻牌次数", TurnPrice});
    });
    setText(root, "free_refresh_count_max", freeRefreshCountMax);
    listPrizes();
    mBoard.emplace(*root, [this](int index) { turnCard(index); });
    the<NotifyMgr>().reg(Reminders::CARDS_CHANGED, callback<&UIOnlineTrunCard::onTurnsTold>(this));
    fetchBoard();
}

void UIOnlineTrunCard::dealloc() {
    the<Reminders>().trunCardCount.reset();
}

void UIOnlineTrunCard::listPrizes() {
    mPrizes.emplace(*widget<ListView>("listView_goods"), *widget("prizeRow"),
                    [](Widget& row, RowList::Id id, int) {
                        const TurnCardRow& prize =
                            *the<Tables>().TB_turn_card.find(static_cast<int>(id));
                        setPicture(&row, "prizeIcon", lotteryPictureOf(prize.item_id));
                        setText(&row, "prizeName", prize.itemName);
                    });
    std::vector<RowList::Id> listed;
    for (const TurnCardRow* prize : the<Tables>().TB_turn_card.inOrder()) {
        if (prize->is_show) listed.push_back(prize->id);
    }
    mPrizes->show(listed);
}

void UIOnlineTrunCard::fetchBoard() {
    freeRefreshCount.reset();
    fetchTurns();
}

void UIOnlineTrunCard::fetchTurns() {
    const auto follow = [this, before = mChanges](const Value& answer) {
        if (!isCallbackSuccess(answer)) return;
        // What he has turned or bought since he asked may be missing there.
        if (mChanges != before) return fetchTurns();
        takeTurns(answer["p"]);
        if (!freeRefreshCount) takeBoard(answer["p"]);
    };
    fetch(protocolno::TURN_CARD_GET_DATA, Value::list({}), follow);
}

/// Only the server knows whether a free turn will come now, and when.
void UIOnlineTrunCard::onTurnsTold(const NotifyEvent& told) {
    if (whole(told.data) != trunCardCount) fetchTurns();
}

void UIOnlineTrunCard::tellTurns(const Value& answer) {
    ++mChanges;
    const int turnsLeft = countOf(answer["left_turn_times"]);
    // Before it is shown: this screen hears it too, and asks whether the clock runs now.
    Reminders::trunCardBtnEffect(turnsLeft);
    showTurns(turnsLeft);
}

void UIOnlineTrunCard::takeTurns(const Value& board) {
    showTurns(countOf(board["left_turn_times"]));
    const std::int64_t untilFreeTurn = amountOf(board["next_free_time"]);
    const bool hasAll = untilFreeTurn <= 0 && trunCardCount > 0;
    setText(root, "whenFreeTurn", hasAll ? "赠送已满" : "下次赠送");
    widget("count_down_time")->setVisible(!hasAll);
    mUntilFreeTurn.start(untilFreeTurn, [this](std::int64_t left) {
        setText(root, "count_down_time", clockText(left));
    });
}

void UIOnlineTrunCard::takeBoard(const Value& board) {
    freeRefreshCount = countOf(board["left_fresh_times"]);
    Text* const label = setText(root, "free_refresh_count", *freeRefreshCount);
    if (freeRefreshCount == 0) label->setTextColor(colors::Red);
    std::vector<TurnCardEntry> cards;
    for (int place = 1; place <= CardBoard::Cards && board["cards"][place].isTable(); ++place) {
        const Value& card = board["cards"][place];
        cards.push_back({.item_id = whole(card["item"]["item_id"]),
                         .item_count = amountOf(card["item"]["item_count"]),
                         .isTurned = whole(card["status"]) == 1});
    }
    mBoard->deal(std::move(cards));
}

void UIOnlineTrunCard::showTurns(int turnsLeft) {
    trunCardCount = turnsLeft;
    setText(root, "trun_card_count", trunCardCount);
}

void UIOnlineTrunCard::turnCard(int index) {
    // While new cards are on their way, a turn would be spent on one that he has not seen.
    if (isTurnCarding || isAsking(protocolno::TURN_CARD_REFRESH_CARD)) return;
    if (trunCardCount == 0) {
        return showRedNotice("翻牌次数不足!!! ", CardTipSeconds);
    }
    isTurnCarding = ask(protocolno::TURN_CARD_TURN_A_CARD, Value::table({{"position", index + 1}}),
                        [this, index](const Value& answer) { onTurned(index, answer); });
}

void UIOnlineTrunCard::onTurned(int index, const Value& answer) {
    isTurnCarding = false;
    if (isUnanswered(answer)) return fetchBoard();
    if (!isCallbackSuccess(answer)) return;
    tellTurns(answer["p"]);
    const std::optional<TurnCardEntry> card = mBoard->turn(index);
    if (!card) return;
    isTurnCarding = true;
    // The purse tells what it has got before the card shows it.
    const auto tell = [this, prize = card->words(), hidden = hideNotices()] {
        isTurnCarding = false;
        ring();
        the<Tips>().showRoleTips({{"恭喜您获得了 "}, prize}, CardTipSeconds);
    };
    // Not the card's own action: new cards may replace it while it turns.
    runAction(act::sequence(act::wait(CardBoard::FlipSeconds), act::call(tell)));
}

void UIOnlineTrunCard::askForNewCards() {
    if (!freeRefreshCount) return;
    if (*freeRefreshCount > 0) return refreshCards();
    askThen(this, "您将花费" + std::to_string(RefreshPrice) + "元宝刷新卡牌",
            [this] { refreshCards(); });
}

void UIOnlineTrunCard::refreshCards() {
    ask(protocolno::TURN_CARD_REFRESH_CARD, Value::list({}), [this](const Value& answer) {
        if (isUnanswered(answer)) return fetchBoard();
        if (!isCallbackSuccess(answer)) return;
        // On a slow line he may be about to pay once more, for cards that he has not seen.
        the<Screens>().closeConfirm();
        const bool wasFree = freeRefreshCount != 0;
        takeBoard(answer["p"]);
        // He can't want others before he has seen these.
        the<Touches>().missSecondTap();
        // With a new day there may have been free ones again.
        if (!wasFree && freeRefreshCount == 0) tellSpent("刷新成功！你消耗了 ", RefreshPrice);
    });
}

void UIOnlineTrunCard::buyTurns(int times) {
    ask(protocolno::TURN_CARD_BUY_TURN_TIMES, Value::table({{"times", times}}),
        [this, times](const Value& answer) {
            if (isUnanswered(answer)) return fetchBoard();
            if (!isCallbackSuccess(answer)) return;
            tellTurns(answer["p"]);
            tellSpent("购买成功！你消耗了 ", times * TurnPrice);
        });
}

}  // namespace game
