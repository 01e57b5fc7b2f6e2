/*
 * Checks that quests can be done and that they fit together. checkGoals looks at each quest alone:
 * where it leads, what its targets ask for, and whether that is met or given there, with a Yield
 * of everything that can be had. The other checks compare quests with persons, with their
 * neighbours in the story, with the names of others and with the daily lists. They hand nothing on
 * to one another; a row that isn't found often counts as fine in one check because it is the
 * business of another.
 */
#include <algorithm>

#include "tools/check/Subjects.h"
#include "tools/check/Yield.h"

namespace game {
namespace {

/// Whether a monster of that story level is one that is looked for.
template <class Matches>
bool isMetIn(const Tables& tables, int levelId, Matches matches) {
    // A level that isn't there has no scenes, so the answer is false. The same goes for scenes
    // without a grid, which are skipped.
    const GamelevelRow* level = tables.TB_gamelevel.find(levelId);
    // Both branches have to be of one type, so the list is copied here, and the loop keeps that
    // copy alive until it ends.
    for (const int scene : level ? level->levelID : std::vector<int>()) {
        const auto* ground = tables.ScenesGridAndDistributeData.find(scene);
        if (ground == nullptr) continue;
        for (const auto& wave : ground->monsterDistribuiteData) {
            for (const auto& [tile, place] : wave) {
                const MonsterRow* monster = tables.TB_monster.find(place.id);
                if (monster != nullptr && matches(*monster)) return true;
            }
        }
    }
    return false;
}

// Says no only where the tables show that the quest leads to the wrong place. Pairs of followType
// and orderType that can't be judged from them count as reachable.
bool canBeReached(const Tables& tables, const PlotQuestRow& quest, const QuestTarget& target) {
    using Kind = QuestTarget::OrderTypeIs;
    using Follow = PlotQuestRow::FollowTypeIs;
    const auto isWonIn = [&target](const auto* level) {
        // A missing level passes, because checkGoals already complains about follow.
        return level == nullptr || std::ranges::count(level->levelID, target.sceneRefId) > 0;
    };
    if (quest.followType == Follow::elite)
        return target.orderType != Kind::clear || isWonIn(tables.TB_creamlevel.find(quest.follow));
    if (quest.followType != Follow::scene) return true;
    if (target.orderType == Kind::clear) return isWonIn(tables.TB_gamelevel.find(quest.follow));
    if (target.orderType != Kind::kill && target.orderType != Kind::obtain) return true;
    // A monster will do if it is the one that is asked for or if it drops the thing that is asked
    // for.
    const bool isMet = isMetIn(tables, quest.follow, [&](const MonsterRow& monster) {
        return monster.mosterId == target.monsterRefId ||
               std::ranges::count(monster.questDropItem, target.itemRefId) > 0;
    });
    const ItemSource victory{.way = ItemSource::WayIs::level, .target = quest.follow};
    // What victory itself yields only helps to obtain a thing, never to kill. The Yield is built
    // last, when no monster has settled it.
    return isMet ||
           (target.orderType == Kind::obtain && Yield(tables, victory).has(target.itemRefId));
}

/// Whether it says how often or how far, where no number is right for all.
bool hasMeasure(const QuestTarget& target) {
    using Kind = QuestTarget::OrderTypeIs;
    // One of the fields that belong to the orderType is enough: a clear without a count passes if
    // it has a limitTime or a needScore.
    switch (target.orderType) {
        case Kind::clear: return target.count > 0 || target.limitTime || target.needScore;
        case Kind::learnSkill: return target.increCount || target.increTo;
        case Kind::strengthen: return target.strengCount || target.strengTo;
        case Kind::advance:
        case Kind::advancePet: return target.promoteCount || target.promoteTo;
        case Kind::reachLevel: return target.level > 0;
        default: return true;
    }
}

/// From which level on the dungeon that it leads to lets a hero in.
int levelNeededFor(const Tables& tables, const PlotQuestRow& quest) {
    const GamelevelRow* dungeon = tables.TB_gamelevel.find(quest.follow);
    // follow is looked up whatever it stands for, so the id of a person could happen to be that of
    // a dungeon. followType decides whether it counts; 0 means that no level is needed.
    return quest.followType == PlotQuestRow::FollowTypeIs::scene && dungeon ? dungeon->needRoleLevel
                                                                            : 0;
}

/// A copy may still lead where the other quest does.
void checkWay(Content& content, const PlotQuestRow& quest, const QuestTarget& target) {
    using Kind = QuestTarget::OrderTypeIs;
    using Follow = PlotQuestRow::FollowTypeIs;
    // Both conditions here read as "if it is this orderType, then it must lead there"; other kinds
    // of targets pass.
    content.expect(target.orderType != Kind::talk || quest.followType == Follow::npc, quest,
                   "followType", "npc, with the person to be spoken to as follow",
                   "it leads elsewhere");
    content.expect(target.orderType != Kind::clear || quest.followType == Follow::scene ||
                       quest.followType == Follow::elite,
                   quest, "followType", "scene or elite, with the dungeon to be won as follow",
                   "it leads elsewhere");
}

/// The way to a talk leads to the scene that the target names.
void checkTalk(Content& content, const PlotQuestRow& quest, const QuestTarget& target) {
    const NpcRow* npc = content.tables.TB_npc.find(target.npcRefId);
    const std::string scene = std::to_string(target.sceneRefId);
    // The scene of a person is kept as text and that of a target as a number, so they are compared
    // as text. An unknown person fails as well, with words of its own.
    content.expect(npc != nullptr && npc->sceneId == scene, quest, "target",
                   npc ? "sceneRefId: " + npc->sceneId + ", where " + npc->npcname + " stands"
                       : "somebody to talk to, as npcRefId",
                   npc && target.sceneRefId != 0 ? "it is " + scene : "there is none");
}

/// Whether what is to be held or used can be, wherever it comes from.
bool checkThing(Content& content, const PlotQuestRow& quest, const QuestTarget& target,
                const Yield& everything) {
    using Kind = QuestTarget::OrderTypeIs;
    // Things have to be had both for obtain and for use, but only use needs isCanUse as well.
    // Other targets ask for no thing and pass.
    const bool isToBeUsed = target.orderType == Kind::use;
    if (!isToBeUsed && target.orderType != Kind::obtain) return true;
    const std::string id = std::to_string(target.itemRefId);
    const PropsItemRow* item = content.tables.TB_propsItem.find(target.itemRefId);
    const bool isUsable = !isToBeUsed || (item && item->isCanUse);
    const bool isHad = everything.has(target.itemRefId);
    content.expect(isUsable, quest, "target", "an item with isCanUse: 1, since it is to be used",
                   "nobody can use " + id);
    // Left out when the item can't be used, so that one target doesn't bring two complaints about
    // the same thing.
    content.expect(isHad || !isUsable, quest, "target", "things that are to be had",
                   "nothing gives " + id);
    return isUsable && isHad;
}

void checkDailyQuests(Content& content) {
    for (const DailyQuestRow& day : content.tables.TB_dailyQuest) {
        for (const int id : day.quest_list) {
            const PlotQuestRow* quest = content.tables.TB_plotQuest.find(id);
            // A quest that isn't found, or that leads to no dungeon, needs level 0. For a day of
            // level 30, a quest into a dungeon from level 35 on is told.
            const int needed = quest ? levelNeededFor(content.tables, *quest) : 0;
            content.expect(needed <= day.lev, day, "quest_list",
                           "quests in dungeons of level " + std::to_string(day.lev) + " or below",
                           std::to_string(id) + " leads to one of " + std::to_string(needed));
        }
    }
}

void checkGoals(Content& content) {
    using Follow = PlotQuestRow::FollowTypeIs;
    constexpr int LastScreen = 10;
    // Filled once before the loop, as the answer is the same for all quests. It has to be filled
    // before checkThing asks it.
    Yield everything(content.tables);
    everything.addEverything();
    for (const PlotQuestRow& row : content.tables.TB_plotQuest) {
        // Each pair reads as "if it leads to this kind, then follow must name one". A followType
        // other than these four passes with any follow.
        const bool leads =
            (row.followType != Follow::scene ||
             content.tables.TB_gamelevel.find(row.follow) != nullptr) &&
            (row.followType != Follow::npc ||
             content.tables.TB_npc.find(std::to_string(row.follow)) != nullptr) &&
            (row.followType != Follow::screen || (row.follow >= 1 && row.follow <= LastScreen)) &&
            (row.followType != Follow::elite ||
             content.tables.TB_creamlevel.find(row.follow) != nullptr);
        content.expect(
            leads, row, "follow",
            "a dungeon, a person, a screen from 1 to 10 or an elite level, by followType",
            "there is no " + std::to_string(row.follow));
        bool isThere = true;
        for (const QuestTarget& target : row.target) {
            // checkThing stands first so that it runs for each target. The other way round, the
            // first failure would keep later ones from being told.
            isThere = checkThing(content, row, target, everything) && isThere;
            content.expect(hasMeasure(target), row, "target",
                           "how often or how far, in the field of its orderType", "there is none");
            if (target.orderType == QuestTarget::OrderTypeIs::talk) checkTalk(content, row, target);
        }
        // Needed before front() is called below, which an empty list doesn't allow.
        if (row.target.empty()) continue;
        // The others may lie elsewhere: screens show the first and lead to it.
        checkWay(content, row, row.target.front());
        // When a thing can't be had or used at all, that has been told, and it would be no help to
        // add that it isn't met here either.
        content.expect(!isThere || canBeReached(content.tables, row, row.target.front()), row,
                       "target", "something that is met where the quest leads", "it is not there");
    }
}

/// Players find whoever has a quest for them.
void checkGivers(Content& content) {
    const auto expectInTown = [&](const std::string& npcId) {
        const NpcRow* person = content.tables.TB_npc.find(npcId);
        // An id that names nobody is passed over; this check is only about where persons stand.
        if (person == nullptr) return;
        const SceneRow* scene =
            content.tables.TB_scene.find(static_cast<int>(engine::Key(person->sceneId).whole()));
        content.expect(scene != nullptr && scene->scene_type == SceneRow::Scene_typeIs::town,
                       *person, "sceneId", "a town to stand in, since he has quests",
                       scene ? "it is " + person->sceneId : "there is none");
    };
    for (const PlotQuestRow& quest : content.tables.TB_plotQuest) {
        // acceptNpc only matters when the quest is taken in a dialog, while whoever receives it at
        // the end is checked for each quest.
        if (quest.acceptType == PlotQuestRow::AcceptTypeIs::dialog) expectInTown(quest.acceptNpc);
        expectInTown(quest.submitNpc);
    }
}

/// Quests of the main story name the one before them, which every hero has done for good, and the
/// one behind them. Where two do not agree, the one is wrong that a third contradicts too.
void checkChain(Content& content) {
    // Two quests of which only one names the other. The pointers lead into the table.
    struct Link {
        const PlotQuestRow* before;
        const PlotQuestRow* next;
    };
    using Type = PlotQuestRow::QuestTypeIs;
    const auto& quests = content.tables.TB_plotQuest;
    const auto names = [](const std::vector<int>& ids, const PlotQuestRow* quest) {
        return std::ranges::count(ids, quest->refid) > 0;
    };
    std::vector<Link> onlyForward, onlyBack;
    for (const PlotQuestRow& quest : quests) {
        for (const int id : quest.nextQuestId) {
            const PlotQuestRow* next = quests.find(id);
            // The one in front names the next, but isn't named by it in return.
            if (next && !names(next->preQuestId, &quest)) onlyForward.push_back({&quest, next});
        }
        for (const int id : quest.preQuestId) {
            const PlotQuestRow* before = quests.find(id);
            if (quest.questType != Type::main || before == nullptr) continue;
            const bool isForToday =
                before->questType == Type::daily || before->questType == Type::guild;
            // A quest for one profession is fine before another for the same one. Before a quest
            // for everybody it would shut the other professions out.
            const bool isForAll = before->profession == 0 || before->profession == quest.profession;
            content.expect(!isForToday && isForAll, quest, "preQuestId",
                           "quests that every hero does once and for all",
                           std::to_string(id) + (isForToday ? " is drawn anew each day"
                                                            : " is for one profession alone"));
            // Only a quest that is allowed in front is noted, so nobody is asked to name a next
            // one that may not follow it.
            if (!isForToday && isForAll && !names(before->nextQuestId, &quest))
                onlyBack.push_back({before, &quest});
        }
    }
    for (const auto& [before, next] : onlyForward) {
        // Both lists have to be complete before this. Say 1 names 2 as next, 2 names nothing
        // before it, and 3 names 1 as before it. Then 1 is contradicted by both, so 2 is passed
        // over here and the loop below tells 1 to name 3.
        if (std::ranges::count(onlyBack, before, &Link::before) > 0) continue;
        content.expect(false, *next, "preQuestId",
                       std::to_string(before->refid) + ", whose nextQuestId it is",
                       next->preQuestId.empty() ? "there is none"
                                                : "it is " + std::to_string(next->preQuestId[0]));
    }
    for (const auto& [before, next] : onlyBack) {
        // The same the other way round: if another quest names this next one in vain, its
        // preQuestId is the likelier mistake and has been dealt with above.
        if (std::ranges::count(onlyForward, next, &Link::next) > 0) continue;
        content.expect(
            false, *before, "nextQuestId", std::to_string(next->refid) + ", whose preQuestId it is",
            before->nextQuestId.empty() ? "there is none"
                                        : "it is " + std::to_string(before->nextQuestId[0]));
    }
}

/// Nobody waits in the middle of the story for a level that the next quest doesn't ask for.
void checkLevels(Content& content) {
    constexpr int Story = PlotQuestRow::QuestTypeIs::main;
    for (const PlotQuestRow& quest : content.tables.TB_plotQuest) {
        for (const int id : quest.nextQuestId) {
            const PlotQuestRow* next = content.tables.TB_plotQuest.find(id);
            // Both have to belong to the main story. A step from or to another kind of quest may
            // ask for any level.
            const bool isStory = next && quest.questType == Story && next->questType == Story;
            // One without a level of its own is open as soon as this one is done.
            if (!isStory || !content.isWritten(next, "acceptLevel")) continue;
            // Level 10 before level 12 passes, 12 before 12 too, but 12 before 10 is told.
            content.expect(quest.acceptLevel <= next->acceptLevel, quest, "acceptLevel",
                           "at most " + std::to_string(next->acceptLevel) + ", as " +
                               std::to_string(id) + " behind it has",
                           "it is " + std::to_string(quest.acceptLevel));
        }
    }
}

/// A copy has a name of its own in the tracker, too, or whatever words its designer likes.
void checkTitles(Content& content) {
    // The keys are views of the names in the rows, so the table must stay as it is while this is
    // used. If two quests share a name, emplace keeps the first.
    std::map<std::string_view, const PlotQuestRow*> named;
    for (const PlotQuestRow& quest : content.tables.TB_plotQuest) named.emplace(quest.name, &quest);
    // A second pass, since a title may be the name of a quest further down in the table.
    for (const PlotQuestRow& quest : content.tables.TB_plotQuest) {
        for (const QuestLine& line : quest.questGuideTitle) {
            const auto other = named.find(line.title);
            // Its own name is fine even if another quest has it too, and so are words that are no
            // quest's name.
            if (line.title == quest.name || other == named.end()) continue;
            content.expect(false, quest, "questGuideTitle", "its own name, " + quest.name,
                           line.title + " is that of " + std::to_string(other->second->refid));
        }
    }
}

}  // namespace

void checkQuests(Content& content) {
    checkGoals(content);
    checkGivers(content);
    checkChain(content);
    checkTitles(content);
    checkLevels(content);
    checkDailyQuests(content);
}

}  // namespace game
