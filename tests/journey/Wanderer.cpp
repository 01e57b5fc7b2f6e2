/*
 * Sends a player on outings that mix sensible play with nonsense and a troubled server, to see
 * whether he can always get home. `makeOuting` leads him out by `setOut`, lets him `runRiot`
 * wherever that ended, then calms the server and demands that he `comeHome`. Plans that may fail
 * run inside `attempt`, which forgives being stuck as long as the game has no errors; `comeHome`
 * throws for good when hope runs out. Along the way `lookAround` gathers the screens and kinds of
 * scene that `report` lists.
 */
#include "tests/journey/Wanderer.h"

#include <ranges>

#include "engine/input/Keys.h"
#include "engine/play/Seen.h"
#include "src/ui/guide/UINewGuide.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"
#include "tests/journey/Pastimes.h"
#include "tests/journey/Sight.h"

namespace journey {

namespace {

using Mood = practice::Server::Mood;

constexpr Time SecondsOfSleep = 20 * 3600;

/// Screens that no button leads to, or only one that is seldom there. The last four are no screens
/// of the game: the pattern for new ones, and spare parts of the activities.
constexpr std::array Unlisted = {"UIPet",
                                 "UISmithy",
                                 "UISkyBook true",
                                 "UIRefineSoul",
                                 "UIFunctionEntry",
                                 "UILevelGift",
                                 "UIWorldMap",
                                 "UIFirstRechange",
                                 "UISActivity3",
                                 R"(UIShop {"shop_id": 1, "npc_id": 11000002})",
                                 R"(UIChestShow {"package": 14110101, "items": {"14020401": 5}})",
                                 "UISkillInfo [20110100]",
                                 "UISkillTip 10050405",
                                 "UIPVPRank",
                                 "UIXXXX",
                                 "ActiveContentH",
                                 "ActiveItem 7",
                                 "RewardItem 1"};

/// The screen or question on top, or else the scene.
const engine::Node& whatIsInFront() {
    // The children are walked from last to first, so the last screen added wins. There has to be a
    // scene.
    const engine::Scene& scene = *the<engine::Director>().scene();
    for (const auto& node : scene.children() | std::views::reverse) {
        if (dynamic_cast<const UIBase*>(node.get()) != nullptr) return *node;
    }
    return scene;
}

/// A step whose hole is as wide as the screen keeps him from nothing.
bool isHeldByGuide() {
    const UINewGuide* guide = guideInSight();
    return guide != nullptr && guide->hole.width < engine::Director::DesignSize.width;
}

/// Among the roles that he has made by mistake, the one that has come furthest.
void chooseBestRole(Hands& hands) {
    int best = 0;
    for (const engine::Node* node : engine::allShown()) {
        const std::string text = engine::textOf(*node);
        // Reads the number behind the prefix: "LV.45" gives 45. With no number found best stays 0
        // and nothing is chosen.
        if (text.starts_with("LV.")) best = std::max(best, std::atoi(text.c_str() + 3));
    }
    if (best > 0) hands.follow("tap text LV." + std::to_string(best));
}

}  // namespace

// All chance springs from the one seed, shifted so that the players of it don't draw alike. Seed 7
// gives the restless one 8 and the mischief 9, and starts the pastimes at 49 and the unlisted
// screens at 7, each taken modulo its list.
Wanderer::Wanderer(PracticeGame& game, std::string account, std::uint64_t seed)
    : mGame(game),
      mAccount(std::move(account)),
      mTraveller(game, Temper::Hurried),
      mRestless(seed + 1),
      mMischief(game.server(), seed + 2),
      mNextPastime(seed * 7),
      mNextUnlisted(seed) {
    mChance.seed(seed);
    game.server().chance().seed(seed);
    mDiary.beginChapter(mAccount);
    settleIn();
}

void Wanderer::settleIn() {
    // The game's own dice are seeded from his, so that they repeat with the seed too. A restart
    // comes through here again and draws a new number.
    the<engine::Random>().seed(mChance.whole(1, 1'000'000));
    mHands.follow("with cut-scenes\n with guide\n patience 30\n wait for TextServer\n patience 3");
}

void Wanderer::makeOuting() {
    constexpr std::array Shares = {0, 5, 10, 25, 50};
    const auto share = [&] { return Shares[mChance.whole(0, Shares.size() - 1)]; };
    mDiary.note("begins outing " + std::to_string(++mOutings));
    // Half of the outings set out undisturbed, and of the rest one in five draws 0, so about 60 in
    // 100 leave without mischief. The riot draws anew, and only one in five stays free of it.
    mMischief.setShare(happens(50) ? share() : 0);
    attempt([this] { setOut(); });
    if (isInTown() && topScreen().empty() && role().guildID != 0 && happens(40)) joinContest();
    if (the<SceneMgr>().isFightType() && happens(40)) dawdle();
    mMischief.setShare(share());
    runRiot(mChance.whole(20, 150));
    // Mischief and mood are put right before the way back, so that what then keeps him from home
    // is no trick of the line.
    mMischief.setShare(0);
    mGame.server().setMood(Mood::Good);
    comeHome();
}

// The way out

void Wanderer::setOut() {
    // One throw decides the way. Up to 50 below level 20, or up to 10 from there on, is the story,
    // as is everything without a hero. At the upper end 89 to 100 opens an unlisted screen, 86 to
    // 88 logs out, 83 to 85 sleeps and 77 to 82 enters the labyrinth. What lies between takes the
    // next pastime in turn.
    const auto luck = mChance.whole(1, 100);
    if (hero() == nullptr || luck <= (role().mLevel < 20 ? 50 : 10)) {
        return followStory(mChance.whole(5, 60));
    }
    if (luck > 88) return openUnlisted();
    if (luck > 85) return logOut();
    if (luck > 82) return mGame.setTime(mGame.server().calendar().now() + SecondsOfSleep);
    // No other fight has so many ends.
    const auto labyrinth = std::ranges::find(pastimes(), "UILabyrinth", &Pastime::screen);
    const Pastime& pastime =
        luck > 76 ? *labyrinth : pastimes()[mNextPastime++ % pastimes().size()];
    mDiary.note("goes to " + pastime.key);
    if (!pastime.open(mHands)) return;
    lookAround();
    if (happens(80)) pastime.enjoy(mHands);
    if (!isInTown() && happens(50)) followStory(mChance.whole(3, 60));
}

void Wanderer::followStory(double seconds) {
    mDiary.note("follows the story");
    // Even a plan that throws at once can't hold up this loop, because `attempt` ends with a step
    // of time.
    for (const double end = mHands.seconds() + seconds; mHands.seconds() < end;) {
        attempt([this] {
            if (logIn(topScreen()) || mTraveller.answerWhatComes()) return;
            mHands.tapIfThere("trackPlate");
            mHands.wait(1);
        });
    }
}

void Wanderer::openUnlisted() {
    const std::string type = Unlisted[mNextUnlisted++ % Unlisted.size()];
    mDiary.note("opens " + type);
    mHands.follow("open " + type);
    // A type need not be called as its class is.
    if (!topScreen().empty()) mSeen.insert(type.substr(0, type.find(' ')));
}

/// And stops at any of the screens on the way back in.
void Wanderer::logOut() {
    constexpr int MostStages = 4;
    mDiary.note("logs out");
    mHands.follow("open UISetting\n tap BtnLoginAgain\n wait for TextServer");
    // Each call deals with one screen, so 0 leaves him at the login and the riot begins there.
    for (auto stages = mChance.whole(0, MostStages); stages > 0; --stages) logIn(topScreen());
}

void Wanderer::joinContest() {
    mDiary.note("waits for the guilds' contest");
    // Twenty looks with 20 seconds each give the contest some 400 seconds to take him in. It ends
    // early once he is out of town.
    for (int looks = 20; looks > 0 && isInTown() && topScreen().empty(); --looks) {
        attempt([this] {
            mHands.follow("open UISActivity3\n wait 1");
            mHands.tapIfThere("joinBtn");
            mHands.agree();
            // The loop goes on only with no screen open, so he has to clear this one away himself.
            if (isInTown()) mHands.closeScreen();
            mHands.wait(20);
        });
    }
}

/// Who does nothing in a fight falls, and who puts the phone away runs out of time.
void Wanderer::dawdle() {
    constexpr double SecondsAway = 16 * 60;
    mHands.steer({});
    mHands.tapIfThere("close_auto");
    if (happens(50)) {
        mDiary.note("puts the phone away");
        // The server lives through the sixteen minutes alone; only then is the game set to its
        // time.
        mGame.server().step(SecondsAway);
        mGame.setTime(mGame.server().calendar().now());
    }
    mHands.waitUntil([] { return !topScreen().empty() || isInTown(); }, 200);
    lookAround();
    // A look before and one after, since what the fight's end shows may be replaced meanwhile.
    if (happens(50)) mHands.wait(15);
    lookAround();
}

void Wanderer::runRiot(int deeds) {
    mDiary.note("runs riot in " + whatIsInFront().className());
    mHands.steer({});
    for (; deeds > 0; --deeds) {
        if (happens(20)) attempt([this] { mTraveller.followGuide(); });
        fidget();
        troubleLine();
    }
    // Fingers still down would get in the way of `mHands`, which acts next.
    mRestless.letGo();
}

void Wanderer::fidget() {
    // The restless one touches the game directly and not through `mHands`, hence the trap around
    // him.
    the<engine::ErrorTrap>().run("touch", [this] { mRestless.act(whatIsInFront()); });
    // Nine times in ten he waits 1 to 10 steps, otherwise up to 60, so that slow things get their
    // chance to happen.
    mHands.wait(mChance.whole(1, happens(10) ? 60 : 10) * engine::Director::StepSeconds);
    lookAround();
}

void Wanderer::troubleLine() {
    constexpr std::array Moods = {Mood::Slow, Mood::Slow, Mood::Silent, Mood::Wrong, Mood::Gone};
    // Of 2000 throws 0 to 4 spoil the server's mood, 10 cuts the line and 11 restarts the game.
    // 1981 to 1999 turn the day, and must be tested before the 80 throws from 1901 on that restore
    // the good mood. So a bad mood lasts some 25 deeds.
    const auto luck = mChance.whole(0, 1999);
    if (luck < std::ssize(Moods)) {
        mDiary.note("finds the server in mood " + std::to_string(static_cast<int>(Moods[luck])));
        mGame.server().setMood(Moods[luck]);
    } else if (luck > 1980) {
        mDiary.note("sees the day turn");
        const practice::Calendar& calendar = mGame.server().calendar();
        mGame.setTime(calendar.now() + calendar.secondsLeftToday());
    } else if (luck == 10) {
        mDiary.note("loses the line");
        mHands.follow("server cuts");
    } else if (luck == 11) {
        mDiary.note("closes the game and opens it again");
        // The mood goes first, or a silent server could keep the game from coming up. No `attempt`
        // stands around this: being stuck here ends the wandering.
        mGame.server().setMood(Mood::Good);
        mGame.restart();
        settleIn();
    } else if (luck > 1900) {
        mGame.server().setMood(Mood::Good);
    }
}

// The way back

void Wanderer::comeHome() {
    constexpr double SecondsOfSense = 40;
    constexpr double SecondsOfHope = 10 * 60;
    mDiary.note("turns back in " + whatIsInFront().className());
    const double start = mHands.seconds();
    for (bool isAway = true; isAway;) {
        // If the plan throws, nothing is assigned and he still counts as away.
        attempt([&] { isAway = headForHome(); });
        const double seconds = mHands.seconds() - start;
        // Stands outside `attempt`, which would otherwise swallow it.
        if (seconds > SecondsOfHope) throw Stuck("there is no way back" + whoStandsWhere());
        // Like anybody who gets nowhere, he tries something else now and then.
        if (isAway && seconds > SecondsOfSense && happens(30)) {
            fidget();
            mRestless.letGo();
        }
    }
}

// Makes one move and returns true while he is still away. The order of the cases matters, from
// what lies on top down to the bare town.
bool Wanderer::headForHome() {
    const std::string screen = topScreen();
    // A field left open by the riot would go on taking the keys.
    if (the<engine::Keys>().writer() != nullptr) mHands.follow("press enter");
    if (whatIsInFront().className() == "UIConfirm") {
        // The answer varies, so that a question which returns after one of them can't hold him for
        // ever.
        mHands.follow(happens(70) ? "tap BtnConfirm" : "tap BtnCancel");
    } else if (the<UIMgr>().isExistConfirm()) {
        // A screen has opened above the question.
        mHands.closeScreen();
    } else if (logIn(screen) || mTraveller.followGuide()) {
        return true;
    } else if (screen == "UIResurgence" && happens(50)) {
        // Half the time he gives up the fight. Otherwise the throw below closes the screen, and if
        // that fails too he rises again: 50, 25 and 25 in 100.
        mHands.tap("backBtn");
    } else if (screen.empty() && !isInTown() && !isHeldByGuide() && inFront("btnBack")) {
        mHands.tap("btnBack");
    } else if (!screen.empty() && !screen.starts_with("Plot") && happens(50)) {
        mHands.closeScreen();
    } else if (!mTraveller.answerWhatComes()) {
        return !doesTownAnswer();
    }
    return true;
}

// Makes one step of the login and returns true if the screen was one of its own. `UILoginListSeat`
// asks for nothing but waiting.
bool Wanderer::logIn(const std::string& screen) {
    // A question above the login is left to the callers.
    if (the<UIMgr>().isExistConfirm()) return false;
    if (screen == "UILoginEnter") {
        mHands.follow(R"(
            tap TextServer
            tap text 云梦泽
            tap BtnStart
            wait until gone UIServerList
            tap EditAccount)");
        // An account from an earlier login may still stand there, and typing would only add to it.
        for (int letters = 40; letters > 0; --letters) {
            the<engine::Keys>().edit(engine::EditKey::Backspace);
        }
        mHands.follow("type " + mAccount + "\n press enter\n tap BtnStart");
    } else if (screen == "UIUpdateNotice") {
        mHands.tap("Button1");
    } else if (screen == "UIServerList") {
        // Closed rather than used, since the step at `UILoginEnter` chooses the server itself.
        mHands.tap("BtnCancel");
    } else if (screen == "UICreateRole" && happens(30)) {
        mHands.tap("returnBtn");
    } else if (screen == "UICreateRole") {
        // The other profession can't be made.
        mHands.tap("knifeMan");
        mHands.tap("diceBtn");
        mHands.tap("createBtn");
    } else if (screen == "UIAccountRolesSelect") {
        mHands.wait(1);
        chooseBestRole(mHands);
        mHands.tap("enterGameButton");
    } else if (screen != "UILoginListSeat") {
        return false;
    }
    mHands.wait(1);
    return true;
}

// A town without screens may still be deaf, so he opens the role screen and closes it again; home
// is only where both work.
bool Wanderer::doesTownAnswer() {
    mHands.tap("roleBtn");
    if (topScreen() != "UIRole") return false;
    mHands.closeScreen();
    return topScreen().empty();
}

// Gives the plan 60 seconds and turns `Stuck` into a note in the diary. If the game has recorded
// errors it is thrown on, since then the game is to blame and not the plan.
void Wanderer::attempt(const std::function<void()>& plan) {
    constexpr double SecondsAPlan = 60;
    mHands.allow(SecondsAPlan);
    try {
        plan();
    } catch (const Stuck& stuck) {
        if (!mGame.errors().empty()) throw;
        const std::string why = stuck.what();
        mDiary.note("gives up in " + topScreen() + ": " + why.substr(0, why.find('\n')));
    }
    mHands.allow(HUGE_VAL);
    // Time has to pass here: the loops in `followStory` and `comeHome` rely on it to reach their
    // end.
    mHands.wait(engine::Director::StepSeconds);
    lookAround();
}

// What he can tell

void Wanderer::lookAround() {
    if (const auto kind = the<SceneMgr>().getSceneType()) mSceneKinds.insert(*kind);
    // Every screen in the scene counts as seen, also those covered by others.
    for (const auto& node : the<engine::Director>().scene()->children()) {
        if (dynamic_cast<const UIBase*>(node.get()) != nullptr) mSeen.insert(node->className());
    }
}

std::string Wanderer::report() const {
    std::ostringstream lines;
    lines << mOutings << " outings, " << std::lround(mHands.seconds() / 60) << " minutes of play, "
          << mMischief.tricks() << " tricks of the line, level " << role().mLevel
          << "\nkinds of scene:";
    for (const int kind : mSceneKinds) lines << ' ' << kind;
    lines << "\nscreens:";
    for (const std::string& screen : mSeen) lines << ' ' << screen;
    lines << "\nnot reached:";
    // Compares the registered types with what was seen, which holds class names as well as the
    // types from `openUnlisted`. A type that differs from its class is therefore listed unless it
    // was opened that way.
    for (const std::string& type : the<UIMgr>().screenTypes()) {
        if (!mSeen.contains(type)) lines << ' ' << type;
    }
    return lines.str() + '\n';
}

std::string Wanderer::lastDeeds() {
    return mDiary.lastDeeds() + mMischief.lastTricks();
}

}  // namespace journey
