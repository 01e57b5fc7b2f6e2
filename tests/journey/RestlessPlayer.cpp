/*
 * Plays at random: each act writes, presses a key or moves one finger on the screen in front.
 * Fingers and keys may stay down from one act to the next, so gestures arise over several acts,
 * and letGo ends whatever is still held. Places are chosen with a leaning towards widgets that
 * have been tried least, so that the rare ones get their turn.
 */
#include "tests/journey/RestlessPlayer.h"

#include <algorithm>
#include <vector>

#include "engine/base/Services.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/play/Seen.h"
#include "engine/scene/Director.h"
#include "engine/widget/Widget.h"

namespace journey {

using namespace engine;

void RestlessPlayer::act(const Node& front) {
    // Writing is considered only while something takes text; the other draws are made when it is
    // passed over.
    if (the<Keys>().writer() != nullptr && happens(50)) return write();
    if (happens(8)) return pressKey();
    touch(front);
}

void RestlessPlayer::letGo() {
    for (std::size_t i = 0; i < mFingers.size(); ++i) {
        if (mFingers[i].isDown) the<Touches>().cancelled(static_cast<int>(i));
        // Marked as up, so that the next act with this finger begins a new touch and does not move
        // a cancelled one.
        mFingers[i].isDown = false;
    }
    the<Keys>().releaseAll();
}

void RestlessPlayer::touch(const Node& front) {
    // Most of the time there is one finger.
    const auto number = happens(80) ? 0 : mChance.whole(1, std::ssize(mFingers) - 1);
    Finger& finger = mFingers[static_cast<std::size_t>(number)];
    const int id = static_cast<int>(number);
    if (!finger.isDown) {
        finger = {true, somewhere(front)};
        the<Touches>().began(id, finger.place);
        // Mostly the finger is lifted at once, which makes a tap. Otherwise it stays down, and a
        // later act drags or lifts it.
        if (!happens(80)) return;
    } else if (happens(25)) {
        finger.place = somewhere(front);
        return the<Touches>().moved(id, finger.place);
    }
    finger.isDown = false;
    the<Touches>().ended(id, finger.place);
}

void RestlessPlayer::write() {
    static const std::array<std::string, 7> Words = {
        "云游客", "a", "7", " ", "𠀋𠮷", "'; --", "非常长的一个名字啊啊啊"};
    // The chances follow one another: the second 20 applies to the 80 that the first leaves, and
    // so makes 16 of a hundred.
    if (happens(20)) return the<Keys>().edit(EditKey::Enter);
    if (happens(20)) return the<Keys>().edit(EditKey::Backspace);
    if (happens(20)) return the<Keys>().edit(happens(50) ? EditKey::Left : EditKey::Up);
    if (happens(10)) return the<Keys>().compose("ni hao", 2);
    the<Keys>().write(Words[static_cast<std::size_t>(mChance.whole(0, std::ssize(Words) - 1))]);
}

void RestlessPlayer::pressKey() {
    constexpr std::string_view Keyboard = "wasdjkluio 1234";
    const char key = Keyboard[static_cast<std::size_t>(mChance.whole(0, std::ssize(Keyboard) - 1))];
    if (happens(50)) {
        the<Keys>().press(key);
    } else {
        // May release a key that is not down; what stays pressed is left to letGo.
        the<Keys>().release(key);
    }
}

Point RestlessPlayer::somewhere(const Node& front) {
    // The kind of screen goes into the name, so buttons of the same name on two screens are
    // counted apart.
    const std::string kind = front.className() + " ";
    std::map<std::string, std::vector<const Node*>> things;
    for (const Node* node : allShown(front)) {
        const auto* widget = dynamic_cast<const Widget*>(node);
        if (widget != nullptr && widget->isTouchEnabled() && isWithinReach(*node))
            things[kind + node->name()].push_back(node);
    }
    // Widgets of one name form one thing, so a list of fifty like rows is no likelier than a
    // single button. Now and then the touch goes anywhere on the screen instead.
    if (!things.empty() && happens(90)) {
        const auto any = [&] {
            return std::next(things.begin(), mChance.whole(0, std::ssize(things) - 1));
        };
        const auto& [name, alike] =
            *std::min({any(), any(), any()}, [this](const auto& one, const auto& other) {
                // The least tried of three draws wins. A name not met before starts at 0 and so
                // beats any that was tried, yet the draws keep the choice from becoming a fixed
                // round.
                return mTries[one->first] < mTries[other->first];
            });
        ++mTries[name];
        return middleOf(*alike[static_cast<std::size_t>(mChance.whole(0, std::ssize(alike) - 1))]);
    }
    constexpr Size Screen = Director::DesignSize;
    return {static_cast<float>(mChance.real()) * Screen.width,
            static_cast<float>(mChance.real()) * Screen.height};
}

}  // namespace journey
