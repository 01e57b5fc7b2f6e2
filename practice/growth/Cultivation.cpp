#include "practice/server/Features.h"

namespace practice {

namespace {

/// Forge drugs, pen chapters, souls and hero books.
void tellCultivation(Session& session) {
    const Value forge = session.kept("forge");
    session.push(
        protocolno::FIREMON_QUERY_LIST,
        Value::table(
            {{"data", Value::table({{"equip", forge["recipes"]}, {"drug", forge["drugs"]}})}}),
        msgno::FIREMON_LIST_SUC);
    session.push(protocolno::MPEN_QUERY_LIST, session.kept("pen"), msgno::MPEN_LIST_SUC);
    const Value souls = session.kept("souls");
    session.push(protocolno::SOUL_QUERY_LIST,
                 Value::table({{"open", souls["open"].whole()}, {"data", souls["owned"]}}),
                 msgno::SOUL_LIST_SUC);
    session.push(protocolno::TPROMOTE_QUERY_LIST, session.kept("books"));
}

}  // namespace

void addCultivation(Features& features) {
    features.atLogin(tellCultivation);
}

}  // namespace practice
