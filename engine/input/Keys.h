#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/Node.h"

namespace engine {

/// The keys that change or end a text without writing a character, and what others do together with
/// Ctrl. `Ctrl` itself has what is being composed become text, and `Done` is that a phone's keyboard
/// was put away.
enum class EditKey {
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Enter,
    Tab,
    Ctrl,
    MarkAll,
    Undo,
    Redo,
    Done
};
/// What is held down together with a key.
struct Held {
    bool shift = false;
    bool ctrl = false;
};

/// Key presses as the characters of an English keyboard, whatever the layout writes there. Every
/// listener hears them, from `listen` on until its node is cleaned up. A key that is held down is
/// reported once. An edit box that is being written in takes the keys instead.
class Keys {
public:
    using Listener = std::function<void(char key, bool pressed)>;

    /// A node has one listener; a second takes the place of the first.
    void listen(Node* owner, Listener listener);
    void press(char key);
    void release(char key);
    bool isHeld(char key) const { return mHeld.contains(key); }
    void releaseAll();
    /// The window lost the focus.
    void leave();

    /// Who takes written text and editing keys; none gives the keys back to the listeners.
    class Writer {
    public:
        virtual ~Writer() = default;
        virtual void write(const std::string& text) = 0;
        /// What an input method has put together so far, with its own caret so many characters in.
        /// It is no part of the text until it comes to `write` or the writing ends; empty ends it.
        virtual void compose(const std::string& text, int caret) = 0;
        virtual void edit(EditKey key, Held held) = 0;
        /// For the clipboard.
        virtual std::string marked() const { return {}; }
        /// The player goes to another window, perhaps to fetch something.
        virtual void leave() {}
        /// In the scene. An input method shows its candidates beside it.
        virtual Rect caretBox() const = 0;
    };
    /// The listeners hear that all keys are released.
    void setWriter(Writer* writer);
    Writer* writer() const { return mWriter; }
    /// Another number than before: an input method forgets what it still holds.
    int writing() const { return mWriting; }
    /// The writer has taken what was being composed, or wants nothing of it.
    void beginAnew() { ++mWriting; }
    /// To whoever writes; without anybody they are lost.
    void write(const std::string& text);
    void compose(const std::string& text, int caret);
    void edit(EditKey key, Held held = {});

private:
    struct Ear;
    void tell(char key, bool pressed) const;

    std::vector<std::shared_ptr<Ear>> mEars;
    std::set<char> mHeld;
    Writer* mWriter = nullptr;
    int mWriting = 0;
};

}  // namespace engine
