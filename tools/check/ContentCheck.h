#pragma once

#include <string>
#include <vector>

namespace engine {
class Files;
}

namespace game {

/// Everything that is wrong with the designers' tables in `files`, a line each: values that cannot
/// be read; and if there are none, what the subjects of `Subjects.h` find.
std::vector<std::string> contentMistakes(const engine::Files& files);

}  // namespace game
