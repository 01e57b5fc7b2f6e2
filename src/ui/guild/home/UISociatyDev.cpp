/*
 * Shows the guild's name, members, funds and level, lets the president edit the announcement, and
 * takes gifts of money and items. fetchData asks for the record, and its answer fills the panel
 * and settles whether the edit button is offered. The announcement has two modes, held in
 * mIsEditing: setEditing swaps the text for an edit box, and publish sends what the box holds.
 * Gifts are confirmed first, and their answer leads to a new fetchData, so the totals come from
 * the server and are not added up here.
 */
#include "src/ui/guild/home/UISociatyDev.h"

#include "src/base/NumberHelpers.h"
#include "src/base/TimeHelpers.h"
#include "src/net/NativeCalls.h"
#include "src/state/bag/DTBag.h"
#include "src/state/social/ChatText.h"
#include "src/tables/Screening.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Drafts.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/guild/GuildWords.h"
#include "src/ui/guild/home/UISociatyAlreadyJoin.h"

namespace game {

using namespace engine;

namespace {

// Bound for an announcement that comes from the server; what is typed here is held to the edit
// box's own limit.
constexpr int MostReceived = 160;
constexpr const char* AnnouncementTooLong = "公会公告控制在50个字符以内";
// Stands in for an empty announcement and also marks it: setEditing compares the shown text with
// this constant so as not to copy the filler into the edit box.
constexpr const char* NothingAnnounced = "会长是个小懒货什么都没有留下哈哈";

}  // namespace

void UISociatyDev::onEnter() {
    UIPanel::onEnter();
    for (std::size_t i = 0; i < MoneyDonations.size(); ++i) {
        // Button names count from 1, the array from 0. The question gives the sum in units of
        // 10000 by whole division, so 50000 reads 5W and 15000 would read 1W.
        whenTapped("BtnMoney" + std::to_string(i + 1), [this, gift = MoneyDonations[i]] {
            askThen(this, "是否捐献" + std::to_string(gift.money / 10000) + "W金币？",
                    [=, this] { donateMoney(gift); });
        });
    }
    mItems.emplace(
        *widget<ListView>("LVItem"), *widget("cellItem"),
        [this](Widget& cell, RowList::Id id, int) { fillItem(cell, static_cast<int>(id)); });
    // mItems has to be filled by now, as updateDonateItemList dereferences it; later changes of
    // the bag run the same method.
    updateDonateItemList();
    the<NotifyMgr>().reg(DTBag::GRID_CHANGED, callback<&UISociatyDev::updateDonateItemList>(this));

    auto* const box = widget<EditBox>("ebNotice");
    box->setMeasure(countChar);
    // Return merely warns: a text that is too long stays in the box, and publish checks again
    // before it sends.
    box->setEditListener([](EditBox& edited, EditEvent event) {
        if (event == EditEvent::Return && edited.isTooLong()) showGuildTip(AnnouncementTooLong);
    });
    whenTapped("BtnEdit", [this] {
        if (mIsEditing) {
            publish();
        } else {
            setEditing(true);
        }
    });
    // Until there is an announcement to start from.
    offer(*widget("BtnEdit"), false);
}

void UISociatyDev::onExit() {
    // Keeps an unfinished edit for the next setEditing(true). Outside edit mode the draft is left
    // alone, so one kept earlier survives a visit without editing.
    if (mIsEditing) keepDraft("announcement", widget<EditBox>("ebNotice")->text());
    UIPanel::onExit();
}

// The record

void UISociatyDev::fetchData() {
    fetch(protocolno::GUILD_GET_INFO, Value::table(), [this](const Value& answer) {
        if (!isAnsweredWith(answer, msgno::GUILD_GET_GUILD_INFO_SUCCESS, "获取公会信息失败"))
            return;
        updateData(answer["p"]["guild"]);
        // The rank is read when the answer comes, so a president who has lost it meanwhile drops
        // out of edit mode, and his draft is emptied.
        const bool isPresident = mScreen.power() == President;
        offer(*widget("BtnEdit"), isPresident);
        if (mIsEditing && !isPresident) setEditing(false);
    });
}

void UISociatyDev::updateData(const Value& guild) {
    setText(root, "TextName", nameIn(guild["guild_name"]));
    setText(root, "TextNum", fractionText(whole(guild["guild_num_n"]), whole(guild["guild_num"])));
    // Writes just the shown text, so a refresh in the midst of editing leaves the edit box as it
    // is.
    showAnnouncement(tamed(guild["guild_announcement"].text(), MostReceived, LineBreaks::Kept));
    const std::string time = tamed(guild["guild_announcement_time"].text(), LongestName);
    setText(root, "TextUpdateTime", time.empty() ? "" : "更新于：" + time);
    setText(root, "TextMoney", amountOf(guild["guild_bank"]));
    setText(root, "TextMyCon", amountOf(guild["guild_con"]));
    updateSociatyExp(whole(guild["guild_lv"], 1), amountOf(guild["guild_exp"]));
}

void UISociatyDev::updateSociatyExp(int level, std::int64_t exp) {
    const Tables& tables = the<Tables>();
    // The level moves up by one at most. Say level 3 starts at 1000 and level 4 at 1500: with 1600
    // a given level 3 becomes 4 and 100 counts towards the next; with 1200 it stays 3 and 200
    // counts. Where guildExpToRise is empty there is no further level, and the bar stands full.
    if (guildExpToRise(tables, level) && exp >= guildExpAt(tables, level + 1)) ++level;
    const std::int64_t into = exp - guildExpAt(tables, level);
    const auto needed = guildExpToRise(tables, level);
    setText(root, "TextLevel", "Lv" + std::to_string(level));
    setText(root, "TextExp", needed ? fractionText(into, *needed) : "已满级");
    widget<LoadingBar>("ImgExp")->setPercent(needed ? percentOf(into, *needed) : 100);
}

// The announcement

void UISociatyDev::showAnnouncement(const std::string& text) {
    setText(root, "TextNotice", text.empty() ? NothingAnnounced : text);
    widget<ListView>("lvNotice")->layOut();
}

void UISociatyDev::setEditing(bool isEditing) {
    mIsEditing = isEditing;
    widget<Button>("BtnEdit")->setTitle(isEditing ? "发布" : "编辑");
    widget("noticeBg")->setVisible(isEditing);
    widget("TextNotice")->setVisible(!isEditing);
    offer(*widget("ebNotice"), isEditing);
    // Leaving edit mode, by publishing or by losing the rank, throws the draft away.
    if (!isEditing) return keepDraft("announcement", "");
    const std::string begun = draftOf("announcement");
    const std::string& shown = widget<Text>("TextNotice")->text();
    auto* const box = widget<EditBox>("ebNotice");
    // A kept draft goes first, then the announcement shown. If there is no draft and the filler is
    // showing, the box starts empty.
    box->setText(begun.empty() && shown != NothingAnnounced ? shown : begun);
    // A phone's keyboard would hide what stands there.
    if (!the<NativeCalls>().isAndroid()) box->beginWriting();
}

void UISociatyDev::publish() {
    const auto* const box = widget<EditBox>("ebNotice");
    if (box->isTooLong()) return showGuildTip(AnnouncementTooLong);
    // Two texts are kept: words, as screened, is sent and shown, while written is what the box
    // held. Comparing the box with written tells whether he typed on, even where screening changed
    // the words.
    const std::string written = box->text();
    const std::string words = getScreeningMsg(written).text;
    const bool isSent = ask(
        protocolno::GUILD_WRITE_ANNOUNCEMENET, Value::table({{"announcement", words}}),
        [this, box, written, words](const Value& answer) {
            // Comes before the check, so a failed attempt gives the button back too.
            setBtnState(widget("BtnEdit"), true);
            if (!isAnsweredWith(answer, msgno::GUILD_WRITE_ANNOUNCEMENT_SUCCESS, "发表公告失败"))
                return;
            showAnnouncement(words);
            setText(root, "TextUpdateTime", "更新于：" + slashedDate(localDate()));
            // He may have written on meanwhile.
            if (box->text() == written) setEditing(false);
            showGuildTip("发表公告成功");
        });
    // The button is blocked just for a request that was sent, as its answer is what frees it.
    if (isSent) setBtnState(widget("BtnEdit"), false);
}

// Donations

void UISociatyDev::updateDonateItemList() {
    std::vector<RowList::Id> ids;
    for (const ItemRecord& item : the<DTBag>().getCanDonateGuildItems()) ids.push_back(item.itemID);
    widget("TextNoItemTips")->setVisible(ids.empty());
    mItems->show(ids);
}

void UISociatyDev::fillItem(Widget& cell, int itemId) {
    const DTBag& bag = the<DTBag>();
    const ConfirmContent question = {.showType = ConfirmContent::ItemAndText,
                                     .textContent = "是否捐献？",
                                     .imgItem = {bag.getIcon(itemId), bag.getName(itemId)}};
    setPicture(&cell, "itemIcon", question.imgItem.itemIcon);
    setText(&cell, "itemName", question.imgItem.itemName);
    // Copies are captured, as the tap comes after this call's locals are gone.
    addCallBackToGUIButton(&cell, [this, question, itemId](Widget&) {
        askThen(this, question, [this, itemId] { donateItem(itemId); });
    });
}

void UISociatyDev::donateMoney(const Donation& gift) {
    const Value amount = Value::table({{"money", gift.money}});
    ask(protocolno::GUILD_CON_MONEY, amount, [this, gift](const Value& answer) {
        if (isAnsweredWith(answer, msgno::GUILD_CON_SUCCESS, "捐献金币失败"))
            showGuildTip("捐献金币成功,获得贡献" + std::to_string(gift.contribution));
        // Runs after a refusal as well, so the panel shows the server's state either way.
        fetchData();
    });
}

void UISociatyDev::donateItem(int itemId) {
    // The contribution is looked up before sending; the tip names it if it is above 0 and
    // otherwise just thanks him.
    const Donation gift = donationOf(the<Tables>(), itemId);
    const Value item = Value::table({{"item_id", itemId}});
    ask(protocolno::GUILD_CON_ITEM, item, [this, gift](const Value& answer) {
        if (isAnsweredWith(answer, msgno::GUILD_CON_GOODS_SUCCESS, "捐献失败")) {
            showGuildTip(gift.contribution > 0
                             ? "捐献成功,获得贡献" + std::to_string(gift.contribution)
                             : "捐献成功");
        }
        fetchData();
    });
}

}  // namespace game
