/*
 * Turns a Value into a MessagePack body and back. Writing walks the value recursively: a container
 * announces its count, then its members follow, and numbers and texts pass through helpers that
 * pick their form. Reading lets the library's parser call a visitor, which piles finished values
 * on one flat stack and remembers where each open list or table begins. Closing one folds its
 * values into a single value, until the message itself is left. A broken body ends in an Error.
 */
#include "engine/data/MessagePack.h"

#define MSGPACK_NO_BOOST

#include <bit>
#include <cmath>
#include <cstdint>
#include <iterator>
#include <msgpack/null_visitor.hpp>
#include <msgpack/pack.hpp>
#include <msgpack/sbuffer.hpp>
#include <msgpack/unpack.hpp>
#include <utility>
#include <vector>

#include "engine/base/Errors.h"

namespace engine {
namespace {

constexpr std::size_t DeepestBody = 128;

/// Chooses among the forms those that the game server knows: no unsigned ones, and no str8.
class BodyWriter {
public:
    std::string body() const { return {mBytes.data(), mBytes.size()}; }

    void write(const Value& value) {
        if (value.isNothing()) {
            mPacker.pack_nil();
        } else if (value.isFlag()) {
            if (value.flag()) {
                mPacker.pack_true();
            } else {
                mPacker.pack_false();
            }
        } else if (value.isNumber()) {
            number(value.number());
        } else if (value.isText()) {
            text(value.text());
        } else if (value.length() == value.size()) {
            // An empty table also comes here and goes out as an empty array.
            mPacker.pack_array(static_cast<std::uint32_t>(value.size()));
            for (std::size_t i = 1; i <= value.length(); ++i) write(value[i]);
        } else {
            mPacker.pack_map(static_cast<std::uint32_t>(value.size()));
            for (const auto& [key, entry] : value.entries()) {
                if (key.isNumber()) {
                    whole(key.whole());
                } else {
                    text(key.text());
                }
                write(entry);
            }
        }
    }

private:
    void whole(std::int64_t number) {
        // Up to 127, negative numbers included, the packer's shortest form is never an unsigned
        // one. Above that it would be: 200 would become a uint8, so it is written as int16, 40000
        // as int32 and 3000000000 as int64.
        if (number <= 127) {
            mPacker.pack_int64(number);
        } else if (std::in_range<std::int16_t>(number)) {
            mPacker.pack_fix_int16(static_cast<std::int16_t>(number));
        } else if (std::in_range<std::int32_t>(number)) {
            mPacker.pack_fix_int32(static_cast<std::int32_t>(number));
        } else {
            mPacker.pack_fix_int64(number);
        }
    }

    void number(double number) {
        // NaN differs from itself and so takes this way too.
        if (number != std::trunc(number)) {
            mPacker.pack_double(number);
        } else if (std::abs(number) < 0x1.0p63) {
            whole(static_cast<std::int64_t>(number));
        } else {
            // The packer would make an unsigned one of it. A float64 has another first byte only.
            const std::size_t form = mBytes.size();
            // Both forms are one leading byte and eight bytes in big-endian order, so only the
            // first has to be replaced: 2^63 ends up as CB 43 E0 and six zero bytes. An index is
            // kept and no pointer, because the buffer may move as it grows.
            mPacker.pack_fix_uint64(std::bit_cast<std::uint64_t>(number));
            mBytes.data()[form] = '\xCB';
        }
    }

    void text(const std::string& text) {
        const auto size = static_cast<std::uint32_t>(text.size());
        // The old raw format goes from 31 bytes straight to a 16-bit length: a text of 40 bytes
        // begins with DA 00 28.
        mPacker.pack_v4raw(size).pack_v4raw_body(text.data(), size);
    }

    msgpack::sbuffer mBytes;
    msgpack::packer<msgpack::sbuffer> mPacker{mBytes};
};

/// Puts the value together from what the parser meets. No room is made for what is only announced.
class BodyReader : public msgpack::null_visitor {
public:
    BodyReader() {
        // Most messages need no more.
        mValues.reserve(24);
        mStarts.reserve(8);
    }

    // Only after a successful parse, when the whole message is the one value left. It is moved
    // out, so this works once.
    Value take() { return std::move(mValues.back()); }

    bool visit_nil() { return add(nullptr); }
    bool visit_boolean(bool flag) { return add(flag); }
    bool visit_positive_integer(std::uint64_t number) { return add(number); }
    bool visit_negative_integer(std::int64_t number) { return add(number); }
    bool visit_float32(float number) { return add(number); }
    bool visit_float64(double number) { return add(number); }
    bool visit_str(const char* bytes, std::uint32_t size) {
        return add(std::string_view(bytes, size));
    }
    bool visit_bin(const char* bytes, std::uint32_t size) { return visit_str(bytes, size); }
    // An extension still adds a value. Tables are read in pairs, and a gap would turn the
    // following keys into values.
    bool visit_ext(const char*, std::uint32_t) { return add(nullptr); }
    bool start_array(std::uint32_t) { return open(); }
    bool start_map(std::uint32_t) { return open(); }

    bool end_array() {
        const auto first = close();
        std::vector<Value> items(std::make_move_iterator(first),
                                 std::make_move_iterator(mValues.end()));
        // The moved-from members have to go before the list is added, so that it takes their place
        // in the list or table around it.
        mValues.erase(first, mValues.end());
        return add(Value::list(std::move(items)));
    }

    bool end_map() {
        const auto first = close();
        std::vector<Value::Entry> entries;
        entries.reserve(static_cast<std::size_t>(mValues.end() - first) / 2);
        // Only whole numbers and texts are keys; what stands under anything else is left out.
        for (auto key = first; key != mValues.end(); key += 2) {
            // A key of 2.0 counts as 2, while one of 1.5 is dropped together with its value.
            if (key->isText()) {
                entries.emplace_back(key->text(), std::move(key[1]));
            } else if (key->isNumber() && key->number() == static_cast<double>(key->whole())) {
                entries.emplace_back(key->whole(), std::move(key[1]));
            }
        }
        mValues.erase(first, mValues.end());
        return add(Value::table(std::move(entries)));
    }

    void parse_error(std::size_t, std::size_t) { throw Error("message pack: reserved byte 0xC1"); }
    void insufficient_bytes(std::size_t, std::size_t) {
        throw Error("message pack: missing bytes");
    }

private:
    void checkDepth() const {
        // Counts the containers open around the new value: it may stand inside 128 of them, but
        // not inside 129.
        check(mStarts.size() <= DeepestBody, "message pack: nested too deeply");
    }

    bool add(auto&& value) {
        checkDepth();
        mValues.emplace_back(std::forward<decltype(value)>(value));
        return true;
    }

    bool open() {
        checkDepth();
        // An index and no iterator, because mValues may move as it grows.
        mStarts.push_back(std::ssize(mValues));
        return true;
    }

    /// The first value of the list or table that was opened last.
    std::vector<Value>::iterator close() {
        // The iterator holds only until the next value is added, so both callers erase from it
        // before they add.
        const auto first = mValues.begin() + mStarts.back();
        mStarts.pop_back();
        return first;
    }

    /// What stands in the open lists and tables, and where each of them begins.
    std::vector<Value> mValues;
    std::vector<std::ptrdiff_t> mStarts;
};

}  // namespace

std::string packMessage(const Value& value) {
    BodyWriter writer;
    writer.write(value);
    return writer.body();
}

Value unpackMessage(std::string_view body) {
    BodyReader reader;
    std::size_t end = 0;
    check(msgpack::parse(body.data(), body.size(), end, reader), "message pack: missing bytes");
    // The parser stops after the first whole value. The body C0 C0 leaves end at 1 while the size
    // is 2, and is refused.
    check(end == body.size(), "message pack: extra bytes");
    return reader.take();
}

}  // namespace engine
