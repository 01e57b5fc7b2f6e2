#include "engine/data/MessagePack.h"

#include <bit>
#include <cmath>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/base/Errors.h"

namespace engine {
namespace {

constexpr int DeepestBody = 128;

void putBytes(std::uint64_t number, int count, std::string& into) {
    while (count-- > 0) into += static_cast<char>(number >> (8 * count));
}

void put(unsigned char form, std::uint64_t number, int count, std::string& into) {
    into += static_cast<char>(form);
    putBytes(number, count, into);
}

void packWhole(std::int64_t number, std::string& into) {
    const auto bits = static_cast<std::uint64_t>(number);
    if (number >= -32 && number <= 127) {
        putBytes(bits, 1, into);
    } else if (number == static_cast<std::int8_t>(number)) {
        put(0xD0, bits, 1, into);
    } else if (number == static_cast<std::int16_t>(number)) {
        put(0xD1, bits, 2, into);
    } else if (number == static_cast<std::int32_t>(number)) {
        put(0xD2, bits, 4, into);
    } else {
        put(0xD3, bits, 8, into);
    }
}

void packNumber(double number, std::string& into) {
    if (number == std::trunc(number) && std::abs(number) < 0x1.0p63) {
        packWhole(static_cast<std::int64_t>(number), into);
    } else {
        put(0xCB, std::bit_cast<std::uint64_t>(number), 8, into);
    }
}

/// The head of a text, list or table: `small` for up to `most` entries, else with 16 or 32 bits.
void packSize(std::size_t size, unsigned char small, std::size_t most, unsigned char wide,
              std::string& into) {
    if (size <= most) {
        into += static_cast<char>(small | size);
    } else if (size <= 0xFFFF) {
        put(wide, size, 2, into);
    } else {
        put(wide + 1, size, 4, into);
    }
}

void packText(const std::string& text, std::string& into) {
    packSize(text.size(), 0xA0, 31, 0xDA, into);
    into += text;
}

void pack(const Value& value, std::string& into) {
    if (value.isNothing()) {
        into += '\xC0';
    } else if (value.isFlag()) {
        into += value.flag() ? '\xC3' : '\xC2';
    } else if (value.isNumber()) {
        packNumber(value.number(), into);
    } else if (value.isText()) {
        packText(value.text(), into);
    } else if (value.length() == value.size()) {
        packSize(value.size(), 0x90, 15, 0xDC, into);
        for (std::size_t i = 1; i <= value.length(); ++i) pack(value[i], into);
    } else {
        packSize(value.size(), 0x80, 15, 0xDE, into);
        for (const auto& [key, entry] : value.entries()) {
            if (key.isNumber()) {
                packWhole(key.whole(), into);
            } else {
                packText(key.text(), into);
            }
            pack(entry, into);
        }
    }
}

class BodyReader {
public:
    explicit BodyReader(std::string_view body) : mRest(body) {}

    Value whole() {
        Value read = value(0);
        check(mRest.empty(), "message pack: bytes behind the end");
        return read;
    }

private:
    std::string_view bytes(std::size_t count) {
        check(count <= mRest.size(), "message pack: ends early");
        const std::string_view taken = mRest.substr(0, count);
        mRest.remove_prefix(count);
        return taken;
    }

    std::uint64_t bits(int count) {
        std::uint64_t read = 0;
        for (const char c : bytes(static_cast<std::size_t>(count))) {
            read = read << 8 | static_cast<unsigned char>(c);
        }
        return read;
    }

    Value extension(std::size_t size) {
        bytes(1);
        bytes(size);
        return nullptr;
    }

    Value value(int depth) {
        check(depth <= DeepestBody, "message pack: nested too deeply");
        const auto form = static_cast<unsigned char>(bytes(1).front());
        if (form < 0x80) return form;
        if (form < 0x90) return table(form & 0x0F, depth);
        if (form < 0xA0) return list(form & 0x0F, depth);
        if (form < 0xC0) return bytes(form & 0x1F);
        if (form >= 0xE0) return static_cast<std::int8_t>(form);
        switch (form) {
            case 0xC0: return nullptr;
            case 0xC2: return false;
            case 0xC3: return true;
            case 0xC4:
            case 0xD9: return bytes(bits(1));
            case 0xC5:
            case 0xDA: return bytes(bits(2));
            case 0xC6:
            case 0xDB: return bytes(bits(4));
            case 0xC7: return extension(bits(1));
            case 0xC8: return extension(bits(2));
            case 0xC9: return extension(bits(4));
            case 0xCA: return std::bit_cast<float>(static_cast<std::uint32_t>(bits(4)));
            case 0xCB: return std::bit_cast<double>(bits(8));
            case 0xCC: return bits(1);
            case 0xCD: return bits(2);
            case 0xCE: return bits(4);
            case 0xCF: return bits(8);
            case 0xD0: return static_cast<std::int8_t>(bits(1));
            case 0xD1: return static_cast<std::int16_t>(bits(2));
            case 0xD2: return static_cast<std::int32_t>(bits(4));
            case 0xD3: return static_cast<std::int64_t>(bits(8));
            case 0xD4:
            case 0xD5:
            case 0xD6:
            case 0xD7:
            case 0xD8: return extension(std::size_t{1} << (form - 0xD4));
            case 0xDC: return list(bits(2), depth);
            case 0xDD: return list(bits(4), depth);
            case 0xDE: return table(bits(2), depth);
            case 0xDF: return table(bits(4), depth);
            default: throw Error("message pack: no such form");
        }
    }

    Value list(std::size_t count, int depth) {
        check(count <= mRest.size(), "message pack: announces more than it holds");
        std::vector<Value> items;
        items.reserve(count);
        while (count-- > 0) items.push_back(value(depth + 1));
        return Value::list(std::move(items));
    }

    Value table(std::size_t count, int depth) {
        check(count <= mRest.size() / 2, "message pack: announces more than it holds");
        std::vector<Value::Entry> entries;
        entries.reserve(count);
        while (count-- > 0) {
            const Value key = value(depth + 1);
            Value entry = value(depth + 1);
            // Only whole numbers and texts are keys; what stands under anything else is left out.
            if (key.isText()) {
                entries.emplace_back(key.text(), std::move(entry));
            } else if (key.isNumber() && key.number() == static_cast<double>(key.whole())) {
                entries.emplace_back(key.whole(), std::move(entry));
            }
        }
        return Value::table(std::move(entries));
    }

    std::string_view mRest;
};

}  // namespace

std::string packMessage(const Value& value) {
    std::string body;
    pack(value, body);
    return body;
}

Value unpackMessage(std::string_view body) {
    return BodyReader(body).whole();
}

}  // namespace engine
