#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Geometry.h"
#include "practice/server/Line.h"
#include "practice/server/World.h"
#include "src/base/NumberHelpers.h"
#include "src/base/TimeHelpers.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"

namespace game {
class Tables;
struct VIPRow;
}  // namespace game

namespace practice {

namespace msgno = game::msgno;
namespace protocolno = game::protocolno;
using game::whole;

class Place;
class Server;

/// Where a role in play is. A place lasts as long as somebody is there.
struct Whereabouts {
    std::shared_ptr<Place> place{};
    engine::Point position{};
    /// Whether the client has loaded the map.
    bool isShown = false;
    /// The halo and the mounts that the others there know of.
    Value looks{};
    /// A message that opens a screen once the map is shown; 0 for none.
    int screen = 0;
};

/// What a client asks of the server.
struct Request {
    int message;
    /// Given by the client; the answer carries it too.
    Value id;
    Value payload;
};

/// One client and the role it plays. This is what features talk to.
class Session : public engine::Owner {
public:
    Session(Server& server, int socket) : mServer(server), mLine(socket) {}
    /// Lets features work on a role that nobody plays right now. What they tell it goes nowhere.
    struct Absent {};
    Session(Server& server, std::int64_t role, Absent)
        : playerId(role), mServer(server), mLine(-1), mIsAbsent(true) {}

    /// Every request is answered once. Mere reports, such as a position, are not.
    void reply(const Request& request, int code, Value payload = {});
    /// Tells the client something that it did not ask for.
    void push(int message, Value payload = {}, int code = msgno::SUCCESS);
    /// Calls once, so many seconds from now, unless the client has left.
    void later(double seconds, std::function<void()> call);

    Server& server() { return mServer; }
    World& world();
    const game::Tables& tables() const;
    /// By the server's calendar.
    game::Time now() const;
    Line& line() { return mLine; }

    /// Whose roles these are; empty until the client has registered.
    std::string account;
    /// Whether the queue is over.
    bool isAdmitted = false;
    /// The role in play; 0 before one was chosen.
    std::int64_t playerId = 0;
    Whereabouts where;
    Value& player() { return world().player(playerId); }
    /// What a feature keeps about that role; an empty table at first. This is a copy: changes are
    /// handed back with `keep`, which refuses with an Error what is too large or too deep to be
    /// honest, so that no client can fill the world.
    Value kept(const std::string& feature);
    void keep(const std::string& feature, Value value);
    /// Changes these fields of the role's "basic" and tells the client. Money goes by `Purse.h`.
    void setBasics(const Value& fields);
    int level();
    int profession();
    /// Whether the role is anywhere but in a town, its fight decided or not.
    bool isOnFightMap() const;
    /// What the role's VIP level grants; none for a level that the table lacks.
    const game::VIPRow* vip();

private:
    void send(int message, const Value& id, int code, const Value& payload);

    Server& mServer;
    Line mLine;
    bool mIsAbsent = false;
};

/// Pushes it to every client whose role is in play.
void tellAll(Server& server, int message, const Value& payload);

/// Draws by the server's chance.
bool isLucky(Session& session, int partsOfAMillion);

}  // namespace practice
