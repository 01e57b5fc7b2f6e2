/*
 * Builds picture paths, tab buttons and framed cells for souls and items; the quality goes
 * straight into the file name, so 3 gives "hun_3.png".
 */
#include "src/ui/soulForge/SoulLooks.h"

namespace game {

std::string soulMark(int quality) {
    return "res/ui/UISkyBook/hun_" + std::to_string(quality) + ".png";
}

std::vector<TabGroup::Tab> qualityTabs() {
    return {{"btn_bai"}, {"btn_lv"}, {"btn_lan"}, {"btn_zi"}, {"btn_cheng"}, {"btn_hong"}};
}

void showFramed(engine::Button& cell, const std::string& frame, const std::string& icon) {
    cell.setPictures(frame, frame, frame);
    setPicture(&cell, "Img_cell_headIcon", icon)->setVisible(true);
}

}  // namespace game
