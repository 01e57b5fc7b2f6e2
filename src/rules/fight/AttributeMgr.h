#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "src/rules/fight/FinalAttributeMap.h"
#include "src/rules/fight/OriginAttributeSet.h"
#include "src/tables/Tables.h"

namespace game {

/// Which keys are meant: those that origin sets may hold, those of final maps, or all.
enum class ATTRIBUTE_TYPE { ORGIN, FINAL, ALL };

/// What the attribute table says of each key, and the arithmetic that turns origin sets into a
/// final map. It holds nothing but indexes over its tables, so the client and the practice server
/// each have one and agree.
class AttributeMgr {
public:
    explicit AttributeMgr(const Tables& tables = engine::the<Tables>());

    const Tables& tables() const { return mTables; }

    /// The key of that name, when the attribute table has it.
    std::optional<Attr> getKey(std::string_view name) const;
    std::optional<Attr> getKeyById(int attributeId) const;
    const AttributeRow* getDataById(int attributeId) const;
    /// The row for a key's flat part, or that for its percent part; nothing without one.
    const AttributeRow* getDataByKey(Attr key, bool isFlat = true) const;
    bool isAttribute(Attr key) const { return about(key).last != nullptr; }
    /// Whether fighting changes it, as it does hit points and energy.
    bool isDynamicAttribute(Attr key) const;
    bool isBoolType(Attr key) const;
    /// One of `AttributeRow::ValueTypeIs`: a plain number as soon as any row of the key is one.
    int getValueTypeByKey(Attr key) const;
    bool isAttributeValid(ATTRIBUTE_TYPE type, int profession, Attr key) const;
    std::vector<Attr> getWholeAttributes(ATTRIBUTE_TYPE type, int profession) const;

    /// The attribute columns of a row as flat parts, as far as that profession has them.
    OriginAttributeSet getAttributeWithKeyData(const Attributes& columns, int profession) const;
    /// Adds to the part that the attribute id stands for, or sets its flag. Ids that are unknown or
    /// not for that profession add nothing.
    void updateAttributeWithData(int profession, OriginAttributeSet& set,
                                 const std::vector<AttributeValue>& list) const;
    /// The list as a set. Only the keys that everybody has count.
    OriginAttributeSet format_add_Attribute(const std::vector<AttributeValue>& list) const;
    /// With every key of the profession: those without a source are 0 or not set. A set without any
    /// source at all stops the call.
    OriginAttributeSet getEntityWholeOrginAttribute(int profession, OriginAttributeSet set) const;

    /// A new map, in which hit points and energy begin full; without `withDynamic` they are left
    /// out.
    FinalAttributeMap getEntityWholeAttribute(int profession, const OriginAttributeSet& origin,
                                              const OriginAttributeSet& buff = {},
                                              bool withDynamic = true) const;
    /// Computes `map` anew; hit points and energy stay, within their bounds. Gives the keys whose
    /// change can be seen: any of `speed` and `cooldown`, of the others one that reaches, leaves or
    /// crosses 0.
    std::vector<Attr> updateAttribute(FinalAttributeMap& map, int profession,
                                      const OriginAttributeSet& origin,
                                      const OriginAttributeSet& buff = {}) const;
    /// Brings a value within its bounds. Where they cross, the lower one wins.
    void reviseInRangeOnce(FinalAttributeMap& map, Attr key) const;
    void reviseInRange(FinalAttributeMap& map) const;

private:
    struct About {
        const AttributeRow* flat = nullptr;
        const AttributeRow* percent = nullptr;
        /// The row that speaks for the key as a whole.
        const AttributeRow* last = nullptr;
        std::optional<Attr> initRelation;
        std::optional<Attr> maxRelation;
    };
    /// One attribute raises another by its value times the factor.
    struct Conversion {
        Attr source;
        Attr target;
        double factor;
    };

    const About& about(Attr key) const { return mAbout[static_cast<std::size_t>(key)]; }
    void indexKeys();
    void indexConversions();
    /// Both sets together, after all conversions.
    OriginAttributeSet total(int profession, const OriginAttributeSet& origin,
                             const OriginAttributeSet& buff) const;

    const Tables& mTables;
    std::map<std::string, Attr, std::less<>> mKeys;
    std::array<About, MostAttributes> mAbout;
    std::map<int, std::vector<Conversion>> mConversionsByProfession;
};

/// "12" or "12%", as players read so much of an attribute of that `AttributeRow::ValueTypeIs`.
std::string amountText(int valueType, double value);

}  // namespace game
