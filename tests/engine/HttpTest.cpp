/*
 * Runs HTTP clients and a TCP socket against servers on the loopback interface in this same
 * process. The HTTP tests send a request, step the game until the handler has filled a variable,
 * and then check it, because answers are delivered while the Director steps. A status of 0 stands
 * for a request that brought no usable answer. The socket tests also rely on the getaddrinfo
 * defined at the end, which gives one invented name two addresses, so that a connection has to
 * pass a silent address to reach a listening one.
 */
#include <arpa/inet.h>
#include <dlfcn.h>
#include <httplib.h>
#include <netdb.h>
#include <openssl/evp.h>
#include <openssl/x509.h>

#include <optional>
#include <thread>

#include "engine/file/Files.h"
#include "tests/engine/WithWebServer.h"
#include "tests/support/HeardLog.h"
#include "tests/support/StepUntil.h"

namespace engine {
namespace {

using HttpTest = WithWebServer;

constexpr const char* TwoAddresses = "two-addresses.test";
constexpr const char* FirstAddress = "127.0.0.2";

TEST_F(HttpTest, BringsAnswersToTheGameThread) {
    mServer.put("/step?os=a+b", "ok");
    std::vector<HttpAnswer> answers;
    const auto keep = [&answers](const HttpAnswer& answer) { answers.push_back(answer); };
    the<HttpClient>().post(mServer.address("/step?os=" + encodeQuery("a b")), keep);
    // Nothing may be handed over inside post() itself; the handler has to wait for a step.
    EXPECT_TRUE(answers.empty());
    stepUntil([&] { return answers.size() == 1; });
    EXPECT_EQ(answers[0].status, 200);
    EXPECT_EQ(answers[0].body, "ok");
    EXPECT_TRUE(mServer.lastRequest().starts_with("POST /step?os=a+b "));

    the<HttpClient>().get(mServer.address("/none"), keep);
    stepUntil([&] { return answers.size() == 2; });
    EXPECT_EQ(answers[1].status, 404);
    // The file exists, so the 0 below comes from refusing the scheme and not from a missing file.
    mRoot.write("secret", "mine");
    the<HttpClient>().get("file://" + (mRoot / "secret").string(), keep);
    stepUntil([&] { return answers.size() == 3; });
    EXPECT_EQ(answers[2].status, 0);
    EXPECT_EQ(answers[2].body, "") << "only the web is asked";
    // 5 << 20 is 5,242,880 bytes. The client gives up on a body this large and reports 0 rather
    // than a 200 with part of it.
    mServer.put("/endless", std::string(5 << 20, 'x'));
    the<HttpClient>().get(mServer.address("/endless"), keep);
    stepUntil([&] { return answers.size() == 4; });
    EXPECT_EQ(answers[3].status, 0);
}

TEST_F(HttpTest, FollowsABackOfficeThatHasMoved) {
    mServer.put("/new?os=a", "ok");
    std::optional<HttpAnswer> answer;
    const auto keep = [&answer](const HttpAnswer& found) { answer = found; };
    // Takes the answer out and leaves the optional empty, so that the next call waits for a new
    // answer instead of returning the last one.
    const auto answered = [&answer] {
        stepUntil([&answer] { return answer.has_value(); });
        return *std::exchange(answer, std::nullopt);
    };
    // Many clients turn a POST into a GET after 301, 302 or 303. Here the method has to survive
    // all four.
    for (const std::string status : {"301", "302", "303", "307"}) {
        mServer.put("/old", status + " /new?os=a");
        the<HttpClient>().post(mServer.address("/old"), keep);
        EXPECT_EQ(answered().body, "ok") << status;
        EXPECT_TRUE(mServer.lastRequest().starts_with("POST /new?os=a ")) << status;
    }
    std::vector<int> percents;
    const auto note = [&percents](int percent) { percents.push_back(percent); };
    // The path still holds the 307 from the last round of the loop, so the download goes through a
    // redirect before it reaches the file.
    the<HttpClient>().download(mServer.address("/old"), mRoot / "file", note, keep);
    EXPECT_EQ(answered().status, 200);
    EXPECT_EQ(readWhole(mRoot / "file"), "ok");
    EXPECT_EQ(percents, (std::vector<int>{0, 100})) << "the page that comes with it doesn't count";
    // The page points to itself, so the client must stop following at some point and report 0.
    mServer.put("/circle", "308 /circle");
    the<HttpClient>().get(mServer.address("/circle"), keep);
    EXPECT_EQ(answered().status, 0);
}

TEST_F(HttpTest, TellsNothingToAServerThatCannotProveItsName) {
    EVP_PKEY* key = EVP_PKEY_Q_keygen(nullptr, nullptr, "EC", "P-256");
    X509* selfMade = X509_new();
    // The certificate is valid from a minute ago until an hour from now, so its dates are no
    // ground for refusal. What it lacks is a signature by an authority: it is signed with its own
    // key.
    X509_gmtime_adj(X509_getm_notBefore(selfMade), -60);
    X509_gmtime_adj(X509_getm_notAfter(selfMade), 3600);
    X509_set_pubkey(selfMade, key);
    X509_sign(selfMade, key, EVP_sha256());
    httplib::SSLServer server(selfMade, key);
    // Atomic because the server's handler runs on another thread than the test.
    std::atomic<bool> isTold = false;
    server.Get("/", [&isTold](const auto&, auto&) { isTold = true; });
    const int port = server.bind_to_any_port("127.0.0.1");
    // Listening blocks until stop(), hence the thread. The port is already known, because binding
    // came first.
    std::thread thread([&server] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();

    const HeardLog log;
    std::optional<int> status;
    the<HttpClient>().get("https://127.0.0.1:" + std::to_string(port) + "/?uuid=mine",
                          [&status](const HttpAnswer& answer) { status = answer.status; });
    stepUntil([&status] { return status.has_value(); });
    EXPECT_EQ(status, 0);
    EXPECT_FALSE(isTold);
    // Whoever reads the log learns what went wrong and nothing of the device.
    const std::string written = log.text();
    EXPECT_NE(written.find("http: "), written.npos);
    EXPECT_EQ(written.find("mine"), written.npos);

    // Ends the listening, without which join() would wait forever. The join in turn must come
    // before the thread object goes, since destroying a joinable thread ends the program.
    server.stop();
    thread.join();
    X509_free(selfMade);
    EVP_PKEY_free(key);
}

TEST_F(HttpTest, WaitsForASlowAnswerButNotForOneThatHasStalled) {
    CurlClient client(1);
    std::optional<int> status;
    const auto keep = [&status](const HttpAnswer& answer) { status = answer.status; };
    // Serves one connection: reads the request head, promises a body of the given length and sends
    // one byte of it about every 100 ms. It steps the game in between so that the handler can set
    // the status, and goes on looping after the last byte until that happens.
    const auto dripUntilAnswered = [&](LoopbackServer& server, int length) {
        server.accept();
        server.receiveUntil("\r\n\r\n");
        server.send("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n");
        for (int sent = 0; !status; ++sent) {
            // The transfer's thread goes by the machine's clock.
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            if (sent < length) server.send("x");
            the<Director>().step();
        }
        return *std::exchange(status, std::nullopt);
    };
    // The silent server doesn't accept. The system still completes connections from its listen
    // queue, so connecting works and it is the wait for an answer that has to end.
    LoopbackServer slow, stalled, silent;
    const std::string nobody = "http://127.0.0.1:" + std::to_string(silent.port());
    std::vector<int> unanswered;
    const auto note = [&](const HttpAnswer& answer) { unanswered.push_back(answer.status); };
    client.post(nobody, note, 0.1);
    client.get(nobody, note, 10);
    int percent = 0;
    // Longer than it has to connect, but no stall even on a busy machine.
    the<HttpClient>().get("http://127.0.0.1:" + std::to_string(slow.port()), keep, 2);
    // 25 bytes at 100 ms apart take about 2.5 seconds, more than the 2 passed to get(), and the
    // answer must still arrive whole.
    EXPECT_EQ(dripUntilAnswered(slow, 25), 200);
    client.download(
        "http://127.0.0.1:" + std::to_string(stalled.port()), mRoot / "file",
        [&percent](int now) { percent = now; }, keep, 10);
    // All 60 bytes would need about 6 seconds. The transfer is given up after it has begun, which
    // the percent above 0 proves.
    EXPECT_EQ(dripUntilAnswered(stalled, 60), 0);
    EXPECT_GT(percent, 0);
    EXPECT_EQ(unanswered, (std::vector<int>{0, 0}));
}

TEST(TcpSocketTest, FindsAServerByItsName) {
    const LoopbackServer server;
    EXPECT_TRUE(TcpSocket().connect("localhost", server.port(), 10));
}

TEST(TcpSocketTest, AnAddressThatNeverAnswersLeavesTimeForTheNext) {
    const LoopbackServer server;
    // With a queue for one, and that one waiting in it, it hears nobody else.
    const int silent = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    // The same port as the other server, because one lookup serves both addresses with a single
    // port.
    address.sin_port = htons(static_cast<std::uint16_t>(server.port()));
    inet_pton(AF_INET, FirstAddress, &address.sin_addr);
    ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    ASSERT_EQ(listen(silent, 0), 0);
    TcpSocket waiting;
    // Must stay open to the end of the test, since this connection is what fills the queue.
    ASSERT_TRUE(waiting.connect(FirstAddress, server.port()));
    // Checks the premise first: the address lets a caller wait instead of refusing at once.
    EXPECT_FALSE(TcpSocket().connect(FirstAddress, server.port(), 0.01));

    EXPECT_TRUE(TcpSocket().connect(TwoAddresses, server.port()));
    close(silent);
}

TEST(EncodeQueryTest, LeavesOnlyPlainCharacters) {
    // A space becomes a plus, while the underscore and the tilde are escaped too. The last
    // character is three bytes in UTF-8 and gives three escapes.
    EXPECT_EQ(encodeQuery("aZ09.- _%~&\xE4\xBD\xA0"), "aZ09.-+%5F%25%7E%26%E4%BD%A0");
}

}  // namespace
}  // namespace engine

/// The system's own, which also knows a name with two addresses.
extern "C" int getaddrinfo(const char* name, const char* port, const addrinfo* wanted,
                           addrinfo** found) {
    // Finds the next definition after this one, which is the system's. Calling getaddrinfo by its
    // name here would call this function again.
    static const auto next =
        reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    const bool isOurs = name != nullptr && std::string_view(name) == engine::TwoAddresses;
    const int failure = next(isOurs ? engine::FirstAddress : name, port, wanted, found);
    if (!isOurs || failure != 0) return failure;
    return next("127.0.0.1", port, wanted, &(*found)->ai_next);
}
