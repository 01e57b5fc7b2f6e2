/*
 * Runs the AssetUpdater against a local web server and checks what ends up in the download folder,
 * which version counts as installed and which failure is reported. package() builds a zip file, a
 * test puts it on the server beside a version text, and check() drives one update until the
 * listener hears of success or failure. Beside the download folder lie download.staging, for an
 * unpacking still under way, and download.ready, for a complete one waiting to be moved into
 * place. Several tests lay these out by hand to imitate a program that was killed. Constructing an
 * updater is enough to finish what is ready.
 */
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <sys/stat.h>
#include <zip.h>

#include <filesystem>

#include "engine/file/Files.h"
#include "engine/net/AssetUpdater.h"
#include "tests/engine/WithWebServer.h"
#include "tests/support/FullDisk.h"
#include "tests/support/StepUntil.h"

namespace fs = std::filesystem;

namespace engine {
namespace {

using Failure = AssetUpdater::Failure;

// One entry of a package. kind is the Unix file type; for S_IFLNK the content is the target of the
// link.
struct Entry {
    std::string name;
    std::string content;
    mode_t kind = S_IFREG;
};

class AssetUpdaterTest : public WithWebServer {
protected:
    AssetUpdaterTest() : mFolder(mRoot / "download") { fs::create_directories(mFolder); }

    // Returns the bytes of a new zip file, which also stays in made.zip until the next call. The
    // signature test reads it from there.
    std::string package(const std::vector<Entry>& entries) {
        const fs::path path = mRoot / "made.zip";
        // ZIP_CREATE opens a file that exists, so entries of the previous package would otherwise
        // be kept.
        fs::remove(path);
        zip_t* zip = zip_open(path.c_str(), ZIP_CREATE, nullptr);
        for (const Entry& entry : entries) {
            // The 0 says that libzip does not own the buffer. It reads the content in zip_close(),
            // so the entries must live until then.
            zip_source_t* source =
                zip_source_buffer(zip, entry.content.data(), entry.content.size(), 0);
            const auto index =
                static_cast<zip_uint64_t>(zip_file_add(zip, entry.name.c_str(), source, 0));
            // For Unix the upper 16 bits hold the file mode: the type from the entry together with
            // the permissions 0644.
            zip_file_set_external_attributes(zip, index, 0, ZIP_OPSYS_UNIX,
                                             (entry.kind | 0644) << 16);
            // Setting up a compressor for each of very many empty files would take minutes.
            if (entry.content.empty()) zip_set_file_compression(zip, index, ZIP_CM_STORE, 0);
        }
        zip_close(zip);
        return readWhole(path);
    }

    /// One check of a new updater: "installed" or the failure's number.
    std::string check(const std::string& key = "") {
        AssetUpdater updater(mFolder, key);
        return check(updater);
    }
    // Works on an updater that the caller keeps, so that a test can try again with the same one.
    // The listener refers to the local outcome and is good for this call alone; each call sets a
    // new one before it checks.
    std::string check(AssetUpdater& updater) {
        std::string outcome;
        updater.setAddresses(mServer.address("/res.zip"), mServer.address("/version.txt"));
        updater.setListener(
            {[&](Failure failure) { outcome = std::to_string(static_cast<int>(failure)); },
             [&](int percent) { mPercent = percent; }, [&] { outcome = "installed"; }});
        updater.check();
        // The answer comes while stepping. Either handler fills outcome, which ends the wait.
        stepUntil([&] { return !outcome.empty(); });
        return outcome;
    }

    // The failure in the form that check() returns, for comparing.
    static std::string failed(Failure failure) { return std::to_string(static_cast<int>(failure)); }

    fs::path mFolder;
    int mPercent = 0;
};

TEST_F(AssetUpdaterTest, InstallsEachVersionOnce) {
    ASSERT_TRUE(writeWhole(mFolder / "kept", "kept"));
    // The package has a folder where this file is, and a file where the next folder is. Both must
    // give way, while "kept", which the package does not mention, stays.
    ASSERT_TRUE(writeWhole(mFolder / "res", "a file where a folder belongs"));
    fs::create_directories(mFolder / "a folder where a file belongs");
    // An unpacking that never ended.
    mRoot.write("download.staging/files/half", "half");
    // The line break at the end is not part of the version, which is stored as "1.4".
    mServer.put("/version.txt", "1.4\n");
    mServer.put("/res.zip", package({{"res/ui/", ""},
                                     {"res/ui/A.json", "new"},
                                     {"res/b", "b"},
                                     {"a folder where a file belongs", "new"}}));
    EXPECT_EQ(check(), "installed");
    EXPECT_FALSE(fs::exists(mFolder / "half"));
    // A second Storage reads the file itself, so the version must have been written to disk and
    // not just be known to the running one.
    EXPECT_EQ(Storage(mRoot / "settings.json").text(AssetUpdater::VersionKey), "1.4")
        << "it counts before the program ends";
    EXPECT_EQ(mPercent, 100);
    EXPECT_EQ(readWhole(mFolder / "res/ui/A.json"), "new");
    EXPECT_EQ(readWhole(mFolder / "kept"), "kept");
    EXPECT_EQ(the<Storage>().text(AssetUpdater::VersionKey), "1.4");
    EXPECT_EQ(check(), failed(Failure::NoNewVersion));
    EXPECT_FALSE(fs::exists(mRoot / "download.ready"));

    // It becomes part of addresses, so a damaged one is none.
    for (const std::string& damaged :
         {std::string("../1"), std::string("1?a"), std::string("..")}) {
        the<Storage>().set(AssetUpdater::VersionKey, damaged);
        EXPECT_EQ(AssetUpdater::version(), "");
    }
}

TEST_F(AssetUpdaterTest, LeavesEverythingAsItWasWhenSomethingIsWrong) {
    ASSERT_TRUE(writeWhole(mFolder / "a", "old"));
    const std::string good = package({{"a", "new"}});
    std::string damaged = package({{"a", std::string(5000, 'x')}, {"b", "b"}});
    // Byte 40 lies past the 30 fixed bytes of the first local header and the one-byte name, so the
    // archive still opens and the damage shows in unpacking.
    damaged[40] ^= 0x55;
    std::vector<Entry> tooMany;
    // Counts to 50000 inclusive, which makes 50001 entries.
    for (int i = 0; i <= 50000; ++i) tooMany.push_back({std::to_string(i), ""});
    // A body of "cut" is a transfer that breaks off, hence Network, while "no zip file" arrives
    // whole and fails in unpacking. The packages with a bad path or a link begin with a good "a",
    // so a refusal must also keep back what was unpacked before the bad entry.
    const struct {
        std::string version;
        std::string package;
        Failure failure;
    } cases[] = {
        {"../1", good, Failure::BadVersion},
        {"", good, Failure::BadVersion},
        {"cut", good, Failure::Network},
        {"2", "cut", Failure::Network},
        {"2", "no zip file", Failure::Unpack},
        {"2", damaged, Failure::Unpack},
        {"2", package({{"a", "new"}, {"../out", "x"}}), Failure::Unpack},
        {"2", package({{"a", "new"}, {"/tmp/out", "x"}}), Failure::Unpack},
        {"2", package({{"a", "new"}, {"C:/out", "x"}}), Failure::Unpack},
        {"2", package({{"a", "new"}, {"link", "/etc", S_IFLNK}}), Failure::Unpack},
        {"2", package(tooMany), Failure::Unpack},
    };
    // The cases share one folder and one stored version, so each also shows that the ones before
    // it left nothing behind.
    for (const auto& one : cases) {
        mServer.put("/version.txt", one.version);
        mServer.put("/res.zip", one.package);
        EXPECT_EQ(check(), failed(one.failure)) << one.version;
        EXPECT_FALSE(fs::exists(mRoot / "download.staging"));
        EXPECT_EQ(readWhole(mFolder / "a"), "old");
        EXPECT_EQ(the<Storage>().text(AssetUpdater::VersionKey), "");
    }
    // This is where "../out" would land, counted from the download folder.
    EXPECT_FALSE(fs::exists(mRoot / "out"));
}

TEST_F(AssetUpdaterTest, FinishesWhatWasReadyWhenTheProgramWasKilled) {
    // Killed after some of the files had moved.
    ASSERT_TRUE(writeWhole(mFolder / "a", "new"));
    // "a" has already moved and is missing from download.ready, while "b" still waits there. The
    // rest must be moved without taking the missing "a" for a fault.
    ASSERT_TRUE(writeWhole(mFolder / "b", "old"));
    fs::create_directories(mRoot / "download.ready/files");
    ASSERT_TRUE(writeWhole(mRoot / "download.ready/files/b", "new"));
    ASSERT_TRUE(writeWhole(mRoot / "download.ready/version", "5"));
    // And an unpacking that never ended.
    fs::create_directories(mRoot / "download.staging/files");
    ASSERT_TRUE(writeWhole(mRoot / "download.staging/files/c", "half"));

    // No check() is called: the constructor moves what is ready, takes over its version and drops
    // the unfinished staging folder.
    const AssetUpdater updater(mFolder);
    EXPECT_EQ(updater.version(), "5");
    EXPECT_EQ(readWhole(mFolder / "b"), "new");
    EXPECT_FALSE(fs::exists(mFolder / "c"));
    EXPECT_FALSE(fs::exists(mRoot / "download.ready"));
}

TEST_F(AssetUpdaterTest, InstallsWhenThereIsRoomAgain) {
    // Packed it is small, so the disk is full either for the package or for what is in it.
    const std::string content(100000, 'x');
    mServer.put("/version.txt", "2");
    mServer.put("/res.zip", package({{"a", content}}));
    AssetUpdater updater(mFolder);
    // 100 bytes do not hold even the package. 50000 hold the package but not the 100000 bytes that
    // come out of it.
    const std::pair<rlim_t, Failure> cases[] = {{100, Failure::Network}, {50000, Failure::Unpack}};
    for (const auto& [room, failure] : cases) {
        // The disk is full for as long as this lambda runs, so the comparisons and the next round
        // have room again.
        const auto checkOnFullDisk = [&] {
            const FullDisk disk(room);
            return check(updater);
        };
        EXPECT_EQ(checkOnFullDisk(), failed(failure));
        EXPECT_TRUE(fs::is_empty(mFolder));
    }
    // The same updater, after two failures, must still be able to install.
    EXPECT_EQ(check(updater), "installed");
    EXPECT_EQ(readWhole(mFolder / "a"), content);
}

TEST_F(AssetUpdaterTest, FinishesWithTheNextStartWhatCouldNotBePutInPlace) {
    mServer.put("/version.txt", "2");
    mServer.put("/res.zip", package({{"a", "new"}}));
    // The card that the folder is on has been taken out.
    fs::remove(mFolder);
    // The link points to a folder that does not exist yet, so nothing can be created through it.
    fs::create_symlink(mRoot / "card", mFolder);
    EXPECT_EQ(check(), failed(Failure::CreateFile));
    fs::create_directories(mRoot / "card");
    // The package was unpacked and kept ready, so with the folder back a new updater installs it
    // without another check().
    EXPECT_EQ(AssetUpdater(mFolder).version(), "2");
    EXPECT_EQ(readWhole(mFolder / "a"), "new");
}

TEST_F(AssetUpdaterTest, WantsASignatureWhereAKeyIsConfigured) {
    EVP_PKEY* key = EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519");
    BIO* pem = BIO_new(BIO_s_mem());
    PEM_write_bio_PUBKEY(pem, key);
    char* text = nullptr;
    const long size = BIO_get_mem_data(pem, &text);
    // BIO_get_mem_data() gives a pointer into the BIO's own memory, so the text is copied before
    // BIO_free().
    const std::string publicKey(text, static_cast<std::size_t>(size));

    mServer.put("/version.txt", "3");
    mServer.put("/res.zip", package({{"a", "new"}}));
    // The server has no signature yet. With a key configured, a missing one is refused just like a
    // wrong one.
    EXPECT_EQ(check(publicKey), failed(Failure::Untrusted));

    // Two lower-case digits for each byte: 10 becomes "0a". The third char of the buffer is for
    // the closing zero.
    const auto inDigits = [](const unsigned char* bytes, std::size_t count) {
        std::string digits;
        for (std::size_t i = 0; i < count; ++i) {
            char two[3];
            std::snprintf(two, sizeof two, "%02x", bytes[i]);
            digits += two;
        }
        return digits;
    };
    const std::string made = readWhole(mRoot / "made.zip");
    unsigned char digest[32];
    EVP_Q_digest(nullptr, "SHA256", nullptr, made.data(), made.size(), digest, nullptr);
    // What is signed is the version, a line break and the SHA-256 of the package in digits, so a
    // signature holds for this package under this version alone.
    const std::string statement = "3\n" + inDigits(digest, sizeof digest);
    unsigned char signature[64];
    std::size_t length = sizeof signature;
    EVP_MD_CTX* signing = EVP_MD_CTX_new();
    // Ed25519 takes no separate digest, hence the null, and signs the whole statement in one call.
    EVP_DigestSignInit(signing, nullptr, nullptr, nullptr, key);
    EVP_DigestSign(signing, signature, &length,
                   reinterpret_cast<const unsigned char*>(statement.data()), statement.size());
    EVP_MD_CTX_free(signing);
    BIO_free(pem);
    EVP_PKEY_free(key);

    mServer.put("/res.zip.sig", "cut");
    EXPECT_EQ(check(publicKey), failed(Failure::Network))
        << "one that has not arrived is no forgery";
    mServer.put("/res.zip.sig", inDigits(signature, length));
    // The signature was made for "3", so the same package offered as "4" is refused.
    mServer.put("/version.txt", "4");
    EXPECT_EQ(check(publicKey), failed(Failure::Untrusted));
    mServer.put("/version.txt", "3");
    EXPECT_EQ(check(publicKey), "installed");
}

TEST_F(AssetUpdaterTest, MayEndAtAnyTime) {
    mServer.put("/version.txt", "1");
    mServer.put("/res.zip", package({{"a", "new"}}));
    auto updater = std::make_unique<AssetUpdater>(mFolder);
    updater->setAddresses(mServer.address("/res.zip"), mServer.address("/version.txt"));
    bool hasEnded = false;
    updater->setListener({nullptr, nullptr, [&] {
                              // The updater is destroyed inside its own handler, and the lambda
                              // still uses its captures afterwards. The handler must therefore
                              // outlive the updater until it returns.
                              updater.reset();
                              hasEnded = true;
                          }});
    updater->check();
    stepUntil([&] { return hasEnded; });

    // This updater is gone at the end of the statement, right after its check was asked for and
    // with no addresses or listener set.
    AssetUpdater(mFolder).check();
}

}  // namespace
}  // namespace engine
