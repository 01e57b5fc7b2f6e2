/*
 * Works out what a quest pays, as a list of reward lines, from the tables and the one who does it.
 * questReward finds the quest by its id and branches on its type: daily and guild quests are paid
 * from a row for the taker's level, all others from the quest's own row. The star bonus is not
 * included: withStarBonus has to be applied to the result, and just once, since a second call
 * would multiply the amounts again. The remaining functions word what is still locked.
 */
#include "src/rules/quests/QuestRules.h"

#include <array>

namespace game {

namespace {

/// The tenth quest of a day brings a gift beside its reward.
constexpr int RingsADay = 10;

using Rewards = std::vector<RewardPair>;

void addItems(Rewards& rewards, int profession, const std::vector<ProfessionItem>& items) {
    for (const ItemCount& item : itemsFor(profession, items)) {
        // The empty kind marks the line as an item; the property lines do the reverse and leave
        // the id at 0.
        rewards.push_back({"", item.id, item.count});
    }
}

/// Coins and experience are always named, and one more currency at most.
template <class Source>
void addProperties(Rewards& rewards, const Source& source) {
    rewards.push_back({"gold", 0, source.gold});
    rewards.push_back({"exp", 0, source.exp});
    // The first currency that is not 0 wins, bound ingots before unbound ones before honor; a row
    // that fills two of them shows just the earlier.
    if (source.bindedGold != 0) {
        rewards.push_back({"bindedGold", 0, source.bindedGold});
    } else if (source.unbindedGold != 0) {
        rewards.push_back({"unbindedGold", 0, source.unbindedGold});
    } else if (source.honor != 0) {
        rewards.push_back({"honor", 0, source.honor});
    }
}

Rewards dailyReward(const DailyQuestRow& row, const QuestTaker& taker) {
    // This array and the next are read with the same index, star - 1, so both must list the stars
    // in the same order.
    static constexpr std::array properties = {
        &DailyQuestRow::star1_normal, &DailyQuestRow::star2_normal, &DailyQuestRow::star3_normal,
        &DailyQuestRow::star4_normal, &DailyQuestRow::star5_normal};
    static constexpr std::array items = {&DailyQuestRow::star1_items, &DailyQuestRow::star2_items,
                                         &DailyQuestRow::star3_items, &DailyQuestRow::star4_items,
                                         &DailyQuestRow::star5_items};
    Rewards rewards;
    // A star outside 1 to 5 brings no star reward, but the gift below can still come.
    if (taker.star >= 1 && taker.star <= std::ssize(properties)) {
        const StarReward& star = row.*properties[taker.star - 1];
        if (star.gold > 0) rewards.push_back({"gold1", 0, star.gold});
        if (star.exp > 0) rewards.push_back({"exp", 0, star.exp});
        if (star.money > 0) rewards.push_back({"money", 0, star.money});
        addItems(rewards, taker.profession, row.*items[taker.star - 1]);
    }
    // The ring counts from 0 here: ring 9 is the tenth quest. A gift_id of 0 means that there is
    // no gift.
    if (taker.ring + 1 == RingsADay && row.gift_id != 0) rewards.push_back({"", row.gift_id, 1});
    return rewards;
}

Rewards guildReward(const GuildQuestRow& row, const QuestTaker& taker) {
    Rewards rewards;
    const int round = taker.ring + 1;
    // With guildProposeRing 10, rings 0 to 8 pay the ordinary reward, ring 9 the last one with its
    // items, and from ring 10 on the list is empty.
    if (round < row.guildProposeRing) {
        addProperties(rewards, row.inPropertyReward);
    } else if (round == row.guildProposeRing) {
        addProperties(rewards, row.lastPropertyReward);
        addItems(rewards, taker.profession, row.lastItemReward);
    }
    return rewards;
}

}  // namespace

Rewards questReward(const Tables& tables, int questId, const QuestTaker& taker) {
    const PlotQuestRow* quest = tables.TB_plotQuest.find(questId);
    if (quest == nullptr) return {};
    if (quest->questType == TASK_TYEP_DAILY) {
        // The key is the taker's level, not the quest's id; a level without a row pays nothing.
        const DailyQuestRow* row = tables.TB_dailyQuest.find(taker.level);
        return row ? dailyReward(*row, taker) : Rewards();
    }
    if (quest->questType == TASK_TYEP_GUILD) {
        const GuildQuestRow* row = tables.TB_guildQuest.find(taker.level);
        return row ? guildReward(*row, taker) : Rewards();
    }
    Rewards rewards;
    addProperties(rewards, *quest);
    addItems(rewards, taker.profession, quest->itemReward);
    return rewards;
}

Rewards withStarBonus(const PlotQuestRow& quest, int stars, Rewards rewards) {
    if (quest.questType != TASK_TYEP_GUILD) return rewards;
    for (RewardPair& reward : rewards) {
        if (reward.kind == "gold" || reward.kind == "exp") {
            // Adding 4 before the whole division rounds up: 101 coins with 1 star make (101 * 6 +
            // 4) / 5 = 122, where the exact value is 121.2. Multiplying first keeps the fraction
            // until then.
            reward.amount = (reward.amount * (5 + stars) + 4) / 5;
        }
    }
    return rewards;
}

std::string questAhead(const Tables& tables, int questId) {
    const PlotQuestRow* quest = tables.TB_plotQuest.find(questId);
    if (quest == nullptr) return "尚未开启";
    return "完成" + std::to_string(quest->acceptLevel) + "级任务\n「" + quest->name + "」";
}

std::string levelAhead(int level) {
    return std::to_string(level) + "级开启";
}

}  // namespace game
