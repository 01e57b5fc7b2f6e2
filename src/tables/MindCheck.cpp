/*
 * Judges whether a monster's row holds what the mind named by its `aiClass` needs, and lists what
 * doesn't fit. `mindMistakes` turns the name into an AiClass and hands the row to a short-lived
 * MindCheck, whose `mistakesAs` runs the rules for that kind. The rules go through `expect`, which
 * adds a Mistake and carries on, so one call can report several things about a row. An empty
 * result means that nothing was found.
 */
#include "src/tables/MindCheck.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "src/tables/Tables.h"

namespace game {

namespace {

// Both the lookup and the list of names in the message of `mindMistakes` run over this table, in
// this order. A new AiClass needs an entry here and a case in `mistakesAs`.
constexpr std::array<std::pair<std::string_view, AiClass>, 6> Classes = {{
    {"AiMonsterCommon", AiClass::AiMonsterCommon},
    {"AiCure", AiClass::AiCure},
    {"AiSpreadFairy", AiClass::AiSpreadFairy},
    {"AiStand", AiClass::AiStand},
    {"AiTouch", AiClass::AiTouch},
    {"AiCoffin", AiClass::AiCoffin},
}};

// Keeps references to the row and the tables, so both have to outlive it. It serves for one call
// of `mistakesAs`, which gives its list away.
class MindCheck {
public:
    MindCheck(const MonsterRow& row, const Tables& tables) : mRow(row), mTables(tables) {}

    std::vector<Mistake> mistakesAs(AiClass kind) {
        for (const std::string& id : mRow.skillIds) {
            // An empty id passes as no skill. This is asked for whatever the kind.
            expect(id.empty() || mTables.TB_skilldata.has(id), "skillIds", "rows of TB_skilldata",
                   "there is no " + id);
        }
        switch (kind) {
            // A healer without a cure flees.
            case AiClass::AiMonsterCommon:
            case AiClass::AiCure: roamer(); break;
            case AiClass::AiSpreadFairy:
                roamer();
                expectTeleport();
                break;
            case AiClass::AiStand:
                guard();
                // The range in `guard` includes patrol, which this kind has to turn down by
                // itself.
                expect(mRow.alertType != Alert::patrol, "alertType",
                       "sleep or stand, as AiStand does", "it is patrol");
                chances({mRow.wanderStayChance}, "wanderStayChance", "");
                break;
            case AiClass::AiTouch: guard(); break;
            case AiClass::AiCoffin: coffin(); break;
        }
        return std::move(mMistakes);
    }

private:
    using Alert = MonsterRow::AlertTypeIs;
    using Behaviour = SkilldataRow::SkillBehaveTypeIs;

    void expect(bool holds, const std::string& field, const std::string& right,
                const std::string& wrong) {
        if (!holds) mMistakes.push_back({field, right, wrong});
    }

    // An id whose row is missing is passed over here, since the loop in `mistakesAs` has reported
    // it already.
    void expectTeleport() {
        const bool hasOne = std::ranges::any_of(mRow.skillIds, [&](const std::string& id) {
            const SkilldataRow* skill = mTables.TB_skilldata.find(id);
            return skill != nullptr && skill->skillBehaveType == Behaviour::position;
        });
        expect(hasOne, "skillIds", "a skill whose skillBehaveType is position, for AiSpreadFairy",
               "there is none");
    }

    /// Of things that exclude each other; `others` names those that stand in other fields.
    void chances(const std::vector<double>& weights, const std::string& field,
                 const std::string& others) {
        // Sums of decimal fractions may come out a hair above 1, which must not count as a
        // mistake.
        constexpr double rounding = 1e-9;
        const double sum = std::reduce(weights.begin(), weights.end());
        // The signs are tested one by one because 1.5 and -0.5 would also add up to 1. With 0.7
        // and 0.4 the sum is 1.1 and a mistake is noted; an empty list makes 0, which passes.
        expect(std::ranges::all_of(weights, [](double weight) { return weight >= 0; }) &&
                   sum <= 1 + rounding,
               field, "chances from 0 to 1" + (others.empty() ? "" : ", together with " + others),
               "they make " + engine::numberText(sum));
    }

    void seconds(const Range& range, const std::string& field) {
        expect(range.min >= 0 && range.max >= 0, field, "times of 0 or more", "one is below");
    }

    void guard() {
        // Compares with the ends of the range, so it depends on sleep being the lowest value and
        // patrol the highest.
        expect(mRow.alertType >= Alert::sleep && mRow.alertType <= Alert::patrol, "alertType",
               "sleep, stand or patrol", "it is " + std::to_string(mRow.alertType));
        expect(mRow.alertTime >= 0, "alertTime", "0 or more", "it is below");
        expect(mRow.patrolInterval >= 0, "patrolInterval", "0 or more", "it is below");
    }

    void roamer() {
        guard();
        chances({mRow.wanderStayChance, mRow.closePlayerChance}, "closePlayerChance",
                "wanderStayChance");
        chances(mRow.fleeChance, "fleeChance", "");
        chances({mRow.attackChance}, "attackChance", "");
        chances({mRow.stayChanceAfterAttack, mRow.fleeChanceAfterAttack}, "fleeChanceAfterAttack",
                "stayChanceAfterAttack");
        seconds(mRow.wanderStayTime, "wanderStayTime");
        seconds(mRow.hitStayTime, "hitStayTime");
        expect(mRow.attackDistance.kind == AttackDistance::KindIs::beside ||
                   mRow.attackDistance.kind == AttackDistance::KindIs::aboveOrBelow,
               "attackDistance", "beside or aboveOrBelow",
               "it is " + std::to_string(mRow.attackDistance.kind));
    }

    void coffin() {
        expect(mRow.alwaysCallMoster && mRow.alwaysCallMoster->interval >= 0, "alwaysCallMoster",
               "monsters at an interval of 0 or more, for AiCoffin", "there are none");
        // An empty list and an id without a row both end as a null pointer, and so as the same
        // mistake.
        const SkilldataRow* first =
            mRow.skillIds.empty() ? nullptr : mTables.TB_skilldata.find(mRow.skillIds.front());
        expect(first != nullptr && first->skillBehaveType != Behaviour::position, "skillIds",
               "a first skill that leaves it where it is, for AiCoffin", "there is none");
    }

    const MonsterRow& mRow;
    const Tables& mTables;
    std::vector<Mistake> mMistakes;
};

}  // namespace

std::optional<AiClass> aiClassNamed(std::string_view name) {
    for (const auto& [known, kind] : Classes) {
        if (known == name) return kind;
    }
    return std::nullopt;
}

std::vector<Mistake> mindMistakes(const MonsterRow& row, const Tables& tables) {
    const std::optional<AiClass> kind = aiClassNamed(row.aiClass);
    // Which rules apply depends on the kind, so an unknown name ends the check with this single
    // mistake.
    if (!kind) {
        std::string known;
        for (const auto& [name, _] : Classes)
            known += (known.empty() ? "" : ", ") + std::string(name);
        return {{"aiClass", "one of: " + known, "there is no " + row.aiClass}};
    }
    return MindCheck(row, tables).mistakesAs(*kind);
}

}  // namespace game
