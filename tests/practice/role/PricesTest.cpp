/*
 * Sends requests that cost or bring something to a server with the packaged tables and compares
 * what the player owns before and after. The fixture keeps a prepared record, `hero`, and `own`
 * puts a copy of it, holding just the given goods, in place of the player's record in the world. A
 * change to `hero` therefore takes effect with the next `own`, so tests make theirs before they
 * call `tryAll`. Expected prices are read from the server's own tables where they stand there, so
 * most rows follow the data when it changes.
 */
#include "engine/data/Json.h"
#include "practice/bag/Belongings.h"
#include "src/rules/growth/GrowthRecords.h"
#include "src/rules/items/ShopGoods.h"
#include "src/rules/quests/QuestRules.h"
#include "tests/practice/Client.h"
#include "tests/support/Packaged.h"

// What requests cost and bring, and for what reasons they are refused. A new one is a row in one of
// the tables below.

namespace practice {
namespace {

using namespace protocolno;

const Value Nothing = Value::table();

/// Currencies by their field, and things and souls by their id, to how many.
Value goods(std::initializer_list<Value::Entry> some,
            const std::vector<game::ItemCount>& things = {}, int times = 1) {
    // `times` multiplies the things but not the entries in `some`, so whoever prices two of
    // something doubles the money himself, as the row for `MERGE_ITEM` does with `polish.money *
    // 2`.
    Value all = Value::table(some);
    for (const game::ItemCount& thing : things) all.set(thing.id, thing.count * times);
    return all;
}

// Price and gain are in the form that `goods` makes: text keys are currencies, number keys are
// things or souls. Without a gain, he must be left with nothing once he has paid.
struct Trade {
    int message;
    Value payload;
    Value price;
    Value gain = Nothing;
};

struct Refusal {
    int message;
    Value payload;
    int reason;
};

constexpr int Body = Belongings::Place::Body;
constexpr int Knife = 15090001, Clothes = 15090204, Necklace = 15090404, Shoes = 15090605;
/// For the other profession.
constexpr int Sword = 15090103;
// The row for a skill's next level is found by adding to its id: 10050400 + 3 + 1 gives 10050404.
constexpr int Skill = 10050400, SkillLevel = 3;
constexpr int Pill = 14030001, NecklaceScroll = 14020704;
/// What they make: shoes, a sword and stones.
constexpr int ShoeFormula = 4, SwordFormula = 2, StoneFormula = 7;

/// Somebody of level 60 who has begun everything that one can go on with.
class PracticePricesTest : public testing::Test {
protected:
    PracticePricesTest() {
        const int lastExp = tables.TB_player_lev.find(10001059)->up_exp;
        // The `up_exp` of one level's row is where the next level begins, so the row ending in 059
        // brings him to 60.
        server.world().player(id).at("basic").set("exp", lastExp);
        // The answers leave their marks in his record. Later tests read the arena's offers and the
        // lottery's cards from it, so these requests have to come before the record is copied into
        // `hero`.
        for (const int visit : {ARENA_SHOW_SHOP, SIGN_SIGN_TODAY, TURN_CARD_GET_DATA})
            mei.ask(visit);
        // Some of what follows from his level is noted every second.
        server.step(1);
        hero = now();
        // With no free board left, `TURN_CARD_REFRESH_CARD` has to be paid for, as the test of
        // buyers expects.
        hero.at("lottery").set("freeBoards", 0);
        hero.at("skills").set(Skill, SkillLevel);
        hero.set("books", Value::table({{1, 0}})).set("mount", mountAt(1));
        // The slots are chosen for the cases below. Slot 2 has strength 10 and is refused as
        // `EQUIP_AT_TOP`, slot 3 stays empty for `BAG_NOT_ITEM`, slot 5 has some strength for
        // `EQUIPMENT_MIGRATE`, and the shoes in slot 6 have none, so that they cannot be forged by
        // their own id.
        hero.set("worn", Value::table({{1, piece(Knife)},
                                       {2, piece(Clothes, 10)},
                                       {4, piece(Necklace, 10, 12)},
                                       {5, piece(Sword, 5)},
                                       {6, piece(Shoes)}}));
        const Value recipes =
            Value::list({NecklaceScroll, ShoeFormula, SwordFormula, StoneFormula});
        // `OtherPill` and `OtherFormula` are left out of both lists, and are refused for that as
        // `FIREMON_UNKNOWN`.
        const Value pills = Value::table({{Pill, Value::table({{"activate", 1}})}});
        hero.set("forge", Value::table({{"recipes", recipes}, {"drugs", pills}}));
    }

    // A piece has the layout of a bag entry: id, count, a zero, strength and step. Values count
    // from 1, so `owned` finds the id at 1 and the count at 2.
    static Value piece(int id, int strength = 0, int step = 0) {
        return Value::list({id, 1, 0, strength, step});
    }
    // Level and star get the same number, so one call with `Top` puts the mount beyond both of its
    // tables.
    static Value mountAt(int level) {
        const Value mount = Value::table({{"mount_id", 1}, {"lev", level}, {"star", level}});
        return Value::table({{"all_mount", Value::table({{"1", mount}})}});
    }

    /// His record, without the clocks in it.
    Value now() { return Value(server.world().player(id)).set("spoiltAt", {}).set("stamina", {}); }

    /// He owns just that. With a full bag it is one more of each thing, so that paying makes no room.
    void own(const Value& goods, bool isBagFull = false) {
        // Starting from `hero` undoes whatever an earlier request changed, so trials do not depend
        // on one another.
        Value record = hero;
        for (const char* currency : Purse) record.at("basic").set(currency, goods[currency]);
        record.at("arena").set("point", goods["point"]);
        Value bag = Value::list({});
        Value souls = Value::table();
        // Currencies were written above, so text keys are passed over here. A number is a soul if
        // `TB_soul` has it and otherwise a thing for the bag.
        for (const auto& [kind, count] : goods.entries()) {
            if (!kind.isNumber()) continue;
            if (tables.TB_soul.has(whole(kind))) {
                souls.set(kind, count);
            } else if (const std::int64_t owned = count.whole() + (isBagFull ? 1 : 0)) {
                // A count of 0 takes up no grid. With a full bag, a price of 3 becomes a stack of
                // 4, and the one that is left after paying still holds the grid.
                bag.append(Value::list({whole(kind), owned, 0, 0, 0}));
            }
        }
        while (isBagFull && bag.length() < Belongings::Grids) bag.append(piece(Sword));
        // Both are replaced as a whole, so nothing that `hero` had in his bag or among his souls
        // gets into the comparison.
        record.set("bag", bag).set("souls", Value::table({{"open", 1}, {"owned", souls}}));
        server.world().player(id) = record;
    }
    /// All that he owns, as text.
    std::string owned() {
        const Value record = now();
        Value all = record["souls"]["owned"];
        for (const char* currency : Purse) all.set(currency, record["basic"][currency]);
        all.set("point", record["arena"]["point"]);
        // Stacks of the same thing are added up, so it makes no difference to the result how the
        // server spreads a gain over the grids.
        for (const auto& [grid, item] : record["bag"].entries())
            all.set(whole(item[1]), all[whole(item[1])].whole() + item[2].whole());
        // The loop walks a copy because it takes entries out of `all`. What has come down to 0
        // must go, since the expected text does not name what he has none of.
        for (const auto& [kind, count] : Value(all).entries())
            if (count.whole() == 0) all.set(kind, {});
        return engine::writeJson(all);
    }

    int codeOf(int message, const Value& payload) { return whole(mei.ask(message, payload)["r"]); }

    /// Whoever owns just the price gets what it is for. With one too few of any part of it, or
    /// without room for what he would get, he keeps all that he has.
    void tryAll(const std::vector<Trade>& trades) {
        for (const auto& [message, payload, price, gain] : trades) {
            SCOPED_TRACE(nameOf(message));
            own(price);
            EXPECT_TRUE(msgno::isSuccess(codeOf(message, payload)));
            // Since he had just the price, anything unpaid would turn up beside the gain, and
            // anything charged too much would already have made the request fail.
            EXPECT_EQ(owned(), engine::writeJson(gain));
            // Each part of the price is lowered by one in turn while the others stay complete. For
            // 3 whetstones he gets 2, and for money and a material he lacks first the one, then
            // the other. A price of nothing skips this.
            for (const auto& [part, count] : price.entries()) {
                own(Value(price).set(part, count.whole() - 1));
                const Value before = now();
                EXPECT_FALSE(msgno::isSuccess(codeOf(message, payload))) << part.text();
                EXPECT_TRUE(now() == before) << part.text();
            }
            const auto isThing = [](const auto& entry) { return entry.first.isNumber(); };
            // Currencies take no grid, so a gain without things has nothing to try with a full
            // bag.
            if (std::ranges::none_of(gain.entries(), isThing)) continue;
            // The price is there in full, so a refusal can only come from the lack of room.
            own(price, true);
            const Value before = now();
            const int code = codeOf(message, payload);
            // What he has earned comes by letter.
            const bool isSent = now()["mail"].size() > before["mail"].size();
            // There are two good outcomes: the gain went out by mail, or the request was refused
            // as `BAG_FULL` and his record is untouched.
            EXPECT_TRUE(isSent || (code == msgno::BAG_FULL && now() == before)) << code;
        }
    }

    void tryAll(const std::vector<Refusal>& refusals) {
        // He has nothing at all, so the expected reason must be given although he could not pay
        // either. Since a refusal changes nothing, one record taken beforehand serves for the
        // whole list.
        own({});
        const Value before = now();
        for (const auto& [message, payload, reason] : refusals) {
            EXPECT_EQ(codeOf(message, payload), reason) << nameOf(message);
            EXPECT_TRUE(now() == before) << nameOf(message);
        }
    }

    // `own` and `owned` both go by this list. A currency that is missing here would be neither
    // handed out nor compared; the arena's points are kept elsewhere and are treated separately.
    static constexpr const char* Purse[] = {"money", "gold", "lock_gold", "SP"};
    // Members are set up in the order of declaration: `tables` and `mei` refer to `server`, and
    // `id` comes from `mei`, so they have to follow in this order.
    Server server{{.tables = packagedTables()}};
    const game::Tables& tables = server.tables();
    Client mei{server};
    const std::int64_t id = mei.enterAs("小梅");
    /// His record, but for what `own` gives him.
    Value hero;
};

/// The piece that he wears there, for the forge.
Value forged(int id, int slot) {
    // The id may be that of the worn piece itself, such as `Clothes` in slot 2, or that of a
    // formula, such as `ShoeFormula` in slot 6.
    return Value::table({{"id", id}, {"pos", Body}, {"idx", slot}});
}

TEST_F(PracticePricesTest, SmithsArePaidInFullOrNothingIsDone) {
    constexpr int Whetstone = 14010001, Polish = 14020402, Rune = 14010101, NextKnife = 15090002;
    const Value weapon = Value::table({{"idx", 1}});
    // The weapon's slot has not been improved yet, so the first level's row gives the price in
    // both tables.
    const int firstLevel = game::slotLevelId(1, 1, 1);
    const auto& blow = *tables.TB_qianghua.find(firstLevel);
    const auto& star = *tables.TB_jinglian.find(firstLevel);
    const auto& advance = *tables.TB_advance.find(Knife);
    const auto& polish = *tables.TB_hechengdaoju.find(Polish);
    const auto& made = *tables.TB_equipment.find(NextKnife);
    Value material = goods({{"money", made.fuse_cost}});
    // A part can name several ids; the price is made up with the first of them.
    for (const game::FuseMaterial& part : made.fuse_material) material.set(part.ids[0], part.count);
    const auto& step = tables.TB_equipadvance.find(1)->cost_material[0];
    const auto& necklace = *tables.TB_equipment.find(Necklace);
    // The price of forging the necklace stands in two rows: the money with the piece that it
    // becomes, the souls with the necklace itself.
    const auto& heir = *tables.TB_equipment.find(necklace.forge_goal_id);
    const auto& shoes = *tables.TB_fireMon.find(ShoeFormula);
    tryAll(std::vector<Trade>{
        {EQUIP_UP_LEV, weapon, goods({{"money", blow.money}}, blow.cost_material)},
        {EQUIP_UP_QUALITY, weapon, goods({{"money", star.cost_money}}, star.cost_prop)},
        {EQUIP_UP_STEP, weapon, goods({{"money", advance.cost_money}}, advance.cost_prop)},
        {MERGE_ITEM, Value::table({{"item_id", Polish}, {"count", 2}}),
         goods({{"money", polish.money * 2}}, polish.value, 2), goods({{Polish, polish.num * 2}})},
        {EQUIPMENT_STRENGTHEN, Value::list({Body, 1, Whetstone}), goods({{Whetstone, 1}})},
        {EQUIPMENT_MIGRATE, Value::list({Body, 1, Body, 5, Rune}), goods({{Rune, 1}})},
        {EQUIPMENT_FUSE, Value::list({NextKnife}), material, goods({{NextKnife, 1}})},
        {FIREMON_COMPOSE_EQ, forged(Clothes, 2), goods({{step.first, step.count}})},
        {FIREMON_COMPOSE_EQ, forged(Necklace, 4),
         goods({{"money", heir.forge_cost_num}}, necklace.forge_soul_material)},
        {FIREMON_COMPOSE_EQ, forged(ShoeFormula, 6),
         goods({{"money", shoes.cost},
                {shoes.materialSoul1, shoes.materialSoul1Num},
                {shoes.materialSoul2, shoes.materialSoul2Num}})},
    });
}

TEST_F(PracticePricesTest, AStrengtheningThatFailsIsPaidForAndChangesNoLevel) {
    constexpr int Reached = 58;
    hero.at("basic").at("equip_up_data").at("up_lev").set(1, Reached);
    // The price stands with the level to be reached, so this is the row for 59.
    const auto& blow = *tables.TB_qianghua.find(game::slotLevelId(1, 1, Reached + 1));
    int code = msgno::SUCCESS;
    // A blow may succeed, so he tries until one does not, at most fifty times. If all of them
    // succeeded, `code` would still be `SUCCESS` and the check below would fail.
    for (int blows = 0; code == msgno::SUCCESS && blows < 50; ++blows) {
        // This also puts the slot back to 58 after a success, so each blow is struck at the same
        // level and for the same price.
        own(goods({{"money", blow.money}}, blow.cost_material));
        code = codeOf(EQUIP_UP_LEV, Value::table({{"idx", 1}}));
    }
    EXPECT_EQ(code, msgno::EQUIP_UP_LEV_FAILED);
    EXPECT_EQ(owned(), engine::writeJson(Nothing));
    EXPECT_EQ(now()["basic"]["equip_up_data"]["up_lev"][1].whole(), Reached);
}

TEST_F(PracticePricesTest, WhateverMakesHimStrongerIsPaidInFullOrNotHad) {
    constexpr int Hay = 14020521;
    const Value mount = Value::table({{"mount_id", 1}, {"item_id", Hay}});
    // His mount has one star, and the price of the second stands in the row for 2.
    const auto& star = tables.TB_mount_star.find(2)->up_cost;
    const auto& page = tables.TB_tpromote.find(1)->needSoul;
    const auto& lesson = *tables.TB_skill_lev.find(Skill + SkillLevel + 1);
    const auto& pill = *tables.TB_pharmaceutical.find(Pill);
    const auto& stone = *tables.TB_fireMon.find(StoneFormula);
    // Requests for a count of 2 have the whole price doubled, money included, and must bring
    // exactly two.
    tryAll(std::vector<Trade>{
        {MOUNT_STAR_UP, mount, goods({{"money", star.money}}, star.items)},
        {MOUNT_LEV_UP, mount, goods({{Hay, 1}})},
        {HALO_UP, {}, goods({}, tables.TB_halo.find(1)->up_items)},
        {TPROMOTE_UP, Value::table({{"tid", 1}}), goods({{page.id, page.count}})},
        {SKILL_UPGRADE, Value::list({Skill}),
         goods({{"money", lesson.money}, {"SP", lesson.sp}}, lesson.needItem)},
        {FIREMON_COMPOSE, Value::table({{"id", Pill}, {"count", 2}}),
         goods({}, pill.material_num, 2), goods({{Pill, 2}})},
        {FIREMON_COMPOSE, Value::table({{"id", StoneFormula}, {"count", 2}}),
         goods({{"money", stone.cost * 2},
                {stone.materialItem, stone.materialItemNum * 2},
                {stone.materialSoul1, stone.materialSoul1Num * 2}}),
         goods({{stone.formulaTarget, 2}})},
    });
}

TEST_F(PracticePricesTest, BuyersAndSellersGetWhatTheyPayFor) {
    constexpr int Whetstone = 14010001, Polish = 14020401, Coins = 14000005, Token = 14000099;
    constexpr int Mall = 99, Exchange = 101, Spark = 14020544;
    // These stand in no table.
    constexpr int NewGoodsPrice = 2, CardPrice = 10;
    // Prices in the tables are for one piece, so the rows below multiply them by the count they
    // ask for.
    const auto worthOf = [&](int thing) { return tables.TB_propsItem.find(thing)->sell_money; };
    const auto priceOf = [&](int shop, int thing) {
        return game::getItemFromTBShop(shop, thing, tables)->price;
    };
    // What a coin brings is kept as text in the thing's effect, hence the conversion.
    const int inCoins = std::stoi(tables.TB_propsItem.find(Coins)->effect.at("AddMoney").front());
    // The offer comes from his own record, where `ARENA_SHOW_SHOP` left it. Since `own` starts
    // from that record, the same offer stands there in each trial.
    const Value offer = hero["arena"]["shop"][1];
    const auto& daily = *tables.TB_dailyQuest.find(60);
    const int errand = daily.quest_list.front();
    // A finished errand with one star would bring `star1_normal`. The row for `QUEST_SUBMIT` pays
    // `fresh_gold` as well and expects twice that money.
    const Value done = Value::table({{"state", game::QUEST_STATUS_COMPLETE}, {"star", 1}});
    hero.set("quests", Value::table({{errand, done}}));
    // `own` fills the bag from the first grid on, so the requests can name grids: `{1, 3}` sells
    // three out of grid 1, and `{1, 2}` in the quick sale means grids 1 and 2.
    tryAll(std::vector<Trade>{
        {BAG_SELL_ITEM, Value::list({1, 3}), goods({{Whetstone, 3}}),
         goods({{"money", worthOf(Whetstone) * 3}})},
        {BAG_QUICK_SELL_ITEM, Value::list({Value::list({1, 2})}),
         goods({{Whetstone, 1}, {Polish, 1}}),
         goods({{"money", worthOf(Whetstone) + worthOf(Polish)}})},
        {BAG_USE_ITEM, Value::list({1, 2}), goods({{Coins, 2}}), goods({{"money", inCoins * 2}})},
        {SHOP_BUY, Value::list({Mall, Whetstone, 3}),
         goods({{"gold", priceOf(Mall, Whetstone) * 3}}), goods({{Whetstone, 3}})},
        {SHOP_BUY, Value::list({Exchange, Spark, 2}),
         goods({{Token, priceOf(Exchange, Spark) * 2}}), goods({{Spark, 2}})},
        {ARENA_BUY_SHOP, Value::table({{"seat_id", 1}}), goods({{"point", offer["price"]}}),
         goods({{whole(offer["item_id"]), offer["num"]}})},
        {ARENA_RE_SHOP, {}, goods({{"gold", NewGoodsPrice}})},
        {TURN_CARD_REFRESH_CARD, {}, goods({{"gold", CardPrice}})},
        {TURN_CARD_BUY_TURN_TIMES, Value::table({{"times", 2}}), goods({{"gold", CardPrice * 2}})},
        {QUEST_FRESH, Value::list({errand}), goods({{"gold", daily.fresh_gold}})},
        {QUEST_SUBMIT, Value::list({errand, 1}), goods({{"gold", daily.fresh_gold}}),
         goods({{"money", daily.star1_normal.money * 2}})},
    });
}

TEST_F(PracticePricesTest, WhatIsEarnedIsHandedOver) {
    constexpr int Polish = 14020401, Box = 5, LevelGift = 12;
    const auto& gift = *tables.TB_activityreward.find(LevelGift);
    // The first two entries of the gift are currencies and are expected in his purse; the third is
    // a thing and is expected in his bag.
    const auto& content = gift.rewardItem[0];
    const Value prize = Value::table({{"item_id", Polish}, {"item_count", 3}});
    // The card's prize is fixed in his record, so the test knows what turning it must bring.
    hero.at("lottery").at("cards").at(1).set("item", prize);
    // Most of these cost nothing, so what they try is the gain itself and what becomes of it when
    // the bag is full.
    tryAll(std::vector<Trade>{
        {BAG_UNEQUIP_ITEM, Value::list({1}), Nothing, goods({{Knife, 1}})},
        {TURN_CARD_TURN_A_CARD, Value::table({{"position", 1}}), Nothing, goods({{Polish, 3}})},
        {SIGN_REWARD, Value::table({{"reward_id", Box}}), Nothing,
         goods({}, tables.TB_sign.find(Box)->sign_award)},
        {ACTIVE_GET_REWARD, Value::table({{"activity_id", LevelGift}, {"instance_id", 8}}),
         goods({{"gold", gift.gift_value.now}}),
         goods({{"money", content[0].count},
                {"lock_gold", content[1].count},
                {content[2].item, content[2].count}})},
    });
}

TEST_F(PracticePricesTest, WhoeverCannotHaveItHearsWhy) {
    constexpr int OtherPill = 14030002, OtherFormula = 9, OthersSkill = 10060100, Stone = 14010001;
    constexpr int LaterBook = 3;
    const int chapter = tables.TB_herobook.find(LaterBook)->task_id;
    // With the quests before the book's chapter done, it is not for their sake that he is refused.
    // What he still lacks is progress in the earlier books: he has just the first, at 0.
    for (const int quest : tables.TB_plotQuest.find(chapter)->preQuestId)
        hero.at("questLog").at("done").set(quest, 1);
    tryAll(std::vector<Refusal>{
        {BAG_UNEQUIP_ITEM, Value::list({3}), msgno::BAG_NOT_ITEM},
        {EQUIP_UP_LEV, Value::table({{"idx", 3}}), msgno::BAG_NOT_ITEM},
        {EQUIPMENT_STRENGTHEN, Value::list({Body, 2, Stone}), msgno::EQUIP_AT_TOP},
        // They are not strengthened yet.
        {FIREMON_COMPOSE_EQ, forged(Shoes, 6), msgno::FAILED},
        {FIREMON_COMPOSE_EQ, forged(ShoeFormula, 2), msgno::BAG_NOT_ITEM},
        {FIREMON_COMPOSE_EQ, forged(SwordFormula, 5), msgno::BAG_CANNOT_WEAR},
        {FIREMON_COMPOSE, Value::table({{"id", OtherPill}, {"count", 1}}), msgno::FIREMON_UNKNOWN},
        {FIREMON_COMPOSE, Value::table({{"id", OtherFormula}, {"count", 1}}),
         msgno::FIREMON_UNKNOWN},
        {SKILL_UPGRADE, Value::list({OthersSkill}), msgno::SKILL_NOT_PROFESSION},
        {ACTIVE_TPROMOTE, Value::table({{"tid", LaterBook}}), msgno::TPROMOTE_NOT_PRE_LEVEL},
    });
}

TEST_F(PracticePricesTest, WhoeverIsAtTheTopHearsSo) {
    // Further than any table goes.
    constexpr int Top = 999999;
    const Value mount = Value::table({{"mount_id", 1}});
    const game::HaloRow& brightest = *tables.TB_halo.inOrder().back();
    // These levels are plain numbers, so any number beyond the tables will do.
    hero.set("mount", mountAt(Top)).set("books", Value::table({{1, Top}}));
    // The halo is given by step and level together, so he gets the pair from the last row instead
    // of `Top`.
    hero.set("halo", Value::table({{"step", brightest.step}, {"lev", brightest.lev}}));
    tryAll(std::vector<Refusal>{
        {MOUNT_STAR_UP, mount, msgno::GROWTH_AT_TOP},
        {MOUNT_LEV_UP, mount, msgno::GROWTH_AT_TOP},
        {HALO_UP, {}, msgno::GROWTH_AT_TOP},
        {TPROMOTE_UP, Value::table({{"tid", 1}}), msgno::GROWTH_AT_TOP},
    });
}

}  // namespace
}  // namespace practice
