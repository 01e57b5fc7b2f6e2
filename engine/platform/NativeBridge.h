#pragma once

#include <string>
#include <vector>

#include "engine/data/Value.h"

namespace engine {

/// The way to the phone's own side, where the operator's code lives. This one is for machines that
/// have none: it calls nothing. On phones `JavaBridge` stands in its place.
class NativeBridge {
public:
    struct Answer {
        /// Whether the method was there and ended well.
        bool called = false;
        Value value;
    };

    virtual ~NativeBridge() = default;
    virtual bool isPresent() const { return false; }
    /// Calls a static method: "com/example/Shop", "open", {7, "sword"}, "(ILjava/lang/String;)V".
    virtual Answer callStatic(const std::string& /*classPath*/, const std::string& /*method*/,
                              const std::vector<Value>& /*arguments*/,
                              const std::string& /*signature*/) {
        return {};
    }
};

}  // namespace engine
