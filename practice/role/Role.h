#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Geometry.h"
#include "practice/server/World.h"
#include "src/base/NumberHelpers.h"
#include "src/base/TimeHelpers.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"

namespace game {
class AnyTable;
class Tables;
struct VIPRow;
}  // namespace game

namespace practice {

namespace msgno = game::msgno;
namespace protocolno = game::protocolno;
using game::whole;

class Place;
class Server;
class Session;
struct Request;

/// Where a role in play is. A place lasts as long as somebody is there.
struct Whereabouts {
    std::shared_ptr<Place> place{};
    engine::Point position{};
    /// Whether the client has loaded the map.
    bool isShown = false;
    /// Until then, by `Server::seconds`, his client shows him what a sweep has brought.
    double readsUntil = 0;
    /// The halo and the mounts that the others there know of.
    Value looks{};
    /// A message that opens a screen once the map is shown; 0 for none.
    int screen = 0;
};

/// A role and its world: what features work on. They need not ask whether its player is there; what
/// they tell him goes nowhere when he is not.
class Role : public engine::Owner {
public:
    /// `player` is whoever plays it, if somebody does.
    Role(Server& server, std::int64_t id, Session* player = nullptr)
        : id(id), mServer(server), mPlayer(player) {}

    const std::int64_t id;
    /// Nowhere unless it is in play.
    Whereabouts where;
    /// None while nobody plays it.
    Session* player() const { return mPlayer; }

    /// Tells its player something that he did not ask for.
    void push(int message, const Value& payload = {}, int code = msgno::SUCCESS);

    /// All that the world keeps about it.
    Value& record();
    /// What a feature keeps about it; an empty table at first. This is a copy: changes are handed
    /// back with `keep`, which refuses with an Error what is too large or too deep to be honest, so
    /// that no client can fill the world.
    Value kept(const std::string& feature);
    void keep(const std::string& feature, Value value);
    /// Changes these fields of its "basic" and tells its player. Money goes by `Purse.h`.
    void setBasics(const Value& fields);
    int level();
    int profession();
    /// What its VIP level grants; none for a level that the table lacks.
    const game::VIPRow* vip();
    /// Whether it is anywhere but in a town, its fight decided or not.
    bool isOnFightMap() const;
    /// Whether its client shows the town by now.
    bool seesTown() const { return where.isShown && !isOnFightMap(); }

    Server& server() { return mServer; }
    World& world();
    const game::Tables& tables() const;
    /// By the server's calendar.
    game::Time now() const;

private:
    Server& mServer;
    Session* const mPlayer;
};

/// Does something to a saved role, whether its player is there or not. Nothing for any other id.
void workOn(Server& server, std::int64_t id, const std::function<void(Role&)>& work);

/// Tells it to everybody whose role is in play.
void tellAll(Server& server, int message, const Value& payload);

/// Whether an update has taken that row out of the table. What a role has of it stays in his record
/// and is told to no client, for the row may come back. An empty table has lost none: a single
/// mistake in its text empties it.
bool isGone(const game::AnyTable& table, int id);

/// Draws by the server's chance.
bool isLucky(Role& role, int partsOfAMillion);

}  // namespace practice
