/*
 * Feeds made-up SDL events to an offscreen window and checks what reaches touch handlers, keys,
 * scenes and edit boxes. Input takes two stages: takeInput() empties SDL's queue into the engine,
 * and steps(1) then hands the touches on, so both calls are needed, in that order, before a
 * handler hears anything. One test leaves the loop to run() instead. SDL counts y downwards from
 * the top and the engine upwards from the bottom, which is why expected heights are mirrored.
 */
#include <SDL2/SDL.h>

#include <cmath>

#include "engine/input/Touches.h"
#include "engine/platform/Window.h"
#include "engine/widget/EditBox.h"
#include "tests/engine/Game.h"
#include "tests/support/DriverLeaks.h"

using namespace engine;

namespace {

// SDL copies the event into its queue, so the address of this parameter need not outlive the call.
void push(SDL_Event event) {
    SDL_PushEvent(&event);
}

// For mouse buttons only: x and y are window coordinates from the top left, not design units.
void push(Uint32 type, int x, int y) {
    SDL_Event event{.type = type};
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    push(event);
}

// The window is a local of each test body, so it is destroyed before this fixture's member and
// before Game.
struct WindowTest : Game {
    DriverLeaks forgiven;
};

}  // namespace

TEST_F(WindowTest, AClickArrivesInDesignUnitsWithTheNextStep) {
    // Half as wide as the design, so a quarter of the height above and below stays black.
    const auto window =
        Window::open({.title = "clicks", .width = 568, .height = 640, .offscreen = true});
    if (!window) GTEST_SKIP() << "no OpenGL ES on this machine";
    std::vector<Point> places;
    the<Touches>().add(scene, [&](const Touch& touch) {
        places.push_back(touch.place);
        return true;
    });
    push(SDL_MOUSEBUTTONDOWN, 284, 320);
    push(SDL_MOUSEBUTTONUP, 0, 480);
    window->takeInput();
    // Reading the queue alone must call no handler; the touches wait for the step.
    EXPECT_TRUE(places.empty());
    steps(1);
    // At half scale the picture is 320 high, between y 160 and 480. The press at (284, 320) is its
    // middle, (568, 320) in design units; the release at (0, 480) is its bottom left corner, the
    // origin.
    EXPECT_EQ(places, (std::vector<Point>{{568, 320}, {0, 0}}));
}

TEST_F(WindowTest, FingersMouseAndWheelArriveWhereTheyPointAndALostFocusLetsGo) {
    const auto window = Window::open({.title = "fingers", .offscreen = true});
    if (!window) GTEST_SKIP() << "no OpenGL ES on this machine";
    std::vector<std::string> heard;
    // Places are rounded so that float error from scaling cannot break the comparison, and true is
    // returned for both handlers to pass on.
    const auto note = [&heard](const std::string& what, Point place) {
        heard.push_back(what + " " + std::to_string(std::lround(place.x)) + "," +
                        std::to_string(std::lround(place.y)));
        return true;
    };
    const auto handler = the<Touches>().add(scene, [&note](const Touch& touch) {
        // Indexed by the phase's number, so the order must match the enumeration.
        static const char* const phases[] = {"down", "moved", "up", "cancelled"};
        return note(phases[static_cast<int>(touch.phase)], touch.place);
    });
    handler->onWheel = [&note](Point place, float notches) {
        return note(notches > 0 ? "wheel down" : "wheel up", place);
    };
    the<Keys>().press('w');
    // Fingers come as fractions of the window, not pixels: 0.25 across a width of 1136 is 284, and
    // 0.25 down a height of 640 is 480 from the bottom. The 7 is the finger's id, the same in all
    // three events.
    push({.tfinger = {SDL_FINGERDOWN, 0, 0, 7, 0.5f, 0.5f, 0, 0, 0, 0}});
    push({.tfinger = {SDL_FINGERMOTION, 0, 0, 7, 0.25f, 0.5f, 0, 0, 0, 0}});
    push({.tfinger = {SDL_FINGERUP, 0, 0, 7, 0.25f, 0.25f, 0, 0, 0, 0}});
    push(SDL_MOUSEBUTTONDOWN, 100, 40);
    push({.motion = {SDL_MOUSEMOTION, 0, 0, 0, SDL_BUTTON_LMASK, 200, 40, 0, 0}});
    // The mouse button is still down here, so losing the focus has to cancel that touch at its
    // last place, (200, 600), and let go of the held key too.
    push({.window = {SDL_WINDOWEVENT, 0, 0, SDL_WINDOWEVENT_FOCUS_LOST, 0, 0, 0, 0, 0}});
    // SDL's -1 is a turn towards the user, which the handler hears as positive notches.
    push({.wheel = {SDL_MOUSEWHEEL, 0, 0, 0, 0, -1, 0, 0, -1, 100, 40}});
    window->takeInput();
    steps(1);
    // All seven events were queued before a single step, so this also checks that none is merged
    // and their order is kept.
    EXPECT_EQ(heard, (std::vector<std::string>{"down 568,320", "moved 284,320", "up 284,480",
                                               "down 100,600", "moved 200,600", "cancelled 200,600",
                                               "wheel down 100,600"}));
    EXPECT_FALSE(the<Keys>().isHeld('w'));
}

TEST_F(WindowTest, ANewSceneIsNotSeenBeforeItHasEntered) {
    const auto window = Window::open({.title = "scenes", .offscreen = true});
    if (!window) GTEST_SKIP() << "no OpenGL ES on this machine";
    struct Place : Scene {
        void onEnter() override { isFurnished = true; }
        void draw(Renderer&) override { seen.push_back(isFurnished); }
        bool isFurnished = false;
        std::vector<bool> seen;
    };
    const auto place = make<Place>();
    // Asks for the new scene from inside a running update, and moves the clock on by one step
    // itself.
    scene->setUpdate([&](float) {
        clock->advance(Director::StepSeconds);
        the<Director>().show(place);
    });
    // Ends the loop from the new scene's own update; without it run() would not return.
    place->setUpdate([](float) { the<Director>().end(); });
    window->run();
    // Exactly one drawing, with onEnter() already done: a false in front would mean the scene was
    // drawn too early.
    EXPECT_EQ(place->seen, std::vector{true});
}

TEST_F(WindowTest, KeysGoByTheirPlaceAndNotByTheLettersOfALayout) {
    const auto window = Window::open({.title = "keys", .offscreen = true});
    if (!window) GTEST_SKIP() << "no OpenGL ES on this machine";
    // Sets place and letter apart from each other, so a test can tell which of them the engine
    // went by.
    const auto press = [&](SDL_Scancode place, SDL_Keycode letter, Uint32 type = SDL_KEYDOWN) {
        SDL_Event event{.type = type};
        event.key.keysym.scancode = place;
        event.key.keysym.sym = letter;
        push(event);
        window->takeInput();
        steps(1);
    };
    constexpr SDL_Keycode RussianTse = 0x446, FrenchZ = 'z';
    press(SDL_SCANCODE_W, RussianTse);
    EXPECT_TRUE(the<Keys>().isHeld('w'));
    press(SDL_SCANCODE_W, RussianTse, SDL_KEYUP);
    EXPECT_FALSE(the<Keys>().isHeld('w'));
    // The same key on a layout that writes z there: the letter must not count as held.
    press(SDL_SCANCODE_W, FrenchZ);
    EXPECT_FALSE(the<Keys>().isHeld('z'));
    press(SDL_SCANCODE_SPACE, SDLK_SPACE);
    EXPECT_TRUE(the<Keys>().isHeld(' '));
}

TEST_F(WindowTest, TheKeyboardWritesWhileSomebodyHasABoxForIt) {
    const auto window = Window::open({.title = "keyboard", .offscreen = true});
    if (!window) GTEST_SKIP() << "no OpenGL ES on this machine";
    EditBox* box = scene->add(make<EditBox>(Size{300, 50}));
    box->beginWriting();
    window->takeInput();
    // No step is needed for this: takeInput() itself brings SDL's text input in line with whether
    // a box is being written in.
    EXPECT_TRUE(SDL_IsTextInputActive());
    box->endWriting();
    window->takeInput();
    EXPECT_FALSE(SDL_IsTextInputActive());

    box->beginWriting();
    window->takeInput();
    // As a phone does when its keyboard is put away.
    SDL_StopTextInput();
    window->takeInput();
    steps(1);
    EXPECT_FALSE(box->isWriting());
}

TEST_F(WindowTest, TheInputMethodTheCaretKeysAndTheClipboardReachAnEditBox) {
    const auto window = Window::open({.title = "writing", .offscreen = true});
    if (!window) GTEST_SKIP() << "no OpenGL ES on this machine";
    EditBox* box = scene->add(make<EditBox>(Size{300, 50}));
    box->setMultiline(true);
    box->beginWriting();
    const auto send = [&](SDL_Event event) {
        push(event);
        window->takeInput();
        steps(1);
    };
    // Sends only the key going down, never its release.
    const auto press = [&](SDL_Keycode key, Uint16 held = KMOD_NONE) {
        SDL_Event event{.type = SDL_KEYDOWN};
        event.key.keysym.sym = key;
        event.key.keysym.mod = held;
        send(event);
    };
    window->takeInput();
    const std::string longer(40, 'h');
    // Forty letters do not fit the fixed array of a plain editing event, so SDL has this one carry
    // a pointer. SDL leaves freeing it to the receiver, hence SDL_strdup.
    send({.editExt = {SDL_TEXTEDITING_EXT, 0, 0, SDL_strdup(longer.c_str()), 40, 0}});
    EXPECT_EQ(box->shownText(), longer);
    send({.edit = {SDL_TEXTEDITING, 0, 0, "hao", 3, 0}});
    EXPECT_EQ(box->shownText(), "hao");
    send({.text = {SDL_TEXTINPUT, 0, 0, "好"}});
    // The caret goes in front of 好, so the pasted 你 and then the line break land before it.
    press(SDLK_LEFT);
    SDL_SetClipboardText("你");
    press(SDLK_v, KMOD_LCTRL);
    press(SDLK_RETURN);
    EXPECT_EQ(box->text(), "你\n好");
    press(SDLK_RIGHT, KMOD_RSHIFT);
    press(SDLK_x, KMOD_RCTRL);
    // Nothing is selected after the cut, so this copy must leave the clipboard alone; the paste
    // further down still finds 好 there.
    press(SDLK_c, KMOD_LCTRL);
    EXPECT_EQ(box->text(), "你\n");
    press(SDLK_a, KMOD_LCTRL);
    press(SDLK_v, KMOD_LCTRL);
    EXPECT_EQ(box->text(), "好");
    // Pasting over the selection counts as one change: a single undo brings back both lines, and a
    // single redo replaces them again.
    press(SDLK_z, KMOD_LCTRL);
    EXPECT_EQ(box->text(), "你\n");
    press(SDLK_y, KMOD_LCTRL);
    EXPECT_EQ(box->text(), "好");

    // What an input method still holds when he taps into another box is not for that one.
    EditBox* other = scene->add(make<EditBox>(Size{300, 50}));
    other->beginWriting();
    send({.edit = {SDL_TEXTEDITING, 0, 0, "hao", 3, 0}});
    EXPECT_EQ(other->shownText(), "");
    // This box is not multiline, so Return ends the writing. The earlier Return was never
    // released, yet this one must still count as a new press.
    press(SDLK_RETURN, KMOD_LSHIFT);
    EXPECT_FALSE(other->isWriting()) << "an input method may have kept the key's release";

    // He fetches a name from another window, with blanks, and clicks to come back. His hand slips.
    other->setText("旧名");
    other->selectAll();
    other->beginWriting();
    SDL_SetClipboardText("新名\u200B ");
    SDL_Event leaving{.type = SDL_WINDOWEVENT};
    leaving.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    send(leaving);
    // The click that comes back slips five units sideways. It must neither move the caret nor
    // select anew, or the paste would not replace the whole old name.
    push(SDL_MOUSEBUTTONDOWN, 10, 620);
    push({.motion = {SDL_MOUSEMOTION, 0, 0, 0, SDL_BUTTON_LMASK, 15, 620, 0, 0}});
    push(SDL_MOUSEBUTTONUP, 15, 620);
    press(SDLK_v, KMOD_LCTRL);
    press(SDLK_RETURN);
    // Neither the zero-width space nor the blank from the clipboard is left.
    EXPECT_EQ(other->text(), "新名");
}
