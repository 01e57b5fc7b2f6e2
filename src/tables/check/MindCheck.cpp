/*
 * Checks whether the row of a monster fits the mind it names. mindMistakes turns aiClass into an
 * AiClass and hands it to a MindCheck, which picks the checks for that mind and gathers all their
 * mistakes as text instead of stopping at the first. The checks build on each other: `guard`
 * covers the alert settings, `roamer` adds moving and attacking, and some minds also ask for a
 * skill of a certain behaviour.
 */
#include "src/tables/check/MindCheck.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "src/tables/Tables.h"

namespace game {

namespace {

class MindCheck {
public:
    MindCheck(const MonsterRow& row, const Tables& tables) : mRow(row), mTables(tables) {}

    // Moves the gathered mistakes out at the end, so a MindCheck is good for one call.
    std::vector<std::string> mistakesAs(AiClass kind) {
        for (const std::string& id : mRow.skillIds) {
            expect(mTables.TB_skilldata.find(id) != nullptr, "there is no skill " + id);
        }
        switch (kind) {
            case AiClass::AiMonsterCommon: roamer(); break;
            case AiClass::AiCure:
                roamer();
                expect(hasSkill(Behaviour::cure),
                       "AiCure needs a skill whose skillBehaveType is cure");
                break;
            case AiClass::AiSpreadFairy:
                roamer();
                expect(hasSkill(Behaviour::position),
                       "AiSpreadFairy needs a skill whose skillBehaveType is position");
                break;
            case AiClass::AiStand:
                guard();
                expect(mRow.alertType != Alert::patrol, "AiStand cannot patrol");
                chances({mRow.wanderStayChance}, "wanderStayChance");
                break;
            case AiClass::AiTouch: guard(); break;
            case AiClass::AiCoffin: coffin(); break;
        }
        return std::move(mMistakes);
    }

private:
    using Alert = MonsterRow::AlertTypeIs;
    using Behaviour = SkilldataRow::SkillBehaveTypeIs;

    void expect(bool holds, const std::string& mistake) {
        if (!holds) mMistakes.push_back(mistake);
    }

    bool hasSkill(int behaviour) const {
        return std::ranges::any_of(mRow.skillIds, [&](const std::string& id) {
            // An unknown id is passed over here, as mistakesAs has told of it already.
            const SkilldataRow* skill = mTables.TB_skilldata.find(id);
            return skill != nullptr && skill->skillBehaveType == behaviour;
        });
    }

    void chances(const std::vector<double>& weights, const std::string& names) {
        // Fractions such as 0.1 are not exact in binary, so a sum meant to be 1 can come out a
        // little above it. 0.7 and 0.4 still fail with 1.1; an empty list sums to 0 and passes.
        constexpr double rounding = 1e-9;
        expect(std::ranges::all_of(weights, [](double weight) { return weight >= 0; }) &&
                   std::reduce(weights.begin(), weights.end()) <= 1 + rounding,
               names + " has to be between 0 and 1");
    }

    void seconds(const Range& range, const std::string& name) {
        expect(range.min >= 0 && range.max >= 0, name + " cannot be below 0");
    }

    void guard() {
        // Relies on sleep being the lowest of the alert types and patrol the highest.
        expect(mRow.alertType >= Alert::sleep && mRow.alertType <= Alert::patrol,
               "alertType is neither sleep, stand nor patrol");
        expect(mRow.alertTime >= 0 && mRow.patrolInterval >= 0,
               "alertTime and patrolInterval cannot be below 0");
    }

    void roamer() {
        guard();
        chances({mRow.wanderStayChance, mRow.closePlayerChance},
                "wanderStayChance + closePlayerChance");
        chances(mRow.fleeChance, "the sum of fleeChance");
        chances({mRow.attackChance}, "attackChance");
        chances({mRow.stayChanceAfterAttack, mRow.fleeChanceAfterAttack},
                "stayChanceAfterAttack + fleeChanceAfterAttack");
        seconds(mRow.wanderStayTime, "wanderStayTime");
        seconds(mRow.hitStayTime, "hitStayTime");
        expect(mRow.attackDistance.kind == AttackDistance::KindIs::beside ||
                   mRow.attackDistance.kind == AttackDistance::KindIs::aboveOrBelow,
               "attackDistance is neither beside nor aboveOrBelow");
    }

    void coffin() {
        // alwaysCallMoster may be absent, so that is tested before its interval is read.
        expect(mRow.alwaysCallMoster && mRow.alwaysCallMoster->interval >= 0,
               "AiCoffin needs alwaysCallMoster, with an interval of 0 or more");
        // Only the first skill counts. An empty list and an unknown id both give null and fail
        // below.
        const SkilldataRow* first =
            mRow.skillIds.empty() ? nullptr : mTables.TB_skilldata.find(mRow.skillIds.front());
        expect(first != nullptr && first->skillBehaveType != Behaviour::position,
               "AiCoffin needs a first skill, and one that leaves it where it is");
    }

    const MonsterRow& mRow;
    const Tables& mTables;
    std::vector<std::string> mMistakes;
};

}  // namespace

std::optional<AiClass> aiClassNamed(std::string_view name) {
    // A new mind needs a line here, with the size raised, and a case in mistakesAs. Names have to
    // match exactly, capitals included.
    constexpr std::array<std::pair<std::string_view, AiClass>, 6> classes = {{
        {"AiMonsterCommon", AiClass::AiMonsterCommon},
        {"AiCure", AiClass::AiCure},
        {"AiSpreadFairy", AiClass::AiSpreadFairy},
        {"AiStand", AiClass::AiStand},
        {"AiTouch", AiClass::AiTouch},
        {"AiCoffin", AiClass::AiCoffin},
    }};
    for (const auto& [known, kind] : classes) {
        if (known == name) return kind;
    }
    return std::nullopt;
}

std::vector<std::string> mindMistakes(const MonsterRow& row, const Tables& tables) {
    const std::optional<AiClass> kind = aiClassNamed(row.aiClass);
    // Without a known mind there is no telling which checks apply, so this one mistake is all that
    // comes back.
    if (!kind) return {"there is no aiClass " + row.aiClass};
    return MindCheck(row, tables).mistakesAs(*kind);
}

}  // namespace game
