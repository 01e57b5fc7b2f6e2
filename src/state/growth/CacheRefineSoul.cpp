/*
 * Keeps the learned forging recipes and the state of each pill, lists the equipment that can be
 * worked on, and sends the requests to learn, brew and forge. Messages from the server fill mData,
 * and the queries combine it with the tables, the bag in DTBag and the worn items in DTRole.
 * Results go out as events: CHANGED for recipes, BREWED for pills, FORGED for equipment.
 * registerMsg has to run first, as it clears old data and subscribes the handlers.
 */
#include "src/state/growth/CacheRefineSoul.h"

#include <algorithm>
#include <tuple>

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/growth/CacheBaiYao.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

constexpr double ForgeTip = 2;

}  // namespace

void CacheRefineSoul::registerMsg() {
    cleanData();
    mRequests.clear();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::FIREMON_QUERY_LIST,
             callback<&CacheRefineSoul::Server2ClientGetRefineSoulDataCallBack>(this));
    line.reg(protocolno::FIREMON_UPDATE_LIST,
             callback<&CacheRefineSoul::server2clientUpdateRefineSoulData>(this));
    line.reg(protocolno::FIREMON_LEARN,
             callback<&CacheRefineSoul::Server2clientLearnRefineSoulData>(this));
    // Drops this object's earlier subscriptions, so that a repeated registerMsg does not show the
    // refusal twice. Any further subscription for this object belongs after this line.
    the<NotifyMgr>().unregWithObj(this);
    the<NotifyMgr>().reg(DTBag::PILL_REFUSED, callback<&CacheRefineSoul::onPillRefused>(this));
}

void CacheRefineSoul::Server2ClientGetRefineSoulDataCallBack(const Value& message) {
    if (whole(message["r"]) != msgno::FIREMON_LIST_SUC) return;
    // Needed because the loop below only appends to forgeData. A failed answer has returned before
    // this and keeps the old data.
    cleanData();
    const Value& data = message["p"]["data"];
    for (const auto& [key, scroll] : data["equip"].entries()) {
        mData.forgeData.push_back(whole(scroll));
    }
    takeDrugs(data["drug"]);
    the<NotifyMgr>().push(CHANGED);
}

void CacheRefineSoul::server2clientUpdateRefineSoulData(const Value& message) {
    takeDrugs(message["p"]["data"]);
}

void CacheRefineSoul::takeDrugs(const Value& drugs) {
    for (const auto& [id, drug] : drugs.entries()) {
        // Replaces the pill's whole record, so activate and use_count are both taken from the
        // message. Pills that are not named stay as they are.
        mData.drugData[whole(id)] = {.activate = drug["activate"].whole() == 1,
                                     .use_count = whole(drug["use_count"])};
    }
}

// Serves both as the answer to our own request and as the handler registered for FIREMON_LEARN.
void CacheRefineSoul::Server2clientLearnRefineSoulData(const Value& message) {
    if (whole(message["r"]) != msgno::FIREMON_LEARN_SUC) {
        tellResult(message);
        return;
    }
    the<Tips>().showRoleTips({{"学习成功"}}, ForgeTip);
    const Value& learned = message["p"]["data"][1];
    // A recipe that is reported again must not enter the list twice.
    const bool isNew = std::ranges::count(mData.forgeData, whole(learned)) == 0;
    if (!learned.isNothing() && isNew) mData.forgeData.push_back(whole(learned));
    the<NotifyMgr>().push(CHANGED);
}

bool CacheRefineSoul::isLearnedForgeRecipe(int equipmentId) const {
    const EquipmentRow* row = the<DTBag>().isEquip(equipmentId);
    // forgeData holds scroll ids, not equipment ids, so the way leads through the equipment's row.
    // An id that is no equipment gives false.
    return row && std::ranges::find(mData.forgeData, row->scroll_id) != mData.forgeData.end();
}

bool CacheRefineSoul::isLearnedPharmaceuticalRecipe(int pillId) const {
    const auto drug = mData.drugData.find(pillId);
    // Having an entry is not enough, as one may exist with activate false.
    return drug != mData.drugData.end() && drug->second.activate;
}

bool CacheRefineSoul::isEquipCanForge(int itemId, int strengthen, int step) const {
    const EquipmentRow* row = the<DTBag>().isEquip(itemId);
    // With max_strengthen 10 and max_step 5, strengthening 10 at step 4 passes, while 9 at step 4
    // or 10 at step 5 does not.
    return row && row->can_step && strengthen >= row->max_strengthen && step != row->max_step;
}

bool CacheRefineSoul::isEquipMaxStep(int itemId, int step) const {
    const EquipmentRow* row = the<DTBag>().isEquip(itemId);
    return row && step == row->max_step;
}

// Collects the bag first and the body second. The stable sorts of the callers keep that order
// between items that compare equal.
template <class IsWanted>
std::vector<ForgeCandidate> CacheRefineSoul::candidates(IsWanted isWanted) const {
    std::vector<ForgeCandidate> found;
    for (const auto& [grid, item] : the<DTBag>().mBagGrid) {
        if (isWanted(item)) found.push_back({{ItemPlace::Bag, grid}, item});
    }
    for (const auto& [slot, item] : the<DTRole>().mBodyGrid) {
        if (isWanted(item)) found.push_back({{ItemPlace::Body, slot}, item});
    }
    return found;
}

// Joins two groups that cannot overlap: rising items are below their last step, finished ones have
// reached it. An item below its last step that is not strengthened enough appears in neither.
std::vector<ForgeCandidate> CacheRefineSoul::getEquipList() const {
    const DTBag& bag = the<DTBag>();
    const auto inBagOrder = [&](const ForgeCandidate& one, const ForgeCandidate& other) {
        return bag.isBefore(one.item, other.item);
    };
    const auto byStep = [](const ForgeCandidate& one, const ForgeCandidate& other) {
        return one.item.itemStep < other.item.itemStep;
    };
    auto rising = candidates([this](const ItemRecord& item) {
        return isEquipCanForge(item.itemID, item.itemStr, item.itemStep);
    });
    auto finished = candidates([&](const ItemRecord& item) {
        return bag.isCanStep(item.itemID) && isEquipMaxStep(item.itemID, item.itemStep);
    });
    std::ranges::stable_sort(rising, inBagOrder);
    std::ranges::stable_sort(finished, inBagOrder);
    // Has to come after the sort by bag order; being stable, it keeps that order among items of
    // the same step.
    std::ranges::stable_sort(finished, byStep);

    // Merged by hand, because the rising ones keep the bag's order and not that of their steps.
    std::vector<ForgeCandidate> list;
    // With rising steps 3, 1 in bag order and finished steps 0, 2, 5, the list becomes 0, 2, 3, 1,
    // 5. At equal steps the rising item goes first, because byStep is strict.
    auto next = finished.begin();
    for (const ForgeCandidate& candidate : rising) {
        while (next != finished.end() && byStep(*next, candidate)) list.push_back(*next++);
        list.push_back(candidate);
    }
    list.insert(list.end(), next, finished.end());
    return list;
}

std::vector<ForgeCandidate> CacheRefineSoul::getEquipListByType(int type) const {
    const DTBag& bag = the<DTBag>();
    const auto isOfType = [&](int itemId) {
        switch (type) {
            case Weapon: return bag.isWeapon(itemId);
            case Armor: return bag.isArmor(itemId);
            case Jewelry: return bag.isJewelry(itemId);
            // An unknown type matches nothing, so the list comes back empty.
            default: return false;
        }
    };
    auto list = candidates([&](const ItemRecord& item) {
        const EquipmentRow* row = bag.isEquip(item.itemID);
        return row && isOfType(item.itemID) && item.itemStr >= row->max_strengthen &&
               row->forge_goal_id != 0;
    });
    std::ranges::stable_sort(list, {}, [&](const ForgeCandidate& candidate) {
        const int itemId = candidate.item.itemID;
        // Negated so that higher levels and then higher qualities come first, with the smaller id
        // deciding last. Level 30 quality 4 precedes level 30 quality 2, and both precede level 20
        // quality 5.
        return std::tuple(-bag.getLv(itemId), -bag.getQuality(itemId), itemId);
    });
    return list;
}

std::vector<int> CacheRefineSoul::getPharmaceuticalByQuality(int quality) const {
    std::vector<int> pills;
    for (const PharmaceuticalRow& row : the<Tables>().TB_pharmaceutical) {
        if (row.lvl == quality) pills.push_back(row.id);
    }
    std::ranges::sort(pills, {}, [this](int pillId) {
        // False sorts before true, so learned recipes lead and each group rises by id: with only
        // 12 learned, 5, 8 and 12 become 12, 5, 8.
        return std::pair(!isLearnedPharmaceuticalRecipe(pillId), pillId);
    });
    return pills;
}

// How many levels the role lacks for its next dose. 0 can mean an unknown pill, a spent use limit,
// or a level that is already high enough.
int CacheRefineSoul::getNeedAdvanceLevel(int pillId) const {
    const PharmaceuticalRow* row = the<Tables>().TB_pharmaceutical.find(pillId);
    if (row == nullptr) return 0;
    const auto drug = mData.drugData.find(pillId);
    const int uses = drug == mData.drugData.end() ? 0 : drug->second.use_count;
    if (uses >= row->use_limit) return 0;
    // Each further dose asks for another level_diff levels: after 2 uses with level_diff 10, a
    // role of level 25 needs 30 and lacks 5.
    return std::max(0, (uses + 1) * row->level_diff - the<DTRole>().mLevel);
}

void CacheRefineSoul::onPillRefused(const NotifyEvent& refused) {
    const int pill = whole(refused.data);
    // Since the pill has already been refused, 0 missing levels is told to the player as the limit
    // being reached.
    const int levels = getNeedAdvanceLevel(pill);
    const std::string text = levels > 0 ? "你还需要提升" + std::to_string(levels) + "级才能服用" +
                                              the<DTBag>().getName(pill)
                                        : "已达上限，无法服用";
    the<Tips>().showRoleTips({{text}}, ForgeTip);
}

int CacheRefineSoul::getBaiYaoCountById(int soulId) const {
    return the<CacheBaiYao>().getBaiYaoCountById(soulId);
}

void CacheRefineSoul::client2ServerLearnRefineSoulData(int id) {
    the<GnetMgr>().send(protocolno::FIREMON_LEARN, Value::table({{"id", id}}),
                        callback<&CacheRefineSoul::Server2clientLearnRefineSoulData>(this));
}

void CacheRefineSoul::client2ServerComposeRefineSoulData(int pillId, int count) {
    mRequests.sendAlone(protocolno::FIREMON_COMPOSE,
                        Value::table({{"id", pillId}, {"count", count}}),
                        callback<&CacheRefineSoul::recvCompose>(this));
}

void CacheRefineSoul::recvCompose(const Value& message) {
    const auto code = whole(message["r"]);
    const bool isMade = code == msgno::FIREMON_COMPOSE_SUC;
    // FAILED is an ordinary outcome of brewing and goes on to the event as false; other codes are
    // told to the player and raise no event.
    if (!isMade && code != msgno::FAILED) return tellResult(message);
    the<NotifyMgr>().push(BREWED, isMade);
}

void CacheRefineSoul::client2ServerComposeRefineSoulDataEquip(int equipmentId,
                                                              const ItemPlace& place) {
    mRequests.sendAlone(
        protocolno::FIREMON_COMPOSE_EQ,
        Value::table({{"id", equipmentId}, {"pos", place.where}, {"idx", place.index}}),
        callback<&CacheRefineSoul::recvComposeEquip>(this));
}

void CacheRefineSoul::recvComposeEquip(const Value& message) {
    // Success has the same code as for pills, but here FAILED is told like any other refusal, so
    // FORGED always means success.
    if (whole(message["r"]) != msgno::FIREMON_COMPOSE_SUC) return tellResult(message);
    the<NotifyMgr>().push(FORGED);
}

}  // namespace game
