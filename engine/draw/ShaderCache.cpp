/*
 * Keeps the text of shader programs under numbers, which are their places in the list plus one, so
 * 0 stays free for the usual shader.
 */
#include "engine/draw/ShaderCache.h"

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/file/Files.h"

namespace engine {

void ShaderCache::add(const std::string& name, const std::string& vertexFile,
                      const std::string& fragmentFile) {
    if (mNumbers.contains(name)) return;
    Source source{name, the<Files>().read(vertexFile), the<Files>().read(fragmentFile)};
    // Nothing is stored on failure, so the name stays unknown, number gives 0 for it, and it can
    // be added again later.
    if (source.vertex.empty() || source.fragment.empty()) {
        log::complain("no such shader: " + vertexFile + ", " + fragmentFile);
        return;
    }
    mSources.push_back(std::move(source));
    mNumbers[name] = static_cast<int>(mSources.size());
}

int ShaderCache::number(std::string_view name) const {
    if (name.empty()) return 0;
    const auto found = mNumbers.find(name);
    return found == mNumbers.end() ? 0 : found->second;
}

}  // namespace engine
