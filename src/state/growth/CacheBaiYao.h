#pragma once

#include <map>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// The souls that the role has collected. They are spent on recipes and add nothing to its
/// attributes.
class CacheBaiYao : public engine::Owner {
public:
    void registerMsg();

    /// Soul to how many.
    const std::map<int, int>& getBaiYaoData() const { return mSouls; }
    int getBaiYaoCountById(int soulId) const;
    /// Whether the role has got as far as collecting souls.
    bool isOpen() const { return mIsOpen; }

private:
    void enableBaiYaoSys(const engine::Value& message);
    void server2ClientGetBaiYaoDataCallBack(const engine::Value& message);
    void server2ClientUpdataBaiYaoData(const engine::Value& message);
    void take(const engine::Value& souls);

    std::map<int, int> mSouls;
    bool mIsOpen = false;
};

}  // namespace game
