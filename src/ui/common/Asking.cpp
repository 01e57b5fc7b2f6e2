/*
 * Opens the boxes that ask the player for a yes or for a count, and runs the caller's function on
 * the answer. The three forms of askThen end in the one that takes a ConfirmContent, which keeps
 * the function in a single shared OpenQuestion until "yes" takes it out.
 */
#include "src/ui/common/Asking.h"

#include <utility>

#include "src/base/NodeHelpers.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

/// There is one question box at a time, so there is one thing that its "yes" does.
struct OpenQuestion : Owner {
    void onYes() {
        // Emptied before the call, so that the function may ask a question of its own without its
        // entry being overwritten or cleared.
        if (const auto taken = std::exchange(then, {})) taken();
    }
    std::function<void()> then;
};

}  // namespace

void askThen(const Owner* owner, const std::string& question, std::function<void()> then) {
    askThen(owner, ConfirmContent{.textContent = question}, std::move(then));
}

void askThen(const Owner* owner, const std::vector<TipLine>& question, std::function<void()> then) {
    constexpr float FontSize = 28;
    constexpr float Width = 440;
    const auto line = makeLine(question, FontSize);
    if (line->contentSize().width > Width) line->setBox({Width, 0});
    askThen(owner, ConfirmContent{.showType = ConfirmContent::OwnNode, .userDefinedLayout = line},
            std::move(then));
}

void askThen(const Owner* owner, const ConfirmContent& question, std::function<void()> then,
             const std::string& skipKey) {
    auto& open = the<OpenQuestion>();
    // A skipped question is answered on the spot, while the box of another may still stand.
    auto former = std::exchange(open.then, std::move(then));
    const Callback<> yes(owner, &open,
                         [](void* asked) { static_cast<OpenQuestion*>(asked)->onYes(); });
    the<UIMgr>().openConfirm("", question, yes, {}, skipKey);
    // If "yes" was already run inside openConfirm, the place is empty and the former question gets
    // its function back. Otherwise the new one stays and the former is dropped.
    if (!open.then) open.then = std::move(former);
}

void chooseCount(const Owner* owner, std::optional<int> most, std::function<void(int)> then,
                 std::optional<UIUpDown::PriceLine> priceLine, const std::string& yes) {
    UIUpDown* const dialog = the<UIMgr>().open<UIUpDown>(std::move(priceLine));
    if (most) dialog->setRange(1, *most);
    partOf<Button>(dialog, "btnSure")->setTitle(yes);
    dialog->setFunc(whileAlive(owner, std::move(then)));
}

}  // namespace game
