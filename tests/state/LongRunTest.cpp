#include <functional>

#include "../practice/Client.h"
#include "Played.h"
#include "engine/base/Random.h"
#include "practice/Belongings.h"
#include "practice/Purse.h"
#include "practice/Quests.h"
#include "practice/Reward.h"
#include "src/state/CacheBaiYao.h"
#include "src/state/CacheFriend.h"
#include "src/state/CacheMail.h"
#include "src/state/CacheRefineSoul.h"
#include "src/state/CacheSkill.h"
#include "src/state/CacheSkillQuickSet.h"
#include "src/state/CacheTask.h"
#include "src/state/DTBag.h"
#include "src/state/DTPVP.h"

namespace game {

/// Plays on and on without knowing what it does. Whatever was asked, refused, repeated or left
/// unanswered: in the end the client has to know of the role what the server knows. A new cache
/// adds its moves to `moves` and compares itself in `compare`.
class LongRun : public Played {
protected:
    LongRun() {
        mChance.seed(20261226);
        server->chance().seed(20261226);
        friendId = other.enterAs("阿青");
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
                                engine::callback<&LongRun::onQuest>(this))) {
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
    static Value target(std::int64_t id) { return Value::table({{"target_player_id", id}}); }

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
        [] { the<GnetMgr>().send(protocolno::MAIL_READ_ALL); },
        [this] { other.say(protocolno::ADD_FRIEND, target(playerId)); },
        [this] { other.say(protocolno::VISIT_FRIEND, target(playerId)); },
        [this] {
            the<GnetMgr>().send(protocolno::ASKING_ACTION_FRIEND,
                                target(friendId).set("action", any(0, 2)),
                                engine::callback<&LongRun::onDecided>(this));
        },
        [this] {
            the<GnetMgr>().send(protocolno::DEL_FRIEND, target(friendId),
                                engine::callback<&LongRun::onParted>(this));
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

    void compare() {
        const auto& role = the<DTRole>();
        RoleRecord record;
        record.take(truth("basic"));
        record.mLevel = record.getLevel();
        record.mBodyGrid = stacks(truth("worn"));
        EXPECT_EQ(role.money, record.money);
        EXPECT_EQ(role.gold, record.gold);
        EXPECT_TRUE(static_cast<const RoleRecord&>(role) == record);

        const auto& bag = the<DTBag>();
        EXPECT_TRUE(bag.mBagGrid == stacks(truth("bag")));
        EXPECT_EQ(bag.mAllMap.size(), bag.mBagGrid.size());

        const Value drugs = truth("forge")["drugs"];
        EXPECT_EQ(the<CacheRefineSoul>().getRefineSoulData().drugData.size(), drugs.size());
        for (const auto& [id, drug] : the<CacheRefineSoul>().getRefineSoulData().drugData) {
            EXPECT_EQ(drug.activate, drugs[id]["activate"].flag());
            EXPECT_EQ(drug.use_count, drugs[id]["use_count"].whole());
        }

        const Value arena = truth("arena");
        EXPECT_EQ(the<DTPVP>().player_info.point, arena["point"].whole());
        for (const auto& [seat, offer] : the<DTPVP>().shop) {
            EXPECT_EQ(offer.item_id, arena["shop"][seat]["item_id"].whole());
            EXPECT_EQ(offer.isBought, arena["shop"][seat]["common"].flag());
        }
        compareDeeds();
        compareContacts();
    }

    void compareDeeds() {
        const auto& skills = the<CacheSkill>().getAllSkillData();
        EXPECT_EQ(skills.size(), truth("skills").size());
        for (const auto& [skill, level] : skills) {
            EXPECT_EQ(level, truth("skills")[skill].whole());
        }
        const auto& seats = the<CacheSkillQuickSet>().getSkillQuickPositon().normal;
        EXPECT_EQ(seats.size(), truth("seats")["normal"].size());
        for (std::size_t seat = 0; seat < seats.size(); ++seat) {
            EXPECT_EQ(seats[seat], truth("seats")["normal"][seat + 1].whole());
        }
        const auto& quests = the<CacheTask>().getTasks();
        EXPECT_EQ(quests.size(), truth("quests").size());
        for (const TaskEntry& quest : quests) {
            const Value kept = truth("quests")[quest.id];
            EXPECT_EQ(quest.state, kept["state"].whole()) << quest.id;
            EXPECT_EQ(quest.order, kept["order"]) << quest.id;
            EXPECT_EQ(quest.star, kept["star"].whole()) << quest.id;
            EXPECT_EQ(quest.ring.value_or(0), kept["ring"].whole()) << quest.id;
        }
    }

    void compareContacts() {
        const Value contacts = truth("contacts");
        const CacheFriend& friends = the<CacheFriend>();
        EXPECT_EQ(friends.getFriendList().size(), contacts["friends"].size());
        EXPECT_EQ(friends.getApplyList().size(), contacts["applicants"].size());
        EXPECT_EQ(friends.getTodayVisitorNum(), contacts["visitors"].size());
        // What was collected is marked by the mail screen, or by the next login.
        EXPECT_EQ(the<CacheMail>().getInstance().size(), truth("mail").size());
        for (const auto& [id, mail] : the<CacheMail>().getInstance()) {
            EXPECT_EQ(mail.title, truth("mail")[id]["title"].text());
        }
    }

    practice::Client other{*server};
    std::int64_t friendId = 0;
    int askedQuest = 0;

private:
    engine::Random mChance;
};

TEST_F(LongRun, clientAndServerNeverPart) {
    for (int turn = 1; turn <= 3000 && !HasFailure(); ++turn) {
        // Several at once, so that answers come late and double requests are refused.
        for (int request = any(1, 3); request > 0; --request)
            moves[any(0, std::ssize(moves) - 1)]();
        if (any(0, 40) == 0) {
            const int message = any(protocolno::BAG_COLLATING_ITEM_LIST, protocolno::MERGE_ITEM);
            server->refuse(message, msgno::FAILED);
            settle();
            server->refuse(message, 0);
        }
        settle();
        if (any(0, 100) == 0) {
            // The server does its part, but the line fails before it can say so.
            server->setMood(practice::Server::Mood::Silent);
            moves[any(0, std::ssize(moves) - 1)]();
            settle();
            server->setMood(practice::Server::Mood::Good);
            logIn("小梅");
        }
        if (turn % 50 == 0) {
            SCOPED_TRACE(turn);
            the<DTPVP>().sendGetPlayers();
            the<DTPVP>().sendGetShop();
            settle();
            compare();
        }
    }
    logIn("小梅");
    compare();
}

}  // namespace game
