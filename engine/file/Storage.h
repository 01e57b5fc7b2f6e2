#pragma once

#include <filesystem>
#include <string>

#include "engine/data/Value.h"

namespace engine {

/// A few values that outlive the program, under free text keys. What was never set reads as the
/// caller's default.
class Storage {
public:
    /// Kept in `file`; an unreadable one counts as empty.
    explicit Storage(std::filesystem::path file);
    ~Storage();

    std::string text(const std::string& key, const std::string& otherwise = "") const;
    std::int64_t whole(const std::string& key, std::int64_t otherwise = 0) const;
    void set(const std::string& key, Value value);
    /// Keeps all 64 bits: what a real number can't hold is stored as its digits.
    void set(const std::string& key, WholeNumber auto number) {
        const Value value(number);
        const auto whole = static_cast<std::int64_t>(number);
        set(key, value.whole() == whole ? value : Value(std::to_string(whole)));
    }
    /// Writes what has changed. Happens by itself when the program ends.
    void flush();

private:
    std::filesystem::path mFile;
    Value mValues;
    bool mChanged = false;
};

}  // namespace engine
