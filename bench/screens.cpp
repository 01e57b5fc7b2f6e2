#include <algorithm>
#include <chrono>
#include <cstdio>

#include "bench/Visit.h"
#include "engine/base/Errors.h"
#include "engine/widget/ListView.h"
#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "practice/social/Letters.h"
#include "src/state/social/CacheFriend.h"
#include "src/ui/stack/UIMgr.h"

// How long each screen takes from being opened to its first picture with the server's answers in
// it: the first time, and again while its pictures are held. The town behind it is hidden.
//
// Then the same for the longest lists, and what a frame costs while they roll or chat pours in.

using namespace engine;
using namespace game;

namespace {

struct Opening {
    std::string type;
    double first = 0;
    double again = 0;
};

double millisecondsOf(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
        .count();
}

double millisecondsToOpen(Visit& visit, const std::string& type) {
    return millisecondsOf([&] {
        the<UIMgr>().openByType(type);
        visit.settle();
        visit.frame();
    });
}

void measureOpenings(Visit& visit) {
    std::vector<Opening> openings;
    for (const std::string& type : screensOfTheTown()) {
        the<ErrorTrap>().run("opening", [&] {
            const double first = millisecondsToOpen(visit, type);
            if (UIBase* open = the<UIMgr>().getTopUI()) open->setVisible(false);
            // A picture like the last one would not be drawn at all.
            visit.frame();
            openings.push_back({type, first, millisecondsToOpen(visit, type)});
        });
        the<UIMgr>().closeAll();
        visit.frame();
    }
    std::ranges::sort(openings, std::greater(), &Opening::first);
    std::printf("%-28s %10s %10s\n", "screen", "first, ms", "again, ms");
    for (const auto& [type, first, again] : openings) {
        std::printf("%-28s %10.1f %10.1f\n", type.c_str(), first, again);
    }
}

// Long lists

Value chatLine(int number) {
    return Value::table({{"name", "青禾"},
                         {"vip", 6},
                         {"player_id", 1001},
                         {"message", "今晚墨窟门口集合，带足干粮/07/" + std::to_string(number)}});
}

void makeListsLong(Visit& visit) {
    constexpr int Letter = 11;
    auto& guilds = visit.server->shared<practice::Guilds>();
    for (int i = 0; i < 100; ++i) {
        const std::int64_t resident = practice::Residents::all()[i];
        guilds.found("问剑阁" + std::to_string(i), resident);
        the<CacheFriend>().addFriend({resident, "过客" + std::to_string(i), 30, 1, 12000});
        visit.push(protocolno::CHAT_WORLD_PUBLISH, chatLine(i));
    }
    for (int i = 0; i < 250; ++i) {
        practice::sendMail(visit.session(), Letter, {{game::GuildToken, 1}}, {}, {i});
        visit.settle();
    }
}

/// `move` is what happens to the list of that screen before each frame.
void measureList(Visit& visit, const char* title, const char* type, const char* listName,
                 const std::function<void(ListView&, int frame)>& move) {
    constexpr int Frames = 80;
    const double opening = millisecondsToOpen(visit, type);
    ListView& list = *partOf<ListView>(the<UIMgr>().getTopUI(), listName);
    check(list.innerSize().height > 2 * list.contentSize().height, "the list has opened short");
    double all = 0;
    double worst = 0;
    for (int frame = 1; frame <= Frames; ++frame) {
        const double taken = millisecondsOf([&] {
            move(list, frame);
            visit.frame();
        });
        all += taken;
        worst = std::max(worst, taken);
    }
    std::printf("%-28s %10.1f %10.1f %10.1f\n", title, opening, all / Frames, worst);
    the<UIMgr>().closeAll();
    visit.frame();
}

void measureLongLists(Visit& visit) {
    const auto fling = [](ListView& list, int frame) {
        constexpr float PointsAFrame = 60;
        const float range = list.innerSize().height - list.contentSize().height;
        list.jumpToPercent(100 * PointsAFrame * static_cast<float>(frame) / range);
    };
    const auto pour = [&](ListView&, int frame) {
        for (int line = 0; line < 2 + frame % 2; ++line) {
            visit.session().push(protocolno::CHAT_WORLD_PUBLISH, chatLine(3 * frame + line));
        }
        visit.server->step(0);
    };
    makeListsLong(visit);
    std::printf("\n%-28s %10s %10s %10s\n", "list", "opens, ms", "frame, ms", "worst, ms");
    measureList(visit, "100 guilds", "UISociatyWithoutJoin", "LVSociaty", fling);
    measureList(visit, "250 letters", "UIMail", "Lv_mail", fling);
    measureList(visit, "100 friends", "UIFriend", "listView_friend", fling);
    measureList(visit, "chat, 100 lines a second", "UIChat", "ListViewMsgShow", pour);
}

}  // namespace

int main() {
    Visit visit;
    if (!visit.window) return std::puts("no OpenGL ES"), 0;
    visit.enterTown();
    visit.warmUp();
    for (const auto& layer : the<SceneMgr>().getScene()->children()) layer->setVisible(false);

    measureOpenings(visit);
    measureLongLists(visit);
}
