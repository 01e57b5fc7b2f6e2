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
    for (const auto& [id, mount] : mounts.all_mount) all.set(std::to_string(id), mountValue(mount));
    return Value::table({{"cur_mount_id", mounts.cur_mount_id}, {"all_mount", all}});
}

void tellMounts(Session& session) {
    session.push(protocolno::MOUNT_ALL_MOUNT, mountsValue(MountData::of(session.kept("mount"))));
}

/// The mount that a request names, as far as the role has come with it. None for one that is not
/// for its profession.
std::optional<MountRecord> askedMount(Session& session, const Request& request) {
    const auto* row = session.tables().TB_mount.find(whole(request.payload["mount_id"]));
    if (row == nullptr || row->profession != session.profession()) return {};
    MountRecord mount = MountData::of(session.kept("mount")).all_mount[row->mount_id];
    mount.mount_id = row->mount_id;
    return mount;
}

void grantMount(Session& session, const Request& request, const MountRecord& mount) {
    MountData mounts = MountData::of(session.kept("mount"));
    mounts.all_mount[mount.mount_id] = mount;
    session.keep("mount", mountsValue(mounts));
    session.reply(request, msgno::SUCCESS);
    session.push(protocolno::MOUNT_UPDATE_MOUNT, mountValue(mount));
    tellOfNewPower(session);
}

/// The first star activates a mount.
void raiseStar(Session& session, const Request& request) {
    auto mount = askedMount(session, request);
    const bool isActivation = request.message == protocolno::MOUNT_ACTIVE_MOUNT;
    if (!mount || (isActivation && mount->star > 0)) return session.reply(request, msgno::FAILED);
    if (!isActivation && mount->star == 0) return session.reply(request, msgno::GROWTH_NOT_ACTIVE);
    const auto* next =
        session.server().shared<Sheets>().sources().mountStarRow(mount->mount_id, ++mount->star);
    if (next == nullptr) return session.reply(request, msgno::GROWTH_AT_TOP);
    Belongings items(session);
    if (!items.spendAll(next->up_cost.items)) return session.reply(request, msgno::GROWTH_NOT_ITEM);
    if (!pay(session, "money", next->up_cost.money)) {
        return session.reply(request, msgno::GROWTH_NOT_MONEY);
    }
    items.settle();
    grantMount(session, request, *mount);
}

/// One piece of food brings as much experience as the next level's row says of it.
void feed(Session& session, const Request& request) {
    auto mount = askedMount(session, request);
    if (!mount || mount->star == 0) return session.reply(request, msgno::GROWTH_NOT_ACTIVE);
    const game::AttributeSources& rows = session.server().shared<Sheets>().sources();
    const game::MountLevRow* next = rows.mountLevRow(mount->mount_id, mount->lev + 1);
    if (next == nullptr) return session.reply(request, msgno::GROWTH_AT_TOP);
    const auto food =
        std::ranges::find(next->up_cost, whole(request.payload["item_id"]), &game::ItemCount::id);
    Belongings items(session);
    if (food == next->up_cost.end() || !items.spend({food->id}, 1)) {
        return session.reply(request, msgno::GROWTH_NOT_ITEM);
    }
    mount->exp += food->count;
    while (next != nullptr && mount->exp >= next->up_exp) {
        mount->exp -= next->up_exp;
        next = rows.mountLevRow(mount->mount_id, ++mount->lev + 1);
    }
    if (next == nullptr) mount->exp = 0;
    items.settle();
    grantMount(session, request, *mount);
}

void saddle(Session& session, const Request& request, int mountId) {
    MountData mounts = MountData::of(session.kept("mount"));
    mounts.cur_mount_id = mountId;
    session.keep("mount", mountsValue(mounts));
    session.reply(request, msgno::SUCCESS, Value::table({{"cur_mount_id", mountId}}));
}

void rideMount(Session& session, const Request& request) {
    const auto mount = askedMount(session, request);
    if (!mount || mount->star == 0) return session.reply(request, msgno::GROWTH_NOT_ACTIVE);
    if (mount->star < session.tables().TB_mount.find(mount->mount_id)->use_star) {
        return session.reply(request, msgno::MOUNT_NOT_STAR);
    }
    saddle(session, request, mount->mount_id);
}

void restMount(Session& session, const Request& request) {
    saddle(session, request, 0);
}

/// He comes on foot.
void stableMount(Session& session) {
    const game::Tables& tables = session.tables();
    Value mounts = usualMounts(tables, session.profession(), session.level());
    session.keep("mount", mounts.set("cur_mount_id", 0));
}

}  // namespace

Value usualMounts(const game::Tables& tables, int profession, int level) {
    constexpr int LevelsAStar = 15;
    const int trained = levelsOfTraining(level);
    MountData mounts;
    for (const game::MountRow& row : tables.TB_mount) {
        if (row.profession != profession || trained < LevelsAStar) continue;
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
    features.inGame(protocolno::MOUNT_ACTIVE_MOUNT, raiseStar);
    features.inGame(protocolno::MOUNT_STAR_UP, raiseStar);
    features.inGame(protocolno::MOUNT_LEV_UP, feed);
    features.inGame(protocolno::MOUNT_USE_MOUNT, rideMount);
    features.inGame(protocolno::MOUNT_REST_MOUNT, restMount);
}

}  // namespace practice
