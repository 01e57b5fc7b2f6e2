/*
 * Works out how a granted thing looks from its kind and its row in the related table. The quality
 * comes first, since it may switch to another behavior row, and from that row the name and the
 * picture are taken.
 */
#include "src/world/things/Loot.h"

#include <array>

#include "src/base/Follower.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"

namespace game {

using engine::the;

namespace {

constexpr std::array<engine::Color, 7> ItemColors = {{
    {238, 228, 63},
    {255, 255, 255},
    {142, 209, 54},
    {10, 175, 253},
    {255, 102, 255},
    {255, 170, 22},
    {255, 0, 0},
}};
constexpr int PlainQuality = 1;
constexpr double ObtainTipSeconds = 5;

engine::Value relatedField(const DropItemBehaviorRow& kind, int key, std::string_view field) {
    if (kind.relatedTableName.empty()) return {};
    return the<Tables>().related(kind.relatedTableName).value(key, field);
}

const DropItemBehaviorRow* rowForQuality(const DropItemBehaviorRow& kind, int quality) {
    // A kind "gem" with quality 3 looks for "gemQualityFix3".
    const DropItemBehaviorRow* own =
        the<Tables>().TB_dropItemBehavior.find(kind.id + "QualityFix" + std::to_string(quality));
    return own ? own : &kind;
}

}  // namespace

// Members are built from those before them, so their order in the class must stay.
Loot::Loot(const DropItemBehaviorRow& kind, int rowKey, double amount)
    : key(rowKey),
      value(amount),
      quality(kind.qualityFix.value_or(whole(relatedField(kind, key, "quality"), PlainQuality))),
      behaviorData(rowForQuality(kind, quality)),
      name(behaviorData->dynamicName.compose(the<Tables>(), value, key)),
      icon(relatedField(*behaviorData, key, "drop_icon").text()) {}

engine::Color Loot::color() const {
    // Qualities from 0 to 6 have a colour; 7 or -1 takes that of 1.
    const bool isKnown = quality >= 0 && quality < std::ssize(ItemColors);
    return ItemColors[static_cast<std::size_t>(isKnown ? quality : PlainQuality)];
}

void Loot::showObtainTip() const {
    Tips* tips = follower<Tips>();
    if (!tips || name.empty()) return;
    // A name such as "500 gold" is shown bare, "Sword" in brackets.
    const bool isAmount = name.front() >= '0' && name.front() <= '9';
    tips->showObtainItemTips({{"获得 "}, {isAmount ? name : "【" + name + "】", color()}},
                             ObtainTipSeconds);
}

}  // namespace game
