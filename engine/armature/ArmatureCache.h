#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/armature/Armature.h"
#include "engine/base/Worker.h"
#include "engine/draw/Texture.h"

namespace engine {

/// The figures that can be made, by name. Files are counted: one owner's release does not take a
/// file that another still uses, and a shown figure stays whole in any case.
class ArmatureCache : public Owner {
public:
    /// Reads the file now. A missing or broken one is logged and gives no figures.
    void add(const std::string& path);
    /// Reads it and its pictures in the background and calls `done` on the game thread, in the
    /// order asked, also when the file was held already, is missing or is broken. Wrap `done` in
    /// `whileAlive`.
    void addInBackground(const std::string& path, std::function<void()> done);
    void remove(const std::string& path);
    /// Whether that file is held and its figures can be made.
    bool isRead(const std::string& path) const {
        return mFiles.contains(path) && mFiles.at(path)->isRead;
    }
    /// How many files are held.
    std::size_t count() const { return mFiles.size(); }
    /// Whether somebody still waits for a file that is read in the background.
    bool isLoading() const { return !mLoads.empty(); }

    /// None for an unknown name.
    std::shared_ptr<Armature> create(const std::string& name) const;
    bool has(const std::string& name) const { return find(name) != nullptr; }

private:
    using Figures = std::vector<std::shared_ptr<const ArmatureData>>;
    struct File {
        int users = 0;
        bool isRead = false;
        Figures figures;
        /// Kept, so that no fight stops for the first look of a figure.
        std::vector<std::shared_ptr<Texture>> pictures;
    };
    /// What came out of reading a file, on whatever thread.
    struct Reading {
        Figures figures;
        std::string fault;
        std::vector<std::optional<Texture::Supply>> pictures;
    };
    /// A file on its way, for somebody who waits.
    struct Load {
        std::string path;
        std::shared_ptr<File> file;
        std::function<void()> done;
        Reading reading;
        bool hasArrived = false;
    };
    static Reading read(const std::string& path);
    static void take(File& file, const std::string& path, Reading reading);
    static void holdPictures(File& file, Reading& reading);
    /// All whose turn has come.
    void answer();
    std::shared_ptr<const ArmatureData> find(const std::string& name) const;

    std::map<std::string, std::shared_ptr<File>> mFiles;
    /// In the order asked. Files are read side by side, and a quick one waits for those before it.
    std::deque<std::unique_ptr<Load>> mLoads;
    std::unique_ptr<Worker> mWorker;
};

}  // namespace engine
