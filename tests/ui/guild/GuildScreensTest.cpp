/*
 * Plays the ways of outsiders, members and presidents through the guild screens, by short scripts
 * of taps, waits and expectations against a practice server. A test logs a hero in, brings the
 * server's guild record into some state, drives the screen, and then compares what is shown with
 * the role's state in the client or with the server's own record. Many tests make the server slow,
 * or let it refuse, drop, reorder or rewrite messages, so that an answer meets a screen that has
 * moved on. The contest and the store also hang on the server's clock, which those tests set
 * themselves.
 */
#include "practice/guild/Contest.h"
#include "practice/guild/Guilds.h"
#include "practice/quests/Quests.h"
#include "practice/residents/Residents.h"
#include "src/state/bag/DTBag.h"
#include "src/state/quests/CacheTask.h"
#include "src/ui/guild/joining/UISociatyList.h"
#include "tests/ui/Challenger.h"

namespace game {

namespace {

class GuildScreensTest : public Challenger {
protected:
    practice::Guilds& guilds() { return server->shared<practice::Guilds>(); }
    // Looked up anew at each call, so after a founding it is the new guild. The result is
    // dereferenced unchecked: call it only while the hero belongs to a guild.
    const practice::Guild& own() { return *guilds().of(playerId); }

    /// The hero presides over a guild with so many residents, and has its screen open.
    void preside(int residents = 0) {
        logInAsHero(30);
        guilds().found("问剑阁", playerId);
        guilds().tellStanding(playerId);
        // The president takes row 1 of the member list, so resident 0 is found in row 2 and
        // resident 1 in row 3. The tests below count their "TextName" rows by this.
        for (int i = 0; i < residents; ++i) guilds().admit(own(), freeResident(i));
        settle();
        play("open UISociatyAlreadyJoin\n wait for TextPower");
    }
    // Steps of ten from 1009: number 0 gives 1009, 1 gives 1019, 2 gives 1029. A higher number is
    // therefore a higher id, which decides the order in any map keyed by id.
    static std::int64_t freeResident(int number) { return 1009 + 10 * number; }

    /// Everybody's, as the screen lists them.
    static Texts ranks() { return textsNamed("TextPower"); }

    // Replaces the whole text at once, where a typed script would add to what is there. The cast
    // is to a reference, so a part that is no EditBox throws instead of being passed over.
    void write(const std::string& box, const std::string& text) {
        dynamic_cast<engine::EditBox&>(part(box)).setText(text);
    }
    // The time goes first, because the contest picks its stage by the server's clock when it
    // opens. The hero must be on the guild's own screen, where tabActivities is.
    void openContestAt(const std::string& time) {
        play("server time " + time + "\n tap tabActivities\n tap startBtn\n wait 0.5");
    }
};

// With a suite name of its own, the long fight can be picked or left out by a test filter while it
// shares the helpers above.
class GuildContestLongTest : public GuildScreensTest {};

}  // namespace

TEST_F(GuildScreensTest, SearchesAndAppliesWithoutWaitingForAWord) {
    logInAsHero(20);
    play(R"(
        open UISociatyWithoutJoin
        expect no tipsFrame
        tap BtnSociatySearch
        wait for tipsFrame
        expect unsent GUILD_SHOW_FORM_ID
        tap editName
        type 满座堂
        tap BtnSociatySearch
        wait for text 已满员
        expect no text 听雨楼
        tap text 满座堂
        expect no apply
        tap BtnBack
        tap text 不归剑庐
        tap apply
        expect sent GUILD_APPLY_GUILD {"guild_id": 2}
        expect text 已申请
    )");
    // Eight characters are one too many and are turned down for their length. Seven just fit, so
    // that name gets as far as the search and fails there because no guild bears it.
    for (const auto& [name, tip] : {std::pair("一二三四五六七八", "公会名称不可超过7个字"),
                                    std::pair("一二三四五六七", "该公会不存在")}) {
        write("editName", name);
        play(std::string("tap BtnSociatySearch\n wait for text ") + tip);
    }
    dynamic_cast<UISociatyList&>(*part("viewHolder").children().front()).showSearchPopup();
    write("editSought", "青竹帮");
    // The application to guild 2 made above is accepted while this script waits: the leave button
    // 退  会 appears and the outsiders' screen goes away by itself. The last wait of 15 gives an
    // unanswered request time to complain, which none may do.
    play(R"(
        picture guild-search.png
        tap BtnSearch
        wait for LVSearch
        expect text 青竹帮
        expect no BtnSearch
        tap BtnBack
        expect text 已申请
        wait for text 退  会
        wait until gone UISociatyWithoutJoin
        wait 15
        expect no text 服务器没有回应
    )");
    EXPECT_EQ(the<DTRole>().mGuildName, "不归剑庐");
}

TEST_F(GuildScreensTest, ALongListComesPageByPage) {
    logInAsHero(20);
    // Together with the guilds that are there from the start, a hundred more make the list longer
    // than one page. The first page ends at 100, so the button has to ask for 101 to 200, and 帮99
    // can be reached only after that.
    for (int i = 0; i < 100; ++i) guilds().found("帮" + std::to_string(i), 1001 + i);
    play(R"(
        open UISociatyWithoutJoin
        wait for text 听雨楼
        wheel 300 over LVSociaty
        wait 3
        tap btnReqMore
        expect sent GUILD_SHOW_GUILD_LIST {"begin": 101, "tail": 200}
        wait 0.5
        wheel 300 over LVSociaty
        wait for text 帮99
        expect no btnReqMore
    )");
}

TEST_F(GuildScreensTest, WhoeverIsAdmittedSeesHisGuildOnceHoweverOftenItIsTold) {
    logInAsHero(30);
    play("open UISociatyWithoutJoin\nwait 0.5");
    // The role is changed by hand and both notices follow without a pause. Either one may take the
    // hero to his guild's screen, but the second must find it open already and not stack another
    // on top, hence the count of 1.
    the<DTRole>().guildID = 5;
    the<NotifyMgr>().push(DTGuild::RANKED);
    the<NotifyMgr>().push(DTGuild::TOLD);
    EXPECT_EQ(the<UIMgr>().getUICount(), 1);
}

TEST_F(GuildScreensTest, FoundingIsCheckedAndNamesWhatWasSent) {
    logInAsHero(60);
    play("server answers GUILD_SHOW_NUM 2\n tap gonghui\n wait for editNewName");
    // The cases run through the checks one by one: nothing at all, too long, an invisible
    // zero-width space, an emoji, and last a name in good order that is already taken.
    for (const auto& [name, tip] :
         {std::pair("", "请输入要创建的公会名称"),
          std::pair("abcdefghijklmno", "公会名称控制在7个字符以内"),
          std::pair("听\u200b雨楼", "公会名称含有特殊符号"),
          std::pair("听雨楼😀", "公会名称含有特殊符号"), std::pair("听雨楼", "公会名称重复")}) {
        write("editNewName", name);
        play(std::string("tap BtnSociatyCreate\n wait for text ") + tip);
    }
    // Eight characters pass here although fifteen letters failed above. That agrees with a narrow
    // character counting half: 6 + 2 × 0.5 = 7 is within the limit of 7, while 15 × 0.5 = 7.5 is
    // not.
    write("editNewName", "一二三四五六78");
    play(R"(
        server sets money 49999
        tap BtnSociatyCreate
        wait for text 金币不足50000无法创建
        server sets money 50000
        server slow
        tap BtnSociatyCreate
    )");
    // The box changes while the slow answer is still on its way. The role must take the name that
    // was sent, not read the box again when the answer comes.
    write("editNewName", "改了");
    play("wait for text 解散公会\n expect no UISociatyWithoutJoin\n expect no BtnMemberSet");
    EXPECT_EQ(the<DTRole>().mGuildName, "一二三四五六78");
    play("tap BtnExitSociaty\n tap text 确定\n wait until gone UISociatyAlreadyJoin");
    EXPECT_EQ(the<DTRole>().guildID, 0);
}

TEST_F(GuildScreensTest, FoundingAndDissolvingEndTheSameWhateverIsToldFirst) {
    using Deliveries = std::vector<practice::Server::Delivery>;
    // The level does nothing but choose the order of delivery: at 60 the change of rank comes
    // before the answer, at 61 after it. It also keeps the two guild names apart.
    for (const int level : {60, 61}) {
        logInAsHero(level);
        // The courier sees each message and returns what is delivered in its place. Anything but
        // founding and dissolving passes through alone; those two get a rank notice made up to
        // match, President for the one and NoGuild for the other, with the guild id of the answer.
        server->setCourier([level](const Value& message) -> Deliveries {
            const bool isFounding = message["m"] == Value(protocolno::GUILD_CREATE);
            if (!isFounding && message["m"] != Value(protocolno::GUILD_DISSOLVE))
                return {{message}};
            const Value standing = Value::table({{"power", isFounding ? President : NoGuild},
                                                 {"guild_id", message["p"]["guild_id"].whole()}});
            const Value rank =
                Value::table({{"m", protocolno::GUILD_SEND_POWER_CHANGE}, {"p", standing}});
            return level == 60 ? Deliveries{{rank}, {message}} : Deliveries{{message}, {rank}};
        });
        play("tap gonghui\n wait for tabCreate\n tap tabCreate");
        write("editNewName", "剑庐" + std::to_string(level));
        play("tap BtnSociatyCreate\n wait for text 解散公会");
        EXPECT_EQ(the<UIMgr>().getUICount(), 1);
        play("tap BtnExitSociaty\n tap text 确定\n wait until gone UISociatyAlreadyJoin");
        // The notice with NoGuild looks the same as the one for being expelled. Whoever dissolved
        // the guild himself must not be told that he was thrown out, in either order.
        play("expect no text 你被会长踢出了公会");
    }
}

TEST_F(GuildScreensTest, ThePresidentExpelsWhomHeAskedAboutAndHandsOver) {
    preside(2);
    // Row 1 is the hero himself, who gets no popup. The next lines open it for row 3 and lose it
    // in four ways: a tap beside it, a drag of the list, a change of tab, and a choice made in it.
    play("tap BtnMemberSet\n tap TextName 1\n expect no rankPopup");
    play("tap TextName 3\n expect rankPopup\n tap 30 300\n expect no rankPopup");
    play("tap TextName 3\n drag TextName 3 to TextName 1 in 0.2\n expect no rankPopup\n wait 1");
    play("tap TextName 3\n tap tabStore\n tap tabMembers\n expect no rankPopup");
    play("wait 0.2\n tap TextName 3\n tap btnRank3\n expect no rankPopup");
    play("tap text 确定\n wait for text 职位设置成功！");
    EXPECT_EQ(ranks(), (Texts{"会长", "成员", "长老"}));
    // He asks to expel row 2 and taps row 3 before the slow answer arrives. The one expelled must
    // be the one he asked about, resident 0, and not the one selected last.
    play(R"(
        server slow
        tap TextName 2
        tap btnExpel
        expect no rankPopup
        tap text 确定
        tap TextName 3
        wait for text 踢出公会！
        server good
    )");
    EXPECT_EQ(ranks(), (Texts{"会长", "长老"}));
    EXPECT_EQ(own().powerOf(freeResident(0)), NoGuild);
    // With resident 0 gone, resident 1 has moved up to row 2 and is the one who receives the
    // presidency.
    play(R"(
        tap TextName 2
        tap text 转交会长
        tap text 确定
        wait for text 退  会
        expect no tabApplications
        expect no BtnMemberSet
    )");
    EXPECT_EQ(own().president(), freeResident(1));
    EXPECT_EQ(the<DTRole>().mGuildPower, PlainMember);

    guilds().appoint(own(), playerId, Elder);
    play("wait for text 你被任命为长老\n expect tabApplications");
    EXPECT_EQ(ranks(), (Texts{"长老", "会长"}));
    // The sky book is opened first so that something lies beneath the guild's screen, and the
    // store's UIUpDown dialog is opened above it. Losing the guild has to clear away the dialog
    // and the screen but stop at the sky book.
    play("tap BtnBack\n open UISkyBook\n open UISociatyAlreadyJoin");
    play("tap tabStore\n tap ImgBg 1\n tap action 1\n expect UIUpDown");
    guilds().release(playerId);
    guilds().tellStanding(playerId);
    play("wait for text 你被会长踢出了公会\n tap text 确定\n wait until gone UISociatyAlreadyJoin");
    EXPECT_EQ(the<UIMgr>().getTopUIType(), "UISkyBook") << "nothing of the guild's is left";
}

TEST_F(GuildScreensTest, WhoeverHandsOverWithoutAWordIsAMemberLikeOthers) {
    preside(1);
    server->setCourier([](const Value& message) {
        const bool isLost = message["m"].whole() == protocolno::GUILD_UP_POWER;
        // A count of zero makes an empty vector, so the notice of the new rank is lost, while
        // other messages are delivered once. The hero's lower rank then has to come from somewhere
        // other than that notice.
        return std::vector<practice::Server::Delivery>(isLost ? 0 : 1, {message});
    });
    play(R"(
        tap BtnMemberSet
        tap TextName 2
        tap text 转交会长
        tap text 确定
        patience 30
        wait for text 退  会
        expect no tabApplications
        tap TextName 2
        expect BtnShowInfo
    )");

    // Also while nobody knows who else is.
    play(R"(
        server answers GUILD_SHOW_MEMBER_POWER 2
        tap BtnBack
        open UISociatyAlreadyJoin
        wait for text 获取公会成员列表失败！
        expect text 退  会
        expect no tabApplications
    )");
}

TEST_F(GuildScreensTest, WhoeverHasLeftCannotBeAppointedAndIsListedNoMore) {
    preside(2);
    // The release happens behind the open list, so row 3 can still be tapped and appointed. The
    // server's refusal is what shows the row to be stale, and it has to disappear afterwards.
    guilds().release(freeResident(1));
    play("tap BtnMemberSet\n tap TextName 3\n tap btnRank2\n tap text 确定");
    play("wait for text 职位设置失败！\n wait until gone text " +
         practice::nameOf(*server, freeResident(1)));
}

TEST_F(GuildScreensTest, TheRoleFollowsAnswersThatComeAfterTheScreenHasClosed) {
    const DTRole& role = the<DTRole>();
    // Appended to a request made while the server is slow: the screen closes first, and the two
    // seconds let the answer arrive with no screen to receive it. The role must be brought up to
    // date all the same, and no guild screen may open again because of it.
    const std::string closeAndWait = "\n tap BtnBack\n wait 2\n server good\n expect no viewHolder";
    preside(1);
    play("tap BtnMemberSet\n tap TextName 2\n tap text 转交会长");
    play("server slow\n tap text 确定" + closeAndWait);
    EXPECT_EQ(role.mGuildPower, PlainMember);

    play("open UISociatyAlreadyJoin\n tap BtnExitSociaty");
    play("server slow\n tap text 确定" + closeAndWait);
    EXPECT_EQ(role.guildID, 0);

    play("open UISociatyWithoutJoin\n wait for text 听雨楼\n tap tabCreate");
    play("tap editNewName\n type 藏锋阁\n server slow\n tap BtnSociatyCreate" + closeAndWait);
    // own() now finds the guild founded a moment ago, since the hero left the earlier one above.
    // Its id in the role shows that the late answer was used.
    EXPECT_EQ(role.guildID, own().id);
    EXPECT_EQ(role.mGuildName, "藏锋阁");
}

TEST_F(GuildScreensTest, ARefusedListEmptiesNoTabAndIsAskedForAgain) {
    logInAsHero(20);
    play(R"(
        server answers GUILD_SHOW_GUILD_LIST 2
        open UISociatyWithoutJoin
        wait for text 获取公会列表失败
        server answers GUILD_SHOW_GUILD_LIST 0
        tap tabCreate
        tap tabList
        wait for text 听雨楼
    )");
    preside();
    // Each row holds a tab, the request behind it, the text shown on refusal, a part that must
    // stay visible in spite of it, and what appears once the request succeeds.
    for (const auto& [tab, message, tip, rest, list] :
         {std::tuple("tabDevelopment", "GUILD_GET_INFO", "获取公会信息失败", "BtnMoney1",
                     "text 1/20"),
          std::tuple("tabStore", "GUILD_SHOW_SHOP", "获取物品列表失败", "text 我的贡献", "ImgBg"),
          std::tuple("tabApplications", "GUILD_SHOW_APPLY_LIST", "获取公会成员列表失败",
                     "BtnClearList", "labNoApplicants")}) {
        const std::string refused = std::string("server answers ") + message;
        const std::string shown = std::string("\n tap ") + tab + "\n wait for ";
        play(refused + " 2" + shown + "text " + tip + "\n expect " + rest);
        // The way leads through tabMembers because the second request is made on entering the tab
        // again. A refusal that was remembered as an empty list would keep it from being asked
        // for.
        play(refused + " 0\n tap tabMembers" + shown + list);
    }
}

TEST_F(GuildScreensTest, WhoCannotDonateOrBuyIsToldWhy) {
    preside();
    // With no money the donation brings two texts, that it failed and why. The purchase is refused
    // by the server with a code of its own, which has to be turned into its own text and not into
    // a general failure.
    play(R"(
        server sets money 0
        tap tabDevelopment
        tap BtnMoney2
        tap text 确定
        wait for text 捐献金币失败
        expect text 金币不足
        server answers GUILD_BUY_SHOP -5602
        tap tabStore
        tap ImgBg 1
        tap action 1
        tap btnSure
        wait for text 今天买不了这么多
    )");
}

TEST_F(GuildScreensTest, DonationsAddUpAndAreSpentInTheStore) {
    preside();
    // The store is visited before anything is donated, so that it has already seen the old
    // contribution. Later it must show 1200, not what it knew from this first visit.
    play(R"(
        tap tabStore
        tap tabDevelopment
        tap BtnMoney2
        expect text 是否捐献10W金币？
        tap text 确定
        wait for text 捐献金币成功,获得贡献1000
        wait 0.2
    )");
    EXPECT_EQ(textOf("TextMoney"), "100000");
    play(R"(
        tap itemIcon
        tap text 确定
        wait for text 2500/{TB_guildExp 2 guildExp}
        expect text 105000
    )");
    const DTBag& bag = the<DTBag>();
    // Each grid that holds tokens is reported with a count of 0, which takes them from the bag
    // while the tab is open. The tab has to notice by itself and put its hint in place of the
    // icon.
    for (const auto& [grid, stack] : bag.getItemListByItemID(GuildToken))
        push(protocolno::BAG_ITEM_CHANGE, Value::table({{grid, Value::list({GuildToken, 0})}}));
    play("expect TextNoItemTips\nexpect no itemIcon");
    play(R"(
        tap tabMembers
        wait for text 1200
        tap tabStore
        server slow
        tap ImgBg 2
    )");
    const int price = the<Tables>().TB_guild_shop.find(2)->price;
    play("expect text 贡献: " + std::to_string(price));
    // While the purchase of item 2 is on its way, item 1 is tapped. The price taken from the
    // contribution must still be that of item 2.
    play(R"(
        tap action 1
        tap btnSure
        tap ImgBg 1
        wait for text 购买成功
    )");
    the<UIMgr>().close();
    const std::string left = std::to_string(1200 - price);
    // The store shows the rest while the server is still slow, and the other tab must agree with
    // it. The server's record is compared last, so a sum worked out by the client alone would not
    // pass.
    play("wait for text " + left + "\n server good\n tap tabDevelopment\n wait for text " + left);
    EXPECT_EQ(own().members.at(playerId).contribution, 1200 - price);
}

TEST_F(GuildScreensTest, ANewDayFillsTheOpenStore) {
    preside();
    play("server time 2024-05-01 23:59:50\nwait 1.1");
    const int limit = the<Tables>().TB_guild_shop.find(1)->limit_num;
    // The whole day's limit of item 1 is noted as bought before the store opens, so that 0 are
    // left. The clock already stands at 23:59:51, and the 25 seconds below carry it past midnight
    // with the store still open.
    role().keep("guildStore", Value::table({{1, limit}}));
    play("tap tabStore\nwait for TextCanBuyNum");
    EXPECT_EQ(textsNamed("TextCanBuyNum").front(), "0");
    passSeconds(25);
    EXPECT_EQ(textsNamed("TextCanBuyNum").front(), std::to_string(limit));
}

TEST_F(GuildScreensTest, NobodyBuysWhatHasTakenThePlaceOfWhatHeLooksAt) {
    preside();
    play("tap tabStore\n wait for text 贡献\n tap tabMembers");
    // From here on the store's list arrives with its first two wares exchanged; payloads without a
    // shop pass unchanged. The tab was opened once before this, so the old order is what he sees
    // until the slow answer comes.
    server->retell([](const Value& payload) {
        if (!payload.has("shop")) return payload;
        return Value(payload).set("shop", Value::list({payload["shop"][2], payload["shop"][1]}));
    });
    // He selects row 1 in the old order, and the new list then puts another ware there. Confirming
    // must send nothing. Once he has tapped the row again, the same steps do buy.
    play(R"(
        server slow
        tap tabStore
        tap ImgBg 1
        wait 2
        server good
        tap action 1
        tap btnSure
        expect unsent GUILD_BUY_SHOP
        tap ImgBg 1
        tap action 1
        tap btnSure
        expect sent GUILD_BUY_SHOP
    )");
}

TEST_F(GuildScreensTest, AGuildAtTheTopShowsAFullBar) {
    preside();
    int all = 0, last = 0;
    for (const GuildExpRow* level : the<Tables>().TB_guildExp.byId()) {
        last = level->guildExp;
        all += last;
    }
    // A row's guildExp is the cost of one level, not a running total, so the costs are added up.
    // At 1000 below the sum, the levels before the last have used up all - last, and the bar shows
    // last - 1000 out of last.
    guilds().change(own(), [all](practice::Guild& guild) { guild.exp = all - 1000; });
    play("tap tabDevelopment\n wait for text " + std::to_string(last - 1000) + "/" +
         std::to_string(last));
    play(R"(
        tap itemIcon
        tap text 确定
        wait for text Lv10
        expect text 已满级
    )");
}

TEST_F(GuildScreensTest, TheAnnouncementWaitsForTheRecordAndHasALimit) {
    preside();
    play("server slow\n tap tabDevelopment");
    // Until the guild's record has come there is no announcement to start from, so the button must
    // not react.
    EXPECT_FALSE(part("BtnEdit").isTouchEnabled());
    // The limit of 50 agrees with a wide character counting two and a line break one. The 9 and 16
    // characters typed make 25 × 2 + 1 = 51, one too many. Two are removed and one is added, which
    // makes 24 × 2 + 1 = 49. In between, the draft has to outlive the closing of the screen, and a
    // refused one stays in the editor.
    play(R"(
        wait for text 会长是个小懒货
        server good
        tap BtnEdit
        type 酉时三刻在桥头集合
        press enter
        type 带够干粮和水，迟到的人自己走山路
        tap BtnEdit
        wait for text 公会公告控制在50个字符以内
        expect unsent GUILD_WRITE_ANNOUNCEMENET
        tap BtnBack
        open UISociatyAlreadyJoin
        tap tabDevelopment
        wait for text 会长是个小懒货
        tap BtnEdit
        expect text 带够干粮和水，迟到的人自己走山路
        tap ebNotice
        press backspace
        press backspace
        type 。
        server answers GUILD_WRITE_ANNOUNCEMENET 2
        tap BtnEdit
        wait for text 发表公告失败
        expect text 发布
        server answers GUILD_WRITE_ANNOUNCEMENET 0
        tap BtnEdit
        wait for text 发表公告成功
        wait for text 编辑
    )");
    EXPECT_EQ(own().announcement, "酉时三刻在桥头集合\n带够干粮和水，迟到的人自己走。");
    EXPECT_EQ(textOf("TextNotice"), own().announcement);
    const std::string time = textOf("TextUpdateTime");
    play("tap tabMembers\n tap tabDevelopment\n wait 0.2");
    // The time belongs to the announcement and not to the drawing of the tab, so coming back later
    // must not change it.
    EXPECT_EQ(textOf("TextUpdateTime"), time);

    // He goes on from there, and also while his words are on their way.
    play("tap BtnEdit");
    auto& box = dynamic_cast<engine::EditBox&>(part("ebNotice"));
    EXPECT_EQ(box.text(), own().announcement);
    // The earlier success text has to be gone first, or the wait below would be met by the old
    // one. The box is kept by reference across these scripts, so the editor has to remain the same
    // widget.
    play("wait until gone text 发表公告成功\n server slow\n tap BtnEdit");
    box.setText("写到一半");
    play("wait for text 发表公告成功\n expect text 发布\n expect text 写到一半");
}

TEST_F(GuildScreensTest, ALongAnnouncementIsReadToItsEnd) {
    preside();
    guilds().change(own(), [](practice::Guild& guild) {
        // Long by its lines and not by its characters: ten numerals and nine breaks stay well
        // under the limit for announcements, yet need scrolling.
        guild.announcement = "一\n二\n三\n四\n五\n六\n七\n八\n九\n十";
    });
    play("tap tabDevelopment\n wait for text 十\n wheel 9 over TextNotice\n wait 1");
    play("picture announcement.png");
    const engine::Widget& text = part("TextNotice");
    EXPECT_TRUE(text.isHit(text.toWorld({1, 1}))) << "its last line";
}

TEST_F(GuildScreensTest, ApprovesTheApplicantItWasAskedTo) {
    preside();
    for (int i = 0; i < 4; ++i) server->step(20);
    ASSERT_EQ(own().applicants.size(), 3u);
    const std::int64_t second = std::next(own().applicants.begin())->first;
    // As with expelling, the selection moves to row 3 while the approval of row 2 is under way.
    // The applicant remembered above is the one who must end up a member, and two rows remain of
    // three.
    play(R"(
        tap tabApplications
        tap TextName 2
        server slow
        tap BtnAgree
        tap TextName 3
        wait for text 成功批准
        server good
        expect BtnAgree
    )");
    EXPECT_EQ(countOf("TextProfession"), 2);
    play(R"(
        tap BtnClearList
        wait for text 清空列表成功
        expect no BtnClearList
        expect labNoApplicants
        tap tabMembers
        wait for BtnMemberSet
        tap tabApplications
        wait for text 还没有人提交申请噢
    )");
    EXPECT_EQ(own().powerOf(second), PlainMember);
    EXPECT_TRUE(own().applicants.empty());
}

TEST_F(GuildScreensTest, WhoeverGetsNoAnswerReadsNoMoreThanThat) {
    preside();
    // Nobody else applies meanwhile.
    role().keep("guild", role().kept("guild").set("next", server->calendar().now() + 999));
    play("patience 30");
    for (const auto& [message, way] :
         {std::pair("GUILD_APPLY_TO_GUILD", "tap tabApplications\n tap TextName 1\n tap BtnAgree"),
          std::pair("GUILD_EMPTY_APPLY_LIST", "tap tabApplications\n tap BtnClearList"),
          std::pair("GUILD_DISSOLVE", "tap tabMembers\n tap BtnExitSociaty\n tap text 确定")}) {
        // Puts resident 0 back to the start of each round: without a guild, and then entered as an
        // applicant. The first round may have made him a member, which would leave the next one
        // nobody to clear away.
        guilds().release(freeResident(0));
        guilds().change(own(), [&](practice::Guild& guild) {
            guild.applicants[freeResident(0)] = server->calendar().now();
        });
        // The answer is held for 60 seconds, beyond the patience of 30, so the wait runs out
        // first. Silence must not be taken for an emptied list or for a refusal.
        play(std::string("server holds ") + message + " 60\n" + way);
        play("wait for text 服务器没有回应\n wait 0.2");
        play("expect no text 还没有人提交申请噢\n expect no text 获取公会成员列表失败");
        play("wait until gone text 服务器没有回应");
    }
    EXPECT_EQ(the<DTRole>().guildID, 0);
}

TEST_F(GuildScreensTest, AnOpenScreenFollowsWhatOthersDo) {
    preside();
    // The application is entered at once, and only the waiting is left to the returned script. In
    // a call such as play("patience 12\n" + apply(1)), it therefore exists before the first line
    // of the script is played.
    const auto apply = [&](int number) {
        guilds().change(own(), [&](practice::Guild& guild) {
            guild.applicants[freeResident(number)] = server->calendar().now();
        });
        return "wait for text " + practice::nameOf(*server, freeResident(number));
    };
    play("tap tabDevelopment\n wait for text 1/20\n expect BtnEdit\n tap tabApplications");
    play("wait for labNoApplicants\n expect no BtnClearList");
    // While he looks, and while he is elsewhere.
    play("patience 12\n" + apply(1) + "\n tap BtnBack\n open UISociatyAlreadyJoin");
    play("tap tabApplications\n tap tabMembers\n wait 0.2");
    const std::string second = apply(2);
    play("tap tabApplications\n" + second + "\n expect BtnClearList");

    // The server names the third one first, and still nobody's row moves from below the finger.
    play(apply(0) + "\n tap TextName 1\n tap BtnAgree\n wait for text 成功批准");
    // Resident 0 has the lowest id, 1009, and comes first in the server's map, yet row 1 must
    // still be resident 1, who was listed before him.
    EXPECT_EQ(own().powerOf(freeResident(1)), PlainMember);
    play("tap tabDevelopment\n wait for text 2/20\n tap BtnEdit\n expect ebNotice");
    guilds().appoint(own(), freeResident(1), President);
    guilds().tellStanding(playerId);
    play("wait until gone BtnEdit\n expect no ebNotice\n expect no tabApplications");
    guilds().appoint(own(), playerId, President);
    play("wait for BtnEdit\n expect tabApplications");

    // The screen goes on looking for applicants, who are no longer his business.
    play("tap tabApplications\n wait 0.2");
    guilds().appoint(own(), freeResident(1), President);
    guilds().tellStanding(playerId);
    // attempt gives back a non-empty text when its script fails, and failing is what is wanted:
    // the refusal of a list that no longer concerns him must not be shown.
    EXPECT_NE(attempt("wait for text 获取公会成员列表失败"), "");
}

TEST_F(GuildScreensTest, TheStoreShowsWhatTheGuildHasRisenTo) {
    preside();
    play(
        "tap tabStore\n wait 0.2\n wheel 30 over LVItem\n wait for text 公会2级开启\n tap "
        "tabDevelopment");
    const int second = the<Tables>().TB_guildExp.find(2)->guildExp;
    // This much brings the guild from level 1 to level 2, so the next closed ware is the one for
    // level 3.
    guilds().change(own(), [second](practice::Guild& guild) { guild.exp = second; });
    play(
        "tap tabStore\n wait 0.2\n wheel 30 over LVItem\n wait for text 公会3级开启\n tap "
        "tabDevelopment");
    // The largest whole number stands for a guild beyond the end of the table: every level is
    // reached, and the sums must cope with it.
    guilds().change(own(), [](practice::Guild& guild) { guild.exp = LargestWhole; });
    play("tap tabStore\n wait 0.2\n wheel 60 over LVItem\n wait 1\n expect no text 级开启");
}

TEST_F(GuildScreensTest, NobodyWaitsForASlowLine) {
    logInAsHero(20);
    // The tab for founding has to work before the list arrives, and the list must not pull him
    // back from it when it does.
    play("server slow\n open UISociatyWithoutJoin\n tap tabCreate\n expect editNewName");
    play("wait 2\n expect editNewName\n tap BtnBack\n server good\n wait 1");
    preside();
    openContestAt("2024-05-03 19:05:00");
    play("tap BtnBack\n wait 0.2\n server answers GUILD_BLOOD_SHOW_LIST 2\n tap startBtn");
    play("wait for text 报   名\n tap joinBtn\n expect sent GUILD_BLOOD_SIGN_UP");
}

TEST_F(GuildScreensTest, TheContestFollowsTheClockMinuteByMinute) {
    preside();
    openContestAt("2024-05-03 19:09:52");
    play("tap joinBtn\n wait 0.5\n tap joinBtn\n wait for text 已报名");
    const auto showsOwnName = [] {
        return part("name_8").isVisible() && textOf("name_8") == "问剑阁";
    };
    EXPECT_TRUE(showsOwnName());
    // Not every server names the guild again when it tells a rank.
    push(protocolno::GUILD_SEND_POWER_CHANGE,
         Value::table({{"power", President}, {"guild_id", own().id}}));
    play("wait for text 参   战\n expect fight1\n expect no lineW_1_4");
    play("tap BtnBack\n wait 0.1\n server time 2024-05-03 20:15:00\n tap startBtn");
    play(R"(
        wait for fight3
        expect no joinBtn
        expect lineW_1_5
        expect lineW_7_4
        expect no lineW_7_5
        expect no lineW_8_4
    )");
    EXPECT_TRUE(showsOwnName());
    EXPECT_EQ(textOf("name_0"), "??????");
    play("tap BtnBack\n wait 0.1\n server time 2024-05-04 12:00:00\n tap startBtn");
    play("wait for lineW_1_6\n expect no joinBtn\n picture contest-over.png");
}

TEST_F(GuildScreensTest, NobodyHearsOfAStageAMinuteLate) {
    preside();
    // Other servers have longer names, and fractions of a second.
    guilds().change(own(),
                    [](practice::Guild& guild) { guild.name = "Seven Samurai of the Cliff"; });
    guilds().tellStanding(playerId);
    // Only payloads with can_get_tax are changed, by adding 0.7 to their time. The server is
    // stepped by the same 0.7 below, so its clock and what it tells agree.
    server->retell([](const Value& payload) {
        if (!payload.has("can_get_tax")) return payload;
        return Value(payload).set("time", payload["time"].number() + 0.7);
    });
    play("server time 2024-05-03 19:09:50");
    server->step(0.7);
    // The stage begins at 19:10:00, about ten seconds after the time set. A patience of 13 leaves
    // room for that but not for a check that comes round a minute later.
    play("tap tabActivities\n tap startBtn\n wait 0.5\n tap joinBtn\n patience 13");
    play("wait for text 参   战");
}

TEST_F(GuildScreensTest, WhoeverIsNotToldWhoFightsMayTry) {
    preside();
    // The list that names the fighting teams is replaced by an empty one. Nothing then says that
    // the hero's guild is out, so the button to fight has to stay.
    server->retell([](const Value& payload) {
        return payload[1][1][1].has("team_label") ? Value::list({}) : payload;
    });
    openContestAt("2024-05-03 19:10:30");
    play("wait for text 参   战");
}

TEST_F(GuildScreensTest, TheContestKeepsTimeWhenTheGameFallsBehind) {
    preside();
    openContestAt("2024-05-03 19:09:10");
    // Server and real clock both leap 55 seconds while the game draws no frame, from 19:09:10 to
    // just past 19:10. The screen must go by the clock and not by the time its own frames add up
    // to.
    server->step(55);
    clock->advance(55);
    // Whoever has not signed up has nothing to join.
    play("wait 1.5\n expect fight1\n expect no joinBtn");
}

TEST_F(GuildContestLongTest, AStageIsFoughtFromItsButtonToItsResult) {
    preside(3);
    openContestAt("2024-05-03 19:09:55");
    play("tap joinBtn\n wait for text 参   战\n server time 2024-05-03 19:11:55\n tap joinBtn");
    awaitFight();
    play("wait 2\n picture guild-gathering.png\n wait 4");
    // True when no monster has life left, which includes a scene without monsters.
    const auto isFelled = [] {
        const auto monsters = the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER);
        return std::ranges::none_of(monsters,
                                    [](Entity* one) { return one->attribute[Attr::hp] > 0; });
    };
    for (int map = 18029036; map <= 18029039; ++map) {
        // Walks right for at most 40 strides of half a second and stops as soon as the next map is
        // reached. The loop may also end because the strides ran out, hence the assertion after
        // it.
        for (int stride = 0; stride < 40 && the<SceneMgr>().getSceneId() != map; ++stride) {
            play("hold d 0.5");
        }
        ASSERT_EQ(the<SceneMgr>().getSceneId(), map);
        play("wait for text 我的伤害\n hold d 1.5\n picture guild-" + std::to_string(map) + ".png");
        slayUntil(isFelled);
    }
    winAndReturn();
}

TEST_F(GuildScreensTest, TheWinnerOfTheContestTakesTheTaxOnce) {
    preside();
    openContestAt("2024-05-03 19:00:00");
    play("tap joinBtn\n wait 0.5\n tap BtnBack");
    for (int stage = 1; stage <= ContestStages; ++stage) {
        // Stage 1 is scored at the beginning of period 3, stage 2 at that of period 5, and so on.
        // The server's time is moved there before the score is noted, so the stages are won in
        // their order.
        const Time fight = practice::Contest::of(*server).times().beginOf(2 * stage + 1);
        server->setTime(fight);
        practice::Contest::of(*server).noteScore(stage, own().id, 1);
    }
    const int tokens = the<DTBag>().getItemCountByItemID(GuildToken);
    play(R"(
        server time 2024-05-03 21:00:00
        tap startBtn
        tap text 领   奖
        wait for text 领取成功
        wait for text {TB_propsItem 14010010 name}
        tap joinBtn
        wait for text 每个公会只有一份，已经没有了
    )");
    // Five tokens in total, although the prize was asked for twice: the second tap brought a
    // refusal and nothing else.
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(GuildToken), tokens + 5);
}

TEST_F(GuildScreensTest, TheGuildsQuestsCountFromOneToFiveAndTheLastPaysMost) {
    preside();
    practice::beginGuildQuests(role());
    const int tokens = the<DTBag>().getItemCountByItemID(GuildToken);
    play("tap BtnBack");
    for (int round = 1; round <= 5; ++round) {
        settle();
        the<CacheTask>().setTargetTaskId();
        ASSERT_TRUE(the<CacheTask>().getGuildId());
        const int id = *the<CacheTask>().getGuildId();
        Value quests = truth("quests");
        quests.at(id).set("state", QUEST_STATUS_COMPLETE);
        setTruth("quests", quests);
        push(protocolno::QUEST_QUERY_LIST, quests, msgno::QUEST_LIST_SUC);
        // Compared before each award is collected. In round 5 it therefore proves that the first
        // four paid no tokens, and the two found after the loop come from the last.
        EXPECT_EQ(the<DTBag>().getItemCountByItemID(GuildToken), tokens);
        play("open UITask\n tap text (" + std::to_string(round) + "/5)");
        play("tap Get_Award\n wait 3\n tap Button_Back");
    }
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(GuildToken), tokens + 2);
    play("open UITask\n expect no text 【公会】");
}

}  // namespace game
