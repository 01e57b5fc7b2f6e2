/*
 * Turns the gifts of a result into a timed series of text lines. The constructor prepares all
 * steps and runs them as one action; each step later adds a line at a fixed place and pushes the
 * earlier ones up.
 */
#include "src/ui/copies/GiftTips.h"

#include "engine/scene/Actions.h"
#include "engine/widget/Text.h"
#include "src/base/NodeHelpers.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"

namespace game {

using namespace engine;

GiftTips::GiftTips(const Settlement& result) {
    constexpr double SecondsBetweenLines = 0.1;
    constexpr float HeaderSize = 22;
    constexpr float ItemSize = 20;
    std::vector<ActionPtr> steps;
    const auto addLine = [&](const TipLine& line, float size) {
        // The line is captured by value, because the step runs after the constructor has returned.
        steps.push_back(act::call([this, line, size] { showTip(line, size); }));
        steps.push_back(act::wait(SecondsBetweenLines));
    };
    const auto addGifts = [&](const std::string& header, const std::vector<ItemCount>& gifts) {
        // An empty list gives neither header nor lines.
        if (!gifts.empty()) addLine({header, colors::OldGold}, HeaderSize);
        const ItemCatalogue items;
        for (const ItemCount& gift : gifts) {
            addLine({itemTimes(gift), items.getQualityColor(gift.id).value_or(colors::White)},
                    ItemSize);
        }
    };
    addGifts("首通奖励", result.reward_first);
    addGifts("三星奖励", result.chapter_reward);
    runAction(act::sequence(steps));
}

void GiftTips::showTip(const TipLine& line, float size) {
    constexpr std::size_t MostTips = 4;
    constexpr Point Place{665, 275};
    constexpr float Width = 290;
    constexpr float LineHeight = 30;
    // Lines that have removed themselves leave empty weak pointers. They must go first, or they
    // would count towards the limit and be dereferenced below.
    std::erase_if(mTips, [](const Weak<Node>& tip) { return !tip; });
    // A line lives 1.5 + 0.8 = 2.3 seconds but a new one comes every 0.1, so the fifth usually
    // finds four and drops the oldest.
    if (mTips.size() == MostTips) {
        mTips.front()->removeFromParent();
        mTips.pop_front();
    }
    // With the new one at 275, the earlier lines then stand at 305, 335 and 365, apart from any
    // floating.
    for (const Weak<Node>& tip : mTips) tip->setY(tip->y() + LineHeight);

    Text* const tip = add(createLabel(line.text, size, line.color));
    tip->setBox({Width, 0});
    tip->setAlign(HorizontalAlign::Center);
    tip->setOutline(2);
    tip->setPosition(Place);
    tip->runAction(act::sequence(act::wait(1.5),
                                 act::together(act::moveBy(0.8, {0, 60}), act::fadeOut(0.8)),
                                 act::removeSelf()));
    mTips.emplace_back(tip);
}

}  // namespace game
