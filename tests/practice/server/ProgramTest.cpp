#include <csignal>
#include <cstdio>

#include "engine/base/Errors.h"
#include "tests/practice/Client.h"

namespace practice {
namespace {

constexpr const char* Start =
    "; echo $$; exec '" PRACTICE_PROGRAM "' --port 0 --http-port 0 --package '" PACKAGE_FOLDER "' ";

/// The server as a program that a shell has started, after some words to the shell itself.
class Program {
public:
    explicit Program(const std::string& before = ":", const std::string& options = "")
        : mOutput(popen((before + Start + options).c_str(), "r")) {
        const int told =
            std::fscanf(mOutput, "%d game server on port %d%*[^\n]", &mProcess, &mPort);
        engine::check(told == 2, "the program does not start");
    }
    ~Program() {
        if (mOutput != nullptr) end(SIGKILL);
    }

    int port() const { return mPort; }
    void signal(int number) const { kill(mProcess, number); }
    /// What it says after its ports; nothing when it has ended without a word.
    std::string nextLine() {
        char line[200] = "";
        std::fscanf(mOutput, " %199[^\n]", line);
        return line;
    }
    /// With 0 it has taken leave of everybody.
    int end(int number) {
        signal(number);
        return pclose(std::exchange(mOutput, nullptr));
    }

private:
    std::FILE* mOutput;
    int mProcess = 0;
    int mPort = 0;
};

TEST(PracticeProgramTest, SaysThatNothingIsKept) {
    Program program;
    program.signal(SIGTERM);
    EXPECT_NE(program.nextLine().find("--world"), std::string::npos);
}

TEST(PracticeProgramTest, TakesLeaveWhenItsTerminalClosesUnlessItWasStartedToStay) {
    // Started with `nohup`, this program ignores it, and so would the server.
    const auto usual = std::signal(SIGHUP, SIG_DFL);
    EXPECT_EQ(Program().end(SIGHUP), 0);
    std::signal(SIGHUP, usual);
    Program lasting("trap '' HUP INT");
    Client client(lasting.port());
    lasting.signal(SIGHUP);
    lasting.signal(SIGINT);
    // One that ends may still answer the first.
    for (int beat = 0; beat < 3; ++beat)
        EXPECT_FALSE(client.ask(protocolno::COMMON_DO_HEART).isNothing());
    EXPECT_EQ(lasting.end(SIGTERM), 0);
}

TEST(PracticeProgramTest, TellsTheGamesTheirDayWhereverItsMachineStands) {
    const Program program("export TZ=UTC", "--now '2024-05-31 16:00:00'");
    Client client(program.port());
    client.enterAs("阿青");
    // The town comes in many pieces before it.
    const Value told = client.ask(protocolno::SIGN_REQUEST_SIGN_DATA, {}, 1000)["p"]["dt"];
    EXPECT_NEAR(told.whole(), game::MkTime(2024, 5, 31, 16, 0, 0), 60);
}

}  // namespace
}  // namespace practice
