/*
 * Holds the table of named manners and turns the numbers inside a value into texts.
 */
#include "practice/server/Manner.h"

#include <vector>

using engine::Value;

namespace practice {

const std::map<std::string, Manner>& Manner::all() {
    static const std::map<std::string, Manner> manners = {
        {"usual", {}},
        {"hasty", {.news = News::BeforeTheAnswer, .numbersAnew = true}},
        {"orderly", {.news = News::AfterTheAnswer, .writesNumbers = true}},
        {"slow", {.news = News::Late, .listsAfterTown = true, .numbersAnew = true}},
    };
    return manners;
}

Value written(const Value& value) {
    if (value.isNumber()) return value.text();
    if (!value.isTable()) return value;
    std::vector<Value::Entry> entries = value.entries();
    // Keys keep their type, and the entries are a copy, so the given value stays unchanged: {1:
    // {2: 5}} becomes {1: {2: "5"}}.
    for (auto& [key, one] : entries) one = written(one);
    return Value::table(std::move(entries));
}

}  // namespace practice
