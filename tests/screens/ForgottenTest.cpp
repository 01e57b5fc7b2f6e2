/*
 * Checks that the search for forgotten parts names an untouched text, picture and button of the
 * bag's layout, and no longer names them once code has seen to them.
 */
#include <algorithm>

#include "engine/layout/Layouts.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/common/lines/Lines.h"
#include "tests/play/ScreenTest.h"
#include "tests/screens/Forgotten.h"

namespace game {
namespace {

using namespace engine;

class ForgottenTest : public ScreenTest {};

TEST_F(ForgottenTest, EachKindIsFoundUntilCodeSeesToIt) {
    // The placeholders have to be there before the layout is loaded, or there would be none to
    // find.
    for (const auto& [path, layout] : layoutsWithPlaceholders()) download(path, layout);
    Node* const screen = scene->add(the<Layouts>().load("res/ui/UIBag.json"));
    const auto isForgotten = [&](const std::string& name) {
        return std::ranges::any_of(forgottenOn(*screen), [&](const std::string& found) {
            return found.ends_with(" > " + name);
        });
    };
    for (const char* name : {"labName", "imgRole", "btnReturn"})
        EXPECT_TRUE(isForgotten(name)) << name;

    // An empty text counts as written, for the placeholder is two blanks.
    setText(screen, "labName", "");
    setPicture(screen, "imgRole", "res/icon/pro/1.png");
    addCallBackToGUIButton(partOf(screen, "btnReturn"), [](Widget&) {});
    for (const char* name : {"labName", "imgRole", "btnReturn"})
        EXPECT_FALSE(isForgotten(name)) << name;
}

}  // namespace
}  // namespace game
