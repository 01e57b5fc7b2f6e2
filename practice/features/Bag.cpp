#include "practice/Features.h"

namespace practice {

namespace {

/// Grid or slot to [item id, count, seconds left, strengthen level, step].
void tellItems(Session& session) {
    session.push(protocolno::PLAYER_GET_EQUIP_DATA, session.kept("worn"),
                 msgno::PLAYER_GET_EQUIP_DATA_SUC);
    session.push(protocolno::BAG_GET_ITEM_LIST, session.kept("bag"), msgno::BAG_GET_ITEM_LIST_SUC);
}

}  // namespace

void addBag(Features& features) {
    features.atLogin(tellItems);
}

}  // namespace practice
