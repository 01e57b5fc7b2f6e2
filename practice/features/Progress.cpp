/*
 * Tells the client at login how far the role has come, and keeps what the client reports later
 * about menu buttons and the guide. Both reports are written into the kept tables that the next
 * login sends back.
 */
#include "practice/Features.h"

namespace practice {

namespace {

constexpr int EliteCopiesADay = 3;
constexpr int TeamCopiesADay = 3;
/// A guide condition is reported when it begins and when it is over.
constexpr int GuideFinished = 1;

/// How far the role has come: copies, towns, menu buttons and the guide for new players.
void tellProgress(Session& session) {
    session.push(protocolno::SCENE_STATISTICS_UPDATE,
                 Value::table({{"scene_type_one", session.kept("copies")}}));
    session.push(
        protocolno::CHANGE_SCENE_EXTRA_DATA,
        Value::table({{"cream_left_times", EliteCopiesADay}, {"team_left_times", TeamCopiesADay}}));
    session.push(protocolno::WORLD_MAP_UPDATE, session.kept("towns"));
    session.push(protocolno::PLAYER_GET_OPEN_ICON, session.kept("icons"));
    const Value guide = session.kept("guide");
    session.push(
        protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR,
        Value::table({{"guide_list", guide["finished"]}, {"cur_guide", guide["current"]}}));
}

void keepIcon(Session& session, const Request& request) {
    const std::string icon = request.payload["icon_name"].text();
    // The name is both key and value, so reporting a button again adds no second entry. An empty
    // name is not kept, though the answer is success.
    if (!icon.empty()) session.keep("icons", session.kept("icons").set(icon, icon));
    session.reply(request, msgno::SUCCESS);
}

void keepGuide(Session& session, const Request& request) {
    const std::int64_t id = request.payload["guide_id"].whole();
    Value guide = session.kept("guide");
    // Finished guides gather in a set keyed by id, so repeats do no harm. Any other type makes the
    // id the current guide, replacing the one before. Finishing a guide leaves `current` as it is.
    if (request.payload["guide_type"].whole() == GuideFinished) {
        guide.at("finished").set(id, id);
    } else {
        guide.set("current", id);
    }
    session.keep("guide", guide);
    session.reply(request, msgno::SUCCESS);
}

}  // namespace

void addProgress(Features& features) {
    features.atLogin(tellProgress);
    features.inGame(protocolno::PLAYER_SET_OPEN_ICON, keepIcon);
    features.inGame(protocolno::PLAYER_SET_NEWBIE_GUIDE_INFOR, keepGuide);
}

}  // namespace practice
