/*
 * Loads a figure in the background and puts it into the box only if nothing has replaced the
 * request meanwhile. Showing and clearing both raise one counter, which a finished load compares
 * with the value it captured.
 */
#include "src/ui/common/motion/FigurePreview.h"

#include "src/tables/Tables.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

void FigurePreview::show(const std::string& armatureId, const Preview& placement,
                         std::function<void(Armature&)> shown) {
    clear();
    const ArmatureRow* row = the<Tables>().TB_armature.find(armatureId);
    if (row == nullptr) return;
    whenFigureIsRead(this, row->armatureFile, [=, this, asked = mLatest] {
        // The box is held weakly and may have gone while the file was read.
        const auto made = asked == mLatest && mBox ? createArmature(armatureId) : nullptr;
        if (!made) return;
        made->setScale(static_cast<float>(placement.scale));
        made->setPosition({mBox->contentSize().width / 2 + static_cast<float>(placement.x),
                           static_cast<float>(placement.y)});
        mFigure = mBox->add(made);
        made->play(made->hasMovement("stand") ? "stand" : "");
        if (shown) shown(*made);
    });
}

void FigurePreview::clear() {
    // Raised before the id is looked up, so even an unknown id outdates a load under way.
    ++mLatest;
    if (mFigure) mFigure->removeFromParent();
    mFigure.reset();
}

}  // namespace game
