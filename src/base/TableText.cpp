/*
 * Writes tables as text, reads them back and prints them for logs. write() walks a value
 * recursively and appends to one string; Reader goes the other way by recursive descent, its
 * methods sharing the cursor mAt. Reader accepts more than write() produces, such as entries
 * without a key, bare names as keys and hexadecimal numbers. For logs, withoutSecrets first makes
 * a masked copy, and that is what write() or block() turns into text.
 */
#include "src/base/TableText.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace game {

using engine::Key;
using engine::Value;

namespace {

// A nested table costs several calls on the stack, readTable to readEntry to readValue, so without
// a limit a long run of braces could exhaust it.
constexpr int DeepestNesting = 128;
constexpr std::string_view WhiteSpace = " \t\r\n\v\f";
constexpr std::string_view HexDigits = "0123456789abcdefABCDEF";

std::string inQuotes(std::string_view text) {
    std::string result = "\"";
    for (const char c : text) {
        switch (c) {
            case '"': result += "\\\""; break;
            case '\\': result += "\\\\"; break;
            // A backslash before a real line break, which readEscape() turns back into the break;
            // a bare one would make readText() fail.
            case '\n': result += "\\\n"; break;
            case '\r': result += "\\r"; break;
            // Three digits, so that a digit behind the zero byte is not read as part of the
            // escape.
            case '\0': result += "\\000"; break;
            default: result += c;
        }
    }
    return result + '"';
}

std::string keyForm(const Key& key) {
    return key.isNumber() ? numberForm(static_cast<double>(key.whole())) : key.text();
}

void write(const Value& value, std::string& into) {
    if (value.isTable()) {
        into += '{';
        for (const auto& [key, entry] : value.entries()) {
            into += '[';
            into += key.isNumber() ? keyForm(key) : inQuotes(key.text());
            into += "] = ";
            write(entry, into);
            into += ',';
        }
        into += '}';
    } else if (value.isNumber()) {
        into += numberForm(value.number());
    } else if (value.isFlag()) {
        into += value.flag() ? "true" : "false";
    } else {
        into += inQuotes(value.text());
    }
}

// Holds a view, so the text must outlive the reader. A reading method starts at mAt and leaves it
// just behind what it took.
class Reader {
public:
    explicit Reader(std::string_view text) : mText(text) {}

    Value whole() {
        skipSpace();
        if (mAt == mText.size()) return {};
        Value value = readValue();
        skipSpace();
        if (mAt != mText.size()) fail("something follows the value");
        return value;
    }

private:
    [[noreturn]] void fail(const char* why) const {
        throw engine::Error("table text, byte " + std::to_string(mAt + 1) + ": " + why);
    }

    // A zero byte in the text looks like the end here, so take() and readText() compare mAt with
    // the size as well.
    char next() const { return mAt < mText.size() ? mText[mAt] : '\0'; }

    void skipSpace() { mAt = std::min(mText.find_first_not_of(WhiteSpace, mAt), mText.size()); }

    // Blanks are skipped even when the answer is false, so mAt may have moved without a match.
    bool take(char c) {
        skipSpace();
        if (mAt == mText.size() || mText[mAt] != c) return false;
        ++mAt;
        return true;
    }

    void demand(char c, const char* why) {
        if (!take(c)) fail(why);
    }

    static bool isDigit(char c) { return c >= '0' && c <= '9'; }
    static bool isNameStart(char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
    }

    std::string_view readName() {
        const std::size_t start = mAt;
        while (isNameStart(next()) || isDigit(next())) ++mAt;
        return mText.substr(start, mAt - start);
    }

    Value readValue() {
        skipSpace();
        const char c = next();
        if (c == '{') return readTable();
        if (c == '"' || c == '\'') return readText();
        if (c == '-' || isDigit(c)) return readNumber();
        // The whole word is read before it is compared, so "trueish" is refused instead of passing
        // as true.
        const std::string_view word = readName();
        if (word == "true") return true;
        if (word == "false") return false;
        if (word == "nil") return {};
        fail("a value is missing");
    }

    Value readNumber() {
        // The digits must follow the sign at once: "- 5" fails, since blanks are skipped before
        // the minus only.
        const bool negative = take('-');
        const char* const end = mText.data() + mText.size();
        const char* const start = mText.data() + mAt;
        double number = 0;
        // Starts as a failure, so a minus with no digit behind it ends in the same fail() as a
        // number out of range.
        std::from_chars_result read{start, std::errc::invalid_argument};
        if (mText.substr(mAt, 2) == "0x" || mText.substr(mAt, 2) == "0X") {
            // Digits only: fractions, exponents and words such as "inf" are no part of this form.
            const std::size_t behind = mText.find_first_not_of(HexDigits, mAt + 2);
            // from_chars takes no "0x" itself, hence the two bytes skipped: "0x1F" reads "1F" and
            // gives 31.
            read = std::from_chars(start + 2, mText.data() + std::min(behind, mText.size()), number,
                                   std::chars_format::hex);
        } else if (isDigit(next())) {
            read = std::from_chars(start, end, number);
        }
        if (read.ec != std::errc()) fail("this is no number");
        mAt = static_cast<std::size_t>(read.ptr - mText.data());
        if (isNameStart(next())) fail("this is no number");
        return negative ? -number : number;
    }

    std::string readText() {
        const char quote = mText[mAt++];
        std::string text;
        while (next() != quote || mAt == mText.size()) {
            if (mAt == mText.size() || next() == '\n') fail("a text has no end");
            const char c = mText[mAt++];
            text += c == '\\' ? readEscape() : c;
        }
        ++mAt;
        return text;
    }

    char readEscape() {
        if (mAt == mText.size()) fail("a text has no end");
        if (isDigit(next())) {
            int byte = 0;
            // Decimal, and three digits at most: "\0651" gives byte 65 and then the character 1.
            for (int digits = 0; digits < 3 && isDigit(next()); ++digits) {
                byte = byte * 10 + (mText[mAt++] - '0');
            }
            if (byte > 255) fail("a byte value is above 255");
            return static_cast<char>(byte);
        }
        // Matched by index: the letter at a place in names stands for the byte at the same place
        // in bytes, so both must change together.
        constexpr std::string_view names = "abfnrtv\\\"'\n";
        constexpr std::string_view bytes = "\a\b\f\n\r\t\v\\\"'\n";
        const std::size_t index = names.find(mText[mAt++]);
        if (index == names.npos) fail("this escape is unknown");
        return bytes[index];
    }

    Key readKey() {
        const Value key = readValue();
        if (key.isText()) return key.text();
        // Up to 2 to the power of 53 a double holds every whole number exactly, so the key
        // survives the conversion; [1.5] is refused.
        if (!key.isNumber() || key.number() != std::trunc(key.number()) ||
            std::abs(key.number()) > 0x1p53) {
            fail("a key is neither a text nor a whole number");
        }
        return key.whole();
    }

    Value readTable() {
        if (++mDepth > DeepestNesting) fail("tables nest too deep");
        demand('{', "a table is missing");
        Value table = Value::table();
        std::int64_t position = 0;
        // Asked before each entry, so "{}" and a separator behind the last entry, as in "{1,}",
        // both close here.
        while (!take('}')) {
            readEntry(table, position);
            if (!take(',') && !take(';')) {
                demand('}', "an entry does not end");
                break;
            }
        }
        --mDepth;
        return table;
    }

    // Entries without a key are numbered by themselves, whatever keys stand between: {"a", [5] =
    // "b", "c"} fills 1, 5 and 2.
    void readEntry(Value& table, std::int64_t& position) {
        skipSpace();
        if (take('[')) {
            const Key key = readKey();
            demand(']', "a key does not end");
            demand('=', "a key has no value");
            table.set(key, readValue());
            return;
        }
        const std::size_t start = mAt;
        // A name may be a key or a word such as true. Without "=" behind it the cursor goes back
        // and readValue() reads it again.
        if (isNameStart(next())) {
            const Key key = readName();
            if (take('=')) {
                table.set(key, readValue());
                return;
            }
            mAt = start;
        }
        table.set(++position, readValue());
    }

    std::string_view mText;
    std::size_t mAt = 0;
    int mDepth = 0;
};

bool isSecret(const Key& key) {
    std::string name = key.text();
    std::transform(name.begin(), name.end(), name.begin(),
                   [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    constexpr std::array marks = {"token", "passw", "pwd", "secret"};
    return std::any_of(marks.begin(), marks.end(),
                       [&](const char* mark) { return name.find(mark) != name.npos; });
}

Value withoutSecrets(const Value& value) {
    if (!value.isTable()) return value;
    Value shown = Value::table();
    for (const auto& [key, entry] : value.entries()) {
        // A marked key hides its whole entry, even a table; other entries are searched further
        // down.
        shown.set(key, isSecret(key) ? Value("***") : withoutSecrets(entry));
    }
    return shown;
}

std::string block(const Value& table, std::size_t depth) {
    const std::string margin(4 * depth, ' ');
    // Starts on a new line, so a nested brace stands below its key.
    std::string text = "\n" + margin + "{\n";
    for (const auto& [key, entry] : table.entries()) {
        text += margin + "    " + keyForm(key) + " = ";
        if (entry.isTable()) {
            text += block(entry, depth + 1);
        } else if (entry.isText()) {
            text += entry.text() + ",\n";
        } else {
            write(entry, text);
            text += ",\n";
        }
    }
    return text + margin + "},\n";
}

}  // namespace

std::string numberForm(double number) {
    std::array<char, 32> text{};
    // Drops trailing zeros and the noise of binary fractions: 12.0 gives "12", 0.1 + 0.2 gives
    // "0.3", and 1e14 gives "1e+14".
    std::snprintf(text.data(), text.size(), "%.14g", number);
    return text.data();
}

std::string convertTableToString(const Value& value) {
    if (!value.isTable()) return "nil";
    std::string text;
    write(value, text);
    return text;
}

Value convertStringToTable(std::string_view text) {
    return Reader(text).whole();
}

std::string table::tostring(const Value& value) {
    return convertTableToString(withoutSecrets(value));
}

void print_r(const Value& value, std::string_view label) {
    // Asked first, so the copy and the layout cost nothing while debug logging is off.
    if (!value.isTable() || !engine::log::isDebug()) return;
    const std::string head = label.empty() ? "" : std::string(label) + " = ";
    engine::log::debug(head + block(withoutSecrets(value), 0));
}

}  // namespace game
