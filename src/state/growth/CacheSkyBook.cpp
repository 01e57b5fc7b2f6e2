/*
 * Keeps the chapters that the server tells of, and works out and sends the refining of formulas.
 * The full list replaces `mChapters` and an update adds to it through the same `append`. Which
 * formulas are learned and how many souls are held is asked of other caches each time, so no copy
 * here can go stale. Both refining requests share `mRequests` and one answer handler.
 */
#include "src/state/growth/CacheSkyBook.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/growth/CacheBaiYao.h"
#include "src/state/growth/CacheRefineSoul.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void CacheSkyBook::registerMsg() {
    mChapters.clear();
    mRequests.clear();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::MPEN_QUERY_LIST,
             callback<&CacheSkyBook::server2ClientGetMiaoBiDataCallBack>(this));
    line.reg(protocolno::MPEN_UPDATE_LIST,
             callback<&CacheSkyBook::server2ClientAddMiaoBiZhangJieCallBack>(this));
}

void CacheSkyBook::server2ClientGetMiaoBiDataCallBack(const Value& message) {
    mChapters.clear();
    // The map is cleared before the code is checked, so an answer other than success leaves no
    // chapters at all.
    if (whole(message["r"]) == msgno::MPEN_LIST_SUC) append(message["p"]);
}

void CacheSkyBook::server2ClientAddMiaoBiZhangJieCallBack(const Value& message) {
    append(message["p"]);
}

void CacheSkyBook::append(const Value& chapters) {
    for (const auto& [id, stories] : chapters.entries()) {
        // A chapter is created at its first mention, even with no stories, and later stories go
        // behind the ones it has. Nothing is compared, so a story sent twice stands there twice.
        auto& chapter = mChapters[whole(id)];
        for (const auto& [place, story] : stories.entries()) {
            chapter.push_back(whole(story));
        }
    }
}

bool CacheSkyBook::isHaveExistCache(int formulaId) const {
    return std::ranges::count(the<CacheRefineSoul>().getRefineSoulData().forgeData, formulaId) > 0;
}

int CacheSkyBook::getKeLianHuaCount(const FireMonRow& formula) const {
    constexpr int Unlimited = 99;
    const auto times = [](int material, int held, int needed) {
        // Whole division drops what is left over: 7 held and 3 needed give 2. A material of 0 or a
        // need of 0 or less limits nothing, and that test also keeps the division from a zero
        // divisor.
        return material != 0 && needed > 0 ? held / needed : Unlimited;
    };
    const auto timesOfSoul = [&](int soul, int needed) {
        return times(soul, the<CacheBaiYao>().getBaiYaoCountById(soul), needed);
    };
    const int item = formula.materialItem;
    // The scarcest material decides: 2 from the item, 5 from the first soul and 99 from an unused
    // second one give 2. An unused slot also caps the result at 99, even if 500 of the item are
    // held and 1 is needed.
    return std::min({times(item, the<DTBag>().getItemCountByItemID(item), formula.materialItemNum),
                     timesOfSoul(formula.materialSoul1, formula.materialSoul1Num),
                     timesOfSoul(formula.materialSoul2, formula.materialSoul2Num)});
}

void CacheSkyBook::client2ServerLearnLianYaoData(int formulaId) {
    the<CacheRefineSoul>().client2ServerLearnRefineSoulData(formulaId);
}

void CacheSkyBook::client2ServerComposeLianYaoData(int formulaId, int count) {
    mRequests.sendAlone(protocolno::FIREMON_COMPOSE,
                        Value::table({{"id", formulaId}, {"count", count}}),
                        callback<&CacheSkyBook::recvRefined>(this));
}

void CacheSkyBook::client2ServerComposeLianYaoDataEquit(int formulaId, const ItemPlace& place) {
    mRequests.sendAlone(
        protocolno::FIREMON_COMPOSE_EQ,
        Value::table({{"id", formulaId}, {"pos", place.where}, {"idx", place.index}}),
        callback<&CacheSkyBook::recvRefined>(this));
}

void CacheSkyBook::recvRefined(const Value& message) {
    // Success passes without a notice here; the other codes go to `tellResult`.
    if (whole(message["r"]) != msgno::FIREMON_COMPOSE_SUC) tellResult(message);
}

}  // namespace game
