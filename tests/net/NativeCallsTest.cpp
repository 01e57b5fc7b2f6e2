/*
 * Checks what passes between the game and the phone it runs on. Calls go out through
 * `NativeCalls`, which chooses by `PLATFORM_ID` what to pass on, and `HeardPhone` writes down what
 * arrives. News from the phone comes in through `NativeCallbacks` and is handed to the login
 * screen.
 */
#include <gtest/gtest.h>

#include "engine/base/Services.h"
#include "src/base/config.h"
#include "src/net/Device.h"
#include "src/net/NativeCallbacks.h"
#include "src/net/NativeCalls.h"
#include "tests/support/HeardLog.h"
#include "tests/support/HeardPhone.h"
#include "tests/support/Pretended.h"

namespace game {

using engine::the;
using engine::Value;

namespace {

class NativeCallsTest : public testing::Test {
protected:
    ~NativeCallsTest() override { engine::Services::clear(); }

    /// What the operator of that channel hears of a short life.
    std::string heardBy(const char* channel) {
        const HeardPhone& phone = HeardPhone::provide();
        the<Config>().PLATFORM_ID = channel;
        auto& calls = the<NativeCalls>();
        // No copy has begun, so this failure is not passed on.
        calls.setCopyFail();
        calls.setServer("小梅");
        calls.setServerName("桃花坞", 10007);
        // Before the name of the server was known the same call stayed unheard. Now it is heard,
        // and its repetition is not.
        calls.setServer("小梅");
        calls.setServer("小梅");
        calls.setRoleData(42, "小梅", 3);
        calls.setLevel(4);
        // More than 32 bits can hold; 2147483647 is what arrives.
        calls.setMoneyNum(5'000'000'000, NativeCalls::Currency::Gold);
        calls.setCopyBegin("竹林");
        // Ends the copy under the name it began with, so the second failure has nothing left to
        // report.
        calls.setCopyFail();
        calls.setCopyFail();
        calls.setTaskBegin("拜师");
        calls.setTaskComplete("拜师");
        return phone.told;
    }
};

struct LoginScreen : engine::Node, OperatorLogin {
    void updateAccountInfo(const std::string& platformId, const std::string& token,
                           const std::string& uid, const std::string& username) override {
        account = platformId + "/" + token + "/" + uid + "/" + username;
    }
    std::string account;
};

}  // namespace

TEST_F(NativeCallsTest, EachOperatorHearsWhatItWantsToHear) {
    EXPECT_EQ(heardBy("10002"),
              "setServer 桃花坞小梅\nsetLevel 4\nsetMoneyNum 2147483647 1\n"
              "setCopyBegin 竹林\nsetCopyFail 竹林\nsetTaskBegin 拜师\nsetTaskComplete 拜师\n");
    // Each channel needs fresh services, as `NativeCalls` remembers the server and the copy.
    engine::Services::clear();
    EXPECT_EQ(heardBy("10003"), "setRoleData 42 小梅 3 10007 桃花坞\n");
    engine::Services::clear();
    EXPECT_EQ(heardBy("0"), "");
}

// No phone is provided here, so `showLogin` has to return quietly and the questions get their
// default answers.
TEST_F(NativeCallsTest, WithoutAPhoneThereAreFixedAnswers) {
    the<NativeCalls>().showLogin();
    EXPECT_FALSE(the<NativeCalls>().isAndroid());
    EXPECT_EQ(the<NativeCalls>().getPlatformId(), "0");
    EXPECT_EQ(the<Device>().getPhoneIMEI(), "UnKnow IMIE");
}

TEST_F(NativeCallsTest, TheOperatorsLoginReachesTheLoginScreen) {
    PretendedScreens& screens = PretendedScreens::provide();
    const auto& login = screens.show<LoginScreen>("UILoginEnter");
    const HeardLog log;
    // The third field arrives at the screen as the token. The log may name the channel but must
    // not contain the token.
    NativeCallbacks::platformLoginBack("10002,,secret");
    const std::string written = log.text();
    EXPECT_NE(written.find("10002"), written.npos);
    EXPECT_EQ(written.find("secret"), written.npos);
    EXPECT_EQ(login.account, "10002/secret//");
    EXPECT_EQ(the<Config>().PLATFORM_NAME, "");
    NativeCallbacks::logout();
    EXPECT_EQ(screens.logins, std::vector<bool>{false});
}

}  // namespace game
