/*
 * Runs the game server as a chain of steps, each under mGuard: time moves on, connections are
 * accepted, requests are answered, timers run, leavers are parted with, and the world is saved.
 * What a feature says goes through send(), tell() and deliver() into the session's line, where it
 * is normally held until commit() has saved the world, so that a client is not told of something
 * that could still be lost. run() repeats the steps on a thread of its own, while the back office
 * and other callers come in between them by taking the same lock.
 */
#include "practice/server/Server.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <exception>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/data/MessagePack.h"
#include "engine/file/Files.h"
#include "practice/service/Codes.h"

namespace practice {

namespace {

// Bounds the wait for sockets, so that timers and the calendar go on when nobody sends anything.
constexpr int LongestWaitMs = 20;
constexpr double SlowSeconds = 1;
/// Far fewer than the files that a process may have open: saving needs one too.
constexpr std::size_t MostLines = 200;
/// Of one client, so that the others have their turn. The game seldom asks more than once a step.
constexpr std::size_t MostRequestsAStep = 30;
constexpr double SecondsUntilNextSave = 2;
constexpr double SecondsUntilNextWarning = 15;
constexpr const char* NothingIsKept = "服务器的磁盘满了，存不了档。腾出地方之前，做的事都不算数。";
constexpr const char* AllIsKept = "存档恢复了，刚才做的事都算数。";
/// 2023-11-15 06:13:20 at UTC+8.
constexpr game::Time UsualStart = 1700000000;
/// The one byte that begins no value.
constexpr const char* Unreadable = "\xc1";

/// What fails is logged, and everybody else goes on.
void attempt(const std::string& what, const std::function<void()>& work) {
    try {
        work();
    } catch (const std::exception& error) {
        engine::log::line(what + " failed: " + error.what());
    }
}

}  // namespace

Server::Server(Settings settings)
    : mSettings(std::move(settings)),
      mTables(mSettings.tables ? mSettings.tables
                               : std::make_shared<game::Tables>(engine::Files(mSettings.package))),
      mCalendar(mSettings.now.value_or(UsualStart)),
      mWorld(mSettings.worldFile),
      mBackOffice(mSettings.backOffice) {
    // Comes before the back office starts, because it finds out the port that the server list has
    // to name.
    listen();
    mBackOffice.start(mSettings.address, mGamePort,
                      [this](std::int64_t playerId, const std::string& code) {
                          // This runs on a thread of the back office, so it must not meet a step
                          // halfway.
                          const std::lock_guard lock(mGuard);
                          const std::string answer = exchangeCode(*this, playerId, code);
                          commit();
                          // The empty answer tells the back office that nothing can be confirmed,
                          // since the exchange has not reached the file.
                          return mIsSaved ? answer : std::string();
                      });
}

Server::~Server() {
    // The back office goes first because its pages call into this server. Once the game thread has
    // been joined too, the world can be saved and the sessions dropped without the lock.
    mBackOffice.stop();
    stop();
    mWorld.save();
    mSessions.clear();
#ifdef SANITIZED
    // By now everybody has left, so a timer that still holds somebody is found out.
    for (const auto& [seconds, call] : std::exchange(mDue, {})) attempt("a timer", call);
#endif
    if (mListener >= 0) close(mListener);
}

void Server::listen() {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<std::uint16_t>(mSettings.gamePort));
    engine::check(inet_pton(AF_INET, mSettings.address.c_str(), &address.sin_addr) == 1,
                  mSettings.address + " is no address");
    mListener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(mListener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    auto* const plain = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    // The chain stops at the first failure, so errno belongs to that call. getsockname() puts the
    // real port into the address, which matters when port 0 let the system choose one.
    const bool listens = bind(mListener, plain, size) == 0 && ::listen(mListener, 16) == 0 &&
                         getsockname(mListener, plain, &size) == 0;
    const std::string reason = std::strerror(errno);
    engine::check(listens, "cannot listen on " + mSettings.address + ", port " +
                               std::to_string(mSettings.gamePort) + ": " + reason);
    mGamePort = ntohs(address.sin_port);
}

void Server::step(double seconds) {
    const std::lock_guard lock(mGuard);
    mNow += seconds;
    mCalendar.advance(seconds);
    passTime();
    accept();
    // Those that join meanwhile have their turn in the next step.
    const auto sessions = mSessions;
    for (const auto& session : sessions) serve(*session);
    // Timers come after the requests, so one set with no delay by a request still runs in this
    // step.
    runDue();
    partWithLeavers();
    // Comes last, so that one save covers the requests, timers and farewells of the step before
    // their messages are released.
    commit();
}

void Server::run() {
    using namespace std::chrono;
    auto last = steady_clock::now();
    auto lastDate = system_clock::now();
    while (!mStopped) {
        wait();
        const auto now = steady_clock::now();
        const auto date = system_clock::now();
        // After eight hours of sleep and a step of 0.02 seconds, the leap is 28800 seconds for the
        // calendar alone, while step() moves both clocks by 0.02. A wall clock that is set back
        // gives a negative leap.
        const duration<double> passed = now - last;
        // A machine that has slept wakes on another day, but no fight has gone on meanwhile.
        const duration<double> leap = date - lastDate - passed;
        between([&] { mCalendar.advance(leap.count()); });
        step(passed.count());
        last = now;
        lastDate = date;
    }
}

void Server::start() {
    // Has to be set before the thread begins, or run() could return at once after an earlier
    // stop().
    mStopped = false;
    mThread = std::thread([this] { run(); });
}

void Server::stop() {
    mStopped = true;
    // The loop ends after the wait and step it is in. Without a running thread there is nothing to
    // join, so a second call does no harm.
    if (mThread.joinable()) mThread.join();
}

void Server::setMood(Mood mood) {
    const std::lock_guard lock(mGuard);
    mMood = mood;
    if (mood == Mood::Gone) {
        // The list is emptied before the farewells, so these no longer find the leaving roles
        // among those in play.
        for (const auto& session : std::exchange(mSessions, {})) {
            if (session->role) mFeatures.part(*session->role);
        }
    }
    mBackOffice.setGone(mood == Mood::Gone);
}

void Server::refuse(int message, int code) {
    const std::lock_guard lock(mGuard);
    // A code of 0 lifts the refusal, since handle() passes such a message on.
    mRefusals[message] = code;
}

void Server::setManner(const Manner& manner) {
    const std::lock_guard lock(mGuard);
    mSettings.manner = manner;
}

void Server::setCourier(Courier courier) {
    const std::lock_guard lock(mGuard);
    mCourier = std::move(courier);
}

void Server::overhear(std::function<void(const Request&)> listener) {
    const std::lock_guard lock(mGuard);
    mListening = std::move(listener);
}

void Server::retell(std::function<Value(const Value&)> teller) {
    const std::lock_guard lock(mGuard);
    mTeller = std::move(teller);
}

void Server::setTime(game::Time time) {
    const std::lock_guard lock(mGuard);
    mCalendar.set(time);
}

void Server::between(const std::function<void()>& work) {
    const std::lock_guard lock(mGuard);
    work();
}

std::size_t Server::clients() {
    const std::lock_guard lock(mGuard);
    return mSessions.size();
}

// Takes no lock, like playing(), later() and send(), so the caller must hold mGuard, as work
// inside step() or between() does.
std::vector<Role*> Server::rolesInPlay() const {
    std::vector<Role*> roles;
    for (const auto& session : mSessions) {
        if (session->role) roles.push_back(session->role.get());
    }
    return roles;
}

Role* Server::playing(std::int64_t id) const {
    for (const auto& session : mSessions) {
        const bool isPlaying = session->role && session->role->id == id;
        // A line can be over while its role waits for partWithLeavers(); such a role no longer
        // counts as playing. The pointer is good only as long as its session, so it should not be
        // kept for a later step.
        if (isPlaying && !session->line().isOver()) return session->role.get();
    }
    return nullptr;
}

void Server::later(double seconds, std::function<void()> call) {
    // Counted on mNow, which setTime() and a leap of the calendar leave alone, so changing the
    // date sets off no timers.
    mDue.emplace(mNow + seconds, std::move(call));
}

void Server::send(Session& session, Value message) {
    if (mTeller) message.set("p", mTeller(message["p"]));
    if (mSettings.manner.writesNumbers) message.set("p", written(message["p"]));
    if (mMood == Mood::Silent) return;
    if (session.isKeptForTown(message)) return;
    // While this session's request is being answered, its messages are collected for tellInTurn()
    // to sort. Those to other sessions go out directly.
    if (mAsking == &session) {
        mSaid.push_back(std::move(message));
    } else {
        tell(session, message);
    }
}

void Server::tell(Session& session, const Value& message) {
    constexpr double LateSeconds = 0.5;
    // A message without "g" counts as news, one with it as an answer, and only news is late.
    const bool isLate =
        mSettings.manner.news == Manner::News::Late && message["g"].isNothing() && session.role;
    // A courier may turn one message into none, several or delayed ones. Delays add up: 0.2
    // seconds from the courier, 0.5 for late news and 1 in the slow mood make 1.7.
    auto deliveries = mCourier ? mCourier(message) : std::vector<Delivery>{{message}};
    for (Delivery& delivery : deliveries) {
        if (isLate) delivery.seconds += LateSeconds;
        deliver(session, delivery);
    }
}

void Server::tellInTurn(Session& session) {
    mAsking = nullptr;
    const bool isNewsFirst = mSettings.manner.news == Manner::News::BeforeTheAnswer;
    std::vector<Value> said = std::exchange(mSaid, {});
    // What fulfils the condition moves to the front, and both groups keep their order. With news
    // first, answer, A, B becomes A, B, answer; otherwise A, answer, B becomes answer, A, B.
    std::ranges::stable_partition(said, [isNewsFirst](const Value& message) {
        return message["g"].isNothing() == isNewsFirst;
    });
    for (const Value& message : said) tell(session, message);
}

void Server::deliver(Session& session, const Delivery& delivery) {
    const std::string body =
        mMood == Mood::Wrong ? Unreadable : engine::packMessage(delivery.message);
    // Body and number are copied into the call, because the delivery is gone by the time a delayed
    // one is written.
    const auto write = [this, &session, body, number = whole(delivery.message["m"])] {
        // A heartbeat confirms nothing, and without a file there is nothing to wait for.
        const bool isFree = mSettings.worldFile.empty() || number == protocolno::COMMON_DO_HEART;
        Line& line = session.line();
        if (isFree ? line.write(body) : line.hold(body)) return;
        engine::log::line(protocolno::nameOf(number) + " is too long to send");
    };
    const double delay = delivery.seconds + (mMood == Mood::Slow ? SlowSeconds : 0);
    if (delay > 0) {
        session.later(delay, write);
    } else {
        write();
    }
}

void Server::wait() {
    std::vector<pollfd> sockets = {{mListener, POLLIN, 0}};
    between([&] {
        for (const auto& session : mSessions) {
            // Room to write is asked for only where bytes are left over. An idle socket nearly
            // always has room, so poll() would otherwise return at once and the loop would spin.
            const short events = session->line().isWaiting() ? POLLIN | POLLOUT : POLLIN;
            sockets.push_back({session->line().socket(), events, 0});
        }
    });
    // Waits without the lock, so that other threads can get in meanwhile.
    poll(sockets.data(), sockets.size(), LongestWaitMs);
}

void Server::accept() {
    int socket = -1;
    while ((socket = accept4(mListener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0) {
        // Surplus connections are taken and closed rather than left in the queue, where they would
        // keep the listener readable and cut each wait short.
        if (mMood == Mood::Gone || mSessions.size() >= MostLines) {
            close(socket);
            continue;
        }
        const int yes = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        mSessions.push_back(std::make_shared<Session>(*this, socket));
    }
}

void Server::serve(Session& session) {
    for (const std::string& body : session.line().read(MostRequestsAStep)) handle(session, body);
}

void Server::handle(Session& session, const std::string& body) {
    // Set before unpacking, so even an unreadable body counts as having been heard.
    session.heardAt = mNow;
    Value message;
    try {
        message = engine::unpackMessage(body);
    } catch (const engine::Error& error) {
        engine::log::complain(std::string("dropped a message: ") + error.what());
        return;
    }
    const Request request{session, whole(message["m"]), message["g"], message["p"]};
    // Hears refused requests too, because it comes before the refusal.
    if (mListening) mListening(request);
    const auto refusal = mRefusals.find(request.message);
    if (refusal != mRefusals.end() && refusal->second != 0) {
        request.reply(refusal->second);
        return;
    }
    // Before he plays, the answer that lets him in comes first.
    if (session.role && mSettings.manner.news != Manner::News::AsItComes) mAsking = &session;
    try {
        mFeatures.answer(request);
    } catch (const std::exception& error) {
        engine::log::line(protocolno::nameOf(request.message) + " failed: " + error.what());
        request.reply(msgno::FAILED);
    }
    // Outside the try block, so what was said before a failure still goes out, together with the
    // failure reply.
    if (mAsking != nullptr) tellInTurn(session);
}

void Server::partWithLeavers() {
    const auto leavers =
        std::stable_partition(mSessions.begin(), mSessions.end(),
                              [](const auto& session) { return !session->line().isOver(); });
    // Keeps the sessions alive for their farewells, though they have already left the list and are
    // no longer found as playing.
    const std::vector<std::shared_ptr<Session>> gone(leavers, mSessions.end());
    mSessions.erase(leavers, mSessions.end());
    for (const auto& session : gone) {
        if (session->role) attempt("a farewell", [&] { mFeatures.part(*session->role); });
    }
}

void Server::passTime() {
    // The calendar counts whole seconds, so the many steps within one second cost the roles
    // nothing. A leap of an hour is still one call.
    if (std::exchange(mTimeFelt, mCalendar.now()) == mCalendar.now()) return;
    for (Role* const role : rolesInPlay()) {
        attempt("the passing of time", [&] { mFeatures.passTime(*role); });
    }
}

void Server::commit() {
    // While saving fails it is tried again only every two seconds: after a failure at 10, the next
    // attempt comes with the first step at 12 or later. Until then held messages stay held, and
    // only bytes already let out are flushed.
    if (mIsSaved || mNow >= mNextSave) noteSaved(mWorld.save());
    for (const auto& session : mSessions) {
        if (mIsSaved) {
            session->line().release();
        } else {
            session->line().flush();
        }
    }
}

void Server::noteSaved(bool isSaved) {
    mNextSave = mNow + SecondsUntilNextSave;
    const bool isNew = std::exchange(mIsSaved, isSaved) != isSaved;
    const std::string file = mSettings.worldFile.string();
    if (isNew) {
        engine::log::line(isSaved ? file + " can be written again"
                                  : "nothing is confirmed until " + file + " can be written");
    }
    // Said again and again: an open window covers the marquee.
    if (!isNew && (isSaved || mNow < mNextWarning)) return;
    mNextWarning = mNow + SecondsUntilNextWarning;
    // Past what is held, for this is not to wait.
    const std::string news = engine::packMessage(
        Value::table({{"m", protocolno::CHAT_SYSTEM_PUBLISH},
                      {"r", msgno::SUCCESS},
                      {"p", Value::table({{"message", isSaved ? AllIsKept : NothingIsKept}})}}));
    for (const auto& session : mSessions) {
        if (session->role) session->line().write(news);
    }
}

void Server::runDue() {
    while (!mDue.empty() && mDue.begin()->first <= mNow) {
        // Taken out before it runs, so the call may set new timers. One that sets itself again
        // needs a delay above 0, or this loop would never end.
        const auto due = mDue.extract(mDue.begin());
        attempt("a timer", due.mapped());
    }
}

}  // namespace practice
