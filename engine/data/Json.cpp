#include "engine/data/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <vector>

namespace engine {
namespace {

constexpr int DeepestNesting = 128;

struct Broken {};

class Reader {
public:
    explicit Reader(std::string_view text) : mRest(text) {
        if (mRest.starts_with("\xEF\xBB\xBF")) mRest.remove_prefix(3);
    }

    Value whole() {
        Value read = value(0);
        if (next() != '\0' || !mRest.empty()) throw Broken();
        return read;
    }

private:
    /// The next character that is no blank, still to be taken; 0 at the end.
    char next() {
        const auto start = mRest.find_first_not_of(" \t\r\n");
        mRest.remove_prefix(start == std::string_view::npos ? mRest.size() : start);
        return mRest.empty() ? '\0' : mRest.front();
    }

    char take() {
        if (mRest.empty()) throw Broken();
        const char taken = mRest.front();
        mRest.remove_prefix(1);
        return taken;
    }

    bool takeIf(char wanted) {
        if (next() != wanted || mRest.empty()) return false;
        mRest.remove_prefix(1);
        return true;
    }

    void expect(char wanted) {
        if (!takeIf(wanted)) throw Broken();
    }

    Value word(std::string_view wanted, Value meaning) {
        if (!mRest.starts_with(wanted)) throw Broken();
        mRest.remove_prefix(wanted.size());
        return meaning;
    }

    Value value(int depth) {
        if (depth > DeepestNesting) throw Broken();
        switch (next()) {
            case '{': return object(depth);
            case '[': return array(depth);
            case '"': return text();
            case 't': return word("true", true);
            case 'f': return word("false", false);
            case 'n': return word("null", nullptr);
            default: return number();
        }
    }

    Value object(int depth) {
        expect('{');
        std::vector<Value::Entry> members;
        if (takeIf('}')) return Value::table();
        do {
            if (next() != '"') throw Broken();
            std::string name = text();
            expect(':');
            members.emplace_back(std::move(name), value(depth + 1));
        } while (takeIf(','));
        expect('}');
        return Value::table(std::move(members));
    }

    Value array(int depth) {
        expect('[');
        std::vector<Value> items;
        if (takeIf(']')) return Value::table();
        do items.push_back(value(depth + 1));
        while (takeIf(','));
        expect(']');
        return Value::list(std::move(items));
    }

    Value number() {
        const auto length = std::min(mRest.find_first_not_of("+-.0123456789eE"), mRest.size());
        const std::string_view digits = mRest.substr(0, length);
        double number = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + length, number);
        if (length == 0 || error != std::errc() || end != digits.data() + length) throw Broken();
        mRest.remove_prefix(length);
        return number;
    }

    std::string text() {
        take();
        std::string read;
        for (;;) {
            const auto plain = mRest.find_first_of("\"\\");
            if (plain == std::string_view::npos) throw Broken();
            read.append(mRest.substr(0, plain));
            mRest.remove_prefix(plain);
            if (take() == '"') return read;
            escaped(read);
        }
    }

    void escaped(std::string& into) {
        const char kind = take();
        switch (kind) {
            case 'b': into += '\b'; break;
            case 'f': into += '\f'; break;
            case 'n': into += '\n'; break;
            case 'r': into += '\r'; break;
            case 't': into += '\t'; break;
            case 'u': character(into); break;
            case '"':
            case '\\':
            case '/': into += kind; break;
            default: throw Broken();
        }
    }

    std::uint32_t unit() {
        std::uint32_t code = 0;
        const std::string_view digits = mRest.substr(0, 4);
        const auto [end, error] =
            std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
        if (digits.size() < 4 || error != std::errc() || end != digits.data() + 4) throw Broken();
        mRest.remove_prefix(4);
        return code;
    }

    void character(std::string& into) {
        std::uint32_t code = unit();
        if (code >= 0xD800 && code < 0xDC00 && mRest.starts_with("\\u")) {
            mRest.remove_prefix(2);
            const std::uint32_t low = unit();
            if (low < 0xDC00 || low > 0xDFFF) throw Broken();
            code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
        } else if (code >= 0xD800 && code <= 0xDFFF) {
            throw Broken();
        }
        const auto add = [&into](std::uint32_t byte) { into += static_cast<char>(byte); };
        if (code < 0x80) {
            add(code);
        } else if (code < 0x800) {
            add(0xC0 | code >> 6);
            add(0x80 | (code & 0x3F));
        } else if (code < 0x10000) {
            add(0xE0 | code >> 12);
            add(0x80 | (code >> 6 & 0x3F));
            add(0x80 | (code & 0x3F));
        } else {
            add(0xF0 | code >> 18);
            add(0x80 | (code >> 12 & 0x3F));
            add(0x80 | (code >> 6 & 0x3F));
            add(0x80 | (code & 0x3F));
        }
    }

    std::string_view mRest;
};

void writeText(const std::string& text, std::string& into) {
    static constexpr char Digits[] = "0123456789abcdef";
    into += '"';
    for (const char c : text) {
        if (c == '"' || c == '\\') {
            into += '\\';
            into += c;
        } else if (c == '\n') {
            into += "\\n";
        } else if (static_cast<unsigned char>(c) < 0x20) {
            into += "\\u00";
            into += Digits[c >> 4];
            into += Digits[c & 15];
        } else {
            into += c;
        }
    }
    into += '"';
}

void writeNumber(double number, std::string& into) {
    if (!std::isfinite(number)) {
        into += "null";
        return;
    }
    char digits[32];
    const auto written = std::to_chars(digits, digits + sizeof digits, number);
    into.append(digits, written.ptr);
}

void write(const Value& value, bool emptyAsObject, std::string& into) {
    if (value.isText()) {
        writeText(value.text(), into);
    } else if (value.isNumber()) {
        writeNumber(value.number(), into);
    } else if (value.isFlag()) {
        into += value.flag() ? "true" : "false";
    } else if (value.isNothing()) {
        into += "null";
    } else if (value.size() == 0 ? !emptyAsObject : value.length() == value.size()) {
        into += '[';
        for (std::size_t i = 1; i <= value.length(); ++i) {
            if (i > 1) into += ',';
            write(value[i], emptyAsObject, into);
        }
        into += ']';
    } else {
        char before = '{';
        for (const auto& [key, entry] : value.entries()) {
            into += before;
            writeText(key.text(), into);
            into += ':';
            write(entry, emptyAsObject, into);
            before = ',';
        }
        if (before == '{') into += '{';
        into += '}';
    }
}

}  // namespace

std::optional<Value> readJson(std::string_view text) {
    try {
        return Reader(text).whole();
    } catch (const Broken&) {
        return std::nullopt;
    }
}

std::string writeJson(const Value& value, bool emptyAsObject) {
    std::string text;
    write(value, emptyAsObject, text);
    return text;
}

}  // namespace engine
