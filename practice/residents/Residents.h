#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "engine/data/Value.h"

namespace practice {

class Server;

/// The people who live on the practice server, so that one person alone finds rankings, rivals and
/// company there. Each is a role like those of the world, with a name, a level, gear and skills,
/// but follows from his id and the tables alone: nothing is saved, and nobody is worked out before
/// he is asked for. There is one: `server.shared<Residents>()`.
class Residents {
public:
    static constexpr int Count = 200;
    /// The one who is never online.
    static constexpr std::int64_t Away = 1100;

    explicit Residents(Server& server) : mServer(server) {}

    /// Their ids, which no saved role has, from the most seasoned to the newest.
    static const std::vector<std::int64_t>& all();
    static bool has(std::int64_t id);

    /// As the world would keep him; nothing for an id that is no resident's.
    engine::Value record(std::int64_t id);
    /// As he comes along to a dungeon of that level: with what is worn there, and without all that
    /// takes days of training, so that players are ahead of him.
    engine::Value recordAt(std::int64_t id, int level) const;
    std::string nameOf(std::int64_t id) const;
    int levelOf(std::int64_t id) const;
    std::int64_t powerOf(std::int64_t id);
    /// Who is called so; 0 for nobody.
    std::int64_t named(const std::string& name) const;
    /// Those who have just reached `level`, a few dozen at most.
    std::vector<std::int64_t> peersAt(int level) const;
    /// So many different ones of them, drawn by chance. Fewer when not that many have come so far.
    std::vector<std::int64_t> draw(int count, int level);
    /// For what they do by themselves, so that company changes no fight and no drop.
    engine::Random& whims();

private:
    engine::Value workOut(std::int64_t id, int level, bool isTrained) const;

    Server& mServer;
    std::map<std::int64_t, engine::Value> mRecords;
    std::map<std::int64_t, std::int64_t> mPowers;
    std::optional<engine::Random> mWhims;
};

/// What is known of a saved role or a resident; nothing when the id is neither.
engine::Value recordOf(Server& server, std::int64_t id);
std::string nameOf(Server& server, std::int64_t id);
std::int64_t powerOf(Server& server, std::int64_t id);

/// Whether the two look alike, as all of one profession do.
bool areTwins(Server& server, std::int64_t one, std::int64_t other);
/// The first of these who is no twin of him, or the first of all; 0 for nobody.
std::int64_t firstUnlike(Server& server, std::int64_t id, const std::vector<std::int64_t>& people);

/// The id of the saved role or the resident who is called so; 0 for nobody.
std::int64_t whoIsCalled(Server& server, const std::string& name);

/// A role in play, or a resident who is not away.
bool isOnline(Server& server, std::int64_t id);

/// The ids of all saved roles and all residents.
std::vector<std::int64_t> everybody(Server& server);

/// What lists say of a role: {player_id, player_name, player_lv, fight, profession}.
engine::Value cardOf(Server& server, std::int64_t id);

}  // namespace practice
