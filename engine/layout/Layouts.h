#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/data/Value.h"
#include "engine/widget/Widget.h"

namespace engine {

/// Builds widget trees from layout files. docs/layouts.md tells how these are written. A file is
/// read once, however many trees are built from it. A downloaded one that is broken, lacks a name or
/// tag of the packaged one, or has it on another kind of widget gives way to that.
class Layouts : public Owner {
public:
    enum class Form { Text, Binary };

    /// The tree with its authored names, texts and places, its root at (0, 0); none, and a line in
    /// the log, when the file is missing or broken. "json" files hold the text form, "bin" files
    /// the binary one; another ending builds nothing.
    std::shared_ptr<Widget> load(const std::string& path);
    /// The same for a file whose ending does not tell its form.
    std::shared_ptr<Widget> load(const std::string& path, Form form);
    /// Forgets what was read, so that changed files are read anew.
    void clear();

private:
    std::unordered_map<std::string, Value> mRead;
    /// A list that loads its row a hundred times gets copies of one tree. The trees are kept for
    /// this step only, because they hold on to their pictures.
    std::unordered_map<std::string, std::shared_ptr<Widget>> mBuilt;
};

}  // namespace engine
