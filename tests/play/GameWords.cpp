/*
 * Turns single lines of a player script into deeds on the practice server, the game's clock and
 * its screens. Each command is handed the rest of its line, reads it as a name, JSON or plain
 * numbers, and gives back an empty text or what went wrong. Deeds on roles go through `toPlayers`.
 * What the server receives is gathered in `mSent` from construction on, and the two expect
 * commands search it and take out what they find. Before a script runs, `readOut` can fill in its
 * table places.
 */
#include "tests/play/GameWords.h"

#include <algorithm>
#include <regex>
#include <sstream>

#include "engine/data/Json.h"
#include "practice/bag/Belongings.h"
#include "practice/server/Server.h"
#include "src/base/Screens.h"
#include "src/base/config.h"
#include "src/tables/Form.h"
#include "src/tables/Tables.h"
#include "src/world/story/PlotMgr.h"

using engine::Value;
using practice::Role;
using practice::Server;

namespace {

/// A name and what follows it as JSON; none when that can't be read.
struct NameAndData {
    // Splits at the first blank, so "money 0" gives the name "money" and the number 0. A name
    // alone is no failure: `data` then holds an empty Value, while nullopt stands for JSON that
    // can't be read. Callers that need a value must check for both.
    explicit NameAndData(const std::string& words) {
        const auto blank = words.find(' ');
        name = words.substr(0, blank);
        data = blank == std::string::npos ? Value() : engine::readJson(words.substr(blank));
    }
    std::string name;
    std::optional<Value> data;
};

/// The numbers and texts of a field, in their order.
class Parts : public game::References {
public:
    void number(const game::Field&, std::int64_t number) override {
        all.push_back(std::to_string(number));
    }
    // A string_view turns into a string only explicitly, which `emplace_back` does and `push_back`
    // would not.
    void text(const game::Field&, std::string_view text) override { all.emplace_back(text); }
    // `std::to_string` would write six decimals, 0.5 as "0.500000", and that would then stand in
    // the script.
    void amount(const game::Field&, double amount) override {
        all.push_back(engine::numberText(amount));
    }

    std::vector<std::string> all;
};

// The lookup goes from number to name, so the way back tries each number from 0 to 9999 and takes
// the first that fits.
std::optional<int> messageNamed(const std::string& name) {
    constexpr int Highest = 9999;
    for (int number = 0; number <= Highest; ++number) {
        if (game::protocolno::nameOf(number) == name) return number;
    }
    return std::nullopt;
}

// Compares only what `wanted` names, at every depth: {"id": 3} is met by {"id": 3, "count": 1},
// but not the other way round. An empty table or nothing at all is met by whatever was sent.
bool hasAllOf(const Value& sent, const Value& wanted) {
    if (!wanted.isTable()) return wanted.isNothing() || sent == wanted;
    return std::ranges::all_of(wanted.entries(), [&sent](const Value::Entry& entry) {
        return hasAllOf(sent[entry.first], entry.second);
    });
}

std::string openByType(const std::string& rest) {
    const NameAndData screen(rest);
    if (!screen.data) return "its arguments are no JSON";
    return engine::the<game::Screens>().openByType(screen.name, *screen.data)
               ? ""
               : "there is no screen of that type";
}

}  // namespace

GameWords::GameWords(Server& server, engine::ManualClock& clock) : mServer(server), mClock(clock) {
    // The listener holds `this`, so the object must stay at its address for as long as the server
    // may call it.
    server.overhear([this](const practice::Request& request) {
        mSent.push_back({request.message, request.payload});
    });
}

GameWords::~GameWords() {
    // Takes the listener away before the members go, as the server can outlive this object. The
    // server must still exist here, so destroy this object first.
    mServer.overhear({});
}

void GameWords::leaveOutStory() {
    engine::the<game::PlotMgr>().isEnabled = false;
    engine::the<game::Config>().CONFIG_SKIP_NEWGUIDE = true;
}

GameWords::Commands GameWords::screenCommands() {
    const auto showCutScenes = [](const std::string&) {
        engine::the<game::PlotMgr>().isEnabled = true;
        return std::string();
    };
    const auto showGuide = [](const std::string&) {
        engine::the<game::Config>().CONFIG_SKIP_NEWGUIDE = false;
        return std::string();
    };
    return {{"open", openByType}, {"with cut-scenes", showCutScenes}, {"with guide", showGuide}};
}

std::string GameWords::readOut(const std::string& script, const game::Tables& tables) {
    // The groups are table, row, field and, if given, the number of a part. Braces of another
    // shape don't match and stay in the script as they are.
    static const std::regex Place(R"(\{(TB_\w+) (\S+) (\w+)(?: (\d+))?\})");
    std::string told;
    std::string rest = script;
    // `place` points into `rest`, so it may not be read once `rest` has taken the suffix; the next
    // search fills it anew. Values put in are not searched again, as only the suffix is.
    for (std::smatch place; std::regex_search(rest, place, Place); rest = place.suffix()) {
        const game::AnyTable& table = tables.related(place.str(1));
        const void* const row = table.rowWritten(place.str(2));
        const game::Field* const field = table.form().find(place.str(3));
        if (row == nullptr || field == nullptr)
            throw std::out_of_range("no table has " + place.str());
        Parts parts;
        field->visit(row, *field, parts);
        // Parts count from 1 in the script and from 0 in the vector: a 2 reads `all.at(1)`. A
        // number beyond the last part, or 0, makes `at` throw out_of_range, like an unknown row or
        // field above.
        const int part = place[4].matched ? std::stoi(place[4]) : 1;
        told += place.prefix().str() + parts.all.at(part - 1);
    }
    return told + rest;
}

// The commands are bound to this object and may not be called after it has gone.
GameWords::Commands GameWords::commands() {
    Commands commands = {
        {"server", std::bind_front(&GameWords::order, this)},
        {"server answers", std::bind_front(&GameWords::answer, this)},
        {"server holds", std::bind_front(&GameWords::hold, this)},
        {"server time", std::bind_front(&GameWords::setTime, this)},
        {"server pushes", std::bind_front(&GameWords::push, this)},
        {"server gives", std::bind_front(&GameWords::give, this)},
        {"server sets", std::bind_front(&GameWords::set, this)},
        {"with first-fights",
         [this](const std::string&) {
             mServer.setFirstFights(true);
             return std::string();
         }},
        {"with strollers",
         [this](const std::string&) {
             mServer.setStrollers(true);
             return std::string();
         }},
        {"expect sent", [this](const std::string& rest) { return expectSent(rest, true); }},
        {"expect unsent", [this](const std::string& rest) { return expectSent(rest, false); }}};
    // `merge` keeps an entry that is already there, so on a clash of names the one from the list
    // above would win.
    commands.merge(screenCommands());
    return commands;
}

std::string GameWords::order(const std::string& rest) {
    static const std::map<std::string, Server::Mood> Moods = {{"good", Server::Mood::Good},
                                                              {"slow", Server::Mood::Slow},
                                                              {"silent", Server::Mood::Silent},
                                                              {"wrong", Server::Mood::Wrong},
                                                              {"gone", Server::Mood::Gone}};
    // The whole rest has to be the word; "slow 2" is no order.
    if (const auto mood = Moods.find(rest); mood != Moods.end()) {
        mServer.setMood(mood->second);
    } else if (rest == "cuts") {
        mServer.between([this] {
            for (const auto& session : mServer.sessions()) session->line().end();
        });
    } else {
        return "the server knows no such order";
    }
    return {};
}

std::string GameWords::answer(const std::string& rest) {
    const NameAndData words(rest);
    const auto message = messageNamed(words.name);
    // A missing number fails here too, since an empty Value is not a number.
    if (!message || !words.data || !words.data->isNumber()) {
        return "write it like \"server answers AUTH_LOGIN 2\"";
    }
    mServer.refuse(*message, game::whole(*words.data));
    return {};
}

std::string GameWords::hold(const std::string& rest) {
    const NameAndData words(rest);
    const auto message = messageNamed(words.name);
    if (!message || !words.data || !words.data->isNumber()) {
        return "write it like \"server holds BAG_ITEM_CHANGE 3\"";
    }
    mHeld[*message] = words.data->number();
    // The server gets a new courier with a copy of all holds so far. Holding one message by 3 and
    // then another by 1 therefore keeps both delays, and naming a message again replaces its own.
    // Because of the copy, the courier needs nothing of this object later.
    mServer.setCourier([held = mHeld](const Value& one) -> std::vector<Server::Delivery> {
        const auto late = held.find(game::whole(one["m"]));
        return {{one, late == held.end() ? 0 : late->second}};
    });
    return {};
}

std::string GameWords::setTime(const std::string& rest) {
    const auto time = practice::Calendar::timeOf(rest);
    if (!time) return "write it like \"server time 2024-05-01 23:59:50\"";
    // Both clocks are set together, or the game and the server would disagree about the time. A
    // text that can't be read changes neither.
    mServer.setTime(*time);
    mClock.setWallClock(*time);
    return {};
}

std::string GameWords::push(const std::string& rest) {
    const NameAndData words(rest);
    const auto message = messageNamed(words.name);
    if (!message || !words.data) return "write a message's name, and then JSON";
    return toPlayers([&](Role& role) { role.push(*message, *words.data); });
}

std::string GameWords::give(const std::string& rest) {
    game::ItemCount item;
    // Both numbers must be readable: "14010001 5" is 5 of item 14010001. Anything behind them is
    // ignored.
    if (!(std::istringstream(rest) >> item.id >> item.count)) {
        return "write it like \"server gives 14010001 5\"";
    }
    return toPlayers([&](Role& role) {
        practice::Belongings items(role);
        items.add(item.id, item.count);
        items.settle();
    });
}

std::string GameWords::set(const std::string& rest) {
    const NameAndData words(rest);
    if (!words.data) return "write it like \"server sets money 0\"";
    return toPlayers([&](Role& role) {
        // The server's record and the client's have to agree, so the value is kept first and the
        // same single field is then pushed: "server sets money 0" pushes a table with just
        // `money`.
        role.keep("basic", role.kept("basic").set(words.name, *words.data));
        role.push(game::protocolno::PLAYER_UPDATE_BASIC, Value::table({{words.name, *words.data}}));
    });
}

std::string GameWords::toPlayers(const std::function<void(Role&)>& deed) {
    // Starts as a failure that the first role clears, so a script hears of it when its command
    // reached nobody.
    std::string problem = "no role is in play";
    // `deed` and `problem` are held by reference and `problem` is returned right after, so this
    // relies on the deed being run before `between` returns.
    mServer.between([&] {
        for (Role* const role : mServer.rolesInPlay()) {
            deed(*role);
            problem.clear();
        }
    });
    return problem;
}

std::string GameWords::expectSent(const std::string& rest, bool isWanted) {
    const NameAndData words(rest);
    const auto message = messageNamed(words.name);
    if (!message || !words.data) return "write it like \"expect sent BAG_SELL_ITEM [3, 1]\"";
    // What is still on the line has been sent too.
    mServer.step(0);
    std::string others;
    for (auto sent = mSent.begin(); sent != mSent.end(); ++sent) {
        if (sent->message != *message) continue;
        if (hasAllOf(sent->payload, *words.data)) {
            // One message answers one question: to expect two equal sales, write the line twice. A
            // message found by "expect unsent" is taken out as well. The iterator is invalid after
            // this, hence the immediate return.
            mSent.erase(sent);
            return isWanted ? "" : "it was sent";
        }
        // Messages of that name with another payload stay for later questions, and are listed in
        // the fault so that the script's author sees what came instead.
        others += ", but " + engine::writeJson(sent->payload);
    }
    return isWanted ? "it was not sent" + others : "";
}
