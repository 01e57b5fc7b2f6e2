#pragma once

#include <map>
#include <vector>

#include "engine/base/Callback.h"
#include "src/net/Requests.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

struct FireMonRow;

/// The chapters of the sky book that the role has found, and the requests of its formulas.
class CacheSkyBook : public engine::Owner {
public:
    void registerMsg();

    /// Chapter to its stories.
    const std::map<int, std::vector<int>>& getMiaoBiData() const { return mChapters; }
    /// Whether that formula is learned.
    bool isHaveExistCache(int formulaId) const;
    /// How often the bag and the role's souls suffice for it; 99 where nothing limits that.
    int getKeLianHuaCount(const FireMonRow& formula) const;

    /// What is learned is kept by the refine-soul cache, whoever asked.
    void client2ServerLearnLianYaoData(int formulaId);
    /// Neither is sent while the last of its kind is unanswered.
    void client2ServerComposeLianYaoData(int formulaId, int count);
    void client2ServerComposeLianYaoDataEquit(int formulaId, const ItemPlace& place);
    /// Whether either of the two is unanswered.
    bool isWaiting() const { return mRequests.isWaiting(); }

private:
    void server2ClientGetMiaoBiDataCallBack(const engine::Value& message);
    void server2ClientAddMiaoBiZhangJieCallBack(const engine::Value& message);
    void append(const engine::Value& chapters);
    /// What was made comes with the bag.
    void recvRefined(const engine::Value& message);

    std::map<int, std::vector<int>> mChapters;
    Requests mRequests;
};

}  // namespace game
