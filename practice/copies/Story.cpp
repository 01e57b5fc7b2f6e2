#include "practice/copies/Copies.h"
#include "practice/fight/Fight.h"
#include "practice/fight/Loot.h"
#include "practice/growth/Pen.h"
#include "practice/quests/Goals.h"
#include "practice/quests/Quests.h"
#include "practice/role/Purse.h"
#include "practice/scenes/Town.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// The first fight of a hero is the level this far behind it as the number of his profession.
constexpr int FirstFights = 18110000;
constexpr int FirstFightsChapter = 18100000;
constexpr int StorySeconds = 900;
/// What a level pays beside what falls, for each level that it asks of the role.
constexpr int MoneyALevel = 100;
constexpr int MostSweeps = 5;

int starsOn(Session& session, int level) {
    return whole(session.kept("copies")[level][2]);
}

Pay storyPayOf(const game::GamelevelRow& level) {
    Pay pay = payOf(level);
    pay.always.money = MoneyALevel * level.needRoleLevel;
    return pay;
}

void noteClearing(Session& session, int level) {
    noteDeed(session, {.kind = game::QuestTarget::OrderTypeIs::clear, .subject = level});
    noteGoal(session, Goal::StoryCleared);
}

/// A level of the story. In a hero's first fight no clock runs and getting up is free, but it is
/// fought only once.
class StoryFight : public Fight {
public:
    StoryFight(Server& server, const game::GamelevelRow& level)
        : Fight(server, termsOf(level)), mLevel(level) {}

private:
    static Terms termsOf(const game::GamelevelRow& level) {
        if (isFirstFight(level)) return {.maps = level.levelID, .revivalPrice = 0};
        return {.maps = level.levelID,
                .level = level.needRoleLevel,
                .energy = level.energy,
                .seconds = StorySeconds};
    }

    int objectionTo(Session& session) const override {
        const Value passed = session.kept("copies");
        if (isFirstFight(mLevel) && passed.has(mLevel.fubenID)) return msgno::SCENE_CLOSED;
        const bool isOpen = mLevel.precondition == 0 || passed.has(mLevel.precondition);
        return isOpen ? msgno::SUCCESS : msgno::SCENE_NOT_PASSED;
    }

    void onWon(Session& session) override {
        passLevel(session, mLevel.fubenID, passageOf(session));
        if (mLevel.clearBackPosition != engine::Point()) {
            Town::setHome(session, mLevel.clearBackCity, mLevel.clearBackPosition);
        }
    }

    const game::GamelevelRow& mLevel;
};

void enterLevel(Session& session, const Request& request) {
    Server& server = session.server();
    if (const auto* level = server.tables().TB_gamelevel.find(whole(request.payload["id"]))) {
        std::make_shared<StoryFight>(server, *level)->enter(session, request);
    } else {
        session.reply(request, msgno::SCENE_CLOSED);
    }
}

/// What the level pays and what its monsters drop, as if all had been fought.
Prize sweepOnce(Session& session, const game::GamelevelRow& level) {
    const game::Tables& tables = session.tables();
    Prize prize = storyPayOf(level).always;
    for (const int map : level.levelID) {
        for (const Field::Wave& wave : Field::wavesOf(tables, map)) {
            for (const game::PlacedMonster& place : wave) {
                const game::MonsterRow* monster = tables.TB_monster.find(place.id);
                if (monster == nullptr || monster->camp != game::MonsterRow::CampIs::enemy)
                    continue;
                prize += drawLoot(session, *monster).prize;
                noteDeed(session,
                         {.kind = game::QuestTarget::OrderTypeIs::kill, .subject = place.id});
            }
        }
    }
    award(session, prize);
    noteClearing(session, level.fubenID);
    return prize;
}

int sweepRefusalOf(Session& session, const game::GamelevelRow* level, int runs) {
    if (level == nullptr || isFirstFight(*level)) return msgno::SCENE_CLOSED;
    if (runs < 1 || runs > MostSweeps) return msgno::FAILED;
    if (starsOn(session, level->fubenID) < MostStars) return msgno::SCENE_NOT_STARS;
    return owns(session, "energy", runs * level->energy) ? msgno::SUCCESS : msgno::SCENE_NOT_ENERGY;
}

void sweepLevel(Session& session, const Request& request) {
    const auto* level = session.tables().TB_gamelevel.find(whole(request.payload["chapter_id"]));
    const int runs = whole(request.payload["num"]);
    const int refusal = sweepRefusalOf(session, level, runs);
    session.reply(request, refusal);
    if (refusal != msgno::SUCCESS) return;
    pay(session, "energy", runs * level->energy);
    Value results = Value::list({});
    for (int run = 0; run < runs; ++run) {
        const Prize prize = sweepOnce(session, *level);
        results.append(Value::table({{"goodsTable", listOf(prize.items)},
                                     {"exp", prize.exp},
                                     {"money", prize.money},
                                     {"sp", prize.SP}}));
    }
    session.push(protocolno::COMMON_SCENE_MOPUP_RESULT, results);
}

}  // namespace

void passLevel(Session& session, int levelId, const Passage& passage) {
    const game::GamelevelRow* level = session.tables().TB_gamelevel.find(levelId);
    if (level == nullptr) return;
    const int stars = settle(session, passage, storyPayOf(*level), starsOn(session, levelId));
    if (!session.kept("copies").has(levelId)) writeSection(session, levelId);
    const Value record = Value::list({1, stars});
    session.keep("copies", session.kept("copies").set(levelId, record));
    session.push(protocolno::SCENE_STATISTICS_UPDATE,
                 Value::table({{"scene_type_one", Value::table({{levelId, record}})}}));
    noteClearing(session, levelId);
}

bool isFirstFight(const game::GamelevelRow& level) {
    return level.belongChapterId == FirstFightsChapter;
}

bool enterFirstFight(Session& session) {
    const int profession = session.profession();
    const auto* level = session.tables().TB_gamelevel.find(FirstFights + profession);
    if (level == nullptr) return false;
    const auto fight = std::make_shared<StoryFight>(session.server(), *level);
    if (fight->refusalOf(session) != msgno::SUCCESS) return false;
    fight->admit(session);
    return true;
}

void addStory(Features& features) {
    features.inGame(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, enterLevel);
    features.inGame(protocolno::COMMON_SCENE_MOPUP, sweepLevel);
}

}  // namespace practice
