#pragma once

#include <optional>
#include <string>

#include "engine/base/Geometry.h"

namespace engine {
class Value;
}

namespace game {

class Tables;
struct PlotQuestRow;

// How quests are put into words.

/// What a quest asks for. Of several targets only the first is told.
struct TaskTarget {
    /// The copy that may be swept in place of a walk, and how often it still has to be cleared.
    struct Sweep {
        int fubenId = 0;
        int swapNum = 0;

        bool operator==(const Sweep&) const = default;
    };

    std::string text;
    /// "(3/10)"; empty where nothing is counted.
    std::string progress{};
    std::optional<Sweep> sweep{};
};

/// Of one of the role's quests.
TaskTarget Task_GetTargetByOrderType(int questId);
/// `order` is how far it has come, as in `TaskEntry`.
TaskTarget taskTargetOf(const Tables& tables, const PlotQuestRow& quest,
                        const engine::Value& order);

/// Of a `TaskType`; empty for what is none.
std::string GetTastTypeString(int type);
engine::Color GetTastTypeColor(int type);

}  // namespace game
