/*
 * Registers a program in the shared shader cache under a name joined from both file names. Nodes
 * get that name: first the node itself, then its children, level by level.
 */
#include "src/base/ShaderUtil.h"

#include "engine/base/Services.h"
#include "engine/draw/ShaderCache.h"

namespace game {

std::string createShaderProgram(const std::string& vertexFile, const std::string& fragmentFile) {
    const std::string name = vertexFile + " " + fragmentFile;
    engine::the<engine::ShaderCache>().add(name, vertexFile, fragmentFile);
    return name;
}

void setNodeTreeShader(engine::Node* node, const std::string& program) {
    if (node == nullptr) return;
    node->setShader(program);
    for (const auto& child : node->children()) setNodeTreeShader(child.get(), program);
}

}  // namespace game
