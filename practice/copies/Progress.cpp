#include <algorithm>

#include "practice/copies/Story.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// A guide condition is reported when it begins and when it is over.
constexpr int GuideFinished = 1;

/// One that an older version has opened earlier waits for its level again.
Value openIcons(Role& role) {
    Value icons = role.kept("icons");
    for (const game::MainMenuRow& row : role.tables().TB_mainMenu) {
        if (row.openLevel.value_or(0) > role.level()) icons.set(row.buttonIcon, {});
    }
    return icons;
}

/// How far the role has come: copies, menu buttons and the guide for new players.
void tellProgress(Role& role) {
    role.push(protocolno::SCENE_STATISTICS_UPDATE,
              Value::table({{"scene_type_one", role.kept("copies")}}));
    role.push(protocolno::PLAYER_GET_OPEN_ICON, openIcons(role));
    const Value guide = role.kept("guide");
    role.push(protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR,
              Value::table({{"guide_list", guide["finished"]}, {"cur_guide", guide["current"]}}));
}

void keepIcon(Role& role, const Request& request) {
    const std::string icon = request.payload["icon_name"].text();
    bool isKnown = false;
    for (const game::MainMenuRow& row : role.tables().TB_mainMenu) {
        isKnown = isKnown || row.buttonIcon == icon;
    }
    if (!isKnown) return request.reply(msgno::FAILED);
    role.keep("icons", role.kept("icons").set(icon, icon));
    request.reply(msgno::SUCCESS);
}

void keepGuide(Role& role, const Request& request) {
    const int id = whole(request.payload["guide_id"]);
    if (role.tables().TB_newGuideCondition.find(id) == nullptr) {
        return request.reply(msgno::FAILED);
    }
    Value guide = role.kept("guide");
    if (request.payload["guide_type"].whole() == GuideFinished) {
        guide.at("finished").set(id, id);
    } else {
        guide.set("current", id);
    }
    role.keep("guide", guide);
    request.reply(msgno::SUCCESS);
}

/// Whether a main quest has yet to lead the role there.
bool isStillToCome(Role& role, int copy) {
    const Value done = role.kept("questLog")["done"];
    return std::ranges::any_of(role.tables().TB_plotQuest.byId(), [&](const auto* quest) {
        return quest->questType == game::PlotQuestRow::QuestTypeIs::main && quest->follow == copy &&
               !done.has(quest->refid);
    });
}

/// The copies up to his next quest are cleared, most without a scratch; the guide is behind him,
/// and the buttons that his level and his quests open are open.
void advanceSoFar(Role& role) {
    const game::Tables& tables = role.tables();
    const int level = role.level();
    Value copies = Value::table();
    for (const game::GamelevelRow& row : tables.TB_gamelevel) {
        const bool isBehindHim = row.needRoleLevel < level || isFirstFight(row);
        if (!isBehindHim || isStillToCome(role, row.fubenID)) continue;
        copies.set(row.fubenID, Value::list({1, row.fubenID % 4 == 0 ? MostStars - 1 : MostStars}));
    }
    role.keep("copies", copies);

    Value guide = Value::table();
    for (const auto& row : tables.TB_newGuideCondition) guide.at("finished").set(row.id, row.id);
    role.keep("guide", guide);

    const Value done = role.kept("questLog")["done"];
    Value icons = Value::table();
    for (const game::MainMenuRow& row : tables.TB_mainMenu) {
        const std::optional<int> quest = row.finishQuestId ? row.finishQuestId : row.acceptQuestId;
        const bool isOpen = quest ? done.has(*quest) : row.openLevel.value_or(0) <= level;
        if (isOpen) icons.set(row.buttonIcon, row.buttonIcon);
    }
    role.keep("icons", icons);
}

}  // namespace

void addProgress(Features& features) {
    features.atLogin(tellProgress);
    features.atOutfit(advanceSoFar);
    features.inGame(protocolno::PLAYER_SET_OPEN_ICON, keepIcon);
    features.inGame(protocolno::PLAYER_SET_NEWBIE_GUIDE_INFOR, keepGuide);
}

}  // namespace practice
