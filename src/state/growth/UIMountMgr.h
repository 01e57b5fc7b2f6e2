#pragma once

#include <vector>

#include "engine/base/Callback.h"
#include "src/net/Requests.h"
#include "src/rules/growth/GrowthRecords.h"

namespace game {

struct MountRow;

/// The role's mounts and which of them it rides. Stars and levels come with pushes; only riding and
/// resting take effect with their answers. `AttributeSources` finds the rows of stars and levels.
class UIMountMgr : public engine::Owner {
public:
    /// After every change, with the message.
    static constexpr const char* UPDATED = "UIMountMgr_updateMountData";
    /// Before that, when he has got on another mount or off it. A figure stops for this, so it
    /// must not hear of every star.
    static constexpr const char* SADDLED = "onMountSaddled";

    /// No mount until the server has told of one.
    MountData mountData;

    void registerMsg();
    static std::vector<const MountRow*> getTBMountFoProfession(int profession);

    void sendActiveMount(int mountId);
    void sendMountStarUp(int mountId);
    void sendMountLevUp(int mountId, int itemId);
    void sendMountUse(int mountId);
    void sendMountRest(int mountId);

private:
    void updateMountData(const engine::Value& message);
    void updateMountOneData(const engine::Value& message);
    void better(int request, const engine::Value& mount, const char* notice, double seconds = 1);
    void ride(int request, int mountId, const char* notice);

    Requests mRequests;
};

}  // namespace game
