/*
 * Turns floor numbers, feats and ranking places into what the labyrinth's screens show, and sends
 * the request to fight on a floor. The functions keep no state of their own.
 */
#include "src/ui/labyrinth/Floors.h"

#include "engine/base/Services.h"
#include "src/base/NodeHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/state/challenges/UILabyrinthMgr.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Notices.h"

namespace game {

using namespace engine;

std::string floorName(int floor) {
    return "第" + std::to_string(floor) + "层";
}

// Each feat has a lit and a dim picture, and exactly one of the two is visible afterwards, so a
// holder can be filled again.
void showFeats(const Node& holder, bool wasQuick, bool wasUnhurt) {
    partOf(&holder, "img_dirbble")->setVisible(wasQuick);
    partOf(&holder, "img_dirbble_h")->setVisible(!wasQuick);
    partOf(&holder, "img_dodge")->setVisible(wasUnhurt);
    partOf(&holder, "img_dodge_h")->setVisible(!wasUnhurt);
}

std::optional<Color> colourOfPlace(int place) {
    switch (place) {
        case 1: return Color{255, 69, 0};
        case 2: return Color{255, 0, 255};
        case 3: return Color{0, 255, 255};
        default: return std::nullopt;
    }
}

void sendMazeLoginInLev(int floor) {
    const MazeRow* row = UILabyrinthMgr::floorRow(floor);
    // Past the last floor there is no row, so a caller may pass floor + 1 unchecked.
    if (row == nullptr) return;
    the<GnetMgr>().send(protocolno::MAZE_LOGIN_IN_LEV,
                        Value::table({{"maze_lev", row->lev}, {"chapter_id", row->id}}));
}

void tellInLabyrinth(const std::string& text) {
    constexpr double Seconds = 2;
    if (!text.empty()) showNotice(text, Seconds);
}

}  // namespace game
