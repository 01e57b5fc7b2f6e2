/*
 * Lists the leading five by damage, with the player's own damage above the rows. The panel starts
 * hidden and appears with the first ranking event, which is followed in two scene types only. Each
 * event rewrites all rows from the cache.
 */
#include "src/ui/hud/fight/UIHurtRank.h"

#include <cmath>

#include "src/base/NotifyMgr.h"
#include "src/state/challenges/CacheWorldBoss.h"

namespace game {

using namespace engine;

namespace {

constexpr std::size_t RankRows = 5;

std::string hurtText(std::int64_t hurt, std::int64_t total) {
    // Rounded up, so that a small hurt still counts: 1 of 1000 is 0.1 and shows as 1%. A total of
    // 0 shows 0%.
    const double share = total > 0 ? std::ceil(100.0 * hurt / total) : 0;
    return " " + std::to_string(hurt) + "(" + numberText(share) + "%)";
}

}  // namespace

UIHurtRank::UIHurtRank(SceneType type) : HudPanel("res/ui/UIHurtRank.json"), sceneType(type) {
    setVisible(false);
}

void UIHurtRank::onEnter() {
    if (sceneType != SCENE_TYPE_WORLDBOSS && sceneType != SCENE_TYPE_SOCIATYFIGHT) return;
    the<NotifyMgr>().reg(CacheWorldBoss::RANKED, callback<&UIHurtRank::updateHurtNum>(this));
}

void UIHurtRank::updateHurtNum() {
    const CacheWorldBoss& known = the<CacheWorldBoss>();
    const std::int64_t total = known.myData.totalHurt;
    setVisible(true);
    widget<Text>("hurtNum")->setText(hurtText(known.myData.hurt, total));
    for (std::size_t i = 0; i < RankRows; ++i) {
        const std::string row = std::to_string(i + 1);
        // With three entries, rows 4 and 5 are hidden, and the loop goes on before it could read
        // beyond the list.
        widget("Image_" + row)->setVisible(i < known.rankData.size());
        if (i >= known.rankData.size()) continue;
        widget<Text>("rankName_" + row)->setText(known.rankData[i].player_name);
        widget<Text>("rankHurt_" + row)->setText(hurtText(known.rankData[i].player_hurt, total));
    }
}

}  // namespace game
