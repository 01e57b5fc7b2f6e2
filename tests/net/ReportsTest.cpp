/*
 * Checks the reports to the back office and how refusals are told to the player. `HeldHttp` keeps
 * each address and its answer callback, so a test decides when and how a request is answered. The
 * step acknowledged last is kept in the settings file, which lies in a temporary folder.
 */
#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "engine/base/Services.h"
#include "engine/file/Storage.h"
#include "engine/net/HttpClient.h"
#include "src/base/config.h"
#include "src/net/htHelper.h"
#include "src/net/msgno.h"
#include "src/net/results.h"
#include "tests/support/HeldHttp.h"
#include "tests/support/Pretended.h"
#include "tests/support/TempFolder.h"

using engine::Services;
using engine::the;
using engine::Value;

namespace game {
namespace {

class ReportsTest : public testing::Test {
protected:
    // Storage, HTTP and settings are in place before a test first asks for `htHelper`. The `&` in
    // the channel shows whether addresses are escaped: it has to appear as `%26`.
    ReportsTest() {
        Services::provide<engine::Storage>(
            std::make_unique<engine::Storage>(folder / "settings.json"));
        http = &HeldHttp::provide();
        the<Config>().backOfficeRoot = "https://office.example";
        the<Config>().PLATFORM_ID = "1&2";
    }
    ~ReportsTest() override { Services::clear(); }

    TempFolder folder;
    HeldHttp* http = nullptr;
};

TEST_F(ReportsTest, ReportsEachStepUntilItIsAcknowledged) {
    auto& reports = the<htHelper>();
    reports.sendLoginStepLog(PRESERVE_VERSION);
    ASSERT_EQ(http->addresses.size(), 1u);
    EXPECT_EQ(
        http->addresses[0],
        "https://office.example/admin/liuCunData!loginStepLog.do?uuid=UnKnow+IMIE&manufacture="
        "UnKnow+IMIE&model=UnKnow+IMIE&os=UnKnow+IMIE&step=3&channelId=1%262");
    // Only the lower-case "ok" acknowledges. After this answer the next step is still sent.
    http->answers[0]({200, "OK"});
    reports.sendLoginStepLog(PRESERVE_OPEN);
    EXPECT_EQ(http->addresses.size(), 2u);

    // The first "ok" stands for the latest step that was reported.
    reports.sendLoginStepLog(PRESERVE_CHANNEL_LOGIN);
    reports.sendLoginStepLog(PRESERVE_HOMEPAGE);
    http->answers[2]({200, "ok"});
    // A second `Storage` reads the file anew, which proves that the step has been written and is
    // not just held in memory.
    EXPECT_EQ(engine::Storage(folder / "settings.json").whole("loginStep"), PRESERVE_HOMEPAGE)
        << "the game may end at any time";
    // An earlier step than the acknowledged one is held back, and the count stays at 4. The
    // acknowledged step itself goes out again, as the fifth.
    reports.sendLoginStepLog(PRESERVE_CHANNEL_LOGIN);
    EXPECT_EQ(http->addresses.size(), 4u);
    reports.sendLoginStepLog(PRESERVE_HOMEPAGE);
    EXPECT_EQ(http->addresses.size(), 5u);

    reports.sendLoginStepLog(ROLEACTION_SUCCESSSCENE);
    http->answers[5]({200, "ok"});
    // Once this step is acknowledged it is not repeated, unlike the one before.
    reports.sendLoginStepLog(ROLEACTION_SUCCESSSCENE);
    EXPECT_EQ(http->addresses.size(), 6u);
}

TEST_F(ReportsTest, ReportsErrorsWhereThereIsABackOffice) {
    the<htHelper>().sendErrorLog("a\nb 100%");
    ASSERT_EQ(http->addresses.size(), 1u);
    EXPECT_TRUE(http->addresses[0].starts_with(
        "https://office.example/admin/liuCunData!gameErrorLog.do?type=1&uuid="));
    EXPECT_TRUE(http->addresses[0].ends_with("&error=a%0Ab+100%25"));
    // Decoding is not the full reverse: a `+` stays a plus, and a lone `%` at the end is kept as
    // it is.
    EXPECT_EQ(decodeURI("a%0Ab+100%25%"), "a\nb+100%%");

    the<htHelper>().sendUpdateLog("1.3.36154", 1);
    ASSERT_EQ(http->addresses.size(), 2u);
    EXPECT_EQ(http->addresses[1],
              "https://office.example/admin/gameManage!versionUpdateLog.do?version=1.3.36154"
              "&channel=1%262&step=1");

    // Without an address, or with one that is not https, none of the three reports is sent, so the
    // count stays at 2.
    for (const char* none : {"", "http://office.example"}) {
        the<Config>().backOfficeRoot = none;
        the<htHelper>().sendErrorLog("a");
        the<htHelper>().sendLoginStepLog(PRESERVE_HOMEPAGE);
        the<htHelper>().sendUpdateLog("1", 1);
        EXPECT_EQ(http->addresses.size(), 2u) << none;
    }
}

TEST(ResultsTest, ARefusalIsToldOnce) {
    const auto& tips = HeardTips::provide();
    const auto isGood = [](const Value& code) {
        return isCallbackSuccess(Value::table({{"r", code}}));
    };
    EXPECT_TRUE(isGood(1));
    EXPECT_TRUE(isGood(msgno::BAG_USE_ITEM_SUC));
    EXPECT_FALSE(isGood(0));
    EXPECT_FALSE(isGood({}));
    EXPECT_FALSE(isGood(msgno::FAILED));
    printErrorCode(msgno::FAILED);
    // Five checks and one direct print leave exactly two notices, shown for 1 and 2.2 seconds.
    EXPECT_EQ(tips.notices, (std::vector<std::string>{"失败", "失败"}));
    EXPECT_EQ(tips.seconds, (std::vector<double>{1, 2.2}));
    // There is no fixture here to clear the services, and the next test must not find these tips.
    Services::clear();
}

}  // namespace
}  // namespace game
