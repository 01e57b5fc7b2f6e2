/*
 * Loads one armature for each profession from 1 to Count, one after the other, and shows them by
 * tag. Each figure read starts the next step, and the step beyond Count calls `done`. The tag
 * given while loading is what show() looks for, so a figure that is not there is passed over.
 */
#include "src/ui/roles/RoleFigures.h"

#include <string>

#include "engine/armature/ArmatureCache.h"
#include "engine/base/Services.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

void RoleFigures::load(Node* panel, std::function<void()> done) {
    mPanel = panel;
    loadNext(1, std::move(done));
}

void RoleFigures::loadNext(int profession, std::function<void()> done) {
    if (profession > Count) return done();
    // Profession 1 gives the id "100000" and the name "Establish100000".
    const std::string id = std::to_string(profession) + "00000";
    const std::string name = "Establish" + id;
    const std::string file = "res/role/" + id + "/" + name + ".export";
    whenFigureIsRead(this, file, [this, profession, name, done = std::move(done)] {
        // When the panel is gone the chain ends here, and `done` is not called.
        if (!mPanel) return;
        // A figure that cannot be made is left out, but the chain still goes on to the next one.
        if (const auto figure = the<ArmatureCache>().create(name)) {
            figure->setScale(1.4f);
            figure->setTag(profession);
            figure->setVisible(false);
            if (const Node* place = findNodeByName(mPanel.get(), "role")) {
                figure->setPosition(place->position());
            }
            mPanel->addChild(figure);
            figure->play("stand");
        }
        loadNext(profession + 1, done);
    });
}

void RoleFigures::show(int profession) {
    if (!mPanel) return;
    for (int each = 1; each <= Count; ++each) {
        if (Node* figure = mPanel->childByTag(each)) figure->setVisible(each == profession);
    }
    if (Node* shadow = findNodeByName(mPanel.get(), "shadow")) {
        shadow->setVisible(profession >= 1 && profession <= Count);
    }
}

}  // namespace game
