/*
 * Decides whether a scene's cut-scene is due, notes it in the storage and plays the due ones one
 * after another. hasOpenPlot puts a play into the queue, and plotPlay hides the entities, holds
 * the AI, borrows missing figures and then opens the window. endPlay takes the play off, calls its
 * onEnd and starts the next or gives the hero back. What is cut short can be noted as broken off,
 * so that it may come again.
 */
#include "src/world/story/PlotMgr.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/file/Storage.h"
#include "src/base/NotifyMgr.h"
#include "src/base/Screens.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/role/DTRole.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/resources/SwitchSceneDataMgr.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/scene/SceneScreens.h"

namespace game {

using namespace engine;

namespace {

/// With the profession added, the row of TB_npc that has the hero's portrait.
constexpr int HeroPortraits = 11000500;
constexpr const char* Hero = "-1";
// Together with BrokenOff and the 1 that takeTurn writes, these are the notes in the storage. This
// one is never written; it stands for a missing entry.
constexpr int NotPlayed = -1;
constexpr int BrokenOff = 0;

std::optional<int> firstRowOf(int sceneId, const std::string& kind) {
    const TriggerPlotRow* row = the<Tables>().TB_triggerPlot.find(sceneId);
    if (row == nullptr) return std::nullopt;
    const auto& plots = kind == Plots::BEGIN     ? row->beginPlot
                        : kind == Plots::PROCESS ? row->processPlot
                                                 : row->endPlot;
    // A plot for the hero's own profession comes before the one for "GE", which serves the others.
    auto found = plots.find(std::to_string(the<DTRole>().profession));
    if (found == plots.end()) found = plots.find("GE");
    return found == plots.end() ? std::nullopt : std::optional(found->second);
}

/// A dungeon is behind the role once it is passed, a town once one of its dungeons is.
bool isSceneBehind(int sceneId) {
    // Asks the passed levels, not the scene: one passed level that contains it, or that belongs to
    // it as a town, is enough. Levels that start in a new player's scene don't count for their
    // town.
    return std::ranges::any_of(the<CacheFuben>().getPassedFubenIdTable(), [sceneId](int id) {
        const GamelevelRow* level = the<Tables>().TB_gamelevel.find(id);
        if (level == nullptr || level->levelID.empty()) return false;
        return std::ranges::count(level->levelID, sceneId) > 0 ||
               (level->belongCityId == sceneId && !SceneMgr::isNewPlayerScene(level->levelID[0]));
    });
}

const ArmatureRow* figureOfNpc(const std::string& npcId) {
    const NpcRow* npc = the<Tables>().TB_npc.find(npcId);
    return npc ? the<Tables>().TB_armature.find(npc->armature) : nullptr;
}

/// Actors and effects, by their rows of TB_npc.
std::vector<std::string> castOf(int plotId) {
    const auto& rows = the<Tables>().TB_plot;
    const std::string hero = std::to_string(the<DTRole>().profession);
    std::vector<std::string> cast;
    std::set<int> seen;
    // The chain ends at a row that is missing or has been seen, so rows that point back in a
    // circle don't loop forever.
    for (const PlotRow* row = rows.find(plotId); row && seen.insert(row->plotId).second;
         row = rows.find(row->nextId)) {
        // The rows write the hero as "-1", which is no key of TB_npc; his profession's number is.
        if (row->addEntity)
            cast.push_back(row->addEntity->npc == Hero ? hero : row->addEntity->npc);
        if (row->playEffects) cast.push_back(row->playEffects->npc);
    }
    return cast;
}

/// Of those that the scene has not loaded anyway.
std::vector<std::string> figuresOf(int plotId) {
    std::vector<std::string> figures;
    for (const std::string& npc : castOf(plotId)) {
        const ArmatureRow* figure = figureOfNpc(npc);
        if (figure != nullptr && !the<SwitchSceneDataMgr>().isLoaded(figure->id)) {
            figures.push_back(figure->id);
        }
    }
    return figures;
}

std::string keyOf(int sceneId, const std::string& kind, int plotId) {
    // The player's id keeps roles on one device apart. Player 12, scene 3001 and plot 45 give
    // "123001", the kind and "45". Another order would lose sight of all notes made so far.
    return std::to_string(the<DTRole>().mPlayerID) + std::to_string(sceneId) + kind +
           std::to_string(plotId);
}

bool isDue(int sceneId, const std::string& kind, int plotId, bool isBehind) {
    const auto noted = the<Storage>().whole(keyOf(sceneId, kind, plotId), NotPlayed);
    // The last words of a dungeon come after its victory, when he has passed it.
    if (noted == BrokenOff && kind == Plots::END) return true;
    // Any other note, such as the 1 of takeTurn, means that it has been played. Only plots that
    // don't repeat get that note.
    if (noted != BrokenOff && noted != NotPlayed) return false;
    const PlotRow* first = the<Tables>().TB_plot.find(plotId);
    // A repeated plot is due even in a scene that the role has behind him; any other only in a new
    // one.
    return first == nullptr || first->isRepeat || !isBehind;
}

}  // namespace

void PlotMgr::registerMsg() {
    // Together with the line below this lets the method be called again: no old play is left and
    // no message is heard twice.
    dropPlots();
    the<NotifyMgr>().unregWithObj(this);
    the<NotifyMgr>().reg(CacheFuben::PASSED, callback<&PlotMgr::onLevelsPassed>(this));
}

// A server may tell only in town that he has long been here, on another device.
void PlotMgr::onLevelsPassed() {
    // Only an opening that is running is ended, and only when the scene was taken for new at its
    // start and now turns out not to be.
    if (mPlays.empty() || mPlays.front().plotType != BEGIN || mIsSceneBehind ||
        !isSceneBehind(the<SceneMgr>().getSceneId())) {
        return;
    }
    Screens& screens = the<Screens>();
    // While its figures are still being read there is no window to close, and the play has to be
    // ended directly.
    screens.getUIByType("Plot") ? screens.closeIfOpen("Plot") : endPlay();
}

bool PlotMgr::hasOpenPlot(int sceneId, const std::string& kind, std::function<void()> onEnd) {
    // Taken at the opening and kept for the later kinds, so that passing the dungeon during this
    // visit doesn't silence its closing plot.
    if (kind == BEGIN) mIsSceneBehind = isSceneBehind(sceneId);
    const std::optional<int> plotId = firstRowOf(sceneId, kind);
    // takeTurn has to be asked last, as it writes the note that the plot has been played.
    if (!isEnabled || !plotId || !takeTurn(sceneId, kind, *plotId)) return false;
    mPlays.push_back({*plotId, kind, std::move(onEnd), keyOf(sceneId, kind, *plotId)});
    // Others wait in the queue, and endPlay starts them.
    if (mPlays.size() == 1) plotPlay();
    return true;
}

std::vector<std::string> PlotMgr::openingCastOf(int sceneId) const {
    const std::optional<int> plotId = firstRowOf(sceneId, BEGIN);
    // Uses isDue and not takeTurn: asking for the cast beforehand must not use the plot up.
    const bool isExpected =
        isEnabled && plotId && isDue(sceneId, BEGIN, *plotId, isSceneBehind(sceneId));
    return isExpected ? castOf(*plotId) : std::vector<std::string>();
}

bool PlotMgr::takeTurn(int sceneId, const std::string& kind, int plotId) const {
    if (!isDue(sceneId, kind, plotId, mIsSceneBehind)) return false;
    const PlotRow* first = the<Tables>().TB_plot.find(plotId);
    if (first == nullptr || first->isRepeat) return true;
    // Noted at the start, not at the end. breakOffPlots sets it back to 0 when the play is cut
    // short.
    the<Storage>().set(keyOf(sceneId, kind, plotId), 1);
    the<Storage>().flush();
    return true;
}

void PlotMgr::plotPlay() {
    ++mPlayNumber;
    if (auto* hud = follower<SceneHud>()) hud->releaseStick();
    if (MapScene* map = the<SceneMgr>().getMap()) map->slowMotion().stop();
    showAllEntities(false);
    const int plotId = mPlays.front().plotId;
    // The plot's number is copied, since the queue may have changed by the time the figures are
    // there.
    mFigures.emplace().borrow(figuresOf(plotId), [plotId] {
        the<SceneMgr>().plotStartPlayCallback();
        // The question whether to leave would lie over it.
        the<Screens>().closeConfirm();
        the<Screens>().openByType("Plot", plotId);
    });
}

void PlotMgr::endPlay() {
    if (mPlays.empty()) return;
    ++mPlayNumber;
    // Moved out and taken off first, so that onEnd already finds the queue without this play.
    const Play play = std::move(mPlays.front());
    mPlays.pop_front();
    mFigures.reset();
    if (play.onEnd) play.onEnd();
    // After a closing plot the entities stay hidden and the AI stays held.
    if (play.plotType != END) showAllEntities(true);
    the<SceneMgr>().plotEndPlayCallback(play.plotType);
    // The hero is handed back only after the last play, not between two of them.
    if (isPlayState()) return plotPlay();
    if (auto* hud = follower<SceneHud>()) hud->handOverHero();
    the<OpenIconMgr>().checkIfOpenIconNow();
}

void PlotMgr::dropPlots() {
    // Calls no onEnd and shows no entities again; it only lets go of the queue, the hold on the AI
    // and the figures.
    ++mPlayNumber;
    mPlays.clear();
    mQuiet.reset();
    mFigures.reset();
}

void PlotMgr::breakOffPlots() {
    // Covers the waiting plays as well, whose notes were written when they joined the queue. It
    // has to happen before dropPlots empties it.
    for (const Play& play : mPlays) the<Storage>().set(play.key, BrokenOff);
    the<Storage>().flush();
    dropPlots();
}

void PlotMgr::showAllEntities(bool areShown) {
    if (MapScene* map = the<SceneMgr>().getMap()) {
        for (Element* element : map->stage().getElements()) element->setAllVisible(areShown);
    }
    // The hold lasts as long as mQuiet keeps what hold() returned.
    mQuiet = areShown ? nullptr : the<AiMgr>().hold();
}

std::string PlotMgr::getHalfIconPath(const std::string& npcId) {
    // Profession 3 would give row 11000503. Anybody else is looked up by his own id, and without a
    // picture the path is empty.
    const ArmatureRow* figure = figureOfNpc(
        npcId == Hero ? std::to_string(HeroPortraits + the<DTRole>().profession) : npcId);
    if (figure == nullptr || figure->halfBody.empty()) return {};
    return "res/icon/halfbody/" + figure->halfBody;
}

}  // namespace game
