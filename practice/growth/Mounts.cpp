// A role's mounts, kept as "mount": {cur_mount_id, all_mount: {id: {mount_id, lev, exp, star}}}.

#include "practice/bag/Belongings.h"
#include "practice/growth/Tracks.h"
#include "practice/role/Purse.h"
#include "practice/role/Sheets.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

using game::MountData;
using game::MountRecord;

Value mountValue(const MountRecord& mount) {
    return Value::table({{"mount_id", mount.mount_id},
                         {"lev", mount.lev},
                         {"exp", mount.exp},
                         {"star", mount.star}});
}

Value mountsValue(const MountData& mounts) {
    Value all = Value::table();
    // The ids become text keys here, as the kept form and the client's form are the same table.
    for (const auto& [id, mount] : mounts.all_mount) all.set(std::to_string(id), mountValue(mount));
    return Value::table({{"cur_mount_id", mounts.cur_mount_id}, {"all_mount", all}});
}

// Writes the mounts back before it sends them, so that a riding id it has reset to 0 is what later
// requests read as well.
void tellMounts(Role& role) {
    MountData mounts = MountData::of(role.kept("mount"));
    // Clients would seat him in the air.
    if (isGone(role.tables().TB_mount, mounts.cur_mount_id)) mounts.cur_mount_id = 0;
    role.keep("mount", mountsValue(mounts));
    role.push(protocolno::MOUNT_ALL_MOUNT, mountsValue(mounts));
}

/// The mount that a request names, as far as the role has come with it. None for one that is not
/// for its profession.
std::optional<MountRecord> askedMount(Role& role, const Request& request) {
    // The id comes from the client, so it counts only once the table has a row for it and that row
    // is of his profession.
    const auto* row = role.tables().TB_mount.find(whole(request.payload["mount_id"]));
    if (row == nullptr || row->profession != role.profession()) return {};
    // A mount that he does not have yet comes out as a blank record with star 0, which is how the
    // callers tell that it is not active. Nothing is kept here: the callers change their own
    // record and hand it to grantMount.
    MountRecord mount = MountData::of(role.kept("mount")).all_mount[row->mount_id];
    mount.mount_id = row->mount_id;
    return mount;
}

// Reads the mounts afresh and replaces this one entry, so the others and the riding id stay as
// they were. Callers have taken the price by then.
void grantMount(Role& role, const Request& request, const MountRecord& mount) {
    MountData mounts = MountData::of(role.kept("mount"));
    mounts.all_mount[mount.mount_id] = mount;
    role.keep("mount", mountsValue(mounts));
    request.reply(msgno::SUCCESS);
    role.push(protocolno::MOUNT_UPDATE_MOUNT, mountValue(mount));
}

/// The first star activates a mount.
void raiseStar(Role& role, const Request& request) {
    auto mount = askedMount(role, request);
    const bool isActivation = request.message == protocolno::MOUNT_ACTIVE_MOUNT;
    if (!mount || (isActivation && mount->star > 0)) return request.reply(msgno::FAILED);
    // Activation needs star 0 and a star-up needs at least 1, so neither request can do the
    // other's work.
    if (!isActivation && mount->star == 0) return request.reply(msgno::GROWTH_NOT_ACTIVE);
    // The star goes up in the local record only, and the row of the new star holds the price. From
    // star 0 that is the row of star 1. Each refusal below leaves the kept mount untouched.
    const auto* next =
        role.server().shared<Sheets>().sources().mountStarRow(mount->mount_id, ++mount->star);
    if (next == nullptr) return request.reply(msgno::GROWTH_AT_TOP);
    Belongings items(role);
    if (!items.spendAll(next->up_cost.items)) return request.reply(msgno::GROWTH_NOT_ITEM);
    // The money is taken last of all that can fail, and the items are settled only after it, so a
    // role short of money keeps its items.
    if (!pay(role, "money", next->up_cost.money)) {
        return request.reply(msgno::GROWTH_NOT_MONEY);
    }
    items.settle();
    grantMount(role, request, *mount);
}

/// One piece of food brings as much experience as the next level's row says of it.
void feed(Role& role, const Request& request) {
    auto mount = askedMount(role, request);
    if (!mount || mount->star == 0) return request.reply(msgno::GROWTH_NOT_ACTIVE);
    const game::AttributeSources& rows = role.server().shared<Sheets>().sources();
    // The row of the level above holds both the foods it accepts and the experience it takes to
    // get there.
    const game::MountLevRow* next = rows.mountLevRow(mount->mount_id, mount->lev + 1);
    if (next == nullptr) return request.reply(msgno::GROWTH_AT_TOP);
    const auto food =
        std::ranges::find(next->up_cost, whole(request.payload["item_id"]), &game::ItemCount::id);
    Belongings items(role);
    // The test for the end must come first, since food->id may be read only when the item is on
    // the row's list.
    if (food == next->up_cost.end() || !items.spend({food->id}, 1)) {
        return request.reply(msgno::GROWTH_NOT_ITEM);
    }
    mount->exp += food->count;
    // One piece can bring several levels. With 80 experience at level 3, food worth 50 and a level
    // 4 that takes 100, he reaches level 4 with 30 left, and the loop goes on with the row of
    // level 5.
    while (next != nullptr && mount->exp >= next->up_exp) {
        mount->exp -= next->up_exp;
        next = rows.mountLevRow(mount->mount_id, ++mount->lev + 1);
    }
    // At the last level there is nothing to save up for, so what is left over is dropped.
    if (next == nullptr) mount->exp = 0;
    items.settle();
    grantMount(role, request, *mount);
}

// Does not check the mount: rideMount has done so, and restMount passes 0, which stands for no
// mount.
void saddle(Role& role, const Request& request, int mountId) {
    MountData mounts = MountData::of(role.kept("mount"));
    mounts.cur_mount_id = mountId;
    role.keep("mount", mountsValue(mounts));
    request.reply(msgno::SUCCESS, Value::table({{"cur_mount_id", mountId}}));
}

void rideMount(Role& role, const Request& request) {
    const auto mount = askedMount(role, request);
    if (!mount || mount->star == 0) return request.reply(msgno::GROWTH_NOT_ACTIVE);
    // The row is there, as askedMount has just found it.
    if (mount->star < role.tables().TB_mount.find(mount->mount_id)->use_star) {
        return request.reply(msgno::MOUNT_NOT_STAR);
    }
    saddle(role, request, mount->mount_id);
}

void restMount(Role& role, const Request& request) {
    saddle(role, request, 0);
}

/// He comes on foot.
void stableMount(Role& role) {
    const game::Tables& tables = role.tables();
    // Replaces all that was kept. usualMounts leaves him riding, hence the 0 afterwards.
    Value mounts = usualMounts(tables, role.profession(), role.level());
    role.keep("mount", mounts.set("cur_mount_id", 0));
}

}  // namespace

// Level 60 is 60 levels of training, which gives star 4 and mount level 22. Level 100 is only 70,
// which still gives star 4, and mount level 27.
Value usualMounts(const game::Tables& tables, int profession, int level) {
    constexpr int LevelsAStar = 15;
    const int trained = levelsOfTraining(level);
    MountData mounts;
    for (const game::MountRow& row : tables.TB_mount) {
        // Below 15 levels of training the star would be 0 and the mount level negative, so there
        // is no mount at all.
        if (row.profession != profession || trained < LevelsAStar) continue;
        // Each fitting row overwrites the last, so he rides the one that comes latest in the
        // table.
        mounts.cur_mount_id = row.mount_id;
        mounts.all_mount[row.mount_id] = {.mount_id = row.mount_id,
                                          .lev = (trained - LevelsAStar) / 2,
                                          .star = trained / LevelsAStar};
    }
    return mountsValue(mounts);
}

void addMounts(Features& features) {
    features.atLogin(tellMounts);
    features.atOutfit(stableMount);
    // Both requests share one handler, which tells them apart by the message number.
    features.inGame(protocolno::MOUNT_ACTIVE_MOUNT, raiseStar);
    features.inGame(protocolno::MOUNT_STAR_UP, raiseStar);
    features.inGame(protocolno::MOUNT_LEV_UP, feed);
    features.inGame(protocolno::MOUNT_USE_MOUNT, rideMount);
    features.inGame(protocolno::MOUNT_REST_MOUNT, restMount);
}

}  // namespace practice
