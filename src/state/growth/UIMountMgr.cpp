/*
 * Keeps the role's mounts and the one it rides, and sends the requests that change them. Pushes
 * replace the whole of `mountData` or a single record. Requests go through two helpers: `better`
 * only shows a notice on success, while `ride` also changes `cur_mount_id` and tells the
 * listeners.
 */
#include "src/state/growth/UIMountMgr.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/base/global.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/tables/Tables.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

Value aboutMount(int mountId) {
    return Value::table({{"mount_id", mountId}});
}

void tellOfMount(const char* notice, double seconds = 1) {
    the<Tips>().showRoleTips({{notice, colors::Green}}, seconds);
}

}  // namespace

void UIMountMgr::registerMsg() {
    mountData = {};
    mRequests.clear();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::MOUNT_ALL_MOUNT, callback<&UIMountMgr::updateMountData>(this));
    line.reg(protocolno::MOUNT_UPDATE_MOUNT, callback<&UIMountMgr::updateMountOneData>(this));
}

std::vector<const MountRow*> UIMountMgr::getTBMountFoProfession(int profession) {
    std::vector<const MountRow*> mounts;
    for (const MountRow& row : the<Tables>().TB_mount) {
        if (row.profession == profession) mounts.push_back(&row);
    }
    return mounts;
}

void UIMountMgr::updateMountData(const Value& message) {
    // The ridden mount is noted before the data is overwritten. If it was 3 and is still 3, only
    // `UPDATED` goes out.
    const int ridden = mountData.cur_mount_id;
    mountData = MountData::of(message["p"]);
    if (mountData.cur_mount_id != ridden) the<NotifyMgr>().push(SADDLED);
    the<NotifyMgr>().push(UPDATED, message);
}

void UIMountMgr::updateMountOneData(const Value& message) {
    const MountRecord mount = MountRecord::of(message["p"]);
    // A record with id 0 is dropped, so `all_mount` gets no entry for it and nobody is told.
    if (mount.mount_id == 0) return;
    // The record is replaced whole, or added if the mount is new. `cur_mount_id` stays as it is,
    // so `SADDLED` isn't needed.
    mountData.all_mount[mount.mount_id] = mount;
    the<NotifyMgr>().push(UPDATED, message);
}

/// What it has changed comes with a push.
void UIMountMgr::better(int request, const Value& mount, const char* notice, double seconds) {
    // The lambda keeps only the pointer to the notice, so the text must outlive the wait for the
    // answer. The string literals passed here do.
    mRequests.sendAlone(request, mount, [notice, seconds](const Value& answer) {
        if (isCallbackSuccess(answer)) tellOfMount(notice, seconds);
    });
}

void UIMountMgr::sendActiveMount(int mountId) {
    better(protocolno::MOUNT_ACTIVE_MOUNT, aboutMount(mountId), "恭喜激活坐骑成功", LongTip);
}

void UIMountMgr::sendMountStarUp(int mountId) {
    better(protocolno::MOUNT_STAR_UP, aboutMount(mountId), "恭喜坐骑升星成功", LongTip);
}

void UIMountMgr::sendMountLevUp(int mountId, int itemId) {
    better(protocolno::MOUNT_LEV_UP, aboutMount(mountId).set("item_id", itemId),
           "恭喜坐骑喂养成功");
}

void UIMountMgr::ride(int request, int mountId, const char* notice) {
    mRequests.sendAlone(request, aboutMount(mountId), [this, notice](const Value& answer) {
        if (!isCallbackSuccess(answer)) return;
        // The mount is taken from the answer and not from `mountId`, so the same code serves
        // getting on and resting. It is set before the events, whose listeners may read it.
        mountData.cur_mount_id = whole(answer["p"]["cur_mount_id"]);
        the<NotifyMgr>().push(SADDLED);
        the<NotifyMgr>().push(UPDATED, answer);
        tellOfMount(notice);
    });
}

void UIMountMgr::sendMountUse(int mountId) {
    ride(protocolno::MOUNT_USE_MOUNT, mountId, "坐骑使用成功");
}

void UIMountMgr::sendMountRest(int mountId) {
    ride(protocolno::MOUNT_REST_MOUNT, mountId, "坐骑已休息");
}

}  // namespace game
