/*
 * Turns the marks in a cut-scene's texts and pictures into names and icon paths. Both text
 * functions go through withMarksFilled, which reads the role, its hero and the tables anew at each
 * call, so nothing is kept here. plotInterlude and plotIconPath first find the skill through
 * behindSkillMark and activeSkill.
 */
#include "src/world/story/PlotText.h"

#include <optional>

#include "src/base/NumberHelpers.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkill.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

namespace {

bool isSkillMark(std::string_view text) {
    return text.size() >= 2 && text[0] == '$' && text[1] >= '0' && text[1] <= '9';
}

/// From the digit of the first mark to the end; empty without a mark.
std::string behindSkillMark(const std::string& text) {
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (isSkillMark(std::string_view(text).substr(at))) return text.substr(at + 1);
    }
    return {};
}

const SkillLevRow* activeSkill(const std::string& number) {
    const std::optional<int> id = CacheSkill::getSkillIdByOrder(whole(Value(number)));
    return id ? the<Tables>().TB_skill_lev.find(*id) : nullptr;
}

std::string withMarksFilled(std::string_view text, const SkillLevRow* skill) {
    const CreateRoleRow* hero = the<Tables>().TB_createRole.find(the<DTRole>().profession);
    std::string filled;
    while (!text.empty()) {
        std::size_t length = 2;
        if (text.starts_with("@1")) {
            filled += the<DTRole>().name;
        } else if (text.starts_with("@2") && hero != nullptr) {
            filled += hero->name;
        } else if (isSkillMark(text) && skill != nullptr) {
            // One skill serves every mark, so "$1 and $3" shows the name of skill 1 twice.
            filled += skill->name;
        } else {
            // A mark that nothing can fill comes out as written: "$2" without a skill passes "$"
            // here, then "2".
            filled += text.front();
            length = 1;
        }
        text.remove_prefix(length);
    }
    return filled;
}

}  // namespace

std::string plotLine(const std::string& text) {
    return withMarksFilled(text, nullptr);
}

std::string plotInterlude(const std::string& text) {
    // One digit only, to match the two characters a mark takes up: "$12" is skill 1 followed by a
    // plain "2".
    const std::string digit = behindSkillMark(text).substr(0, 1);
    return withMarksFilled(text, digit.empty() ? nullptr : activeSkill(digit));
}

std::string plotIconPath(const std::string& picture) {
    const std::string number = behindSkillMark(picture);
    if (number.empty()) return picture;
    const SkillLevRow* skill = activeSkill(number);
    return skill ? skill->skillIcon + "_1.png" : "";
}

}  // namespace game
