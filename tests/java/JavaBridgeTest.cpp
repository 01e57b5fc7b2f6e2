/*
 * Runs the game's calls to the phone, and the phone's calls back, against a real Java machine
 * inside the test process. The fixture provides a JavaBridge over one shared machine as the
 * NativeBridge service, and the tests reach the Java helper through it, directly or by way of
 * NativeCalls and Device. What Java tells reaches the game through NativeEntry, which has to exist
 * by then, and takes effect only as the game's time goes on.
 */
#include <gtest/gtest.h>

#include <string>
#include <thread>

#include "engine/base/Errors.h"
#include "engine/base/Services.h"
#include "engine/platform/JavaBridge.h"
#include "src/base/config.h"
#include "src/net/Device.h"
#include "src/net/NativeCalls.h"
#include "src/net/NativeEntry.h"
#include "src/ui/login/UILoginEnter.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/StepUntil.h"

/// Java finds the program's own functions when it is asked for a library of this name.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad_moya(JavaVM*, void*) {
    // Java accepts a library that is linked into the program itself only if this function returns
    // version 1.8 or later.
    return JNI_VERSION_1_8;
}

namespace game {

using engine::the;

namespace {

constexpr const char* Helper = "com/dvk/pellmark/util/NativeHelper";

/// A process can start one Java machine in its life.
JavaVM& machine() {
    // Made at the first call and never destroyed, so later tests in this process get the same
    // machine.
    static JavaVM* const started = [] {
        std::string jar = "-Djava.class.path=" PHONE_JAR;
        JavaVMOption option{jar.data(), nullptr};
        JavaVMInitArgs arguments{JNI_VERSION_1_6, 1, &option, JNI_FALSE};
        JavaVM* made = nullptr;
        void* java = nullptr;
        EXPECT_EQ(JNI_CreateJavaVM(&made, &java, &arguments), JNI_OK);
        return made;
    }();
    return *started;
}

class JavaBridgeTest : public ScreenTest {
protected:
    JavaBridgeTest()
        : bridge(engine::Services::provide<engine::NativeBridge>(
              std::make_unique<engine::JavaBridge>(machine()))) {
        // Java gives the answer to getPlatformId, so the bridge must be provided before this line.
        the<Config>().PLATFORM_ID = the<Device>().getPlatformId();
    }

    engine::NativeBridge& bridge;
};

}  // namespace

TEST_F(JavaBridgeTest, CarriesWhatTheGameTellsThePhone) {
    auto& calls = the<NativeCalls>();
    calls.setServerName("桃花坞", 10002);
    calls.setServer("小梅😀");
    calls.setMoneyNum(70, NativeCalls::Currency::LockGold);
    const auto heard = bridge.callStatic(Helper, "heard", {}, "()Ljava/lang/String;");
    EXPECT_TRUE(heard.called);
    EXPECT_EQ(heard.value.text(), "server 桃花坞小梅😀\nmoney 70 2\n");
}

TEST_F(JavaBridgeTest, AsksThePhoneAboutItself) {
    EXPECT_EQ(the<Device>().getPlatformId(), "10002");
    EXPECT_EQ(the<Device>().getPhoneModel(), "墨 📱");
    EXPECT_EQ(the<Device>().getPhoneBrand(), "");
}

TEST_F(JavaBridgeTest, PassesEveryKindOfNumberFromAnyThread) {
    double mixed = 0;
    // Java serves a thread only once it is attached, and this new one is not, so the bridge has to
    // see to that.
    std::thread([&] {
        mixed = bridge.callStatic(Helper, "mix", {1LL << 40, 0.5, 0.25, true}, "(JFDZ)D")
                    .value.number();
    }).join();
    // The long needs more than 32 bits, and a double holds 2^40 + 0.75 exactly, so the sums can be
    // compared without a tolerance.
    EXPECT_EQ(mixed, -((1LL << 40) + 0.75));
}

TEST_F(JavaBridgeTest, SurvivesWhatIsMissingOrFails) {
    EXPECT_FALSE(bridge.callStatic("no/such/Class", "heard", {}, "()V").called);
    EXPECT_FALSE(bridge.callStatic(Helper, "noSuchMethod", {}, "()V").called);
    EXPECT_FALSE(bridge.callStatic(Helper, "setLevel", {3}, "(I)V").called);
    // The signature asks for one int and gets none. Such a mismatch throws, while a missing class
    // or method only leaves `called` false.
    EXPECT_THROW(bridge.callStatic(Helper, "setLevel", {}, "(I)V"), engine::Error);
    // A Java exception left pending would spoil the next JNI call, so one more call has to succeed
    // after the failures.
    EXPECT_TRUE(bridge.callStatic(Helper, "heard", {}, "()Ljava/lang/String;").called);
}

TEST_F(JavaBridgeTest, AnOperatorsLoginLeadsIntoTheGame) {
    the<NativeEntry>();
    startServer();
    Value registered;
    server->overhear([&](const practice::Request& request) {
        if (request.message == protocolno::AUTH_REGISTER) registered = request.payload;
    });
    the<UIMgr>().open<UILoginEnter>();
    stepUntil([] { return !the<Config>().PLATFORM_TOKEN.empty(); });
    // Puts the practice server's port in the chosen entry, so that the start button connects to
    // it.
    the<UIMgr>().get<UILoginEnter>()->updateTextServer(
        ServerEntry{.id = 1, .name = "云梦泽", .ip = "127.0.0.1", .port = server->gamePort()});
    play("expect text 已登录\ntap BtnStart\nwait for UICreateRole");
    EXPECT_EQ(
        registered,
        Value::table({{"plat", "10002"}, {"token", "证明"}, {"uid", "42"}, {"username", "小梅😀"}}));
}

TEST_F(JavaBridgeTest, WhatIsToldOutsideTheGamesTimeOrIsNoTextIsPassedOver) {
    const auto tellEverything = [&] {
        EXPECT_TRUE(bridge.callStatic(Helper, "tellEverything", {}, "()V").called);
    };
    tellEverything();
    passSeconds(0.1);
    EXPECT_FALSE(the<engine::Director>().hasEnded());

    the<NativeEntry>();
    tellEverything();
    EXPECT_FALSE(the<engine::Director>().hasEnded()) << "told on Java's thread";
    passSeconds(0.1);
    EXPECT_TRUE(the<engine::Director>().hasEnded());
    EXPECT_NE(the<UIMgr>().get<UILoginEnter>(), nullptr);
    EXPECT_EQ(the<Config>().PLATFORM_UID, "");

    engine::Services::end<NativeEntry>();
    // With NativeEntry gone, the call from Java must still return normally.
    tellEverything();
}

}  // namespace game
