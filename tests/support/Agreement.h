/*
 * Compares the client's state with the practice server's records, one feature after the other, and
 * words the first mismatch for a test to print. Each comparing method brings both sides into
 * Values of the same shape and hands them to same(), which lets firstDifference() walk through
 * them. Only the first mismatch is kept, so the order of the comparisons decides which one is
 * reported. The constructor does all of this at once, and the result does not follow later
 * changes: after further play a new object is needed. The arena is compared only on request, on
 * top of the rest.
 */
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "practice/guild/Guilds.h"
#include "src/rules/growth/SkillClass.h"
#include "src/state/bag/DTBag.h"
#include "src/state/challenges/DTPVP.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/growth/CacheBaiYao.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/state/growth/HeroBookMgr.h"
#include "src/state/growth/UIHaloMgr.h"
#include "src/state/growth/UIMountMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/skills/CacheSkill.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/state/social/CacheFriend.h"
#include "src/state/social/CacheMail.h"
#include "tests/support/PlayedRole.h"

namespace game {

/// Holds what the client knows of the role in play against what the server keeps of it.
///
///     EXPECT_EQ(Agreement(*this).difference(), "");
class Agreement {
public:
    // The role is kept by reference and has to outlive this object, since withArena() still reads
    // from it.
    explicit Agreement(const PlayedRole& role) : mRole(role) {
        compareRole();
        compareItems();
        compareDeeds();
        compareGrowth();
        compareContacts();
    }

    /// The server tells of the arena only when it is asked.
    Agreement& withArena() {
        const Value arena = truth("arena");
        Value shop = Value::table();
        for (const auto& [seat, offer] : the<DTPVP>().shop) {
            // The client's isBought is held against the server's field "common", as 0 or 1.
            shop.set(seat,
                     Value::table({{"item_id", offer.item_id}, {"common", int{offer.isBought}}}));
        }
        same("arena's points", the<DTPVP>().player_info.point, arena["point"].whole());
        same("arena's shop", shop, only({"item_id", "common"}, arena["shop"]));
        return *this;
    }

    /// The first one; "" when they agree.
    const std::string& difference() const { return mDifference; }

private:
    /// Where the client first knows something else than the server; "" when they agree. What the
    /// server leaves out is 0 or empty.
    static std::string firstDifference(const std::string& place, const Value& client,
                                       const Value& server) {
        // Two tables are compared entry by entry. A table against anything else goes on to the
        // comparison of single values below and differs there, unless the client's is empty and
        // the server has nothing.
        if (client.isTable() && server.isTable()) {
            // The keys of both sides together, so an entry that only one side has is found too.
            // The set is ordered, which makes the first difference the one with the lowest key.
            std::set<engine::Key> keys;
            for (const Value& side : {client, server}) {
                for (const auto& [key, entry] : side.entries()) keys.insert(key);
            }
            for (const engine::Key& key : keys) {
                // The place grows on the way down: a wrong count in grid 3 of the bag is reported
                // as "bag 3 count".
                const std::string difference =
                    firstDifference(place + " " + key.text(), client[key], server[key]);
                if (!difference.empty()) return difference;
            }
            return "";
        }
        // The allowance goes one way: a 0 or an empty table of the client may be left out by the
        // server, but nothing excuses what the client itself lacks.
        const bool isNone = client == Value(0) || client == Value::table();
        // Some servers write their numbers as texts.
        const bool isSame = client.text() == server.text() && client.isTable() == server.isTable();
        // The number 5 and the text "5" agree, as their texts are equal. Both must also be tables
        // or both not, so that a table cannot pass for a text that reads the same.
        if (isSame || (isNone && server.isNothing())) return "";
        return place + ": the client knows " + engine::writeJson(client) + ", the server " +
               engine::writeJson(server);
    }

    // Takes any container of numbers. For a Value the overload below is chosen, as a plain
    // function goes before a template that fits equally well.
    template <class Numbers>
    static Value listOf(const Numbers& numbers) {
        return Value::list(std::vector<Value>(numbers.begin(), numbers.end()));
    }

    /// The same as the server keeps them, some of them as text.
    static Value listOf(const Value& kept) {
        // whole() makes numbers of the texts, and appending them one by one gives both sides
        // places counted in the same way.
        Value numbers = Value::list({});
        for (const auto& [place, number] : kept.entries()) numbers.append(number.whole());
        return numbers;
    }

    template <class Number>
    static Value tableOf(const std::map<int, Number>& numbers) {
        Value table = Value::table();
        for (const auto& [id, number] : numbers) table.set(id, number);
        return table;
    }

    /// Grids or slots by their numbers. Each side counts the seconds of what spoils by itself.
    static Value stacksOf(const std::map<int, ItemRecord>& grids) {
        // The time left becomes a mere yes or no: 30 seconds on one side and 29 on the other both
        // give true. The exact numbers would differ from one moment to the next.
        Value stacks = Value::table();
        for (const auto& [grid, item] : grids) {
            stacks.set(grid, Value::table({{"id", item.itemID},
                                           {"count", item.itemCount},
                                           {"spoils", item.itemTime > 0},
                                           {"strength", item.itemStr},
                                           {"step", item.itemStep}}));
        }
        return stacks;
    }
    /// The same as the server keeps them.
    static Value stacksOf(const Value& kept) {
        // Goes through ItemRecord and the overload above, so both sides end up with the same
        // fields and defaults.
        std::map<int, ItemRecord> grids;
        for (const auto& [grid, values] : kept.entries()) {
            grids[static_cast<int>(grid.whole())] = ItemRecord::of(values);
        }
        return stacksOf(grids);
    }

    /// These fields of each entry.
    static Value only(const std::vector<engine::Key>& fields, const Value& entries) {
        Value chosen = Value::table();
        for (const auto& [id, entry] : entries.entries()) {
            // The empty table has to be there first, because at(id) below writes into it. A field
            // that the entry lacks is asked for all the same and compared as left out.
            chosen.set(id, Value::table());
            for (const engine::Key& field : fields) chosen.at(id).set(field, entry[field]);
        }
        return chosen;
    }

    Value truth(const char* feature) const { return mRole.truth(feature); }
    void same(const std::string& what, const Value& client, const Value& server) {
        // Once something is noted, later comparisons are skipped and cannot overwrite it.
        if (mDifference.empty()) mDifference = firstDifference(what, client, server);
    }

    void compareRole() {
        const auto& role = the<DTRole>();
        Value basic = Value::table({{"name", role.name},
                                    {"profession", role.profession},
                                    {"sex", role.sex},
                                    {"exp", role.exp},
                                    {"SP", role.SP},
                                    {"money", role.money},
                                    {"gold", role.gold},
                                    {"lock_gold", role.lock_gold},
                                    {"recharge_gold", role.recharge_gold},
                                    {"honor", role.honor},
                                    {"vip", role.vip},
                                    {"vip_data", role.vip_data},
                                    {"energy", role.energy},
                                    {"max_energy", role.max_energy},
                                    {"buy_energy", role.buy_energy},
                                    {"guildID", role.guildID},
                                    {"strgcd_time", role.strgcd_time},
                                    {"strgcd_status", role.strgcd_status},
                                    {"playerid", role.playerid},
                                    {"equip_up_data", role.equip_up_data},
                                    {"halo_data", role.halo_data},
                                    {"mount_data", role.mount_data}});
        // Fields without a member of their own are added here. The comparison covers the keys of
        // both sides, so a field of the server that is in neither place is reported, unless it is
        // put right below.
        for (const auto& [field, value] : role.others) basic.set(field, value);
        // Null when the role is in no guild; id 0 and an empty name are then expected of the
        // client.
        const practice::Guild* const guild =
            mRole.server->shared<practice::Guilds>().of(mRole.playerId);
        // The guild's id is taken from the guilds themselves and replaces whatever the role's own
        // record says.
        same("basic", basic, truth("basic").set("guildID", guild ? guild->id : 0));
        // Both sides are the client's here: the level it has stored against the one getLevel()
        // gives.
        same("level", role.mLevel, role.getLevel());
        same("guild", role.mGuildName, guild ? guild->name : "");
        same("worn", stacksOf(role.mBodyGrid), stacksOf(truth("worn")));
    }

    void compareItems() {
        const auto& bag = the<DTBag>();
        same("bag", stacksOf(bag.mBagGrid), stacksOf(truth("bag")));
        // Also within the client: its two views of the bag must hold equally many entries.
        same("all of the bag", bag.mAllMap.size(), bag.mBagGrid.size());

        const auto& forge = the<CacheRefineSoul>().getRefineSoulData();
        // Built with the two fields that only() picks from the server's drugs; another field on
        // one side alone would count as a difference.
        Value drugs = Value::table();
        for (const auto& [id, drug] : forge.drugData) {
            drugs.set(id, Value::table(
                              {{"activate", int{drug.activate}}, {"use_count", drug.use_count}}));
        }
        same("recipes", listOf(forge.forgeData), listOf(truth("forge")["recipes"]));
        same("pills", drugs, only({"activate", "use_count"}, truth("forge")["drugs"]));
        same("souls", tableOf(the<CacheBaiYao>().getBaiYaoData()), truth("souls")["owned"]);
    }

    void compareDeeds() {
        same("skills", tableOf(the<CacheSkill>().getAllSkillData()), truth("skills"));
        // A copy, as the normal seats are cut below and the client's own must stay as they are.
        CacheSkillQuickSet::Seats seats = the<CacheSkillQuickSet>().getSkillQuickPositon();
        // A stored seat may be of an older level, if the answer to an upgrade was lost: the skill
        // lies there as far as it is learned. Behind these the client seats what else it knows.
        Value stored = Value::list({});
        for (const auto& [place, row] : truth("seats")["normal"].entries()) {
            // Takes the class from the stored row and the level from the learned skills: if the
            // class is 1200 and its learned level 3, 1203 is expected, whatever level the row was
            // stored with.
            const int skill = skillClassOf(static_cast<int>(row.whole()));
            stored.append(skill + truth("skills")[skill].whole());
        }
        // Cuts off the seats the client filled by itself. With 6 known and 4 stored, 4 are
        // compared; with 3 known, the smaller size keeps resize() from adding a 0, and the fourth
        // is reported as lacking.
        seats.normal.resize(std::min(seats.normal.size(), stored.size()));
        same("normal seats", listOf(seats.normal), stored);
        same("assist seats", listOf(seats.assist), listOf(truth("seats")["assist"]));

        Value quests = Value::table();
        const auto& tasks = the<CacheTask>().getTasks();
        for (const TaskEntry& quest : tasks) {
            quests.set(quest.id, Value::table({{"state", quest.state},
                                               {"order", quest.order},
                                               {"star", quest.star},
                                               {"ring", quest.ring.value_or(0)}}));
        }
        // The table is keyed by id, so a quest listed twice would vanish in it; the length of the
        // list still shows it.
        same("number of quests", tasks.size(), truth("quests").size());
        same("quests", quests, only({"state", "order", "star", "ring"}, truth("quests")));

        const auto& copies = the<CacheFuben>();
        // The key in a copy's entry whose value is held against getFubenStar().
        constexpr int Stars = 2;
        Value passed = Value::table();
        for (const int level : copies.getPassedFubenIdTable()) {
            passed.set(level, Value::table({{Stars, copies.getFubenStar(level)}}));
        }
        // As with the quests, a level listed twice shows only in the number.
        same("number of copies", copies.getPassedFubenIdTable().size(), truth("copies").size());
        same("copies", passed, only({Stars}, truth("copies")));
    }

    void compareGrowth() {
        same("books", tableOf(the<HeroBookMgr>().expList), truth("books"));
        const HaloData& halo = the<UIHaloMgr>().haloData;
        // The server's record is read by the client's own HaloData::of(), so both sides are
        // compared after the same conversion.
        same("halo", halo.exp, HaloData::of(truth("halo")).exp);
        same("shown halo", halo.cur_halo_id, HaloData::of(truth("halo")).cur_halo_id);
        const MountData& known = the<UIMountMgr>().mountData;
        const MountData kept = MountData::of(truth("mount"));
        same("ridden mount", known.cur_mount_id, kept.cur_mount_id);
        // The records are compared as a whole, without saying which part differs. The two fixed
        // words are never equal, so same() is sure to report it.
        if (known != kept) same("mounts", "others", "these");
    }

    void compareContacts() {
        const Value contacts = truth("contacts");
        const CacheFriend& friends = the<CacheFriend>();
        // Of the contacts only the numbers are compared, not who they are.
        same("friends", friends.getFriendList().size(), contacts["friends"].size());
        same("applicants", friends.getApplyList().size(), contacts["applicants"].size());
        // Today's number is used and not the visitor list, which the client can clear while the
        // server still remembers the visits.
        same("visitors", friends.getTodayVisitorNum(), contacts["visitors"].size());
        Value letters = Value::table();
        for (const auto& [id, mail] : the<CacheMail>().getInstance()) {
            letters.set(id, Value::table({{"title", mail.title}, {"read_state", mail.read_state}}));
            // What a letter holds is compared after the same reading as the client's, and by the
            // number of its things only.
            const MailRecord kept = MailRecord::of(truth("mail")[id]);
            same("things in a letter", mail.item.size(), kept.item.size());
            same("money in a letter", mail.money, kept.money);
            same("collected letter", mail.isCollected, kept.isCollected);
        }
        // Comes after the loop, when the table is complete; a letter that only the server has is
        // found here.
        same("mail", letters, only({"title", "read_state"}, truth("mail")));
    }

    const PlayedRole& mRole;
    std::string mDifference;
};

}  // namespace game
