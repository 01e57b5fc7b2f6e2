#pragma once

#include <functional>
#include <optional>

#include "src/tables/Tables.h"
#include "src/world/ground/MoveActionMgr.h"

namespace game {

class Element;
struct SkillComponentRecord;

/// The flight of a component whose way is settled when it starts: straight, in an arc, out and
/// back, or only up or down.
class PathwayAction {
public:
    /// Along the record's own way, or to `target`, counted from its start.
    explicit PathwayAction(const SkillComponentRecord& record,
                           std::optional<engine::Point> target = {});

    /// Runs as actions of the element and its display, so it rests while they are frozen and ends
    /// with them.
    void start(Element& element, std::function<void()> moveEnd) const;

private:
    MoveData mMove;
    Flight mFlight;
};

}  // namespace game
