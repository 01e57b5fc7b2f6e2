/*
 * Sends a hero on up to 300 random errands through the equipment screens and checks each named
 * piece at the moment the server reads the request. tapAny notes the name of the piece on view and
 * taps a random widget, disturb changes the bag between taps, and hear listens on the server's
 * side, compares and counts. Between them they share mLookedAt and mHeard. All choices come from
 * one seeded source, so one more or one fewer draw changes the rest of the run. At the end client
 * and server must agree about belongings, money and equip_up_data.
 */
#include "engine/base/Random.h"
#include "practice/bag/Belongings.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/common/Grids.h"
#include "tests/ui/smithy/AtTheSmithy.h"

using namespace engine;

namespace game {
namespace {

/// A hasty player runs from screen to screen while every answer takes a second. Whenever the server
/// reads a request that names a place, what lies there has to be what the player has before him.
class SlowSmithsLongTest : public AtTheSmithy {
protected:
    struct Errand {
        std::string screen;
        /// Of the widgets whose names begin so, any is tapped; "$" is the end of a name.
        std::vector<std::string> taps;
    };

    // Callers count on a result from 1 to most, so they subtract 1 for an index. Nested as
    // any(any(3)), it favours low numbers: with even draws 1 comes up 11 times in 18, 2 five times
    // and 3 twice.
    int any(std::size_t most) { return static_cast<int>(mChance.whole(1, static_cast<int>(most))); }

    void tapAny(const std::string& beginning) {
        // The name on the right, where equipment is compared.
        if (const auto* popup = the<UIMgr>().getUIByType("UIBagEquip")) {
            // Read before the tap, because the tap itself may send the request that hear compares
            // with this name. Without the popup the last name stays.
            mLookedAt = partOf<Text>(partOf(popup, "pagEquip2"), "labName")->text();
        }
        std::vector<Point> places;
        for (const Node* node : allShown()) {
            // With the mark added, "btnStr$" fits btnStr but not btnStrengthen, while "cell" fits
            // whatever begins so.
            if ((node->name() + "$").starts_with(beginning) && isWithinReach(*node)) {
                places.push_back(middleOf(*node));
            }
        }
        // A missing widget is no failure, since disturb or an early tap may have taken it away.
        // The errand goes on with its next name.
        if (places.empty()) return;
        // Mostly one of the first, where something lies.
        const Point place = places[any(static_cast<std::size_t>(any(places.size()))) - 1];
        play("tap " + numberText(std::round(place.x)) + " " + numberText(std::round(place.y)));
    }

    /// Pieces come, fully strengthened or not, and the server sorts the bag.
    void disturb() {
        // The lowest draws give 15090102 and the highest 15090703: seven kinds with two pieces
        // each.
        const int piece = 15090002 + 100 * any(7) + any(2) - 1;
        if (any(10) == 1) the<DTBag>().sendArrangeItems();
        if (any(6) != 1) return;
        practice::Belongings items(role());
        const ItemPlace place{ItemPlace::Bag, any(practice::Belongings::Grids)};
        if (items.at(place).itemCount > 0) return;
        items.put(place, {piece, 1, 0, any(2) == 1 ? 10 : any(9), any(3)});
        items.settle();
    }

    ItemRecord kept(const Value& where, const Value& index) {
        return practice::Belongings(role()).at({ItemPlace::Where(whole(where)), whole(index)});
    }

    /// The picture on the anvil is that of this piece.
    static void expectOnView(const std::string& holder, const ItemRecord& piece) {
        // ASSERT_NE leaves only the function it stands in, so hear goes on to its next comparison
        // after a missing picture.
        const auto* icon = dynamic_cast<const Picture*>(part(holder).childByTag(GridIconTag));
        ASSERT_NE(icon, nullptr);
        EXPECT_EQ(icon->picture(), the<DTBag>().getIcon(piece.itemID)) << holder;
    }

    // Each message is counted, but only those that name a place are compared. A migration names
    // the heir first and the giver second, and a step names just a slot, so the body is filled in
    // here.
    void hear(const practice::Request& request) {
        const Value& asked = request.payload;
        ++mHeard[request.message];
        switch (request.message) {
            case protocolno::EQUIPMENT_STRENGTHEN:
                return expectOnView("imgDetail", kept(asked[1], asked[2]));
            case protocolno::FIREMON_COMPOSE_EQ:
                return expectOnView("imgEquip", kept(asked["pos"], asked["idx"]));
            case protocolno::EQUIPMENT_MIGRATE:
                expectOnView("Image_ExtendTargetIcon", kept(asked[1], asked[2]));
                return expectOnView("Image_ExtendIcon", kept(asked[3], asked[4]));
            case protocolno::EQUIP_UP_STEP:
                return expectOnView("imgGridCheck", kept(int{ItemPlace::Body}, asked["idx"]));
            // These two name a bag grid alone, and are held against the name noted at the last
            // tap.
            case protocolno::BAG_SELL_ITEM:
            case protocolno::BAG_EQUIP_ITEM:
                EXPECT_EQ(the<DTBag>().getName(kept(int{ItemPlace::Bag}, asked[1]).itemID),
                          mLookedAt);
                return;
            default: return;
        }
    }

    Random mChance;
    std::string mLookedAt;
    std::map<int, int> mHeard;
};

TEST_F(SlowSmithsLongTest, NothingIsSoldUsedUpOrResetThatWasNotPointedAt) {
    const std::vector<Errand> errands = {
        {"UISmithy", {"btn_bag", "cell", "CheckBox1", "btnStr$", "btnAutoStr"}},
        {"UISmithy", {"btnBody", "CheckBox1", "btnAutoStr", "btnClose", "btnBody"}},
        {"UISmithy", {"btnAdvanced", "cell", "btn_forge", "btn_forge"}},
        {"UISmithy", {"btnCompose", "BtnHigh", "cell", "btn_Compose"}},
        {"UISmithy",
         {"btnExtend$", "Button_ExtendBag", "cell", "cell", "cb_Rune3", "BtnConfirm",
          "btn_extend"}},
        {"UISmithy2", {"btnBody", "btn_advance", "btn_advance"}},
        {"UISmithy2", {"btnStrengthen", "btnBody", "btn_autoStrengthen"}},
        {"UISmithy2", {"btnRefine", "btnBody", "btn_refine"}},
        {"UIHeCheng", {"item_one_name", "item_two_name", "heBtn_one"}},
        {"UIBag", {"btnEquip", "cell", "action"}}};
    logInAsHero(60);
    std::vector<ItemRecord> stock = {
        {14010001, 900}, {14010103, 90}, {14020401, 900}, {14020461, 90}};
    for (const int material : {14020301, 14020302, 14020342, 14020343, 14020362}) {
        stock.push_back({material, 90});
    }
    carry(stock);
    wear({{1, {Knife1, 1}}, {2, {Cape10, 1}}, {3, {15090301, 1}}});
    mChance.seed(5);
    server->setMood(practice::Server::Mood::Slow);
    server->overhear([this](const practice::Request& request) { hear(request); });
    for (int round = 0; round < 300 && !HasFailure(); ++round) {
        const Errand& errand = errands[any(errands.size()) - 1];
        the<UIMgr>().closeAll();
        the<UIMgr>().closeConfirm();
        play("open " + errand.screen);
        for (const std::string& name : errand.taps) {
            disturb();
            tapAny(name);
            // A piece gets 0.35 seconds to come into view. Other waits are 0.05 to 0.3, far
            // shorter than an answer takes, so taps overtake answers.
            passSeconds(name == "cell" || name == "btnBody" ? 0.35 : 0.05 * any(6));
        }
    }
    // The last answers need time to arrive before both sides are compared.
    the<UIMgr>().closeAll();
    passSeconds(2);
    server->overhear({});

    // If an errand never got as far as its request, the comparisons in hear would pass without
    // having looked at anything.
    for (const int message :
         {protocolno::EQUIPMENT_STRENGTHEN, protocolno::FIREMON_COMPOSE_EQ,
          protocolno::EQUIPMENT_FUSE, protocolno::EQUIPMENT_MIGRATE, protocolno::EQUIP_UP_STEP,
          protocolno::EQUIP_UP_LEV, protocolno::EQUIP_UP_QUALITY, protocolno::MERGE_ITEM}) {
        EXPECT_GT(mHeard[message], 0) << protocolno::nameOf(message) << " was never tried";
    }
    const practice::Belongings items(role());
    EXPECT_EQ(the<DTBag>().mBagGrid, items.bag());
    for (int slot = 1; slot <= practice::Belongings::Slots; ++slot) {
        const ItemPlace place{ItemPlace::Body, slot};
        EXPECT_EQ(PointedItem::at(place).item, items.at(place));
    }
    EXPECT_EQ(the<DTRole>().money, truth("basic")["money"].whole());
    EXPECT_EQ(EquipUpData::of(the<DTRole>().equip_up_data),
              EquipUpData::of(truth("basic")["equip_up_data"]));
}

}  // namespace
}  // namespace game
