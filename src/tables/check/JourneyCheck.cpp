/*
 * Finds what heroes can never get to, by treating rows of the tables as stops that wait for each
 * other. The first passes of Journey turn rows into Stops, with a Need for each thing that has to
 * come before, and check on the way that rows agree. Then `travel` marks what can be reached,
 * `tell` traces the rest back to its cause, and `doors` looks at the doors if nothing is wrong so
 * far. The passes share mStops, keyed by the address of a row, so the tables have to stay in place
 * meanwhile.
 */
#include <algorithm>

#include "src/tables/Form.h"
#include "src/tables/check/Subjects.h"

namespace game {
namespace {

/// Something that a hero gets to once all its needs are met, each in one of several ways.
struct Stop {
    // For each need one reached way is enough. A need whose ways are empty can never be met, which
    // is how the passes state that something is missing for good.
    struct Need {
        Mistake otherwise;
        std::vector<const Stop*> ways;
        /// The row that has to be mended if there is no way.
        const void* row;
    };

    const void* row = nullptr;
    std::string id{};
    std::vector<Need> needs{};
    bool isReached = false;

    /// The first need that keeps heroes away.
    const Need* missing() const {
        const auto isMet = [](const Need& need) {
            return std::ranges::any_of(need.ways, &Stop::isReached);
        };
        // The order in which needs were added decides which one is told. The pointer leads into
        // `needs`, so it holds only until another need is added.
        const auto found = std::ranges::find_if_not(needs, isMet);
        return found == needs.end() ? nullptr : &*found;
    }
};

/// Goes through the game from an empty account, as far as it leads. Levels need no look: heroes
/// rise to any that a form allows.
class Journey {
public:
    explicit Journey(Content& content) : mContent(content), mTables(content.tables) {}

    // The order matters. Doors are counted before `expectDoor` and `doors` read the counts.
    // `chapters` sets the row of a chapter's Stop before `offeredChapters` adds needs, since a
    // need copies that row. `towns` claims its scenes before `scenes` lets other tables do so.
    // `travel` has to find all needs in place, and `tell` relies on what it marked.
    void go() {
        for (const auto& ground : mTables.ScenesGridAndDistributeData) {
            for (const DoorPlace& place : ground.doorDistributeData) ++mPlacesOfDoors[place.id];
        }
        towns();
        chapters(mTables.TB_gamecharpter, &GamecharpterRow::charpterID,
                 &GamecharpterRow::charpterLevelID, "charpterLevelID", mTables.TB_gamelevel);
        chapters(mTables.TB_creamchapter, &CreamchapterRow::chapterID, &CreamchapterRow::fubenID,
                 "fubenID", mTables.TB_creamlevel);
        offeredChapters();
        scenes();
        people();
        quests();
        whatQuestsOpen();
        travel();
        tell();
        doors();
    }

private:
    using Ways = std::vector<const Stop*>;

    template <class Row>
    Stop& stop(const Row& row, const engine::Key& id) {
        // `over` may have made this Stop already, when another row needed it before its own turn
        // came. Pointers to it stay good, and needs it has are kept.
        Stop& found = mStops[&row];
        found.row = &row;
        found.id = id.text();
        return found;
    }
    /// The way over that row; `mAlways` when there is no such row, of which others tell.
    template <class Row>
    Ways over(const Row* row) {
        if (row == nullptr) return {&mAlways};
        return {&mStops[row]};
    }
    // Takes the ways as they are now. Whatever fills a list of ways has to be done before this
    // call; later additions to the list do not count.
    void need(Stop& stop, const char* field, const std::string& right, Ways ways) {
        stop.needs.push_back({{field, right, "there is none"}, std::move(ways), stop.row});
    }

    /// The scenes that a place in any of the tables leads through.
    template <class Table>
    void leadThrough(const Table& places, int type) {
        for (const auto& place : places) {
            for (std::size_t at = 0; at < place.levelID.size(); ++at) {
                const SceneRow* const scene = mTables.TB_scene.find(place.levelID[at]);
                if (scene == nullptr) continue;
                // The first row to claim a scene owns it. Towns came before, so a dungeon that
                // names the scene of a town is told here too.
                const bool isOwn = mWaysIn[scene].empty();
                mContent.expect(isOwn, place, "levelID", "scenes of its own",
                                std::to_string(scene->id) + " belongs to another row too");
                mHasSharedScene = mHasSharedScene || !isOwn;
                // Only for tables that have a gamecopyID. With levelID {101, 102} it has to be
                // 101; later scenes are not compared with it.
                if constexpr (requires { place.gamecopyID; }) {
                    mContent.expect(!isOwn || at > 0 || place.gamecopyID == scene->id, place,
                                    "gamecopyID", std::to_string(scene->id) + ", its first scene",
                                    "it is " + std::to_string(place.gamecopyID));
                }
                mWaysIn[scene].push_back(&mStops[&place]);
                mStops[&place].row = &place;
                expectType(*scene, type);
                if (type != SceneRow::Scene_typeIs::arena &&
                    type != SceneRow::Scene_typeIs::guildFight &&
                    type != SceneRow::Scene_typeIs::worldBoss)
                    expectMonsters(*scene);
                // With levelID {101, 102, 103}, doors are expected from 101 to 102 and from 102 to
                // 103, but none from the last.
                if (at + 1 < place.levelID.size()) expectDoor(*scene, place.levelID[at + 1]);
            }
        }
    }

    void expectType(const SceneRow& scene, int type) {
        const auto& words = mTables.TB_scene.form().find("scene_type")->words;
        const auto nameOf = [&](int number) {
            const auto word = std::ranges::find(words, number, &Word::number);
            return word == words.end() ? std::to_string(number) : std::string(word->text);
        };
        mContent.expect(scene.scene_type == type, scene, "scene_type",
                        nameOf(type) + ", as it is used", "it is " + nameOf(scene.scene_type));
    }

    void expectMonsters(const SceneRow& scene) {
        const auto* const ground = mTables.ScenesGridAndDistributeData.find(scene.id);
        if (ground == nullptr) return;
        const auto isWave = [](const auto& wave) { return !wave.empty(); };
        mContent.expect(std::ranges::any_of(ground->monsterDistribuiteData, isWave), *ground,
                        "monsterDistribuiteData", "monsters, since it is a fight",
                        "there are none");
    }

    /// A door that only this scene has leads on from here; one of several scenes was named by slip.
    void expectDoor(const SceneRow& scene, int next) {
        const auto* const ground = mTables.ScenesGridAndDistributeData.find(scene.id);
        if (ground == nullptr ||
            hasDoor(scene.id, [&](const DoorRow& door) { return door.targetLevel == next; }))
            return;
        // Picks the row to blame. Say scene 101 has doors 7 and 8 but none to 102, and 7 stands in
        // another scene too: then 8 is used only here, and its targetLevel is told. Of several
        // such doors the last is taken; without one, the scene itself is told.
        const DoorRow* own = nullptr;
        for (const DoorPlace& place : ground->doorDistributeData) {
            const DoorRow* const door = mTables.TB_door.find(place.id);
            if (door == nullptr) return;
            if (mPlacesOfDoors[door->id] == 1) own = door;
        }
        if (own != nullptr) {
            mContent.expect(false, *own, "targetLevel",
                            std::to_string(next) + ", where " + scene.sceneName + " goes on",
                            "it is " + std::to_string(own->targetLevel));
        } else {
            mContent.expect(false, *ground, "doorDistributeData",
                            "a door to " + std::to_string(next) + ", where it goes on",
                            "there is none");
        }
    }

    /// Where a scene lacks its door, that has been told.
    void doors() {
        if (!mContent.mistakes().empty()) return;
        using Type = DoorRow::DoorTypeIs;
        for (const DoorRow& door : mTables.TB_door) {
            mContent.expect(mPlacesOfDoors[door.id] > 0, door, "id", "a scene that has this door",
                            "there is none");
            // A charpterList wins over a targetLevel: a door with both counts as chapter, one with
            // neither as worldMap.
            const int type = !door.charpterList.empty() ? Type::chapter
                             : door.targetLevel > 0     ? Type::scene
                                                        : Type::worldMap;
            // Indexed by the number of the type, so the texts have to stand in the order of the
            // enum, from 1 on.
            const char* const names[] = {"", "scene, since it has a targetLevel",
                                         "chapter, since it has a charpterList",
                                         "worldMap, since it leads to nothing else"};
            mContent.expect(door.doorType == type, door, "doorType", names[type], "it is another");
        }
    }

    bool hasDoor(int sceneId, const auto& fits) const {
        const auto* const ground = mTables.ScenesGridAndDistributeData.find(sceneId);
        return ground != nullptr &&
               std::ranges::any_of(ground->doorDistributeData, [&](const DoorPlace& place) {
                   const DoorRow* const door = mTables.TB_door.find(place.id);
                   return door != nullptr && fits(*door);
               });
    }

    void towns() {
        for (const WorldMapRow& town : mTables.TB_worldMap) {
            Stop& there = stop(town, town.id);
            // A town opened by level gets no need and so is reached at once; others wait for their
            // quest.
            const bool isByLevel = town.activeType == WorldMapRow::ActiveTypeIs::byLevel;
            mContent.expect(!isByLevel || town.activeLevel > 0, town, "activeLevel",
                            "a level from 1 on, since activeType is byLevel", "there is none");
            if (!isByLevel)
                need(there, "activeQuestId", "a quest",
                     over(mTables.TB_plotQuest.find(town.activeQuestId)));
            const SceneRow* const scene = mTables.TB_scene.find(town.id);
            if (scene == nullptr) continue;
            // A town and its scene have the same id. Without this way in, `scenes` would tell the
            // scene as one that nothing leads to.
            mWaysIn[scene].push_back(&there);
            expectType(*scene, SceneRow::Scene_typeIs::town);
            const auto* const ground = mTables.ScenesGridAndDistributeData.find(town.id);
            const bool hasWayOut = hasDoor(town.id, [](const DoorRow& door) {
                return door.doorType == DoorRow::DoorTypeIs::worldMap;
            });
            if (ground != nullptr)
                mContent.expect(hasWayOut, *ground, "doorDistributeData",
                                "a door to the world map, as towns have", "there is none");
        }
    }

    /// A chapter lists the dungeons that say they belong to it, and no others.
    template <class Chapter, class Dungeons>
    void chapters(const Table<Chapter, int>& chapters, int Chapter::*id,
                  std::vector<int> Chapter::*list, const char* field, const Dungeons& dungeons) {
        for (const Chapter& chapter : chapters) stop(chapter, chapter.*id);
        for (const auto& dungeon : dungeons) {
            Stop& there = stop(dungeon, dungeon.fubenID);
            const Chapter* const own = chapters.find(dungeon.belongChapterId);
            // False for null too, so `lists(own)` also guards the uses of `own` below.
            const auto lists = [&](const Chapter* chapter) {
                return chapter && std::ranges::count(chapter->*list, dungeon.fubenID) > 0;
            };
            const Chapter* other = nullptr;
            for (const Chapter& chapter : chapters) {
                if (&chapter != own && lists(&chapter)) other = &chapter;
            }
            // Take dungeon 1203 with belongChapterId 12. If 12 and 13 both list it, the list of 13
            // is wrong. If only 13 does, the dungeon's own field is. If neither does, it gets a
            // need without ways, told at the row of chapter 12. Only when no other chapter lists
            // it does it wait for its own.
            if (other != nullptr && lists(own)) {
                mContent.expect(false, *other, field, "dungeons whose belongChapterId it is",
                                there.id + " belongs to " + std::to_string(own->*id));
            } else if (other != nullptr) {
                mContent.expect(false, dungeon, "belongChapterId",
                                std::to_string(other->*id) + ", which lists it",
                                "it is " + std::to_string(dungeon.belongChapterId));
            } else if (own != nullptr) {
                there.needs.push_back(
                    {{field, "all dungeons whose belongChapterId it is", there.id + " is missing"},
                     lists(own) ? over(own) : Ways(),
                     own});
            }
            // Only for chapters with a needLevel. The message has to allow for a null `own`, since
            // arguments are evaluated even when the check holds.
            if constexpr (requires { own->needLevel; }) {
                mContent.expect(
                    !lists(own) || dungeon.needLevel >= own->needLevel, dungeon, "needLevel",
                    "at least that of its chapter, " + std::to_string(own ? own->needLevel : 0),
                    "it is " + std::to_string(dungeon.needLevel));
            }
            if constexpr (requires { dungeon.precondition; }) {
                if (dungeon.precondition > 0)
                    need(there, "precondition", "a dungeon",
                         over(dungeons.find(dungeon.precondition)));
            }
        }
    }

    void offeredChapters() {
        for (const GamecharpterRow& chapter : mTables.TB_gamecharpter) {
            Stop& there = mStops[&chapter];
            // This chapter gets no needs, so it is reached from the start, whatever doors there
            // are.
            if (chapter.charpterNum == "新手") continue;
            // Each town with a fitting door is one way, so any of them opens the chapter. With no
            // such town the list stays empty and the chapter is told.
            Ways towns;
            for (const WorldMapRow& town : mTables.TB_worldMap) {
                if (hasDoor(town.id, [&](const DoorRow& door) {
                        return std::ranges::count(door.charpterList, chapter.charpterID) > 0;
                    }))
                    towns.push_back(&mStops[&town]);
            }
            need(there, "charpterID", "a door of a town whose charpterList has it", towns);
            inOrder(chapter);
            if (chapter.preFubenId > 0)
                need(there, "preFubenId", "a dungeon",
                     over(mTables.TB_gamelevel.find(chapter.preFubenId)));
        }
    }

    /// Each dungeon opens with the one before it, the first with the chapter, and none asks for a
    /// lower level than those before.
    void inOrder(const GamecharpterRow& chapter) {
        const auto belongs = [&](const GamelevelRow& row) {
            return row.belongChapterId == chapter.charpterID;
        };
        std::vector<const GamelevelRow*> dungeons;
        for (const int id : chapter.charpterLevelID) {
            const GamelevelRow* const dungeon = mTables.TB_gamelevel.find(id);
            if (dungeon != nullptr && belongs(*dungeon)) dungeons.push_back(dungeon);
        }
        // What is listed wrongly is told by `chapters`.
        std::size_t all = 0;
        for (const GamelevelRow& row : mTables.TB_gamelevel) all += belongs(row);
        // The comparisons make sense only if the list and belongChapterId agree. Of 5 listed ids
        // with one from another chapter, 4 are left; 4 is not 5, so nothing is compared.
        if (dungeons.empty() || dungeons.size() != chapter.charpterLevelID.size() ||
            dungeons.size() != all)
            return;

        const GamelevelRow& first = *dungeons.front();
        mContent.expect(chapter.preFubenId == first.precondition, chapter, "preFubenId",
                        std::to_string(first.precondition) + ", which its first dungeon waits for",
                        "it is " + std::to_string(chapter.preFubenId));
        mContent.expect(
            chapter.needRoleLevel <= first.needRoleLevel, chapter, "needRoleLevel",
            "at most " + std::to_string(first.needRoleLevel) + ", as its first dungeon needs",
            "it is " + std::to_string(chapter.needRoleLevel));
        // For 1201, 1202, 1203 the precondition of the last has to be 1202: 1201 is told, 1205 is
        // passed over here. Levels 10, 12, 11 fail at the third, while equal levels pass.
        for (std::size_t at = 1; at < dungeons.size(); ++at) {
            const GamelevelRow& before = *dungeons[at - 1];
            const GamelevelRow& dungeon = *dungeons[at];
            // Who waits for something later waits for ever, which is told as that.
            if (dungeon.precondition < dungeon.fubenID)
                mContent.expect(dungeon.precondition == before.fubenID, dungeon, "precondition",
                                std::to_string(before.fubenID) + ", the one before it",
                                "it is " + std::to_string(dungeon.precondition));
            mContent.expect(
                dungeon.needRoleLevel >= before.needRoleLevel, dungeon, "needRoleLevel",
                "at least " + std::to_string(before.needRoleLevel) + ", as the one before it",
                "it is " + std::to_string(dungeon.needRoleLevel));
        }
    }

    void scenes() {
        using Type = SceneRow::Scene_typeIs;
        leadThrough(mTables.TB_gamelevel, Type::single);
        leadThrough(mTables.TB_creamlevel, Type::single);
        leadThrough(mTables.TB_teamdata, Type::multi);
        leadThrough(mTables.TB_worldEvent, Type::event);
        leadThrough(mTables.TB_maze, Type::labyrinth);
        leadThrough(mTables.TB_arenalevel, Type::arena);
        leadThrough(mTables.TB_bloodlevel, Type::guildFight);
        leadThrough(mTables.TB_worldbosslevel, Type::worldBoss);
        // The one whose place another scene has taken is not worth a word.
        if (mHasSharedScene) return;
        // Copies mWaysIn once towns and all the tables above have added to it. A scene without a
        // way gets an empty list and so is told. After the return above, scenes have no needs and
        // count as reached, so people and guides that need them are not held back.
        for (const SceneRow& scene : mTables.TB_scene)
            need(stop(scene, scene.id), "id", "a town, a dungeon or another table that leads there",
                 mWaysIn[&scene]);
    }

    void people() {
        std::map<int, Ways> keepers;
        for (const NpcRow& person : mTables.TB_npc) {
            Stop& there = stop(person, person.npcId);
            if (person.functionType == keepsShop) keepers[person.shop_id].push_back(&there);
            if (!person.sceneId.empty())
                need(there, "sceneId", "a scene",
                     over(mTables.TB_scene.find(
                         static_cast<int>(engine::Key(person.sceneId).whole()))));
            if (person.unlockLevel > 0)
                need(there, "unlockLevel", "a dungeon",
                     over(mTables.TB_gamelevel.find(person.unlockLevel)));
        }
        std::set<int> shops;
        for (const ShopRow& goods : mTables.TB_shop) {
            // Shops from `gold` on need no keeper. For the others the first row of goods stands
            // for the whole shop, so a shop without a keeper is told once and not for each of its
            // goods.
            if (goods.shop_id >= ShopRow::Shop_idIs::gold || !shops.insert(goods.shop_id).second)
                continue;
            need(stop(goods, goods.id), "shop_id", "a shop that somebody in TB_npc keeps",
                 keepers[goods.shop_id]);
        }
    }

    void quests() {
        std::set<int> asked;
        for (const DailyQuestRow& day : mTables.TB_dailyQuest)
            asked.insert(day.quest_list.begin(), day.quest_list.end());
        for (const PlotQuestRow& quest : mTables.TB_plotQuest) {
            Stop& there = stop(quest, quest.refid);
            // One need for each id, so all of these quests have to be within reach, not just one.
            for (const int id : quest.preQuestId)
                need(there, "preQuestId", "a quest", over(mTables.TB_plotQuest.find(id)));
            need(there, "acceptNpc", "somebody", over(mTables.TB_npc.find(quest.acceptNpc)));
            need(there, "submitNpc", "somebody", over(mTables.TB_npc.find(quest.submitNpc)));
            if (quest.followType == PlotQuestRow::FollowTypeIs::scene)
                need(there, "follow", "a dungeon", over(mTables.TB_gamelevel.find(quest.follow)));
            if (quest.questType != PlotQuestRow::QuestTypeIs::daily) continue;
            need(there, "refid", "a quest_list of TB_dailyQuest that has it",
                 asked.contains(quest.refid) ? Ways{&mAlways} : Ways{});
        }
    }

    void whatQuestsOpen() {
        // Guides name an icon, and where several buttons share it, any one that is reached will
        // do. The map has to be complete before the guides read it.
        std::map<std::string, Ways> buttons;
        std::set<std::pair<int, int>> places;
        for (const MainMenuRow& button : mTables.TB_mainMenu) {
            Stop& there = stop(button, button.buttonId);
            buttons[button.buttonIcon].push_back(&there);
            const int questId = button.finishQuestId.value_or(0);
            if (questId > 0)
                need(there, "finishQuestId", "a quest", over(mTables.TB_plotQuest.find(questId)));
            const PlotQuestRow* const quest = mTables.TB_plotQuest.find(questId);
            mContent.expect(!quest || quest->questType == PlotQuestRow::QuestTypeIs::main, button,
                            "finishQuestId", "a quest of the main story, which all finish",
                            "it is another");
            mContent.expect(questId > 0 || button.openLevel || button.acceptQuestId, button,
                            "openLevel", "a level or a quest that brings the button",
                            "there is neither");
            // Both numbers count together: (1, 2) and (2, 2) can stand side by side, a second (1,
            // 2) is told.
            const std::pair place(button.positionNumber, button.sequenceNumber);
            mContent.expect(places.insert(place).second, button, "sequenceNumber",
                            "a place of its own", "another button stands there");
        }
        for (const HerobookRow& book : mTables.TB_herobook)
            need(stop(book, book.id), "task_id", "a quest",
                 over(mTables.TB_plotQuest.find(book.task_id)));
        for (const NewGuideConditionRow& guide : mTables.TB_newGuideCondition) {
            Stop& there = stop(guide, guide.id);
            if (!guide.buttonIcon.empty())
                need(there, "buttonIcon", "a buttonIcon of TB_mainMenu", buttons[guide.buttonIcon]);
            // This number is looked up among the scenes, not in TB_gamelevel.
            if (guide.gameLevel > 0)
                need(there, "gameLevel", "a scene", over(mTables.TB_scene.find(guide.gameLevel)));
            if (guide.finishQuestId > 0)
                need(there, "finishQuestId", "a quest",
                     over(mTables.TB_plotQuest.find(guide.finishQuestId)));
        }
    }

    void travel() {
        // Repeats until a pass reaches nothing new. If A waits for B and B for C, the first pass
        // may reach only C, the second B, the third A, and the fourth ends it. Since isReached is
        // never taken back, this comes to an end, and the order of mStops, which is by address,
        // does not change the result.
        for (bool goesOn = true; goesOn;) {
            goesOn = false;
            for (auto& [_, stop] : mStops) {
                if (stop.isReached || stop.missing() != nullptr) continue;
                stop.isReached = goesOn = true;
            }
        }
    }

    /// How likely a stop of a circle is the wrong one. Ids grow along the story, so what waits for
    /// a later one of its kind is; where people stand and what they ask for seldom is.
    static int doubtOf(const Stop* stop) {
        // Ids are of one kind if their first four characters agree. They are compared as text,
        // which follows the numbers only at equal length. If 12010003 waits for 12010005 the doubt
        // is 2; the other way round it is 0, or 1 if the need is an activeQuestId.
        constexpr std::size_t Kind = 4;
        const Stop* const other = stop->missing()->ways.front();
        const bool isOfItsKind = other->id.substr(0, Kind) == stop->id.substr(0, Kind);
        if (other == stop || (isOfItsKind && other->id > stop->id)) return 2;
        return stop->missing()->otherwise.field == "activeQuestId" ? 1 : 0;
    }

    /// Behind one mistake much is out of reach. Only what is wrong itself is told: a need that
    /// nothing meets, or things that wait for each other.
    void tell() {
        // Walks from each Stop to the first way of its first unmet need. After `travel` a Stop
        // that is not reached has such a need, so `missing()` is not null here. The walk ends at a
        // need without ways, which is the cause, or at a Stop it has passed before, which closes a
        // circle.
        for (const auto& [_, stop] : mStops) {
            std::vector<const Stop*> way;
            const Stop* at = &stop;
            while (!at->isReached && !at->missing()->ways.empty() &&
                   std::ranges::count(way, at) == 0) {
                way.push_back(at);
                at = at->missing()->ways.front();
            }
            if (at->isReached) continue;
            if (at->missing()->ways.empty()) {
                mContent.complain(at->missing()->row, at->missing()->otherwise);
                continue;
            }
            // Cuts off what only leads to the circle: if A waits for B, B for C and C for B, A
            // goes while B and C stay. Of equal doubts max_element takes the first, here the Stop
            // where the walk entered the circle.
            way.erase(way.begin(), std::ranges::find(way, at));
            const Stop& early = **std::ranges::max_element(way, {}, doubtOf);
            mContent.complain(early.row,
                              {early.missing()->otherwise.field, "something that comes before it",
                               early.missing()->ways.front()->id + " waits for it"});
        }
    }

    static constexpr int keepsShop = 1;

    Content& mContent;
    const Tables& mTables;
    // Reached from the start and kept out of mStops, so neither `travel` nor `tell` visits it.
    // Ways point at it, so a Journey must not be copied or moved once it has needs.
    Stop mAlways{.isReached = true};
    // Ways point at these values, which std::map leaves in place as it grows; a container that
    // moves its elements would break them.
    std::map<const void*, Stop> mStops;
    std::map<const SceneRow*, Ways> mWaysIn;
    bool mHasSharedScene = false;
    std::map<int, int> mPlacesOfDoors;
};

}  // namespace

// A Journey is for one trip: a second `go` would count the doors twice and add all needs again.
void checkJourney(Content& content) {
    Journey(content).go();
}

}  // namespace game
