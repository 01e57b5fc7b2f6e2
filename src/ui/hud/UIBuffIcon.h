#pragma once

#include <map>
#include <string>

#include "engine/input/Touches.h"
#include "src/ui/hud/HudPanel.h"

namespace game {

struct BuffRow;

/// The buffs that the server has put on the hero, as rows of small icons. A finger on one of them
/// tells what it is and how long it lasts.
class UIBuffIcon : public HudPanel {
public:
    UIBuffIcon();

    /// In the largest unit of which there is more than one: "60 秒", "1 分钟".
    static std::string timeText(int seconds);

private:
    struct Icon {
        engine::Widget* picture;
        int secondsLeft;
    };

    /// Shows what the cache holds now.
    void updateBuff();
    engine::Widget* addIcon(const BuffRow& buff);
    void showDetail(const BuffRow& buff);
    void hideDetail();

    engine::Widget* const mDetail;
    std::map<int, Icon> buffBakList;
    int currShowBuffDetailId = 0;
};

}  // namespace game
