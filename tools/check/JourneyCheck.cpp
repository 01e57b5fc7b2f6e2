/*
 * Finds out what no hero can get to. The steps from towns to whatQuestsOpen turn table rows into
 * stops with needs, travel marks every stop whose needs are met, and tell reports the causes of
 * what is left over. The stops lie in mStops under the addresses of their rows, so the tables must
 * not move while a Journey is at work. Some rules need no graph and are reported while it is
 * built. story comes last and does not use the stops: it compares the levels and dungeons along
 * the main quests.
 */
#include <algorithm>

#include "tools/check/SceneUses.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Something that a hero gets to once all its needs are met, each in one of several ways.
struct Stop {
    // One reached way is enough to meet a need, while a stop wants all its needs met. What to
    // report if that fails is kept in otherwise.
    struct Need {
        Mistake otherwise;
        std::vector<const Stop*> ways;
    };

    // Untyped, because the stops come from tables with different rows.
    const void* row = nullptr;
    std::string id{};
    std::vector<Need> needs{};
    bool isReached = false;

    /// The first need that keeps heroes away.
    const Need* missing() const {
        // For an empty list any_of gives false, so a need without ways is never met. The builders
        // rely on this to have a missing door or shopkeeper reported.
        const auto isMet = [](const Need& need) {
            return std::ranges::any_of(need.ways, &Stop::isReached);
        };
        // The order in which needs were added decides which one is found, and with it the path
        // that tell follows.
        const auto found = std::ranges::find_if_not(needs, isMet);
        return found == needs.end() ? nullptr : &*found;
    }
};

/// Goes through the game from an empty account, as far as it leads. Levels need no look: heroes
/// rise to any that a form allows.
class Journey {
public:
    explicit Journey(Content& content) : mContent(content), mTables(content.tables) {}

    // All builders must run before travel, which would otherwise mark stops whose needs are still
    // to come. Among themselves they may name rows that a later one fills in, since over creates
    // the stop.
    void go() {
        towns();
        chapters();
        scenes();
        people();
        quests();
        whatQuestsOpen();
        travel();
        tell();
        story();
    }

private:
    using Ways = std::vector<const Stop*>;

    template <class Row>
    Stop& stop(const Row& row, const engine::Key& id) {
        // Asking again for the same row returns the same stop with the needs it has so far. The
        // reference stays good while other stops are added, as a std::map does not move its
        // elements.
        Stop& found = mStops[&row];
        found.row = &row;
        found.id = id.text();
        return found;
    }
    /// The way over that row; `mAlways` when there is no such row, of which others tell.
    template <class Row>
    Ways over(const Row* row) {
        if (row == nullptr) return {&mAlways};
        // A row that no builder gives needs to has an empty stop, which travel reaches in its
        // first round.
        return {&mStops[row]};
    }
    void need(Stop& stop, const char* field, const std::string& right, Ways ways) {
        stop.needs.push_back({{field, right, "there is none"}, std::move(ways)});
    }

    void towns() {
        for (const WorldMapRow& town : mTables.TB_worldMap) {
            Stop& there = stop(town, town.id);
            const bool isByLevel = town.activeType == WorldMapRow::ActiveTypeIs::byLevel;
            mContent.expect(!isByLevel || town.activeLevel > 0, town, "activeLevel",
                            "a level from 1 on, since activeType is byLevel", "there is none");
            // A town that opens by level gets no need and is reached at once; any other waits for
            // its quest.
            if (!isByLevel)
                need(there, "activeQuestId", "a quest",
                     over(mTables.TB_plotQuest.find(town.activeQuestId)));
        }
    }

    void chapters() {
        for (const GamecharpterRow& chapter : mTables.TB_gamecharpter) {
            Stop& there = stop(chapter, chapter.charpterID);
            // This chapter needs no door, so its stop is open from the start.
            if (chapter.charpterNum == NewcomersChapter) continue;
            need(there, "charpterID", "a door of a town whose charpterList has it",
                 townsThatOffer(chapter.charpterID));
        }
        for (const GamelevelRow& dungeon : mTables.TB_gamelevel) {
            Stop& there = stop(dungeon, dungeon.fubenID);
            const Ways towns = townsThatOffer(dungeon.belongChapterId);
            const WorldMapRow* const town = mTables.TB_worldMap.find(dungeon.belongCityId);
            // A chapter that no door offers is left to its own need above. If belongCityId names
            // no town, the null key yields an empty stop that is not among the towns, so the
            // dungeon is reported.
            mContent.expect(towns.empty() || std::ranges::count(towns, &mStops[town]) > 0, dungeon,
                            "belongCityId", "the town whose door offers its chapter",
                            std::to_string(dungeon.belongCityId) + " does not");
            need(there, "belongChapterId", "a chapter",
                 over(mTables.TB_gamecharpter.find(dungeon.belongChapterId)));
            if (dungeon.precondition > 0)
                need(there, "precondition", "a dungeon",
                     over(mTables.TB_gamelevel.find(dungeon.precondition)));
        }
    }

    // Gives the stops of all towns with a door to the chapter. A town with two such doors appears
    // twice, which changes nothing, since one reached way suffices.
    Ways townsThatOffer(int chapterId) {
        Ways towns;
        for (const WorldMapRow& town : mTables.TB_worldMap) {
            const auto* const ground = mTables.ScenesGridAndDistributeData.find(town.id);
            if (ground == nullptr) continue;
            for (const DoorPlace& place : ground->doorDistributeData) {
                const DoorRow* const door = mTables.TB_door.find(place.id);
                if (door != nullptr && std::ranges::count(door->charpterList, chapterId) > 0)
                    towns.push_back(&mStops[&town]);
            }
        }
        return towns;
    }

    void scenes() {
        // Each call of need here and below adds a separate need, so a scene that is both a town
        // and part of a place waits for both.
        for (const WorldMapRow& town : mTables.TB_worldMap) {
            if (const SceneRow* const scene = mTables.TB_scene.find(town.id))
                need(stop(*scene, town.id), "id", "a town", over(&town));
        }
        visitSceneUses(mTables, [this](const auto& place, int) {
            for (const int id : place.levelID) {
                if (const SceneRow* const scene = mTables.TB_scene.find(id))
                    need(stop(*scene, id), "id", "a place", over(&place));
            }
        });
    }

    void people() {
        // Collects, for each shop, the people who keep it. Somebody without a scene stands nowhere
        // and so does not count as a keeper.
        std::map<int, Ways> keepers;
        for (const NpcRow& person : mTables.TB_npc) {
            Stop& there = stop(person, person.npcId);
            if (person.functionType == keepsShop && !person.sceneId.empty())
                keepers[person.shop_id].push_back(&there);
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
            // Shops from gold on need no keeper. For the others the first goods stand for the
            // whole shop, so that a shop without a keeper has only one row to complain of.
            if (goods.shop_id >= ShopRow::Shop_idIs::gold || !shops.insert(goods.shop_id).second)
                continue;
            // A shop that nobody keeps gets an empty list here, and so a need that cannot be met.
            need(stop(goods, goods.id), "shop_id", "a shop that somebody in TB_npc keeps",
                 keepers[goods.shop_id]);
        }
    }

    void quests() {
        for (const PlotQuestRow& quest : mTables.TB_plotQuest) {
            Stop& there = stop(quest, quest.refid);
            // Each earlier quest becomes a need of its own, so all of them must be reached and not
            // just one.
            for (const int id : quest.preQuestId)
                need(there, "preQuestId", "a quest", over(mTables.TB_plotQuest.find(id)));
            need(there, "acceptNpc", "somebody", over(mTables.TB_npc.find(quest.acceptNpc)));
            need(there, "submitNpc", "somebody", over(mTables.TB_npc.find(quest.submitNpc)));
            if (quest.followType == PlotQuestRow::FollowTypeIs::scene)
                need(there, "follow", "a dungeon", over(mTables.TB_gamelevel.find(quest.follow)));
        }
    }

    void whatQuestsOpen() {
        // Several buttons may share an icon, and any of them will do for a guide. The list must be
        // complete before the guides below are read, because each need takes a copy.
        std::map<std::string, Ways> buttons;
        std::set<std::pair<int, int>> places;
        for (const MainMenuRow& button : mTables.TB_mainMenu) {
            Stop& there = stop(button, button.buttonId);
            buttons[button.buttonIcon].push_back(&there);
            const int questId = button.finishQuestId.value_or(0);
            if (questId > 0)
                need(there, "finishQuestId", "a quest", over(mTables.TB_plotQuest.find(questId)));
            expectStory(button, "finishQuestId", questId);
            mContent.expect(questId > 0 || button.openLevel || button.acceptQuestId, button,
                            "openLevel", "a level or a quest that brings the button",
                            "there is neither");
            // The first button at a place passes and every further one with the same two numbers
            // is reported.
            const std::pair place(button.positionNumber, button.sequenceNumber);
            mContent.expect(places.insert(place).second, button, "sequenceNumber",
                            "a place of its own", "another button stands there");
        }
        for (const HerobookRow& book : mTables.TB_herobook) {
            expectStory(book, "task_id", book.task_id);
            need(stop(book, book.id), "task_id", "a quest",
                 over(mTables.TB_plotQuest.find(book.task_id)));
        }
        for (const NewGuideConditionRow& guide : mTables.TB_newGuideCondition) {
            // Such a guide gets no stop, so nothing is asked of its button, scene or quest.
            if (neverBegins(guide)) continue;
            Stop& there = stop(guide, guide.id);
            if (!guide.buttonIcon.empty())
                need(there, "buttonIcon", "a buttonIcon of TB_mainMenu", buttons[guide.buttonIcon]);
            if (guide.gameLevel > 0)
                need(there, "gameLevel", "a scene", over(mTables.TB_scene.find(guide.gameLevel)));
            if (guide.finishQuestId > 0)
                need(there, "finishQuestId", "a quest",
                     over(mTables.TB_plotQuest.find(guide.finishQuestId)));
        }
    }

    // Passes when there is no such quest; only a quest of another type is reported.
    template <class Row>
    void expectStory(const Row& row, const char* field, int questId) {
        const PlotQuestRow* const quest = mTables.TB_plotQuest.find(questId);
        mContent.expect(!quest || quest->questType == PlotQuestRow::QuestTypeIs::main, row, field,
                        "a quest of the main story, which all finish", "it is another");
    }

    void travel() {
        // Goes round until a whole round reaches nothing new, so the order of the map, which is
        // that of addresses, does not matter. If C needs B and B needs A, and they come in that
        // order, A is reached in the first round, B in the second and C in the third. Stops are
        // never unmarked, so the loop ends.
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
        // Ids with the same first four characters are of one kind. Stop 10010003 waiting for
        // 10010005 gets 2, the highest doubt; waiting for 20010005 it does not. The ids are
        // compared as text. This may be asked only of an unreached stop whose missing need has
        // ways.
        constexpr std::size_t Kind = 4;
        const Stop* const other = stop->missing()->ways.front();
        const bool isOfItsKind = other->id.substr(0, Kind) == stop->id.substr(0, Kind);
        if (other == stop || (isOfItsKind && other->id > stop->id)) return 2;
        return stop->missing()->otherwise.field == "activeQuestId" ? 1 : 0;
    }

    /// Behind one mistake much is out of reach. Only what is wrong itself is told: a need that
    /// nothing meets, or things that wait for each other.
    void tell() {
        for (const auto& [_, stop] : mStops) {
            std::vector<const Stop*> way;
            const Stop* at = &stop;
            // Follows the first way of the first missing need. Those ways are all unreached, so
            // the walk ends either at a need without ways or at a stop it has already met.
            while (!at->isReached && !at->missing()->ways.empty() &&
                   std::ranges::count(way, at) == 0) {
                way.push_back(at);
                at = at->missing()->ways.front();
            }
            // Only a stop that was reached itself gets here with isReached set, and there is
            // nothing to tell of it.
            if (at->isReached) continue;
            if (at->missing()->ways.empty()) {
                mContent.complain(at->row, at->missing()->otherwise);
                continue;
            }
            // Cuts off what merely leads into the circle: if A waits for B, B for C and C for B,
            // the way A, B, C shrinks to B, C. It cannot become empty, because the stop that ended
            // the walk is in it.
            way.erase(way.begin(), std::ranges::find(way, at));
            // With equal doubt the first on the way is taken.
            const Stop& early = **std::ranges::max_element(way, {}, doubtOf);
            mContent.complain(early.row,
                              {early.missing()->otherwise.field, "something that comes before it",
                               early.missing()->ways.front()->id + " waits for it"});
        }
    }

    /// Nobody who follows the story stands before a dungeon or a town that is still closed to him.
    void story() {
        for (const PlotQuestRow& quest : mTables.TB_plotQuest) {
            if (quest.questType != PlotQuestRow::QuestTypeIs::main) continue;
            for (const QuestTarget& target : quest.target) {
                const WorldMapRow* const town = mTables.TB_worldMap.find(target.sceneRefId);
                // A talk in a town that opens by level needs a quest that is accepted at that
                // level or later.
                if (target.orderType == QuestTarget::OrderTypeIs::talk && town != nullptr &&
                    town->activeType == WorldMapRow::ActiveTypeIs::byLevel) {
                    openAt(quest, town->activeLevel, town->townName);
                }
            }
            const GamelevelRow* const dungeon = dungeonOf(quest);
            if (dungeon == nullptr) continue;
            const auto* const chapter = mTables.TB_gamecharpter.find(dungeon->belongChapterId);
            // Both the dungeon and its chapter set a level, and the higher one counts: with 12 and
            // 15 the quest needs 15. Without a chapter only the dungeon's own level matters.
            openAt(quest, std::max(dungeon->needRoleLevel, chapter ? chapter->needRoleLevel : 0),
                   dungeon->fubenName);
            const std::set<int> earlier = dungeonsBefore(quest);
            // A needed id of 0 means that nothing has to come first.
            for (const int needed : {dungeon->precondition, chapter ? chapter->preFubenId : 0}) {
                mContent.expect(needed == 0 || earlier.contains(needed), quest, "follow",
                                "a dungeon that is open by then",
                                std::to_string(dungeon->fubenID) + " waits for " +
                                    std::to_string(needed) + ", to which no earlier quest leads");
            }
        }
    }

    void openAt(const PlotQuestRow& quest, int level, const std::string& place) {
        mContent.expect(
            quest.acceptLevel >= level, quest, "acceptLevel",
            "at least " + std::to_string(level) + ", from which on " + place + " is open",
            "it is " + std::to_string(quest.acceptLevel));
    }

    const GamelevelRow* dungeonOf(const PlotQuestRow& quest) const {
        const bool isThere = quest.followType == PlotQuestRow::FollowTypeIs::scene;
        // Null for a quest that follows something else as well as for an unknown dungeon.
        return isThere ? mTables.TB_gamelevel.find(quest.follow) : nullptr;
    }

    /// Those to which the story has led before that quest, or where it had something to be done.
    std::set<int> dungeonsBefore(const PlotQuestRow& quest) const {
        std::set<int> dungeons, seen;
        // Works back through preQuestId from quest to quest. The quest itself is not put in, so
        // its own dungeon does not count as earlier.
        std::vector<int> open = quest.preQuestId;
        while (!open.empty()) {
            const PlotQuestRow* const earlier = mTables.TB_plotQuest.find(open.back());
            open.pop_back();
            // Quests may share a predecessor or wait for each other in a circle; seen lets each be
            // handled once and so makes the loop end.
            if (earlier == nullptr || !seen.insert(earlier->refid).second) continue;
            for (const GamelevelRow& dungeon : mTables.TB_gamelevel) {
                const auto isIn = [&](const QuestTarget& target) {
                    return std::ranges::count(dungeon.levelID, target.sceneRefId) > 0;
                };
                // Compares addresses of rows in the same table, so a quest without a dungeon
                // matches none. Otherwise a target in any scene of the dungeon counts as having
                // been there.
                if (&dungeon == dungeonOf(*earlier) || std::ranges::any_of(earlier->target, isIn))
                    dungeons.insert(dungeon.fubenID);
            }
            open.insert(open.end(), earlier->preQuestId.begin(), earlier->preQuestId.end());
        }
        return dungeons;
    }

    static constexpr int keepsShop = 1;

    Content& mContent;
    const Tables& mTables;
    // Stands outside mStops, so travel and tell never visit it. It must be reached from the start
    // for the needs that point to it.
    Stop mAlways{.isReached = true};
    // The ways of needs point into this map. A container that moves its elements when it grows
    // would leave them dangling.
    std::map<const void*, Stop> mStops;
};

}  // namespace

void checkJourney(Content& content) {
    Journey(content).go();
}

}  // namespace game
