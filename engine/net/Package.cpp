/*
 * Checks and unpacks a zip file that comes from outside. unpackPackage() walks through the entries
 * in order, tests the name and kind of each before it writes, and lets unpackEntry() copy the
 * files, with one byte budget for them together. fileDigest() and isSigned() stand apart from
 * that: the caller puts the digest into the text whose signature it has checked, and does so
 * before it unpacks.
 */
#include "engine/net/Package.h"

#include <openssl/bio.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <sys/stat.h>
#include <zip.h>

#include <charconv>
#include <fstream>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/Log.h"
#include "engine/file/Files.h"

namespace engine {
namespace {

constexpr zip_int64_t MostEntries = 50000;
// 2147483648 bytes for all entries together. The shift starts from 64 bits, as the result does not
// fit a 32-bit int.
constexpr std::uint64_t MostBytes = std::uint64_t{2} << 30;
constexpr std::size_t BlockSize = 65536;

// Makes a C cleanup function the deleter of a unique_ptr, which does not call it for null.
template <auto End>
struct With {
    template <class T>
    void operator()(T* object) const {
        End(object);
    }
};

/// Plain files and folders only. Entries from systems without such modes count as plain.
bool isPlain(zip_t* zip, zip_uint64_t index) {
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    if (zip_file_get_external_attributes(zip, index, 0, &system, &attributes) != 0) return false;
    // The upper 16 bits hold the Unix mode: 0x81A4 gives 0x8000, a regular file, while 0xA1FF
    // gives 0xA000, a link, which is refused.
    const mode_t kind = system == ZIP_OPSYS_UNIX ? (attributes >> 16) & S_IFMT : 0;
    return kind == 0 || kind == S_IFREG || kind == S_IFDIR;
}

bool unpackEntry(zip_t* zip, zip_uint64_t index, const std::filesystem::path& target,
                 std::uint64_t& bytesLeft, const std::atomic<bool>& cancelled) {
    const std::unique_ptr<zip_file_t, With<zip_fclose>> entry(zip_fopen_index(zip, index, 0));
    std::ofstream file(target, std::ios::binary | std::ios::trunc);
    if (!entry || !file) return false;
    std::vector<char> block(BlockSize);
    for (;;) {
        const zip_int64_t count = zip_fread(entry.get(), block.data(), block.size());
        // The announced size may lie, so what really comes is counted.
        if (count < 0 || static_cast<std::uint64_t>(count) > bytesLeft || cancelled) return false;
        // 0 is the end of the entry. A failed write leaves its mark on the stream, so this one
        // look covers the earlier blocks too.
        if (count == 0) return static_cast<bool>(file.flush());
        bytesLeft -= static_cast<std::uint64_t>(count);
        file.write(block.data(), count);
    }
}

}  // namespace

bool isPackageEntry(std::string_view name) {
    // With a colon, a name such as `C:x` would point to a drive on some systems.
    return Files::isSafe(name) && name.find(':') == std::string_view::npos;
}

bool unpackPackage(const std::filesystem::path& package, const std::filesystem::path& folder,
                   const std::atomic<bool>& cancelled) {
    const std::unique_ptr<zip_t, With<zip_discard>> zip(
        zip_open(package.c_str(), ZIP_RDONLY | ZIP_CHECKCONS, nullptr));
    if (!zip) return false;
    const zip_int64_t count = zip_get_num_entries(zip.get(), 0);
    if (count > MostEntries) return false;
    std::uint64_t bytesLeft = MostBytes;
    for (zip_int64_t i = 0; i < count; ++i) {
        const auto index = static_cast<zip_uint64_t>(i);
        const char* stored = zip_get_name(zip.get(), index, 0);
        const std::string_view name = stored != nullptr ? stored : "";
        if (!isPackageEntry(name) || !isPlain(zip.get(), index)) {
            log::complain("the resource package holds an entry that is refused");
            return false;
        }
        // An absolute name would replace `folder` here, so the name has to be checked before.
        const std::filesystem::path target = folder / name;
        std::error_code failure;
        // `a/b/` makes the folder a/b and `a/b.txt` makes a, because a zip need not list the
        // folders of its files.
        std::filesystem::create_directories(name.back() == '/' ? target : target.parent_path(),
                                            failure);
        if (failure) return false;
        if (name.back() != '/' && !unpackEntry(zip.get(), index, target, bytesLeft, cancelled))
            return false;
    }
    return true;
}

std::string fileDigest(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    const std::unique_ptr<EVP_MD_CTX, With<EVP_MD_CTX_free>> digest(EVP_MD_CTX_new());
    if (!file || EVP_DigestInit_ex(digest.get(), EVP_sha256(), nullptr) != 1) return {};
    std::vector<char> block(BlockSize);
    // A short last block makes read() fail, but gcount() still counts it: 70000 bytes come as
    // 65536 and 4464.
    while (file.read(block.data(), BlockSize) || file.gcount() > 0) {
        EVP_DigestUpdate(digest.get(), block.data(), static_cast<std::size_t>(file.gcount()));
    }
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_DigestFinal_ex(digest.get(), bytes, &size);
    static constexpr char Digits[] = "0123456789abcdef";
    std::string text;
    for (unsigned int i = 0; i < size; ++i) text += {Digits[bytes[i] >> 4], Digits[bytes[i] & 15]};
    return text;
}

bool isSigned(const std::string& text, const std::string& signature, const std::string& publicKey) {
    std::vector<unsigned char> bytes(signature.size() / 2);
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const char* digits = signature.data() + 2 * i;
        // Both characters have to be digits: `4g` stops after the 4 and is refused.
        if (std::from_chars(digits, digits + 2, bytes[i], 16).ptr != digits + 2) return false;
    }
    const std::unique_ptr<BIO, With<BIO_free_all>> pem(
        BIO_new_mem_buf(publicKey.data(), static_cast<int>(publicKey.size())));
    const std::unique_ptr<EVP_PKEY, With<EVP_PKEY_free>> key(
        PEM_read_bio_PUBKEY(pem.get(), nullptr, nullptr, nullptr));
    const std::unique_ptr<EVP_MD_CTX, With<EVP_MD_CTX_free>> check(EVP_MD_CTX_new());
    // Ed25519 hashes by itself, so no digest is named. A mismatch gives 0 and an error may give a
    // negative number, hence the comparison with 1.
    return key && EVP_PKEY_id(key.get()) == EVP_PKEY_ED25519 &&
           EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(check.get(), bytes.data(), bytes.size(),
                            reinterpret_cast<const unsigned char*>(text.data()), text.size()) == 1;
}

}  // namespace engine
