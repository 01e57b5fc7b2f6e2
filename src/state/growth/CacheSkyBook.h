#pragma once

#include <map>
#include <vector>

#include "engine/base/Callback.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

/// The open pager of the hero books, "UIHeroBook".
class HeroBookScreen {
public:
    virtual ~HeroBookScreen() = default;
    virtual void refresh() = 0;
};

/// The chapters of the sky book that the role has found, and the requests of its formulas.
class CacheSkyBook : public engine::Owner {
public:
    void registerMsg();

    /// Chapter to its stories.
    const std::map<int, std::vector<int>>& getMiaoBiData() const { return mChapters; }
    /// The souls and formulas of the book. The server keeps both elsewhere, so they stay empty.
    const std::map<int, int>& getBaiYaoData() const { return mSouls; }
    const std::vector<int>& getLianYaoData() const { return mFormulas; }
    int getBaiYaoCountById(int soulId) const;

    /// What is learned is kept by the refine-soul cache, whoever asked.
    void client2ServerLearnLianYaoData(int formulaId);
    void client2ServerComposeLianYaoData(int formulaId, int count);
    void client2ServerComposeLianYaoDataEquit(int formulaId, const ItemPlace& place);

private:
    void server2ClientGetMiaoBiDataCallBack(const engine::Value& message);
    void server2ClientAddMiaoBiZhangJieCallBack(const engine::Value& message);
    void recvCompose(const engine::Value& message);
    void recvComposeEquip(const engine::Value& message) { recvCompose(message); }
    void append(const engine::Value& chapters);

    std::map<int, std::vector<int>> mChapters;
    const std::map<int, int> mSouls;
    const std::vector<int> mFormulas;
};

}  // namespace game
