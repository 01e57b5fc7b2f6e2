/*
 * Checks the story tables: quests lead to what they ask for and agree on their order, people with
 * quests stand in towns, daily quests suit their level, and cut-scenes can be played through.
 * checkStory runs the five groups, which report through content.expect. Cut-scenes are checked in
 * three stages: the rows that begin them, then the single steps, then a Rehearsal from each first
 * step. A later stage runs only if the earlier ones found no mistake, since it builds on what they
 * have checked.
 */
#include <algorithm>

#include "src/tables/Form.h"
#include "src/tables/Nearest.h"
#include "tools/check/Subjects.h"
#include "tools/check/Yield.h"

namespace game {
namespace {

/// Whether a monster of that story level is one that is looked for.
template <class Matches>
bool isMetIn(const Tables& tables, int levelId, Matches matches) {
    // An unknown level gives null; the loop then walks an empty list and the answer is false.
    const GamelevelRow* level = tables.TB_gamelevel.find(levelId);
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

// Judges only quests that lead to a scene and whose target is to clear, kill or obtain; everything
// else counts as reachable. To clear needs the target's scene among those of the level. To kill or
// obtain needs a monster there that is the one named or that drops the quest item, and an item may
// also come from whatever else the level yields.
bool canBeReached(const Tables& tables, const PlotQuestRow& quest, const QuestTarget& target) {
    using Kind = QuestTarget::OrderTypeIs;
    if (quest.followType != PlotQuestRow::FollowTypeIs::scene) return true;
    if (target.orderType == Kind::clear) {
        const GamelevelRow* level = tables.TB_gamelevel.find(quest.follow);
        // An unknown level passes here because checkQuests already reports it at the field
        // "follow".
        return level == nullptr || std::ranges::count(level->levelID, target.sceneRefId) > 0;
    }
    if (target.orderType != Kind::kill && target.orderType != Kind::obtain) return true;
    const bool isMet = isMetIn(tables, quest.follow, [&](const MonsterRow& monster) {
        return monster.mosterId == target.monsterRefId ||
               std::ranges::count(monster.questDropItem, target.itemRefId) > 0;
    });
    const ItemSource victory{.way = ItemSource::WayIs::level, .target = quest.follow};
    // The Yield is built last, and only for items that no monster there drops for the quest,
    // because building it walks the rewards of the level.
    return isMet ||
           (target.orderType == Kind::obtain && Yield(tables, victory).has(target.itemRefId));
}

/// Whether it says how often or how far, where no number is right for all.
bool hasMeasure(const QuestTarget& target) {
    using Kind = QuestTarget::OrderTypeIs;
    // One field that is set is enough: a target to clear with a count of 0 still passes if it has
    // a limitTime or a needScore. Kinds without a case, such as kill, pass without any number.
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
    // The id in follow means a dungeon only when followType is scene, so a row found by chance for
    // another type is ignored. The result is then 0, as it is for an unknown dungeon.
    const GamelevelRow* dungeon = tables.TB_gamelevel.find(quest.follow);
    return quest.followType == PlotQuestRow::FollowTypeIs::scene && dungeon ? dungeon->needRoleLevel
                                                                            : 0;
}

/// The way to a talk leads to the scene that the target names.
void checkTalk(Content& content, const PlotQuestRow& quest, const QuestTarget& target) {
    // A missing person and a wrong scene fail the same expectation, so npc is tested before each
    // use. The scenes are compared as text, because the person's row keeps its sceneId as a
    // string.
    const NpcRow* npc = content.tables.TB_npc.find(target.npcRefId);
    const std::string scene = std::to_string(target.sceneRefId);
    content.expect(npc != nullptr && npc->sceneId == scene, quest, "target",
                   npc ? "sceneRefId: " + npc->sceneId + ", where " + npc->npcname + " stands"
                       : "somebody to talk to, as npcRefId",
                   npc && target.sceneRefId != 0 ? "it is " + scene : "there is none");
}

void checkDailyQuests(Content& content) {
    for (const DailyQuestRow& day : content.tables.TB_dailyQuest) {
        for (const int id : day.quest_list) {
            const PlotQuestRow* quest = content.tables.TB_plotQuest.find(id);
            // An id without a quest counts as level 0 here. For a day with lev 20, a quest into a
            // dungeon of level 20 passes and one of level 25 is reported.
            const int needed = quest ? levelNeededFor(content.tables, *quest) : 0;
            content.expect(needed <= day.lev, day, "quest_list",
                           "quests in dungeons of level " + std::to_string(day.lev) + " or below",
                           std::to_string(id) + " leads to one of " + std::to_string(needed));
        }
    }
}

void checkQuests(Content& content) {
    using Follow = PlotQuestRow::FollowTypeIs;
    constexpr int LastScreen = 10;
    for (const PlotQuestRow& row : content.tables.TB_plotQuest) {
        // Each clause holds of itself for every other followType, so only the clause of the row's
        // own type decides. A row of type elite with follow 7 needs row 7 of TB_creamlevel,
        // whatever the other tables hold. A new followType passes until it gets a clause.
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
        for (const QuestTarget& target : row.target) {
            content.expect(hasMeasure(target), row, "target",
                           "how often or how far, in the field of its orderType", "there is none");
            if (target.orderType == QuestTarget::OrderTypeIs::talk) checkTalk(content, row, target);
        }
        // The others may lie elsewhere: screens show the first and lead to it.
        content.expect(row.target.empty() || canBeReached(content.tables, row, row.target.front()),
                       row, "target", "something that is met where the quest leads",
                       "it is not there");
    }
}

/// Players find whoever has a quest for them.
void checkGivers(Content& content) {
    // An id without a person is passed over, so a quest that names nobody is not reported here.
    // The person's sceneId is text and is turned into a number to find the row of TB_scene.
    const auto expectInTown = [&](const std::string& npcId) {
        const NpcRow* person = content.tables.TB_npc.find(npcId);
        if (person == nullptr) return;
        const SceneRow* scene =
            content.tables.TB_scene.find(static_cast<int>(engine::Key(person->sceneId).whole()));
        content.expect(scene != nullptr && scene->scene_type == SceneRow::Scene_typeIs::town,
                       *person, "sceneId", "a town to stand in, since he has quests",
                       scene ? "it is " + person->sceneId : "there is none");
    };
    for (const PlotQuestRow& quest : content.tables.TB_plotQuest) {
        // The acceptNpc matters only where the quest is accepted in a dialog, while the submitNpc
        // is looked at for each quest.
        if (quest.acceptType == PlotQuestRow::AcceptTypeIs::dialog) expectInTown(quest.acceptNpc);
        expectInTown(quest.submitNpc);
    }
}

/// Quests of the main story name the one before them and the one behind them. Where two do not
/// agree, the one is wrong that a third contradicts too.
void checkChain(Content& content) {
    // The earlier quest is always `before` and the later one `next`, whichever of the two names
    // the other. The pointers lead into TB_plotQuest.
    struct Link {
        const PlotQuestRow* before;
        const PlotQuestRow* next;
    };
    const auto& quests = content.tables.TB_plotQuest;
    const auto names = [](const std::vector<int>& ids, const PlotQuestRow* quest) {
        return std::ranges::count(ids, quest->refid) > 0;
    };
    // Links that just one side names: onlyForward has those missing from the later quest's
    // preQuestId, onlyBack those missing from the earlier quest's nextQuestId. Both must be
    // complete before either is judged, because each is held against the other.
    std::vector<Link> onlyForward, onlyBack;
    for (const PlotQuestRow& quest : quests) {
        for (const int id : quest.nextQuestId) {
            const PlotQuestRow* next = quests.find(id);
            if (next && !names(next->preQuestId, &quest)) onlyForward.push_back({&quest, next});
        }
        for (const int id : quest.preQuestId) {
            const PlotQuestRow* before = quests.find(id);
            // A missing link back is held against the earlier quest for main quests only, whereas
            // the loop above takes quests of every type.
            const bool isStory = quest.questType == PlotQuestRow::QuestTypeIs::main;
            if (isStory && before && !names(before->nextQuestId, &quest))
                onlyBack.push_back({before, &quest});
        }
    }
    for (const auto& [before, next] : onlyForward) {
        // If another quest also claims `before` as its forerunner, the nextQuestId of `before` is
        // the doubtful one and is left to the second loop. Say 1 names 2 as next, 2 does not name
        // 1, and 3 names 1 as its forerunner: 2 is not blamed here, and 1 is reported below.
        if (std::ranges::count(onlyBack, before, &Link::before) > 0) continue;
        content.expect(false, *next, "preQuestId",
                       std::to_string(before->refid) + ", whose nextQuestId it is",
                       next->preQuestId.empty() ? "there is none"
                                                : "it is " + std::to_string(next->preQuestId[0]));
    }
    for (const auto& [before, next] : onlyBack) {
        // The mirrored case: say 1 names 2 as next, but 2 names 3 as its forerunner and 3 does not
        // name 2. The first loop has then reported 2, so 3 is not blamed as well.
        if (std::ranges::count(onlyForward, next, &Link::next) > 0) continue;
        content.expect(
            false, *before, "nextQuestId", std::to_string(next->refid) + ", whose preQuestId it is",
            before->nextQuestId.empty() ? "there is none"
                                        : "it is " + std::to_string(before->nextQuestId[0]));
    }
}

/// Follows one cut-scene: its steps speak of actors who are there and of movements that they have,
/// nobody is seen running on the spot, and no colour hides what is said.
class Rehearsal {
public:
    // Everybody with a sceneId is an actor from the beginning, as "npc" and the npcId; others come
    // in by steps. Actors, runs, time and colour are kept for the life of the object, so each
    // cut-scene needs a Rehearsal of its own.
    explicit Rehearsal(Content& content) : mContent(content) {
        for (const NpcRow& person : content.tables.TB_npc)
            if (!person.sceneId.empty()) mActors["npc" + person.npcId] = person.npcId;
    }

    // Walks along nextId until no row is found or a step comes up again. A step acts first and its
    // delay passes afterwards, so a run that it starts is already held against that delay.
    void go(int first) {
        std::set<int> seen;
        for (mStep = mContent.tables.TB_plot.find(first);
             mStep && seen.insert(mStep->plotId).second;
             mStep = mContent.tables.TB_plot.find(mStep->nextId)) {
            take(*mStep);
            passSeconds(mStep->delay);
        }
    }

private:
    void take(const PlotRow& step) {
        // Lines for another action than the step's own are not looked at.
        const auto does = [&](std::string_view action, const auto& line) {
            // The line is tested together with the action, so the code behind does() reads it only
            // when it is there.
            return step.action == action && line;
        };
        if (does("addEntity", step.addEntity))
            mActors["npc" + step.addEntity->id] = step.addEntity->npc;
        if (does("playEffects", step.playEffects)) {
            // The effect is entered as an actor before its movement is checked, since
            // expectMovement looks the entity up; later steps can name it too.
            const std::string entity = "EFFECTPlOT" + step.playEffects->id;
            mActors[entity] = step.playEffects->npc;
            expectMovement(entity, step.playEffects->movement);
        }
        if (does("moveEntity", step.moveEntity)) {
            const PlotMove& move = *step.moveEntity;
            expectMovement(move.entity, move.movement);
            // A new move ends the run noted before. It is erased before a new run may be entered,
            // so that a run followed by a walk leaves nothing behind.
            mRuns.erase(move.entity);
            // Left of the map nobody sees him.
            constexpr double Unseen = -100;
            if (move.movement == "run" && move.x > Unseen)
                mRuns[move.entity] = {&step, mNow + step.duration};
        }
        if (does("playAction", step.playAction)) {
            expectMovement(step.playAction->entity, step.playAction->movement);
            mRuns.erase(step.playAction->entity);
        }
        if (does("bublle", step.bublle)) expectActor(step.bublle->entity);
        if (does("bindView", step.bindView)) expectActor(step.bindView->entity);
        if (does("addIconOnEntity", step.addIconOnEntity))
            expectActor(step.addIconOnEntity->entity);
        // The action is compared first, so that removeEntity is not read for other steps. Somebody
        // who is not there is reported, and nothing is erased.
        if (step.action == "removeEntity" && expectActor(step.removeEntity)) {
            mActors.erase(step.removeEntity);
            mRuns.erase(step.removeEntity);
        }
        // The opacity stays until the next flash. After one of 200, words are reported until a
        // later flash sets 127 or less.
        if (does("whiteFlash", step.whiteFlash)) mColour = step.whiteFlash->opacity;
        if (step.action == "talkLeft" || step.action == "talkRight" || step.action == "aside") {
            constexpr int Half = 127;
            expect(mColour <= Half, "action", "words that can be read",
                   "a flash still covers them");
        }
    }

    // Moves the clock on and reports whoever still runs more than a Moment after his arrival. A
    // run begun at 2 with a duration of 1.5 ends at 3.5: at 3.7 it still passes, at 4 it is
    // reported.
    void passSeconds(double seconds) {
        constexpr double Moment = 0.3;
        mNow += seconds;
        std::erase_if(mRuns, [&](const auto& run) {
            const auto& [step, end] = run.second;
            const bool isOnTheSpot = mNow > end + Moment;
            // The mistake is put down to the step that began the run, not to the one at which it
            // is noticed.
            mContent.expect(!isOnTheSpot, *step, "moveEntity",
                            "somebody who is stopped when he arrives",
                            run.first + " runs on the spot");
            // Reported runs are dropped, so each is told once.
            return isOnTheSpot;
        });
    }

    // Reports a missing actor and also returns the answer, so that callers can stop before they
    // use one who is not there.
    bool expectActor(const std::string& entity) {
        expect(mActors.contains(entity), "action", "actors who are on the scene",
               entity + " is not");
        return mActors.contains(entity);
    }

    /// The hero has to be able to in every profession.
    void expectMovement(const std::string& entity, const std::string& movement) {
        // Without this return, mActors[entity] below would enter the unknown actor with an empty
        // id, and later steps would take him for present.
        if (!expectActor(entity)) return;
        std::vector<std::string> people = {mActors[entity]};
        // The id "-1" stands for the hero and is replaced by the id of every row of TB_createRole,
        // so a movement that one profession lacks is reported.
        if (people[0] == "-1") {
            people.clear();
            for (const CreateRoleRow* hero : mContent.tables.TB_createRole.byId()) {
                people.push_back(std::to_string(hero->id));
            }
        }
        for (const std::string& id : people) {
            const ArmatureRow* figure = figureOf(id);
            // Somebody without a figure passes, since there are no movements to look in.
            expect(figure == nullptr || mContent.movement(figure->armature, movement) != nullptr,
                   "action", "a movement of " + entity, "it has no " + movement);
        }
    }

    const ArmatureRow* figureOf(const std::string& npcId) const {
        const NpcRow* npc = mContent.tables.TB_npc.find(npcId);
        return npc ? mContent.tables.TB_armature.find(npc->armature) : nullptr;
    }

    // Reports against the current step, so it may be called only while go() has one.
    void expect(bool holds, const char* field, const std::string& right, const std::string& wrong) {
        mContent.expect(holds, *mStep, field, right, wrong);
    }

    Content& mContent;
    const PlotRow* mStep = nullptr;
    /// Entity id to row of TB_npc.
    std::map<std::string, std::string> mActors;
    // The sum of the delays so far; durations do not move it, they only set when a run ends.
    double mNow = 0;
    /// Who runs, since which step and until when.
    std::map<std::string, std::pair<const PlotRow*, double>> mRuns;
    /// How opaque the colour over everything is.
    int mColour = 0;
};

/// Each step says what happens in a line of that name, unless only time passes.
void checkAction(Content& content, const PlotRow& step) {
    // These actions need no line of their own, and neither does a step without an action.
    const std::vector<std::string_view> pauses = {"", "playMusic", "playsreenEffects",
                                                  "setSreenEffects", "sceneScale"};
    if (std::ranges::count(pauses, step.action) > 0) return;
    // These two keep their data in a line that is not named like the action: playCartoon is looked
    // up as cartoonId, while talkLeft stays talkLeft.
    const std::map<std::string_view, std::string_view> others = {{"playCartoon", "cartoonId"},
                                                                 {"switchScene", "switchSceneId"}};
    const auto other = others.find(step.action);
    const std::string line(other == others.end() ? step.action : other->second);
    const Form& form = content.tables.TB_plot.form();
    std::vector<std::string> known{"playCartoon", "switchScene"};
    for (const Field& field : form.fields()) known.emplace_back(field.name);
    const bool isKnown = form.find(line) != nullptr;
    // At any other word only time passes.
    const std::string meant = perhaps(step.action, known);
    content.expect(isKnown || meant.empty(), step, "action", "something that can happen" + meant,
                   "there is no " + step.action);
    // Applies only to known lines, and the expectation above fails only for unknown ones, so a
    // step never gets both reports.
    content.expect(!isKnown || content.isWritten(&step, line), step, "action",
                   "a line " + line + " below it", "there is none");
}

/// No step comes back to itself, and something leads to each; `named` are those that scenes begin.
void checkPlotSteps(Content& content, std::set<int> named) {
    const auto& steps = content.tables.TB_plot;
    // The set is a copy, to which every nextId is added before any step is judged, because a step
    // may be led to by a row further down.
    for (const PlotRow& step : steps) named.insert(step.nextId);
    for (const PlotRow& step : steps) {
        checkAction(content, step);
        content.expect(named.contains(step.plotId), step, "",
                       "a scene of TB_triggerPlot or a step that leads to it", "there is none");
        // Numbers grow along a cut-scene, so one goes round where it leads back.
        std::set<int> seen;
        // Every circle has a step whose nextId is not above its own plotId, so only such steps
        // need a walk. With 5 to 6, 6 to 7 and 7 to 5, the walk from 7 passes 5 and 6 and meets 7
        // again; `later` is then not null and 7 is reported. A chain that ends leaves null.
        const PlotRow* later = step.nextId <= step.plotId ? &step : nullptr;
        while (later != nullptr && seen.insert(later->plotId).second)
            later = steps.find(later->nextId);
        content.expect(later == nullptr, step, "nextId", "steps that come to an end",
                       "they go round for ever");
    }
}

void checkCutScenes(Content& content) {
    // The count is taken at the start, so mistakes of other checks do not hold back the later
    // stages.
    const std::size_t mistakes = content.mistakes().size();
    std::set<int> begun;
    for (const TriggerPlotRow& row : content.tables.TB_triggerPlot) {
        const std::pair<const char*, const std::map<std::string, int>*> plots[] = {
            {"beginPlot", &row.beginPlot},
            {"processPlot", &row.processPlot},
            {"endPlot", &row.endPlot}};
        for (const auto& [field, steps] : plots) {
            for (const auto& [profession, first] : *steps) {
                // As a set it keeps each first step once, so a cut-scene that several rows begin
                // is rehearsed once.
                begun.insert(first);
                content.expect(content.tables.TB_plot.has(first), row, field, "a row of TB_plot",
                               "there is no " + std::to_string(first));
                content.expect(profession == "GE" || content.tables.TB_createRole.has(
                                                         engine::Key(profession).whole()),
                               row, field, "GE or a profession", "it is " + profession);
            }
        }
    }
    if (content.mistakes().size() == mistakes) checkPlotSteps(content, begun);
    if (content.mistakes().size() > mistakes) return;
    for (const int first : begun) Rehearsal(content).go(first);
}

}  // namespace

void checkStory(Content& content) {
    checkQuests(content);
    checkGivers(content);
    checkChain(content);
    checkDailyQuests(content);
    checkCutScenes(content);
}

}  // namespace game
