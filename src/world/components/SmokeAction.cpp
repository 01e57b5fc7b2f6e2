/*
 * Builds a short-lived bunch of puffs from one figure, all of it in the constructor. The style
 * picks a row of ranges; chance then picks how many puffs there are, how many of them are red, and
 * how each is turned and stretched. The puffs' movement handlers later take the whole node away.
 */
#include "src/world/components/SmokeAction.h"

#include <array>

#include "engine/base/Random.h"
#include "engine/base/Services.h"
#include "src/world/resources/Figures.h"

namespace game {

namespace {

constexpr const char* SmokeFigure = "13030213";

enum class SmokeColours { Black, Red, Both };

struct SmokeStyle {
    int fewest, most;
    int leastAngle, greatestAngle;
    double leastScale, greatestScale;
    SmokeColours colours;
};

// One row for each Style, in the order of the enum. That starts at 1, so Mixed = 3 reads index 2.
constexpr std::array<SmokeStyle, 5> SmokeStyles = {{
    {1, 1, -60, 60, 0.5, 3, SmokeColours::Black},
    {1, 3, -60, 60, 0.5, 3, SmokeColours::Red},
    {3, 5, -30, 120, 2, 4, SmokeColours::Both},
    {3, 5, -30, 120, 1, 3, SmokeColours::Red},
    {1, 1, -60, 60, 1, 3, SmokeColours::Black},
}};

std::int64_t redPuffsAmong(std::int64_t puffs, SmokeColours colours) {
    // Leaves at least one puff of each colour. This needs two puffs or more, which the row with
    // Both grants by its fewest of 3.
    if (colours == SmokeColours::Both) return engine::the<engine::Random>().whole(1, puffs - 1);
    return colours == SmokeColours::Red ? puffs : 0;
}

}  // namespace

SmokeAction::SmokeAction(Style style) {
    const SmokeStyle& look = SmokeStyles.at(static_cast<std::size_t>(style - BlackPuff));
    auto& random = engine::the<engine::Random>();
    const std::int64_t puffs = random.whole(look.fewest, look.most);
    const std::int64_t red = redPuffsAmong(puffs, look.colours);
    for (std::int64_t i = 0; i < puffs; ++i) {
        const auto puff = createArmature(SmokeFigure);
        if (!puff) return;
        // The first puffs are the red ones and draw from 1 to 3; the others draw from 3 + 1 to 3 +
        // 5, which is 4 to 8.
        const std::int64_t number = i < red ? random.whole(1, REDSMOKE_NUM)
                                            : REDSMOKE_NUM + random.whole(1, BLACKSMOKE_NUM);
        puff->setRotation(static_cast<float>(random.whole(look.leastAngle, look.greatestAngle)));
        puff->setScaleX(
            static_cast<float>(std::lerp(look.leastScale, look.greatestScale, random.real())));
        puff->setScaleY(random.whole(0, 1) == 0 ? 1.0f : -1.0f);
        puff->setMovementHandler([this](auto&, engine::MovementEvent event, const auto&) {
            if (event != engine::MovementEvent::Start) removeNextStep();
        });
        add(puff)->play("action" + std::to_string(number));
    }
}

}  // namespace game
