#pragma once

#include "src/ui/hud/HudPanel.h"

namespace game {

struct BarrageLine;

/// Something that is said in passing: a head, a name and the words. It stands for five seconds,
/// then fades and leaves by itself.
class BarrageItem : public HudPanel {
public:
    static constexpr const char* LayoutFile = "res/ui/Barrage/Barrage.json";

    explicit BarrageItem(const BarrageLine& said);
};

}  // namespace game
