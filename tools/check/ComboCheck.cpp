/*
 * Plays the keys of each hero's skills as the fight would and checks that they end in the skill
 * they are written for. Buttons holds what a hero has at hand and turns keys into blows, one after
 * another, with partsOf finding the last part of each. Skills without keys must be named by
 * another blow or be the hero's aiCommonSkillId. The same playing of keys is open to other checks
 * through blowOf.
 */
#include <algorithm>

#include "tools/check/Subjects.h"

namespace game {
namespace {

/// The buttons of a hero who has learned and seated all that his book has, or nothing of it.
class Buttons {
public:
    // Normal attacks are at hand in any case; skills of the book join them only if hasLearned is
    // set. The object keeps references to the tables and the figure and must not outlive them.
    Buttons(const Tables& tables, const CreateRoleRow& hero, const ArmatureRow& figure,
            bool hasLearned = true)
        : mTables(tables), mDefaults(figure.defaultSkill) {
        for (const auto* list : {&hero.normalattackA, &hero.normalattackB, &hero.normalattackC}) {
            mAtHand.insert(list->begin(), list->end());
        }
        if (!hasLearned) return;
        for (const SkillLevRow& row : tables.TB_skill_lev) {
            if (row.profession == hero.id && row.skill_type == SkillLevRow::Skill_typeIs::active) {
                mAtHand.insert(row.skillDataID);
            }
        }
    }

    /// The blow that each key starts. A key is taken for the last part of the blow before it; a plus
    /// may stand between them.
    std::vector<std::string> press(std::string_view keys) const {
        std::vector<std::string> blows;
        for (const char key : keys) {
            if (key == '+') continue;
            // A is button 0, B is 1. A character before A wraps around to a huge number, so the
            // one comparison below catches both ends.
            const auto button = static_cast<std::size_t>(key - 'A');
            // One bad key voids the whole row of keys; callers tell this by the empty result.
            if (button >= mDefaults.size()) return {};
            const auto before = partsOf(mTables, blows.empty() ? "" : blows.back());
            // The blow before goes on only if its last part has a skill for this button and the
            // hero has that skill. Otherwise the key starts anew with the default: in A+B, B gives
            // nextSkill[1] of the first blow's last part, or else mDefaults[1].
            const bool goesOn = !before.empty() && button < before.back()->nextSkill.size() &&
                                mAtHand.contains(before.back()->nextSkill[button]);
            blows.push_back(goesOn ? before.back()->nextSkill[button] : mDefaults[button]);
        }
        return blows;
    }

    /// Whether the skill is learned or a normal attack.
    bool has(const std::string& skill) const { return mAtHand.contains(skill); }

private:
    const Tables& mTables;
    const std::vector<std::string>& mDefaults;
    std::set<std::string> mAtHand;
};

std::string joined(const std::vector<std::string>& blows) {
    std::string text;
    for (const std::string& blow : blows) text += (text.empty() ? "" : ", ") + blow;
    return text;
}

void checkKeys(Content& content, const Buttons& buttons, const SkilldataRow& skill) {
    const std::vector<std::string> blows = buttons.press(skill.skillKey);
    if (blows.empty()) {
        return content.expect(false, skill, "skillKey", "keys out of A, B and C",
                              "it is " + skill.skillKey);
    }
    // Only the last blow has to be the skill; those before it are the way there.
    content.expect(blows.back() == skill.skillId, skill, "skillKey",
                   "keys that lead to it, by a nextSkill and a seat or a place among the normal "
                   "attacks",
                   buttons.has(skill.skillId) ? skill.skillKey + " leads to " + blows.back()
                                              : "no row of TB_skill_lev teaches it");
    // Compared only when the keys lead to the right skill, so that one wrong key doesn't bring two
    // complaints. An empty Section is allowed.
    content.expect(blows.back() != skill.skillId || skill.Section.empty() || skill.Section == blows,
                   skill, "Section", "the blow of each of its keys: " + joined(blows),
                   "it is " + joined(skill.Section));
}

void checkHero(Content& content, const CreateRoleRow& hero) {
    const Tables& tables = content.tables;
    const ArmatureRow* figure = tables.TB_armature.find(hero.armatureFight);
    const SkillsDataRow* motions = tables.SkillsData.find(hero.armatureFight);
    // Without a figure or its motions it can't be told which skills are the hero's.
    if (figure == nullptr || motions == nullptr) return;
    const Buttons buttons(tables, hero, *figure);

    // Gathered from all rows before any is judged, because a blow may be named by a row further
    // down.
    std::set<std::string> reached{hero.aiCommonSkillId};
    for (const SkilldataRow& skill : tables.TB_skilldata) {
        reached.insert(skill.nextPart);
        reached.insert(skill.nextSkill.begin(), skill.nextSkill.end());
        const SpecialSkill special = skill.specialSkillType.value_or(SpecialSkill{});
        for (const SkillChoice& choice : special.choices) reached.insert(choice.skill);
    }
    for (const SkilldataRow& skill : tables.TB_skilldata) {
        // A skill belongs to this hero if his figure has a motion of its name; the rest are left
        // to others.
        if (!motions->skills.contains(skill.name)) continue;
        if (!skill.skillKey.empty()) {
            checkKeys(content, buttons, skill);
        } else {
            content.expect(reached.contains(skill.skillId), skill, "skillKey",
                           "keys that start it, or another blow that leads to it",
                           "nobody can reach it");
        }
    }
}

}  // namespace

// Follows nextPart from the skill itself, first part first. It ends where no row is found or where
// a part comes up again, so parts that lead in a circle don't run forever. An unknown skill gives
// an empty list.
std::vector<const SkilldataRow*> partsOf(const Tables& tables, const std::string& skillId) {
    std::vector<const SkilldataRow*> parts;
    for (const SkilldataRow* part = tables.TB_skilldata.find(skillId);
         part != nullptr && std::ranges::count(parts, part) == 0;
         part = tables.TB_skilldata.find(part->nextPart)) {
        parts.push_back(part);
    }
    return parts;
}

// Empty if the hero has no figure or a key has no button; otherwise the last blow, as only that
// one is asked for.
std::string blowOf(const Tables& tables, const CreateRoleRow& hero, std::string_view keys,
                   bool hasLearned) {
    const ArmatureRow* figure = tables.TB_armature.find(hero.armatureFight);
    if (figure == nullptr) return {};
    const std::vector<std::string> blows = Buttons(tables, hero, *figure, hasLearned).press(keys);
    return blows.empty() ? "" : blows.back();
}

void checkCombos(Content& content) {
    for (const CreateRoleRow& hero : content.tables.TB_createRole) checkHero(content, hero);
}

}  // namespace game
