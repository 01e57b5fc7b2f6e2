#pragma once

#include <string>
#include <string_view>

namespace engine {

/// The characters of a UTF-8 text. Every byte that belongs to no character becomes U+FFFD, so that
/// broken text from outside shows as such and stops nothing.
std::u32string decodeUtf8(std::string_view text);
/// The same into `characters`, whose memory is used again.
void decodeUtf8(std::string_view text, std::u32string& characters);
std::string encodeUtf8(std::u32string_view characters);

/// The characters from the beginning of `text` that end within so many bytes.
std::string_view cutUtf8(std::string_view text, std::size_t bytes);

}  // namespace engine
