#include "practice/copies/Story.h"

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
// For so long a client shows a sweep, so much longer for each round, and for each thing that it
// brings. Whoever sweeps again at once or leaves shall have heard of the last one.
constexpr double SecondsASweep = 0.3;
constexpr double SecondsARound = 0.85;
constexpr double SecondsAThing = 0.15;

int starsOn(Role& role, int level) {
    return whole(role.kept("copies")[level][2]);
}

Pay storyPayOf(const game::GamelevelRow& level) {
    Pay pay = payOf(level);
    pay.always.money = MoneyALevel * level.needRoleLevel;
    return pay;
}

void noteClearing(Role& role, int level) {
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::clear, .subject = level});
    noteGoal(role, Goal::StoryCleared);
}

/// A level of the story. In a hero's first fight no clock runs and getting up is free, but it is
/// won only once.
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

    int objectionTo(Role& role) const override {
        const Value passed = role.kept("copies");
        if (isFirstFight(mLevel) && passed.has(mLevel.fubenID)) return msgno::SCENE_CLOSED;
        const bool isOpen = mLevel.precondition == 0 || passed.has(mLevel.precondition);
        return isOpen ? msgno::SUCCESS : msgno::SCENE_NOT_PASSED;
    }

    void onWon(Role& role) override {
        passLevel(role, mLevel.fubenID, passageOf(role));
        if (mLevel.clearBackPosition != engine::Point()) {
            Town::setHome(role, mLevel.clearBackCity, mLevel.clearBackPosition);
        }
    }

    const game::GamelevelRow& mLevel;
};

void enterLevel(Role& role, const Request& request) {
    Server& server = role.server();
    if (const auto* level = server.tables().TB_gamelevel.find(whole(request.payload["id"]))) {
        std::make_shared<StoryFight>(server, *level)->enter(role, request, 0);
    } else {
        request.reply(msgno::SCENE_CLOSED);
    }
}

/// What the level pays and what its monsters drop, as if all had been fought.
Prize sweepOnce(Role& role, const game::GamelevelRow& level) {
    const game::Tables& tables = role.tables();
    Prize prize = storyPayOf(level).always;
    for (const int map : level.levelID) {
        for (const Field::Wave& wave : Field::wavesOf(tables, map)) {
            for (const game::PlacedMonster& place : wave) {
                const game::MonsterRow* monster = tables.TB_monster.find(place.id);
                if (monster == nullptr || monster->camp != game::MonsterRow::CampIs::enemy)
                    continue;
                prize += drawLoot(role, *monster).prize;
                noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::kill, .subject = place.id});
            }
        }
    }
    award(role, prize, true);
    noteClearing(role, level.fubenID);
    return prize;
}

int sweepRefusalOf(Role& role, const game::GamelevelRow* level, int runs) {
    if (level == nullptr || isFirstFight(*level)) return msgno::SCENE_CLOSED;
    if (runs < 1 || runs > MostSweeps) return msgno::FAILED;
    if (starsOn(role, level->fubenID) < MostStars) return msgno::SCENE_NOT_STARS;
    return owns(role, "energy", level->energy) ? msgno::SUCCESS : msgno::SCENE_NOT_ENERGY;
}

void sweepLevel(Role& role, const Request& request) {
    const auto* level = role.tables().TB_gamelevel.find(whole(request.payload["chapter_id"]));
    int runs = whole(request.payload["num"]);
    const int refusal = sweepRefusalOf(role, level, runs);
    request.reply(refusal);
    if (refusal != msgno::SUCCESS) return;
    // As often as he has the stamina for.
    while (!pay(role, "energy", runs * level->energy)) --runs;
    Value results = Value::list({});
    role.where.readsUntil = role.server().seconds() + SecondsASweep + runs * SecondsARound;
    for (int run = 0; run < runs; ++run) {
        const Prize prize = sweepOnce(role, *level);
        role.where.readsUntil += SecondsAThing * std::ssize(prize.items);
        results.append(Value::table({{"goodsTable", listOf(prize.items)},
                                     {"exp", prize.exp},
                                     {"money", prize.money},
                                     {"sp", prize.SP}}));
    }
    role.push(protocolno::COMMON_SCENE_MOPUP_RESULT, results);
}

}  // namespace

void passLevel(Role& role, int levelId, const Passage& passage) {
    const game::GamelevelRow* level = role.tables().TB_gamelevel.find(levelId);
    if (level == nullptr) return;
    const int stars = settle(role, passage, storyPayOf(*level), starsOn(role, levelId));
    if (!role.kept("copies").has(levelId)) writeSection(role, levelId);
    const Value record = Value::list({1, stars});
    role.keep("copies", role.kept("copies").set(levelId, record));
    role.push(protocolno::SCENE_STATISTICS_UPDATE,
              Value::table({{"scene_type_one", Value::table({{levelId, record}})}}));
    noteClearing(role, levelId);
}

bool isFirstFight(const game::GamelevelRow& level) {
    return level.belongChapterId == FirstFightsChapter;
}

bool enterFirstFight(Role& role) {
    const int profession = role.profession();
    const auto* level = role.tables().TB_gamelevel.find(FirstFights + profession);
    if (level == nullptr) return false;
    const auto fight = std::make_shared<StoryFight>(role.server(), *level);
    if (fight->refusalOf(role) != msgno::SUCCESS) return false;
    fight->admit(role);
    return true;
}

void addStory(Features& features) {
    features.inGame(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, enterLevel);
    features.inGame(protocolno::COMMON_SCENE_MOPUP, sweepLevel);
}

}  // namespace practice
