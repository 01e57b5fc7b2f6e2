#include <algorithm>

#include "src/tables/Form.h"
#include "src/tables/Nearest.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Follows one cut-scene: its steps speak of actors who are there and of movements that they have,
/// nobody is seen running on the spot, no colour hides what is said, and all can be read in time.
class Rehearsal {
public:
    explicit Rehearsal(Content& content) : mContent(content) {
        for (const NpcRow& person : content.tables.TB_npc)
            if (!person.sceneId.empty()) mActors["npc" + person.npcId] = person.npcId;
    }

    void go(int first) {
        std::set<int> seen;
        for (mStep = mContent.tables.TB_plot.find(first);
             mStep && seen.insert(mStep->plotId).second;
             mStep = mContent.tables.TB_plot.find(mStep->nextId)) {
            take(*mStep);
            passSeconds(mStep->delay);
        }
        while (!mWords.empty()) endWords(mWords.begin()->first);
    }

private:
    void take(const PlotRow& step) {
        // What takes no time happens during the last line.
        if (step.delay > 0) endWords("");
        // Lines for another action than the step's own are not looked at.
        const auto does = [&](std::string_view action, const auto& line) {
            return step.action == action && line;
        };
        if (does("addEntity", step.addEntity))
            mActors["npc" + step.addEntity->id] = step.addEntity->npc;
        if (does("playEffects", step.playEffects)) {
            const std::string entity = "EFFECTPlOT" + step.playEffects->id;
            mActors[entity] = step.playEffects->npc;
            expectMovement(entity, step.playEffects->movement);
        }
        if (does("moveEntity", step.moveEntity)) {
            const PlotMove& move = *step.moveEntity;
            expectMovement(move.entity, move.movement);
            mRuns.erase(move.entity);
            // Whoever has left the map may run on.
            constexpr double Gone = -100;
            if (move.movement == "run" && move.x > Gone)
                mRuns[move.entity] = {&step, mNow + step.duration};
        }
        if (does("playAction", step.playAction)) {
            expectMovement(step.playAction->entity, step.playAction->movement);
            mRuns.erase(step.playAction->entity);
        }
        if (does("bublle", step.bublle) && expectActor(step.bublle->entity))
            beginWords(step.bublle->entity, step.bublle->text);
        if (does("talkLeft", step.talkLeft)) beginWords("", step.talkLeft->line);
        if (does("talkRight", step.talkRight)) beginWords("", step.talkRight->line);
        if (step.action == "aside") beginWords("", step.aside);
        if (does("interlude", step.interlude)) beginWords("interlude", step.interlude->text);
        if (does("setTimeScale", step.setTimeScale)) mPace = *step.setTimeScale;
        if (does("bindView", step.bindView)) expectActor(step.bindView->entity);
        if (does("addIconOnEntity", step.addIconOnEntity))
            expectActor(step.addIconOnEntity->entity);
        if (step.action == "removeEntity" && expectActor(step.removeEntity)) {
            endWords(step.removeEntity);
            mActors.erase(step.removeEntity);
            mRuns.erase(step.removeEntity);
        }
        if (does("whiteFlash", step.whiteFlash)) mColour = step.whiteFlash->opacity;
        if (step.action == "talkLeft" || step.action == "talkRight" || step.action == "aside") {
            constexpr int Half = 127;
            expect(mColour <= Half, "action", "words that can be read",
                   "a flash still covers them");
        }
    }

    void passSeconds(double seconds) {
        constexpr double Moment = 0.3;
        mNow += seconds;
        mSeen += seconds / mPace;
        std::erase_if(mRuns, [&](const auto& run) {
            const auto& [step, end] = run.second;
            const bool isOnTheSpot = mNow > end + Moment;
            mContent.expect(!isOnTheSpot, *step, "moveEntity",
                            "somebody who is stopped when he arrives",
                            run.first + " runs on the spot");
            return isOnTheSpot;
        });
    }

    /// A line stands at "", a bubble at whoever says it.
    void beginWords(const std::string& place, const std::string& text) {
        endWords(place);
        constexpr double BytesASecond = 20;  // A Chinese character has three.
        mWords[place] = {mStep, mSeen, static_cast<double>(text.size()) / BytesASecond};
    }

    void endWords(const std::string& place) {
        const auto words = mWords.find(place);
        if (words == mWords.end()) return;
        const auto& [step, begin, needed] = words->second;
        constexpr double Rounding = 0.001;
        mContent.expect(mSeen - begin > needed - Rounding, *step, "delay",
                        engine::numberText(needed) + " seconds to read this in",
                        "it is gone after " + engine::numberText(mSeen - begin));
        mWords.erase(words);
    }

    bool expectActor(const std::string& entity) {
        expect(mActors.contains(entity), "action", "actors who are on the scene",
               entity + " is not");
        return mActors.contains(entity);
    }

    /// The hero has to be able to in every profession.
    void expectMovement(const std::string& entity, const std::string& movement) {
        if (!expectActor(entity)) return;
        std::vector<std::string> people = {mActors[entity]};
        if (people[0] == "-1") {
            people.clear();
            for (const CreateRoleRow* hero : mContent.tables.TB_createRole.byId()) {
                people.push_back(std::to_string(hero->id));
            }
        }
        for (const std::string& id : people) {
            const ArmatureRow* figure = figureOf(id);
            expect(figure == nullptr || mContent.movement(figure->armature, movement) != nullptr,
                   "action", "a movement of " + entity, "it has no " + movement);
        }
    }

    const ArmatureRow* figureOf(const std::string& npcId) const {
        const NpcRow* npc = mContent.tables.TB_npc.find(npcId);
        return npc ? mContent.tables.TB_armature.find(npc->armature) : nullptr;
    }

    void expect(bool holds, const char* field, const std::string& right, const std::string& wrong) {
        mContent.expect(holds, *mStep, field, right, wrong);
    }

    Content& mContent;
    const PlotRow* mStep = nullptr;
    /// Entity id to row of TB_npc.
    std::map<std::string, std::string> mActors;
    double mNow = 0;
    /// For the player, who also reads while the scene runs more slowly.
    double mSeen = 0;
    double mPace = 1;
    /// Who runs, since which step and until when.
    std::map<std::string, std::pair<const PlotRow*, double>> mRuns;
    struct Words {
        const PlotRow* step;
        double begin;
        double needed;
    };
    /// What is to be read, by its place.
    std::map<std::string, Words> mWords;
    /// How opaque the colour over everything is.
    int mColour = 0;
};

/// Each step says what happens in a line of that name, unless only time passes.
void checkAction(Content& content, const PlotRow& step) {
    const std::vector<std::string_view> pauses = {"", "playMusic", "playsreenEffects",
                                                  "setSreenEffects", "sceneScale"};
    if (std::ranges::count(pauses, step.action) > 0) return;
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
    content.expect(!isKnown || content.isWritten(&step, line), step, "action",
                   "a line " + line + " below it", "there is none");
}

/// No step comes back to itself, and something leads to each; `named` are those that scenes begin.
void checkPlotSteps(Content& content, std::set<int> named) {
    const auto& steps = content.tables.TB_plot;
    for (const PlotRow& step : steps) named.insert(step.nextId);
    for (const PlotRow& step : steps) {
        checkAction(content, step);
        content.expect(named.contains(step.plotId), step, "",
                       "a scene of TB_triggerPlot or a step that leads to it", "there is none");
        // Steps can only go round if one of them leads to itself or to a lower number.
        std::set<int> seen;
        const PlotRow* later = step.nextId <= step.plotId ? &step : nullptr;
        while (later != nullptr && seen.insert(later->plotId).second)
            later = steps.find(later->nextId);
        content.expect(later == nullptr, step, "nextId", "steps that come to an end",
                       "they go round for ever");
    }
}

}  // namespace

void checkCutScenes(Content& content) {
    const std::size_t mistakes = content.mistakes().size();
    std::set<int> begun;
    for (const TriggerPlotRow& row : content.tables.TB_triggerPlot) {
        const std::pair<const char*, const std::map<std::string, int>*> plots[] = {
            {"beginPlot", &row.beginPlot},
            {"processPlot", &row.processPlot},
            {"endPlot", &row.endPlot}};
        for (const auto& [field, steps] : plots) {
            for (const auto& [profession, first] : *steps) {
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

}  // namespace game
