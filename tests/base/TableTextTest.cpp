/*
 * Checks the text form of tables in both directions and the forms meant for logs. Writing is
 * compared byte by byte, reading is checked against hand-written input and against the writer's
 * own output, and broken input must throw. The log forms hide values by their key.
 */
#include <gtest/gtest.h>

#include "engine/base/Errors.h"
#include "src/base/TableText.h"
#include "tests/support/HeardLog.h"

namespace game {

using engine::Value;

TEST(TableTextTest, WritesEveryByteAsItsReadersExpect) {
    EXPECT_EQ(convertTableToString(Value::table()), "{}");
    EXPECT_EQ(convertTableToString({}), "nil");
    EXPECT_EQ(convertTableToString(5), "nil");
    const Value layer = Value::table({{"tag", 2.5}, {"on", true}});
    // The order of entries is fixed: number keys first, then text keys by name, so "on" comes
    // before "tag" although it was given second. A comma follows the last entry too.
    EXPECT_EQ(
        convertTableToString(Value::table({{1, 10}, {"a", "b"}, {"layers", Value::list({layer})}})),
        "{[1] = 10,[\"a\"] = \"b\",[\"layers\"] = {[1] = {[\"on\"] = true,[\"tag\"] = 2.5,},},}");
    // Numbers are written with up to 14 significant digits. That turns 0.30000000000000004 into
    // 0.3, while 1e15, having 16 digits, needs an exponent.
    const std::pair<double, const char*> numbers[] = {
        {0.1 + 0.2, "0.3"}, {1e15, "1e+15"}, {99999999999999, "99999999999999"},
        {-12, "-12"},       {1e-5, "1e-05"}, {1.0 / 3, "0.33333333333333"},
    };
    for (const auto& [number, text] : numbers) EXPECT_EQ(numberForm(number), text);
}

TEST(TableTextTest, ReadsBackWhatItWrites) {
    using namespace std::string_literals;
    // The s suffix keeps the bytes after \0; a plain literal would end there. The keys "1" and 1
    // must stay two different entries.
    const Value map = Value::table({{"text", "a\"b\\c\nd\re\0f'"s},
                                    {"1", "a text key"},
                                    {1, "a number key"},
                                    {"deep", Value::table({{3, -0.25}, {"no", false}})}});
    EXPECT_EQ(convertStringToTable(convertTableToString(map)), map);
}

TEST(TableTextTest, ReadsWhatPeopleWrite) {
    EXPECT_EQ(convertStringToTable(" {1, 2; x = 3,}\n"), Value::table({{1, 1}, {2, 2}, {"x", 3}}));
    // An explicit key given twice keeps the later value.
    EXPECT_EQ(convertStringToTable("{[1] = 1, [1] = 2}"), Value::list({2}));
    // A nil entry is left out. Unnamed items are numbered on their own from 1, so 'b' gets key 1
    // and 1.5e1 gets key 4.
    EXPECT_EQ(convertStringToTable("{a = nil, 'b', true, -0x10, 1.5e1}"),
              Value::list({"b", true, -16, 15}));
    // Escaped digits are decimal even with a leading zero: \066 is B, where octal would give 6.
    EXPECT_EQ(convertStringToTable(R"({'\65\066\n\'"'})"), Value::list({"AB\n'\""}));
    for (const char* nothing : {"", "   ", "nil"}) {
        EXPECT_TRUE(convertStringToTable(nothing).isNothing());
    }
}

TEST(TableTextTest, RefusesWhatBreaksTheGrammar) {
    // The last two rows nest too deeply. A reader that calls itself per brace needs a limit, or
    // 100000 of them could use up the stack.
    const std::string broken[] = {"{",
                                  "}",
                                  "{[1] = }",
                                  "{1 2}",
                                  "{} {}",
                                  "{[nil] = 1}",
                                  "{[1.5]=1}",
                                  "{\"a}",
                                  "{'a\nb'}",
                                  "{'\\",
                                  "{1abc}",
                                  "{'\\999'}",
                                  "{0x}",
                                  "{0xinf}",
                                  "{0x1.8}",
                                  "{a = b}",
                                  "{f()}",
                                  "{-}",
                                  std::string(129, '{') + std::string(129, '}'),
                                  std::string(100000, '{')};
    for (const std::string& text : broken) {
        EXPECT_THROW(convertStringToTable(text), engine::Error) << text.substr(0, 20);
    }
}

TEST(TableTextTest, LogsShowNothingToLogInWith) {
    const Value account = Value::table({{"token", "abc"}, {"passWord", "def"}, {"plat", 0}});
    EXPECT_EQ(table::tostring(Value::table({{"p", account}})),
              "{[\"p\"] = {[\"passWord\"] = \"***\",[\"plat\"] = 0,[\"token\"] = \"***\",},}");
    const HeardLog log;
    print_r(Value::table({{"m", 7}, {"p", account}}), "sent");
    // The spaces after "sent =" and "p =" belong to the expected text, so an editor that trims
    // line ends would break the comparison.
    EXPECT_EQ(log.text(), R"(sent = 
{
    m = 7,
    p = 
    {
        passWord = ***,
        plat = 0,
        token = ***,
    },
},

)");
}

}  // namespace game
