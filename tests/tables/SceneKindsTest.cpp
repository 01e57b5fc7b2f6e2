/*
 * Walks through the game's real scenes, with their grounds, barriers and map layers, and through
 * the drop behaviours, and checks that each kind of thing noted on the way is met at least once.
 * Every finding goes into one map, from the words for a kind to whether it was met, so the map is
 * read only after both loops are done. The tables and the map files come from the same package.
 */
#include <gtest/gtest.h>

#include "engine/file/Files.h"
#include "src/base/TableText.h"
#include "src/tables/Tables.h"
#include "tools/check/Reach.h"

using namespace game;

namespace {

/// What the scenes of the game are made of.
class Kinds {
public:
    void check() {
        for (const ScenesGridAndDistributeDataRow& scene : mTables.ScenesGridAndDistributeData) {
            ground(scene);
            layers(scene.mapId);
        }
        for (const DropItemBehaviorRow& kind : mTables.TB_dropItemBehavior) drop(kind);
        note("a drop that hangs on a bone", mTables.TB_boneDrop.size() > 0);
        for (const auto& [kind, isMet] : mMet) {
            EXPECT_TRUE(isMet) << "nowhere in the game is there " << kind;
        }
    }

private:
    // A new kind enters as false, and |= lets a later scene add to it but not take away: false,
    // true, false stays true. A kind whose line is never reached doesn't enter the map, so nothing
    // is expected of it.
    void note(const std::string& kind, bool isOne) { mMet[kind] |= isOne; }

    void ground(const ScenesGridAndDistributeDataRow& scene) {
        const Reach reach(scene, mTables);
        note("a ground that is not one open rectangle", reach.hasObstacles());
        // An id without a row in TB_barrier is passed over.
        const auto noteBarrier = [&](const engine::Key& id) {
            if (const BarrierRow* row = mTables.TB_barrier.find(id.whole())) barrier(*row, reach);
        };
        for (const auto& [_, place] : scene.barrierDistributeData) noteBarrier(place.id);
        for (const auto& [trap, _] : scene.gridEventData) noteBarrier(trap);
    }

    void barrier(const BarrierRow& row, const Reach& reach) {
        using Attack = BarrierRow::AttackTypeIs;
        const SkilldataRow* skill = mTables.TB_skilldata.find(row.skillId);
        note("a barrier to be broken", row.isCanBeDestroy);
        // find gives null for a barrier without a skill row, and then none of these three is met,
        // whatever attackType says.
        note("a barrier that strikes when hit", skill && row.attackType == Attack::whenHit);
        note("a barrier that strikes at intervals", skill && row.attackType == Attack::byInterval);
        note("a barrier that strikes while moving", skill && skill->move);
        note("a barrier that cools down", row.attackCD > 0);
        note("an allied barrier", row.camp == BarrierRow::CampIs::friend_);
        note("a trap", row.logicType == BarrierRow::LogicTypeIs::trap);
        // On a ground of 8 rows, a barrier of 8 or more counts and one of 7 doesn't.
        note("a barrier that parts the ground in two",
             row.obstructArea && row.obstructArea->rows >= reach.rows());
        note("a barrier that holds ingots", !row.dropIngots.numbers.empty());
    }

    void layers(int mapId) {
        const engine::Value map = convertStringToTable(
            mPackage.read("res/json/map/map_" + std::to_string(mapId) + ".table"));
        for (const auto& [_, layer] : map["layers"].entries()) {
            note("a layer that rolls", layer["rollData"]["rollOn"].flag());
            note("a layer that bobs", layer["fluctuateData"]["fluctuateOn"].flag());
            for (const auto& [_, element] : layer["elements"].entries()) {
                const std::string image = element["image"].text();
                note("a layer with a tile map", image.ends_with(".tmx"));
                note("a layer with a figure", image.ends_with(".export"));
                note("a layer with weather", image.ends_with(".plist"));
            }
        }
    }

    void drop(const DropItemBehaviorRow& kind) {
        note("a drop that jumps", kind.behaviorTypeAfterPlayerPick ==
                                      DropItemBehaviorRow::BehaviorTypeAfterPlayerPickIs::jumps);
        note("a drop that waits", kind.getDelayTime > 0);
        note("a drop that turns", kind.isChangeDirOnGet);
        note("a drop with a figure behind it", kind.dropAnimEndAppendArmature.has_value());
    }

    // Must stand before mTables, which is built from it: members are made in the order of their
    // declaration.
    const engine::Files mPackage{PACKAGE_FOLDER};
    const Tables mTables{mPackage};
    std::map<std::string, bool> mMet;
};

TEST(SceneKindsTest, EveryKindOfGroundLayerBarrierAndDropIsMet) {
    Kinds().check();
}

}  // namespace
