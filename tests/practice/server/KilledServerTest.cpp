/*
 * Starts a server in a forked process, lets a client get its requests confirmed, and kills the
 * process without warning. This happens four times on the same world file, each server going on
 * from what the killed one left. At last a server in the test's own process opens the file and
 * must find every role and its money.
 */
#include <gtest/gtest.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/base/Errors.h"
#include "tests/practice/Client.h"
#include "tests/support/TempFolder.h"

namespace practice {
namespace {

/// A server in a process of its own, which ends without any warning.
class DoomedServer {
public:
    explicit DoomedServer(const std::filesystem::path& worldFile) {
        int ends[2];
        // The pipe brings back the port, which the child knows only once its server has been
        // built.
        engine::check(pipe(ends) == 0, "no pipe");
        mProcess = fork();
        engine::check(mProcess >= 0, "no process");
        // serve() does not return, so the child cannot go on with the parent's test.
        if (mProcess == 0) serve(worldFile, ends[1]);
        // With this end still open here, read() would wait forever for a child that died before it
        // wrote; now it gives 0.
        close(ends[1]);
        EXPECT_GT(read(ends[0], &mPort, sizeof mPort), 0) << "the server does not start";
        close(ends[0]);
    }
    ~DoomedServer() {
        kill(mProcess, SIGKILL);
        // Waits until the process is gone, since the next server opens the same world file.
        waitpid(mProcess, nullptr, 0);
    }

    int port() const { return mPort; }

private:
    // Being noexcept, it ends the child on an exception instead of unwinding into the test that
    // was forked along with it.
    [[noreturn]] static void serve(const std::filesystem::path& worldFile, int portPipe) noexcept {
        // Ends the server too if the test itself dies before its destructor has run.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        Server server({.worldFile = worldFile});
        const int port = server.gamePort();
        if (write(portPipe, &port, sizeof port) > 0) server.run();
        // Leaves without the destructors and exit handlers that the child has copied from the test
        // process.
        _exit(1);
    }

    pid_t mProcess = 0;
    int mPort = 0;
};

TEST(KilledServerTest, LosesNothingThatItHasConfirmed) {
    const TempFolder folder;
    std::map<std::string, std::int64_t> roles;
    for (const std::string name : {"阿青", "阿红", "阿黄", "阿蓝"}) {
        const DoomedServer server(folder / "world");
        Client client(server.port());
        roles[name] = client.enterAs(name);
        ASSERT_EQ(client.ask(protocolno::MAIL_READ_ALL)["p"].length(), 1u);
        // Every other one is killed with its hands full.
        if (roles.size() % 2 == 0) {
            // Sent without waiting for the answer, so the kill may come in the midst of the work.
            // It is the turn of the second and the fourth role.
            client.say(protocolno::ACCOUNT_ROLES_CREATE,
                       Value::table({{"name", name + "儿"}, {"profession", 1}}));
        }
    }

    Server server({.worldFile = folder / "world"});
    for (const auto& [name, id] : roles) {
        EXPECT_EQ(server.world().playerNamed(name), id);
        EXPECT_EQ(server.world().players()[id]["basic"]["money"].whole(), 15000) << name;
    }
}

}  // namespace
}  // namespace practice
