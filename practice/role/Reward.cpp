#include "practice/role/Reward.h"

#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "practice/social/Letters.h"

namespace practice {

namespace {

/// The letter that says the bag was full.
constexpr int NoRoom = 3;

}  // namespace

void give(Session& session, const std::vector<game::ItemCount>& items, const Value& amounts) {
    Belongings belongings(session);
    std::vector<game::ItemCount> left;
    for (const game::ItemCount& item : items) {
        if (!belongings.catalogue.getItem(item.id)) continue;
        // An attempt that fails halfway has taken up room already.
        if (Belongings(belongings).add(item.id, item.count)) {
            belongings.add(item.id, item.count);
        } else {
            left.push_back(item);
        }
    }
    belongings.settle();
    earn(session, amounts);
    if (!left.empty()) sendMail(session, NoRoom, left);
}

}  // namespace practice
