/*
 * Turns a scene and a wave into a stored key and a table row, and opens the talk of that row on
 * the HUD's barrage strip.
 */
#include "src/ui/hud/barrage/BarrageMgr.h"

#include "engine/file/Storage.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/hud/UIMain.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/barrage/UIBarrage.h"

namespace game {

using namespace engine;

void BarrageMgr::updataBarrageData(int id) {
    sceneId = id;
    count = 0;
}

void BarrageMgr::AddCount(int wave) {
    // A repeated report of the same wave ends here. After updataBarrageData the count is 0, so
    // wave 0 says nothing.
    if (std::exchange(count, wave) == wave) return;
    // The digits are joined, not added: scene 12 and wave 3 give row 123, and for player 7 the key
    // "7123".
    const std::string moment = std::to_string(sceneId) + std::to_string(wave);
    const std::string key = std::to_string(the<DTRole>().mPlayerID) + moment;
    if (the<Storage>().whole(key, -1) != -1) return;
    the<Storage>().set(key, 1);
    the<Storage>().flush();

    const BarrageRow* row = the<Tables>().TB_barrage.find(Value(moment).whole());
    const UIMain* hud = the<UIMainMgr>().getUIMain();
    if (row && hud && hud->barrge) hud->barrge->openBarrage(row->barrageData);
}

}  // namespace game
