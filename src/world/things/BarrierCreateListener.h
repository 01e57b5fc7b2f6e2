#pragma once

#include <map>
#include <string>

#include "engine/scene/Node.h"
#include "engine/scene/Scheduler.h"

namespace game {

class Stage;
struct NotifyEvent;

/// Makes traps spring up under the hero's feet, one at every interval of their row, for as long as
/// he stays in the area of tiles that is named after them. A map keeps one as a child, and tells it
/// of the areas by `fight::TrapEntered` and `fight::TrapLeft`.
class BarrierCreateListener : public engine::Node {
public:
    explicit BarrierCreateListener(Stage& stage) : mStage(stage) {}

protected:
    void onEnter() override;
    void onExit() override;

private:
    void onBarrierTileAreaEnter(const NotifyEvent& event);
    void onBarrierTileAreaLeave(const NotifyEvent& event);
    void createBarrierById(int barrierId);

    Stage& mStage;
    /// By the name of the area.
    std::map<std::string, engine::Timer> mTimers;
};

}  // namespace game
