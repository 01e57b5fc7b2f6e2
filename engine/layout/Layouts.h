#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/widget/Widget.h"

namespace engine {

/// Builds widget trees from layout files. "json" files hold the text form, "bin" files the binary
/// one; another ending builds nothing. A file is read once; every further tree is a copy.
class Layouts {
public:
    /// The tree with its authored names, texts and places, its root at (0, 0); none, and a line in the
    /// log, when the file is missing or broken.
    std::shared_ptr<Widget> load(const std::string& path);
    /// Forgets what was read, so that changed files are read anew.
    void clear() { mRead.clear(); }

private:
    std::unordered_map<std::string, std::shared_ptr<Widget>> mRead;
};

}  // namespace engine
