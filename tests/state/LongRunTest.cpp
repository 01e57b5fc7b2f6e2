#include <functional>

#include "Played.h"
#include "engine/base/Random.h"
#include "practice/Belongings.h"
#include "practice/Purse.h"
#include "src/state/CacheBaiYao.h"
#include "src/state/CacheRefineSoul.h"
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
        auto& session = *server->sessions().back();
        practice::Belongings items(session);
        const int findings[] = {15090000 + 100 * any(0, 3) + any(1, 2),
                                14010000 + any(1, 8),
                                14010100 + any(1, 6),
                                14110000 + any(1, 6),
                                14030000 + any(1, 6),
                                14020300 + any(1, 2)};
        for (const int itemId : findings) items.add(itemId, any(1, 3));
        items.settle();
        practice::earn(session, Value::table({{"exp", any(0, 900)}, {"gold", any(0, 9)}}));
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
        [] { the<DTPVP>().sendGetPlayers(); },
        [] { the<DTPVP>().sendGetShop(); },
        [this] { the<DTPVP>().sendBuy(any(0, 7)); },
        [] { the<DTPVP>().sendRefresh(); },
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
    }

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
