#pragma once

#include <string>
#include <vector>

#include "src/ui/stack/UIBase.h"

namespace game {

/// Comic pages within a cut-scene, which waits for them. Each stays for a second before a tap turns
/// it.
class PlotCartoon : public UIBase {
public:
    /// Pictures of res/ui/UICartoon, without their ending.
    explicit PlotCartoon(std::vector<std::string> pages);

protected:
    void onEnter() override;
    void onExit() override;

private:
    void showPage();
    void onTap();

    const std::vector<std::string> cartoonData;
    std::size_t mPage = 0;
};

}  // namespace game
