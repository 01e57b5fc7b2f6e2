#pragma once

#include "engine/base/Callback.h"
#include "src/net/Requests.h"

namespace game {

/// The requests by which the slot smithy and synthesis change what the role has. They outlast the
/// screen that made them: a level that is told late is still kept, and until the answer has come
/// everybody can know that things may have moved in the bag. So an `answer` that touches a screen
/// is wrapped in `whileAlive`.
///
/// Each gives false when nothing went out.
class Workshop : public engine::Owner {
public:
    /// The event after every answer, once `answer` has heard it.
    static constexpr const char* ANSWERED = "onWorkshopAnswered";

    /// The level of a slot, and its stars. What was reached is in the role's record once `answer`
    /// has heard of it, so a screen can first let the hammer fall.
    bool sendStrengthenEquip(int slot, Requests::Answer answer);
    bool sendRefineEquip(int slot, Requests::Answer answer);
    /// Exchanges what is worn there for the next piece of its line.
    bool sendAdvanceEquip(int slot, Requests::Answer answer);

    bool sendMergeItem(int productId, int times, Requests::Answer answer);

    bool isWaiting() const { return mRequests.isWaiting(); }

private:
    bool send(int request, const engine::Value& payload, Requests::Answer answer);
    bool raiseSlot(int request, const char* track, int slot, Requests::Answer answer);

    Requests mRequests;
};

}  // namespace game
