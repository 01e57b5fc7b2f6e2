/*
 * Opens an SDL window with an OpenGL ES 2 context and drives the game from it. In the loop, SDL
 * events are posted to the Director, which is then advanced by the real time that has passed;
 * there they become touches and keys, and a picture is drawn when a step was made. Positions go
 * from window coordinates, with y downwards, to design units, with y upwards, while drawing goes
 * by the pixels of the drawable. Whether somebody is writing decides where a pressed key goes and
 * whether SDL's text input is on.
 */
#include "engine/platform/Window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <string_view>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/data/Value.h"
#include "engine/draw/GlesRenderer.h"
#include "engine/draw/PictureFile.h"
#include "engine/draw/TextureCache.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/platform/Allocator.h"
#include "engine/scene/Director.h"
#include "engine/text/Font.h"
#include "engine/widget/Text.h"

namespace engine {

namespace {

// SDL's id has 64 bits; the low 16 are kept so that it fits an int, and 1 is added: id 0 becomes
// finger 1.
int fingerNumber(SDL_FingerID finger) {
    return static_cast<int>(finger & 0xFFFF) + 1;
}

/// A text that the platform has handed over for good; empty for none.
std::string takeOver(char* text) {
    const std::unique_ptr<char, void (*)(void*)> owned(text, SDL_free);
    return owned ? owned.get() : "";
}

/// False when nothing is marked; the clipboard keeps what it has.
bool copyMarked() {
    // Needs a writer; take makes sure of one before it comes here.
    const std::string marked = the<Keys>().writer()->marked();
    return !marked.empty() && SDL_SetClipboardText(marked.c_str()) == 0;
}

// Handles the keys that steer the editing, while letters come as text events. Shortcuts are tried
// first; Ctrl with any other key goes on to the table, so Ctrl and Left arrive as Left with
// held.ctrl set.
void takeWritingKey(const SDL_Keysym& key) {
    static const std::map<SDL_Keycode, EditKey> editKeys = {{SDLK_BACKSPACE, EditKey::Backspace},
                                                            {SDLK_DELETE, EditKey::Delete},
                                                            {SDLK_LEFT, EditKey::Left},
                                                            {SDLK_RIGHT, EditKey::Right},
                                                            {SDLK_UP, EditKey::Up},
                                                            {SDLK_DOWN, EditKey::Down},
                                                            {SDLK_HOME, EditKey::Home},
                                                            {SDLK_END, EditKey::End},
                                                            {SDLK_RETURN, EditKey::Enter},
                                                            {SDLK_KP_ENTER, EditKey::Enter},
                                                            {SDLK_TAB, EditKey::Tab},
                                                            {SDLK_LCTRL, EditKey::Ctrl},
                                                            {SDLK_RCTRL, EditKey::Ctrl}};
    auto& keys = the<Keys>();
    const Held held{(key.mod & KMOD_SHIFT) != 0, (key.mod & KMOD_CTRL) != 0};
    const auto paste = [&keys] { keys.write(takeOver(SDL_GetClipboardText())); };
    if (held.shift && key.sym == SDLK_INSERT) return paste();
    if (held.ctrl) {
        switch (key.sym) {
            case SDLK_a: return keys.edit(EditKey::MarkAll);
            case SDLK_c: copyMarked(); return;
            case SDLK_x:
                // Cuts only what the clipboard has taken, or the marked text would be lost.
                if (copyMarked()) keys.edit(EditKey::Delete);
                return;
            case SDLK_v: return paste();
            case SDLK_z: return keys.edit(held.shift ? EditKey::Redo : EditKey::Undo);
            case SDLK_y: return keys.edit(EditKey::Redo);
            default: break;
        }
    }
    const auto found = editKeys.find(key.sym);
    if (found != editKeys.end()) keys.edit(found->second, held);
}

/// Where the key lies counts, not what it writes: many layouts have other letters at W A S D.
int characterOf(const SDL_Keysym& key) {
    // The key at W is named "W", whatever the layout writes there, and gives 'w'. Longer names
    // such as "Space" fall back to the key's own code.
    const std::string_view name = SDL_GetScancodeName(key.scancode);
    return name.size() == 1 ? std::tolower(name.front()) : key.sym;
}

}  // namespace

/// Draws a tree with a line of figures above it, renewed once a second.
class Window::Statistics : public Node {
public:
    Statistics() : mText(make<Text>("", 14.0f)) {
        mText->setAnchor({0, 0});
        mText->setPosition({6, 4});
        mText->setOutline(1);
    }

    // Passes itself as the root, so that the renderer comes back through visit, which needs mRoot.
    // Only the time in the renderer is measured, not the swap.
    void drawAbove(Node& root, GlesRenderer& renderer) {
        mRoot = &root;
        const double before = the<Clock>().processClock();
        renderer.frame(*this);
        const double now = the<Clock>().processClock();
        ++mFrames;
        mSeconds += now - before;
        if (now - mSince < 1) return;
        // Seconds become milliseconds with one decimal: 0.01234 a frame gives 123.4, rounded 123,
        // shown as 12.3. The time is a mean over the period; calls and corners are read after its
        // last frame.
        mText->setText(std::to_string(mFrames) + " frames, " +
                       numberText(std::round(mSeconds / mFrames * 10000) / 10) + " ms each, " +
                       std::to_string(renderer.batches().size()) + " calls, " +
                       std::to_string(renderer.vertices().size()) + " corners");
        mFrames = 0;
        mSeconds = 0;
        mSince = now;
    }

    void visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) override {
        mRoot->visit(renderer, parent, opacity, tint);
        mText->visit(renderer, parent, opacity, tint);
    }

private:
    std::shared_ptr<Text> mText;
    Node* mRoot = nullptr;
    int mFrames = 0;
    double mSeconds = 0;
    double mSince = 0;
};

std::unique_ptr<Window> Window::open(const Settings& settings) {
    // Comes first because no other thread may exist yet, and SDL or the reading ahead may start
    // some.
    keepFreedMemory();
    if (settings.offscreen) {
        // SDL picks its driver when the video part starts, so this has to be said before.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        // Signals would become events, which nobody reads without a window.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    }
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    // A finger is a finger and the mouse is the mouse; neither is reported twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // The click that brings the window to the front is meant for what it hits.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    // Lets long compositions come as SDL_TEXTEDITING_EXT, whose text has to be freed by take.
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        log::line(std::string("no display: ") + SDL_GetError());
        return nullptr;
    }
    // Without a display the library draws for nobody rather than give up.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!settings.offscreen && (driver == "offscreen" || driver == "dummy")) {
        log::line(
            "no display: the game needs a desktop, "
            "and neither DISPLAY nor WAYLAND_DISPLAY leads to one");
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }
    // SDL reads these when the window and the context are made, so they come first.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    constexpr Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    SDL_Window* window =
        SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                         settings.width, settings.height, flags);
    SDL_GLContext context = window != nullptr ? SDL_GL_CreateContext(window) : nullptr;
    if (context == nullptr) {
        log::line(std::string("no OpenGL ES 2: ") + SDL_GetError());
        if (window != nullptr) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }
    // One that is larger than the screen would stay partly outside. Some Wayland desktops end the
    // game if it is maximized before it has shown a picture.
    SDL_Rect room;
    // The usable bounds leave out bars and docks. A window of 1136 by 640 in a room of 1024 by 700
    // is too wide and gets maximized.
    const bool isRoomKnown = !settings.offscreen && SDL_GetDisplayUsableBounds(0, &room) == 0;
    if (isRoomKnown && (settings.width > room.w || settings.height > room.h)) {
        SDL_GL_SwapWindow(window);
        SDL_MaximizeWindow(window);
    }
    if (!settings.icon.empty()) {
        Pixels pixels = readPicture(settings.icon);
        // The surface borrows the bytes, so pixels has to outlive it; SDL keeps a copy of its own
        // for the window.
        SDL_Surface* const icon =
            SDL_CreateRGBSurfaceWithFormatFrom(pixels.bytes.data(), pixels.width, pixels.height, 32,
                                               pixels.width * 4, SDL_PIXELFORMAT_RGBA32);
        SDL_SetWindowIcon(window, icon);
        SDL_FreeSurface(icon);
    }
    return std::unique_ptr<Window>(new Window(window, context));
}

Window::Window(SDL_Window* window, void* context)
    : mWindow(window), mContext(context), mRenderer(std::make_unique<GlesRenderer>()) {
    SDL_GL_SetSwapInterval(1);
    // SDL may start with text input on; followWriter turns it on when somebody writes.
    SDL_StopTextInput();
    the<TextureCache>().beginReadingAhead();
}

Window::~Window() {
    // Goes before the context, so that whatever it gives back to OpenGL still has one; left to the
    // members it would go after it.
    mRenderer.reset();
    SDL_GL_DeleteContext(mContext);
    SDL_DestroyWindow(mWindow);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::run() {
    auto& director = the<Director>();
    auto& clock = the<Clock>();
    // The first step is due at once.
    double nextStep = clock.processClock();
    double last = nextStep - Director::StepSeconds;
    while (!director.hasEnded()) {
        takeInput(std::max(0.0, nextStep - clock.processClock()));
        const double now = clock.processClock();
        const auto steps = director.stepCount();
        director.advance(now - last);
        last = now;
        // Nothing moves between two steps, so only a step is worth a new picture.
        if (director.stepCount() == steps) continue;
        // Counted from when this one was due, so that waking up late does not add up to a leap.
        nextStep += Director::StepSeconds;
        // With steps of 0.02, one due at 1.00 and taken at 1.005 is followed by one at 1.02. If
        // that one is taken at 1.05, its successor at 1.04 is already past, so the next is due at
        // 1.07.
        if (nextStep <= now) nextStep = now + Director::StepSeconds;
        // A new scene enters, and is whole, only in the step after the one that has shown it.
        Scene* const scene = director.scene();
        if (!mHidden && scene != nullptr && scene->isRunning()) draw(*scene);
    }
}

void Window::takeInput(double seconds) {
    followWriter();
    SDL_Event event;
    // SDL waits in whole milliseconds. Rounding up turns a last 0.3 into 1; rounding down would
    // make the loop spin without sleeping until the step is due.
    const int wait = static_cast<int>(std::ceil(seconds * 1000));
    if ((wait > 0 ? SDL_WaitEventTimeout(&event, wait) : SDL_PollEvent(&event)) == 0) return;
    do {
        // The event is copied, since the loop overwrites it before the step comes that takes it.
        the<Director>().post([this, event] { take(event); });
    } while (SDL_PollEvent(&event) != 0);
}

void Window::followWriter() {
    const Keys::Writer* writer = the<Keys>().writer();
    const int writing = the<Keys>().writing();
    // The number tells one writing from the next even when there is a writer both times; input is
    // then stopped and started afresh.
    if (std::exchange(mWriting, writing) != writing) {
        // What an input method still holds was for the writing before.
        SDL_StopTextInput();
        if (writer != nullptr) SDL_StartTextInput();
    } else if (writer != nullptr && !SDL_IsTextInputActive()) {
        // A phone's keyboard was put away.
        the<Director>().post([] { the<Keys>().edit(EditKey::Done); });
    }
    Rect caret;
    if (writer != nullptr) {
        const Rect box = writer->caretBox();
        // Turns placeOf around. The origin is the window's top left corner in design units, and
        // unit is the design units in one window unit: at a scale of 2 it is 0.5, and a box 20
        // high is told as 40. The top of the box is y plus height, because y grows upwards.
        const Point origin = placeOf(0, 0);
        const float unit = placeOf(1, 0).x - origin.x;
        caret = {(box.x - origin.x) / unit, (origin.y - box.y - box.height) / unit,
                 box.width / unit, box.height / unit};
    }
    // The exchange runs even without a writer and so forgets the old box; the next writing is told
    // its box again even at the same place.
    if (std::exchange(mCaret, caret) == caret || writer == nullptr) return;
    const SDL_Rect told{static_cast<int>(caret.x), static_cast<int>(caret.y),
                        static_cast<int>(caret.width), static_cast<int>(caret.height)};
    SDL_SetTextInputRect(&told);
}

void Window::take(const SDL_Event& event) {
    auto& touches = the<Touches>();
    // SDL gives fingers as fractions of the window: 0.5 in a window 800 wide is 400.
    const auto fingerPlace = [this, &event] {
        int width = 0, height = 0;
        SDL_GetWindowSize(mWindow, &width, &height);
        return placeOf(event.tfinger.x * width, event.tfinger.y * height);
    };
    switch (event.type) {
        case SDL_QUIT: the<Director>().end(); break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT)
                touches.began(MouseFinger, placeOf(event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.state & SDL_BUTTON_LMASK)
                touches.moved(MouseFinger, placeOf(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                touches.ended(MouseFinger, placeOf(event.button.x, event.button.y));
            break;
        case SDL_MOUSEWHEEL:
            // SDL counts turning away from the user as positive; Touches gets it the other way
            // round.
            touches.wheel(placeOf(event.wheel.mouseX, event.wheel.mouseY), -event.wheel.preciseY);
            break;
        case SDL_FINGERDOWN:
            touches.began(fingerNumber(event.tfinger.fingerId), fingerPlace());
            break;
        case SDL_FINGERMOTION:
            touches.moved(fingerNumber(event.tfinger.fingerId), fingerPlace());
            break;
        case SDL_FINGERUP:
            touches.ended(fingerNumber(event.tfinger.fingerId), fingerPlace());
            break;
        case SDL_KEYDOWN:
            // While somebody writes, a pressed key edits and does not reach the game.
            the<Keys>().writer() != nullptr ? takeWritingKey(event.key.keysym)
                                            : takeKey(characterOf(event.key.keysym), true);
            break;
        // Releases pass even while somebody writes, so that a key held since before does not stay
        // down.
        case SDL_KEYUP: takeKey(characterOf(event.key.keysym), false); break;
        case SDL_TEXTINPUT: the<Keys>().write(event.text.text); break;
        case SDL_TEXTEDITING: the<Keys>().compose(event.edit.text, event.edit.start); break;
        case SDL_TEXTEDITING_EXT:
            the<Keys>().compose(takeOver(event.editExt.text), event.editExt.start);
            break;
        case SDL_WINDOWEVENT:
            // A button let go while another window has the focus may not be reported here, so the
            // mouse's touch is cancelled now.
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                the<Keys>().leave();
                touches.cancelled(MouseFinger);
            }
            // Being hidden stops only the drawing; run goes on with the steps.
            if (event.window.event == SDL_WINDOWEVENT_HIDDEN ||
                event.window.event == SDL_WINDOWEVENT_MINIMIZED)
                mHidden = true;
            if (event.window.event == SDL_WINDOWEVENT_SHOWN ||
                event.window.event == SDL_WINDOWEVENT_RESTORED)
                mHidden = false;
            break;
        default: break;
    }
}

void Window::takeKey(int key, bool pressed) {
    auto& keys = the<Keys>();
    // Keys without a character of their own have numbers above those of the characters.
    if (key <= 0 || key > 127) return;
    if (pressed) {
        keys.press(static_cast<char>(key));
    } else {
        keys.release(static_cast<char>(key));
    }
}

// The design is scaled to fit the window and centred, with y turned upwards. Were it 1000 by 500
// in a window of 2400 by 1000, the scale would be 2: the point (1200, 0) gives (500, 500), and x 0
// gives -100, left of the design.
Point Window::placeOf(float x, float y) const {
    int width = 0, height = 0;
    SDL_GetWindowSize(mWindow, &width, &height);
    constexpr Size design = Director::DesignSize;
    const float scale = std::min(width / design.width, height / design.height);
    return {(x - width / 2.0f) / scale + design.width / 2,
            (height / 2.0f - y) / scale + design.height / 2};
}

void Window::draw(Node& root) {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(mWindow, &width, &height);
    mRenderer->setWindowSize(width, height);
    constexpr Size design = Director::DesignSize;
    // The same fit as in placeOf, but in pixels, which on dense displays are more than window
    // units. It is set before the frame that draws the texts.
    setTextDensity(std::min(width / design.width, height / design.height));
    if (mStatistics)
        mStatistics->drawAbove(root, *mRenderer);
    else
        mRenderer->frame(root);
    if (mRenderer->hasPainted()) SDL_GL_SwapWindow(mWindow);
    // The rest is for a root that was not the last one drawn: freed memory goes back once, after
    // the first picture of the new one, and not with every frame.
    if (mRoot.get() == &root) return;
    mRoot = &root;
    returnFreedMemory();
}

void Window::showStatistics(bool on) {
    mStatistics = on ? std::make_unique<Statistics>() : nullptr;
}

Pixels Window::picture() {
    return mRenderer->lastFrame();
}

bool Window::capture(const std::string& file) {
    return writePicture(file, picture());
}

}  // namespace engine
