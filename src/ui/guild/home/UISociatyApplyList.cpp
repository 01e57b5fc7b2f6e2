/*
 * Lists those who applied to a guild and sends the decision to admit one or to clear them all.
 * Each list that arrives fills mApplicants, and its ids go to updateListItem, which sets the rows,
 * the empty notice and the clear button together. After a success the rows are changed here
 * without a new fetch; if no answer came, the list is fetched, since it is unknown what the server
 * did.
 */
#include "src/ui/guild/home/UISociatyApplyList.h"

#include <algorithm>

#include "engine/scene/Actions.h"
#include "src/base/NumberHelpers.h"
#include "src/state/role/DTRole.h"
#include "src/ui/guild/GuildWords.h"
#include "src/ui/guild/home/UISociatyAlreadyJoin.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;

void UISociatyApplyList::onEnter() {
    UIPanel::onEnter();
    mRows.emplace(*widget<ListView>("LVApplyItem"), *widget("rowApplicant"),
                  [this](Widget& row, RowList::Id id, int) { fillRow(row, id); });
    // fillRow shows the choices for the selected row alone, so both the old and the new one must
    // be filled again.
    mRows->whenSelected([this](RowList::Id) { mRows->refresh(); });
    whenTapped("BtnClearList", [this] { reqClearApplyList(); });
    // Nobody tells of a new one.
    constexpr double LookEvery = 10;
    // It goes on while another tab is shown, but asks nothing then.
    runAction(act::forever(act::sequence(act::wait(LookEvery), act::call([this] {
                                             if (isVisible()) reqApplyList(false);
                                         }))));
}

void UISociatyApplyList::updateListItem(const std::vector<RowList::Id>& waiting) {
    mRows->show(waiting);
    widget("labNoApplicants")->setVisible(waiting.empty());
    offer(*widget("BtnClearList"), !waiting.empty());
}

void UISociatyApplyList::fillRow(Widget& row, RowList::Id id) {
    // at() throws for an unknown id. Each id is recorded before its row is shown, and no entry is
    // erased afterwards, so a row finds its applicant.
    const GuildApplyEntry& applicant = mApplicants.at(id);
    setText(&row, "TextName", applicant.player_name);
    setText(&row, "TextLevel", applicant.player_lv);
    setText(&row, "TextProfession", professionName(applicant.profession));
    const bool isSelected = mRows->selected() == id;
    partOf(&row, "TextTips")->setVisible(!isSelected);
    partOf(&row, "choices")->setVisible(isSelected);
    whenTappedIn(&row, "BtnShowInfo", [id] { the<DTRole>().sendGetOtherRole(id); });
    whenTappedIn(&row, "BtnAgree", [this, id] { reqAgreeApply(id); });
}

void UISociatyApplyList::reqApplyList(bool isAsked) {
    fetch(protocolno::GUILD_SHOW_APPLY_LIST, Value::table(), [=, this](const Value& answer) {
        // A look nobody asked for fails silently, and the rows stay as they were.
        if (!isAsked && whole(answer["r"]) != msgno::GUILD_SHOW_APPLY_SUCCESS) return;
        if (!isAnsweredWith(answer, msgno::GUILD_SHOW_APPLY_SUCCESS, "获取公会成员列表失败"))
            return;
        std::vector<RowList::Id> ids;
        for (const auto& [place, applicant] : answer["p"]["apply"].entries()) {
            ids.push_back(applicant["player_id"].whole());
            mApplicants[ids.back()] = {nameIn(applicant["player_name"]),
                                       whole(applicant["player_lv"]),
                                       whole(applicant["profession"])};
        }
        // Nobody's row moves from below a finger: whoever has come since stands behind the others.
        std::ranges::stable_sort(ids, {}, [former = mRows->ids()](RowList::Id id) {
            return std::ranges::find(former, id) - former.begin();
        });
        updateListItem(ids);
        // Without this test an empty list would bring the notice every ten seconds.
        if (ids.empty() && isAsked) showGuildTip("还没有人提交申请噢");
    });
}

void UISociatyApplyList::reqAgreeApply(RowList::Id id) {
    const Value whom = Value::table({{"targe_id", id}});
    ask(protocolno::GUILD_APPLY_TO_GUILD, whom, [this, id](const Value& answer) {
        if (isUnanswered(answer)) return reqApplyList(false);
        if (!isAnsweredWith(answer, msgno::GUILD_APPLY_TO_GUILD_SUCCESS, "批准失败")) return;
        showGuildTip("成功批准");
        // Taken from the rows as they are now, because a look may have changed them while the
        // answer was on its way.
        std::vector<RowList::Id> waiting = mRows->ids();
        std::erase(waiting, id);
        updateListItem(waiting);
        // The members' view cannot see this list change, so the screen has it ask for its members
        // anew.
        mScreen.onMemberAdmitted();
    });
}

void UISociatyApplyList::reqClearApplyList() {
    ask(protocolno::GUILD_EMPTY_APPLY_LIST, Value::table(), [this](const Value& answer) {
        if (isUnanswered(answer)) return reqApplyList(false);
        if (!isAnsweredWith(answer, msgno::GUILD_EMPTY_APPLY_SUCCESS, "清空列表失败")) return;
        showGuildTip("清空列表成功");
        // Clears the rows but not mApplicants, whose old entries are overwritten if the same
        // player applies again.
        updateListItem({});
    });
}

}  // namespace game
