// What residents do about guilds: they run eight, admit and promote who comes, and apply to those
// that players run.

#include <algorithm>

#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "practice/server/Server.h"
#include "practice/social/Chat.h"

namespace practice {

namespace {

// From level and members residentGuilds() derives the experience, the bank and what each member
// has contributed.
struct Charter {
    const char* name;
    int level;
    int members;
    const char* announcement;
};
// The order counts: a guild's place in this list gives its id and decides which residents belong
// to it.
constexpr Charter Charters[] = {
    {"听雨楼", 6, 19, "周五争霸，谁也不许说家里炖着汤。"},
    {"不归剑庐", 5, 17, "剑可以钝，人不能迟到。"},
    {"半山茶寮", 4, 15, "先喝茶，后打架。茶钱记在会长账上。"},
    {"潮生阁", 3, 14, "涨潮练剑，退潮捡螺。"},
    {"白狐坡夜行社", 3, 12, "白天别找我们。"},
    {"一苇渡", 2, 11, "船小，心齐。新来的先学划桨。"},
    {"青竹帮", 2, 9, "每日捐一点，商店早开张。"},
    {"满座堂", 1, 20, "椅子不够了，真不够了。"},
};
/// Every tenth resident goes to the same guild, so each has old and young ones and some stay free.
constexpr std::size_t Stride = 10;

constexpr game::Time SecondsToAdmit = 3;
constexpr game::Time SecondsBetweenApplicants = 20;
constexpr std::size_t MostApplicants = 3;
/// The contribution for which a resident president gives a rank.
constexpr std::pair<std::int64_t, int> Promotions[] = {{5000, game::Protector},
                                                       {1000, game::Elder}};

// Goes through the guilds for one role and lets the first admit it that residents run, that has
// waited long enough and that has room. A guild that is full or still waiting is passed over, not
// waited for. It ends with the first admission, as a role belongs to one guild.
void answerApplications(Server& server, Guilds& guilds, std::int64_t roleId) {
    for (const auto& [id, guild] : guilds.all()) {
        if (!guild.applicants.contains(roleId) || !guild.isRunByResidents()) continue;
        if (server.calendar().now() < guild.applicants.at(roleId) + SecondsToAdmit) continue;
        if (guild.isFull(server.tables())) continue;
        guilds.admit(guild, roleId);
        sayInGuild(server, id, guild.president(), "来了就是自家人，随便坐。");
        return;
    }
}

void promote(Guilds& guilds, const Guild& guild, std::int64_t roleId) {
    // This has to be a reference to the member itself. With a contribution of 6000 the first row
    // makes a plain member Protector, and the second row must see that new rank, or it would make
    // an Elder of it again. Since only a larger number is replaced, nobody loses rank here.
    const Guild::Member& member = guild.members.at(roleId);
    for (const auto& [needed, power] : Promotions) {
        if (member.contribution >= needed && member.power > power)
            guilds.appoint(guild, roleId, power);
    }
}

/// Its president keeps in "guild" when the "next" one comes.
void sendApplicant(Role& president, Guilds& guilds, const Guild& guild) {
    Server& server = president.server();
    const game::Time now = server.calendar().now();
    const game::Time next = president.kept("guild")["next"].whole();
    if (now < next) return;
    // The next time is noted before the guild is looked at, so a guild that is full or has enough
    // applicants is tried again after 20 seconds and not every second.
    president.keep("guild", president.kept("guild").set("next", now + SecondsBetweenApplicants));
    // A first call finds 0 and only starts the clock: at 1000 it notes 1020, and the first
    // applicant can come then.
    if (next == 0 || guild.applicants.size() >= MostApplicants) return;

    std::vector<std::int64_t> free = Residents::all();
    std::erase_if(free, [&](auto id) { return guilds.of(id) || guild.applicants.contains(id); });
    if (free.empty() || guild.isFull(server.tables())) return;
    const std::int64_t applicant = server.chance().oneOf(free);
    guilds.change(guild, [&](Guild& changed) { changed.applicants[applicant] = now; });
}

// A role without a guild has its applications looked at, a member of a residents' guild its rank,
// and a player who is president gets applicants. Other members of players' guilds need nothing.
void attendTo(Role& role) {
    Guilds& guilds = role.server().shared<Guilds>();
    const Guild* guild = guilds.of(role.id);
    if (guild == nullptr) {
        answerApplications(role.server(), guilds, role.id);
    } else if (guild->isRunByResidents()) {
        promote(guilds, *guild, role.id);
    } else if (guild->president() == role.id) {
        sendApplicant(role, guilds, *guild);
    }
}

}  // namespace

std::vector<Guild> residentGuilds(const game::Tables& tables) {
    std::vector<Guild> guilds;
    for (const Charter& charter : Charters) {
        // The number of guilds made so far gives the id, from 1 on, and below the first resident
        // as well, so the guild may join the list only at the end of its round.
        Guild guild{.id = std::ssize(guilds) + 1,
                    .name = charter.name,
                    .exp = game::guildExpAt(tables, charter.level) + 900 * charter.members,
                    .bank = 37000 * charter.level * charter.members,
                    .announcement = charter.announcement};
        for (int place = 0; place < charter.members; ++place) {
            // A president, a protector, two elders.
            const int power = place < 3    ? game::President + place
                              : place == 3 ? game::Elder
                                           : game::PlainMember;
            // The first guild takes residents 0, 10, 20 and so on, the second 1, 11, 21. The
            // farthest is 7 + 10 * 19 = 197, so there must be at least 198 residents.
            // Contributions fall with the place: at level 6 with 19 members the president has 240
            // * 6 * 19 / 2 = 13680, the last one 1440 / 20 = 72.
            guild.members[Residents::all()[guilds.size() + Stride * place]] = {
                power, 240 * charter.level * (charter.members - place) / (place + 2)};
        }
        guilds.push_back(guild);
    }
    return guilds;
}

void addResidentGuilds(Features& features) {
    features.everySecond(attendTo);
}

}  // namespace practice
