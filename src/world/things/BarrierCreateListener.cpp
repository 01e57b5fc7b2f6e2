/*
 * Runs one repeating timer for each named trap area the hero is in, and at each tick lays a trap
 * barrier on his tile. An event's data does double duty: read as a whole number it is the id of
 * the TB_barrier row, and as text it is the key of the timer, so entering and leaving must carry
 * the same text.
 */
#include "src/world/things/BarrierCreateListener.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/ground/Ground.h"
#include "src/world/things/Barrier.h"

namespace game {

using engine::callback;
using engine::the;

void BarrierCreateListener::onEnter() {
    auto& events = the<NotifyMgr>();
    events.reg(fight::TrapEntered, callback<&BarrierCreateListener::onBarrierTileAreaEnter>(this));
    events.reg(fight::TrapLeft, callback<&BarrierCreateListener::onBarrierTileAreaLeave>(this));
}

void BarrierCreateListener::onExit() {
    the<NotifyMgr>().unregWithObj(this);
    // The timers' callbacks hold `this`, so none may outlive the stay on the stage.
    mTimers.clear();
}

void BarrierCreateListener::onBarrierTileAreaEnter(const NotifyEvent& event) {
    const BarrierRow* row = the<Tables>().TB_barrier.find(whole(event.data));
    if (!row || row->logicType != BarrierRow::LogicTypeIs::trap) return;
    engine::Timer& timer = mTimers[event.data.text()];
    // Entering again without leaving must not begin the interval anew.
    if (timer.isRunning()) return;
    timer.start([this, barrierId = row->id](double) { createBarrierById(barrierId); },
                row->attackInterval);
}

void BarrierCreateListener::onBarrierTileAreaLeave(const NotifyEvent& event) {
    mTimers.erase(event.data.text());
}

void BarrierCreateListener::createBarrierById(int barrierId) {
    const Entity* hero = mStage.getCurrentPlayer();
    // A cut-scene hides him, or his victory, and the trap would show.
    if (!hero || !hero->isVisible()) return;
    const TileHandler& tiles = mStage.ground().tiles();
    const engine::Point place =
        tiles.getPoint(tiles.getTilePoint(hero->position()), POINTTYPE::RIGHTUP);
    if (auto trap = Barrier::create(mStage, {getLocalEntityId(), barrierId, place})) {
        mStage.addEntity(std::move(trap));
    }
}

}  // namespace game
