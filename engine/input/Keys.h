#pragma once

#include <functional>
#include <set>
#include <string>

#include "engine/scene/Node.h"

namespace engine {

/// Key presses as characters. One listener at a time; it ends with its node. An edit box that is
/// being written in takes the keys instead.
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
    void setWriter(Writer* writer);
    Writer* writer() const { return mWriter; }

private:
    Weak<Node> mOwner;
    Listener mListener;
    std::set<char> mPressed;
    Writer* mWriter = nullptr;
};

}  // namespace engine
