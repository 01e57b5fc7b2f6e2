/*
 * A table ties requests to the messages that tell their effect. A success makes each tied message
 * due for some seconds, unless it was heard since the request left; the message or its full list
 * ends that. Request ids decide what came first, seconds how long to wait.
 */
#include "src/net/News.h"

#include <algorithm>
#include <vector>

#include "src/net/protocolno.h"

namespace game {

using namespace protocolno;

namespace {

/// What always follows a success of these requests: `message`, or `list`, which tells all anew.
struct Telling {
    int message;
    // Equal to `message` where one number does both.
    int list;
    std::vector<int> requests;

    bool isOf(int request) const { return std::ranges::count(requests, request) > 0; }
};
const Telling Tellings[] = {
    {BAG_ITEM_CHANGE,
     BAG_GET_ITEM_LIST,
     {BAG_EQUIP_ITEM, BAG_UNEQUIP_ITEM, BAG_SELL_ITEM, BAG_QUICK_SELL_ITEM, BAG_USE_ITEM,
      EQUIPMENT_FUSE, EQUIPMENT_MIGRATE, MERGE_ITEM, SHOP_BUY}},
    {PLAYER_EQUIP_UPDATE, PLAYER_GET_EQUIP_DATA, {BAG_EQUIP_ITEM, BAG_UNEQUIP_ITEM, EQUIP_UP_STEP}},
    {HALO_UPDATE, HALO_UPDATE, {ACCOUNT_ROLES_USE, HALO_UP}},
    {MOUNT_UPDATE_MOUNT, MOUNT_ALL_MOUNT, {MOUNT_ACTIVE_MOUNT, MOUNT_LEV_UP, MOUNT_STAR_UP}},
    {SKILL_QUERY, SKILL_QUERY, {ACCOUNT_ROLES_USE}},
    {QUEST_QUERY_LIST, QUEST_QUERY_LIST, {QUEST_SUBMIT}},
};

/// Whoever enters the game has his town to load first.
double patienceAfter(int request) {
    return request == ACCOUNT_ROLES_USE ? 30 : 5;
}

}  // namespace

void News::noteSuccess(int request, std::int64_t id, double now) {
    for (const Telling& telling : Tellings) {
        // Say request 7 has succeeded. A message heard while 7 was the latest has mark 7 and
        // settles it; mark 6 means that it came before and does not. A number not heard yet counts
        // as 0.
        const bool isTold = std::max(mHeard[telling.message], mHeard[telling.list]) >= id;
        if (telling.isOf(request) && !isTold)
            mDue[telling.message] = {now, now + patienceAfter(request)};
    }
}

void News::noteMessage(int message, std::int64_t lastId) {
    mHeard[message] = lastId;
    for (const Telling& telling : Tellings) {
        // Due entries are filed under `message`, even when it is the list that has come.
        if (telling.message == message || telling.list == message) mDue.erase(telling.message);
    }
}

bool News::isDue(int message, double now) const {
    const auto due = mDue.find(message);
    return due != mDue.end() && now < due->second.until;
}

// With several due, the first in the table gives the time.
std::optional<double> News::untoldSince(int request, double now) const {
    for (const Telling& telling : Tellings) {
        if (telling.isOf(request) && isDue(telling.message, now)) {
            return mDue.at(telling.message).since;
        }
    }
    return {};
}

}  // namespace game
