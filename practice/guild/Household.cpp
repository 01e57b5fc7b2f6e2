// What a guild has and gives: its record, the announcement, donations and the store. A role keeps
// "guildStore", how many of each row it has bought today.

#include <algorithm>

#include "engine/text/Utf8.h"
#include "practice/bag/Belongings.h"
#include "practice/guild/Guilds.h"
#include "practice/role/Purse.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

void showGuild(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request);
    if (guild == nullptr) return;
    const game::Tables& tables = role.tables();
    const Value record = Value::table({{"guild_name", guild->name},
                                       {"guild_num_n", guild->members.size()},
                                       {"guild_num", guild->capacity(tables)},
                                       {"guild_lv", guild->level(tables)},
                                       {"guild_exp", guild->exp},
                                       {"guild_bank", guild->bank},
                                       {"guild_con", guild->members.at(role.id).contribution},
                                       {"guild_announcement", guild->announcement},
                                       {"guild_announcement_time", guild->announcedOn}});
    request.reply(msgno::GUILD_GET_GUILD_INFO_SUCCESS, Value::table({{"guild", record}}));
}

void publishAnnouncement(Role& role, const Request& request) {
    constexpr std::size_t MostCharacters = 160;
    const Guild* guild = guildOfAsker(role, request, game::President);
    if (guild == nullptr) return;
    // Decoded first so that the limit counts characters, not bytes. A Chinese character takes
    // three bytes in UTF-8, and a cut between bytes could split one.
    const std::u32string words = engine::decodeUtf8(request.payload["announcement"].text());
    const game::DateTime today = game::localDate(role.now());
    role.server().shared<Guilds>().change(*guild, [&](Guild& changed) {
        changed.announcement = engine::encodeUtf8(words.substr(0, MostCharacters));
        changed.announcedOn = game::slashedDate(today);
    });
    request.reply(msgno::GUILD_WRITE_ANNOUNCEMENT_SUCCESS);
}

// Bank, experience and contribution change in one step and are saved together. buyInStore uses
// this as well, with a negative contribution and nothing else set, to take the price. The giver
// must be a member, or `at` throws.
void credit(Role& giver, const Guild& guild, const game::Donation& gift) {
    giver.server().shared<Guilds>().change(guild, [&](Guild& changed) {
        changed.bank += gift.money;
        changed.exp += gift.exp;
        changed.members.at(giver.id).contribution += gift.contribution;
    });
}

void donateMoney(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request);
    if (guild == nullptr) return;
    // Only the amounts listed in MoneyDonations are taken; any other number fails before money
    // moves. What the guild gains is read from the entry found, not from the request.
    const auto gift = std::ranges::find(game::MoneyDonations, request.payload["money"].whole(),
                                        &game::Donation::money);
    if (gift == game::MoneyDonations.end()) return request.reply(msgno::FAILED);
    // Paying comes before the credit, so a role that is short of money leaves the guild unchanged.
    if (!pay(role, "money", gift->money)) return request.reply(msgno::SCENE_NOT_MONEY);
    credit(role, *guild, *gift);
    request.reply(msgno::GUILD_CON_SUCCESS);
}

void donateItem(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request);
    if (guild == nullptr) return;
    const int item = whole(request.payload["item_id"]);
    Belongings items(role);
    // The order matters: spend is reached only for an item that may be donated, so a forbidden one
    // stays in the bag. Both cases get the same answer.
    if (!items.catalogue.isCanDonateGuild(item) || !items.spend({item}, 1)) {
        return request.reply(msgno::BAG_NOT_ITEM);
    }
    items.settle();
    credit(role, *guild, game::donationOf(role.tables(), item));
    request.reply(msgno::GUILD_CON_GOODS_SUCCESS);
}

/// Clients name goods by their place here. What a higher level opens comes last, so places hold
/// when the guild rises while somebody looks at the list.
std::vector<const game::GuildShopRow*> goodsOf(const game::Tables& tables, const Guild& guild) {
    std::vector<const game::GuildShopRow*> goods;
    const int level = guild.level(tables);
    for (const game::GuildShopRow* row : tables.TB_guild_shop.byId()) {
        if (row->limit_lv <= level) goods.push_back(row);
    }
    // Rows that open at the same level keep their order by id. Suppose rows 1 and 3 open at level
    // 1 and row 2 at level 3: a guild of level 1 sees 1, 3 and one of level 3 sees 1, 3, 2, so the
    // first two places still name the same goods.
    std::ranges::stable_sort(goods, {}, &game::GuildShopRow::limit_lv);
    return goods;
}

int leftToday(Role& role, const game::GuildShopRow& row) {
    // A row not bought today has no entry and counts as 0. With a limit of 5 and 3 bought, 2 are
    // left. A limit_num of 0 means no limit in buyInStore, and what this gives for such a row is
    // no real remainder.
    return row.limit_num - whole(role.kept("guildStore")[row.id]);
}

void showStore(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request);
    if (guild == nullptr) return;
    const game::Tables& tables = role.tables();
    Value shop = Value::list({});
    for (const game::GuildShopRow* row : goodsOf(tables, *guild)) {
        shop.append(Value::table({{"item_id", row->goods_id},
                                  {"price", row->price},
                                  {"limit_num", row->limit_num},
                                  {"total_num", leftToday(role, *row)}}));
    }
    request.reply(msgno::GUILD_SHOW_SHOP_SUCCESS,
                  Value::table({{"shop", shop},
                                {"con", guild->members.at(role.id).contribution},
                                {"guild_lv", guild->level(tables)}}));
}

void buyInStore(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request);
    if (guild == nullptr) return;
    const auto goods = goodsOf(role.tables(), *guild);
    // The place is looked up in the list as it is now, built by the same goodsOf that showStore
    // uses; the two must not differ in order, or clients buy something else than they see.
    const auto seat = game::indexIn(request.payload["seat_id"], goods);
    const int count = game::countOf(request.payload["num"]);
    if (!seat || count == 0) return request.reply(msgno::GUILD_BUY_SHOP_ERROR);

    const game::GuildShopRow& row = *goods[*seat];
    // Widened before multiplying, so that a large count cannot overflow an int.
    const std::int64_t price = std::int64_t{row.price} * count;
    // With 2 left, asking for 3 gives SHOP_OVER_LIMIT; with none left the answer is
    // GUILD_SHOP_LIMT_ERROR. The test for 0 comes first because such a row has no limit.
    if (row.limit_num != 0 && count > leftToday(role, row)) {
        const bool isAnyLeft = leftToday(role, row) > 0;
        return request.reply(isAnyLeft ? msgno::SHOP_OVER_LIMIT : msgno::GUILD_SHOP_LIMT_ERROR);
    }
    if (price > guild->members.at(role.id).contribution) {
        return request.reply(msgno::GUILD_CON_NO_MORE_ERROR);
    }
    Belongings items(role);
    // Tried before the contribution is taken, so a full bag costs nothing. The checks above change
    // nothing either, and from here on no step refuses.
    if (!items.add(row.goods_id, count)) return request.reply(msgno::BAG_FULL);
    items.settle();
    credit(role, *guild, {.contribution = -price});
    Value bought = role.kept("guildStore");
    // Added to what was bought earlier today, since leftToday reads the total. Without this, each
    // request would have the whole limit again.
    role.keep("guildStore", bought.set(row.id, whole(bought[row.id]) + count));
    request.reply(msgno::GUILD_BUY_SHOP_SUCCESS);
}

}  // namespace

void addGuildHousehold(Features& features) {
    features.inGame(protocolno::GUILD_GET_INFO, showGuild);
    features.inGame(protocolno::GUILD_WRITE_ANNOUNCEMENET, publishAnnouncement);
    features.inGame(protocolno::GUILD_CON_MONEY, donateMoney);
    features.inGame(protocolno::GUILD_CON_ITEM, donateItem);
    features.inGame(protocolno::GUILD_SHOW_SHOP, showStore);
    features.inGame(protocolno::GUILD_BUY_SHOP, buyInStore);
    // Emptying the record gives every row its full limit again. Contribution lies with the guild
    // and is not touched.
    features.atNewDay([](Role& role) { role.keep("guildStore", {}); });
}

}  // namespace practice
