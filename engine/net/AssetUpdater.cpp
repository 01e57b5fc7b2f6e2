/*
 * Updates a resource folder through a chain of callbacks: version text, package, signature where
 * there is a key, unpacking on a worker, and at last the move into place. A step that goes wrong
 * ends the chain in fail(). The package is unpacked in the staging folder, which gets the ready
 * name once it is complete, so a ready folder that exists is a finished update. The constructor
 * relies on that to complete an install that was cut short.
 */
#include "engine/net/AssetUpdater.h"

#include <unistd.h>

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Parsing.h"
#include "engine/base/Services.h"
#include "engine/file/Files.h"
#include "engine/file/Storage.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Package.h"
#include "engine/scene/Director.h"

namespace fs = std::filesystem;

namespace engine {
namespace {

constexpr std::size_t LongestVersion = 64;

// Appends to the last name and adds no separator: "data/res" with ".ready" gives "data/res.ready",
// a sibling and not a child.
fs::path beside(fs::path folder, const char* ending) {
    folder += ending;
    return folder;
}

/// Moves every file below `from` to the same place below `to`. What stood there gives way, also a
/// file where a folder is needed and the other way round.
void moveFiles(const fs::path& from, const fs::path& to) {
    if (fs::exists(to) && !fs::is_directory(to)) fs::remove(to);
    fs::create_directories(to);
    for (const auto& entry : fs::directory_iterator(from)) {
        const fs::path target = to / entry.path().filename();
        if (entry.is_directory()) {
            moveFiles(entry.path(), target);
        } else {
            if (fs::is_directory(target)) fs::remove_all(target);
            fs::rename(entry.path(), target);
        }
    }
}

}  // namespace

// mStaging and mReady are made from mFolder, so mFolder has to stay declared before them.
AssetUpdater::AssetUpdater(fs::path folder, std::string publicKey)
    : mFolder(std::move(folder)),
      mStaging(beside(mFolder, ".staging")),
      mReady(beside(mFolder, ".ready")),
      mPublicKey(std::move(publicKey)) {
    std::error_code ignored;
    if (fs::exists(mReady, ignored)) install();
}

// The worker's job holds its own reference to the flag, and unpackEntry() looks at it after each
// block it reads, so a long unpacking ends early.
AssetUpdater::~AssetUpdater() {
    *mCancelled = true;
}

void AssetUpdater::setAddresses(std::string package, std::string versionFile) {
    mPackageAddress = std::move(package);
    mVersionAddress = std::move(versionFile);
}

// `1.2.0-b_3` passes, `1/2` does not. A line feed is refused too, so the signed text of version,
// line feed and digest can be split in one way only.
bool AssetUpdater::isVersion(const std::string& text) {
    const auto isPlain = [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') ||
               c == '.' || c == '-' || c == '_';
    };
    return !text.empty() && text.size() <= LongestVersion && text != "." && text != ".." &&
           std::all_of(text.begin(), text.end(), isPlain);
}

std::string AssetUpdater::version() {
    const std::string stored = the<Storage>().text(VersionKey);
    return isVersion(stored) ? stored : "";
}

void AssetUpdater::check() {
    if (std::exchange(mChecking, true)) return;
    the<HttpClient>().get(mVersionAddress,
                          whileAlive(this, [this](const HttpAnswer& answer) { onVersion(answer); }),
                          mTimeout);
}

void AssetUpdater::onVersion(const HttpAnswer& answer) {
    if (!answer.isGood()) return fail(Failure::Network);
    mNewVersion = trimmed(answer.body);
    if (!isVersion(mNewVersion)) return fail(Failure::BadVersion);
    if (mNewVersion == version()) return fail(Failure::NoNewVersion);

    std::error_code failure;
    // What an earlier attempt left here would otherwise be installed along with the new files.
    fs::remove_all(mStaging, failure);
    fs::create_directories(mStaging, failure);
    if (failure) return fail(Failure::CreateFile);
    the<HttpClient>().download(
        mPackageAddress, mStaging / "package.zip",
        whileAlive(this,
                   [this](int percent) {
                       if (const auto progressed = mListener.progressed) progressed(percent);
                   }),
        whileAlive(this, [this](const HttpAnswer& done) { onPackage(done); }), mTimeout);
}

void AssetUpdater::onPackage(const HttpAnswer& answer) {
    if (!answer.isGood()) return fail(Failure::Network);
    if (mPublicKey.empty()) return unpack("");
    the<HttpClient>().get(
        mPackageAddress + ".sig",
        whileAlive(this, [this](const HttpAnswer& signature) { onSignature(signature); }),
        mTimeout);
}

void AssetUpdater::onSignature(const HttpAnswer& answer) {
    // Status 0 is no answer at all. An error such as 404 goes on to the check with the key, and a
    // refusal there is reported as Untrusted.
    if (answer.status == 0) return fail(Failure::Network);
    unpack(std::string(answer.isGood() ? trimmed(answer.body) : ""));
}

void AssetUpdater::unpack(const std::string& signature) {
    auto done =
        whileAlive(this, [this](bool isGood, Failure failure) { onUnpacked(isGood, failure); });
    // The job works on copies and does not touch the updater, which may be gone by then; the
    // director brings the result back to the game thread.
    mWorker.run([&director = the<Director>(), done, signature, staging = mStaging, ready = mReady,
                 version = mNewVersion, key = mPublicKey, cancelled = mCancelled] {
        const fs::path package = staging / "package.zip";
        Failure failure = Failure::Untrusted;
        // The digest is taken before the zip is opened. With the version in the signed text, a
        // signed package cannot pass under another version's name.
        bool isGood = key.empty() || isSigned(version + '\n' + fileDigest(package), signature, key);
        if (isGood) {
            failure = Failure::Unpack;
            isGood = unpackPackage(package, staging / "files", *cancelled) &&
                     writeWhole(staging / "version", version);
        }
        if (isGood) {
            std::error_code error;
            fs::remove(package, error);
            // All of it has to be on the disk before its new name says so.
            ::sync();
            fs::rename(staging, ready, error);
            isGood = !error;
        }
        director.post([done, isGood, failure]() mutable { done(isGood, failure); });
    });
}

void AssetUpdater::onUnpacked(bool isGood, Failure failure) {
    if (!isGood) return fail(failure);
    if (!install()) return fail(Failure::CreateFile);
    mChecking = false;
    // The listener may end this updater, and itself with it.
    if (const auto succeeded = mListener.succeeded) succeeded();
}

bool AssetUpdater::install() {
    try {
        if (fs::exists(mReady / "files")) moveFiles(mReady / "files", mFolder);
        auto& storage = the<Storage>();
        // Recorded after the files are in place and flushed before the ready folder goes. A
        // program killed in between finds that folder again and repeats the rest: files already
        // moved are gone from it, and the others follow.
        storage.set(VersionKey, readWhole(mReady / "version"));
        storage.flush();
        // Under its old name, what is half removed would be installed again.
        fs::remove_all(mStaging);
        fs::rename(mReady, mStaging);
        fs::remove_all(mStaging);
        return true;
    } catch (const fs::filesystem_error& error) {
        log::complain(std::string("the new resources cannot be put in place: ") +
                      error.code().message());
        return false;
    }
}

// The ready folder stays, so that the next updater can try a failed install() once more. The
// listener comes last, because it may end this updater or start the next check.
void AssetUpdater::fail(Failure failure) {
    std::error_code ignored;
    fs::remove_all(mStaging, ignored);
    mChecking = false;
    if (const auto failed = mListener.failed) failed(failure);
}

}  // namespace engine
