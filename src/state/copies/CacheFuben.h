#pragma once

#include <map>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/tables/Tables.h"

namespace game {

/// Which levels of the story the role has passed, and how well.
class CacheFuben : public engine::Owner {
public:
    /// The event after the server has told of levels that were passed.
    static constexpr const char* PASSED = "onLevelsPassed";

    void registerMsg();
    void init() { mStars.clear(); }
    void cleanData() { init(); }

    std::vector<int> getPassedFubenIdTable() const;
    bool isPassedFuBen(int levelId) const { return mStars.contains(levelId); }
    /// 0 to 3.
    int getFubenStar(int levelId) const;
    /// Whether the role may enter any level of the chapter that this level belongs to.
    bool isOpen(int levelId) const;
    /// The town's door to that chapter, or nothing.
    const DoorRow* getDoorDataByFubenID(int levelId) const;

private:
    void recvData(const engine::Value& message);
    /// The answer to asking for a fight is its scene; a server may also say why there is none.
    void tellWhyNot(const engine::Value& answer);

    std::map<int, int> mStars;
};

}  // namespace game
