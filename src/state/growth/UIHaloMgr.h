#pragma once

#include <vector>

#include "engine/base/Callback.h"
#include "src/net/Requests.h"
#include "src/rules/growth/GrowthRecords.h"

namespace game {

struct HaloRow;

/// The role's halo: how far it is trained and which look is shown. Answers only bring a notice;
/// what has changed comes with the push that follows them.
class UIHaloMgr : public engine::Owner {
public:
    /// After every push, with the message.
    static constexpr const char* UPDATED = "UIHaloMgr_updateHaloData";

    /// Step 0 until the server has told it.
    HaloData haloData;

    void registerMsg();
    /// The levels that bring a look, by step and level.
    static std::vector<const HaloRow*> getVisibleHalos();

    void sendUpLevel();
    void sendUseHalo(int haloId, bool show);

private:
    void updateHaloData(const engine::Value& message);
    void recvHaloUP(const engine::Value& message);
    void recvUseHalo(const engine::Value& message);

    Requests mRequests;
};

}  // namespace game
