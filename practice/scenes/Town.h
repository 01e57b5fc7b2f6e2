#pragma once

#include "practice/scenes/Place.h"

namespace practice {

/// A town, shared by all who are in it. Its doors are always open. The town where a role stood last
/// is its home: there it comes back from a fight, and there its next login begins.
class Town : public Place {
public:
    using Place::Place;

    /// The towns that the role may travel to.
    static Value openTo(Role& role);
    static void setHome(Role& role, int town, engine::Point position);
    /// `screen` is a message that opens one on arrival.
    static void goHome(Role& role, int screen = 0);
    /// Takes the role to that town, if it is one and open. Answers the request.
    static void goTo(Role& role, const Request& request, int town);

    bool isAtPeace() const override { return true; }
    void travel(Role& role, const Request& request, int map) override;

private:
    void tellWhereOthersAre(Role& role) const;
    void onShown(Role& role) override;
    void onMoved(Role& role) override;
};

}  // namespace practice
