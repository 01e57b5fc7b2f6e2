/*
 * Lists the events that a role's level has reached, runs the fight for the one it picks and keeps
 * the outcome. A fight is built on entering. Its hooks then end it, by the event's
 * `conditionType`, by deaths or by the clock. Winning and leaving both come to note(), which
 * writes the record and tells the client. Records carry the number of their round, so a state
 * lapses by itself when the next round begins, while the stars stay.
 */
#include <cmath>

#include "practice/fight/Fight.h"
#include "practice/quests/Quests.h"
#include "practice/residents/Residents.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

// A role keeps "events", event to {star, state, round}: its best ever, and how it fared in the
// round in which it last tried.

enum EventState { Untried = 0, Succeeded = 1, Failed = 2 };

// Records hold round numbers reckoned with this, so another value renumbers the rounds that they
// are compared with.
constexpr int RoundsADay = 3;
/// As many as the screen shows.
constexpr int Rumours = 3;

// Numbers the rounds on from day to day. At noon of day 10 it is 10 * 3 + 1 = 31, as half a day
// times 3 is 1.5 and the fraction is dropped. Multiplying comes first, because the second of the
// day divided by the whole day would give 0.
std::int64_t eventRound(const Calendar& calendar) {
    return calendar.today() * RoundsADay + calendar.secondOfDay() * RoundsADay / game::SecondsOfDay;
}

// A state from an earlier round reads as Untried, so nothing has to be reset when a round ends.
int eventState(Role& role, int event) {
    const Value held = role.kept("events")[event];
    return held["round"].whole() == eventRound(role.server().calendar()) ? whole(held["state"])
                                                                         : Untried;
}

Value rumourOf(const std::string& name, int event, int item) {
    return Value::table({{"name", name}, {"id", event}, {"item_id", item}});
}

/// Won once a round, by felling everybody or as its `conditionType` says. Whoever dies too often
/// has failed, and so has who loses somebody that fights on his side.
class EventFight : public Fight {
public:
    EventFight(Server& server, const game::WorldEventRow& event)
        : Fight(server, {.maps = event.levelID,
                         .level = event.degree,
                         .energy = event.energy,
                         .seconds = event.timeLimit}),
          mEvent(event),
          mRound(eventRound(server.calendar())) {}

private:
    using Condition = game::WorldEventRow::ConditionTypeIs;

    // Only a success in the current round bars the role. After a failure it may try again.
    int objectionTo(Role& role) const override {
        return eventState(role, mEvent.id) == Succeeded ? msgno::WORLD_EVENTS_DONE : msgno::SUCCESS;
    }

    // A `dieCount` of 0 sets no limit. With 3, the third death ends the fight, and the two before
    // it are left to the base class.
    void onFallen(Fighter& fallen) override {
        if (mEvent.dieCount > 0 && fallen.deaths() >= mEvent.dieCount) {
            finish(false);
        } else {
            Fight::onFallen(fallen);
        }
    }

    void onMoved(Role& role) override {
        if (mEvent.conditionType == Condition::reach && isRunning() && isFaceToFace(role)) {
            clearMap();
        }
    }

    /// With the person whom the event's data names, if he stands on this map.
    bool isFaceToFace(const Role& role) const {
        // The edge counts as near: an offset of (90, 120) is exactly 150 long.
        constexpr float Near = 150;
        const auto* person = tables().TB_npc.find(std::to_string(conditionNumber()));
        if (person == nullptr || person->sceneId != std::to_string(map())) return false;
        const engine::Point way = person->position - role.where.position;
        return std::hypot(way.x, way.y) <= Near;
    }

    void onTouched(Fighter& touched) override {
        if (mEvent.conditionType != Condition::stayAbove) return;
        // The condition number is a percentage here. With 30 and a maximum of 1000, 300 hp still
        // holds and 299 fails.
        if (touched.hp() * 100 < touched.maxHp() * conditionNumber()) finish(false);
    }

    // Holds under every `conditionType`: the death of a monster that is no foe loses the fight,
    // whoever struck it.
    void onStruck(std::int64_t /*striker*/, const Target& monster, double /*amount*/) override {
        if (!monster.isFoe() && !monster.isAlive()) finish(false);
    }

    // Where holding out is the task, the end of the clock is the victory. Otherwise it is the
    // defeat.
    void onTimeUp() override {
        if (mEvent.conditionType == Condition::holdOut) {
            clearMap();
        } else {
            finish(false);
        }
    }

    // Its meaning hangs on `conditionType`: the person's id for reach, a percentage for stayAbove.
    // Without data it is 0, and then stayAbove cannot fail by low hp.
    int conditionNumber() const {
        return mEvent.conditionData.empty() ? 0 : mEvent.conditionData.front();
    }

    /// Leaving is failing too.
    void onLeaving(Role& role) override {
        Fight::onLeaving(role);
        // The one place that notes Failed. Without the test of mIsWon, a winner who walks out
        // would overwrite his success. The old stars are passed on, so that failing costs none.
        if (!mIsWon && !isPaidBack()) note(role, Failed, starsBefore(role));
    }

    void onWon(Role& role) override {
        mIsWon = true;
        Pay pay = payOf(mEvent);
        pay.always.exp = mEvent.exp;
        pay.always += {.money = mEvent.money, .boundGold = mEvent.bindGold};
        if (mEvent.giftId != 0) pay.always += {.items = {{mEvent.giftId, 1}}};
        // settle() gets the stars from before, so it has to run ahead of note(), which replaces
        // them.
        note(role, Succeeded, settle(role, passageOf(role), pay, starsBefore(role)));
        noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::clear, .subject = mEvent.id});
        // Without an item there is nothing to tell of, and back() below needs at least one.
        if (pay.always.items.empty()) return;
        const Value rumour =
            rumourOf(role.kept("basic")["name"].text(), mEvent.id, pay.always.items.back().id);
        tellAll(server(), protocolno::WORLD_EVENTS_BROADCAST, rumour);
    }

    int starsBefore(Role& role) const { return whole(role.kept("events")[mEvent.id]["star"]); }

    void note(Role& role, EventState state, int stars) const {
        const Value held = Value::table({{"star", stars}, {"state", state}, {"round", mRound}});
        role.keep("events", role.kept("events").set(mEvent.id, held));
        // Read back rather than taken from `state`: if the round has changed during the fight, the
        // record belongs to the old one and the client hears Untried.
        const int now = eventState(role, mEvent.id);
        role.push(protocolno::WORLD_EVENTS_UPDATE_LIST,
                  Value::list({Value::table({{"id", mEvent.id}, {"state", now}})}));
    }

    // Refers to the table's row, which has to outlive the fight.
    const game::WorldEventRow& mEvent;
    /// In which it was begun, and so for which it counts.
    const std::int64_t mRound;
    bool mIsWon = false;
};

/// What residents have found lately.
void spreadRumours(Role& role) {
    Server& server = role.server();
    std::vector<const game::WorldEventRow*> events;
    for (const game::WorldEventRow& event : server.tables().TB_worldEvent) {
        if (!event.dropItem.empty()) events.push_back(&event);
    }
    Residents& residents = server.shared<Residents>();
    // Events are drawn anew each time, so one may come up twice. If no event drops anything, the
    // loop ends before oneOf() is asked to choose from an empty list.
    for (int told = 0; told < Rumours && !events.empty(); ++told) {
        const game::WorldEventRow& event = *server.chance().oneOf(events);
        for (const std::int64_t finder : residents.draw(1, event.degree)) {
            role.push(protocolno::WORLD_EVENTS_BROADCAST,
                      rumourOf(residents.nameOf(finder), event.id,
                               server.chance().oneOf(event.dropItem)));
        }
    }
}

/// Those that the role's level has reached.
void listEvents(Role& role, const Request& request) {
    Value events = Value::list({});
    for (const game::WorldEventRow& event : role.tables().TB_worldEvent) {
        if (event.degree > role.level()) continue;
        events.append(Value::table({{"id", event.id}, {"state", eventState(role, event.id)}}));
    }
    request.reply(msgno::SUCCESS, events);
    spreadRumours(role);
}

void enterEvent(Role& role, const Request& request) {
    Server& server = role.server();
    if (const auto* event = server.tables().TB_worldEvent.find(whole(request.payload["id"]))) {
        std::make_shared<EventFight>(server, *event)->enter(role, request, msgno::SCENE_ENTER_SUC);
    } else {
        request.reply(msgno::SCENE_CLOSED);
    }
}

}  // namespace

void addWorldEvents(Features& features) {
    features.inGame(protocolno::WORLD_EVENTS_QUERY_LIST, listEvents);
    features.inGame(protocolno::WORLD_EVENTS_CHALLENGE, enterEvent);
}

}  // namespace practice
