#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Worker.h"

namespace engine {

struct HttpAnswer;

/// Brings the download folder from one resource version to the next. A package is unpacked beside
/// the folder and checked as a whole first; only then do its files move into place, and only then
/// is its version recorded. Whenever the program is killed, the next updater finishes what was
/// ready and forgets what was not.
///
/// With a public key, a signature has to lie beside the package, `<package address>.sig`: the
/// Ed25519 signature, in hexadecimal digits, of the version text, a line feed and the package's
/// SHA-256 in lower-case hexadecimal digits.
class AssetUpdater : public Owner {
public:
    enum class Failure { Network, NoNewVersion, BadVersion, CreateFile, Unpack, Untrusted };

    struct Listener {
        std::function<void(Failure)> failed;
        std::function<void(int percent)> progressed;
        std::function<void()> succeeded;
    };

    /// The storage key of the version that the download folder stands at.
    static constexpr char VersionKey[] = "current-version-code";

    /// Finishes an update that was cut short, so make one before the first resource is read.
    /// `publicKey` is a PEM text, or empty where packages are not signed.
    AssetUpdater(std::filesystem::path folder, std::string publicKey = "");
    ~AssetUpdater() override;

    void setListener(Listener listener) { mListener = std::move(listener); }
    void setAddresses(std::string package, std::string versionFile);
    /// The time to connect; a transfer may take longer.
    void setTimeout(double seconds) { mTimeout = seconds; }

    /// Asks for the version file and installs the package when it names another version than the
    /// recorded one. Ends with one call of `failed` or `succeeded`; both may end the updater or
    /// start the next check. Does nothing while a check runs.
    void check();

    /// Whether a version may be called so: it becomes part of addresses.
    static bool isVersion(const std::string& text);
    /// The recorded version; none when what is stored could not be part of an address.
    static std::string version();

private:
    void onVersion(const HttpAnswer& answer);
    void onPackage(const HttpAnswer& answer);
    void onSignature(const HttpAnswer& answer);
    void unpack(const std::string& signature);
    void onUnpacked(bool isGood, Failure failure);
    void fail(Failure failure);
    /// Moves what is ready into place and records its version.
    bool install();

    std::filesystem::path mFolder;
    std::filesystem::path mStaging;
    std::filesystem::path mReady;
    std::string mPublicKey;
    std::string mPackageAddress;
    std::string mVersionAddress;
    std::string mNewVersion;
    double mTimeout = 3;
    Listener mListener;
    bool mChecking = false;
    std::shared_ptr<std::atomic<bool>> mCancelled = std::make_shared<std::atomic<bool>>(false);
    Worker mWorker;
};

}  // namespace engine
