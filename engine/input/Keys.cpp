#include "engine/input/Keys.h"

#include <utility>

#include "engine/base/Errors.h"

namespace engine {

void Keys::listen(Node* owner, Listener listener) {
    mOwner = owner;
    mCleanups = owner != nullptr ? owner->cleanups() : 0;
    mListener = std::move(listener);
    for (auto& [key, heard] : mPressed) heard = false;
}

void Keys::tell(char key, bool pressed) const {
    if (!mListener || !mOwner || mOwner->cleanups() != mCleanups) return;
    // A copy: the listener may set another one.
    the<ErrorTrap>().run("key", [listener = mListener, key, pressed] { listener(key, pressed); });
}

void Keys::press(char key) {
    if (mWriter != nullptr || !mPressed.emplace(key, true).second) return;
    tell(key, true);
}

void Keys::release(char key) {
    const auto found = mPressed.find(key);
    if (found == mPressed.end()) return;
    const bool heard = found->second;
    mPressed.erase(found);
    if (heard) tell(key, false);
}

void Keys::releaseAll() {
    while (!mPressed.empty()) release(mPressed.begin()->first);
}

void Keys::write(const std::string& text) {
    if (mWriter) the<ErrorTrap>().run("writing", [&] { mWriter->write(text); });
}

void Keys::erase() {
    if (mWriter) the<ErrorTrap>().run("writing", [&] { mWriter->erase(); });
}

void Keys::confirm() {
    if (mWriter) the<ErrorTrap>().run("writing", [&] { mWriter->confirm(); });
}

void Keys::setWriter(Writer* writer) {
    if (writer != nullptr) releaseAll();
    mWriter = writer;
}

}  // namespace engine
