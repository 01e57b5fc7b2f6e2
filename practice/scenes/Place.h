#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "practice/role/Role.h"

namespace game {
class Tables;
}

namespace practice {

/// A map on which roles see each other come, walk and go: a town or one fight. It leads a client
/// through the steps of arriving. Its visitors own it, so it ends, with its timers, when the last
/// has left.
class Place : public engine::Owner, public std::enable_shared_from_this<Place> {
public:
    static constexpr int FacingLeft = 0;
    static constexpr int FacingRight = 1;
    /// The slot of a `sceneRecordOf` with his mounts.
    static constexpr int MountsOfRecord = 14;

    Place(Server& server, int map) : mServer(server), mMap(map) {}

    Server& server() const { return mServer; }
    const game::Tables& tables() const;
    int map() const { return mMap; }
    /// Who is here, their clients still loading or not.
    std::vector<Role*> visitors() const;
    /// The one with that id; none when he is elsewhere.
    Role* visitor(std::int64_t id) const;
    /// Pushes to all who see the map.
    void tell(int message, const Value& payload = {}, const Role* except = nullptr) const;
    /// A role or a resident as scenes know him.
    Value sceneRecordOf(std::int64_t id, engine::Point position, int direction = FacingRight) const;
    /// Calls once, so many seconds from now, unless everybody has left.
    void later(double seconds, std::function<void()> call);

    /// Takes the role from where it is and has its client load this map.
    void receive(Role& role, engine::Point wish);
    /// The client has loaded: it is shown its role and all that is here.
    void show(Role& role);
    void move(Role& role, engine::Point position);
    /// Lets the others know when the role's halo or mount has changed.
    void updateLooks(Role& role);
    /// Takes the role away from wherever it is.
    static void leave(Role& role);

    /// Whether a role here is free to begin a fight.
    virtual bool isAtPeace() const = 0;
    /// The role asks for that map, or with 0 for its town. Answers the request.
    virtual void travel(Role& role, const Request& request, int map) = 0;

protected:
    /// Everybody goes on to another map.
    void changeMap(int map, engine::Point wish);
    Value doors() const;

    virtual double hpOf(std::int64_t id) const;
    /// Adds to what a client has to load, which is the map and its people.
    virtual void addNeeds(Value& /*needs*/, const Role& /*role*/) const {}
    /// What a role or a resident has brought along. Usually all that is his.
    virtual Value broughtBy(std::int64_t id) const;
    /// The client sees its role, the people and the other visitors by now.
    virtual void onShown(Role& role) = 0;
    virtual void onMoved(Role& /*role*/) {}
    /// The role is about to go.
    virtual void onLeaving(Role& /*role*/) {}

private:
    void load(Role& role, engine::Point wish);
    /// Some are there only for whoever has brought them.
    Value peopleFor(Role& role) const;
    void tellOthers(const Role& role, const char* kind, const Value& news) const;

    Server& mServer;
    int mMap;
};

}  // namespace practice
