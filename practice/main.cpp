/*
 * Reads the command line, runs the server until a signal ends it, and then writes the world. The
 * switches become Settings, from which the server is built; it starts only once its tables are
 * found. The order in main() matters: time zone and signals are settled before the server exists,
 * because its threads inherit the blocked signals. What goes wrong on the way is thrown, printed
 * by main() in one line, and ends the program with 1.
 */
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <exception>
#include <map>
#include <random>
#include <string>

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "practice/server/Server.h"

namespace {

constexpr const char* Usage = R"(The practice server: game server and back office on one machine.

  --port N            game port, usually 8888
  --http-port N       back-office port, usually 8080
  --address A         where to listen, usually 127.0.0.1. There are no passwords: whoever reaches
                      this address can play any account.
  --world FILE        keeps the world there; without it all is forgotten in the end
  --package FOLDER    the game's resources, usually the folder that this is started in
  --queue N           how many wait before everybody who logs in
  --now TIME          what time it is at the start, at UTC+8: "2024-05-01 23:59:50"
  --first-fights 0    new roles begin in town rather than in the first fight of their hero
  --small-talk 0      residents do not talk, ask for friendship, visit or challenge by themselves
  --strollers 0       residents are not about in the towns
  --contest N         the guilds' contest begins at once and again and again; a fight lasts N minutes
  --manner NAME       how it speaks where nothing says how it must: hasty, orderly or slow
  --notice TEXT       shown on the login screen
  --update FOLDER     offers its files as newer resources; the folder is named after their version,
                      with letters, digits, ".", "-" and "_". Given several times, clients are led
                      from one to the next
  --update-seconds N  how long each of them takes to fetch
)";

// Text that is no number becomes -1 and fails the check together with real negative ones. The
// upper end is that of a port, but it holds for all switches with numbers, so a --queue of 70000
// is refused too.
int numberFrom(const std::string& text) {
    const std::int64_t number = engine::Value(text).whole(-1);
    engine::check(number >= 0 && number <= 65535, text + " is no number that fits here");
    return static_cast<int>(number);
}

game::Time timeFrom(const std::string& text) {
    const auto time = practice::Calendar::timeOf(text);
    engine::check(time.has_value(), text + " is no time like 2024-05-01 23:59:50");
    return *time;
}

practice::Manner mannerFrom(const std::string& name) {
    const auto& manners = practice::Manner::all();
    // The name is checked first, so that a wrong one is named in the message instead of failing in
    // at() with words that tell the user nothing.
    engine::check(manners.contains(name), name + " is no manner of this server");
    return manners.at(name);
}

// The usual values are set first and the switches then write over them. Of a switch given twice
// the later value counts, except for --update, which gathers its folders in the order given.
practice::Settings settingsFrom(int count, char** words) {
    practice::Settings settings;
    settings.gamePort = 8888;
    settings.backOffice.port = 8080;
    settings.now = engine::SystemClock().wallClock();
    settings.smallTalk = true;
    settings.strollers = true;
    settings.firstFights = true;
    // The functions write into settings by reference, so this map must not outlive the call.
    const std::map<std::string, std::function<void(const std::string&)>> switches = {
        {"--port", [&](const std::string& value) { settings.gamePort = numberFrom(value); }},
        {"--http-port",
         [&](const std::string& value) { settings.backOffice.port = numberFrom(value); }},
        {"--address", [&](const std::string& value) { settings.address = value; }},
        {"--world", [&](const std::string& value) { settings.worldFile = value; }},
        {"--package", [&](const std::string& value) { settings.package = value; }},
        {"--queue", [&](const std::string& value) { settings.queue = numberFrom(value); }},
        {"--now", [&](const std::string& value) { settings.now = timeFrom(value); }},
        {"--first-fights",
         [&](const std::string& value) { settings.firstFights = numberFrom(value) != 0; }},
        {"--small-talk",
         [&](const std::string& value) { settings.smallTalk = numberFrom(value) != 0; }},
        {"--strollers",
         [&](const std::string& value) { settings.strollers = numberFrom(value) != 0; }},
        {"--contest",
         [&](const std::string& value) { settings.contestMinutes = numberFrom(value); }},
        {"--manner", [&](const std::string& value) { settings.manner = mannerFrom(value); }},
        {"--notice", [&](const std::string& value) { settings.backOffice.notice = value; }},
        {"--update",
         [&](const std::string& value) { settings.backOffice.updates.emplace_back(value); }},
        {"--update-seconds",
         [&](const std::string& value) { settings.backOffice.updateSeconds = numberFrom(value); }},
    };
    // Words go in pairs of switch and value. For "--queue 3 --port 9000" i is 1 and then 3, and
    // the values are words 2 and 4.
    for (int i = 1; i < count; i += 2) {
        const std::string word = words[i];
        // This comes before the check below, as --help stands alone and has no value.
        if (word == "--help") {
            std::fputs(Usage, stdout);
            std::exit(0);
        }
        const auto found = switches.find(word);
        // Both halves guard the line that follows: an unknown switch has no function to call, and
        // a switch at the very end has no word after it.
        engine::check(found != switches.end() && i + 1 < count,
                      word + " is no switch, or lacks its value; --help names them all");
        found->second(words[i + 1]);
    }
    return settings;
}

/// What ends this program, but for what it was started to ignore: with `nohup` the end of its
/// terminal, in the background of a script the Ctrl+C that is meant for another program.
sigset_t endings() {
    sigset_t ends;
    sigemptyset(&ends);
    for (const int signal : {SIGHUP, SIGINT, SIGTERM}) {
        struct sigaction found {};
        // Without a new action this only asks how the signal is handled now and changes nothing.
        sigaction(signal, nullptr, &found);
        if (found.sa_handler != SIG_IGN) sigaddset(&ends, signal);
    }
    return ends;
}

}  // namespace

int main(int count, char** words) {
    // The zone in which the games read what they are told, wherever this machine stands.
    setenv("TZ", "CST-8", 1);
    // POSIX counts this offset westwards, so "CST-8" is eight hours ahead of UTC. It has to be in
    // force before settingsFrom() reads the time given with --now.
    tzset();
    engine::tellOfCrashes();
    // Blocked before any thread begins, so that only this one hears of them.
    const sigset_t ends = endings();
    // Threads inherit the mask of the one that begins them. sigwait() below also needs these
    // signals blocked: otherwise the first of them would end the program on the spot, with the
    // world unsaved.
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        practice::Server server(settingsFrom(count, words));
        // Without this a wrong folder would show only later, in a server that runs but knows no
        // monsters.
        engine::check(server.tables().TB_monster.size() > 0,
                      "there are no tables here; --package names the folder that has them, such "
                      "as build/package");
        server.chance().seed(std::random_device()());
        std::printf("game server on port %d, back office on port %d, both at %s\n",
                    server.gamePort(), server.backOffice().port(),
                    server.settings().address.c_str());
        if (server.settings().worldFile.empty())
            std::puts("there is no --world, so all is forgotten in the end");
        // Output into a file or a pipe is held back in a buffer, and whoever waits there for the
        // ports would see nothing while the server runs.
        std::fflush(stdout);
        server.start();
        int signal = 0;
        // This thread has nothing more to do and sleeps here until one of the endings arrives.
        sigwait(&ends, &signal);
        server.stop();
        // Whoever still plays parts as with a broken line.
        server.setMood(practice::Server::Mood::Gone);
        bool isSaved = false;
        // The result comes out through the captured variable and is false until save() says
        // otherwise. A world that could not be written thus ends in the catch below, with an exit
        // code that a script can see.
        server.between([&] { isSaved = server.world().save(); });
        engine::check(isSaved, "the end of this world is lost: it could not be written");
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
