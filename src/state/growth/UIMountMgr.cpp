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

void tellOfMount(const char* notice) {
    the<Tips>().showRoleTips({{notice, colors::Green}});
}

}  // namespace

void UIMountMgr::registerMsg() {
    mountData = {};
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
    const int ridden = mountData.cur_mount_id;
    mountData = MountData::of(message["p"]);
    if (mountData.cur_mount_id != ridden) the<NotifyMgr>().push(SADDLED);
    the<NotifyMgr>().push(UPDATED, message);
}

void UIMountMgr::updateMountOneData(const Value& message) {
    const MountRecord mount = MountRecord::of(message["p"]);
    if (mount.mount_id == 0) return;
    mountData.all_mount[mount.mount_id] = mount;
    the<NotifyMgr>().push(UPDATED, message);
}

void UIMountMgr::sendActiveMount(int mountId) {
    the<GnetMgr>().send(protocolno::MOUNT_ACTIVE_MOUNT, aboutMount(mountId),
                        callback<&UIMountMgr::recvActiveMount>(this));
}

void UIMountMgr::recvActiveMount(const Value& message) {
    if (isCallbackSuccess(message)) tellOfMount("恭喜激活坐骑成功");
}

void UIMountMgr::sendMountStarUp(int mountId) {
    the<GnetMgr>().send(protocolno::MOUNT_STAR_UP, aboutMount(mountId),
                        callback<&UIMountMgr::recvMountStarUp>(this));
}

void UIMountMgr::recvMountStarUp(const Value& message) {
    if (isCallbackSuccess(message)) tellOfMount("恭喜坐骑升星成功");
}

void UIMountMgr::sendMountLevUp(int mountId, int itemId) {
    the<GnetMgr>().send(protocolno::MOUNT_LEV_UP, aboutMount(mountId).set("item_id", itemId),
                        callback<&UIMountMgr::recvMountLevUp>(this));
}

void UIMountMgr::recvMountLevUp(const Value& message) {
    if (isCallbackSuccess(message)) tellOfMount("恭喜坐骑喂养成功");
}

void UIMountMgr::sendMountUse(int mountId) {
    the<GnetMgr>().send(protocolno::MOUNT_USE_MOUNT, aboutMount(mountId),
                        callback<&UIMountMgr::recvMountUse>(this));
}

void UIMountMgr::recvMountUse(const Value& message) {
    takeRidden(message, "坐骑使用成功");
}

void UIMountMgr::sendMountRest(int mountId) {
    the<GnetMgr>().send(protocolno::MOUNT_REST_MOUNT, aboutMount(mountId),
                        callback<&UIMountMgr::recvMountRest>(this));
}

void UIMountMgr::recvMountRest(const Value& message) {
    takeRidden(message, "坐骑已休息");
}

void UIMountMgr::takeRidden(const Value& message, const char* notice) {
    if (!isCallbackSuccess(message)) return;
    mountData.cur_mount_id = whole(message["p"]["cur_mount_id"]);
    the<NotifyMgr>().push(SADDLED);
    the<NotifyMgr>().push(UPDATED, message);
    tellOfMount(notice);
}

}  // namespace game
