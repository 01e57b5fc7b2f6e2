/*
 * Runs a knockout contest between guilds, from the sign-up through the paired stages to the
 * winner's tax. All that must last lies in the world's common "contest" record: who signed up, the
 * guilds of each stage, their names and their scores. No timer drives it: whoever asks goes
 * through Contest::of, which works out the current times and makes up for each draw or decision
 * that has fallen due. Guilds in neighbouring places are rivals, and the winners, kept in order,
 * form the next stage's list.
 */
#include "practice/guild/Contest.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "practice/guild/GuildFight.h"
#include "practice/residents/Residents.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr game::Time Minute = 60;

/// The short cycle: four minutes to sign up, one to prepare each stage, and two for the tax. Of the
/// first sign-up as much as a minute has gone at the start, and a player has yet to log in.
game::ContestTimes shortContest(game::Time start, game::Time now, int fightMinutes) {
    game::ContestTimes times;
    // Even entries follow after a minute of preparation, odd ones after a fight. With fights of 3
    // minutes the begins are at minutes 4, 5, 8, 9, 12 and so on.
    times.begins[1] = 4 * Minute;
    for (std::size_t i = 2; i < times.begins.size(); ++i) {
        times.begins[i] = times.begins[i - 1] + (i % 2 == 0 ? 1 : fightMinutes) * Minute;
    }
    const game::Time cycle = times.begins.back() + 2 * Minute;
    // Clients ask again at whole minutes.
    const game::Time first = start - start % Minute;
    // Goes back to the begin of the running cycle. In a cycle of 960 seconds, 2000 seconds after
    // the first begin, that was 80 seconds ago. Adding the cycle and taking the remainder again
    // keeps it from being negative.
    return times.later(now - ((now - first) % cycle + cycle) % cycle);
}

/// That of the week's Friday. Weeks begin on Monday.
game::ContestTimes weeklyContest(const game::Tables& tables, game::Time now) {
    // Any Monday at midnight would do. The remainder by whole weeks is the time gone since this
    // week's Monday, and four days on is Friday.
    const game::Time knownMonday = game::MkTime(2004, 1, 5, 0, 0, 0);
    const game::Time monday = now - (now - knownMonday) % (7 * game::SecondsOfDay);
    const auto times = game::ContestTimes::of(contestRules(tables));
    engine::check(times.has_value(), "the times of TB_guildblood do not follow each other");
    return times->later(monday + 4 * game::SecondsOfDay);
}

bool hasPlayers(const Guild& guild) {
    return std::ranges::any_of(guild.members, [](auto& one) { return !Residents::has(one.first); });
}

}  // namespace

Contest::Contest(Server& server) : mServer(server) {}

// Catches up before it hands out the contest, so callers find the stages and times as they stand
// now.
Contest& Contest::of(Server& server) {
    Contest& contest = server.shared<Contest>();
    contest.catchUp();
    return contest;
}

// A reference into the world's own data, so what is written through it needs no further step to be
// kept.
Value& Contest::record() const {
    return mServer.world().common("contest");
}

game::ContestTimes Contest::timesNow() const {
    const Calendar& calendar = mServer.calendar();
    const int minutes = mServer.settings().contestMinutes;
    return minutes > 0 ? shortContest(calendar.start(), calendar.now(), minutes)
                       : weeklyContest(mServer.tables(), calendar.now());
}

int Contest::status() const {
    return mTimes.statusAt(mServer.calendar().now());
}

// The times must be set first, as status() reads them. Another begin means a new contest: the
// fresh record drops the sign-ups, stages, scores and the tax mark together.
void Contest::catchUp() {
    mTimes = timesNow();
    if (record()["begin"].whole() != mTimes.begins.front()) {
        record() = Value::table({{"begin", mTimes.begins.front()}});
        mFights.clear();
    }
    // Each round appends one list. If only stage 1 is known and stage 3 has come, decide(1) writes
    // stage 2 and decide(2) writes stage 3.
    for (auto known = static_cast<int>(record()["stages"].length());
         known < game::stageOf(status()); ++known) {
        if (known == 0) {
            draw();
        } else {
            decide(known);
        }
    }
}

// Signing up

std::vector<const Guild*> Contest::entrants() const {
    const Guilds& guilds = mServer.shared<Guilds>();
    std::vector<const Guild*> signedUp;
    for (const auto& [place, id] : record()["signed"].entries()) {
        if (const Guild* guild = guilds.find(id.whole())) signedUp.push_back(guild);
    }
    // At least one slot is held back even when nobody has signed up.
    const std::size_t rivals = game::ContestSlots - std::max<std::size_t>(signedUp.size(), 1);
    std::vector<const Guild*> all;
    for (const auto& [id, guild] : guilds.all()) {
        if (all.size() < rivals && !hasPlayers(guild) && !hasSignedUp(guild)) all.push_back(&guild);
    }
    // Those who signed up come last, and so take the later places in the draw.
    all.insert(all.end(), signedUp.begin(), signedUp.end());
    return all;
}

bool Contest::hasSignedUp(const Guild& guild) const {
    return std::ranges::any_of(record()["signed"].entries(),
                               [&](const auto& one) { return one.second.whole() == guild.id; });
}

int Contest::signUp(const Guild& guild) {
    if (status() != game::SOCIATY_IN_SIGN_UP_TIME) return msgno::GUILD_BLOOD_CLOSED;
    // Asked before the limit, so a guild that is already in gets its success again, without a
    // second entry, even when the list is full.
    if (hasSignedUp(guild)) return msgno::SUCCESS;
    if (record()["signed"].length() >= game::ContestSlots) return msgno::GUILD_BLOOD_FULL;
    record().at("signed").append(guild.id);
    return msgno::SUCCESS;
}

// The stages

/// Residents take the slots that are left.
void Contest::draw() {
    std::vector<const Guild*> drawn = entrants();
    for (const auto& [id, guild] : mServer.shared<Guilds>().all()) {
        // Comparing addresses is enough, as both lists point to the guilds that Guilds holds.
        const bool isFree = guild.isRunByResidents() && std::ranges::count(drawn, &guild) == 0;
        if (isFree && drawn.size() < game::ContestSlots) drawn.push_back(&guild);
    }
    Value ids = Value::list({});
    for (const Guild* guild : drawn) {
        ids.append(guild->id);
        // The bracket takes its names from here, not from the guilds.
        record().at("names").set(guild->id, guild->name);
    }
    record().at("stages").append(ids);
}

// Keeps the order, so the winner of places 1 and 2 comes before that of 3 and 4, and they meet
// next. Deciding the last stage writes one list more, that of the winner.
void Contest::decide(int stage) {
    Value winners = Value::list({});
    for (const auto& [place, guild] : record()["stages"][stage].entries()) {
        if (isAhead(stage, guild.whole())) winners.append(guild);
    }
    record().at("stages").append(winners);
}

// Places count from 1, so 0 can mean that the guild is not in this stage.
int Contest::placeOf(int stage, std::int64_t guild) const {
    for (const auto& [place, id] : record()["stages"][stage].entries()) {
        if (id.whole() == guild) return whole(place);
    }
    return 0;
}

/// Residents do as well as their guild's level, and never fell all guardians by themselves.
double Contest::scoreOf(int stage, std::int64_t id) const {
    const Guild* guild = mServer.shared<Guilds>().find(id);
    if (guild == nullptr) return 0;
    const double unaided =
        guild->isRunByResidents() ? 0.3 + 0.06 * guild->level(mServer.tables()) : 0;
    // A guild run by residents at level 5 has 0.6 without a fight, and a noted score counts only
    // when it is higher.
    return std::max(unaided, record()["scores"][stage][id].number());
}

void Contest::noteScore(int stage, std::int64_t guild, double score) {
    const bool isOver = static_cast<int>(record()["stages"].length()) != stage;
    // Only the latest stage takes scores, and none once the rival has felled all. Otherwise a late
    // full score would make a tie, which the place would decide.
    if (isOver || scoreOf(stage, rivalOf(stage, guild)) >= AllFelled) return;
    const double best = std::max(score, record()["scores"][stage][guild].number());
    record().at("scores").at(stage).set(guild, best);
}

std::int64_t Contest::rivalOf(int stage, std::int64_t guild) const {
    const int place = placeOf(stage, guild);
    // Odd places pair with the next and even ones with the one before: 1 with 2, 3 with 4.
    return record()["stages"][stage][place % 2 == 1 ? place + 1 : place - 1].whole();
}

/// A tie goes to the upper of the two.
bool Contest::isAhead(int stage, std::int64_t guild) const {
    const double lead = scoreOf(stage, guild) - scoreOf(stage, rivalOf(stage, guild));
    return lead > 0 || (lead == 0 && placeOf(stage, guild) % 2 == 1);
}

Value Contest::bracket() const {
    Value stages = Value::list({});
    for (const auto& [stage, guilds] : record()["stages"].entries()) {
        Value pairs = Value::list({});
        for (const auto& [place, id] : guilds.entries()) {
            // The letter comes from the first stage and stays with the guild: place 3 there is C
            // in every later stage.
            const auto label = static_cast<char>('A' + placeOf(1, id.whole()) - 1);
            // Places 1 and 2 go to pair 1, places 3 and 4 to pair 2.
            pairs.at((place.whole() + 1) / 2)
                .append(Value::table({{"team_label", std::string(1, label)},
                                      {"guild_name", record()["names"][id.whole()]}}));
        }
        stages.append(pairs);
    }
    return stages;
}

std::shared_ptr<GuildFight> Contest::fightOf(const Guild& guild) {
    const int stage = game::stageOf(status());
    if (!game::isPreparation(status()) || placeOf(stage, guild.id) == 0) return nullptr;
    // The key holds the stage's begin and the guild, so repeated calls share one fight, while
    // rivals each get their own.
    std::shared_ptr<GuildFight>& fight = mFights[{mTimes.beginOf(status()), guild.id}];
    if (!fight) fight = std::make_shared<GuildFight>(mServer, guild, stage, mTimes);
    return fight;
}

bool Contest::isTaxDue(const Guild& guild) const {
    // The list after the last stage exists only once that is decided. Until then placeOf gives 0
    // and no tax is due.
    return placeOf(game::ContestStages + 1, guild.id) != 0 && !record()["isTaxPaid"].flag();
}

}  // namespace practice
