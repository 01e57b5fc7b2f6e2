#pragma once

namespace game {

/// Has the hero say what the designers have written for a wave, the first time that this role meets
/// it on this device.
class BarrageMgr {
public:
    /// A scene begins.
    void updataBarrageData(int id);
    /// The last monster of this wave has come.
    void AddCount(int wave);

private:
    int sceneId = 0;
    int count = 0;
};

}  // namespace game
