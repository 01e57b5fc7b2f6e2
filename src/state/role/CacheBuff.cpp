/*
 * Keeps a table of buffs for each player, fed by two server messages and aged by a timer. A change
 * message writes into the table and hands the same buffs to the running scene, if there is one; a
 * removal takes them out of both. The timer starts with the first change, and each tick lowers the
 * times and then pushes COUNTED.
 */
#include "src/state/role/CacheBuff.h"

#include <algorithm>

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void CacheBuff::registerMsg() {
    auto& line = the<GnetMgr>();
    line.reg(protocolno::BUFF_CHANGE_INFOR, callback<&CacheBuff::change>(this));
    line.reg(protocolno::BUFF_REMOVE_INFOR, callback<&CacheBuff::remove>(this));
}

void CacheBuff::clean() {
    mBuffs.clear();
    mCountdown.stop();
}

void CacheBuff::change(const Value& message) {
    for (const auto& [playerId, changes] : message["p"].entries()) {
        std::vector<ServerBuff> buffs;
        for (const auto& [id, values] : changes.entries()) {
            buffs.push_back({.id = whole(id),
                             .time = values["time"].number(),
                             .count = whole(values["count"])});
            // A buff id that is already held is overwritten, so its time and count are replaced
            // and not added up.
            mBuffs[playerId.whole()][buffs.back().id] = buffs.back();
        }
        auto* scene = follower<RunningScene>();
        if (scene != nullptr && !buffs.empty()) scene->addBuffs(playerId.whole(), buffs);
    }
    if (!mCountdown.isRunning()) mCountdown.start([this](double) { countDown(); }, 1);
}

void CacheBuff::remove(const Value& message) {
    for (const auto& [playerId, list] : message["p"].entries()) {
        std::vector<int> ids;
        for (const auto& [place, id] : list.entries()) ids.push_back(whole(id));
        const auto held = mBuffs.find(playerId.whole());
        // Looked up with find, since indexing would leave an empty entry for a player without
        // buffs.
        if (held != mBuffs.end()) {
            for (const int id : ids) held->second.erase(id);
        }
        if (auto* scene = follower<RunningScene>()) scene->removeBuffs(playerId.whole(), ids);
    }
}

void CacheBuff::countDown() {
    for (auto& [playerId, buffs] : mBuffs) {
        // Held at 0, so 0.4 becomes 0 and not -0.6; the entry itself stays until remove() or
        // clean() takes it.
        for (auto& [id, buff] : buffs) buff.time = std::max(buff.time - 1, 0.0);
    }
    the<NotifyMgr>().push(COUNTED);
}

std::vector<ServerBuff> CacheBuff::getBuffsByPlayerId(std::int64_t playerId) const {
    std::vector<ServerBuff> list;
    const auto held = mBuffs.find(playerId);
    if (held == mBuffs.end()) return list;
    for (const auto& [id, buff] : held->second) list.push_back(buff);
    return list;
}

}  // namespace game
