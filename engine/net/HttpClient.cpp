/*
 * Escapes text for the query of an address byte by byte, so a character of two bytes in UTF-8
 * becomes two escapes.
 */
#include "engine/net/HttpClient.h"

namespace engine {

std::string encodeQuery(std::string_view value) {
    static constexpr char Digits[] = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : value) {
        const auto byte = static_cast<unsigned char>(c);
        // Setting bit 0x20 turns `A`, 0x41, into `a`, 0x61, so one range covers both cases.
        const bool isLetter = (byte | 0x20) >= 'a' && (byte | 0x20) <= 'z';
        if (isLetter || (byte >= '0' && byte <= '9') || byte == '.' || byte == '-') {
            encoded += c;
        } else if (byte == ' ') {
            encoded += '+';
        } else {
            encoded += {'%', Digits[byte >> 4], Digits[byte & 15]};
        }
    }
    return encoded;
}

}  // namespace engine
