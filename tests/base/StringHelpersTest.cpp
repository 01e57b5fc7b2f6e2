/*
 * Checks splitting, trimming, number recognition and the parts of file paths, mostly by comparing
 * results with literal lists and tables.
 */
#include <gtest/gtest.h>

#include "src/base/StringHelpers.h"

namespace game {

TEST(StringHelpersTest, SplitsAtCharactersAndAtWholeSeparators) {
    // The second argument of split is a set of characters, and empty pieces are dropped.
    EXPECT_EQ(split("_a__b_", "_"), (Texts{"a", "b"}));
    EXPECT_EQ(split("a=1_b=2", "=_"), (Texts{"a", "1", "b", "2"}));
    EXPECT_EQ(split("", "_"), Texts{});

    // Split cuts at the whole separator and keeps empty pieces, also the one after the last comma.
    EXPECT_EQ(Split("a,,b,", ","), (Texts{"a", "", "b", ""}));
    // The third argument limits the cuts: 2 cuts leave 3 pieces, and -1 makes none.
    EXPECT_EQ(Split("a b c d", " ", 2), (Texts{"a", "b", "c d"}));
    EXPECT_EQ(Split("a b", " ", -1), Texts{"a b"});
    EXPECT_EQ(Split("x", ","), Texts{"x"});
    EXPECT_EQ(Split("", ","), Texts{});
}

TEST(StringHelpersTest, StripsAndSqueezes) {
    EXPECT_EQ(Strip("  ab\n "), "ab");
    EXPECT_EQ(Rstrip("abcxx", "x"), "abc");
    EXPECT_EQ(Lstrip("xxabc", "x"), "abc");
    EXPECT_EQ(Strip("xxx", "x"), "");
    EXPECT_EQ(Squeeze("a--b---c-", "-"), "a-b-c-");
}

TEST(StringHelpersTest, TellsNumbersInTheClientsOwnFormFromOthers) {
    // A text counts as a number when it is spelled as the number would be written out: "1e2" fails
    // because 100 is written "100".
    for (const char* number : {"12", "-3", "0.5", "1e+20"}) EXPECT_TRUE(Isnumber(number)) << number;
    for (const char* other : {"", "012", "1.0", "1e2", " 12", "12 ", "nil", "inf", "nan", "0x10"}) {
        EXPECT_FALSE(Isnumber(other)) << other;
    }
}

TEST(StringHelpersTest, TakesFileNamesApart) {
    // Name and stem stay empty for a path without a folder. The stem is also empty for "mp3", an
    // extension with a digit. Neither a leading dot nor a dot in a folder's name starts an
    // extension.
    struct {
        const char *path, *name, *stem, *bare, *extension;
    } const cases[] = {
        {"res/ui/a.png", "a.png", "a", "res/ui/a", "png"},
        {"a.png", "", "", "a", "png"},
        {"dir/name.tar.gz", "name.tar.gz", "name.tar", "dir/name.tar", "gz"},
        {"dir/file.mp3", "file.mp3", "", "dir/file", "mp3"},
        {".hidden", "", "", ".hidden", ""},
        {"dir.d/file", "", "", "dir.d/file", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(stripFileName(c.path), c.name) << c.path;
        EXPECT_EQ(stripFileNameExcepExtension(c.path), c.stem) << c.path;
        EXPECT_EQ(stripExtension(c.path), c.bare) << c.path;
        EXPECT_EQ(getExtension(c.path), c.extension) << c.path;
    }
}

}  // namespace game
