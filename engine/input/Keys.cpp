/*
 * Passes key presses to listeners, and written text to a single writer while one is set. `mHeld`
 * keeps the keys that are down, so a repeated press is told once and a release only for a held
 * key. With a writer set, new presses are not taken.
 */
#include "engine/input/Keys.h"

#include <utility>

#include "engine/base/Errors.h"

namespace engine {

struct Keys::Ear {
    Weak<Node> owner;
    // The owner's count when it began to listen; once the node's own count differs, this ear is
    // deaf.
    int cleanups;
    Listener listener;

    bool hears() const { return owner && owner->cleanups() == cleanups; }
};

void Keys::listen(Node* owner, Listener listener) {
    for (const auto& ear : mEars) {
        // Each owner has one listener. Clearing the shared ear also silences it in the copy that a
        // running `tell` goes through.
        if (ear->owner.get() == owner) ear->owner = nullptr;
    }
    std::erase_if(mEars, [](const auto& ear) { return !ear->hears(); });
    if (owner == nullptr || !listener) return;
    mEars.push_back(std::make_shared<Ear>(Ear{owner, owner->cleanups(), std::move(listener)}));
}

// A copy of the list: a listener may add another one.
void Keys::tell(char key, bool pressed) const {
    for (const auto& ear : std::vector(mEars)) {
        if (ear->hears()) the<ErrorTrap>().run("key", [&] { ear->listener(key, pressed); });
    }
}

void Keys::press(char key) {
    if (mWriter == nullptr && mHeld.insert(key).second) tell(key, true);
}

void Keys::release(char key) {
    if (mHeld.erase(key) > 0) tell(key, false);
}

void Keys::releaseAll() {
    while (!mHeld.empty()) release(*mHeld.begin());
}

void Keys::leave() {
    releaseAll();
    if (mWriter) mWriter->leave();
}

void Keys::write(const std::string& text) {
    if (mWriter) the<ErrorTrap>().run("writing", [&] { mWriter->write(text); });
}

void Keys::compose(const std::string& text, int caret) {
    if (mWriter) the<ErrorTrap>().run("writing", [&] { mWriter->compose(text, caret); });
}

void Keys::edit(EditKey key, Held held) {
    if (mWriter) the<ErrorTrap>().run("writing", [&] { mWriter->edit(key, held); });
}

void Keys::setWriter(Writer* writer) {
    // Otherwise listeners would take the held keys for pressed while the user writes.
    if (writer != nullptr) releaseAll();
    mWriter = writer;
    beginAnew();
}

}  // namespace engine
