#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "src/rules/fight/OriginAttributeSet.h"
#include "src/tables/Tables.h"

namespace game {

enum class BUFF_FROM_TYPE {
    /// Comes with its own time and count.
    SERVER,
    /// Ends with the state of whom it is on.
    FRAMEEVENT,
    NORMAL,
};

struct BuffToAdd {
    int buffId = 0;
    /// These two count only for the server's buffs.
    double duration = 0;
    int count = 1;
    /// Who caused it, if anybody.
    std::string createEntityId{};
};

/// The clock of a buff that acts again and again.
struct BuffInterval {
    double interval = 0;
    /// Seconds since it last acted. Begins at `interval`, so it first acts as soon as it may.
    double curtInterval = 0;
    /// Seconds until it begins.
    double validTime = 0;
};

/// What one group of buffs does to a fighter at present. Whoever holds it counts its times.
struct BuffEntry {
    /// Of the latest buff that was added to the group, as are the next two.
    int buffId = 0;
    std::string createEntityId;
    bool frameEvent = false;
    /// It ends when `curtDuration` reaches `duration`.
    double duration = 0;
    double curtDuration = 0;
    int count = 0;
    /// Only in groups that act again and again.
    std::optional<BuffInterval> repeat;
    /// What it adds to attributes, at its present count.
    OriginAttributeSet orginAttribute;
    /// What it does to hit points and energy each time it acts, for a count of one.
    std::map<Attr, BuffAmount> dynamicEffects;

    /// Whether attributes have to be computed anew when it ends.
    bool isUpdateAttribute() const { return !orginAttribute.empty(); }
    bool hasEffect() const { return !orginAttribute.empty() || !dynamicEffects.empty(); }
};

/// A fighter's buffs by their group. Adding one may remove others: whoever adds or removes while
/// he walks the table walks a copy of its keys.
using BuffTable = std::map<int, BuffEntry>;

}  // namespace game
