/*
 * Parses JSON text with simdjson and turns its tree into Values, and writes Values by way of an
 * nlohmann tree. Both directions walk recursively and finish a container after its members. Text
 * that is broken or too deep gives nullopt, not the part that was read.
 */
#include "engine/data/Json.h"

#include <simdjson.h>

#include <nlohmann/json.hpp>
#include <vector>

namespace engine {
namespace {

constexpr int DeepestNesting = 128;

struct TooDeep {};

Value valueOf(simdjson::dom::element element, int depth) {
    using Type = simdjson::dom::element_type;
    // The top value has depth 0, so a value inside 128 arrays still passes and one inside 129 ends
    // the whole reading.
    if (depth > DeepestNesting) throw TooDeep();
    switch (element.type()) {
        case Type::ARRAY: {
            const simdjson::dom::array array = element;
            std::vector<Value> items;
            items.reserve(array.size());
            for (const auto item : array) items.push_back(valueOf(item, depth + 1));
            return Value::list(std::move(items));
        }
        case Type::OBJECT: {
            const simdjson::dom::object object = element;
            std::vector<Value::Entry> members;
            members.reserve(object.size());
            for (const auto [name, member] : object) {
                members.emplace_back(name, valueOf(member, depth + 1));
            }
            return Value::table(std::move(members));
        }
        case Type::STRING: return element.get_string().value();
        case Type::BOOL: return element.get_bool().value();
        case Type::NULL_VALUE: return {};
        // Whole numbers come here too and become doubles, exact up to 2^53: 9007199254740993 is
        // read as 9007199254740992.
        default: return element.get_double().value();
    }
}

nlohmann::json jsonOf(const Value& value, bool emptyAsObject) {
    if (value.isNothing()) return nullptr;
    if (value.isText()) return value.text();
    if (value.isFlag()) return value.flag();
    if (value.isNumber()) {
        // Written without a fraction where none is lost: 3.0 becomes 3, while 2.5 stays 2.5.
        if (value.number() == static_cast<double>(value.whole())) return value.whole();
        return value.number();
    }
    // A table with a length of 2 but three entries is no list and becomes an object.
    const bool isList = value.size() == 0 ? !emptyAsObject : value.length() == value.size();
    auto json = isList ? nlohmann::json::array() : nlohmann::json::object();
    for (const auto& [key, entry] : value.entries()) {
        (isList ? json.emplace_back() : json[key.text()]) = jsonOf(entry, emptyAsObject);
    }
    return json;
}

}  // namespace

std::optional<Value> readJson(std::string_view text) {
    constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(ByteOrderMark)) text.remove_prefix(ByteOrderMark.size());
    // The elements point into the parser, so it has to outlive the walk through them.
    simdjson::dom::parser parser;
    simdjson::dom::element top;
    if (text.empty() || parser.parse(text.data(), text.size()).get(top) != simdjson::SUCCESS) {
        return std::nullopt;
    }
    try {
        return valueOf(top, 0);
    } catch (const TooDeep&) {
        return std::nullopt;
    }
}

std::string writeJson(const Value& value, bool emptyAsObject) {
    constexpr int InOneLine = -1;
    // With its default handler dump would throw on broken UTF-8.
    return jsonOf(value, emptyAsObject)
        .dump(InOneLine, ' ', false, nlohmann::json::error_handler_t::replace);
}

}  // namespace engine
