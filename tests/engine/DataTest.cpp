/*
 * Checks Value, the engine's loosely typed data, and the two formats it is read from and written
 * to, MessagePack and JSON. The Value tests fix how missing entries, number-like texts and lists
 * behave, and the format tests build on those rules when they compare results. Broken input ends
 * differently in each format: unpackMessage() throws an Error that names the fault, while
 * readJson() returns an empty result.
 */
#include <gtest/gtest.h>

#include "engine/base/Errors.h"
#include "engine/data/Json.h"
#include "engine/data/MessagePack.h"
#include "engine/data/Value.h"

namespace engine {
namespace {

std::string bytes(std::initializer_list<int> list) {
    std::string text;
    for (const int byte : list) text += static_cast<char>(byte);
    return text;
}

TEST(ValueTest, ReadsWhatIsMissingAsTheDefault) {
    // An entry set to nullptr is not stored, so has() denies it and the size is 2.
    const Value message = Value::table({{"lev", "12"}, {"name", 7.5}, {"gone", nullptr}});
    EXPECT_EQ(message["lev"].whole(), 12);
    EXPECT_EQ(message["name"].text(), "7.5");
    EXPECT_EQ(message["name"].whole(), 7);
    EXPECT_EQ(message["no"]["such"][3].whole(9), 9);
    EXPECT_EQ(Value("x").whole(4), 4);
    EXPECT_EQ(Value("nan").number(4), 4);
    EXPECT_EQ(Value(1e300).whole(4), 4);
    // 2^53 is the last whole number accepted here. One more cannot be held exactly by a double,
    // and -2^63, though exact, is beyond the range too; both give the default.
    EXPECT_EQ(Value("9007199254740992").whole(), 9007199254740992);
    EXPECT_EQ(Value("9007199254740993").whole(4), 4);
    EXPECT_EQ(Value("-9223372036854775808").whole(4), 4);
    EXPECT_FALSE(message.has("gone"));
    EXPECT_EQ(message.size(), 2u);
}

TEST(ValueTest, FindsIdsInEitherForm) {
    const Value ids = Value::table({{"1042", "text"}, {7, "number"}, {"08", "no id"}});
    // Indexing tries the key as text and as a number, but "08" is not how 8 is written and is not
    // found. has() asks for the exact form, so "7" is absent where 7 is stored.
    EXPECT_EQ(ids[1042].text(), "text");
    EXPECT_EQ(ids["7"].text(), "number");
    EXPECT_TRUE(ids[8].isNothing());
    EXPECT_FALSE(ids.has("7"));
}

TEST(ValueTest, IsAListWhereverItsKeysAre1ToN) {
    const Value sent = Value::table({{3, "c"}, {1, "a"}, {2, "b"}});
    EXPECT_EQ(sent, Value::list({"a", "b", "c"}));

    Value grown;
    grown.set(3, "c").set(1, "a").set("x", 0).set(0, "zero");
    // The length counts from 1 to the first gap: key 2 is missing, so 3 does not count yet.
    // append() fills key 2 and joins them up to 3, and removing 2 cuts the list back to 1.
    EXPECT_EQ(grown.length(), 1u);
    grown.append("b");
    EXPECT_EQ(grown.length(), 3u);
    grown.set(2, nullptr);
    EXPECT_EQ(grown.length(), 1u);
    EXPECT_EQ(grown[3].text(), "c");

    std::string order;
    for (const auto& [key, value] : grown.entries()) order += key.text() + value.text() + " ";
    // Numbers come first in rising order, then texts, whatever the order of setting.
    EXPECT_EQ(order, "0zero 1a 3c x0 ");
}

TEST(ValueTest, CopiesDoNotChangeEachOther) {
    Value one = Value::table({{"bag", Value::list({1, 2})}});
    const Value two = one;
    one.at("bag").append(3);
    EXPECT_EQ(one["bag"].length(), 3u);
    EXPECT_EQ(two["bag"].length(), 2u);
    // Appending a value to itself must take the copy before the list grows; otherwise it would
    // contain itself.
    one.append(one);
    EXPECT_EQ(one[1]["bag"].length(), 3u);
}

TEST(ValueTest, TakesEnumMembersAsNumbers) {
    enum Kind : int { Sword = 7 };
    EXPECT_EQ(Value::table({{Sword, Sword}})[7].whole(), 7);
    // A bool must not slip into the number form along with the enums.
    EXPECT_TRUE(Value(true).isFlag());
}

TEST(ValueTest, WritesNumbersAsPeopleDo) {
    EXPECT_EQ(numberText(9007199254740992.0), "9007199254740992");
    EXPECT_EQ(numberText(-3), "-3");
    // The sum is really 0.30000000000000004; the text drops that last error.
    EXPECT_EQ(numberText(0.1 + 0.2), "0.3");
}

TEST(MessagePackTest, WritesTheShortestSignedForm) {
    // The signed forms are used even for positive numbers: 200 takes 16 bits, and 40000, above
    // 32767, takes 32. 2^63 no longer fits a signed 64-bit number and goes out as a double. Keys 1
    // and 3 make a map, but with 2 added they make an array in key order. An empty table is an
    // array, and the text key "1" stays text.
    const std::pair<Value, std::string> cases[] = {
        {200, bytes({0xD1, 0x00, 0xC8})},
        {127, bytes({0x7F})},
        {-32, bytes({0xE0})},
        {-33, bytes({0xD0, 0xDF})},
        {40000, bytes({0xD2, 0, 0, 0x9C, 0x40})},
        {4294967296.0, bytes({0xD3, 0, 0, 0, 1, 0, 0, 0, 0})},
        {0.5, bytes({0xCB, 0x3F, 0xE0, 0, 0, 0, 0, 0, 0})},
        {0x1.0p63, bytes({0xCB, 0x43, 0xE0, 0, 0, 0, 0, 0, 0})},
        {-40000, bytes({0xD2, 0xFF, 0xFF, 0x63, 0xC0})},
        {Value::table(), bytes({0x90})},
        {Value::table({{1, 5}, {3, 6}}), bytes({0x82, 1, 5, 3, 6})},
        {Value::table({{1, 5}, {3, 6}, {2, 7}}), bytes({0x93, 5, 7, 6})},
        {Value::table({{"1", true}}), bytes({0x81, 0xA1, '1', 0xC3})},
        {std::string(32, 'x'), bytes({0xDA, 0, 32}) + std::string(32, 'x')},
    };
    for (const auto& [value, packed] : cases) {
        EXPECT_EQ(packMessage(value), packed);
        EXPECT_EQ(unpackMessage(packed), value);
    }
}

TEST(MessagePackTest, ReadsTheOtherForms) {
    EXPECT_EQ(unpackMessage(bytes({0xCC, 200})), Value(200));
    EXPECT_EQ(unpackMessage(bytes({0xCA, 0x3F, 0, 0, 0})), Value(0.5));
    EXPECT_EQ(unpackMessage(bytes({0xD9, 2, 'h', 'i'})), Value("hi"));
    EXPECT_EQ(unpackMessage(bytes({0xC4, 1, 'b'})), Value("b"));
    // The extension element is skipped but keeps its place, so 3 stays at key 2. In the next case
    // the key is the float 2.0, which becomes the whole number 2.
    EXPECT_EQ(unpackMessage(bytes({0x92, 0xD4, 9, 9, 3})), Value::table({{2, 3}}));
    EXPECT_EQ(unpackMessage(bytes({0xDF, 0, 0, 0, 1, 0xCA, 0x40, 0, 0, 0, 4})),
              Value::table({{2, 4}}));
    // A key that no table can have must not end up under another one.
    EXPECT_EQ(unpackMessage(bytes({0x81, 0xCF, 255, 255, 255, 255, 255, 255, 255, 255, 1})),
              Value::table());
}

TEST(MessagePackTest, RefusesBrokenBodies) {
    // Some bodies announce over four billion elements or bytes and hold almost none, so a count
    // cannot be relied on before the bytes are there. 129 open arrays around an empty one make 130
    // levels, one too many.
    const std::pair<std::string, const char*> cases[] = {
        {"", "missing bytes"},
        {bytes({0x92, 1}), "missing bytes"},
        {bytes({0xDA, 0, 9, 'x'}), "missing bytes"},
        {bytes({0xDD, 0xFF, 0xFF, 0xFF, 0xFF}), "missing bytes"},
        {bytes({0xDF, 0xFF, 0xFF, 0xFF, 0xFF, 1, 1}), "missing bytes"},
        {bytes({0xC9, 0xFF, 0xFF, 0xFF, 0xFF, 1}), "missing bytes"},
        {bytes({0x01, 0x01}), "extra bytes"},
        {bytes({0x91, 0xC1}), "reserved byte 0xC1"},
        {std::string(129, '\x91') + '\x90', "nested too deeply"},
        {std::string(100000, '\x91'), "nested too deeply"},
    };
    for (const auto& [body, fault] : cases) {
        try {
            unpackMessage(body);
            // Reached if nothing was thrown, which would otherwise pass unnoticed.
            ADD_FAILURE() << fault;
        } catch (const Error& error) {
            EXPECT_EQ(error.what(), std::string("message pack: ") + fault);
        }
    }
    // 128 arrays around an empty one make 129 levels, the deepest that is accepted. JSON has the
    // same limit.
    EXPECT_TRUE(unpackMessage(std::string(128, '\x91') + '\x90').isTable());
}

TEST(JsonTest, ReadsAndWrites) {
    const auto read = readJson(
        R"( {"a":[1,-2.5e1,null,true],"b":{"c":"\u00e9\ud83d\ude00\n"},"a2":{},"b2":[]} )");
    ASSERT_TRUE(read);
    // Lists count from 1, so this is the second element, -2.5e1.
    EXPECT_EQ((*read)["a"][2].whole(), -25);
    EXPECT_TRUE((*read)["a"][4].flag());
    EXPECT_EQ((*read)["b"]["c"].text(), "é😀\n");
    // Of two equal keys the later one wins.
    EXPECT_EQ((*readJson(R"({"x":1,"x":2})"))["x"].whole(), 2);

    const Value kept =
        Value::table({{"t", "\"\\\x01\n"}, {"n", 0.1}, {"l", Value::list({1, Value::table()})}});
    // Keys are written in sorted order and an empty table inside becomes []. The second argument
    // of writeJson() turns an empty table at the top into {}.
    EXPECT_EQ(writeJson(kept), R"({"l":[1,[]],"n":0.1,"t":"\"\\\u0001\n"})");
    EXPECT_EQ(readJson(writeJson(kept)), kept);
    EXPECT_EQ(writeJson(Value::table(), true), "{}");
    // A byte order mark in front is skipped, and a byte that is not valid UTF-8 is written as the
    // replacement character.
    EXPECT_EQ(readJson("\xEF\xBB\xBF" + writeJson("a\xFF")), Value("a\uFFFD"));
    EXPECT_TRUE(readJson(std::string(129, '[') + std::string(129, ']')));
}

TEST(JsonTest, RefusesBrokenTexts) {
    // The text with a zero byte is given its length, 4, as it would otherwise end before the zero
    // and be valid. The last text has 130 levels, one more than is accepted above.
    for (const std::string& text :
         {std::string(), std::string("{"), std::string("[1,]"), std::string("{\"a\"}"),
          std::string("[1]x"), std::string("\"open"), std::string("\"\\u12"),
          std::string("\"\\ud800\""), std::string("tru"), std::string("[1]\0", 4),
          std::string("1e999"), std::string(100000, '['), std::string("[-01]"),
          std::string("[2.e3]"), std::string("[\"a\nb\"]"),
          std::string(130, '[') + std::string(130, ']')}) {
        EXPECT_FALSE(readJson(text)) << text.substr(0, 20);
    }
}

}  // namespace
}  // namespace engine
