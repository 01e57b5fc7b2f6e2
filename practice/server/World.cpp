#include "practice/server/World.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/data/MessagePack.h"
#include "engine/file/Files.h"

namespace practice {

namespace {

constexpr std::int64_t FirstId = 10001;

bool isReadable(const std::string& packed) {
    try {
        return engine::unpackMessage(packed).isTable();
    } catch (const engine::Error&) {
        return false;
    }
}

}  // namespace

World::World(std::filesystem::path file) : mFile(std::move(file)), mData(Value::table()) {
    if (mFile.empty() || !std::filesystem::exists(mFile)) return;
    mData = engine::unpackMessage(engine::readWhole(mFile));
    engine::check(mData.isTable(), mFile.string() + " holds no world");
}

std::int64_t World::playerNamed(const std::string& name) const {
    for (const auto& [id, player] : players().entries()) {
        if (player["basic"]["name"].text() == name) return id.whole();
    }
    return 0;
}

std::int64_t World::newId() {
    const std::int64_t id = mData["lastId"].whole(FirstId - 1) + 1;
    mData.set("lastId", id);
    return id;
}

void World::save() {
    if (mFile.empty() || mData == mSaved) return;
    mSaved = mData;
    const std::string packed = engine::packMessage(mData);
    if (!isReadable(packed)) {
        engine::log::line("the world could not be read again, so " + mFile.string() +
                          " stays as it was");
    } else if (!engine::writeWhole(mFile, packed)) {
        engine::log::complain("cannot write " + mFile.string());
        mSaved = {};
    }
}

}  // namespace practice
