/*
 * Builds cells for items, currencies, souls and equipment and reads back the labels found under
 * their tags. The ids come from the first table rows that fit a test's needs, so no particular row
 * is named. The last test follows a tap on a reward cell to the screen it opens.
 */
#include "src/state/bag/DTBag.h"
#include "src/ui/common/Grids.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

constexpr int NoItem = 999;

class GridsTest : public ScreenTest {
protected:
    /// The first row that `fits`.
    template <class Table, class Fits>
    static int firstId(const Table& table, Fits fits) {
        for (const auto& row : table) {
            if (fits(row)) return row.id;
        }
        // Marks the test as failed without leaving the function, which runs while the fixture is
        // being built; the 0 lets it go on.
        ADD_FAILURE() << "no such row";
        return 0;
    }
    // Tells a missing label, none, from one that is there but blank.
    static std::string label(const Node& grid, int tag) {
        const auto* text = dynamic_cast<const Text*>(grid.childByTag(tag));
        return text != nullptr ? text->text() : "none";
    }

    // More than 3, because SayHowGoodEquipmentIs wants +3 to be below the maximum, where the label
    // changes to 满.
    const int sword =
        firstId(the<Tables>().TB_equipment, [](const auto& row) { return row.max_strengthen > 3; });
    const int potion = firstId(the<Tables>().TB_propsItem,
                               [](const auto& row) { return row.item_type != "DEBRIS"; });
    const int soul = firstId(the<Tables>().TB_soul, [](const auto&) { return true; });
};

TEST_F(GridsTest, SayHowMany) {
    struct Case {
        int kind, id;
        int count;
        const char* shown;
    };
    // A single item shows no number, while a single gold or soul does. Items are cut at 999+, but
    // 5000 experience is written out, and NoItem still gets its count.
    for (const auto& [kind, id, count, shown] :
         {Case{GRIDTYPE_ITEM, potion, 1, ""}, Case{GRIDTYPE_ITEM, potion, 999, "999"},
          Case{GRIDTYPE_ITEM, potion, 1000, "999+"}, Case{GRIDTYPE_GOLD, 0, 1, "1"},
          Case{GRIDTYPE_EXP, 0, 5000, "5000"}, Case{GRIDTYPE_SOUL, soul, 1, "1"},
          Case{GRIDTYPE_ITEM, NoItem, 5, "5"}}) {
        EXPECT_EQ(label(*getGrid(kind, {.itemID = id, .itemCount = count}), GridCountTag), shown);
    }
}

TEST_F(GridsTest, TheLongestCountStaysInside) {
    const auto grid = getResGrid(GRIDTYPE_EXP, {.itemCount = 2000000000});
    const Node& count = *grid->childByTag(GridCountTag);
    // The width counts as drawn, after scaling; half of it lies on either side of x.
    const float half = count.contentSize().width * count.scaleX() / 2;
    EXPECT_GE(count.x() - half, 0);
    EXPECT_LE(count.x() + half, grid->contentSize().width);
}

TEST_F(GridsTest, SayHowGoodEquipmentIs) {
    const int most = the<DTBag>().getMaxStrengthen(sword);
    struct Case {
        int strengthen, step;
        std::string level, steps;
    };
    for (const auto& [strengthen, step, level, steps] :
         {Case{0, 0, "", ""}, Case{3, 2, "+3", "2阶"}, Case{most, 0, "满", ""}}) {
        // As an item too: the id decides.
        const auto grid = getGrid(GRIDTYPE_ITEM, of(ItemRecord{sword, 1, 0, strengthen, step}));
        EXPECT_EQ(label(*grid, GridStrengthenTag), level);
        EXPECT_EQ(label(*grid, GridStepTag), steps);
        EXPECT_EQ(label(*grid, GridCountTag), "none");
    }
}

TEST_F(GridsTest, RewardsOpenTheirDetails) {
    // The first argument is a kind or an id; money and souls take no touches, an item does.
    EXPECT_FALSE(getRewardsGrid(GRIDTYPE_MONEY, 50)->isTouchEnabled());
    EXPECT_FALSE(getRewardsGrid(soul, 2)->isTouchEnabled());
    EXPECT_TRUE(getRewardsGrid(potion, 2)->isTouchEnabled());
    // Stands in for the details screen registered below and keeps the itemID it was opened with.
    class UIDetails : public UIBase {
    public:
        explicit UIDetails(const Value& arguments)
            : UIBase(""), itemId(arguments["itemID"].whole()) {}
        const std::int64_t itemId;
    };
    the<UIMgr>().addScreenType("UIBagEquip",
                               [](const Value& arguments) { return make<UIDetails>(arguments); });
    const auto grid = getRewardsGrid(sword);
    grid->setPosition({300, 300});
    scene->addChild(grid);
    the<Touches>().tap({300, 300});
    const auto* opened = the<UIMgr>().get<UIDetails>();
    ASSERT_NE(opened, nullptr);
    EXPECT_EQ(opened->itemId, sword);
}

}  // namespace
}  // namespace game
