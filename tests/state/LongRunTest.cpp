/*
 * Sets the client's caches against a practice server with long runs of random moves, then compares
 * what both know of the role. A move either sends a request through a cache or changes the role on
 * the server directly; `settle` lets the answers arrive, and only after that does a comparison
 * mean anything. The first test adds refusals, lost answers, new logins and new servers on the
 * same world file. The second floods the client with meaningless news and false answers and
 * expects a login to clear them away. The choices come from one seeded generator, which also seeds
 * each new server's.
 */
#include <cmath>
#include <functional>
#include <optional>

#include "engine/base/Random.h"
#include "practice/bag/Belongings.h"
#include "practice/copies/Story.h"
#include "practice/quests/Quests.h"
#include "practice/role/Purse.h"
#include "practice/social/Mail.h"
#include "src/state/bag/DTBag.h"
#include "src/state/challenges/DTPVP.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/skills/CacheSkill.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/state/social/CacheFriend.h"
#include "src/state/social/CacheMail.h"
#include "tests/practice/Client.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"
#include "tests/support/Agreement.h"
#include "tests/support/Packaged.h"
#include "tests/support/TempFolder.h"

namespace game {

/// Plays on and on without knowing what it does, now as one role and now as another. Whatever was
/// asked, refused, repeated or left unanswered, and however often the server began anew: in the end
/// the client has to know of the role what the server knows. A new cache adds its moves to `moves`
/// and its comparison to tests/support/Agreement.h. With --gtest_random_seed=7 it plays another
/// way.
class LongRunTest : public Played {
protected:
    // The seed has to be set before `restart`, which already draws the server's seed and the role
    // to log in with.
    LongRunTest() {
        mChance.seed(GTEST_FLAG_GET(random_seed));
        restart();
    }
    // Members of this class are destroyed before those of its bases, so without this `folder`
    // would go while the server still has its world file in it. The other client goes first
    // because it was made with a reference to the server.
    ~LongRunTest() override {
        other.reset();
        server.reset();
    }

    void beginTurn(int turn) { mStory += "\n" + std::to_string(turn) + ":"; }
    void note(const std::string& what) { mStory += " " + what + "."; }
    void comeBack() {
        logOut();
        note("Log in");
        // 小兰 comes one time in three, 小梅 otherwise. It may be the role that has just logged out,
        // so a login does not always change roles.
        logIn(any(0, 2) == 0 ? "小兰" : "小梅");
        // The server tells of the arena only when it is asked.
        the<DTPVP>().sendGetPlayers();
        the<DTPVP>().sendGetShop();
        settle();
    }
    void restart() {
        note("The server begins anew");
        other.reset();
        // The old server has to be gone before the new one opens the same world file. The
        // assignment alone would not do, for it makes the new server first and only then destroys
        // the old one.
        server.reset();
        server = std::make_unique<practice::Server>(
            practice::Settings{.worldFile = folder / "world", .tables = packagedTables()});
        server->chance().seed(any(0, 1'000'000));
        other.emplace(*server);
        // The friend's client belongs to one server, so it is made anew with each and its id is
        // asked for again.
        friendId = other->enterAs("阿青");
        comeBack();
    }

    // Both ends are included, so `any(0, 9) == 0` is true one time in ten.
    int any(int first, int last) { return static_cast<int>(mChance.whole(first, last)); }
    /// Mostly a grid that holds something.
    int anyGrid() {
        const auto& grids = the<DTBag>().mBagGrid;
        // An empty bag always ends here, as there would be no entry to choose below. The number
        // may also be that of an empty grid, which puts requests to the server that it has to
        // refuse.
        if (grids.empty() || any(0, 9) == 0) return any(0, 46);
        return std::next(grids.begin(), any(0, static_cast<int>(grids.size()) - 1))->first;
    }
    ItemPlace anyPlace() {
        if (any(0, 1) == 0) return {ItemPlace::Bag, anyGrid()};
        return {ItemPlace::Body, any(0, 9)};
    }
    /// Things, money and experience come in from elsewhere, as fights would bring them.
    void find() {
        // This happens on the server without any request, so the client knows of it only by what
        // the server tells.
        practice::Belongings items(role());
        // The first id has two parts that vary: with 2 and 1 it is 15090000 + 200 + 1 = 15090201.
        const int findings[] = {15090000 + 100 * any(0, 3) + any(1, 2),
                                14010000 + any(1, 8),
                                14010100 + any(1, 6),
                                14110000 + any(1, 6),
                                14030000 + any(1, 6),
                                14020300 + any(1, 2)};
        for (const int itemId : findings) items.add(itemId, any(1, 3));
        items.settle();
        practice::earn(
            role(), Value::table({{"exp", any(0, 900)}, {"gold", any(0, 9)}, {"SP", any(0, 9)}}));
    }

    int anyQuest() {
        const auto& quests = the<CacheTask>().getTaskIdTable();
        // One time in ten, and always when the client knows of no quest, this gives a number from
        // 16000000 to 16000009, whether the role has such a quest or not.
        if (quests.empty() || any(0, 9) == 0) return 16000000 + any(0, 9);
        return quests[any(0, static_cast<int>(quests.size()) - 1)];
    }
    void findSouls() {
        Value souls = role().kept("souls");
        // The count replaces the old one and is not added to it, so souls may also dwindle, down
        // to 0.
        souls.at("owned").set(12010000 + any(1, 8), any(0, 99));
        role().keep("souls", souls);
        // The record was changed by hand, so the client has to be told by hand as well, or the two
        // would differ at the next comparison. It gets the whole list, not just the soul that
        // changed.
        role().push(protocolno::SOUL_UPDATE_LIST, Value::table({{"data", souls["owned"]}}));
    }
    /// Something happens that a quest asks for.
    void doWhatIsAsked() {
        const PlotQuestRow* quest = the<Tables>().TB_plotQuest.find(anyQuest());
        // `anyQuest` may name a quest that the tables do not have.
        if (quest == nullptr) return;
        for (const QuestTarget& target : quest->target) {
            // Which of the four a target counts depends on its kind, so the deed is noted for each
            // of them.
            const int subjects[] = {static_cast<int>(Value(target.npcRefId).whole()), quest->follow,
                                    target.itemRefId, target.monsterRefId};
            for (const int subject : subjects) {
                practice::noteDeed(
                    role(), {.kind = target.orderType, .subject = subject, .reached = any(1, 9)});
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
            // Only a request that really went out is remembered. After a refused one the answer
            // still under way belongs to the earlier quest, and `onQuest` would file it under the
            // wrong number.
            askedQuest = quest;
        }
    }
    void onSubmitted(const Value& answer) {
        // An answer without a table leaves the cache as it was.
        if (answer["p"].isTable()) the<CacheTask>().setTaskData(answer["p"]);
    }
    void onDecided(const Value& answer) {
        CacheFriend& friends = the<CacheFriend>();
        const ContactRecord* const applicant = friends.getApplyerById(friendId);
        if (answer["r"].whole() != msgno::SUCCESS || applicant == nullptr) return;
        // The applicant's record lies in the cache, so it has to be copied to the friends before
        // `deleteApplyer` takes it away. With any action but 1 the applicant goes without becoming
        // a friend.
        if (answer["p"]["action"].whole() == 1) friends.addFriend(*applicant);
        friends.deleteApplyer(friendId);
    }
    void onParted(const Value& answer) {
        if (answer["r"].whole() == msgno::SUCCESS) the<CacheFriend>().deleteFriend(friendId);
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
        // Each level ends in a simple value one time in three, and at depth 0 always, so tables
        // lie at most four deep.
        if (depth == 0 || any(0, 2) == 0) return simple[any(0, std::ssize(simple) - 1)];
        Value table = Value::table();
        // A low limit makes tables that resemble lists: with 2 only the keys 1, 2 and 3 are drawn,
        // and up to eight entries fall on them, the later replacing the earlier. A high one mixes
        // in ids and the names that handlers look for.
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

    struct Move {
        const char* name;
        std::function<void()> make;
    };
    // Moves do not ask whether they make sense just now; a refusal is as good a case as a success.
    // Only "Strengthen" waits for its answers, the others leave them to arrive among those of
    // later moves.
    const std::vector<Move> moves = {
        {"Find things", [this] { find(); }},
        {"Wear",
         [this] {
             const int grid = anyGrid();
             const int slot = the<DTBag>().getDressLocation(the<DTBag>().getBagItemID(grid));
             // Mostly the slot is the one the client itself finds for the item. One time in six it
             // is any number from -1 to 9, which may be a wrong slot or none at all.
             the<DTBag>().sendWearItem(grid, any(0, 5) == 0 ? any(-1, 9) : slot);
         }},
        {"Undress", [this] { the<DTBag>().sendUndressItem(any(0, 9)); }},
        {"Sell", [this] { the<DTBag>().sendSaleItem(anyGrid(), any(-1, 3)); }},
        {"Sell several",
         [this] {
             the<DTBag>().sendBatchSale({{1, anyGrid()}, {3, anyGrid()}});
         }},
        {"Use", [this] { the<DTBag>().sendUseItem(anyGrid(), any(0, 2)); }},
        {"Tidy up", [] { the<DTBag>().sendArrangeItems(); }},
        {"Strengthen",
         [this] {
             // The place is drawn once, so that all twelve tries go to the same one. Each waits
             // for its answer, because a second request would be refused while the first is open.
             const ItemPlace place = anyPlace();
             for (int time = 0; time < 12; ++time) {
                 the<DTBag>().sendStrEquip(place, 14010000 + any(0, 9));
                 settle();
             }
         }},
        {"Fuse", [this] { the<DTBag>().sendFuseEquip(15090000 + any(1, 7)); }},
        {"Hand strength on",
         [this] { the<DTBag>().sendExtendEquip(anyPlace(), anyPlace(), 14010100 + any(0, 7)); }},
        {"Learn a recipe",
         [this] { the<CacheRefineSoul>().client2ServerLearnRefineSoulData(14030000 + any(1, 6)); }},
        {"Forge pieces",
         [this] {
             for (const auto& candidate : the<CacheRefineSoul>().getEquipList()) {
                 // One time in four the piece asked for is a fixed one, whatever the candidate is.
                 the<CacheRefineSoul>().client2ServerComposeRefineSoulDataEquip(
                     any(0, 3) == 0 ? 15090001 : candidate.item.itemID, candidate.place);
             }
         }},
        {"Find souls", [this] { findSouls(); }},
        {"Make pills",
         [this] {
             // The ids start one below those that `find` brings in, and the count may be 0, so
             // some of these requests ask for nothing that can be made.
             the<CacheRefineSoul>().client2ServerComposeRefineSoulData(14030000 + any(0, 6),
                                                                       any(0, 3));
         }},
        {"Pass a level",
         [this] {
             practice::passLevel(role(), 18010001 + any(0, 11),
                                 {.deaths = any(0, 4), .seconds = any(10, 200)});
         }},
        {"Look into the arena", [] { the<DTPVP>().sendGetPlayers(); }},
        {"Look into its shop", [] { the<DTPVP>().sendGetShop(); }},
        // Whoever buys has the shop open, which asks for its new goods when their hour comes.
        {"Buy in the arena",
         [this] {
             the<DTPVP>().sendGetShop();
             the<DTPVP>().sendBuy(any(0, 7));
         }},
        {"Have its shop renewed", [] { the<DTPVP>().sendRefresh(); }},
        {"Train a skill",
         [this] {
             const auto& skills = the<CacheSkill>().getPlayerSkillTable();
             const int last = static_cast<int>(skills.size()) - 1;
             // One time in ten the skill is a number from 0 to 99, whether the role has it or not.
             the<CacheSkill>().UpgradeSkillData(any(0, 9) == 0 ? any(0, 99) : skills[any(0, last)]);
         }},
        {"Accept a quest", [this] { askQuest(protocolno::QUEST_ACCEPT); }},
        {"Draw another quest", [this] { askQuest(protocolno::QUEST_FRESH); }},
        {"Submit a quest",
         [this] {
             the<GnetMgr>().send(protocolno::QUEST_SUBMIT, Value::list({anyQuest(), any(0, 1)}),
                                 engine::callback<&LongRunTest::onSubmitted>(this));
         }},
        {"Do what a quest asks", [this] { doWhatIsAsked(); }},
        {"Get a letter",
         [this] {
             practice::sendMail(role(), any(1, 6), {{14010001, any(1, 3)}});
         }},
        {"Empty all letters", [] { the<CacheMail>().sendReadAll(); }},
        {"Be asked for friendship",
         [this] { other->say(protocolno::ADD_FRIEND, target(playerId)); }},
        {"Ask for friendship",
         [this] { the<GnetMgr>().send(protocolno::ADD_FRIEND, target(friendId)); }},
        {"Be visited", [this] { other->say(protocolno::VISIT_FRIEND, target(playerId)); }},
        {"Answer whoever asks",
         [this] {
             the<GnetMgr>().send(protocolno::ASKING_ACTION_FRIEND,
                                 target(friendId).set("action", any(0, 2)),
                                 engine::callback<&LongRunTest::onDecided>(this));
         }},
        {"End a friendship",
         [this] {
             the<GnetMgr>().send(protocolno::DEL_FRIEND, target(friendId),
                                 engine::callback<&LongRunTest::onParted>(this));
         }},
    };

    const Move& anyMove() { return moves[any(0, std::ssize(moves) - 1)]; }
    void makeAnyMove() {
        const Move& move = anyMove();
        note(move.name);
        move.make();
    }

    /// A failure tells the first difference, and how it came to it since the two last agreed.
    void compare() {
        // Callers have to settle first, for a change whose answer is still under way would look
        // like a difference.
        const std::string difference = Agreement(*this).withArena().difference();
        if (!difference.empty()) ADD_FAILURE() << difference << "\nSince they agreed:" << mStory;
        mStory.clear();
    }

    const TempFolder folder;
    std::optional<practice::Client> other;
    std::int64_t friendId = 0;
    int askedQuest = 0;

private:
    engine::Random mChance;
    /// What has happened since client and server last agreed, a line a turn.
    std::string mStory;
};

TEST_F(LongRunTest, ClientAndServerNeverPart) {
    // The first failure ends the run, since each later comparison would only find the same
    // difference again.
    for (int turn = 1; turn <= 3000 && !HasFailure(); ++turn) {
        beginTurn(turn);
        // Several at once, so that answers come late and double requests are refused.
        for (int request = any(1, 3); request > 0; --request) makeAnyMove();
        if (any(0, 40) == 0) {
            // The message is drawn from the whole span between the two numbers, so it may be one
            // that nobody has sent in this turn.
            const int message = any(protocolno::BAG_COLLATING_ITEM_LIST, protocolno::MERGE_ITEM);
            note("Refused: " + protocolno::nameOf(message));
            server->refuse(message, msgno::FAILED);
            settle();
            // The refusal lasts for one `settle` only; 0 takes it back before the next turn.
            server->refuse(message, 0);
        }
        // Mostly the player waits for the answers before it logs out.
        if (any(0, 9) > 0) settle();
        if (any(0, 100) == 0) {
            // The server does its part, but the line fails before it can say so.
            note("The next is not answered");
            server->setMood(practice::Server::Mood::Silent);
            makeAnyMove();
            settle();
            // The server has to answer again before the login, which is what tells the client of
            // the change it has missed.
            server->setMood(practice::Server::Mood::Good);
            comeBack();
        }
        // When the turn has not settled, this logs out with requests still open, whose answers
        // must not end up with the next role.
        if (any(0, 100) == 0) comeBack();
        // With one chance in 301 a turn, 3000 turns bring about ten new servers.
        if (any(0, 300) == 0) restart();
        if (turn % 50 == 0) {
            settle();
            compare();
        }
    }
    // The last comparison is with a server that knows only what the world file has kept, so
    // anything that was never saved shows up here.
    restart();
    compare();
}

TEST_F(LongRunTest, NonsenseIsForgottenWithTheNextLogin) {
    TestScene scene;
    // Nothing is compared within the loop, for until the next login the client may well believe
    // the nonsense.
    for (int turn = 1; turn <= 1500; ++turn) {
        scene.type = any(SCENE_TYPE_TOWN, SCENE_TYPE_LABYRINTH);
        for (int news = 0; news < 30; ++news) {
            role().push(any(protocolno::PLAYER_AUTO_EQUIP, 999), anything(), anyCode());
        }
        // Answers from nowhere, before the right ones come.
        const std::int64_t last = ask(protocolno::COMMON_DO_HEART, {})["g"].whole();
        anyMove().make();
        for (const int next : {1, 2}) {
            practice::Request{*role().player(), 0, last + next, {}}.reply(anyCode(), anything());
        }
        the<engine::Scheduler>().step(0.5);
        settle();
    }
    comeBack();
    // What only nonsense has named stays, for the server never takes it back.
    the<DTRole>().others.clear();
    compare();
}

}  // namespace game
