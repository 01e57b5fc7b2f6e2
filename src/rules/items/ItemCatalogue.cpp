/*
 * Answers questions about an item by its id from two tables, equipment and props, and falls back
 * to an empty or zero value when the id is unknown. Columns that both tables share go through
 * `getItem`, which makes one common record of either row; columns of one table are read straight
 * from its row. Fixed lists add what the tables do not hold: the bag class, name and sorting
 * weight of each type, and the frame, colour and text of each quality. `isBefore` joins these into
 * the order of items.
 */
#include "src/rules/items/ItemCatalogue.h"

#include <algorithm>
#include <array>
#include <tuple>

#include "engine/base/Log.h"
#include "src/base/global.h"
#include "src/rules/items/Currency.h"

namespace game {

namespace {

// `None` is for quest items and types that are not listed, which are neither consumable nor
// material.
enum class BagClass { Equipment, Consumable, Material, None };

// `weight` sorts ascending, so 1 comes first. `name` is the text shown for the type.
struct Kind {
    std::string_view type;
    int weight;
    BagClass bagClass;
    const char* name;
};

constexpr std::array Kinds = {
    Kind{"EQUIP", 1, BagClass::Equipment, ""},
    Kind{"PACKAGE", 2, BagClass::Consumable, "礼包"},
    Kind{"SOULPACKAGE", 3, BagClass::Consumable, "魂礼包"},
    Kind{"FORMULABOOK", 4, BagClass::Consumable, "配方卷轴"},
    Kind{"FORGEDRUG", 5, BagClass::Consumable, "丹药"},
    Kind{"CONSUMABLE", 6, BagClass::Consumable, "道具"},
    Kind{"DRUG", 7, BagClass::Consumable, "药品"},
    Kind{"DEBRIS", 8, BagClass::Material, "道具碎片"},
    Kind{"MATERIAL", 9, BagClass::Material, "材料"},
    Kind{"GUILD", 10, BagClass::Material, "公会材料"},
    Kind{"QUEST", 9999, BagClass::None, "任务"},
};
// Stands in for an unlisted type. It weighs as much as a quest item, so both sort to the end.
constexpr Kind NoKind{"", 9999, BagClass::None, ""};

// Returns a reference to a constant that lives as long as the program, so callers need no null
// check and may keep it.
const Kind& kindOf(std::string_view type) {
    const auto found = std::ranges::find(Kinds, type, &Kind::type);
    return found == Kinds.end() ? NoKind : *found;
}

struct Quality {
    const char* frame;
    engine::Color color;
    const char* text;
};

// Ordered by quality, counted from 1: quality 3 is entry 2, the blue frame. `qualityOf` takes its
// upper bound from the size of this list.
constexpr std::array<Quality, 6> Qualities = {{
    {"res/public/bag_box_w.png", {255, 255, 255}, "[普通]"},
    {"res/public/bag_box_g.png", {0, 255, 0}, "[优质]"},
    {"res/public/bag_box_b.png", {0, 128, 255}, "[极品]"},
    {"res/public/bag_box_p.png", {255, 102, 255}, "[卓越]"},
    {"res/public/bag_box_o.png", {255, 128, 0}, "[传说]"},
    {"res/public/bag_box_y.png", {255, 255, 0}, "[神马]"},
}};

// Null for anything outside 1 to 6, which includes the 0 that `getQuality` gives for an unknown
// item.
const Quality* qualityOf(int quality) {
    return quality < 1 || quality > std::ssize(Qualities) ? nullptr : &Qualities[quality - 1];
}

// Works for both tables because they name these columns alike. The values are given by position,
// so their order must follow the fields of `CatalogueItem`.
template <class Row>
CatalogueItem itemOf(const Row& row) {
    return {row.id,         row.name,      row.icon,       row.item_type, row.describe_main,
            row.quality,    row.lv,        row.profession, row.can_sell,  row.sell_money,
            row.price_unit, row.valid_time};
}

// Groups qualities into the classes of fusing: 2 and 3 share one, 4 has its own, 5 and 6 share
// another. 0 stands for no class, as with quality 1.
int fuseClassOf(int quality) {
    switch (quality) {
        case 2:
        case 3: return EQUIPTYPE_HIGHGUALITY;
        case 4: return EQUIPTYPE_OUTSTANDING;
        case 5:
        case 6: return EQUIPTYPE_LEGEND;
        default: return 0;
    }
}

}  // namespace

// Equipment is asked first, so an id found in both tables counts as equipment. An unknown id is
// logged and gives nothing, which the getters below turn into an empty text, 0 or false.
std::optional<CatalogueItem> ItemCatalogue::getItem(int itemId) const {
    if (const EquipmentRow* row = isEquip(itemId)) return itemOf(*row);
    if (const PropsItemRow* row = isProps(itemId)) return itemOf(*row);
    engine::log::debug("警告：ID没有出现在武器表或者物品表！！");
    return {};
}

const EquipmentRow* ItemCatalogue::isEquip(int itemId) const {
    return mTables.TB_equipment.find(itemId);
}

const PropsItemRow* ItemCatalogue::isProps(int itemId) const {
    return mTables.TB_propsItem.find(itemId);
}

// Only the name falls back to the soul table; for a soul the other getters here answer as for an
// unknown id. The failed `getItem` still writes its log line before the soul is found.
std::string ItemCatalogue::getName(int itemId) const {
    if (const auto item = getItem(itemId)) return std::string(item->name);
    // Rewards may be souls.
    const SoulRow* soul = mTables.TB_soul.find(itemId);
    return soul ? soul->name : "";
}

std::string ItemCatalogue::getIcon(int itemId) const {
    const auto item = getItem(itemId);
    return item ? std::string(item->icon) : "";
}

std::string ItemCatalogue::getItemType(int itemId) const {
    const auto item = getItem(itemId);
    return item ? std::string(item->item_type) : "";
}

std::string ItemCatalogue::getDescribeMain(int itemId) const {
    const auto item = getItem(itemId);
    return item ? std::string(item->describe_main) : "";
}

// 0 may be the row's own value or mean an unknown id; where the difference matters, ask `getItem`.
int ItemCatalogue::getLv(int itemId) const {
    const auto item = getItem(itemId);
    return item ? item->lv : 0;
}

int ItemCatalogue::getQuality(int itemId) const {
    const auto item = getItem(itemId);
    return item ? item->quality : 0;
}

int ItemCatalogue::getProfession(int itemId) const {
    const auto item = getItem(itemId);
    return item ? item->profession : 0;
}

int ItemCatalogue::getSellMoney(int itemId) const {
    const auto item = getItem(itemId);
    return item ? item->sell_money : 0;
}

int ItemCatalogue::getPriceUnit(int itemId) const {
    const auto item = getItem(itemId);
    return item ? item->price_unit : 0;
}

int ItemCatalogue::getValidTime(int itemId) const {
    const auto item = getItem(itemId);
    return item ? item->valid_time : 0;
}

bool ItemCatalogue::isCanSale(int itemId) const {
    const auto item = getItem(itemId);
    return item && item->can_sell;
}

// Reads the equipment table alone, as the next getters do, so a prop gives 0 without a log line.
int ItemCatalogue::getDressLocation(int itemId) const {
    const EquipmentRow* row = isEquip(itemId);
    return row ? row->dress_location : 0;
}

int ItemCatalogue::getMaxStrengthen(int itemId) const {
    const EquipmentRow* row = isEquip(itemId);
    return row ? row->max_strengthen : 0;
}

int ItemCatalogue::getMaxStep(int itemId) const {
    const EquipmentRow* row = isEquip(itemId);
    return row ? row->max_step : 0;
}

std::vector<AttributeValue> ItemCatalogue::getAdditiveAttribute(int itemId) const {
    const EquipmentRow* row = isEquip(itemId);
    return row ? row->additive_attribute : std::vector<AttributeValue>();
}

bool ItemCatalogue::isCanStep(int itemId) const {
    const EquipmentRow* row = isEquip(itemId);
    return row && row->can_step;
}

// Having materials listed is the whole condition; quality is not looked at here, unlike in
// `getCanFuseEquipListByQuality`.
bool ItemCatalogue::isCanFuse(int itemId) const {
    return !getFuseMaterial(itemId).empty();
}

// The base of the location tests below. It is false for props and unknown ids, since only
// equipment has a location.
bool ItemCatalogue::isWornAt(int itemId, std::initializer_list<int> locations) const {
    const EquipmentRow* row = isEquip(itemId);
    return row && std::ranges::find(locations, row->dress_location) != locations.end();
}

using Location = EquipmentRow::Dress_locationIs;

bool ItemCatalogue::isWeapon(int itemId) const {
    return isWornAt(itemId, {Location::weapon});
}
bool ItemCatalogue::isCloth(int itemId) const {
    return isWornAt(itemId, {Location::clothes});
}
bool ItemCatalogue::isBelt(int itemId) const {
    return isWornAt(itemId, {Location::belt});
}
bool ItemCatalogue::isNecklace(int itemId) const {
    return isWornAt(itemId, {Location::necklace});
}
// Tests the ring location, the same one that `isJewelry` counts.
bool ItemCatalogue::isBracelet(int itemId) const {
    return isWornAt(itemId, {Location::ring});
}
bool ItemCatalogue::isShoe(int itemId) const {
    return isWornAt(itemId, {Location::shoes});
}

// Armour is what is worn as clothes, belt or shoes; weapons and the two jewellery locations are
// outside it.
bool ItemCatalogue::isArmor(int itemId) const {
    return isWornAt(itemId, {Location::clothes, Location::belt, Location::shoes});
}

bool ItemCatalogue::isJewelry(int itemId) const {
    return isWornAt(itemId, {Location::necklace, Location::ring});
}

bool ItemCatalogue::isCanUse(int itemId) const {
    const PropsItemRow* row = isProps(itemId);
    return row && row->isCanUse;
}

bool ItemCatalogue::isCanBatchUse(int itemId) const {
    const PropsItemRow* row = isProps(itemId);
    return row && row->isBatchUse;
}

std::string ItemCatalogue::getOpenInterface(int itemId) const {
    const PropsItemRow* row = isProps(itemId);
    return row ? row->open_interface : "";
}

std::map<std::string, std::vector<std::string>> ItemCatalogue::getEffect(int itemId) const {
    const PropsItemRow* row = isProps(itemId);
    return row ? row->effect : std::map<std::string, std::vector<std::string>>();
}

// Compares the raw type and looks at props only, so asking for "EQUIP" does not find a row of the
// equipment table.
bool ItemCatalogue::isKind(int itemId, std::string_view kind) const {
    const PropsItemRow* row = isProps(itemId);
    return row && row->item_type == kind;
}

// Decided by the class in `Kinds`, not by the type's own name: "PACKAGE" and "DRUG" count as well
// as "CONSUMABLE". A new type belongs to neither class until it is listed there.
bool ItemCatalogue::isConsumableClass(int itemId) const {
    const PropsItemRow* row = isProps(itemId);
    return row && kindOf(row->item_type).bagClass == BagClass::Consumable;
}

bool ItemCatalogue::isMaterialClass(int itemId) const {
    const PropsItemRow* row = isProps(itemId);
    return row && kindOf(row->item_type).bagClass == BagClass::Material;
}

// A quality outside the list gets the plain white frame, so there is always a picture to draw,
// while the colour below is left empty for the caller to decide.
std::string ItemCatalogue::getQualityTextureByQuality(int quality) const {
    const Quality* found = qualityOf(quality);
    return found ? found->frame : Qualities[0].frame;
}

std::optional<engine::Color> ItemCatalogue::getQualityColorByQuality(int quality) const {
    const Quality* found = qualityOf(quality);
    return found ? std::optional(found->color) : std::nullopt;
}

std::string ItemCatalogue::getQualityTexture(int itemId) const {
    return getQualityTextureByQuality(getQuality(itemId));
}

std::optional<engine::Color> ItemCatalogue::getQualityColor(int itemId) const {
    return getQualityColorByQuality(getQuality(itemId));
}

std::string ItemCatalogue::getQualityString(int itemId) const {
    const Quality* found = qualityOf(getQuality(itemId));
    return found ? found->text : "";
}

std::string ItemCatalogue::getProfessionStr(int itemId) const {
    // Indexed by the profession's number, where 0 means that any role may use the item. Numbers
    // outside 0 to 4 give an empty text.
    static constexpr std::array names = {"不限", "刀客", "剑客", "舞姬", "双子"};
    const auto item = getItem(itemId);
    if (!item || item->profession < 0 || item->profession >= std::ssize(names)) return "";
    return names[item->profession];
}

std::string ItemCatalogue::getItemTypeStr(int itemId) const {
    const PropsItemRow* row = isProps(itemId);
    return row ? kindOf(row->item_type).name : "";
}

// A price may also be paid in items: a unit that is no currency is taken as the id of a prop. Unit
// 1 gives the coin picture, while 14010010 gives "res/icon/item/14010010.png" if the props table
// has that row. The path is made from the id, not from the row's icon.
std::string ItemCatalogue::getPriceUnitTexByPriceUnit(int unit) const {
    if (const auto currency = currencyOfPriceUnit(unit)) return signOf(*currency);
    return isProps(unit) ? "res/icon/item/" + std::to_string(unit) + ".png" : "";
}

std::string ItemCatalogue::getPriceUnitTex(int itemId) const {
    const auto item = getItem(itemId);
    return item ? getPriceUnitTexByPriceUnit(item->price_unit) : "";
}

std::vector<const EquipmentRow*> ItemCatalogue::getCanFuseEquipListByQuality(int fuseClass) const {
    std::vector<const EquipmentRow*> list;
    for (const EquipmentRow& row : mTables.TB_equipment) {
        const int itsClass = fuseClassOf(row.quality);
        // Class 0 is ruled out first; otherwise asking for 0 would list equipment whose quality
        // has no class.
        if (itsClass != 0 && itsClass == fuseClass && !row.fuse_material.empty()) {
            list.push_back(&row);
        }
    }
    // Sorting by id makes the result independent of the order in which the table is walked. The
    // pointers lead into the table itself.
    std::ranges::sort(list, {}, &EquipmentRow::id);
    return list;
}

std::vector<FuseMaterial> ItemCatalogue::getFuseMaterial(int itemId) const {
    const EquipmentRow* row = isEquip(itemId);
    return row ? row->fuse_material : std::vector<FuseMaterial>();
}

// An unknown id has an empty type and so gets the weight of `NoKind`, 9999.
int ItemCatalogue::getWeights(int itemId) const {
    return kindOf(getItemType(itemId)).weight;
}

// Orders by type weight, then quality, location and level, and last by id. Quality and level are
// negated so that higher ones come first: with the same weight, quality 5 ranks as -5, before
// quality 3 as -3. The id settles ties, so two different items never count as equal, and an item
// is not before itself, as a sort requires.
bool ItemCatalogue::isBefore(int itemId, int otherId) const {
    const auto rank = [this](int id) {
        const auto item = getItem(id);
        // An unknown id ranks as 9999 with zeros, behind quest items of positive quality.
        return std::tuple(item ? kindOf(item->item_type).weight : NoKind.weight,
                          item ? -item->quality : 0, getDressLocation(id), item ? -item->lv : 0,
                          id);
    };
    return rank(itemId) < rank(otherId);
}

}  // namespace game
