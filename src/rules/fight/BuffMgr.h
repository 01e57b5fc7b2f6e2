#pragma once

#include <vector>

#include "src/rules/fight/AttributeMgr.h"
#include "src/rules/fight/BuffEntry.h"

namespace game {

/// What the holder of a buff table has to do after an addition.
struct BuffsAdded {
    /// Compute the attributes anew.
    bool isUpdateAttribute = false;
    /// Let the repeating buffs act now.
    bool isTriggerAtOnce = false;

    bool operator==(const BuffsAdded&) const = default;
};

/// How buffs come into a fighter's table and leave it: stacking, extending, immunity, and what they
/// add to attributes. It keeps no table itself and counts no time. A buff id without a row stops
/// the call, so ids from outside are tested with `isBuff` where they are read.
class BuffMgr {
public:
    explicit BuffMgr(const AttributeMgr& attributes = engine::the<AttributeMgr>());

    BuffsAdded addBuffs(const FinalAttributeMap& map, int profession, BuffTable& table,
                        const std::vector<BuffToAdd>& buffs,
                        BUFF_FROM_TYPE from = BUFF_FROM_TYPE::NORMAL) const;
    /// The sum of what the lasting buffs add.
    OriginAttributeSet updateBuffAttribute(const BuffTable& table) const;

    // Each tells whether attributes have to be computed anew.
    static bool removeBuffWithGroupId(BuffTable& table, int groupId);
    static bool removeBuffsWithGroupIds(BuffTable& table, const std::vector<int>& groupIds);
    /// A group stays when another of its buffs has been added since.
    static bool removeBuffs(BuffTable& table, const std::vector<int>& buffIds);
    static bool removeFrameEventBuffs(BuffTable& table);

    bool isBuff(int buffId) const;
    int getGroupId(int buffId) const;
    bool isDurationBuff(int groupId) const;
    bool isIntervalBuff(int groupId) const;
    bool isUsefulBuff(int groupId) const;
    /// No harmful buff takes hold of the invulnerable.
    bool isAddBuffValid(const FinalAttributeMap& map, int buffId) const;

private:
    /// The name of another attribute to when the rule holds.
    using Rules = std::map<std::string, int>;

    BuffsAdded addBuffDeal(const FinalAttributeMap& map, int profession, BuffTable& table,
                           const BuffToAdd& buff, BUFF_FROM_TYPE from) const;
    void takeEffects(BuffEntry& entry, const FinalAttributeMap& map, int profession,
                     const BuffRow& row) const;
    bool isBlocked(Attr key, double value, const FinalAttributeMap& map) const;
    /// Takes away what a newly gained key does not put up with.
    void changeAttributeDeal(BuffTable& table, Attr gained) const;
    Rules rulesOf(Attr key, Rules AttributeRow::*column) const;
    const BuffRow& group(int groupId, const char* complaint) const;

    const AttributeMgr& mAttributes;
    /// Any row of the group: they agree in their kinds.
    std::map<int, const BuffRow*> mGroups;
};

}  // namespace game
