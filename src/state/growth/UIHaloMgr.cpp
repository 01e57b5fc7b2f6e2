/*
 * Holds the halo as the server last pushed it, and sends the requests to train it and to show or
 * hide a look. Each push replaces `haloData` whole before `UPDATED` goes out, so listeners can
 * read the new state. The answer handlers leave `haloData` alone.
 */
#include "src/state/growth/UIHaloMgr.h"

#include <algorithm>

#include "src/base/NotifyMgr.h"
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

void UIHaloMgr::registerMsg() {
    haloData = {};
    mRequests.clear();
    the<GnetMgr>().reg(protocolno::HALO_UPDATE, callback<&UIHaloMgr::updateHaloData>(this));
}

std::vector<const HaloRow*> UIHaloMgr::getVisibleHalos() {
    std::vector<const HaloRow*> halos;
    for (const HaloRow& row : the<Tables>().TB_halo) {
        if (row.has_halo) halos.push_back(&row);
    }
    // The pair compares the step first and the level only within it, so step 1 level 9 comes
    // before step 2 level 1. The pointers lead into the table itself, nothing is copied.
    std::ranges::sort(halos, {}, [](const HaloRow* row) { return std::pair(row->step, row->lev); });
    return halos;
}

void UIHaloMgr::updateHaloData(const Value& message) {
    haloData = HaloData::of(message["p"]);
    the<NotifyMgr>().push(UPDATED, message);
}

void UIHaloMgr::sendUpLevel() {
    mRequests.sendAlone(protocolno::HALO_UP, {}, callback<&UIHaloMgr::recvHaloUP>(this));
}

void UIHaloMgr::recvHaloUP(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    const std::int64_t times = message["p"]["times"].whole();
    const TipLine gained{std::to_string(message["p"]["exp"].whole()), colors::Green};
    // With 3 times and 60 experience the notice names both numbers; at 1 or less the multiplier is
    // left out.
    if (times > 1) {
        the<Tips>().showRoleTips({{std::to_string(times), colors::Green},
                                  {"倍暴击，恭喜获得", colors::Gold},
                                  gained,
                                  {"斗气经验", colors::Gold}});
    } else {
        the<Tips>().showRoleTips({{"恭喜获得"}, gained, {"斗气经验"}});
    }
}

void UIHaloMgr::sendUseHalo(int haloId, bool show) {
    const Value wish = Value::table({{"halo_id", haloId}, {"show", show ? 1 : 0}});
    mRequests.sendAlone(protocolno::HALO_USE_HALO, wish, callback<&UIHaloMgr::recvUseHalo>(this));
}

void UIHaloMgr::recvUseHalo(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    // The notice follows the state in the answer, not the wish that was sent.
    const bool isShown = message["p"]["show"].whole() == 1;
    the<Tips>().showRoleTips({{isShown ? "显示成功" : "取消显示成功", colors::Red}});
}

}  // namespace game
