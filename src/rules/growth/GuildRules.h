#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

namespace game {

class Tables;

// What client and server both know of guilds: who may join and found one, what gifts are worth and
// how a guild rises.

/// A member's rank. The lower number ranks higher.
enum GuildPower { NoGuild = 0, President = 1, Protector = 2, Elder = 3, PlainMember = 4 };
/// "会长" for 1 to "成员" for 4; empty for no rank.
std::string titleOfPower(int power);

constexpr int GuildJoiningLevel = 8;
constexpr int GuildFoundingLevel = 18;
/// Founding costs this much money and one token.
constexpr std::int64_t GuildFoundingPrice = 50000;
constexpr int GuildToken = 14010010;
/// Of a name, where a Chinese character counts 2.
constexpr int LongestGuildName = 14;

/// What a gift adds to the guild's funds, to the giver's contribution and to the guild's
/// experience.
struct Donation {
    std::int64_t money = 0;
    std::int64_t contribution = 0;
    std::int64_t exp = 0;
};
constexpr std::array<Donation, 3> MoneyDonations = {{{10000, 100}, {100000, 1000}, {500000, 5000}}};
/// What one piece of that item is worth, by its `effect`.
Donation donationOf(const Tables& tables, int itemId);

/// The experience with which that level begins, counted from level 1.
std::int64_t guildExpAt(const Tables& tables, int level);
/// From that level to the next; none at the top.
std::optional<std::int64_t> guildExpToRise(const Tables& tables, int level);

}  // namespace game
