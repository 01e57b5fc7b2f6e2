/*
 * Builds widget trees from layouts in JSON and MessagePack and checks what comes out. Most tests
 * write a small layout into a temporary folder, which the Files service is pointed at, and load it
 * back by its relative name. A file that isn't a proper layout gives null without a trapped error,
 * whereas senseless values in a proper one are corrected and the tree is still built. The last
 * test turns to the screens of the package and compares what a tree and its clone draw.
 */
#include "engine/data/Json.h"
#include "engine/data/MessagePack.h"
#include "engine/draw/BatchRenderer.h"
#include "engine/file/Files.h"
#include "engine/layout/LayoutBuilder.h"
#include "engine/layout/Layouts.h"
#include "engine/widget/Widgets.h"
#include "tests/engine/Game.h"
#include "tests/support/TempFolder.h"

using namespace engine;

namespace {

class LayoutsTest : public Game {
protected:
    // The folder is a member and so exists before this body runs. The service replaces the one
    // used until then.
    LayoutsTest() { Services::provide<Files>(std::make_unique<Files>(folder)); }
    // Use a new name for each new content within a test: a file is read once, so a later load of
    // the same name doesn't depend on what is on the disk by then.
    std::shared_ptr<Widget> load(const std::string& name, const std::string& content) {
        folder.write("res/" + name, content);
        return the<Layouts>().load("res/" + name);
    }
    TempFolder folder;
};

/// Presses or dims a widget and all that it holds.
void changeAll(Node& root, void (*change)(Widget&)) {
    // A node that isn't a widget is passed over, but its children are still visited.
    if (auto* widget = dynamic_cast<Widget*>(&root)) change(*widget);
    for (const auto& child : root.children()) changeAll(*child, change);
}

const char* const sample = R"({"kind":"panel","x":5,"y":9,"w":300,"h":200,"children":[
    {"kind":"text","name":"title","text":"行囊","size":30,"color":"ff8000","x":150,"y":180},
    {"kind":"list","name":"rows","w":280,"h":100,"children":[{"kind":"panel","tag":4,"w":280,"h":40}]},
    {"kind":"button","name":"close","w":64,"h":48,"hidden":true,"touch":false}]})";

}  // namespace

TEST_F(LayoutsTest, BothFormsGiveTheSameTree) {
    const auto text = load("sample.json", sample);
    // Packed from the same JSON, so any difference between the two trees comes from the reading of
    // the form.
    const auto binary = load("sample.bin", packMessage(*readJson(sample)));
    for (const auto& root : {text, binary}) {
        ASSERT_NE(root, nullptr);
        EXPECT_EQ(root->position(), Point{}) << "the root stands at the origin";
        auto* title = findNodeByName<Text>(root.get(), "title");
        ASSERT_NE(title, nullptr);
        EXPECT_EQ(title->text(), "行囊");
        EXPECT_EQ(title->fontSize(), 30);
        // From "ff8000": ff is 255, 80 is 128 and 00 is 0.
        EXPECT_EQ(title->textColor(), (Color{255, 128, 0}));
        auto* rows = findNodeByName<ListView>(root.get(), "rows");
        ASSERT_NE(rows, nullptr);
        ASSERT_NE(rows->item(0), nullptr);
        EXPECT_EQ(rows->item(0)->tag(), 4);
        auto* close = findNodeByName<Button>(root.get(), "close");
        EXPECT_FALSE(close->isVisible());
        EXPECT_FALSE(close->isTouchEnabled());
    }
    // The form is chosen by the ending of the name. The same file loads in the next line, where
    // the form is given outright.
    EXPECT_EQ(load("sample.png", sample), nullptr) << "another ending builds nothing";
    EXPECT_NE(the<Layouts>().load("res/sample.png", Layouts::Form::Text), nullptr);
}

TEST_F(LayoutsTest, BoxesAndListsAreAsTheirLayoutSays) {
    const auto root = load("kinds.json", R"({"kind":"panel","children":[
        {"kind":"edit","name":"amount","numbers":true,"max":3},
        {"kind":"edit","name":"letter","multiline":true},
        {"kind":"scroll","name":"map","direction":"horizontal"},
        {"kind":"list","name":"cards","direction":"horizontal","margin":5,"w":100,"h":40,
         "children":[{"kind":"panel","w":90,"h":40},{"kind":"panel","w":90,"h":40}]}]})");
    auto* amount = findNodeByName<EditBox>(root.get(), "amount");
    // The letter is dropped before the limit of 3 is applied: 1, 2 and 3 stay and 4 is one too
    // many. Cutting to three characters first would leave "12".
    amount->write("1a234");
    EXPECT_EQ(amount->text(), "123");
    auto* letter = findNodeByName<EditBox>(root.get(), "letter");
    letter->write("你好\n再见");
    EXPECT_EQ(letter->text(), "你好\n再见");
    EXPECT_EQ(findNodeByName<ScrollView>(root.get(), "map")->direction(), Direction::Horizontal);
    auto* cards = findNodeByName<ListView>(root.get(), "cards");
    // No step has run since the load, so the list is asked to arrange its items now.
    cards->layOut();
    // The margin stands between the two items and not around them: 185 in all, wider than the 100
    // of the list itself.
    EXPECT_EQ(cards->innerSize().width, 90 + 5 + 90);
}

TEST_F(LayoutsTest, EveryTreeIsItsOwn) {
    const auto one = load("sample.json", sample);
    findNodeByName<Text>(one.get(), "title")->setText("改");
    // From here on the layout can come only from what was kept in memory. The changed title of the
    // first tree must not show up in it.
    std::filesystem::remove(folder / "res/sample.json");
    for (int i = 0; i < 2; ++i) {
        const auto other = the<Layouts>().load("res/sample.json");
        ASSERT_NE(other, nullptr) << "a file is read once";
        EXPECT_EQ(findNodeByName<Text>(other.get(), "title")->text(), "行囊");
        steps(1);
    }
}

TEST_F(LayoutsTest, BrokenFilesBuildNothing) {
    EXPECT_EQ(the<Layouts>().load("res/missing.json"), nullptr);
    EXPECT_EQ(the<Layouts>().load("../sample.json"), nullptr);
    const std::string binary = packMessage(*readJson(sample));
    // In turn: nothing at all, an object that isn't closed, JSON that is no object, an unknown
    // kind, a bad child that spoils the whole tree, a message cut in half, and a byte that
    // MessagePack leaves unused.
    const std::pair<std::string, std::string> broken[] = {
        {"a.json", ""},
        {"b.json", "{\"kind\":\"panel\""},
        {"c.json", "[1,2]"},
        {"d.json", "{\"kind\":\"wheel\"}"},
        {"e.json", "{\"kind\":\"panel\",\"children\":[{\"kind\":7}]}"},
        {"f.bin", binary.substr(0, binary.size() / 2)},
        {"g.bin", "\xC1"},
    };
    for (const auto& [name, content] : broken) EXPECT_EQ(load(name, content), nullptr) << name;
    // A layout that can't be built is an ordinary null result and must not reach the error trap.
    EXPECT_TRUE(errors.empty());
}

TEST_F(LayoutsTest, SenselessValuesAreBroughtIntoBounds) {
    const auto root = load("odd.json", R"({"kind":"panel","w":-5,"h":"x","children":[
        {"kind":"text","text":"a","size":1e300,"color":12,"anchor":"left","outline":-3},
        {"kind":"digits","text":"12","picture":"res/none.png","cell":[0,0]},
        {"kind":"image","picture":"../../secret.png","slice":[9,9]},
        {"kind":"scroll","inner":"much"},{"kind":"bar","percent":-1e9}],"opacity":900})");
    ASSERT_NE(root, nullptr);
    // A width of -5 and a height that is no number both become 0.
    EXPECT_EQ(root->contentSize(), Size{});
    EXPECT_EQ(root->opacity(), 255);
    // No child is dropped for its odd values, unlike a child of a senseless kind, which costs the
    // whole tree.
    EXPECT_EQ(root->children().size(), 5u);
}

TEST_F(LayoutsTest, ACopyOfAnyScreenLooksLikeItsOriginalAlsoPressedAndDimmed) {
    Services::provide<Files>(std::make_unique<Files>(PACKAGE_FOLDER));
    BatchRenderer renderer;
    // The pair holds copies of the vertices and batches. That matters because the original and the
    // clone are drawn by the same renderer, one after the other.
    const auto drawn = [&renderer](Widget& root) {
        renderer.frame(root);
        return std::pair(renderer.vertices(), renderer.batches());
    };
    // The changes add up, since none is undone: a widget that is dimmed here is also visible and
    // highlighted.
    const std::pair<const char*, void (*)(Widget&)> states[] = {
        {"as it is", [](Widget&) {}},
        {"with all that it hides", [](Widget& widget) { widget.setVisible(true); }},
        {"pressed", [](Widget& widget) { widget.setHighlighted(true); }},
        {"dimmed", [](Widget& widget) { widget.setBright(false); }}};
    const auto screens = std::filesystem::path(PACKAGE_FOLDER) / "res/ui";
    for (const auto& file : std::filesystem::recursive_directory_iterator(screens)) {
        if (file.path().extension() != ".json") continue;
        const auto original = buildWidgets(*readJson(readWhole(file)), file.path());
        // Cloned before any change, so the copy must also react to later changes as the original
        // does.
        const auto copy = original->clone();
        for (const auto& [state, change] : states) {
            changeAll(*original, change);
            changeAll(*copy, change);
            EXPECT_TRUE(drawn(*original) == drawn(*copy)) << file.path().stem() << ' ' << state;
        }
    }
}
