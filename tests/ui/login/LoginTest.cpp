#include "engine/sound/AudioPlayer.h"
#include "src/base/PlayerSettings.h"
#include "src/ui/login/UILoginEnter.h"
#include "tests/ui/ScreenTest.h"

namespace game {

using engine::the;

class LoginTest : public ScreenTest {
protected:
    LoginTest() {
        engine::Services::provide<engine::AudioPlayer>(std::make_unique<engine::SilentPlayer>());
    }
};

TEST_F(LoginTest, OpensWhateverWasStored) {
    auto& storage = the<engine::Storage>();
    for (const char* stored :
         {"", "{", "7", "[1]",
          R"({"screenPlayerNum": {}, "isOpenMusic": [], "ip": 3, "port": "x"})"}) {
        for (const char* key : {"setting", "lastLogin", "accountData"}) storage.set(key, stored);
        the<UIMgr>().open<UILoginEnter>();
        play(R"(
            wait for text 请选择服务器
            expect text 点此输入账号
        )");
        EXPECT_EQ(the<PlayerSettings>().screenPlayerNum, 10) << stored;
        EXPECT_TRUE(the<PlayerSettings>().isOpenMusic) << stored;
        showEmptyScene();
    }
}

TEST_F(LoginTest, KnowsServerAndAccountAgain) {
    auto& storage = the<engine::Storage>();
    storage.set("lastLogin", R"({"id": 10003, "name": "云梦泽", "ip": "127.0.0.1", "port": 1})");
    storage.set("accountData", R"({"lastLoginUser": "云游客"})");
    the<UIMgr>().open<UILoginEnter>();
    play(R"(
        wait for text 云梦泽
        expect text 云游客
    )");
}

}  // namespace game
