/*
 * Chooses what residents say, unasked in remark and as an answer in reply, from rows of the tables
 * that suit the level, the occasion and the rapport with the role. A remark leaves a topic behind,
 * which a following reply can take up for `TopicSeconds`. Both ways of speaking share one memory
 * of lines lately said, and leastHeard reads and updates it, so choosing a line there already
 * counts as saying it.
 */
#include "practice/social/Phrases.h"

#include <algorithm>

#include "practice/residents/Residents.h"
#include "practice/server/Server.h"
#include "practice/social/Rapport.h"
#include "practice/teams/Room.h"

namespace practice {

namespace {

/// For so long somebody can be asked about what he has said, and nobody says it again.
constexpr double TopicSeconds = 180;
/// Under which `mWornUntil` has what somebody has said.
constexpr std::int64_t Anybody = 0;
/// What somebody is asked about who has called for a team.
constexpr const char* AboutTeams = "组队";

// An empty list of subjects gives false. That is why retortTo tests for an empty `heard` by
// itself, while an empty `unless` rules nothing out.
bool isAbout(const std::string& words, const std::vector<std::string>& subjects) {
    return std::ranges::any_of(
        subjects, [&](const std::string& one) { return words.find(one) != words.npos; });
}

/// With what is known of that room, if the words name one.
std::string withRoom(std::string words, const Room* room) {
    if (room == nullptr) return words;
    // These stand for $1, $2 and $3: the name, the number, and one or two for the free seats, one
    // if a single seat is left. Each mark is replaced once, at its first place.
    const std::string facts[] = {room->copy().gamecopyname, std::to_string(room->number()),
                                 room->size() + 1 == Room::Seats ? "一个" : "两个"};
    for (std::size_t fact = 0; fact < std::size(facts); ++fact) {
        const std::string mark = "$" + std::to_string(fact + 1);
        const std::size_t at = words.find(mark);
        if (at != words.npos) words.replace(at, mark.size(), facts[fact]);
    }
    return words;
}

/// They speak of what both know.
int commonLevel(Role& role, std::int64_t resident) {
    // With a resident of level 30 and a role of level 12 this is 12, so rows above level 12 stay
    // out.
    return std::min(role.level(), role.server().shared<Residents>().levelOf(resident));
}

}  // namespace

std::string Phrases::remark(Role& listener, std::int64_t resident, const std::set<int>& occasions) {
    const int level = commonLevel(listener, resident);
    std::vector<const game::RemarkRow*> fitting;
    std::vector<std::string> lines;
    for (const game::RemarkRow* row : mServer.tables().TB_remark.byId()) {
        if (row->level > level || !occasions.contains(row->occasion)) continue;
        fitting.push_back(row);
        lines.push_back(row->said);
    }
    // leastHeard needs at least one line, as it dereferences the smallest element.
    if (fitting.empty()) return {};
    const std::size_t chosen = leastHeard(resident, lines);
    // `fitting` and `lines` grow together, so one index serves both. A new remark replaces the
    // resident's former topic.
    mTopics[resident] = {fitting[chosen], mServer.seconds()};
    return withRoom(lines[chosen], rapportOf(listener, resident).room);
}

Phrases::Reply Phrases::reply(Role& role, std::int64_t resident, const std::string& words) {
    const int level = commonLevel(role, resident);
    Rapport rapport = rapportOf(role, resident);
    // emplace reports false when the pair was there already, so having met counts from the second
    // reply on.
    if (!mMet.emplace(resident, role.id).second) {
        rapport.holds.insert(game::RetortRow::WhenIs::known);
    }
    const game::RetortRow* retort = retortTo(words, resident, level, rapport.holds);
    const game::RemarkRow* const topic = topicOf(resident);
    // The topic is taken up when the words lead to nothing definite or to a subject that the
    // remark itself mentions. Its `more` is given once, then the topic is erased; `topic` points
    // to the table row and outlives that. A remark without `more` is treated as a call for a team,
    // whatever was asked.
    if (topic != nullptr && retort != nullptr &&
        (retort->isVague || isAbout(topic->said, retort->heard))) {
        if (!topic->more.empty()) {
            mTopics.erase(resident);
            return {topic->more};
        }
        retort = retortTo(AboutTeams, resident, level, rapport.holds);
    }
    if (retort == nullptr) return {};
    const std::size_t chosen = leastHeard(resident, retort->said);
    return {withRoom(retort->said[chosen], rapport.room), retort->isVague};
}

const game::RemarkRow* Phrases::topicOf(std::int64_t resident) const {
    const auto topic = mTopics.find(resident);
    const bool isFresh =
        topic != mTopics.end() && mServer.seconds() - topic->second.since < TopicSeconds;
    return isFresh ? topic->second.remark : nullptr;
}

const game::RetortRow* Phrases::retortTo(const std::string& words, std::int64_t resident, int level,
                                         const std::set<int>& holds) const {
    bool isWorn = false;
    for (const game::RetortRow* row : mServer.tables().TB_retort.byId()) {
        const bool fits = (row->heard.empty() || isAbout(words, row->heard)) &&
                          !isAbout(words, row->unless) && row->level <= level &&
                          holds.contains(row->when);
        if (!fits || (isWorn && !row->isVague)) continue;
        // Once all lines of a fitting row were said by this resident within the last 180 seconds,
        // the rows after it must be vague to be taken, so he doesn't slip into another definite
        // answer. A row without `heard` can't wear out and so ends the search.
        isWorn = !row->heard.empty() && std::ranges::all_of(row->said, [&](const auto& line) {
            return hasJustSaid(resident, line);
        });
        if (!isWorn) return row;
    }
    return nullptr;
}

bool Phrases::hasJustSaid(std::int64_t resident, const std::string& line) const {
    const auto worn = mWornUntil.find({resident, line});
    return worn != mWornUntil.end() && mServer.seconds() < worn->second;
}

std::size_t Phrases::leastHeard(std::int64_t resident, const std::vector<std::string>& lines) {
    const auto wear = [&](const std::string& line) {
        // Pairs compare by their first part, and false comes before true: lines he hasn't just
        // said himself win, then those with the earliest time from anybody. A line never said is
        // entered with 0 and so beats one worn until 300.
        return std::pair(hasJustSaid(resident, line), mWornUntil[{Anybody, line}]);
    };
    const auto least = wear(*std::ranges::min_element(lines, {}, wear));
    std::vector<std::size_t> found;
    for (std::size_t index = 0; index < lines.size(); ++index) {
        if (wear(lines[index]) == least) found.push_back(index);
    }
    // Several lines can tie, as unsaid ones do at 0; chance decides among them.
    const std::size_t chosen = mChance.oneOf(found);
    // Said at second 100, the line is worn until 280, for him and for the choice of others.
    for (const std::int64_t speaker : {resident, Anybody})
        mWornUntil[{speaker, lines[chosen]}] = mServer.seconds() + TopicSeconds;
    return chosen;
}

}  // namespace practice
