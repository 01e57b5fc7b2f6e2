#pragma once

#include <atomic>
#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

/// Whether a package may have an entry of that name: one that leads out of the folder on no system.
bool isPackageEntry(std::string_view name);

/// Unpacks a zip file from outside into `folder`. False, with whatever was written until then, for
/// a broken file, for names that lead out of the folder, for links and special files, for more
/// entries or bytes than a package can have, and when `cancelled` becomes true.
bool unpackPackage(const std::filesystem::path& zip, const std::filesystem::path& folder,
                   const std::atomic<bool>& cancelled);

/// The file's SHA-256 in lower-case hexadecimal digits; empty when it cannot be read.
std::string fileDigest(const std::filesystem::path& file);

/// Whether `signature`, in hexadecimal digits, is the Ed25519 signature of `text` by the owner of
/// the PEM `publicKey`.
bool isSigned(const std::string& text, const std::string& signature, const std::string& publicKey);

}  // namespace engine
