/*
 * Keeps a table of values in memory, read from a JSON file at the start and written back whole.
 * `set` only marks a change; `flush`, also called by the destructor, does the writing.
 */
#include "engine/file/Storage.h"

#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/file/Files.h"

namespace engine {

Storage::Storage(std::filesystem::path file) : mFile(std::move(file)), mValues(Value::table()) {
    std::error_code failure;
    // No file is the normal first start and is not logged. When the lookup itself fails, reading
    // is still tried.
    if (!std::filesystem::exists(mFile, failure) && !failure) return;
    const auto read = readJson(readWhole(mFile));
    if (read && read->isTable()) {
        mValues = *read;
    } else {
        log::complain("the stored settings are unreadable and start anew");
    }
}

Storage::~Storage() {
    flush();
}

std::string Storage::text(const std::string& key, const std::string& otherwise) const {
    return mValues[key].text(otherwise);
}

std::int64_t Storage::whole(const std::string& key, std::int64_t otherwise) const {
    // What a real number can't hold was stored as its digits.
    const auto exact = Key(mValues[key].text()).twin();
    return exact ? exact->whole() : mValues[key].whole(otherwise);
}

void Storage::set(const std::string& key, Value value) {
    // Setting an equal value causes no write.
    if (mValues[key] == value) return;
    mValues.set(key, std::move(value));
    mChanged = true;
}

void Storage::flush() {
    if (!mChanged) return;
    std::error_code ignored;
    std::filesystem::create_directories(mFile.parent_path(), ignored);
    if (writeWhole(mFile, writeJson(mValues, true))) {
        // Cleared only after success, so that the next `flush` tries again.
        mChanged = false;
    } else {
        log::complain("the settings cannot be stored");
    }
}

}  // namespace engine
