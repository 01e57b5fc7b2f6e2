/*
 * Checks that scenes are joined by doors as their order of levels asks, and that the kind of a
 * door agrees with its other fields. Doors counts the placements of each door when it is made,
 * then check() asks for a way between neighbouring levels and for a way out of towns. Both answers
 * go through expect(), which remembers in mIsRight whether anything failed. Kinds are looked at
 * last, and only if nothing failed before.
 */
#include <algorithm>

#include "tools/check/SceneUses.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

class Doors {
public:
    explicit Doors(Content& content) : mContent(content), mTables(content.tables) {
        for (const auto& ground : mTables.ScenesGridAndDistributeData) {
            for (const DoorPlace& place : ground.doorDistributeData) ++mPlaces[place.id];
        }
    }

    void check() {
        visitSceneUses(mTables, [this](const auto& place, int) {
            // Starting at 1 pairs each level with the one before it: 3, 5, 7 asks for ways from 3
            // to 5 and from 5 to 7. A list of one level or none asks for nothing.
            for (std::size_t at = 1; at < place.levelID.size(); ++at)
                expectWay(place.levelID[at - 1], place.levelID[at]);
        });
        for (const WorldMapRow& town : mTables.TB_worldMap) {
            const auto* const ground = mTables.ScenesGridAndDistributeData.find(town.id);
            const auto leadsOut = [](const DoorRow& door) {
                return door.doorType == Type::worldMap;
            };
            if (ground != nullptr)
                expect(hasDoor(*ground, leadsOut), *ground, "doorDistributeData",
                       "a door to the world map, as towns have", "there is none");
        }
        // A door that a scene lacks may be one of the wrong kind.
        if (!mIsRight) return;
        for (const DoorRow& door : mTables.TB_door) kind(door);
    }

private:
    using Type = DoorRow::DoorTypeIs;

    template <class Row>
    void expect(bool holds, const Row& row, const char* field, const std::string& right,
                const std::string& wrong) {
        mContent.expect(holds, row, field, right, wrong);
        // Once false it stays false, so a complaint made past this method would not hold back the
        // look at kinds.
        mIsRight = mIsRight && holds;
    }

    bool hasDoor(const ScenesGridAndDistributeDataRow& ground, const auto& fits) const {
        return std::ranges::any_of(ground.doorDistributeData, [&](const DoorPlace& place) {
            const DoorRow* const door = mTables.TB_door.find(place.id);
            return door != nullptr && fits(*door);
        });
    }

    /// A door that this scene alone has should lead on from here; one of several was named by slip.
    void expectWay(int from, int to) {
        const auto* const ground = mTables.ScenesGridAndDistributeData.find(from);
        const auto leadsThere = [&](const DoorRow& door) { return door.targetLevel == to; };
        if (ground == nullptr || hasDoor(*ground, leadsThere)) return;
        for (const DoorPlace& place : ground->doorDistributeData) {
            const DoorRow* const door = mTables.TB_door.find(place.id);
            // A door placed more than once is not blamed, since its target may be right for
            // another place.
            if (door == nullptr || mPlaces[place.id] > 1) continue;
            return expect(false, *door, "targetLevel",
                          std::to_string(to) + ", where " + std::to_string(from) + " goes on",
                          "it is " + std::to_string(door->targetLevel));
        }
        expect(false, *ground, "doorDistributeData",
               "a door to " + std::to_string(to) + ", where it goes on", "there is none");
    }

    void kind(const DoorRow& door) {
        // The first filled field decides: a door with a charpterList has to be a chapter even if
        // its targetLevel is 12.
        const auto [type, name] =
            !door.charpterList.empty()
                ? std::pair(Type::chapter, "chapter, since it has a charpterList")
            : door.targetLevel > 0 ? std::pair(Type::scene, "scene, since it has a targetLevel")
                                   : std::pair(Type::worldMap, "worldMap, since it names no place");
        expect(door.doorType == type, door, "doorType", name, "it is another");
    }

    Content& mContent;
    const Tables& mTables;
    /// How many scenes have each door.
    std::map<int, int> mPlaces;
    bool mIsRight = true;
};

}  // namespace

void checkDoors(Content& content) {
    Doors(content).check();
}

}  // namespace game
