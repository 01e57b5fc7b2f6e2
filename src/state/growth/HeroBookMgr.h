#pragma once

#include "engine/base/Callback.h"
#include "src/net/Requests.h"
#include "src/rules/growth/GrowthRecords.h"

namespace game {

/// The hero books that the role has activated, and how far each is trained. `AttributeSources`
/// turns experience into a level and finds its row.
class HeroBookMgr : public engine::Owner {
public:
    /// One of them, or the server has told them all.
    static constexpr const char* ACTIVATED = "onHeroBookActiveTpromote";
    /// With {tid, addExp, crit}.
    static constexpr const char* TRAINED = "onHeroBookTpromoteUp";

    HeroBookExp expList;

    void registerMsg();

    void sendActiveTpromote(int bookId);
    void sendTpromoteUp(int bookId);

private:
    void tpromoteQueryList(const engine::Value& message);
    void recvActiveTpromote(const engine::Value& message);
    void recvTpromoteUp(const engine::Value& message);

    Requests mRequests;
};

}  // namespace game
