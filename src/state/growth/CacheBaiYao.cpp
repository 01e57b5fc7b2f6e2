/*
 * Counts the souls that the role holds and knows whether collecting is open. registerMsg resets
 * both; the list answer then replaces the counts, while later updates are laid over them and raise
 * STRENGTH_CHANGED.
 */
#include "src/state/growth/CacheBaiYao.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void CacheBaiYao::registerMsg() {
    mSouls.clear();
    mIsOpen = false;
    auto& line = the<GnetMgr>();
    line.reg(protocolno::SOUL_OPEN_FUN, callback<&CacheBaiYao::enableBaiYaoSys>(this));
    line.reg(protocolno::SOUL_QUERY_LIST,
             callback<&CacheBaiYao::server2ClientGetBaiYaoDataCallBack>(this));
    line.reg(protocolno::SOUL_UPDATE_LIST,
             callback<&CacheBaiYao::server2ClientUpdataBaiYaoData>(this));
}

int CacheBaiYao::getBaiYaoCountById(int soulId) const {
    const auto found = mSouls.find(soulId);
    return found == mSouls.end() ? 0 : found->second;
}

void CacheBaiYao::enableBaiYaoSys(const Value&) {
    mIsOpen = true;
}

void CacheBaiYao::server2ClientGetBaiYaoDataCallBack(const Value& message) {
    // Cleared ahead of the result check, so after a failed answer the counts are empty while
    // mIsOpen keeps its value.
    mSouls.clear();
    if (whole(message["r"]) != msgno::SOUL_LIST_SUC) return;
    mIsOpen = message["p"]["open"].flag();
    take(message["p"]["data"]);
}

void CacheBaiYao::server2ClientUpdataBaiYaoData(const Value& message) {
    take(message["p"]["data"]);
    the<NotifyMgr>().push(DTRole::STRENGTH_CHANGED);
}

void CacheBaiYao::take(const Value& souls) {
    for (const auto& [id, count] : souls.entries()) {
        // The number is the new total and not a gain: 3 held and 5 sent makes 5. Souls that are
        // not named keep their count.
        mSouls[whole(id)] = whole(count);
    }
}

}  // namespace game
