#include <cmath>
#include <functional>
#include <optional>
#include <ranges>

#include "engine/base/Random.h"
#include "practice/bag/Belongings.h"
#include "practice/copies/Copies.h"
#include "practice/quests/Quests.h"
#include "practice/role/Purse.h"
#include "practice/social/Letters.h"
#include "src/state/bag/DTBag.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/copies/DTPVP.h"
#include "src/state/growth/CacheBaiYao.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/skills/CacheSkill.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/state/social/CacheFriend.h"
#include "src/state/social/CacheMail.h"
#include "tests/practice/Client.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"
#include "tests/support/TempFolder.h"

namespace game {

/// Plays on and on without knowing what it does, now as one role and now as another. Whatever was
/// asked, refused, repeated or left unanswered, and however often the server began anew: in the end
/// the client has to know of the role what the server knows. A new cache adds its moves to `moves`
/// and compares itself in `compare`. With --gtest_random_seed=7 it plays another
/// way.
class LongRunTest : public Played {
protected:
    LongRunTest() {
        mChance.seed(GTEST_FLAG_GET(random_seed));
        restart();
    }
    ~LongRunTest() override {
        other.reset();
        server.reset();
    }

    void comeBack() {
        the<GnetMgr>().dealloc();
        cleanStateAtLogout();
        logIn(any(0, 2) == 0 ? "小兰" : "小梅");
        // The server tells of the arena only when it is asked.
        the<DTPVP>().sendGetPlayers();
        the<DTPVP>().sendGetShop();
        settle();
    }
    void restart() {
        other.reset();
        server.reset();
        server = std::make_unique<practice::Server>(
            practice::Settings{.worldFile = folder / "world", .package = PACKAGE_FOLDER});
        server->chance().seed(any(0, 1'000'000));
        other.emplace(*server);
        friendId = other->enterAs("阿青");
        comeBack();
    }

    int any(int first, int last) { return static_cast<int>(mChance.whole(first, last)); }
    /// Mostly a grid that holds something.
    int anyGrid() {
        const auto& grids = the<DTBag>().mBagGrid;
        if (grids.empty() || any(0, 9) == 0) return any(0, 46);
        return std::next(grids.begin(), any(0, static_cast<int>(grids.size()) - 1))->first;
    }
    ItemPlace anyPlace() {
        if (any(0, 1) == 0) return {ItemPlace::Bag, anyGrid()};
        return {ItemPlace::Body, any(0, 9)};
    }
    /// Things, money and experience come in from elsewhere, as fights would bring them.
    void find() {
        practice::Belongings items(session());
        const int findings[] = {15090000 + 100 * any(0, 3) + any(1, 2),
                                14010000 + any(1, 8),
                                14010100 + any(1, 6),
                                14110000 + any(1, 6),
                                14030000 + any(1, 6),
                                14020300 + any(1, 2)};
        for (const int itemId : findings) items.add(itemId, any(1, 3));
        items.settle();
        practice::earn(
            session(),
            Value::table({{"exp", any(0, 900)}, {"gold", any(0, 9)}, {"SP", any(0, 9)}}));
    }

    int anyQuest() {
        const auto& quests = the<CacheTask>().getTaskIdTable();
        if (quests.empty() || any(0, 9) == 0) return 16000000 + any(0, 9);
        return quests[any(0, static_cast<int>(quests.size()) - 1)];
    }
    void findSouls() {
        Value souls = session().kept("souls");
        souls.at("owned").set(12010000 + any(1, 8), any(0, 99));
        session().keep("souls", souls);
        session().push(protocolno::SOUL_UPDATE_LIST, Value::table({{"data", souls["owned"]}}));
    }
    /// Something happens that a quest asks for.
    void doWhatIsAsked() {
        const PlotQuestRow* quest = the<Tables>().TB_plotQuest.find(anyQuest());
        if (quest == nullptr) return;
        for (const QuestTarget& target : quest->target) {
            const int subjects[] = {static_cast<int>(Value(target.npcRefId).whole()), quest->follow,
                                    target.itemRefId, target.monsterRefId};
            for (const int subject : subjects) {
                practice::noteDeed(
                    session(),
                    {.kind = target.orderType, .subject = subject, .reached = any(1, 9)});
            }
        }
    }

    // Screens hand these answers on to the caches.
    void onQuest(const Value& answer) {
        the<CacheTask>().refreshTaskData(askedQuest, answer["p"]);
        the<CacheTask>().setTargetTaskId();
    }
    void askQuest(int message) {
        const int quest = anyQuest();
        if (the<GnetMgr>().send(message, Value::list({quest}),
                                engine::callback<&LongRunTest::onQuest>(this))) {
            askedQuest = quest;
        }
    }
    void onDecided(const Value& answer) {
        CacheFriend& friends = the<CacheFriend>();
        const ContactRecord* const applicant = friends.getApplyerById(friendId);
        if (answer["r"].whole() != msgno::SUCCESS || applicant == nullptr) return;
        if (answer["p"]["action"].whole() == 1) friends.addFriend(*applicant);
        friends.deleteApplyer(friendId);
    }
    void onParted(const Value& answer) {
        if (answer["r"].whole() == msgno::SUCCESS) the<CacheFriend>().deleteFriend(friendId);
    }
    void onCollected(const Value& answer) {
        for (const auto& [place, id] : answer["p"].entries()) {
            MailRecord& mail = the<CacheMail>().getInstance()[id.whole()];
            mail.read_state = 0;
            mail.gold = mail.money = mail.lock_gold = 0;
            mail.item.clear();
        }
    }
    static Value target(std::int64_t id) { return Value::table({{"target_player_id", id}}); }

    /// Numbers, ids, names and lists, where nobody expects them.
    Value anything(int depth = 4) {
        static const std::vector<Value> simple = {
            {},   true,     -1,       1,        3,  0.5,  1e9,        1e300,  15090001, 14010001,
            1e10, 10050401, 12010001, 18010001, "", "12", "10050400", "../x", NAN,      INFINITY};
        static const std::vector<engine::Key> keys = {1,
                                                      2,
                                                      3,
                                                      -1,
                                                      9,
                                                      1'000'000'000,
                                                      INT64_MAX,
                                                      14010002,
                                                      15090101,
                                                      10050400,
                                                      "data",
                                                      "equip",
                                                      "drug",
                                                      "exp",
                                                      "gold",
                                                      "equip_up_data",
                                                      "normal",
                                                      "ultimate",
                                                      "state",
                                                      "order",
                                                      "ring",
                                                      "mail",
                                                      "item",
                                                      "rank",
                                                      "action",
                                                      "type",
                                                      "friend_list",
                                                      "player_info",
                                                      "people",
                                                      "shop",
                                                      "player",
                                                      "equip_data",
                                                      "wid",
                                                      "scene_type_one"};
        if (depth == 0 || any(0, 2) == 0) return simple[any(0, std::ssize(simple) - 1)];
        Value table = Value::table();
        const int last = any(2, std::ssize(keys) - 1);
        for (int entry = any(0, 8); entry > 0; --entry) {
            table.set(keys[any(0, last)], anything(depth - 1));
        }
        return table;
    }
    /// One that some handler waits for.
    int anyCode() {
        static constexpr int codes[] = {msgno::SUCCESS,
                                        msgno::FAILED,
                                        msgno::PLAYER_GET_EQUIP_DATA_SUC,
                                        msgno::PLAYER_GET_KEY_SEAT_SUC,
                                        msgno::PLAYER_GET_OTHER_INFOR,
                                        msgno::BAG_GET_ITEM_LIST_SUC,
                                        msgno::BAG_USE_ITEM_SUC,
                                        msgno::BAG_COLLATING_ITEM_LIST_SUCC,
                                        msgno::FORGE_DRUG_COUNT_ERR,
                                        msgno::SKILL_QUEST_SUC,
                                        msgno::SKILL_UPDATE_SUC,
                                        msgno::FIREMON_LIST_SUC,
                                        msgno::FIREMON_LEARN_SUC,
                                        msgno::MPEN_LIST_SUC,
                                        msgno::SOUL_LIST_SUC,
                                        msgno::MAIL_SHOW_SUCCESS,
                                        msgno::GUILD_SHOW_POWER_SUCCESS,
                                        msgno::ADD_FRIEND_SUCCESS,
                                        msgno::ARENA_BUY_SHOP_SUC,
                                        msgno::ARENA_RE_SHOP_SUC};
        return codes[any(0, std::ssize(codes) - 1)];
    }

    const std::vector<std::function<void()>> moves = {
        [this] { find(); },
        [this] {
            const int grid = anyGrid();
            const int slot = the<DTBag>().getDressLocation(the<DTBag>().getBagItemID(grid));
            the<DTBag>().sendWearItem(grid, any(0, 5) == 0 ? any(-1, 9) : slot);
        },
        [this] { the<DTBag>().sendUndressItem(any(0, 9)); },
        [this] { the<DTBag>().sendSaleItem(anyGrid(), any(-1, 3)); },
        [this] {
            the<DTBag>().sendBatchSale({{1, anyGrid()}, {3, anyGrid()}});
        },
        [this] { the<DTBag>().sendUseItem(anyGrid(), any(0, 2)); },
        [] { the<DTBag>().sendArrangeItems(); },
        [this] {
            const ItemPlace place = anyPlace();
            for (int time = 0; time < 12; ++time) {
                the<DTBag>().sendStrEquip(place, 14010000 + any(0, 9));
                settle();
            }
        },
        [this] { the<DTBag>().sendFuseEquip(15090000 + any(1, 7)); },
        [this] { the<DTBag>().sendExtendEquip(anyPlace(), anyPlace(), 14010100 + any(0, 7)); },
        [this] { the<CacheRefineSoul>().client2ServerLearnRefineSoulData(14030000 + any(1, 6)); },
        [this] {
            for (const auto& candidate : the<CacheRefineSoul>().getEquipList()) {
                the<CacheRefineSoul>().client2ServerComposeRefineSoulDataEquip(
                    any(0, 3) == 0 ? 15090001 : candidate.item.itemID, candidate.place);
            }
        },
        [this] { findSouls(); },
        [this] {
            the<CacheRefineSoul>().client2ServerComposeRefineSoulData(14030000 + any(0, 6),
                                                                      any(0, 3));
        },
        [this] {
            practice::passLevel(session(), 18010001 + any(0, 11),
                                {.deaths = any(0, 4), .seconds = any(10, 200)});
        },
        [] { the<DTPVP>().sendGetPlayers(); },
        [] { the<DTPVP>().sendGetShop(); },
        [this] { the<DTPVP>().sendBuy(any(0, 7)); },
        [] { the<DTPVP>().sendRefresh(); },
        [this] {
            const auto& skills = the<CacheSkill>().getPlayerSkillTable();
            const int last = static_cast<int>(skills.size()) - 1;
            the<CacheSkill>().UpgradeSkillData(any(0, 9) == 0 ? any(0, 99) : skills[any(0, last)]);
        },
        [this] { askQuest(protocolno::QUEST_ACCEPT); },
        [this] { askQuest(protocolno::QUEST_FRESH); },
        [this] {
            the<GnetMgr>().send(protocolno::QUEST_SUBMIT, Value::list({anyQuest(), any(0, 1)}));
        },
        [this] { doWhatIsAsked(); },
        [this] {
            practice::sendMail(session(), any(1, 6), {{14010001, any(1, 3)}});
        },
        [this] {
            the<GnetMgr>().send(protocolno::MAIL_READ_ALL, {},
                                engine::callback<&LongRunTest::onCollected>(this));
        },
        [this] { other->say(protocolno::ADD_FRIEND, target(playerId)); },
        [this] { the<GnetMgr>().send(protocolno::ADD_FRIEND, target(friendId)); },
        [this] { other->say(protocolno::VISIT_FRIEND, target(playerId)); },
        [this] {
            the<GnetMgr>().send(protocolno::ASKING_ACTION_FRIEND,
                                target(friendId).set("action", any(0, 2)),
                                engine::callback<&LongRunTest::onDecided>(this));
        },
        [this] {
            the<GnetMgr>().send(protocolno::DEL_FRIEND, target(friendId),
                                engine::callback<&LongRunTest::onParted>(this));
        },
    };

    /// Slots and grids as the server keeps them.
    static std::map<int, ItemRecord> stacks(const Value& kept) {
        std::map<int, ItemRecord> stacks;
        for (const auto& [place, values] : kept.entries()) {
            stacks[static_cast<int>(place.whole())] = ItemRecord::of(values);
        }
        return stacks;
    }

    template <class Number>
    static std::vector<Number> numbers(const Value& kept) {
        std::vector<Number> numbers;
        for (const auto& [place, number] : kept.entries()) {
            numbers.push_back(static_cast<Number>(number.whole()));
        }
        return numbers;
    }
    static std::map<int, int> counts(const Value& kept) {
        std::map<int, int> counts;
        for (const auto& [id, count] : kept.entries()) {
            counts[static_cast<int>(id.whole())] = static_cast<int>(count.whole());
        }
        return counts;
    }

    void compare() {
        compareRole();
        compareItems();
        compareDeeds();
        compareContacts();
    }

    void compareRole() {
        const auto& role = the<DTRole>();
        RoleRecord record;
        record.take(truth("basic"));
        record.mLevel = record.getLevel();
        record.mBodyGrid = stacks(truth("worn"));
        EXPECT_EQ(role.money, record.money);
        EXPECT_EQ(role.gold, record.gold);
        EXPECT_TRUE(static_cast<const RoleRecord&>(role) == record);
    }

    void compareItems() {
        const auto& bag = the<DTBag>();
        // Each side counts the seconds of what spoils by itself.
        const auto timeless = [](auto grids) {
            for (auto& [grid, item] : grids) item.itemTime = item.itemTime > 0;
            return grids;
        };
        EXPECT_TRUE(timeless(bag.mBagGrid) == timeless(stacks(truth("bag"))));
        EXPECT_EQ(bag.mAllMap.size(), bag.mBagGrid.size());

        const auto& forge = the<CacheRefineSoul>().getRefineSoulData();
        const Value drugs = truth("forge")["drugs"];
        EXPECT_EQ(forge.forgeData, numbers<int>(truth("forge")["recipes"]));
        EXPECT_EQ(forge.drugData.size(), drugs.size());
        for (const auto& [id, drug] : forge.drugData) {
            EXPECT_EQ(drug.activate, drugs[id]["activate"].flag());
            EXPECT_EQ(drug.use_count, drugs[id]["use_count"].whole());
        }
        EXPECT_EQ(the<CacheBaiYao>().getBaiYaoData(), counts(truth("souls")["owned"]));

        const Value arena = truth("arena");
        EXPECT_EQ(the<DTPVP>().player_info.point, arena["point"].whole());
        EXPECT_EQ(the<DTPVP>().shop.size(), arena["shop"].size());
        for (const auto& [seat, offer] : the<DTPVP>().shop) {
            EXPECT_EQ(offer.item_id, arena["shop"][seat]["item_id"].whole());
            EXPECT_EQ(offer.isBought, arena["shop"][seat]["common"].flag());
        }
    }

    void compareDeeds() {
        EXPECT_EQ(the<CacheSkill>().getAllSkillData(), counts(truth("skills")));
        const auto& seats = the<CacheSkillQuickSet>().getSkillQuickPositon();
        EXPECT_EQ(seats.normal, numbers<int>(truth("seats")["normal"]));
        EXPECT_TRUE(std::ranges::equal(seats.assist, numbers<int>(truth("seats")["assist"])));

        const auto& quests = the<CacheTask>().getTasks();
        EXPECT_EQ(quests.size(), truth("quests").size());
        for (const TaskEntry& quest : quests) {
            const Value kept = truth("quests")[quest.id];
            EXPECT_EQ(quest.state, kept["state"].whole()) << quest.id;
            EXPECT_EQ(quest.order, kept["order"]) << quest.id;
            EXPECT_EQ(quest.star, kept["star"].whole()) << quest.id;
            EXPECT_EQ(quest.ring.value_or(0), kept["ring"].whole()) << quest.id;
        }
        const auto& copies = the<CacheFuben>();
        EXPECT_EQ(copies.getPassedFubenIdTable().size(), truth("copies").size());
        for (const int level : copies.getPassedFubenIdTable()) {
            EXPECT_EQ(copies.getFubenStar(level), truth("copies")[level][2].whole());
        }
    }

    void compareContacts() {
        const Value contacts = truth("contacts");
        const CacheFriend& friends = the<CacheFriend>();
        EXPECT_EQ(friends.getFriendList().size(), contacts["friends"].size());
        EXPECT_EQ(friends.getApplyList().size(), contacts["applicants"].size());
        EXPECT_EQ(friends.getTodayVisitorNum(), contacts["visitors"].size());
        EXPECT_EQ(the<CacheMail>().getInstance().size(), truth("mail").size());
        for (const auto& [id, mail] : the<CacheMail>().getInstance()) {
            const Value kept = truth("mail")[id];
            EXPECT_EQ(mail.title, kept["title"].text());
            EXPECT_EQ(mail.read_state, kept["read_state"].whole());
            EXPECT_EQ(mail.money, kept["money"].whole());
            EXPECT_EQ(mail.item.size(), kept["item"].size());
        }
    }

    const TempFolder folder;
    std::optional<practice::Client> other;
    std::int64_t friendId = 0;
    int askedQuest = 0;

private:
    engine::Random mChance;
};

TEST_F(LongRunTest, ClientAndServerNeverPart) {
    for (int turn = 1; turn <= 3000 && !HasFailure(); ++turn) {
        SCOPED_TRACE(turn);
        // Several at once, so that answers come late and double requests are refused.
        for (int request = any(1, 3); request > 0; --request)
            moves[any(0, std::ssize(moves) - 1)]();
        if (any(0, 40) == 0) {
            const int message = any(protocolno::BAG_COLLATING_ITEM_LIST, protocolno::MERGE_ITEM);
            server->refuse(message, msgno::FAILED);
            settle();
            server->refuse(message, 0);
        }
        // Mostly the player waits for the answers before it logs out.
        if (any(0, 9) > 0) settle();
        if (any(0, 100) == 0) {
            // The server does its part, but the line fails before it can say so.
            server->setMood(practice::Server::Mood::Silent);
            moves[any(0, std::ssize(moves) - 1)]();
            settle();
            server->setMood(practice::Server::Mood::Good);
            comeBack();
        }
        if (any(0, 100) == 0) comeBack();
        if (any(0, 300) == 0) restart();
        if (turn % 50 == 0) {
            settle();
            compare();
        }
    }
    restart();
    compare();
}

TEST_F(LongRunTest, NonsenseIsForgottenWithTheNextLogin) {
    TestScene scene;
    for (int turn = 1; turn <= 1500; ++turn) {
        scene.type = any(SCENE_TYPE_TOWN, SCENE_TYPE_LABYRINTH);
        for (int news = 0; news < 30; ++news) {
            session().push(any(protocolno::PLAYER_AUTO_EQUIP, 999), anything(), anyCode());
        }
        // Answers from nowhere, before the right ones come.
        const std::int64_t last = ask(protocolno::COMMON_DO_HEART, {})["g"].whole();
        moves[any(0, std::ssize(moves) - 1)]();
        for (const int next : {1, 2}) session().reply({0, last + next, {}}, anyCode(), anything());
        the<engine::Scheduler>().step(0.5);
        settle();
    }
    comeBack();
    // What only nonsense has named stays, for the server never takes it back.
    the<DTRole>().others.clear();
    compare();
}

}  // namespace game
