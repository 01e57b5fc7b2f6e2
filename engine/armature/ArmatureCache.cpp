#include "engine/armature/ArmatureCache.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"

namespace engine {

ArmatureCache::Reading ArmatureCache::read(const std::string& path) {
    try {
        const std::string content = the<Files>().read(path);
        check(!content.empty(), "no such file");
        return {readArmatures(content, path), ""};
    } catch (const std::exception& error) {
        if (the<Files>().fallBack(path)) return read(path);
        return {{}, error.what()};
    }
}

void ArmatureCache::take(File& file, const std::string& path, Reading reading) {
    if (file.isRead) return;
    file.isRead = true;
    file.figures = std::move(reading.figures);
    if (!reading.fault.empty()) log::complain("Figure " + path + ": " + reading.fault);
}

void ArmatureCache::readPictures(File& file, std::function<void()> done) {
    file.pictures.clear();
    for (const auto& figure : file.figures) {
        file.pictures.push_back(the<TextureCache>().preload(figure->sheet));
    }
    // Comes behind the pictures, also when there are none.
    the<TextureCache>().preload("", std::move(done));
}

void ArmatureCache::add(const std::string& path) {
    std::shared_ptr<File>& file = mFiles[path];
    if (!file) file = std::make_shared<File>();
    ++file->users;
    if (!file->isRead) take(*file, path, read(path));
}

void ArmatureCache::addInBackground(const std::string& path, std::function<void()> done) {
    std::shared_ptr<File>& file = mFiles[path];
    if (!file) file = std::make_shared<File>();
    ++file->users;
    // Made before the worker, so that both outlive it.
    the<Files>();
    Director& director = the<Director>();
    if (!mWorker) mWorker = std::make_unique<Worker>();
    // A held file takes the same way, so that the answers keep their order.
    const bool isHeld = file->isRead;
    done = [waiting = mWaiting, done] { done(); };
    mWorker->run([path, file, isHeld, &director, done = std::move(done)]() mutable {
        auto reading = std::make_shared<Reading>(isHeld ? Reading{} : read(path));
        // Handed back, so that no picture ends on this thread.
        director.post([path, file = std::move(file), isHeld, reading, done = std::move(done)] {
            if (!isHeld) take(*file, path, std::move(*reading));
            readPictures(*file, done);
        });
    });
}

void ArmatureCache::remove(const std::string& path) {
    const auto file = mFiles.find(path);
    if (file != mFiles.end() && --file->second->users == 0) mFiles.erase(file);
}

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
