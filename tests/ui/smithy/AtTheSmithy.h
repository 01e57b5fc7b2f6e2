#pragma once

#include "engine/play/Seen.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "tests/ui/InFight.h"

namespace game {

/// A ready-made hero whose belongings a test lays out, on the server and in the client alike.
class AtTheSmithy : public InFight {
protected:
    static constexpr int Knife1 = 15090001;
    static constexpr int Knife10 = 15090002;
    /// These are at their highest level at 10.
    static constexpr int Knife20 = 15090003;
    static constexpr int Sword10 = 15090102;
    static constexpr int Sword20 = 15090103;  // this one can rise by steps, too
    static constexpr int Cape10 = 15090202;

    /// Just these, from grid 1 on.
    void carry(const std::vector<ItemRecord>& items) {
        Value grids = Value::list({});
        for (const ItemRecord& item : items) grids.append(item.values());
        setTruth("bag", grids);
        push(protocolno::BAG_GET_ITEM_LIST, grids, msgno::BAG_GET_ITEM_LIST_SUC);
    }

    /// Just these, by their slots.
    void wear(const std::map<int, ItemRecord>& items) {
        Value slots = Value::table();
        for (const auto& [slot, item] : items) slots.set(slot, item.values());
        setTruth("worn", slots);
        push(protocolno::PLAYER_GET_EQUIP_DATA, slots, msgno::PLAYER_GET_EQUIP_DATA_SUC);
    }

    static const engine::Widget& part(const std::string& name) {
        const auto shown = engine::allShown();
        const auto found = std::ranges::find(shown, name, &engine::Node::name);
        engine::check(found != shown.end(), name + " is not shown");
        return dynamic_cast<const engine::Widget&>(**found);
    }
    static std::string textOf(const std::string& name) { return part(name).shownText(); }
    static bool isOn(const std::string& name) { return part(name).isTouchEnabled(); }
    /// Whether that part holds the item's picture.
    static bool shows(const std::string& name, int itemId) {
        return std::ranges::any_of(engine::allShown(part(name)), [itemId](const auto* node) {
            const auto* picture = dynamic_cast<const engine::Picture*>(node);
            return picture != nullptr && picture->picture() == the<DTBag>().getIcon(itemId);
        });
    }
};

}  // namespace game
