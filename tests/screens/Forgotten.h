#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/Node.h"

namespace game {

/// All layouts by their paths, with placeholders that nobody sees where code has to fill something
/// in: two blanks for a named text that is empty, a number or "—", and another spelling of its path
/// for a named picture that is of an item or a hero. One without a picture gets a transparent one.
const std::map<std::string, std::string>& layoutsWithPlaceholders();

/// What the code of `screen`, built from these layouts, has forgotten, a sentence each: texts and
/// pictures that are still placeholders, and bright buttons that hear no tap.
std::vector<std::string> forgottenOn(const engine::Node& screen);

}  // namespace game
