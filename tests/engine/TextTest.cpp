/*
 * Checks the path from a string to letters on the screen: decoding, measuring, breaking into lines
 * and drawing. Drawing goes into a renderer that counts letters and keeps their leftmost and
 * rightmost corner, so measured and drawn widths can be compared. The layout cases use size 20, at
 * which a Chinese character is 20 wide, so a width of 60 means three characters.
 */
#include <algorithm>
#include <cmath>
#include <map>

#include "engine/draw/BatchRenderer.h"
#include "engine/file/Files.h"
#include "engine/text/Utf8.h"
#include "engine/widget/RichText.h"
#include "engine/widget/Text.h"
#include "tests/engine/Game.h"
#include "tests/engine/SilentRenderer.h"

using namespace engine;

namespace {

/// Notes where letters are drawn.
class LetterNotes : public SilentRenderer {
public:
    // A letter arrives as two triangles, six corners. They are taken through the transform of the
    // state last set, so the notes tell where the letter ends up and not where it stands in its
    // label.
    void triangles(const std::shared_ptr<Texture>&, const Corner* corners, int count) override {
        letters += count / 6;
        for (int i = 0; i < count; ++i) {
            const Point place = mState.transform.apply(corners[i].place);
            left = std::min(left, place.x);
            right = std::max(right, place.x);
        }
    }

    int letters = 0;
    float left = 1000000;
    float right = -1000000;
};

class TextTest : public Game {
protected:
    TextTest() { Services::provide<Files>(std::make_unique<Files>(PACKAGE_FOLDER)); }

    /// How many lines `text` takes at size 20 in this width.
    static int lines(const std::string& text, float width) {
        // A width of 0 sets no limit, so then only the line breaks in the text count.
        Text label(text, 20);
        label.setBox({width, 0});
        return static_cast<int>(label.contentSize().height / lineHeight(20));
    }
};

}  // namespace

TEST_F(TextTest, MeasuresWhatItDraws) {
    const std::string text = "战力 128 640";
    Text label(text, 30);
    EXPECT_EQ(label.contentSize().width, textWidth(text, 30));

    LetterNotes notes;
    label.draw(notes);
    EXPECT_EQ(notes.letters, 8) << "blanks draw nothing";
    // The ink may begin or end a little inside the measured width, hence the tolerance of 4.
    EXPECT_NEAR(notes.left, 0, 4);
    EXPECT_NEAR(notes.right, label.contentSize().width, 4);

    label.setText("");
    EXPECT_EQ(label.contentSize().width, 0);
    EXPECT_EQ(label.contentSize().height, lineHeight(30));
}

TEST_F(TextTest, WhatOneFontLeavesEmptyComesFromTheOther) {
    LetterNotes notes;
    Text("龙Ⅴ 36℃").draw(notes);
    EXPECT_EQ(notes.letters, 5);
}

TEST_F(TextTest, NoLetterOverwritesAnother) {
    std::map<int, std::vector<Rect>> pages;
    for (const float size : {20.0f, 50.0f, 30.0f}) {
        for (char32_t letter = U'一'; letter < U'一' + 80; ++letter) {
            const Glyph& glyph = the<Glyphs>().set({Face::Text, size, {}})[letter];
            // Letters of different sizes may share a page, so a new one is compared with whatever
            // already stands on its page.
            for (const Rect& other : pages[glyph.page]) {
                const Rect& part = glyph.part;
                ASSERT_TRUE(part.x >= other.x + other.width || other.x >= part.x + part.width ||
                            part.y >= other.y + other.height || other.y >= part.y + part.height);
            }
            pages[glyph.page].push_back(glyph.part);
        }
    }
}

TEST_F(TextTest, GoesAsSmoothlyAsWhatCarriesItAndRestsOnWholePixels) {
    Text label("陆", 30);
    const auto leftAt = [&](float x) {
        LetterNotes notes;
        Renderer::State state;
        state.transform.tx = x;
        notes.setState(state);
        label.draw(notes);
        steps(1);
        return notes.left;
    };
    const float start = leftAt(10);
    // Letters follow a moving label by fractions: 13.3 - 10 = 3.3. Drawn twice at 16.6, with a
    // step between, the label counts as resting and goes to the whole pixel 17, hence the 7 below.
    EXPECT_NEAR(leftAt(13.3f) - start, 3.3, 0.01);
    EXPECT_NEAR(leftAt(16.6f) - start, 6.6, 0.01);
    EXPECT_NEAR(leftAt(16.6f) - start, 7, 0.01);
}

TEST_F(TextTest, WhatIsTooWideForItsPlaceGetsSmallerLetters) {
    Text name("一二三四五六", 30);
    name.setFitWidth(120);
    // Six characters are 180 wide at size 30, so 120 is reached at size 20. The shorter text is
    // only 60 wide and returns to size 30.
    EXPECT_EQ(name.contentSize(), (Size{textWidth("一二三四五六", 20), lineHeight(20)}));
    name.setText("一二");
    EXPECT_EQ(name.contentSize().height, lineHeight(30));
}

TEST_F(TextTest, SenselessSizesDrawSomethingOrNothing) {
    Text label("战");
    for (const float size : {0.0f, -5.0f, 1e9f, NAN, INFINITY}) {
        LetterNotes notes;
        label.setFontSize(size);
        // The odd number is tried as font size first, then as outline and shadow at size 20; one
        // letter from the two draws together is enough.
        label.draw(notes);
        label.setFontSize(20);
        label.setOutline(size);
        label.setShadow({size, size}, 100, size);
        label.draw(notes);
        EXPECT_GE(notes.letters, 1) << size;
    }
}

TEST_F(TextTest, WrapsWhereAReaderExpectsIt) {
    EXPECT_EQ(lines("一二三四五六", 60), 2);
    EXPECT_EQ(lines("一二三\n四", 0), 2);
    EXPECT_EQ(lines("一二三\n", 0), 2);
    // Without the rule this would be two lines, 一二三 and ，四五; now 三 moves down with the comma.
    EXPECT_EQ(lines("一二三，四五", 60), 3) << "no comma begins a line";
    EXPECT_GT(lines("aaaaaaaaaaaaaaaaaaaaaaaaaaaaaa", 60), 3) << "a long word is broken";
    EXPECT_EQ(lines("一", 5), 1) << "a character wider than the box still stands in it";
    EXPECT_EQ(lines("", 60), 1);

    Text narrow("一二三四五六", 20);
    narrow.setMaxWidth(600);
    EXPECT_EQ(narrow.contentSize().width, 120) << "a greatest width leaves a short text as it is";
}

TEST_F(TextTest, ReplacesBytesThatAreNoCharacter) {
    const struct {
        std::string bytes;
        std::u32string characters;
    } cases[] = {
        {"a\xFFz", U"a\uFFFDz"},           {"\xE4\xB8", U"\uFFFD\uFFFD"},
        {"\xC0\xAF", U"\uFFFD\uFFFD"},     {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"},
        {"中\U0001F600", U"中\U0001F600"},
    };
    // A byte that cannot be part of a character gives one U+FFFD of its own: two for the cut-off
    // E4 B8, three for the surrogate ED A0 80.
    for (const auto& each : cases) EXPECT_EQ(decodeUtf8(each.bytes), each.characters);
    EXPECT_EQ(encodeUtf8(U"aé中\U0001F600"), "aé中\U0001F600");
}

TEST_F(TextTest, IsCutBetweenTwoCharacters) {
    EXPECT_EQ(cutUtf8("你好", 6), "你好");
    // Five bytes would split the second character, which takes bytes 4 to 6.
    EXPECT_EQ(cutUtf8("你好", 5), "你");
}

TEST_F(TextTest, RichTextFlowsFromPieceToPiece) {
    RichText rich;
    rich.addText("一二三");
    auto* badge = new Node;
    badge->setContentSize({30, 40});
    rich.addNode(std::shared_ptr<Node>(badge));
    rich.addText("四五");
    EXPECT_EQ(rich.contentSize(), (Size{130, 40}));
    EXPECT_EQ(badge->position(), (Point{60, 0}));

    // 60 + 30 is more than 80, so the badge opens the second line, where 30 + 40 fits.
    rich.setBox({80, 0});
    EXPECT_EQ(badge->position(), (Point{0, 0})) << "it no longer fits into the first line";
    EXPECT_EQ(rich.contentSize(), (Size{80, lineHeight(20) + 40}));
    // With a height given, the box decides the size and no longer the content.
    rich.setBox({300, 50});
    EXPECT_EQ(rich.contentSize(), (Size{300, 50}));
}
