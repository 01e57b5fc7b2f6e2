#include "src/world/resources/Figures.h"

#include "engine/armature/ArmatureCache.h"
#include "engine/base/Services.h"
#include "src/tables/Tables.h"

using engine::the;

namespace game {

std::shared_ptr<engine::Armature> createArmature(const std::string& armatureId) {
    const ArmatureRow* row = the<Tables>().TB_armature.find(armatureId);
    if (row == nullptr) return nullptr;
    the<engine::ArmatureCache>().add(row->armatureFile);
    return the<engine::ArmatureCache>().create(row->armature);
}

}  // namespace game
