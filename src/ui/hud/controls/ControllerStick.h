#pragma once

#include "engine/base/Geometry.h"

namespace engine {
class Widget;
}

namespace game {

/// The virtual stick: it turns a finger, or the keys w a s d, into one of eight directions and has
/// the hero walk that way. It stays where the layout has put it.
class ControllerStick {
public:
    /// The layer's origin is the middle of the ring.
    explicit ControllerStick(engine::Widget& stickLayer);

    // A finger, by its place on the screen
    /// Whether it may take hold of the stick there: anywhere in the lower left quarter, and on the
    /// border beside it.
    static bool isActiveAt(engine::Point point);
    void activeAt(engine::Point point);
    void updatePosition(engine::Point point);
    /// The finger is gone. Keys that are held lead on; without any the hero stops.
    void release();
    /// Lets go. The hero stops, also when he was being walked to a quest.
    void inactive();
    /// True while a finger holds it; keys do not count.
    bool isActiveState() const { return mIsActive; }

    // Keys
    /// Whether they lead anywhere. In town they walk nobody behind a window.
    static bool heedsKeys();
    /// Goes where those that are held down lead. When they lead nowhere, a finger leads again, and
    /// without one he stops.
    void followKeys();

    /// Has a hero who was not the player's to steer go where a finger or the keys point already.
    void takeUp();
    /// Ends what a finger or the keys have begun. A walk that is not the stick's goes on.
    void letGo();
    /// The direction of the walk; zero while the stick is not pushed far enough for one.
    engine::Point getFormatMoveOffset() const;
    /// The nearest of the eight directions, one unit long; up for no offset.
    static engine::Point snapped(engine::Point offset);

private:
    static engine::Point wayOfKeys();
    /// Where the keys lead, or else the finger.
    void lead();
    void push(engine::Point offset);
    void showHeld(bool isHeld);

    engine::Widget& mLayer;
    engine::Widget& smallIcon;
    engine::Widget& bigIcon;
    engine::Widget& bigActiveIcon;
    bool mIsActive = false;
    /// From the middle of the ring, and so is the finger that holds it.
    engine::Point mOffset;
    engine::Point mFinger;
};

}  // namespace game
