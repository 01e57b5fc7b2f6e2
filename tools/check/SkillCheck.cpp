/*
 * Checks buffs, passive skills and the movements of skills for entries that contradict each other
 * or point nowhere. checkSkills runs four independent passes; the one over passive skills takes
 * each row through its parameters, receiver, effect and chance before comparing gains with the
 * text. The pass over movements first gathers the names in SkillsData and then looks up
 * TB_skilldata among them. withSharesInDigits is shared with the check of the skill book, so that
 * both read shares written in words alike.
 */
#include <algorithm>
#include <cmath>
#include <regex>

#include "src/base/NumberHelpers.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

void checkBuffGroups(Content& content) {
    std::map<int, const BuffRow*> groups;
    for (const BuffRow& buff : content.tables.TB_Buff) {
        // emplace leaves an existing entry alone, so this is the first buff of the group in table
        // order, and the first one is compared with itself. Later ones are measured against it,
        // not against their neighbour.
        const BuffRow& first = *groups.emplace(buff.group_id, &buff).first->second;
        content.expect(buff.buff_type == first.buff_type && buff.trigger_type == first.trigger_type,
                       buff, "group_id",
                       "a group of buffs with the same buff_type and trigger_type",
                       std::to_string(first.buff_id) + " has others");
    }
}

void checkBuffs(Content& content) {
    for (const BuffRow& buff : content.tables.TB_Buff) {
        const bool isRepeated = buff.trigger_type == BuffRow::Trigger_typeIs::repeated;
        content.expect(!isRepeated || buff.interval_time > 0, buff, "interval_time",
                       "a time between two effects, since it is repeated", "there is none");
        const bool isHarmful = buff.buff_type == BuffRow::Buff_typeIs::harmful;
        // afterwards names the buff that follows, so a harmful one naming itself would renew
        // itself without end.
        content.expect(!isHarmful || buff.afterwards != buff.buff_id, buff, "afterwards",
                       "another one, since it is harmful", "it would never end");
    }
}

bool isState(const Tables& tables, const std::string& name) {
    return std::ranges::any_of(tables.TB_role_state.byId(),
                               [&](const RoleStateRow* row) { return row->state == name; });
}

/// Written armature#prop@movement, or armature#@movement when it is only to be seen.
bool isComponent(const Content& content, const std::string& written, bool isEffect) {
    // In 13030401#25000105@part the figure is 13030401, the prop 25000105 and the movement part.
    // Both signs must be there and in this order, or the unsigned length of the prop below would
    // wrap around.
    const std::size_t hash = written.find('#'), at = written.find('@');
    if (hash == std::string::npos || at == std::string::npos || at < hash) return false;
    const ArmatureRow* figure = content.tables.TB_armature.find(written.substr(0, hash));
    const std::string prop = written.substr(hash + 1, at - hash - 1);
    // An effect must leave the prop empty, while anything else needs one from TB_flyprop.
    const bool isKnown =
        isEffect ? prop.empty() : content.tables.TB_flyprop.has(engine::Key(prop).whole());
    // The figure is tested first because its armature is needed to look up the movement.
    return figure != nullptr && isKnown &&
           content.movement(figure->armature, written.substr(at + 1)) != nullptr;
}

/// What the parameters of a passive skill are hangs on its condition and on what it does.
void checkParameters(Content& content, const PassiveSkillDataRow& skill) {
    using Action = PassiveSkillDataRow::ActionTypeIs;
    // conditionParam holds names of states only for inState; for other conditions it isn't judged
    // here.
    const bool needsState = skill.conditionType == PassiveSkillDataRow::ConditionTypeIs::inState;
    for (const std::string& name : skill.conditionParam)
        content.expect(!needsState || isState(content.tables, name), skill, "conditionParam",
                       "states of TB_role_state", "there is no " + name);
    for (const std::string& written : skill.actionParam)
        content.expect(
            skill.actionType != Action::throwProp || isComponent(content, written, false), skill,
            "actionParam", "props such as 13030401#25000105@part", written + " is none");
    // A fourth parameter of strikeArea is the effect to show. Returning here keeps it from the
    // demand for exactly three below.
    if (skill.actionType == Action::strikeArea && skill.actionParam.size() == 4) {
        const std::string& effect = skill.actionParam.back();
        return content.expect(isComponent(content, effect, true), skill, "actionParam",
                              "an effect such as 13030401#@part", effect + " is none");
    }
    const bool needsThree =
        skill.actionType == Action::strikeArea || skill.actionType == Action::clones;
    content.expect(!needsThree || skill.actionParam.size() == 3, skill, "actionParam",
                   "the three numbers that its actionType takes",
                   "there are " + std::to_string(skill.actionParam.size()));
    // An empty list has been reported by the count above; stopping here keeps front() from being
    // called on it.
    if (skill.actionType != Action::clones || skill.actionParam.empty()) return;
    constexpr double MostClones = 20;
    const double clones = engine::Value(skill.actionParam.front()).number();
    content.expect(clones >= 1 && clones <= MostClones, skill, "actionParam",
                   "1 to 20 clones, then their ratio and seconds",
                   "there are " + skill.actionParam.front());
}

/// Only a hit has another party: its victim, or for him its striker.
void checkReceiver(Content& content, const PassiveSkillDataRow& skill) {
    using Start = PassiveSkillDataRow::StartConditionIs;
    using Who = PassiveSkillDataRow::HitTriggerTypeIs;
    // The striker can only be found when the skill starts on being hit. Any other receiver except
    // 0, which names nobody, needs a skill that starts on hitting.
    const bool isFound = skill.hitTriggerType == Who::striker
                             ? skill.startCondition == Start::isHit
                             : skill.hitTriggerType != 0 && skill.startCondition == Start::hits;
    content.expect(skill.hitTriggerBuff.empty() || isFound, skill, "hitTriggerType",
                   "striker for a skill that isHit starts, or another for one that hits starts",
                   "nobody would get its hitTriggerBuff");
}

/// What works for good gives attributes, and all else a buff or a deed.
void checkEffect(Content& content, const PassiveSkillDataRow& skill) {
    using Start = PassiveSkillDataRow::StartConditionIs;
    // aboutToDie counts as a deed of its own, even without a buff or an actionType.
    const bool acts = !skill.selfBuff.empty() || !skill.hitTriggerBuff.empty() ||
                      skill.actionType != 0 || skill.startCondition == Start::aboutToDie;
    const bool isAlways = skill.startCondition == Start::always;
    // For always only selfEffect counts: a buff or an actionType alone doesn't satisfy it.
    content.expect(isAlways ? !skill.selfEffect.empty() : acts, skill, "startCondition",
                   isAlways ? "another one than always, or a selfEffect"
                            : "always, or a skill with a buff or an actionType",
                   "it would do nothing");
}

/// A chance is one less than its startProbability, which is easily forgotten.
void checkChance(Content& content, const PassiveSkillDataRow& skill) {
    static const std::regex chance("([0-9]{1,3})%几率");
    // The matches in said point into this string, so it must be a variable that outlives them.
    // Turning shares into digits first lets 三成几率 match as 30%几率.
    const std::string text = withSharesInDigits(skill.skillTxt);
    std::smatch said;
    if (!std::regex_search(text, said, chance)) return;
    // 30% in the text asks for a startProbability of 31. The cap keeps 100% at 100 instead of 101.
    const int right = std::min(std::stoi(said[1]) + 1, 100);
    content.expect(skill.startProbability == right, skill, "startProbability",
                   std::to_string(right) + " for the " + said[1].str() + "% of its text",
                   "it is " + engine::numberText(skill.startProbability));
}

/// What a passive skill gives for good stands in its text.
void checkPassives(Content& content) {
    for (const PassiveSkillDataRow& skill : content.tables.TB_passiveSkillData) {
        checkParameters(content, skill);
        checkReceiver(content, skill);
        checkEffect(content, skill);
        checkChance(content, skill);
        const std::string text = withSharesInDigits(skill.skillTxt);
        const bool namesNumbers = text.find_first_of("0123456789") != std::string::npos;
        // Gains of skills that start on some event aren't compared, nor is a text without any
        // digits, which promises no amount.
        if (skill.startCondition != PassiveSkillDataRow::StartConditionIs::always || !namesNumbers)
            continue;
        for (const AttributeValue& gain : skill.selfEffect) {
            // The sign is dropped because a text tells a loss in words: a gain of -10 is looked
            // for as 10.
            const std::string amount = engine::numberText(std::abs(gain.value));
            content.expect(text.find(amount) != std::string::npos, skill, "selfEffect",
                           "what its text says, " + skill.skillTxt, "it gives " + amount);
        }
    }
}

// The skill must be a key of row.skills, since at() throws otherwise; checkSkillMotions passes
// names from that same map. frames is the length of the skill's movement.
void checkComponents(Content& content, const SkillsDataRow& row, const std::string& skill,
                     int frames) {
    for (const auto& [armature, components] : row.skills.at(skill).components) {
        for (const ComponentSpawn& component : components) {
            // With 20 frames a component may start at 19 but not at 20, when the movement is over.
            content.expect(component.startFrame < frames, row, skill,
                           "a startFrame for " + armature + " below " + std::to_string(frames) +
                               ", where the movement ends",
                           "it is " + std::to_string(component.startFrame));
            // The table leaves out the leading 2500: id 0105 stands for row 25000105 of
            // TB_flyprop. Effects have no row there and are let through.
            const std::string prop = "2500" + component.id;
            content.expect(
                component.isEffect || content.tables.TB_flyprop.has(engine::Key(prop).whole()), row,
                skill, "a row of TB_flyprop for id", "there is no " + prop);
        }
    }
}

void checkSkillMotions(Content& content) {
    // Filled by the loop over SkillsData and read by the one over TB_skilldata, so the two can't
    // change places.
    std::set<std::string> names;
    for (const SkillsDataRow& row : content.tables.SkillsData) {
        for (const auto& [name, skill] : row.skills) {
            // A figure that only looks different is like another, and has the same skills.
            content.expect(!content.isOwn(&row, name) || names.insert(name).second, row, name,
                           "every skill once", "it stands twice");
            const auto* movement = content.movement(row.armature, skill.roleAttr.action);
            content.expect(movement != nullptr, row, name, "a movement of " + row.armature,
                           "it has no " + skill.roleAttr.action);
            // What follows needs the events and the length of the movement, and its absence has
            // just been reported.
            if (movement == nullptr) continue;
            for (const auto& [frame, _] : skill.roleAttr.moves) {
                // The keys of moves are frame numbers written as text. Each has to meet a
                // movestart event at exactly that frame of the movement.
                content.expect(movement->hasEventAt("movestart", whole(engine::Value(frame))), row,
                               name, "ways from a frame with the event movestart",
                               "frame " + frame + " of " + skill.roleAttr.action + " has none");
            }
            checkComponents(content, row, name, movement->frames);
        }
    }
    for (const SkilldataRow& row : content.tables.TB_skilldata) {
        // A skill without an entry in SkillsData is still good if some figure has a movement of
        // that name.
        content.expect(names.contains(row.name) || content.anyFigureCan(row.name), row, "name",
                       "an entry of SkillsData or a movement", "there is no " + row.name);
        content.expect(row.hitTriggerBuff.empty() || row.hitTriggerType != 0, row, "hitTriggerType",
                       "whom its hitTriggerBuff is for", "there is none");
    }
}

}  // namespace

// Rewrites shares so that callers can search for digits alone: 三成 becomes 30% and 一半 becomes 50%.
// Texts without such words come back unchanged.
std::string withSharesInDigits(std::string text) {
    // The place in the list gives the number, index 2 being 30%, so the order must stay.
    const std::vector<std::string> tenths = {"一成", "二成", "三成", "四成", "五成",
                                             "六成", "七成", "八成", "九成"};
    for (std::size_t tenth = 0; tenth < tenths.size(); ++tenth) {
        // As a word 一成不变 is none.
        text = std::regex_replace(text, std::regex(tenths[tenth] + "(?!不变)"),
                                  std::to_string(tenth + 1) + "0%");
    }
    return std::regex_replace(text, std::regex("一半"), "50%");
}

void checkSkills(Content& content) {
    checkBuffGroups(content);
    checkBuffs(content);
    checkPassives(content);
    checkSkillMotions(content);
}

}  // namespace game
