/*
 * Keeps the story levels that the role has passed, each with its stars, and answers from them and
 * the tables what may be entered. registerMsg empties the map and subscribes the handlers; after
 * that recvData merges the server's pushes into mStars and raises PASSED. A key in mStars is
 * itself the mark of a passed level, even with 0 stars. isOpen and getDoorDataByFubenID first go
 * from the level to its chapter and then judge by the chapter.
 */
#include "src/state/copies/CacheFuben.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void CacheFuben::registerMsg() {
    init();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::SCENE_STATISTICS_UPDATE, callback<&CacheFuben::recvData>(this));
    for (const int entry :
         {protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, protocolno::MAZE_LOGIN_IN_LEV}) {
        line.reg(entry, callback<&CacheFuben::tellWhyNot>(this));
    }
}

void CacheFuben::tellWhyNot(const Value& answer) {
    // On the way into a fight it is about a second tap.
    const auto* scene = follower<RunningScene>();
    // A refusal that arrives without a running scene, or in one typed below SCENE_TYPE_TOWN, is
    // dropped without a word.
    if (scene != nullptr && scene->getSceneType() >= SCENE_TYPE_TOWN) tellRefusal(answer);
}

void CacheFuben::recvData(const Value& message) {
    if (!isPushGood(message, "CacheFuben请求失败")) return;
    const Value& levels = message["p"]["scene_type_one"];
    if (!levels.isTable()) return;
    for (const auto& [level, record] : levels.entries()) {
        // Overwrites the stars of a level that is named again and leaves the other levels as they
        // were.
        mStars[whole(level)] = whole(record[2]);
    }
    the<NotifyMgr>().push(PASSED);
}

std::vector<int> CacheFuben::getPassedFubenIdTable() const {
    std::vector<int> passed;
    for (const auto& [level, stars] : mStars) passed.push_back(level);
    return passed;
}

int CacheFuben::getFubenStar(int levelId) const {
    const auto found = mStars.find(levelId);
    return found == mStars.end() ? 0 : found->second;
}

bool CacheFuben::isOpen(int levelId) const {
    const Tables& tables = the<Tables>();
    const GamelevelRow* level = tables.TB_gamelevel.find(levelId);
    const GamecharpterRow* chapter =
        level ? tables.TB_gamecharpter.find(level->belongChapterId) : nullptr;
    if (chapter == nullptr) return false;
    // One level that fits is enough for the whole chapter: a role of level 12 gets true if one
    // level needs 10 and has precondition 0, even when the level asked about needs 15.
    return std::ranges::any_of(chapter->charpterLevelID, [&](int id) {
        const GamelevelRow* row = tables.TB_gamelevel.find(id);
        return row != nullptr && the<DTRole>().mLevel >= row->needRoleLevel &&
               (row->precondition == 0 || isPassedFuBen(row->precondition));
    });
}

const DoorRow* CacheFuben::getDoorDataByFubenID(int levelId) const {
    if (const GamelevelRow* level = the<Tables>().TB_gamelevel.find(levelId)) {
        // The first door in table order that lists the chapter wins.
        for (const DoorRow& door : the<Tables>().TB_door) {
            if (std::ranges::find(door.charpterList, level->belongChapterId) !=
                door.charpterList.end()) {
                return &door;
            }
        }
    }
    engine::log::debug("门配置表中没有找到对应副本！！！请检查door配置表 " +
                       std::to_string(levelId));
    return nullptr;
}

}  // namespace game
