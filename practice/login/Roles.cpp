/*
 * Lets an account list, create, remove and enter its roles, and shows a role in the game what
 * another player wears and knows. The account's requests come before there is a role, so they work
 * on the session and pass through onceAdmitted(), which turns away whoever has not come through
 * the login queue. Players stand in the world by id, each with the name of its account, and that
 * name decides what a session may list, remove or use. use() makes the Role on which the handlers
 * in the game then work.
 */
#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/text/Utf8.h"
#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "practice/role/Growth.h"
#include "practice/role/Heroes.h"
#include "practice/role/Sheets.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/base/StringHelpers.h"

namespace practice {

namespace {

// The fourth role can still be created, the fifth is refused.
constexpr std::size_t MostRoles = 4;
constexpr std::size_t LongestName = 20;
/// In the whole world, which is written as one file.
constexpr std::size_t MostPlayers = 5000;

// Ids come from the client, so whatever removes or enters a role asks this first. An admitted
// session has an account name that is not empty, as login() demands one.
bool owns(Session& session, std::int64_t id) {
    return session.server().world().players()[id]["account"].text() == session.account;
}

/// Every answer about the account's roles is the whole list.
Value roleList(Session& session) {
    Server& server = session.server();
    Value roles = Value::list({});
    // The world keeps no list of roles by account, so this goes through all its players, and
    // create() and remove() do so too by calling it.
    for (const auto& [id, player] : server.world().players().entries()) {
        if (player["account"].text() != session.account) continue;
        const Value& basic = player["basic"];
        roles.append(Value::table({{"playerid", id.whole()},
                                   {"name", basic["name"]},
                                   {"profession", basic["profession"]},
                                   {"lv", levelOf(server.tables(), player)}}));
    }
    // This is the role that was created or entered last, or 0 once that one has been removed.
    const Value& last = server.world().accounts()[session.account]["lastRole"];
    return Value::table({{"listrole", roles}, {"player_id", last.whole()}});
}

void list(Session& session, const Request& request) {
    request.reply(msgno::SUCCESS, roleList(session));
}

void create(Session& session, const Request& request) {
    const std::string name = request.payload["name"].text();
    const int profession = whole(request.payload["profession"]);
    Server& server = session.server();
    // The length is counted in characters and not in bytes: twenty Chinese ones pass, though they
    // take 60 bytes in UTF-8. Then the name must be free among players and residents alike, where
    // 0 means that nobody has it. Only what is wrong beyond that gets the general failure.
    if (name.empty() || engine::decodeUtf8(name).size() > LongestName) {
        request.reply(msgno::ACCOUNT_ROLS_CREATE_NAME_LEN);
    } else if (server.world().playerNamed(name) != 0 ||
               server.shared<Residents>().named(name) != 0) {
        request.reply(msgno::ACCOUNT_ROLS_CREATE_NAME_USED);
    } else if (!game::isLegible(name) || profession < 1 || profession > Professions ||
               roleList(session)["listrole"].length() >= MostRoles ||
               server.world().players().size() >= MostPlayers) {
        request.reply(msgno::ACCOUNT_ROLS_CREATE_FAIL);
    } else {
        const std::int64_t id = addNewcomer(server, {session.account, name, profession});
        server.world().account(session.account).set("lastRole", id);
        request.reply(msgno::SUCCESS);
    }
}

void remove(Session& session, const Request& request) {
    const std::int64_t id = request.payload["playerid"].whole();
    // The role that this session is playing can't be removed, as its Role still works on the
    // record.
    if (!owns(session, id) || (session.role && session.role->id == id)) {
        return request.reply(msgno::FAILED);
    }
    Server& server = session.server();
    // The guild lets go of the player while the record still stands, so that no guild goes on
    // naming somebody who is gone.
    server.shared<Guilds>().release(id);
    server.world().removePlayer(id);
    Value& account = server.world().account(session.account);
    // Otherwise roleList() below would name a role that no longer exists as the last one played.
    if (account["lastRole"].whole() == id) account.set("lastRole", 0);
    request.reply(msgno::SUCCESS, roleList(session));
}

/// The answer comes first: by it the client knows which player is its own.
void use(Session& session, const Request& request) {
    const std::int64_t id = request.payload["playerid"].whole();
    if (!owns(session, id)) {
        return request.reply(msgno::FAILED);
    }
    Server& server = session.server();
    // A session may change its role without a new login. The former one has to part now, since the
    // assignment below destroys it.
    if (session.role) server.features().part(*session.role);
    session.role = std::make_unique<Role>(server, id, &session);
    server.world().account(session.account).set("lastRole", id);
    const Value name = session.role->record()["basic"]["name"];
    request.reply(msgno::SUCCESS, Value::table({{"playerid", id}, {"name", name}}));
    server.features().greet(*session.role);
}

// The handler is a template argument, so each use gives a plain function of the form that
// features.on() takes, with the admission checked at each request.
template <Features::EarlyAnswer Answer>
void onceAdmitted(Session& session, const Request& request) {
    if (session.isAdmitted) {
        Answer(session, request);
    } else {
        request.reply(msgno::AUTH_NOT_LOGIN);
    }
}

void showOther(Role& role, const Request& request) {
    const Value other = recordOf(role.server(), request.payload[1].whole());
    if (!other.isTable()) {
        return request.reply(msgno::PLAYER_OBJ_ERR);
    }
    std::vector<int> skills = skillRowsOf(role.tables(), other);
    // Only passive skills are shown to others. An id without a row in the table is dropped as
    // well, since its type can't be known.
    std::erase_if(skills, [&](int id) {
        const game::SkillLevRow* row = role.tables().TB_skill_lev.find(id);
        return row == nullptr || row->skill_type != game::SkillLevRow::Skill_typeIs::passive;
    });
    const Value standing = role.server().shared<Guilds>().standingOf(request.payload[1].whole());
    Value player = other["basic"];
    // The guild's id and name are taken from the register at this moment and laid over the basic
    // values.
    player.set("guildID", standing["guild_id"]).set("mGuildName", standing["guild_name"]);
    request.reply(msgno::PLAYER_GET_OTHER_INFOR,
                  Value::table({{"player", player},
                                {"equip_data", other["worn"]},
                                {"passive_data",
                                 Value::list(std::vector<Value>(skills.begin(), skills.end()))},
                                {"tbook_exp", other["books"]},
                                {"halo_data", other["halo"]},
                                {"mount_data", other["mount"]},
                                {"equip_up_data", other["basic"]["equip_up_data"]}}));
}

void tellBasics(Role& role) {
    role.push(protocolno::PLAYER_UPDATE_BASIC, role.record()["basic"]);
}

}  // namespace

void addRoles(Features& features) {
    features.on(protocolno::ACCOUNT_ROLES_GET, onceAdmitted<list>);
    features.on(protocolno::ACCOUNT_ROLES_CREATE, onceAdmitted<create>);
    features.on(protocolno::ACCOUNT_ROLES_DEL, onceAdmitted<remove>);
    features.on(protocolno::ACCOUNT_ROLES_USE, onceAdmitted<use>);
    features.inGame(protocolno::PLAYER_GET_OTHER_INFOR, showOther);
    features.atLogin(tellBasics);
}

}  // namespace practice
