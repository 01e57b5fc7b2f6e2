#include "src/base/PlayerSettings.h"

#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/file/Storage.h"
#include "src/base/NumberHelpers.h"

namespace game {

using namespace engine;

namespace {

/// The key under which they are stored.
constexpr const char* SavedSettings = "setting";

}  // namespace

void PlayerSettings::load() {
    const auto stored = readJson(the<Storage>().text(SavedSettings, "{}"));
    if (!stored || stored->size() == 0) return;
    const Value& record = *stored;
    isOpenSound = record["isOpenSound"].flag(isOpenSound);
    isOpenMusic = record["isOpenMusic"].flag(isOpenMusic);
    isOpenRollShow = record["isOpenRollShow"].flag(isOpenRollShow);
    screenPlayerNum = whole(record["screenPlayerNum"], screenPlayerNum);
    gameQuality = whole(record["gameQuality"], gameQuality);
    lastScreenPlayerNum = screenPlayerNum;
}

void PlayerSettings::save() const {
    // The build stops here at a new member: write it below by its name, and read it above.
    [[maybe_unused]] const auto& [sound, music, marquee, players, playersBefore, quality] = *this;
    const Value record = Value::table({{"isOpenSound", isOpenSound},
                                       {"isOpenMusic", isOpenMusic},
                                       {"isOpenRollShow", isOpenRollShow},
                                       {"screenPlayerNum", screenPlayerNum},
                                       {"gameQuality", gameQuality}});
    the<Storage>().set(SavedSettings, writeJson(record));
    the<Storage>().flush();
}

}  // namespace game
