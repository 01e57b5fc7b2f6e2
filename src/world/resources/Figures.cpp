/*
 * Makes armatures from files that are either loaded on the spot and held until `releaseAll`, or
 * read in the background and removed after one use.
 */
#include "src/world/resources/Figures.h"

#include <utility>

#include "engine/armature/ArmatureCache.h"
#include "engine/base/Services.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

std::shared_ptr<Armature> createArmature(const std::string& armatureId) {
    const ArmatureRow* row = the<Tables>().TB_armature.find(armatureId);
    return row ? createArmature(row->armatureFile, row->armature) : nullptr;
}

std::shared_ptr<Armature> createArmature(const std::string& file, const std::string& name) {
    the<FigureFiles>().hold(file);
    return the<ArmatureCache>().create(name);
}

void whenFigureIsRead(const Owner* owner, const std::string& file, std::function<void()> make) {
    const auto finish = [file, make = whileAlive(owner, std::move(make))]() mutable {
        make();
        // Stands outside `whileAlive`, so the file is given back even when the owner has ended.
        the<ArmatureCache>().remove(file);
    };
    the<ArmatureCache>().addInBackground(file, finish);
}

void FigureFiles::hold(const std::string& file) {
    // A loaned file that is still being read is held all the same, as the caller needs it now.
    if (mOnLoan.contains(file) && the<ArmatureCache>().isRead(file)) return;
    if (mFiles.insert(file).second) the<ArmatureCache>().add(file);
}

void FigureFiles::releaseAll() {
    for (const std::string& file : std::exchange(mFiles, {})) the<ArmatureCache>().remove(file);
}

}  // namespace game
