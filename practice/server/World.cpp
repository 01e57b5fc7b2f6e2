/*
 * Holds the world as one table in memory and as one packed file on disk. Opening finds the real
 * path, locks it and only then reads. Saving compares the table with what was last written, proves
 * that the packed form can be read, puts a stranger's file aside and then writes. The destructor
 * gives up the lock but saves nothing, so whoever owns the world must call save before.
 */
#include "practice/server/World.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/data/MessagePack.h"
#include "engine/file/Files.h"

namespace practice {

namespace {

constexpr std::int64_t FirstId = 10001;

/// Far more than all the players that there may be need, and less than a file may have.
constexpr std::size_t LargestWorld = 200 << 20;

/// Nothing, or at least no table, for what is no world.
Value unpackWorld(const std::string& packed) {
    try {
        // The limit holds for saving too, since save unpacks its own result here: a world that has
        // grown too large is refused while the old file still stands.
        return packed.size() <= LargestWorld ? engine::unpackMessage(packed) : Value();
    } catch (const engine::Error&) {
        return {};
    }
}

/// Where the file lies, or will lie. So a link to another disk stays one, and a world with two
/// names has one lock.
std::filesystem::path behindLinks(std::filesystem::path file) {
    while (!exists(file) && is_symlink(file)) file = file.parent_path() / read_symlink(file);
    // Weakly, because the file itself need not exist yet.
    return weakly_canonical(file);
}

Value readWorld(const std::filesystem::path& file) {
    const bool isReadable = eaccess(file.c_str(), R_OK) == 0;
    // Taken at once, before other calls can change errno.
    const std::string reason = std::strerror(errno);
    engine::check(isReadable, "cannot read " + file.string() + ": " + reason);
    Value world = unpackWorld(engine::readWhole(file));
    if (world.isTable()) return world;
    throw engine::Error(file.string() +
                        " holds no world that can be read. It stays as it is; give it "
                        "another name to begin anew.");
}

}  // namespace

World::World(std::filesystem::path file) : mFile(std::move(file)), mData(Value::table()) {
    if (mFile.empty()) return;
    mFile = behindLinks(mFile);
    // Comes before the look at the file, so that no other server can write it between the reading
    // and the locking.
    lock();
    if (!std::filesystem::exists(mFile)) {
        engine::log::line("there is no " + mFile.string() + " yet, so a new world begins");
        return;
    }
    // The time is noted before the reading: a file replaced in between then counts as somebody
    // else's at the next save.
    mWritten = last_write_time(mFile);
    mData = readWorld(mFile);
}

World::~World() {
    if (mLock >= 0) close(mLock);
}

void World::lock() {
    // A file of its own, so that a world that does not exist yet can be locked too.
    const std::string path = mFile.string() + ".lock";
    mLock = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    const std::string reason = std::strerror(errno);
    engine::check(mLock >= 0, "cannot open " + path + ": " + reason);
    if (flock(mLock, LOCK_EX | LOCK_NB) == 0) return;
    // Closed by hand, for the destructor does not run when the constructor throws.
    close(mLock);
    throw engine::Error(mFile.string() + " is open in another practice server");
}

std::int64_t World::playerNamed(const std::string& name) const {
    for (const auto& [id, player] : players().entries()) {
        if (player["basic"]["name"].text() == name) return id.whole();
    }
    return 0;
}

std::int64_t World::newId(std::int64_t least) {
    // With "lastId" at 10005 and `least` at 20000 this gives 20000, and the next call gives 20001
    // even without a `least`.
    const std::int64_t id = std::max(mData["lastId"].whole(FirstId - 1) + 1, least);
    mData.set("lastId", id);
    return id;
}

bool World::keepWhatOthersPutThere() {
    std::error_code failure;
    const auto written = last_write_time(mFile, failure);
    if (failure || written == mWritten) return true;
    const std::string found = mFile.string() + ".found";
    // Last time's may be read-only, as backups are.
    std::filesystem::remove(found, failure);
    // A copy, for the writing that follows may fail.
    copy_file(mFile, found, failure);
    // Makes save give up, so that a file which could not be copied is not written over.
    if (failure) return false;
    // Noted even though the writing may still fail; the next try then does not copy the same file
    // again.
    mWritten = written;
    engine::log::line("somebody has replaced " + mFile.string() +
                      " while this server runs; what he put there is kept as " + found);
    return true;
}

bool World::save() {
    if (mFile.empty() || mData == mSaved) return true;
    const std::string packed = engine::packMessage(mData);
    if (!unpackWorld(packed).isTable()) {
        engine::log::complain("the world could not be read again, so " + mFile.string() +
                              " stays as it was");
        return false;
    }
    if (!keepWhatOthersPutThere() || !engine::writeWhole(mFile, packed)) {
        const std::string reason = std::strerror(errno);
        engine::log::complain("cannot write " + mFile.string() + ": " + reason);
        return false;
    }
    std::error_code ignored;
    // Without the new time the next save would take the server's own file for a stranger's.
    mWritten = last_write_time(mFile, ignored);
    // Reached only after a successful write, so a failed one leaves the difference and the next
    // save tries again.
    mSaved = mData;
    return true;
}

}  // namespace practice
