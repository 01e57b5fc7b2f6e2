#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"
#include "src/tables/Tables.h"

namespace game {

/// The item with which a player calls through everybody's marquee.
constexpr int Horn = 14000021;

/// What every item has, whether it is equipment or not.
struct CatalogueItem {
    int id;
    std::string_view name;
    std::string_view icon;
    std::string_view item_type;
    std::string_view describe_main;
    int quality;
    int lv;
    int profession;
    bool can_sell;
    int sell_money;
    int price_unit;
    int valid_time;
};

/// Answers what an item is, by its id. Equipment stands in one table, everything else in another,
/// and hardly anybody wants to know which. An id that neither has gives nothing: 0, "" or false.
class ItemCatalogue {
public:
    explicit ItemCatalogue(const Tables& tables = engine::the<Tables>()) : mTables(tables) {}

    std::optional<CatalogueItem> getItem(int itemId) const;
    const EquipmentRow* isEquip(int itemId) const;
    const PropsItemRow* isProps(int itemId) const;

    std::string getName(int itemId) const;
    std::string getIcon(int itemId) const;
    std::string getItemType(int itemId) const;
    std::string getDescribeMain(int itemId) const;
    int getLv(int itemId) const;
    int getQuality(int itemId) const;
    int getProfession(int itemId) const;
    int getSellMoney(int itemId) const;
    int getPriceUnit(int itemId) const;
    int getValidTime(int itemId) const;

    // Of equipment alone.
    int getDressLocation(int itemId) const;
    int getMaxStrengthen(int itemId) const;
    int getMaxStep(int itemId) const;
    std::vector<AttributeValue> getAdditiveAttribute(int itemId) const;
    bool isCanStrengthen(int itemId) const { return getMaxStrengthen(itemId) > 0; }
    bool isCanStep(int itemId) const;
    bool isCanFuse(int itemId) const;
    bool isWeapon(int itemId) const;
    bool isCloth(int itemId) const;
    bool isBelt(int itemId) const;
    bool isNecklace(int itemId) const;
    bool isBracelet(int itemId) const;
    bool isShoe(int itemId) const;
    bool isArmor(int itemId) const;
    bool isJewelry(int itemId) const;

    // Of all other items.
    bool isCanUse(int itemId) const;
    bool isCanBatchUse(int itemId) const;
    std::string getOpenInterface(int itemId) const;
    std::map<std::string, std::vector<std::string>> getEffect(int itemId) const;
    bool isDrug(int itemId) const { return isKind(itemId, "DRUG"); }
    bool isConsumable(int itemId) const { return isKind(itemId, "CONSUMABLE"); }
    bool isPackage(int itemId) const { return isKind(itemId, "PACKAGE"); }
    bool isSoulPackage(int itemId) const { return isKind(itemId, "SOULPACKAGE"); }
    bool isFormulabook(int itemId) const { return isKind(itemId, "FORMULABOOK"); }
    bool isForgedrug(int itemId) const { return isKind(itemId, "FORGEDRUG"); }
    bool isMaterial(int itemId) const { return isKind(itemId, "MATERIAL"); }
    bool isDebris(int itemId) const { return isKind(itemId, "DEBRIS"); }
    bool isGuild(int itemId) const { return isKind(itemId, "GUILD"); }
    bool isCanDonateGuild(int itemId) const { return isGuild(itemId); }
    /// What the bag lists as consumables, and what as materials.
    bool isConsumableClass(int itemId) const;
    bool isMaterialClass(int itemId) const;

    bool isCanSale(int itemId) const;
    bool isNeverExpire(int itemId) const { return getValidTime(itemId) == -1; }

    std::string getQualityTextureByQuality(int quality) const;
    std::optional<engine::Color> getQualityColorByQuality(int quality) const;
    std::string getQualityTexture(int itemId) const;
    std::optional<engine::Color> getQualityColor(int itemId) const;
    std::string getQualityString(int itemId) const;
    /// For whom the item is. The role sheet has names of its own.
    std::string getProfessionStr(int itemId) const;
    std::string getItemTypeStr(int itemId) const;
    /// What a price is paid in: 1 money, 2 bound gold, 3 gold, else that item; "" for none of them.
    std::string getPriceUnitTexByPriceUnit(int unit) const;
    std::string getPriceUnitTex(int itemId) const;

    /// What can be composed in that class, see EquipType, by ascending id.
    std::vector<const EquipmentRow*> getCanFuseEquipListByQuality(int fuseClass) const;
    std::vector<FuseMaterial> getFuseMaterial(int itemId) const;

    /// Where the kind of an item stands in the bag: equipment first, quest items last.
    int getWeights(int itemId) const;
    /// The order of the bag, apart from the counts: kind, better quality, place on the body, higher
    /// level, id.
    bool isBefore(int itemId, int otherId) const;

private:
    bool isKind(int itemId, std::string_view kind) const;
    bool isWornAt(int itemId, std::initializer_list<int> locations) const;

    const Tables& mTables;
};

}  // namespace game
