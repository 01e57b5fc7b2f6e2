#pragma once

#include <memory>
#include <string>

#include "engine/data/Value.h"
#include "engine/widget/Widget.h"

namespace engine {

/// The widgets that `layout` describes; none, and a line in the log that names `path`, when it
/// describes none.
std::shared_ptr<Widget> buildWidgets(const Value& layout, const std::string& path);

}  // namespace engine
