/*
 * Keeps figure files by path with a count of their users, and makes figures out of them by name. A
 * file comes in at once through `add`, or through a `Load` that a worker fills and `answer` hands
 * out on the game thread. Both ways end in `take`, which fills a `File` just once. The worker
 * writes to nothing but its own `Load`, so the maps and counts need no lock.
 */
#include "engine/armature/ArmatureCache.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"

namespace engine {

// An empty file counts as missing. After a failure it starts over as long as `fallBack` agrees,
// and only then gives the fault back as text.
ArmatureCache::Reading ArmatureCache::read(const std::string& path) {
    try {
        const std::string content = the<Files>().read(path);
        check(!content.empty(), "no such file");
        return {the<FigureReader>().read(content, path), "", {}};
    } catch (const std::exception& error) {
        if (the<Files>().fallBack(path)) return read(path);
        return {{}, error.what(), {}};
    }
}

// Two loads of one path can be under way together. The first one answered fills the file and the
// later reading is dropped. A broken file counts as read too, so it is not tried again while it is
// held.
void ArmatureCache::take(File& file, const std::string& path, Reading reading) {
    if (file.isRead) return;
    file.isRead = true;
    file.figures = std::move(reading.figures);
    if (!reading.fault.empty()) log::complain("Figure " + path + ": " + reading.fault);
}

// The user is counted even when reading fails, so each call needs its own `remove`.
void ArmatureCache::add(const std::string& path) {
    std::shared_ptr<File>& file = mFiles[path];
    if (!file) file = std::make_shared<File>();
    ++file->users;
    if (!file->isRead) take(*file, path, read(path));
}

void ArmatureCache::addInBackground(const std::string& path, std::function<void()> done) {
    constexpr int Threads = 3;
    std::shared_ptr<File>& file = mFiles[path];
    if (!file) file = std::make_shared<File>();
    ++file->users;
    // The deque holds pointers, so this reference stays good while other loads come and go.
    Load& load = *mLoads.emplace_back(
        std::make_unique<Load>(Load{path, file, std::move(done), {file->figures, "", {}}}));
    // Made before the worker, so that they outlive it.
    the<Files>();
    the<FigureReader>();
    Director& director = the<Director>();
    if (!mWorker) mWorker = std::make_unique<Worker>(Threads);
    const auto arrive = whileAlive(this, [this, &load] {
        load.hasArrived = true;
        answer();
    });
    // A held file takes the same way, so that the answers keep their order.
    mWorker->run([&load, &director, arrive, isHeld = file->isRead,
                  readsPictures = the<TextureCache>().readsAhead() && file->pictures.empty()] {
        if (!isHeld) load.reading = read(load.path);
        for (const auto& figure : load.reading.figures) {
            // One entry a figure, empty or not, because `holdPictures` pairs both lists by index.
            load.reading.pictures.push_back(readsPictures ? TextureCache::readAhead(figure->sheet)
                                                          : std::nullopt);
        }
        director.post(arrive);
    });
}

// If the second of three loads arrives first, nothing happens; when the first arrives, both are
// answered and the third still waits. Each load leaves the queue before its `done` runs, so that
// `done` may ask for more.
void ArmatureCache::answer() {
    while (!mLoads.empty() && mLoads.front()->hasArrived) {
        const std::unique_ptr<Load> load = std::move(mLoads.front());
        mLoads.pop_front();
        // Has to come before `take`, which moves the figures out of the reading.
        holdPictures(*load->file, load->reading);
        take(*load->file, load->path, std::move(load->reading));
        the<ErrorTrap>().run("loaded figure", load->done);
    }
}

void ArmatureCache::holdPictures(File& file, Reading& reading) {
    if (!file.pictures.empty()) return;
    for (std::size_t i = 0; i < reading.figures.size(); ++i) {
        const auto sheet = the<TextureCache>().get(reading.figures[i]->sheet);
        std::optional<Texture::Supply>& pixels = reading.pictures[i];
        if (sheet && pixels && sheet->isUnread()) sheet->supply(std::move(*pixels));
        file.pictures.push_back(sheet);
    }
}

// A load under way shares the file, so it is still answered after the last user has gone.
void ArmatureCache::remove(const std::string& path) {
    const auto file = mFiles.find(path);
    if (file != mFiles.end() && --file->second->users == 0) mFiles.erase(file);
}

// Goes by path, so of two figures with the same name the one in the first path wins.
std::shared_ptr<const ArmatureData> ArmatureCache::find(const std::string& name) const {
    for (const auto& [path, file] : mFiles) {
        for (const auto& figure : file->figures) {
            if (figure->name == name) return figure;
        }
    }
    return nullptr;
}

std::shared_ptr<Armature> ArmatureCache::create(const std::string& name) const {
    std::shared_ptr<const ArmatureData> data = find(name);
    return data ? make<Armature>(std::move(data)) : nullptr;
}

}  // namespace engine
