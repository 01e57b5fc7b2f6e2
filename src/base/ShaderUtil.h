#pragma once

#include <string>

#include "engine/scene/Node.h"

namespace game {

/// Draws nodes with programs of their own. What is done is grey:
///
///     picture->setShader(
///         createShaderProgram("res/shader/default.vsh", "res/shader/greyScale.fsh"));

/// The name of the program made of these two files.
std::string createShaderProgram(const std::string& vertexFile, const std::string& fragmentFile);
/// Gives the program to a node and to everything below it; nothing for none.
void setNodeTreeShader(engine::Node* node, const std::string& program);

}  // namespace game
