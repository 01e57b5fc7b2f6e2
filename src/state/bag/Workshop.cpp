/*
 * Each request goes through `send`, which runs the caller's answer and then pushes `ANSWERED`.
 * Raising a slot's level or stars passes through `raiseSlot` first, which puts a step between
 * those two: after a success the reached level is written to the role's record.
 */
#include "src/state/bag/Workshop.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::the;
using engine::Value;

namespace {

void keepSlotLevel(const char* track, const Value& reached) {
    constexpr int BeyondAnyTable = 9999;
    const auto slot = wholeIn(reached["idx"], 1, RoleRecord::DTROLE_BODY_GRID_COUNT);
    const auto level = wholeIn(reached["next_lev"], 0, BeyondAnyTable);
    // A slot that the body does not have, or a level outside 0 to 9999, changes nothing and pushes
    // no event.
    if (!slot || !level) return;
    Value& tracks = the<DTRole>().equip_up_data;
    Value levels = tracks[track];
    tracks.set(track, levels.set(*slot, *level));
    the<NotifyMgr>().push(DTRole::STRENGTH_CHANGED);
}

}  // namespace

bool Workshop::send(int request, const Value& payload, Requests::Answer answer) {
    return mRequests.sendAlone(request, payload,
                               [answer = std::move(answer)](const Value& message) {
                                   answer(message);
                                   the<NotifyMgr>().push(ANSWERED);
                               });
}

bool Workshop::raiseSlot(int request, const char* track, int slot, Requests::Answer answer) {
    // `track` is held as a pointer until the answer comes; the callers pass string literals, which
    // last that long.
    return send(request, Value::table({{"idx", slot}}),
                [track, answer = std::move(answer)](const Value& message) {
                    // While this runs the record still holds the old level; `keepSlotLevel`
                    // follows only for a success code.
                    answer(message);
                    if (msgno::isSuccess(whole(message["r"]))) keepSlotLevel(track, message["p"]);
                });
}

bool Workshop::sendStrengthenEquip(int slot, Requests::Answer answer) {
    return raiseSlot(protocolno::EQUIP_UP_LEV, "up_lev", slot, std::move(answer));
}

bool Workshop::sendRefineEquip(int slot, Requests::Answer answer) {
    return raiseSlot(protocolno::EQUIP_UP_QUALITY, "up_quality", slot, std::move(answer));
}

bool Workshop::sendAdvanceEquip(int slot, Requests::Answer answer) {
    // Bypasses `raiseSlot`, so nothing from this answer is kept as a slot level.
    return send(protocolno::EQUIP_UP_STEP, Value::table({{"idx", slot}}), std::move(answer));
}

bool Workshop::sendMergeItem(int productId, int times, Requests::Answer answer) {
    return send(protocolno::MERGE_ITEM, Value::table({{"item_id", productId}, {"count", times}}),
                std::move(answer));
}

}  // namespace game
