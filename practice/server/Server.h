#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <typeindex>
#include <vector>

#include "engine/base/Random.h"
#include "practice/server/BackOffice.h"
#include "practice/server/Calendar.h"
#include "practice/server/Features.h"
#include "practice/server/Manner.h"
#include "practice/server/World.h"
#include "src/tables/Tables.h"

namespace practice {

struct Settings {
    /// Everybody who reaches this address can play any account: there are no passwords.
    std::string address = "127.0.0.1";
    /// 0 takes any free port.
    int gamePort = 0;
    /// Where the world is kept; empty forgets it in the end.
    std::filesystem::path worldFile{};
    /// Where the game's resources lie; the designers' tables stand in its folder "data".
    std::filesystem::path package{};
    /// Those tables, for whoever has read them already.
    std::shared_ptr<const game::Tables> tables{};
    /// How many wait before every client that logs in, and how long each of them takes.
    int queue = 0;
    double queueSeconds = 1;
    BackOffice::Settings backOffice{};
    /// Whether a new role begins in the first fight of its hero rather than in town.
    bool firstFights = false;
    /// Whether residents talk, ask for friendship, visit and challenge by themselves.
    bool smallTalk = false;
    /// Whether residents are about in the towns.
    bool strollers = false;
    /// What time it is at the start; unless told, a Wednesday morning in the middle of a month.
    std::optional<game::Time> now{};
    /// Above 0 the guilds' contest goes round and round instead of waiting for Friday, and each of
    /// its fights lasts so many minutes.
    int contestMinutes = 0;
    Manner manner{};
};

/// Stands in for the game server and the back office. Runs as a program, on a thread of a test, or
/// step by step at the test's own clock, and misbehaves on request. What a step has to say
/// leaves only when the world is saved, so whatever a client was told survives the server's death,
/// and on a full disk nothing is confirmed.
class Server {
public:
    explicit Server(Settings settings = {});
    ~Server();

    int gamePort() const { return mGamePort; }
    BackOffice& backOffice() { return mBackOffice; }
    const Settings& settings() const { return mSettings; }
    void setManner(const Manner& manner);
    void setFirstFights(bool areOn) { mSettings.firstFights = areOn; }
    void setStrollers(bool areOn) { mSettings.strollers = areOn; }

    /// Does what is due, `seconds` after the last step, without waiting for anything.
    void step(double seconds);
    /// Goes on until `stop`.
    void run();
    /// The same on a thread of its own.
    void start();
    void stop();

    enum class Mood {
        Good,
        /// Everything comes a second late.
        Slow,
        /// Takes everything and says nothing.
        Silent,
        /// Answers what nobody can read.
        Wrong,
        /// Has cut every line and takes no new one; the back office fails too.
        Gone,
    };
    void setMood(Mood mood);
    /// Answers that message with `code` and nothing else from now on; with 0 as it should be.
    void refuse(int message, int code);
    /// A message, and how many seconds late it leaves.
    struct Delivery {
        Value message;
        double seconds = 0;
    };
    /// Says what becomes of each message to a client: it may be lost, doubled, changed or late.
    using Courier = std::function<std::vector<Delivery>(const Value& message)>;
    void setCourier(Courier courier);
    /// `listener` hears every request before it is answered, for tests that ask what was sent.
    void overhear(std::function<void(const Request&)> listener);
    /// Every payload goes out as `teller` gives it back, for tests of what this world never holds.
    void retell(std::function<Value(const Value&)> teller);
    /// Sets the clock. Roles in play feel it in the next step; timers of `later` do not.
    void setTime(game::Time time);
    /// Runs `work` between two steps, for tests that look into the world or change it.
    void between(const std::function<void()>& work);
    /// How many clients are connected.
    std::size_t clients();

    // For sessions and features, which run inside a step.
    World& world() { return mWorld; }
    const game::Tables& tables() const { return *mTables; }
    const Calendar& calendar() const { return mCalendar; }
    engine::Random& chance() { return mChance; }
    const std::vector<std::shared_ptr<Session>>& sessions() const { return mSessions; }
    const Features& features() const { return mFeatures; }
    std::vector<Role*> rolesInPlay() const;
    /// That role if its player is there, or none.
    Role* playing(std::int64_t id) const;
    /// The one T of this server, made from it when first asked for: what features share and nobody
    /// saves.
    template <class T>
    T& shared() {
        std::shared_ptr<void>& one = mShared[typeid(T)];
        if (one == nullptr) one = std::make_shared<T>(*this);
        return *static_cast<T*>(one.get());
    }
    /// How long the server has run, by the clock of `later`.
    double seconds() const { return mNow; }
    void later(double seconds, std::function<void()> call);
    void send(Session& session, Value message);

private:
    void listen();
    void wait();
    void accept();
    void serve(Session& session);
    void handle(Session& session, const std::string& body);
    void partWithLeavers();
    void passTime();
    /// Says it in the server's manner, once its turn has come.
    void tell(Session& session, const Value& message);
    void tellInTurn(Session& session);
    void deliver(Session& session, const Delivery& delivery);
    /// Saves, and then lets out what was held. What can't be saved waits until it can.
    void commit();
    void noteSaved(bool isSaved);
    void runDue();

    Settings mSettings;
    const std::shared_ptr<const game::Tables> mTables;
    engine::Random mChance;
    Calendar mCalendar;
    /// When the roles in play last felt the time pass.
    game::Time mTimeFelt = 0;
    World mWorld;
    const Features mFeatures;
    BackOffice mBackOffice;
    std::map<std::type_index, std::shared_ptr<void>> mShared;
    int mListener = -1;
    int mGamePort = 0;
    std::vector<std::shared_ptr<Session>> mSessions;
    std::multimap<double, std::function<void()>> mDue;
    double mNow = 0;
    /// Whether the file has all that stands in the world, and when it is tried again if not.
    bool mIsSaved = true;
    double mNextSave = 0;
    double mNextWarning = 0;
    Mood mMood = Mood::Good;
    std::map<int, int> mRefusals;
    /// Whose request is being answered, and what he is told meanwhile; nobody's where the manner
    /// leaves that as it comes.
    Session* mAsking = nullptr;
    std::vector<Value> mSaid;
    Courier mCourier;
    std::function<void(const Request&)> mListening;
    std::function<Value(const Value&)> mTeller;
    std::mutex mGuard;
    std::atomic<bool> mStopped = false;
    std::thread mThread;
};

}  // namespace practice
