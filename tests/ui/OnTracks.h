#pragma once

#include "practice/role/Sheets.h"
#include "src/world/role/Player.h"
#include "tests/play/ScreenTest.h"

namespace game {

/// For the screens of halo, mount and hero book, the three tracks on which a hero gains power.
class OnTracks : public ScreenTest {
protected:
    template <class T = engine::Text>
    static T& part(const char* name) {
        return *partOf<T>(engine::the<UIMgr>().getTopUI(), name);
    }
    static std::string label(const char* name) { return part(name).text(); }
    static Player& hero() { return *engine::the<SceneMgr>().getCurrentPlayer(); }

    /// On both sides.
    void setTrack(const char* track, int message, const engine::Value& state) {
        setTruth(track, state);
        push(message, state);
    }
    void setHalo(int step, int lev, int exp) {
        setTrack("halo", protocolno::HALO_UPDATE,
                 engine::Value::table({{"step", step}, {"lev", lev}, {"exp", exp}}));
    }
    /// The script raises the fighting power, and both sides agree on it.
    void playToMorePower(const std::string& script) {
        const std::int64_t before = engine::the<DTRole>().mFight;
        play(script + "\nwait 0.2");
        EXPECT_GT(engine::the<DTRole>().mFight, before);
        EXPECT_EQ(engine::the<DTRole>().mFight,
                  server->shared<practice::Sheets>().powerOf(role().record()));
    }
};

}  // namespace game
