/*
 * Checks what items and equipment say about themselves and what shops, quests, levels and VIP
 * texts say about them. checkItems runs the helpers one after another; they share nothing but the
 * Content from which they read the tables and to which they report. An id may belong to
 * TB_propsItem or to TB_equipment, so the helpers that care only about pieces look there and let
 * an id pass that they do not find.
 */
#include <algorithm>
#include <regex>

#include "src/tables/Nearest.h"
#include "tools/check/Subjects.h"

namespace game {

namespace {

/// A name that is written again beside an item's id is the item's.
class SameNames {
public:
    explicit SameNames(Content& content) : mContent(content) {}

    // Looks for the id among the items first and then among the pieces. An id that neither table
    // has passes without a report.
    template <class Row>
    void expect(const Row& row, const char* field, const std::string& written, int itemId) {
        const PropsItemRow* item = mContent.tables.TB_propsItem.find(itemId);
        const EquipmentRow* piece = mContent.tables.TB_equipment.find(itemId);
        if (item == nullptr && piece == nullptr) return;
        const std::string& name = item ? item->name : piece->name;
        // The name need only occur in the written text, so "Iron Sword x5" is right for an item
        // called "Iron Sword".
        mContent.expect(written.find(name) != std::string::npos, row, field,
                        name + ", the name of " + std::to_string(itemId), "it is " + written);
    }

    void check() {
        const Tables& t = mContent.tables;
        for (const TurnCardRow& row : t.TB_turn_card)
            expect(row, "itemName", row.itemName, row.item_id);
        for (const GuildShopRow& row : t.TB_guild_shop)
            expect(row, "goods_name", row.goods_name, row.goods_id);
        for (const GiftRow& row : t.TB_gift) expect(row, "name", row.name, row.gifts_id);
    }

private:
    Content& mContent;
};

/// The texts of a VIP level name what it gives.
void checkVipTexts(Content& content) {
    for (const VIPRow& row : content.tables.TB_VIP) {
        std::string said;
        // The mark after each text keeps numbers of neighbouring texts apart and makes sure that
        // something other than a digit follows the very last number, as the search below demands.
        for (const std::string& text : row.vip_desc) said += text + "#";
        // Drops each "#0x" with the six characters after it, whose digits could pass for a gain:
        // "#0xff2000120" becomes "#120".
        said = withSharesInDigits(std::regex_replace(said, std::regex("#0x.{6}"), "#"));
        const std::pair<const char*, int> gains[] = {{"max_energy", row.max_energy},
                                                     {"buy_energy", row.buy_energy},
                                                     {"acoustic", row.acoustic},
                                                     {"exp", row.exp},
                                                     {"money", row.money}};
        for (const auto& [field, gain] : gains) {
            // The number must stand alone. A gain of 20 is found in "+20%", but not in 120 or 200.
            const std::regex number("(^|[^0-9])" + std::to_string(gain) + "[^0-9]");
            // A gain of 0 needs no mention.
            content.expect(gain == 0 || std::regex_search(said, number), row, field,
                           "a number that vip_desc says too", "it is " + std::to_string(gain));
        }
    }
}

/// The kinds that the bag knows how to sort and name.
void checkType(Content& content, const PropsItemRow& item) {
    // An item_type must match one of these exactly, capitals included. perhaps adds to the message
    // what was probably meant.
    const std::vector<std::string> known = {"PACKAGE",    "SOULPACKAGE", "FORMULABOOK", "FORGEDRUG",
                                            "CONSUMABLE", "DRUG",        "DEBRIS",      "MATERIAL",
                                            "GUILD",      "QUEST"};
    content.expect(std::ranges::count(known, item.item_type) > 0, item, "item_type",
                   "a kind that the bag knows" + perhaps(item.item_type, known),
                   "there is no " + item.item_type);
}

/// What using an item does. An operator's server may know more than ours, but hardly by nearly the
/// same names.
void checkEffects(Content& content) {
    const std::vector<std::string> known = {"AddGold",       "AddMoney",  "AddEnergy",
                                            "AddExp",        "AddSP",     "AddLevelPart",
                                            "AddGuildMoney", "AddDevote", "AddGuildExp"};
    for (const PropsItemRow& item : content.tables.TB_propsItem) {
        for (const auto& [effect, amounts] : item.effect) {
            const bool isKnown = std::ranges::count(known, effect) > 0;
            const std::string meant = perhaps(effect, known);
            // An unknown effect is reported only if perhaps finds a known one that it resembles;
            // an entirely different name passes.
            content.expect(isKnown || meant.empty(), item, "effect",
                           "something that using an item can do" + meant, "there is no " + effect);
            // Only the first amount counts, and its whole number must be above 0. An empty list is
            // the same as no amount, and is asked about first because front() needs an element.
            const bool hasAmount = !amounts.empty() && engine::Key(amounts.front()).whole() > 0;
            // The amounts of an unknown effect are not judged, so one effect gets at most one of
            // the two reports.
            content.expect(!isKnown || hasAmount, item, "effect", "an amount for " + effect,
                           "there is none");
        }
    }
}

/// Who is given a piece can wear it.
template <class Row>
void checkGifts(Content& content, const Row& row, const char* field,
                const std::vector<ProfessionItem>& gifts) {
    // Profession 0 fits everybody. A piece for profession 2 is reported if the gift goes to
    // profession 1, while an id that is no piece passes.
    for (const ProfessionItem& gift : gifts) {
        const EquipmentRow* piece = content.tables.TB_equipment.find(gift.id);
        content.expect(
            piece == nullptr || piece->profession == 0 || piece->profession == gift.profession, row,
            field, "pieces for the profession that gets them",
            std::to_string(gift.id) + " is for another");
    }
}

/// What a victory brings the first time is for whoever wins.
template <class Level>
void checkFirstRewards(Content& content, const Table<Level, int>& levels) {
    // Stricter than checkGifts: these rewards name no profession, so a piece made for any single
    // one is wrong.
    const auto check = [&](const Level& level, const char* field,
                           const std::vector<ItemCount>& rewards) {
        for (const ItemCount& reward : rewards) {
            const EquipmentRow* piece = content.tables.TB_equipment.find(reward.id);
            content.expect(piece == nullptr || piece->profession == 0, level, field,
                           "pieces that every profession can wear",
                           std::to_string(reward.id) + " is for one alone");
        }
    };
    for (const Level& level : levels) {
        check(level, "first_through", level.first_through);
        check(level, "first_reward", level.first_reward);
    }
}

/// Whoever sells it gets something.
template <class Row>
void checkWorth(Content& content, const Row& row) {
    // A price on something that cannot be sold is let be.
    content.expect(!row.can_sell || row.sell_money > 0, row, "sell_money",
                   "a price, since can_sell says so", "there is none");
}

// Works for any table whose rows have a price_unit. Units above 3 are ids of items that serve as
// payment, so they must exist in TB_propsItem.
template <class Row>
void checkPriceUnits(Content& content, const Table<Row, int>& table) {
    constexpr int LastPlainUnit = 3;
    for (const Row& row : table) {
        content.expect(
            row.price_unit <= LastPlainUnit || content.tables.TB_propsItem.has(row.price_unit), row,
            "price_unit", "1, 2, 3 or an item", "there is no " + std::to_string(row.price_unit));
    }
}

}  // namespace

void checkItems(Content& content) {
    checkPriceUnits(content, content.tables.TB_equipment);
    checkPriceUnits(content, content.tables.TB_propsItem);
    checkPriceUnits(content, content.tables.TB_shop);
    // Names and lists of products are compared by their count alone: three names with two lists
    // are reported, whatever the lists hold.
    for (const HechengcaidanRow& page : content.tables.TB_hechengcaidan) {
        content.expect(
            page.name.size() == page.value.size(), page, "value",
            "a list of products for each of " + std::to_string(page.name.size()) + " names",
            "there are " + std::to_string(page.value.size()));
    }
    for (const PropsItemRow& item : content.tables.TB_propsItem) {
        checkType(content, item);
        checkWorth(content, item);
    }
    for (const EquipmentRow& piece : content.tables.TB_equipment) checkWorth(content, piece);
    for (const PlotQuestRow& quest : content.tables.TB_plotQuest)
        checkGifts(content, quest, "itemReward", quest.itemReward);
    // Each number of stars has its own list of gifts, and all three follow the same rule.
    for (const DailyQuestRow& day : content.tables.TB_dailyQuest) {
        checkGifts(content, day, "star3_items", day.star3_items);
        checkGifts(content, day, "star4_items", day.star4_items);
        checkGifts(content, day, "star5_items", day.star5_items);
    }
    // The three tables name their reward fields alike, which lets one template serve them all. A
    // new table needs first_through and first_reward to join them.
    checkFirstRewards(content, content.tables.TB_gamelevel);
    checkFirstRewards(content, content.tables.TB_creamlevel);
    checkFirstRewards(content, content.tables.TB_teamdata);
    checkEffects(content);
    SameNames(content).check();
    checkVipTexts(content);
}

}  // namespace game
