#pragma once

namespace game {

/// What the player has set: sound, music, the marquee, how crowded the town is. Kept on the device.
class PlayerSettings {
public:
    bool isOpenSound = true;
    bool isOpenMusic = true;
    bool isOpenRollShow = true;
    /// How many other players are shown in town, and how many were before the latest change.
    int screenPlayerNum = 10;
    int lastScreenPlayerNum = 10;
    /// 1 low, 2 middle, 3 high.
    int gameQuality = 3;

    /// Takes over what was stored. What is missing or damaged there stays as it is.
    void load();
    void save() const;
};

}  // namespace game
