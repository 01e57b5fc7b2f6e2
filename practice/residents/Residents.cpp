/*
 * Makes up residents from their ids and lets the rest of the server ask about them and about saved
 * roles in the same way. The id seeds a generator of its own, from which profession, gear and
 * upgrades are drawn, while name and level are reckoned from the id's place in the row. Trained
 * records and powers are kept in memory once asked for. The free functions below the class look at
 * the id first and turn either to the residents or to the saved world.
 */
#include "practice/residents/Residents.h"

#include <algorithm>
#include <numeric>
#include <tuple>

#include "practice/growth/Tracks.h"
#include "practice/role/Growth.h"
#include "practice/role/Heroes.h"
#include "practice/role/Sheets.h"
#include "practice/server/Server.h"
#include "src/rules/growth/SkillClass.h"
#include "src/rules/items/ItemRecord.h"

namespace practice {

namespace {

constexpr std::int64_t FirstResident = 1001;
constexpr int LowestLevel = 8;
constexpr int HighestLevel = 60;
/// So many have gone on beyond it: the first to the end of the tables, the next not quite so far.
constexpr int Veterans = 14;
constexpr int HighestVeteran = 130;
constexpr int LevelsBetweenVeterans = 5;
constexpr int BodySlots = 8;
/// The row of TB_name with the given names.
constexpr int GivenNames = 2;
constexpr int Peers = 24;

/// The best piece for each slot that is no finer than `quality`.
Value gearOf(const game::Tables& tables, const Hero& hero, int quality) {
    // Tuples compare from the left, so a piece within `quality` beats a finer one whatever their
    // levels: for quality 3, one of level 20 and quality 3 wins over one of level 30 and quality
    // 5. The finer one still fills a slot that has nothing else. The id settles what is left, so
    // the choice does not hang on the order of the table.
    const auto worth = [quality](const game::EquipmentRow& piece) {
        return std::tuple(piece.quality <= quality, piece.lv, piece.quality, piece.id);
    };
    std::map<int, const game::EquipmentRow*> best;
    for (const game::EquipmentRow& piece : tables.TB_equipment) {
        const bool isHis = piece.profession == 0 || piece.profession == hero.profession;
        if (!isHis || piece.lv > hero.level) continue;
        // A reference into the map: a slot seen for the first time holds null until the next line
        // fills it.
        const game::EquipmentRow*& held = best[piece.dress_location];
        if (held == nullptr || worth(piece) > worth(*held)) held = &piece;
    }
    Value worn = Value::table();
    for (const auto& [slot, piece] : best) {
        worn.set(slot, game::ItemRecord{.itemID = piece->id, .itemCount = 1}.values());
    }
    return worn;
}

/// Every skill as far as the level allows.
Value skillsOf(const game::Tables& tables, const Hero& hero) {
    Value skills = Value::table();
    for (const game::SkillLevRow& row : tables.TB_skill_lev) {
        const bool isHis = row.profession == game::SkillLevRow::ProfessionIs::everybody ||
                           row.profession == hero.profession;
        if (!isHis || row.player_lev > hero.level) continue;
        const int skill = game::skillClassOf(row.id);
        // The id less its class is how far the skill has come. Keeping the greater one makes the
        // order of the rows unimportant.
        skills.set(skill, std::max(row.id - skill, whole(skills[skill])));
    }
    return skills;
}

// Between half of `most` and all of it for each slot: a `most` of 43 gives 21 to 43, and 0 gives
// zeros.
Value slotLevels(engine::Random& chance, int most) {
    Value levels = Value::list({});
    for (int slot = 1; slot <= BodySlots; ++slot) levels.append(chance.whole(most / 2, most));
    return levels;
}

}  // namespace

const std::vector<std::int64_t>& Residents::all() {
    // Counted up once, at the first call: 1001 to 1200.
    static const std::vector<std::int64_t> ids = [] {
        std::vector<std::int64_t> counted(Count);
        std::iota(counted.begin(), counted.end(), FirstResident);
        return counted;
    }();
    return ids;
}

bool Residents::has(std::int64_t id) {
    return id >= FirstResident && id < FirstResident + Count;
}

Value Residents::record(std::int64_t id) {
    // Comes before the map is touched, or asking for a stranger would leave an empty record
    // behind.
    if (!has(id)) return {};
    Value& known = mRecords[id];
    if (known.isNothing()) known = workOut(id, levelOf(id), true);
    return known;
}

// The level is the caller's and need not be the resident's own, so this neither reads nor fills
// the kept records.
Value Residents::recordAt(std::int64_t id, int level) const {
    return workOut(id, level, false);
}

/// Two given names, which the dice of the role screen never throw. The second is a different number
/// of places further in each round through the list, so no pair comes twice.
std::string Residents::nameOf(std::int64_t id) const {
    const game::NameRow* row = mServer.tables().TB_name.find(GivenNames);
    if (row == nullptr || row->name.empty()) return "过客" + std::to_string(id);
    const std::size_t count = row->name.size();
    const auto number = static_cast<std::size_t>(id - FirstResident);
    // With 100 names, number 0 takes places 0 and 83, and number 100, a round later, takes 0 and
    // 84.
    return row->name[number % count] + row->name[(number * 7 + number / count + 83) % count];
}

/// Many are young and few are old.
int Residents::levelOf(std::int64_t id) const {
    const auto number = static_cast<int>(id - FirstResident);
    // 130, 125, 120 and so on, down to 65 for number 13.
    if (number < Veterans) return HighestVeteran - number * LevelsBetweenVeterans;
    const double seniority = 1 - static_cast<double>(id - FirstResident) / Count;
    // Grows from almost 0 for the newest towards 1, slowly at first. Number 100 has a seniority of
    // 0.5, which gives 0.3125; of 55 levels that is 17, so he is at level 25. Number 14 comes to
    // 56 and number 199 to 8. Levels never rise with the id, which `peersAt` relies on.
    const double grown = seniority * (1 + 3 * seniority) / 4;
    return std::min(LowestLevel + static_cast<int>((HighestLevel - LowestLevel + 3) * grown),
                    HighestLevel);
}

std::int64_t Residents::powerOf(std::int64_t id) {
    // Worked out once and then kept, so a later change to the record would not show here.
    if (!mPowers.contains(id)) mPowers.emplace(id, mServer.shared<Sheets>().powerOf(record(id)));
    return mPowers.at(id);
}

std::int64_t Residents::named(const std::string& name) const {
    // Works out the names one after the other until one fits. 0 can stand for nobody because the
    // ids begin at 1001.
    const auto found = std::ranges::find(all(), name, [this](auto id) { return nameOf(id); });
    return found == all().end() ? 0 : *found;
}

std::vector<std::int64_t> Residents::peersAt(int level) const {
    std::vector<std::int64_t> peers;
    // Goes from the newest back, so the lowest levels that suffice come first: for level 25 these
    // are the ids 1101 down to 1078.
    for (auto id = all().rbegin(); id != all().rend() && std::ssize(peers) < Peers; ++id) {
        if (levelOf(*id) >= level) peers.push_back(*id);
    }
    return peers;
}

std::vector<std::int64_t> Residents::draw(int count, int level) {
    std::vector<std::int64_t> peers = peersAt(level);
    std::vector<std::int64_t> drawn;
    while (std::ssize(drawn) < count && !peers.empty()) {
        const auto chosen = peers.begin() + mServer.chance().whole(0, std::ssize(peers) - 1);
        drawn.push_back(*chosen);
        // Whoever is drawn leaves the peers, so nobody comes twice. As there are at most 24 peers,
        // a greater `count` gives no more than that.
        peers.erase(chosen);
    }
    return drawn;
}

engine::Random& Residents::whims() {
    // Takes a single number from the server's chance, at first use. What is drawn from the whims
    // afterwards leaves the server's own sequence alone.
    if (!mWhims) mWhims.emplace().seed(mServer.chance().whole(0, INT32_MAX));
    return *mWhims;
}

Value Residents::workOut(std::int64_t id, int level, bool isTrained) const {
    const game::Tables& tables = mServer.tables();
    engine::Random chance;
    // The same id gives the same draws each time, so the order of the draws below is part of who a
    // resident is. Another draw in between would change the gear of them all.
    chance.seed(static_cast<std::uint64_t>(id));
    const Hero hero{.account = "",
                    .name = nameOf(id),
                    .profession = static_cast<int>(chance.whole(1, Professions)),
                    .level = level};
    Value record = plainRole(tables, id, hero);
    // Drawn even for the untrained, who do not get them. Otherwise the quality of the gear, drawn
    // next, would differ between `record` and `recordAt`.
    const Value upgrades = Value::table({{"up_lev", slotLevels(chance, hero.level / 3)},
                                         {"up_quality", slotLevels(chance, hero.level / 15)}});
    record.set("worn", gearOf(tables, hero, static_cast<int>(chance.whole(2, 5))));
    record.set("skills", skillsOf(tables, hero));
    if (!isTrained) return record;
    record.at("basic").set("equip_up_data", upgrades);
    record.set("halo", usualHalo(tables, hero.level));
    record.set("mount", usualMounts(tables, hero.profession, hero.level));
    record.set("books", usualBooks(tables, hero.level));
    return record;
}

Value recordOf(Server& server, std::int64_t id) {
    return Residents::has(id) ? server.shared<Residents>().record(id)
                              : server.world().players()[id];
}

std::string nameOf(Server& server, std::int64_t id) {
    return recordOf(server, id)["basic"]["name"].text();
}

std::int64_t powerOf(Server& server, std::int64_t id) {
    // A saved role can change between two calls, so its power is worked out each time.
    return Residents::has(id) ? server.shared<Residents>().powerOf(id)
                              : server.shared<Sheets>().powerOf(recordOf(server, id));
}

bool areTwins(Server& server, std::int64_t one, std::int64_t other) {
    const auto professionOf = [&](std::int64_t id) {
        return recordOf(server, id)["basic"]["profession"];
    };
    return professionOf(one) == professionOf(other);
}

std::int64_t firstUnlike(Server& server, std::int64_t id, const std::vector<std::int64_t>& people) {
    const auto found =
        std::ranges::find_if(people, [&](std::int64_t one) { return !areTwins(server, id, one); });
    if (found != people.end()) return *found;
    // When all are twins of him, a twin is better than nobody.
    return people.empty() ? 0 : people.front();
}

std::int64_t whoIsCalled(Server& server, const std::string& name) {
    // Saved roles go first, so a player who bears a resident's name is the one found.
    const std::int64_t saved = server.world().playerNamed(name);
    return saved != 0 ? saved : server.shared<Residents>().named(name);
}

bool isOnline(Server& server, std::int64_t id) {
    return Residents::has(id) ? id != Residents::Away : id != 0 && server.playing(id) != nullptr;
}

std::vector<std::int64_t> everybody(Server& server) {
    // A copy, to which the saved roles are added behind the residents. Rankings settle equal
    // scores by this order.
    std::vector<std::int64_t> ids = Residents::all();
    for (const auto& [id, record] : server.world().players().entries()) {
        // Names, experience and profession are read from `basic`; an entry without it could not be
        // ranked or shown.
        if (record.has("basic")) ids.push_back(id.whole());
    }
    return ids;
}

Value cardOf(Server& server, std::int64_t id) {
    const Value record = recordOf(server, id);
    return Value::table({{"player_id", id},
                         {"player_name", record["basic"]["name"]},
                         {"player_lv", levelOf(server.tables(), record)},
                         {"fight", powerOf(server, id)},
                         {"profession", record["basic"]["profession"]}});
}

}  // namespace practice
