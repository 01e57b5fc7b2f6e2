#pragma once

#include <memory>
#include <string>

#include "engine/armature/Armature.h"

namespace game {

/// The figure that the designers list under this id, loaded now if it was not before; none when
/// there is no such figure.
std::shared_ptr<engine::Armature> createArmature(const std::string& armatureId);

}  // namespace game
