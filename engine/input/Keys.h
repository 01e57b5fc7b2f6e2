#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/scene/Node.h"

namespace engine {

/// Key presses as characters. One listener at a time; it hears them from `listen` on, until its
/// node is cleaned up. A key that is held down is reported once. An edit box that is being written
/// in takes the keys instead.
class Keys {
public:
    using Listener = std::function<void(char key, bool pressed)>;

    void listen(Node* owner, Listener listener);
    void press(char key);
    void release(char key);
    /// The window lost the focus.
    void releaseAll();

    /// Who takes written text and editing keys; none gives the keys back to the listener.
    class Writer {
    public:
        virtual ~Writer() = default;
        virtual void write(const std::string& text) = 0;
        virtual void erase() = 0;
        virtual void confirm() = 0;
    };
    /// The listener hears that all keys are released.
    void setWriter(Writer* writer);
    Writer* writer() const { return mWriter; }
    /// To whoever writes; without anybody they are lost.
    void write(const std::string& text);
    void erase();
    void confirm();

private:
    void tell(char key, bool pressed) const;

    Weak<Node> mOwner;
    int mCleanups = 0;
    Listener mListener;
    std::map<char, bool> mPressed;  // and whether the present listener heard of it
    Writer* mWriter = nullptr;
};

}  // namespace engine
