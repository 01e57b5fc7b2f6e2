/*
 * Holds the table of what there is to do in town and the way into each entry. A caller asks
 * isInReach, then has open lead to the screen by menu button, tile or person, and then calls enjoy
 * with that screen in front. The deeds tell success in three ways: by a change in his belongings,
 * by his leaving town, or by a state of the game that the deed should bring about. What can't be
 * carried out at all ends in Stuck instead of false.
 */
#include "tests/journey/Pastimes.h"

#include "src/base/PlayerSettings.h"
#include "src/state/bag/DTBag.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/social/CacheMail.h"
#include "src/ui/stack/UIMgr.h"
#include "tests/journey/Growing.h"
#include "tests/journey/Sight.h"
#include "tests/journey/Town.h"

namespace journey {

namespace {

bool hasMenuRow(const std::string& key) {
    return std::ranges::count(the<Tables>().TB_mainMenu.byId(), key, &MainMenuRow::buttonIcon) > 0;
}

bool isUnlocked(const std::string& key) {
    // A key without a row in the menu table has no lock to ask about and counts as unlocked.
    return !hasMenuRow(key) || the<OpenIconMgr>().checkIfInOpenList(key);
}

/// Whether this brings him money, stamina or things.
bool gains(const std::function<void()>& deed) {
    // The tuple holds copies, so it can be compared after the deed. Any difference counts: a
    // purchase that lowers the gold and fills the bag is a gain as well.
    const auto belongings = [] {
        return std::tuple(role().money, role().gold, role().lock_gold, role().exp, role().SP,
                          the<DTBag>().mBagGrid);
    };
    const auto before = belongings();
    deed();
    return belongings() != before;
}

bool setsOut(Hands& hands, const std::string& button) {
    hands.tap(button);
    hands.agree();
    // The journey has begun once he is no longer in town; loading may take a while, hence the
    // longer wait.
    return hands.waitUntil([] { return !isInTown(); }, 20);
}

bool lookAround(Hands& hands) {
    hands.wait(4);
    return true;
}

bool collectMail(Hands& hands) {
    return gains([&] { hands.tapIfThere("btn_AllGet"); });
}

bool signIn(Hands& hands) {
    hands.follow("wait 1\n tap btn_todaySign\n wait 2\n expect sent SIGN_SIGN_TODAY");
    // The button goes off when the day is signed.
    const auto* button = dynamic_cast<const engine::Widget*>(inFront("btn_todaySign"));
    // The cast gives null both when the button is not in front and when it is no widget.
    if (button == nullptr) throw Stuck("something has come before the calendar");
    const bool isSigned = !button->isTouchEnabled();
    hands.tapIfThere("btn_reward");
    return isSigned;
}

bool claimGifts(Hands& hands) {
    return gains([&] {
        constexpr int Logins = 1, LevelGifts = 8;
        for (const int page : {Logins, LevelGifts}) {
            // The tab is tapped by its title, which comes from the table, so a changed title needs
            // no change here.
            const std::string name = the<Tables>().TB_activity.find(page)->active_btn_titel;
            hands.follow("tap text " + name + "\n wait 1");
            // The work is in the condition: tap and compare until a tap brings nothing. Without
            // the button nothing changes, and the loop ends as well.
            while (gains([&] { hands.tapIfThere("btn_award"); })) {
            }
        }
    });
}

bool turnCards(Hands& hands) {
    hands.tapIfThere("panel_card");
    hands.wait(2);
    // Measured from here, so that what the opening tap and the wait bring does not count as the
    // card's gain.
    return gains([&] {
        hands.tap("cardBack");
        hands.wait(3);
    });
}

bool buyOffer(Hands& hands) {
    return gains([&] {
        hands.tap("itemBg1");
        hands.tap("action");
        hands.tapIfThere("btnSure");
        // A question that is still open after the purchase is declined, so that it does not stand
        // in the way of what he does next.
        if (the<UIMgr>().isExistConfirm()) hands.follow("tap BtnCancel");
    });
}

bool makeFriends(Hands& hands) {
    hands.tap("btn_search");
    hands.tap("btn_quickAddFriends");
    hands.wait(5);
    hands.tap("btn_friend");
    // Proves itself by the list of friends: somebody to visit has to be there after the requests
    // had time to be answered.
    return hands.tapIfThere("btn_visit");
}

bool chat(Hands& hands) {
    // The expected lines are the test: a message has to appear in the channel, and the second one
    // has to use up the free messages of the day, down to 0.
    hands.follow(R"(
        tap BtnWorld
        tap EditMessage
        type 初到贵地
        press enter
        tap BtnSendWithCD
        wait 4
        expect text 初到贵地
        tap BtnAcoustic
        tap EditMessage
        type 有人同路吗
        press enter
        tap BtnSendWithoutCD
        wait for text 今日剩余免费次数 0)");
    // A line that fails has thrown already, so getting here means that both messages went through.
    return true;
}

bool claimGoals(Hands& hands) {
    return gains([&] {
        hands.wait(2);
        // The box is tried just when there is no reward button, as the second tap runs only if the
        // first found nothing. The rounds end with one that brings nothing.
        while (gains([&] { hands.tapIfThere("GetRewardBtn") || hands.tapIfThere("BoxClose"); })) {
        }
    });
}

bool turnMusicOff(Hands& hands) {
    hands.tap("CBMusic");
    return !the<PlayerSettings>().isOpenMusic;
}

bool lookAtTheBest(Hands& hands) {
    hands.tap("btnFight");
    hands.tap("imgRole");
    return hands.waitUntil([] { return topScreen() != "UIRanking"; });
}

bool joinGuild(Hands& hands) {
    hands.follow("tap text 半山茶寮\n wait 1\n tap apply");
    // The guild's answer comes from the server, so his record is watched and not the screen.
    return hands.waitUntil([] { return role().guildID != 0; }, 15);
}

bool duel(Hands& hands) {
    if (!hands.waitUntil([] { return inFront("rival") != nullptr; })) throw Stuck("no rival comes");
    // The rivals are looked up after the wait, and the last of them is chosen.
    hands.tap(*allInFront("rival").back());
    return setsOut(hands, "btnStart");
}

bool fightInTeam(Hands& hands) {
    hands.tap("CtBtn");
    hands.tap("createBtn");
    hands.wait(15);
    return setsOut(hands, "starBtn");
}

}  // namespace

std::span<const Pastime> pastimes() {
    using enum Pastime::Habit;
    // Built at the first call and kept to the end of the program, so the span that is handed out
    // stays valid. Entries without names give key, screen, deed, habit, button, tile, person and
    // level in that order. Several entries share one button and differ by the tile behind it, as
    // with the four under meiritiaozhan.
    static const std::vector<Pastime> All = {
        {"youjian", "UIMail", collectMail, Often},
        {"huodong", "UIActive", claimGifts, Often},
        {"qiandao", "UISign", signIn},
        {"fanpai", "UIOnlineTrunCard", turnCards},
        {"chat", "UIChat", chat, Once, "BtnChat"},
        {"goals", "UIEveryDayTask", claimGoals, Often, "TouchBodyLayer"},
        {"beibao", "UIBag", tidyBag, Often},
        {.key = "merchant", .screen = "UIShop", .enjoy = buyWhetstones, .person = 11000002},
        {.key = "smith", .screen = "UISmithy", .enjoy = whetWeapon, .person = 11000003},
        {.key = "tea house", .screen = "UIShop", .enjoy = dine, .person = 11000103},
        {"jineng", "UISkill", raiseSkills, Often},
        {"qianghua", "UISmithy2", workAtSmithy, Often},
        {"synthesis", "UIHeCheng", synthesise, Once, "beibao", "changeBtn", 0, 7},
        {"zuoqi", "UIMount", tendMount, Often},
        {"yingxionglu", "UIHeroBook", readHeroBook, Often},
        {"douqi", "UIHalo", trainHalo, Often},
        {"juese", "UIRole", lookAround, Once, "roleBtn"},
        {"renwu", "UITask", lookAround},
        {"shezhi", "UISetting", turnMusicOff},
        {"privileges", "UIVip", lookAround, Once, "vip"},
        {"recharge", "UIRecharge", lookAround, Once, "chargeBtn"},
        {"shangcheng", "UIShopGold", buyOffer},
        {"paihangbang", "UIRanking", lookAtTheBest},
        {"haoyou", "UIFriend", makeFriends},
        {"gonghui", "UISociatyWithoutJoin", joinGuild},
        {"jingjichang", "UIPVP", duel},
        {"shijieboss", "UIWorldBoss", [](Hands& hands) { return setsOut(hands, "join"); }},
        {"meiritiaozhan", "UIEliteCopy",
         [](Hands& hands) { return setsOut(hands, "challengeBtn"); }, Once, "meiritiaozhan",
         "img_item_1"},
        {"duorenfuben", "UIteamRoom", fightInTeam, Once, "meiritiaozhan", "img_item_2"},
        {"dixiamigong", "UILabyrinth", [](Hands& hands) { return setsOut(hands, "btn_challenge"); },
         Once, "meiritiaozhan", "img_item_3"},
        {"shijieshijian", "UIWorldEvent",
         [](Hands& hands) { return setsOut(hands, "worldE_start_btn"); }, Once, "meiritiaozhan",
         "img_item_4"},
        {.key = "ferry",
         .screen = "UIWorldMap",
         .enjoy = takeFerry,
         .person = 11000004,
         .level = 16},
    };
    return All;
}

bool Pastime::isInMenu() const {
    // The mail counts as part of the menu whether or not the table has a row for it.
    return hasMenuRow(key) || key == "youjian";
}

bool Pastime::isInReach() const {
    // Its button blinks when there is something in it.
    if (key == "youjian" && !the<CacheMail>().isGetMail()) return false;
    // With a tile the button before it needs to be unlocked too: synthesis asks for level 7, for
    // its own key and for beibao, through which it is reached. A person has to stand in the town
    // where he is now.
    return role().mLevel >= level && isUnlocked(key) && (tile.empty() || isUnlocked(button)) &&
           (person == 0 || standsHere(person));
}

bool Pastime::open(Hands& hands) const {
    if (person != 0) {
        callOn(hands, person);
    } else {
        tapInMenu(hands, button.empty() ? key : button);
    }
    if (!tile.empty()) hands.tap(tile);
    // The screen is asked for first, and a guide excuses its absence only after the wait has run
    // out. With neither, the entry leads somewhere else, and he is stuck.
    if (hands.waitUntil([this] { return topScreen() == screen; })) return true;
    if (guideInSight()) return false;
    throw Stuck(key + " does not lead to " + screen);
}

void tapInMenu(Hands& hands, const std::string& button) {
    // The menu is tapped only when the button is out of sight, as a tap on an open menu might fold
    // it. The second tap waits for the button to appear.
    if (!inFront(button)) hands.tap("menu_btn");
    hands.tap(button);
}

}  // namespace journey
