#include <array>
#include <map>
#include <regex>
#include <sstream>

#include "engine/play/Seen.h"
#include "practice/bag/Belongings.h"
#include "src/state/bag/DTBag.h"
#include "tests/ui/OnTracks.h"

using namespace engine;

namespace game {
namespace {

/// Something that a hero pays for: the screen and the way on it, what he taps then, and the widgets
/// that tell him the price in coins and true qi, how many of each material he has and gives, and
/// what he has and gets for it.
struct Offer {
    std::string way, taps, price, materials, gain;
};

class PricesTest : public OnTracks {
protected:
    using Numbers = std::vector<double>;

    /// He lacks no material, is a step away from the next level, and has a weapon that can become a
    /// better one, in a slot without levels.
    void SetUp() override {
        logInAsHero(60);
        play("server gives 14020343 9\nserver gives 14020362 9");
        const HaloRow& halo = *the<Tables>().TB_halo.find(32);
        setHalo(halo.step, halo.lev, halo.up_exp - 1);
        const std::int64_t exp = the<Tables>().TB_tpromote.find(8)->levelExp - 1;
        setTrack("books", protocolno::TPROMOTE_QUERY_LIST, Value::table({{1, exp}}));
        const Value knife = ItemRecord{15090001, 1}.values();
        setTruth("worn", truth("worn").set(1, knife));
        push(protocolno::PLAYER_EQUIP_UPDATE, Value::table({{1, knife}}));
        const Value noLevels = Value::table({{"equip_up_data", Value::table()}});
        setTruth("basic", truth("basic").set("equip_up_data", Value::table()));
        push(protocolno::PLAYER_UPDATE_BASIC, noLevels);
    }

    /// Those that stand on these widgets, one after another.
    static Numbers numbersOn(const std::string& widgets) {
        static const std::regex number("[0-9.]+");
        const std::vector<const Node*> shown = allShown();
        std::istringstream names(widgets);
        std::string text;
        for (std::string name; names >> name;) {
            const auto found = std::ranges::find(shown, name, &Node::name);
            check(found != shown.end(), name + " is not shown");
            for (const Node* node : allShown(**found)) text += textOf(*node) + " ";
        }
        Numbers numbers;
        for (std::sregex_iterator each(text.begin(), text.end(), number), end; each != end; ++each)
            numbers.push_back(std::stod(each->str()));
        EXPECT_EQ(numbers.empty(), widgets.empty()) << widgets;
        return numbers;
    }

    static Numbers firstHalf(const Numbers& all) {
        return {all.begin(), all.begin() + std::ssize(all) / 2};
    }
    static Numbers secondHalf(const Numbers& all) {
        return {all.begin() + std::ssize(all) / 2, all.end()};
    }

    /// All words and pictures.
    static std::string seen() {
        std::string all;
        for (const Node* node : allShown()) {
            const auto* picture = dynamic_cast<const Picture*>(node);
            all += textOf(*node) + " " + (picture ? picture->picture() : "") + " ";
        }
        return all;
    }

    /// Coins and true qi, as far as he has paid with them.
    Numbers paidSince(const Value& purse) {
        Numbers paid;
        for (const char* currency : {"money", "SP"}) {
            const std::int64_t gone = purse[currency].whole() - truth("basic")[currency].whole();
            if (gone != 0) paid.push_back(static_cast<double>(gone));
        }
        return paid;
    }
    /// Each thing of which he has less, and how much.
    std::map<int, int> givenSince(const practice::Belongings& before) {
        const practice::Belongings now(role());
        std::map<int, int> given;
        for (const auto& [grid, item] : before.bag()) {
            const int gone = before.count(item.itemID) - now.count(item.itemID);
            if (gone > 0) given[item.itemID] = gone;
        }
        return given;
    }
};

TEST_F(PricesTest, AHeroPaysWhatHeReadsAndGetsWhatHeIsPromised) {
    const std::string steps = "lb_addition_1 lb_next_addition_1";
    const std::string effects = "skillinfo_current_effect_v1 skillinfo_next_effect_v1";
    const std::string lesson = "skillinfo_glodused_v skillinfo_expused_v";
    const Offer offers[] = {
        {"UIHalo", "btn_upLevel", "", "material cost", steps},
        {"UIMount", "btn_upStar", "lb_gold_count", "img_prop_1", steps},
        {"UIHeroBook", "btn_up", "", "cost", "lb_base lb_up"},
        {"UISkill", "skillinfo_upgradeBtn", "itemMoney itemSp", "mynum upLvUseNum", effects},
        {"UISkill 3", "skillinfo_upgradeBtn", lesson, "", effects},
        {"UISkillInfo [20110300]", "skillinfo_upgradeBtn", lesson, "", effects},
        {"UISmithy2", "btn_advance", "lb_costMoney", "Panel_material_1 Panel_material_2",
         "Panel_euqipBefore Panel_euqipAfter"},
        {"UISmithy2\ntap btnStrengthen", "btn_strengthen", "lb_costMoney", "Panel_material_1",
         "att1"},
        {"UISmithy2\ntap btnRefine", "btn_refine", "lb_costMoney", "Panel_material_1", "att1"},
        {"UISmithy {\"tab\": 3}\ntap BtnHigh\ntap cell 1\nwait 0.4", "btn_Compose",
         "labComposeCost", "PanelEqu_1 PanelEqu_2 PanelEqu_3", ""},
        {"UIHeCheng\ntap item_one_name 2\ntap item_two_name 2", "heBtn_one", "labGold", "gridTxt_1",
         ""},
        {"UIShop\nwait for imgBg", "imgBg 1\ntap action\ntap btnSure", "labMoney", "", ""},
    };
    for (const Offer& offer : offers) {
        SCOPED_TRACE(offer.way);
        play("open " + offer.way);
        const Numbers price = numbersOn(offer.price);
        const Numbers materials = numbersOn(offer.materials);
        const Numbers gain = numbersOn(offer.gain);
        const std::string told = seen();
        const Value purse = truth("basic");
        const practice::Belongings bag(role());

        play("tap " + offer.taps + "\nwait 3");
        EXPECT_EQ(price, paidSince(purse));
        const std::map<int, int> given = givenSince(bag);
        EXPECT_EQ(materials.size(), 2 * given.size());
        for (const auto& [id, count] : given) {
            const std::array<int, 2> heldAndGiven = {bag.count(id), count};
            EXPECT_FALSE(std::ranges::search(materials, heldAndGiven).empty()) << id;
            EXPECT_NE(told.find(the<DTBag>().getName(id)), std::string::npos) << id;
            // The book has no room for a picture.
            if (offer.way == "UIHeroBook") continue;
            EXPECT_NE(told.find(the<DTBag>().getIcon(id)), std::string::npos) << id;
        }
        EXPECT_EQ(secondHalf(gain), firstHalf(numbersOn(offer.gain)));
        the<UIMgr>().closeAll();
        passSeconds(0.1);
    }
}

}  // namespace
}  // namespace game
