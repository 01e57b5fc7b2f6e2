#pragma once

#include "engine/widget/Text.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

class UIBag;

/// A veil over the bag, to which it is added as a child: only the worn slots stay lit, and the
/// player chooses the one whose piece is to be replaced. It takes all touches, and ends the
/// bag's replace mode when it leaves.
class UIBagOcc : public engine::Node {
public:
    explicit UIBagOcc(UIBag& bag) : mBag(bag) {}

    /// Draws a piece over that slot's hole.
    void drawSlot(int slot, const ItemRecord& item);

protected:
    void onEnter() override;

private:
    engine::Rect holeOf(int slot) const;
    void addVeil();
    void onLifted(engine::Point place);
    void leave();

    UIBag& mBag;
    engine::Text* mPrompt = nullptr;
};

}  // namespace game
