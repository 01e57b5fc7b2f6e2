#pragma once

#include <optional>
#include <vector>

#include "src/rules/fight/BuffEntry.h"

namespace game {

class Entity;
struct ServerBuff;

/// The buffs on one entity. The buff rules say what may be added and what it comes to; this counts
/// their time, lets the repeating ones act, and keeps the entity's attributes in step with them.
class BuffInfo {
public:
    explicit BuffInfo(Entity& entity) : mEntity(entity) {}

    void update(double seconds);

    /// One that repeats and has no delay has acted once on return.
    void addBuffs(const std::vector<BuffToAdd>& buffs,
                  BUFF_FROM_TYPE from = BUFF_FROM_TYPE::NORMAL);
    void addBuff(const BuffToAdd& buff) { addBuffs({buff}); }
    /// With the time and the count that the server has sent. Unknown ones are logged and left out.
    void addServerBuffs(const std::vector<ServerBuff>& buffs);
    /// Those that it does not have are passed over.
    void removeBuffs(const std::vector<int>& buffIds);
    void removeBuffWithGroupId(int groupId);
    void removeFrameEventBuffs();
    /// As death does.
    void removeAll();
    const BuffTable& buffData() const { return mBuffData; }

    /// Computes the entity's attributes anew. In a fight it reacts to what has changed: a stun ends
    /// its run or its skill.
    void updateAttribute();

private:
    struct DynamicChange {
        Attr key;
        double amount;
    };

    /// Takes a copy: a death on the way may end the buff.
    void triggerWithInterval(BuffEntry buff);
    std::optional<DynamicChange> getDynamicValue(Attr key, const BuffAmount& effect,
                                                 int count) const;

    Entity& mEntity;
    BuffTable mBuffData;
};

}  // namespace game
