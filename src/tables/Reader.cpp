#include "src/tables/Reader.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "src/tables/Form.h"

namespace game {
namespace {

bool isBlank(char sign) {
    return sign == ' ' || sign == '\t' || sign == '\n' || sign == '\r';
}

/// Columns or rows that a scene may have at most.
constexpr int LargestGround = 2000;

/// The number that the whole of `text` is; nothing for anything else.
template <class N>
std::optional<N> numberIn(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(1);
    N number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

/// A text over several lines keeps its lines, but not the blanks that set them in.
std::string unfolded(std::string_view text) {
    std::string result;
    while (true) {
        const std::size_t end = text.find('\n');
        result += trimmed(text.substr(0, end));
        if (end == std::string_view::npos) return result;
        result += '\n';
        text.remove_prefix(end + 1);
    }
}

}  // namespace

std::string_view trimmed(std::string_view text) {
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    return text;
}

void Reader::expected(std::string_view what) {
    if (failed()) return;
    mMistake = what;
    mAt = mText.size();
}

const std::string& Reader::finish() {
    skipBlanks();
    if (!failed() && mAt < mText.size()) {
        const std::string_view rest = mText.substr(mAt);
        expected("expected nothing more behind the value, but there is \"" +
                 std::string(trimmed(rest.substr(0, rest.find('\n')))) + "\"");
    }
    return mMistake;
}

void Reader::skipBlanks() {
    while (mAt < mText.size() && isBlank(mText[mAt])) ++mAt;
}

char Reader::next() {
    skipBlanks();
    return mAt < mText.size() ? mText[mAt] : '\0';
}

bool Reader::take(char sign) {
    if (next() != sign) return false;
    ++mAt;
    return true;
}

std::string_view Reader::token() {
    skipBlanks();
    const std::size_t start = mAt;
    while (mAt < mText.size() && !isBlank(mText[mAt]) && mText[mAt] != ',' && mText[mAt] != ')')
        ++mAt;
    return mText.substr(start, mAt - start);
}

std::int64_t Reader::whole(std::int64_t least, std::int64_t most) {
    const std::string_view written = token();
    if (const auto number = numberIn<std::int64_t>(written)) {
        if (*number >= least && *number <= most) return *number;
        expected("expected a number from " + std::to_string(least) + " to " + std::to_string(most) +
                 ", but found " + std::string(written));
        return 0;
    }
    std::string choices;
    if (mWords != nullptr) {
        for (const Word& word : *mWords) {
            if (word.text == written) return word.number;
            choices += (choices.empty() ? " or one of: " : ", ") + std::string(word.text);
        }
    }
    expected("expected a whole number" + choices + "; found \"" + std::string(written) + "\"");
    return 0;
}

double Reader::decimal() {
    const std::string_view written = token();
    const auto number = numberIn<double>(written);
    if (!number || !std::isfinite(*number))
        expected("expected a number, but found \"" + std::string(written) + "\"");
    return number.value_or(0);
}

bool Reader::flag() {
    const std::string_view written = token();
    if (written == "1" || written == "yes") return true;
    if (written != "0" && written != "no") {
        expected("expected yes or no (1 or 0), but found \"" + std::string(written) + "\"");
    }
    return false;
}

std::string Reader::text() {
    if (isOutermost()) {
        const std::string_view all = trimmed(mText.substr(mAt));
        mAt = mText.size();
        return unfolded(all);
    }
    if (take('"')) {
        const std::size_t end = mText.find('"', mAt);
        if (end == std::string_view::npos) {
            expected("expected a closing quote \"");
            return {};
        }
        const std::string_view quoted = mText.substr(mAt, end - mAt);
        mAt = end + 1;
        return std::string(quoted);
    }
    if (next() == '(') {
        expected(
            "expected a text; the outermost brackets are left out, and a text with a bracket needs "
            "\"quotes\"");
        return {};
    }
    const std::size_t start = mAt;
    while (mAt < mText.size() && mText[mAt] != ',' && (mText[mAt] != ')' || mOpenBrackets == 0))
        ++mAt;
    return std::string(trimmed(mText.substr(start, mAt - start)));
}

GridCell Reader::gridCell() {
    skipBlanks();
    GridCell cell;
    const char* const end = mText.data() + mText.size();
    const auto column = std::from_chars(mText.data() + mAt, end, cell.column);
    if (column.ec == std::errc() && column.ptr != end && *column.ptr == '_') {
        const auto row = std::from_chars(column.ptr + 1, end, cell.row);
        if (row.ec == std::errc()) {
            mAt = static_cast<std::size_t>(row.ptr - mText.data());
            return cell;
        }
    }
    expected("expected a tile such as 89_6, but found \"" + std::string(token()) + "\"");
    return {};
}

std::vector<std::int64_t> Reader::barred() {
    std::vector<std::int64_t> numbers;
    std::string_view written = token();
    while (!written.empty() && !failed()) {
        const std::size_t bar = written.find('|');
        const auto number = numberIn<std::int64_t>(written.substr(0, bar));
        if (!number)
            expected("expected numbers such as 14020301|2, but found \"" + std::string(written) +
                     "\"");
        numbers.push_back(number.value_or(0));
        written.remove_prefix(bar == std::string_view::npos ? written.size() : bar + 1);
    }
    return numbers;
}

/// The name in front of a colon; empty when no colon follows.
std::string_view Reader::key() {
    skipBlanks();
    std::size_t end = mAt;
    while (end < mText.size() && (std::isalnum(static_cast<unsigned char>(mText[end])) ||
                                  mText[end] == '_' || mText[end] == '-')) {
        ++end;
    }
    if (end == mAt || end == mText.size() || mText[end] != ':') return {};
    const std::string_view name = mText.substr(mAt, end - mAt);
    mAt = end + 1;
    return name;
}

void Reader::record(const Form& form, void* record) {
    const bool isBare = isOutermost();
    if (!isBare) {
        if (!take('('))
            return expected("expected a bracket ( before the parts of " + std::string(form.name()));
        ++mOpenBrackets;
    }
    ++mDepth;
    const std::vector<Word>* const outerWords = mWords;
    std::size_t place = 0;
    bool isMore = next() != ')' && next() != '\0';
    while (isMore && !failed()) {
        const std::size_t start = mAt;
        const std::string_view name = key();
        const Field* field = name.empty() ? nullptr : form.find(name);
        if (field == nullptr) {
            // A colon may belong to a text.
            mAt = start;
            field = form.at(place);
        } else if (!field->isOthers) {
            place = form.placeOf(*field);
        }
        if (field == nullptr)
            return expected("expected no more than the parts of " + std::string(form.name()));
        ++place;
        if (next() != ',') {
            allow(&field->words);
            field->read(*this, name, record);
        }
        isMore = take(',');
    }
    allow(outerWords);
    --mDepth;
    if (!isBare) {
        if (!take(')'))
            return expected("expected a comma or a closing bracket ) after a part of " +
                            std::string(form.name()));
        --mOpenBrackets;
    }
}

/// Whether the brackets around a list of one are left out.
bool Reader::isSingle(bool ofGroups) {
    if (isOutermost()) return ofGroups && next() != '(' && next() != '\0';
    if (next() != '(') return true;
    if (!ofGroups) return false;
    const std::size_t inside = mText.find_first_not_of(" \t\r\n", mAt + 1);
    return inside != std::string_view::npos && mText[inside] != '(' && mText[inside] != ')';
}

void Reader::list(bool ofGroups, const std::function<void()>& item) {
    if (isSingle(ofGroups)) return item();
    const bool isBare = isOutermost();
    if (!isBare) {
        take('(');
        ++mOpenBrackets;
    }
    ++mDepth;
    bool isMore = next() != ')' && next() != '\0';
    while (isMore && !failed()) {
        item();
        isMore = take(',');
    }
    --mDepth;
    if (!isBare) {
        if (!take(')')) return expected("expected a comma or a closing bracket ) in a list");
        --mOpenBrackets;
    }
}

void Reader::map(const std::function<void(std::string_view key)>& entry) {
    const bool isBare = isOutermost();
    if (!isBare) {
        if (!take('(')) return expected("expected a bracket ( before the entries");
        ++mOpenBrackets;
    }
    ++mDepth;
    bool isMore = next() != ')' && next() != '\0';
    while (isMore && !failed()) {
        const std::string_view name = key();
        if (name.empty()) return expected("expected a name and a colon before each entry");
        entry(name);
        isMore = take(',');
    }
    --mDepth;
    if (!isBare) {
        if (!take(')')) return expected("expected a comma or a closing bracket ) after an entry");
        --mOpenBrackets;
    }
}

void readValue(Reader& r, std::vector<GridCell>& cells) {
    r.list(false, [&] {
        const GridCell from = r.gridCell();
        const GridCell to = r.takeRangeMark() ? r.gridCell() : from;
        const auto isTile = [](GridCell cell) {
            return std::min(cell.column, cell.row) >= 1 &&
                   std::max(cell.column, cell.row) <= LargestGround;
        };
        if (!isTile(from) || !isTile(to)) {
            return r.expected("expected columns and rows from 1 to " +
                              std::to_string(LargestGround));
        }
        for (int column = std::min(from.column, to.column);
             column <= std::max(from.column, to.column); ++column) {
            for (int row = std::min(from.row, to.row); row <= std::max(from.row, to.row); ++row) {
                cells.push_back({column, row});
            }
        }
    });
}

}  // namespace game
