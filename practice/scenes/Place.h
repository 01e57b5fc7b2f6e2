#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "practice/server/Session.h"

namespace game {
class Tables;
}

namespace practice {

/// A map on which roles see each other come, walk and go: a town or one fight. It leads a client
/// through the steps of arriving. Its visitors own it, so it ends, with its timers, when the last
/// has left.
class Place : public engine::Owner, public std::enable_shared_from_this<Place> {
public:
    Place(Server& server, int map) : mServer(server), mMap(map) {}

    Server& server() const { return mServer; }
    const game::Tables& tables() const;
    int map() const { return mMap; }
    /// Who is here, their clients still loading or not.
    std::vector<Session*> visitors() const;
    /// Pushes to all who see the map.
    void tell(int message, const Value& payload = {}, const Session* except = nullptr) const;
    /// Calls once, so many seconds from now, unless everybody has left.
    void later(double seconds, std::function<void()> call);

    /// Takes the role from where it is and has its client load this map.
    void receive(Session& session, engine::Point wish);
    /// The client has loaded: it is shown its role and all that is here.
    void show(Session& session);
    void move(Session& session, engine::Point position);
    /// Lets the others know when the role's halo or mount has changed.
    void updateLooks(Session& session);
    /// Takes the role away from wherever it is.
    static void leave(Session& session);

    /// Whether a role here is free to begin a fight.
    virtual bool isAtPeace() const = 0;
    /// The role asks for that map, or with 0 for its town. Answers the request.
    virtual void travel(Session& session, const Request& request, int map) = 0;

protected:
    /// Everybody goes on to another map.
    void changeMap(int map, engine::Point wish);
    /// A role or a resident as scenes know him.
    Value recordOf(std::int64_t id, engine::Point position, int direction = FacingRight) const;
    Value doors() const;

    static constexpr int FacingLeft = 0;
    static constexpr int FacingRight = 1;

    virtual double hpOf(std::int64_t id) const;
    /// Adds to what a client has to load, which is the map and its people.
    virtual void addNeeds(Value& /*needs*/, const Session& /*session*/) const {}
    /// The client sees its role, the people and the other visitors by now.
    virtual void onShown(Session& session) = 0;
    virtual void onMoved(Session& /*session*/) {}
    /// The role is about to go.
    virtual void onLeaving(Session& /*session*/) {}

private:
    void load(Session& session, engine::Point wish);
    /// Some are there only for whoever has brought them.
    Value peopleFor(Session& session) const;
    void tellOthers(const Session& session, const char* kind, const Value& news) const;

    Server& mServer;
    int mMap;
};

}  // namespace practice
