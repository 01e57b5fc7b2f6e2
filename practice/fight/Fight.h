#pragma once

#include <deque>
#include <limits>
#include <map>
#include <optional>
#include <set>

#include "practice/fight/Company.h"
#include "practice/fight/Field.h"
#include "practice/fight/Fighter.h"
#include "practice/fight/Passage.h"
#include "practice/fight/Tries.h"
#include "practice/scenes/Place.h"

namespace practice {

/// What a fight asks for and allows.
struct Terms {
    static constexpr int Endless = std::numeric_limits<int>::max();

    /// One after the other.
    std::vector<int> maps;
    int level = 1;
    int energy = 0;
    std::optional<Tries> tries{};
    /// For all maps together, unless the row of the first names a limit; 0 for none.
    int seconds = 0;
    int revivals = Endless;
    /// Money for each level of the role; the second revival costs twice as much, later ones thrice.
    int revivalPrice = 100;
    /// A message that opens a screen when the role is back in town.
    int screenAfter = 0;
};

/// One run through a dungeon, from its entry to the last member's leaving; it is never saved. The
/// clients play the blows and report them, but hit points, deaths, waves, drops, doors and the
/// clock are kept here. A kind of fight derives from it, names its `Terms` and says what winning
/// brings; where it differs further, it overrides the step in question.
class Fight : public Place {
public:
    Fight(Server& server, Terms terms);

    /// The fight whose map the role sees; none elsewhere.
    static std::shared_ptr<Fight> of(Role& role);

    /// Why the role may not enter; SUCCESS when it may.
    int refusalOf(Role& role) const;
    /// The role pays and enters.
    void admit(Role& role);
    /// Answers a request to enter with `success` and admits the role, or says why not. With 0 the
    /// scene is all the answer.
    void enter(Role& role, const Request& request, int success = msgno::SUCCESS);

    // What clients report and ask for.
    void hurtMonster(Role& striker, std::int64_t id, double amount);
    void hurtBarrier(Role& striker, std::int64_t id, double amount);
    void hurtPlayer(Role& reporter, std::int64_t id, double amount);
    void relyOn(Role& reporter, std::int64_t id, const std::string& passiveId);
    /// If he is down, may get up and can pay for it.
    void revive(Role& role);

    /// For whoever loses his line before the end, if he `isPaidBack`.
    static void payBack(Role& role);

    bool isAtPeace() const override { return mState == State::Over; }
    void travel(Role& role, const Request& request, int map) override;

protected:
    // What kinds differ in.
    /// Whether somebody who loses his line now gets back what the entry has cost. Usually only until
    /// the first map is shown.
    virtual bool isPaidBack() const { return mMapIndex == 0 && !mIsMapBegun; }
    /// Anything beyond the terms that keeps the role out.
    virtual int objectionTo(Role& /*role*/) const { return msgno::SUCCESS; }
    /// The first client sees a map. Usually the clock runs and the first wave comes.
    virtual void onMapBegun();
    /// Somebody's blows have taken so much from a monster.
    virtual void onStruck(std::int64_t /*striker*/, const Target& /*monster*/, double /*amount*/) {}
    /// What a mate's blow takes. Usually what clients show above the monster.
    virtual double blowOf(std::int64_t mate, const Target& monster);
    /// No foe is left on this map. Usually its doors open, or the fight is won.
    virtual void onCleared();
    /// A role has been hurt or healed and still stands.
    virtual void onTouched(Fighter& /*fighter*/) {}
    /// Usually the role is asked whether it wants to get up again.
    virtual void onFallen(Fighter& fighter);
    /// Usually the fight is lost.
    virtual void onTimeUp() { finish(false); }
    /// The end for one member: what it is told, and what it gets.
    virtual void onWon(Role& role) = 0;
    virtual void onLost(Role& role);
    /// Whether that client's word counts for the role's hit points. Usually only for its own.
    virtual bool speaksFor(const Role& reporter, std::int64_t id) const;
    /// Monsters that may come beside those of the map's rows.
    virtual std::vector<int> furtherMonsters() const { return {}; }
    /// The same monster for members of several levels. Usually there is only this one.
    virtual std::vector<int> kinOf(int monster) const { return {monster}; }

    // What kinds can do.
    Fighter& fighter(std::int64_t id) { return mFighters.at(id); }
    Field& field() { return mField; }
    bool isRunning() const { return mState == State::Running; }
    /// Calls `tell` every second for each member who sees the fight, as long as blows count.
    void keepTelling(std::function<void(Role&)> tell);
    /// With the time that the terms allow.
    void startClock();
    /// How long it has lasted.
    int seconds() const;
    int secondsLeft() const;
    /// The time is up so many seconds from now, and blows count until then.
    void allowSeconds(int seconds);
    void tellTimeLeft() const;
    /// That role will take part. One that comes back to the fight is as it left it.
    void expect(std::int64_t id) { mFighters.try_emplace(id, *this, id); }
    /// A resident comes along as that record has him, and fights from the first map on. A client
    /// loads the skills of those whom it will see before it shows the map, so they have to be named
    /// before the first player enters.
    void addMate(std::int64_t id, const Value& record, bool isSeen = true);
    void send(Field::Wave wave);
    /// The strongest of these whose level the members have on average, or else the first; none when
    /// the tables have none of them.
    const game::MonsterRow* fittestOf(const std::vector<int>& monsters) const;
    /// A mate's blow, if he alone would fell that monster in so many seconds.
    double blowThatFells(const Target& monster, double seconds) const;
    void strike(std::int64_t striker, Target& target, double amount);
    /// Whoever is left on this map falls and leaves nothing, and nobody comes any more.
    void clearMap();
    void finish(bool isWon);
    Passage passageOf(const Role& role) const;

    void onShown(Role& role) override;
    void onLeaving(Role& role) override;

    static constexpr engine::Point Entrance = {360, 130};

private:
    friend class Company;

    /// Blows count only while it is running.
    enum class State { Running, TimeUp, Over };

    double hpOf(std::int64_t id) const override;
    Value broughtBy(std::int64_t id) const override;
    void addNeeds(Value& needs, const Role& role) const override;
    void showField(Role& role);
    void awaitTimedWave();
    void dropLoot(const Target& target);
    /// Sends the next wave or clears the map, when it is time for that.
    void goOn();
    bool isMapDone() const;
    void tellEnd(Role& role);
    bool isLastMap() const { return mMapIndex + 1 >= mTerms.maps.size(); }
    void takeNextMap();

    const Terms mTerms;
    State mState = State::Running;
    bool mIsWon = false;
    /// Who was still loading at the end. They have paid too, and hear of it when they arrive.
    std::set<std::int64_t> mStillToHear;
    std::map<std::int64_t, Fighter> mFighters;
    Company mCompany{*this};
    std::optional<double> mBegunAt;
    std::optional<double> mEndsAt;
    std::optional<double> mOverAt;

    // Of the map.
    std::size_t mMapIndex = 0;
    Field mField;
    std::deque<Field::Wave> mWaves;
    std::deque<Field::Wave> mTimedWaves;
    int mWavesSent = 0;
    bool mIsMapBegun = false;
    bool mAreDoorsOpen = false;
};

}  // namespace practice
