/*
 * Builds the pieces of a notice from the back office's values. Colours go through getColor, so a
 * bad one costs only the colour and not the text. Each widget has its origin at the lower left and
 * sets its own content size, by which a parent can stack it.
 */
#include "src/ui/activities/rows/NoticeRows.h"

#include <charconv>

#include "src/base/NumberHelpers.h"
#include "src/ui/activities/rows/AwardRows.h"
#include "src/ui/activities/rows/RewardCells.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

enum AwardType { ImageAward = 1, TextAward = 2 };

/// The back office has one number for both: a kind up to 100, and above that an item's id.
RewardEntry rewardOfAward(const Value& award) {
    constexpr int LastKind = 100;
    const int id = whole(award["itemId"]);
    const int count = whole(award["itemCount"]);
    // 100 is still a kind, and 101 is the first item.
    if (id > LastKind) return {ItemRewardKind, count, id};
    // The kind that stands for items needs an item's id, which this form has no room for, so it
    // becomes kind 0.
    return {id == ItemRewardKind ? 0 : id, count, 0};
}

}  // namespace

Color getColor(std::string_view text) {
    if (text.starts_with('#')) text.remove_prefix(1);
    // from_chars takes no such prefix in base 16 and would stop at the x.
    if (text.starts_with("0x")) text.remove_prefix(2);
    unsigned number = 0;
    const char* const end = text.data() + text.size();
    const auto [stop, fault] = std::from_chars(text.data(), end, number, 16);
    // Text left over after the digits counts as a fault too, and so does having no digits.
    if (fault != std::errc() || stop != end) return colors::White;
    // The cast keeps the lowest eight bits: FF8000 gives FF, then FF80 cut to 80, then 00, which
    // is 255, 128, 0.
    const auto byte = [number](int shift) { return static_cast<std::uint8_t>(number >> shift); };
    return {byte(16), byte(8), byte(0)};
}

ActivenoticeItem::ActivenoticeItem(const std::string& text, std::string_view colour, float size) {
    Text* const label = add(createLabel(text, size, getColor(colour)));
    label->setAnchor({0, 0});
    setAnchor({0, 0});
    setContentSize(label->contentSize());
}

// `height` is the lower edge of the next part. Two texts go to 20 and 50, five images make rows at
// 80 and 190, and the block ends at 300, with the divider there and the limit's text at 270.
ActiveAwardItemT::ActiveAwardItemT(const Value& block) {
    constexpr float Width = 700;
    constexpr float AwardsX = 210;
    constexpr float FontSize = 20;
    constexpr float LineHeight = 30;
    constexpr float RowHeight = 110;
    float height = 20;
    std::vector<RewardEntry> images;
    for (const auto& [place, award] : block["awardStr"].entries()) {
        const int type = whole(award["awardType"]);
        // Images are only gathered here, since their rows start above the last text, wherever that
        // stands in the list.
        if (type == ImageAward) images.push_back(rewardOfAward(award));
        if (type != TextAward) continue;
        addAt({AwardsX, height}, createLabel(award["awardText"].text(), FontSize,
                                             getColor(award["textColor"].text())));
        height += LineHeight;
    }
    for (int offset = 0; offset < std::ssize(images); offset += ActiveAwardItemN::Cells) {
        const auto row = loadPart("res/ui/UIActiveAwardItem2.json");
        // Uses the cells of ActiveAwardItemN directly, because these rewards come from the notice
        // and have no id in the table.
        fillRewardCells(row.get(), ActiveAwardItemN::Cells, images, offset);
        addAt({AwardsX, height}, row);
        height += RowHeight;
    }
    const auto divider = createImage("res/ui/GenericUI/com_division.png");
    // Wholly above the block, where it touches no text.
    addAt({0, height}, divider);
    addAt({0, height - LineHeight},
          createLabel(block["awardLimit"].text(), FontSize, colors::White));
    setAnchor({0, 0});
    setContentSize({Width, height});
}

void ActiveAwardItemT::addAt(Point lowerLeft, std::shared_ptr<Node> part) {
    part->setAnchor({0, 0});
    part->setPosition(lowerLeft);
    addChild(std::move(part));
}

}  // namespace game
