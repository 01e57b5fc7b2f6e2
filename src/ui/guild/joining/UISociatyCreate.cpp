/*
 * Offers to found a guild, showing whether the player has the money and the token for it. A tap
 * runs objectionToFounding, and a name that passes goes to the server through DTGuild. onAnswer
 * then reports the outcome.
 */
#include "src/ui/guild/joining/UISociatyCreate.h"

#include "engine/text/Font.h"
#include "src/base/NumberHelpers.h"
#include "src/base/StringHelpers.h"
#include "src/rules/growth/GuildRules.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/ChatText.h"
#include "src/state/social/DTGuild.h"
#include "src/tables/Screening.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/guild/GuildWords.h"

namespace game {

using namespace engine;

namespace {

constexpr Color Sufficient{92, 188, 255};
constexpr const char* NameTooLong = "公会名称控制在7个字符以内";

bool hasFoundingMoney() {
    return the<DTRole>().money >= GuildFoundingPrice;
}

bool hasGuildToken() {
    return the<DTBag>().getGuildTokenItemCount() > 0;
}

// Returns the first objection, or nothing if he may go ahead. The level comes first, then the
// name, then the costs, so a player with a bad name and too little money hears about the name.
std::optional<std::string> objectionToFounding(const std::string& name) {
    if (the<DTRole>().mLevel < GuildFoundingLevel) {
        return "角色" + std::to_string(GuildFoundingLevel) + "级以后才能创建公会";
    }
    if (name.empty()) return "请输入要创建的公会名称";
    if (countChar(name) > LongestGuildName) return NameTooLong;
    if (getScreeningMsg(name).found) return "公会名称含有敏感字符";
    if (!isLegible(name) || !canBeDrawn(name)) return "公会名称含有特殊符号";
    if (!hasFoundingMoney()) return "金币不足50000无法创建";
    if (!hasGuildToken()) return "没有足够的公会令无法创建";
    return std::nullopt;
}

}  // namespace

void UISociatyCreate::onEnter() {
    UIPanel::onEnter();
    // Coloured once on entering; the tap checks money and token afresh, so a stale colour decides
    // nothing.
    setText(root, "TextSilver", GuildFoundingPrice, hasFoundingMoney() ? Sufficient : colors::Red);
    setText(root, "TextSociatyCoin", hasGuildToken() ? "1/1" : "0/1",
            hasGuildToken() ? Sufficient : colors::Red);
    auto* const nameBox = widget<EditBox>("editNewName");
    nameBox->setMeasure(countInChinese);
    // Just a warning on Return; the name is checked again when he taps the button.
    nameBox->setEditListener([](EditBox& box, EditEvent event) {
        if (event == EditEvent::Return && box.isTooLong()) showGuildTip(NameTooLong);
    });
    whenTapped("BtnSociatyCreate", [this, nameBox] { createSociaty(nameBox->text()); });
}

void UISociatyCreate::createSociaty(const std::string& name) {
    if (const auto objection = objectionToFounding(name)) return showGuildTip(*objection);
    the<DTGuild>().sendCreate(
        name, whileAlive(this, [this, name](const Value& answer) { onAnswer(name, answer); }));
}

void UISociatyCreate::onAnswer(const std::string& name, const Value& answer) {
    const int code = whole(answer["r"]);
    // Without an answer nothing is known of the outcome, so none of the texts below may be shown.
    if (isUnanswered(answer)) return;
    if (code == msgno::GUILD_GUILD_NAME_ERROR) {
        auto* const box = widget<EditBox>("editNewName");
        // Selected for overtyping if the box still holds the refused name; one typed meanwhile is
        // left alone.
        if (box->text() == name) box->selectAll();
        return showGuildTip("公会名称重复");
    }
    if (code != msgno::GUILD_CREATE_SUCCESS) return showGuildTip("已经加入了公会");
    showGuildTip("公会创建成功");
}

}  // namespace game
