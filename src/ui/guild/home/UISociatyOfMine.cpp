/*
 * Lists the guild's members and lets the player leave, or as president appoint, expel and
 * dissolve. reqSociatyMemberList fills memberList, and updateListItem turns it into rows that
 * fillRow draws by looking the member up again by id. The player's own rank is asked of mScreen,
 * while the ranks of the rows stand in memberList, so a change of rank has to reach both. Changes
 * the server confirms are made in memberList directly; a refused one fetches the whole list anew.
 */
#include "src/ui/guild/home/UISociatyOfMine.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/rules/growth/GuildRules.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/DTGuild.h"
#include "src/ui/common/Asking.h"
#include "src/ui/guild/GuildWords.h"
#include "src/ui/guild/home/UISociatyAlreadyJoin.h"

namespace game {

using namespace engine;

namespace {

/// The two ways out of a guild.
struct Departure {
    const char* button;
    const char* question;
    int message;
    int success;
    const char* done;
    const char* failed;
};
constexpr Departure Leaving = {"退  会",
                               "退离公会 将清除所有贡献值 是否继续？",
                               protocolno::GUILD_EXIT_MEMBER,
                               msgno::GUILD_EXIT_GUILD_SUCCESS,
                               "成功退出公会！",
                               "退出公会失败！"};
constexpr Departure Dissolving = {
    "解散公会",     "是否确定要解散公会？", protocolno::GUILD_DISSOLVE,
    msgno::SUCCESS, "成功解散公会！",       "解散公会失败！"};

// The president has no plain way out: his button dissolves the guild, and he must hand over his
// rank to leave it standing.
const Departure& departureOf(int power) {
    return power == President ? Dissolving : Leaving;
}

}  // namespace

void UISociatyOfMine::onEnter() {
    UIPanel::onEnter();
    mRows.emplace(*widget<ListView>("LVSociatyItem"), *widget("rowMember"),
                  [this](Widget& row, RowList::Id id, int) {
                      // Under a finger the list still has the row of one who has gone.
                      if (const GuildMemberEntry* member = find(id)) fillRow(row, *member);
                  });
    mRows->whenSelected([this](RowList::Id id) { onRowSelected(id); });
    // The pop-up is placed beside a row once, when it opens, so it would stand by the wrong member
    // after a scroll.
    widget<ListView>("LVSociatyItem")->setScrollListener([this](ScrollEvent) { closeTopUI(); });
    whenTapped("BtnExitSociaty", [this] { leave(); });
    whenTapped("BtnMemberSet", [this] { toggleEditing(); });
    // Sets the buttons before a list has come. With an empty memberList a president is offered
    // neither of them.
    updateDisplayModel();
}

// The list

void UISociatyOfMine::reqSociatyMemberList() {
    fetch(protocolno::GUILD_SHOW_MEMBER_POWER, Value::table(), [this](const Value& answer) {
        if (!isAnsweredWith(answer, msgno::GUILD_SHOW_MENBER_POWER_SUCCESS,
                            "获取公会成员列表失败！")) {
            return;
        }
        // Cleared after the check, so a failed request leaves the former list in place.
        memberList.clear();
        for (const auto& [place, member] : answer["p"]["guild_member"].entries()) {
            memberList.push_back({.player_id = member["player_id"].whole(),
                                  .player_name = nameIn(member["player_name"]),
                                  .player_lv = whole(member["player_lv"]),
                                  .power = whole(member["power"]),
                                  .guild_con_day = amountOf(member["guild_con_day"])});
        }
        // The president has the lowest value and comes first; members of equal rank keep the order
        // in which the server sent them.
        std::ranges::stable_sort(memberList, {}, &GuildMemberEntry::power);
        updateListItem();
    });
}

// The pointer leads into memberList and holds until the list is next refilled or loses an entry.
// Callbacks that run later therefore carry an id or a copy instead.
UISociatyOfMine::GuildMemberEntry* UISociatyOfMine::find(std::int64_t id) {
    const auto found = std::ranges::find(memberList, id, &GuildMemberEntry::player_id);
    return found != memberList.end() ? &*found : nullptr;
}

void UISociatyOfMine::updateListItem() {
    // Edit mode ends here for whoever is no longer president, so mScreen must know the new rank
    // before this is called.
    if (mScreen.power() != President) mIsEditing = false;
    std::vector<RowList::Id> ids;
    for (const GuildMemberEntry& member : memberList) ids.push_back(member.player_id);
    // The selection is dropped with each update, so no row goes on offering the role sheet.
    mRows->select({});
    mRows->show(ids);
    updateDisplayModel();
}

void UISociatyOfMine::updateDisplayModel() {
    const bool isPresident = mScreen.power() == President;
    auto* const exit = widget<Button>("BtnExitSociaty");
    exit->setTitle(departureOf(mScreen.power()).button);
    // A president can dissolve the guild when he is its last member; with others in it he gets the
    // member settings instead. With 1 entry the first button is offered, with 2 the second.
    offer(*exit, !isPresident || memberList.size() == 1);
    auto* const mode = widget<Button>("BtnMemberSet");
    mode->setTitle(mIsEditing ? "查看模式" : "成员设置");
    offer(*mode, isPresident && memberList.size() > 1);
}

void UISociatyOfMine::fillRow(Widget& row, const GuildMemberEntry& member) {
    const std::int64_t id = member.player_id;
    const Color others = mIsEditing ? colors::White : GuildBeige;
    // The player's own row is green in both modes; the rest are white while editing and beige
    // otherwise.
    const Color color = id == the<DTRole>().mPlayerID ? colors::Green : others;
    setText(&row, "TextPower", titleOfPower(member.power), color);
    setText(&row, "TextName", member.player_name, color);
    setText(&row, "TextLevel", member.player_lv, color);
    setText(&row, "TextContribution", member.guild_con_day, color);
    Widget* const sheet = partOf(&row, "BtnShowInfo");
    offer(*sheet, !mIsEditing && mRows->selected() == id);
    addCallBackToGUIButton(sheet, [id](Widget&) { the<DTRole>().sendGetOtherRole(id); });
    // The president is the one who edits, so this keeps him from opening the pop-up on himself.
    if (mIsEditing && member.power == President) row.setTouchEnabled(false);
}

void UISociatyOfMine::toggleEditing() {
    closeTopUI();
    mIsEditing = !mIsEditing;
    updateListItem();
    showGuildTip(mIsEditing ? "进入编辑模式" : "进入查看模式");
}

void UISociatyOfMine::onRowSelected(std::int64_t id) {
    const GuildMemberEntry* member = find(id);
    // Outside edit mode a tap just redraws the rows, and fillRow then offers the role sheet on the
    // selected one.
    if (!mIsEditing) return mRows->refresh();
    if (member != nullptr && mScreen.power() == President) showMemberMgrView(*member);
}

// Ranks

void UISociatyOfMine::showMemberMgrView(const GuildMemberEntry& member) {
    Widget* const popup = widget("rankPopup");
    popup->setVisible(true);
    // Without a row on show the pop-up stays at its last height.
    if (const Widget* row = mRows->rowOf(member.player_id)) {
        const float beside =
            row->toWorld({0, row->contentSize().height / 2}).y - root->toWorld({}).y;
        const float half = popup->contentSize().height / 2;
        // Keeps the whole pop-up inside the panel. With a panel 600 high and a pop-up of 200, the
        // height is held between 100 and 500, so a row at 560 puts it at 500. The pop-up must not
        // be taller than the panel, or the bounds would cross.
        popup->setY(std::clamp(beside, half, root->contentSize().height - half));
    }
    int place = 0;
    // Fills up to three buttons with the ranks the member doesn't hold. For one of rank President
    // + 1, btnRank1 offers the presidency, his own rank is skipped without using up a button, and
    // btnRank2 goes to the next rank, if there is one.
    for (int power = President; power <= PlainMember && place < 3; ++power) {
        if (power == member.power) continue;
        const std::string button = "btnRank" + std::to_string(++place);
        widget<Button>(button)->setTitle(power == President ? "转交会长" : titleOfPower(power));
        // The member is copied, because the list may be refilled while the pop-up or the question
        // is open.
        whenTapped(button, [this, member, power] {
            closeTopUI();
            askThen(this, "要将" + member.player_name + "任命为" + titleOfPower(power) + "吗？",
                    [=, this] {
                        the<DTGuild>().sendAppoint(member.player_id, power,
                                                   callback<&UISociatyOfMine::onAppointed>(this));
                    });
        });
    }
    whenTapped("btnExpel", [this, member] {
        closeTopUI();
        askThen(this, "要将" + member.player_name + "逐出公会吗？", [=, this] { expel(member); });
    });
}

void UISociatyOfMine::closeTopUI() {
    widget("rankPopup")->setVisible(false);
}

void UISociatyOfMine::onAppointed(const Value& answer) {
    // He may have left.
    if (!isAnsweredWith(answer, msgno::GUILD_UP_POWER_SUCCESS, "职位设置失败！"))
        return reqSociatyMemberList();
    const int power = whole(answer["p"]["power"]);
    setPowerOf(answer["p"]["player_id"].whole(), power);
    if (power == President) {
        // Has to precede updateListItem, which asks mScreen for the rank to set the mode and the
        // buttons.
        mScreen.updateShowByPower();
        closeTopUI();
    }
    updateListItem();
    showGuildTip("职位设置成功！");
}

// Changes the player's entry in the list but not the rank mScreen reports, by which the buttons
// go.
void UISociatyOfMine::beModifyPower(int power) {
    setPowerOf(the<DTRole>().mPlayerID, power);
    updateListItem();
}

void UISociatyOfMine::setPowerOf(std::int64_t id, int power) {
    GuildMemberEntry* const appointed = find(id);
    // Leaves before anyone is demoted: an unknown id must not cost the guild's list its president.
    if (appointed == nullptr) return;
    for (GuildMemberEntry& member : memberList) {
        if (power == President && member.power == President) member.power = PlainMember;
    }
    // Set after the loop, which would otherwise turn the new president back into a plain member.
    appointed->power = power;
}

// Going

void UISociatyOfMine::expel(const GuildMemberEntry& member) {
    const Value whom = Value::table({{"targe_id", member.player_id}});
    ask(protocolno::GUILD_DELETE_MEMBER, whom, [this, member](const Value& answer) {
        if (!isAnsweredWith(answer, msgno::GUILD_DELETE_MENBER_SUCCESS, "踢出公会公会失败！"))
            return reqSociatyMemberList();
        showGuildTip("成功将" + member.player_name + "踢出公会！");
        // Removed by id and not by position, as the list may have changed since the question was
        // asked.
        std::erase_if(memberList,
                      [&](const auto& one) { return one.player_id == member.player_id; });
        updateListItem();
    });
}

void UISociatyOfMine::leave() {
    // Fixed at the tap, so the question, the request and the texts belong to the same way out even
    // if the rank changes before he confirms.
    const Departure way = departureOf(mScreen.power());
    const auto onAnswer = [this, way](const Value& answer) {
        // He is told soon where he stands.
        if (isUnanswered(answer)) return;
        if (!isAnsweredWith(answer, way.success, way.failed)) return reqSociatyMemberList();
        showGuildTip(way.done);
        mScreen.close();
    };
    askThen(this, way.question, [=, this] {
        the<DTGuild>().sendDeparture(way.message, way.success, whileAlive(this, onAnswer));
    });
}

}  // namespace game
