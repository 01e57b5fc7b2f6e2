#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/armature/Armature.h"

namespace engine {

/// The figures that can be made, by name. Files are counted: one owner's release does not take a
/// file that another still uses, and a shown figure stays whole in any case.
class ArmatureCache {
public:
    /// Reads the file now. A missing or broken one is logged and gives no figures.
    void add(const std::string& path);
    /// Reads it in the background and calls `done` on the game thread, in the order asked, also when
    /// the file was held already, is missing or is broken. Wrap `done` in `whileAlive`.
    void addInBackground(const std::string& path, std::function<void()> done);
    void remove(const std::string& path);

    /// None for an unknown name.
    std::shared_ptr<Armature> create(const std::string& name) const;
    bool has(const std::string& name) const;

private:
    struct File;
    std::unordered_map<std::string, std::shared_ptr<File>> mFiles;
    std::unordered_map<std::string, std::shared_ptr<const ArmatureData>> mFigures;
};

}  // namespace engine
