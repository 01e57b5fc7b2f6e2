#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/scene/Node.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

class GlesRenderer;
struct Pixels;

/// The one place where the game meets the machine: a window or a phone's whole screen, its touches
/// and keys, and the loop that plays the game in real time.
class Window {
public:
    struct Settings {
        std::string title;
        int width = 1136;
        int height = 640;
        /// A picture for the machine's list of programs; none when empty.
        std::filesystem::path icon{};
        /// Draws real frames that nobody sees; needs no display.
        bool offscreen = false;
    };
    /// None, and a line in the log, when nobody would see it or it can't draw.
    static std::unique_ptr<Window> open(const Settings& settings);
    ~Window();

    /// Plays until the director ends the game or the window is closed. Sleeps whenever there is
    /// nothing to do.
    void run();

    /// Brings what happened since the last call to touches and keys in the next step; waits for the
    /// first event at most this long.
    void takeInput(double seconds = 0);
    /// Shows the tree below `root` as it stands.
    void draw(Node& root);
    /// What was drawn last.
    Pixels picture();
    /// Writes it into a PNG or JPG file; false when it can't be written.
    bool capture(const std::string& file);
    /// Shows in a corner, for those who build the game, how much is drawn and how long it takes.
    void showStatistics(bool on);

private:
    Window(SDL_Window* window, void* context);
    void take(const SDL_Event& event);
    void takeKey(int key, bool pressed);
    /// Has the input method on while somebody writes, and tells it where the caret is.
    void followWriter();
    /// From the window's coordinates to design units.
    Point placeOf(float x, float y) const;

    SDL_Window* mWindow;
    void* mContext;
    std::unique_ptr<GlesRenderer> mRenderer;
    class Statistics;
    std::unique_ptr<Statistics> mStatistics;
    /// For which writing of `Keys` the input method was turned on.
    int mWriting = 0;
    /// What the input method was told last.
    Rect mCaret;
    /// What was drawn last.
    Weak<Node> mRoot;
    bool mHidden = false;
};

}  // namespace engine
