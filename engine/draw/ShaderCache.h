#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Programs for the graphics card that nodes can be drawn with instead of the usual one:
///
///     the<ShaderCache>().add("grey", "res/shader/default.vsh", "res/shader/greyScale.fsh");
///     node->setShader("grey");
///
/// A vertex file gets the attributes `place` (design units), `pixel` (texture coordinates) and
/// `tint`, and the uniform `projection`; a fragment file the uniform `picture`.
class ShaderCache {
public:
    struct Source {
        std::string name;
        std::string vertex;
        std::string fragment;
    };

    /// Reads both files. Adding a name again changes nothing.
    void add(const std::string& name, const std::string& vertexFile,
             const std::string& fragmentFile);
    /// The number of a shader, from 1; 0, the usual one, for an empty or unknown name.
    int number(std::string_view name) const;
    const Source& source(int number) const { return mSources[number - 1]; }

private:
    std::vector<Source> mSources;
    std::map<std::string, int, std::less<>> mNumbers;
};

}  // namespace engine
