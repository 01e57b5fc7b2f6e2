/*
 * Turns the player's deeds into script lines or key presses and lets the game run on while they
 * take effect. Script lines and wait both end each step in afterStep, which moves the server,
 * calls the observer and looks for trapped errors and the time limit. A Stuck can therefore come
 * out of nearly any deed, even a plain wait. The higher deeds are built on tap, steer and wait.
 */
#include "tests/journey/Hands.h"

#include "engine/input/Keys.h"
#include "engine/play/Seen.h"
#include "engine/scene/Director.h"
#include "src/ui/stack/UIMgr.h"
#include "tests/journey/Sight.h"

namespace journey {

using engine::Director;

namespace {

constexpr double SecondsATap = 0.8;
constexpr double SecondsAGlance = 0.2;
constexpr double SecondsAStride = 0.1;

// Tried in this order by closeScreen, and the first that is in front is tapped.
constexpr const char* WaysOut[] = {
    "btnClose",        "BtnBack",           "btn_back",    "btnReturn", "returnBtn",
    "btn_exit",        "btnExit",           "Button_Back", "back",      "back_btn",
    "btn_close",       "btnCancel",         "closeBtn",    "okBtn",     "skill_backBtn",
    "worldE_back_btn", "tollgate_back_btn", "backBtn",     "BtnClose",  "CancleBtn",
    "leaveBtn",        "skillTip_cancelBtn"};

// Rounded to whole numbers for the script: 10.6 and 320.2 become "11 320".
std::string wordsFor(engine::Point place) {
    return std::to_string(std::lround(place.x)) + " " + std::to_string(std::lround(place.y));
}

}  // namespace

Hands::Hands(PracticeGame& game)
    : mGame(game), mScript({.afterStep = [this] { afterStep(); }, .commands = game.commands()}) {}

void Hands::follow(const std::string& script) {
    const std::string fault = mScript.follow(script);
    if (!fault.empty()) throw Stuck(fault);
}

// Fingers

void Hands::tap(engine::Point place) {
    follow("tap " + wordsFor(place));
    wait(SecondsATap);
}

void Hands::tap(const engine::Node& widget) {
    tap(engine::middleOf(widget));
}

void Hands::tap(const std::string& name) {
    // The widget is looked up again after the wait, so no pointer is kept across the steps.
    if (!waitUntil([&] { return inFront(name) != nullptr; })) throw Stuck("there is no " + name);
    tapIfThere(name);
}

bool Hands::tapIfThere(const std::string& name) {
    const engine::Node* widget = inFront(name);
    if (widget != nullptr) tap(*widget);
    return widget != nullptr;
}

bool Hands::agree() {
    if (!the<UIMgr>().isExistConfirm()) return false;
    follow("tap BtnConfirm");
    wait(SecondsATap);
    return true;
}

void Hands::closeScreen() {
    for (const char* button : WaysOut) {
        if (tapIfThere(button)) return;
    }
    // A pop-up ends with a tap beside it.
    tap(engine::Point{10, 320});
}

void Hands::scroll(const std::string& list) {
    constexpr float Reach = 100;
    const engine::Node* rows = inFront(list);
    if (rows == nullptr) throw Stuck("there is no " + list);
    const engine::Point middle = engine::middleOf(*rows);
    // With its middle at a height of 300 the list is dragged from 200 to 400 within a second.
    follow("drag " + wordsFor(middle - engine::Point{0, Reach}) + " to " +
           wordsFor(middle + engine::Point{0, Reach}) + " in 1");
    wait(SecondsATap);
}

// Keys

void Hands::press(char key) {
    the<engine::Keys>().press(key);
    // Held for one whole step, so that the game has a step with the key down; the rest of the
    // glance follows the release.
    wait(Director::StepSeconds);
    the<engine::Keys>().release(key);
    wait(SecondsAGlance - Director::StepSeconds);
}

void Hands::steer(engine::Point way) {
    const std::pair<char, bool> keys[] = {
        {'a', way.x < 0}, {'d', way.x > 0}, {'s', way.y < 0}, {'w', way.y > 0}};
    for (const auto& [key, isDown] : keys) {
        // mHeld remembers what is down, so a key is pressed or released just when its state
        // changes. Going from right and up to right alone lets go of w and leaves d untouched.
        if (isDown && mHeld.insert(key).second) the<engine::Keys>().press(key);
        if (!isDown && mHeld.erase(key) > 0) the<engine::Keys>().release(key);
    }
}

void Hands::walk(engine::Point way) {
    constexpr int MostVainStrides = 10;
    const auto place = [] { return hero() ? hero()->position() : engine::Point(); };
    const engine::Point from = place();
    steer(way);
    wait(SecondsAStride);
    // Counts strides in a row that led nowhere; one that moves him starts the count again. Without
    // a hero both places are the origin, which counts as vain.
    mVainStrides = place() == from ? mVainStrides + 1 : 0;
    if (mVainStrides < MostVainStrides) return;
    // The first detour goes down, the second up, and so on in turn, in case one side is closed.
    // The sideways part then leads past the obstacle. The keys stay down on return, until the next
    // steer.
    steer({0, ++mDetours % 2 == 0 ? 1.0f : -1.0f});
    wait(3 * SecondsAStride);
    steer({way.x, 0});
    wait(4 * SecondsAStride);
}

void Hands::walkTowards(engine::Point place) {
    constexpr float NearEnough = 15;
    const engine::Point way = place - hero()->position();
    // Each axis is dropped once it is near enough, or he would sway about the goal: 40 and 10 away
    // makes a stride of 40 and 0.
    walk({std::abs(way.x) > NearEnough ? way.x : 0, std::abs(way.y) > NearEnough ? way.y : 0});
}

// Time

void Hands::wait(double seconds) {
    // Time passes in whole steps, so less than half a step rounds to none.
    for (auto left = std::lround(seconds / Director::StepSeconds); left > 0; --left) {
        the<Director>().step();
        afterStep();
    }
}

bool Hands::waitUntil(const std::function<bool()>& isSo, double seconds) {
    // Asks before it waits, so what is true already costs no time.
    for (; seconds > 0 && !isSo(); seconds -= SecondsAGlance) wait(SecondsAGlance);
    return isSo();
}

double Hands::seconds() const {
    return static_cast<double>(mSteps) * Director::StepSeconds;
}

void Hands::afterStep() {
    ++mSteps;
    mGame.stepServer();
    if (onStep) onStep();
    if (!mGame.errors().empty()) throw Stuck("an error was trapped: " + mGame.errors().front());
    if (seconds() > mLastSecond) {
        // The limit is lifted before the throw, or each later step, such as those of a tidy end,
        // would throw again.
        allow(HUGE_VAL);
        throw Stuck("it takes too long");
    }
}

}  // namespace journey
