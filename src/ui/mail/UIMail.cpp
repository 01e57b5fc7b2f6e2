/*
 * Shows the mailbox as rows and one open letter, and passes taps on to mMails as requests to open,
 * collect or delete. The rows come from mBox, newest first; select() picks one, reports an
 * unopened letter and fills the panel through showLetter() and showAttachments(). When the box
 * changes, followBox() lists it again but keeps the chosen letter, and without one starts over
 * with updateAndCreateData(). mHasJustCome holds back one deletion of all mail after new mail has
 * come.
 */
#include "src/ui/mail/UIMail.h"

#include <algorithm>

#include "src/base/TimeHelpers.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

// Local time, and nothing is padded: month 3 and day 5 joined by "-" end in "-3-5".
std::string mailDate(const MailRecord& mail, const std::string& joint) {
    const DateTime date = localDate(mail.time);
    return std::to_string(date.year) + joint + std::to_string(date.month) + joint +
           std::to_string(date.day);
}

// Currencies come first and are left out at zero; each entry of mail.item gets a cell. With money
// 500, one item and the rest 0 there are two cells.
std::vector<std::shared_ptr<Widget>> attachmentCells(const MailRecord& mail) {
    std::vector<std::shared_ptr<Widget>> cells;
    for (const auto& [currency, amount] :
         {std::pair(Currency::Ingots, mail.gold), std::pair(Currency::Coins, mail.money),
          std::pair(Currency::BoundIngots, mail.lock_gold),
          std::pair(Currency::Honour, mail.pvp_point)}) {
        if (amount != 0) cells.push_back(getCurrencyGrid(currency, amount));
    }
    for (const ItemCount& item : mail.item) cells.push_back(getBagGrid({item.id, item.count}));
    return cells;
}

}  // namespace

void UIMail::onEnter() {
    UIBase::onEnter();
    whenTapped("btn_close", [this] { close(); });
    whenTapped("btn_Get", [this] { clickGetBtn(); });
    whenTapped("btn_AllGet", [this] { clickAllGetBtn(); });
    whenTapped("btn_Del", [this] { deleteMail(); });
    whenTapped("btn_AllDel", [this] { deleteAllMail(); });
    // mRows must be there before the listeners below, since followBox() uses it unchecked.
    mRows.emplace(*widget<ListView>("Lv_mail"), *widget("btnCellBack"),
                  [this](Widget& row, RowList::Id id, int) { fillMailRow(row, id); });
    mRows->whenSelected([this](RowList::Id id) { select(id); });
    the<NotifyMgr>().reg(CacheMail::TOLD, callback<&UIMail::onMailboxTold>(this));
    the<NotifyMgr>().reg(CacheMail::ANSWERED, callback<&UIMail::followBox>(this));
    mMails.addNoticeListener(callback<&UIMail::onNewMail>(this));
    updateAndCreateData();
}

// Null for no id as well as for one that isn't in the box. The pointer leads into mBox, so look it
// up anew after the box changes.
const MailRecord* UIMail::mailOf(std::optional<RowList::Id> id) const {
    const auto found = id ? mBox.find(*id) : mBox.end();
    return found == mBox.end() ? nullptr : &found->second;
}

void UIMail::listMails() {
    mMails.noteSeen();
    std::vector<RowList::Id> ids;
    for (const auto& [id, mail] : mBox) ids.push_back(id);
    // For equal times the higher id goes first: (time 90, id 9), (100, 3) and (100, 7) are listed
    // as 7, 3, 9.
    std::ranges::sort(ids, std::greater(),
                      [this](RowList::Id id) { return std::pair(mBox.at(id).time, id); });
    mRows->show(ids);
    for (const char* sign : {"labNoMail", "imgNoMail"}) widget(sign)->setVisible(ids.empty());
}

// Opens the wanted letter if it is in the box, otherwise the first row, which is the newest. An
// empty box has nothing to select, so showLetter() is called directly.
void UIMail::updateAndCreateData(std::optional<RowList::Id> open) {
    listMails();
    if (mRows->ids().empty()) return showLetter();
    const RowList::Id chosen = mailOf(open) ? *open : mRows->ids().front();
    mRows->scrollTo(chosen);
    select(chosen);
}

void UIMail::followBox() {
    listMails();
    // Only the attachments are drawn anew, so the text he is reading doesn't jump back to its top.
    if (mRows->selected()) return showAttachments();
    updateAndCreateData();
}

void UIMail::onNewMail() {
    // Unless it opens now.
    mHasJustCome = true;
    // Must follow the flag: with no letter chosen this may select one, and select() clears the
    // flag.
    followBox();
}

void UIMail::fillMailRow(Widget& row, RowList::Id id) const {
    const MailRecord* mail = mailOf(id);
    if (mail == nullptr) return row.setVisible(false);
    setText(&row, "lab_cell_title", "发件人:" + mail->type);
    setText(&row, "lab_cell_text", mail->title);
    setText(&row, "lab_cell_time", "时间:" + mailDate(*mail, "-"));
    partOf(&row, "img_cell_content")->setVisible(mail->hasAttachments());
    setPicture(&row, "openState",
               mail->state == 0 ? "res/ui/GenericUI/mail_unopen_state.png"
                                : "res/ui/GenericUI/mail_open_state.png");
}

void UIMail::select(RowList::Id id) {
    mHasJustCome = false;
    mRows->select(id);
    if (const MailRecord* mail = mailOf(id); mail != nullptr && mail->state == 0) {
        mMails.sendOpen(id);
        mRows->refresh();
    }
    showLetter();
}

void UIMail::showLetter() const {
    const MailRecord* mail = mailOf(mRows->selected());
    widget("panelLetter")->setVisible(mail != nullptr);
    // showAttachments() isn't reached without a letter, so the button is hidden here.
    if (mail == nullptr) return widget("btn_Get")->setVisible(false);
    setText(root, "labTitle", mail->title);
    setText(root, "lab_text", "    " + mail->words);
    setText(root, "lab_time", mailDate(*mail, "."));
    auto* page = widget<ListView>("lvText");
    page->layOut();
    page->jumpToTop();
    showAttachments();
}

void UIMail::showAttachments() const {
    constexpr float Gap = 25;
    const MailRecord* mail = mailOf(mRows->selected());
    if (mail == nullptr) return;
    const auto cells = attachmentCells(*mail);
    auto* strip = widget<ScrollView>("scr_itemBack");
    // Starting at minus one gap leaves gaps only between cells: three cells of 80 make 3 * 105 -
    // 25 = 290.
    float width = -Gap;
    for (const auto& cell : cells) width += cell->contentSize().width + Gap;
    strip->setInnerSize({width, strip->contentSize().height});
    fillRow(strip->inner(), cells, Gap);
    strip->jumpToTop();
    strip->setVisible(!cells.empty() && mail->isWaiting());

    // A letter that never held anything has nothing to take.
    auto* take = widget<Button>("btn_Get");
    take->setVisible(!cells.empty() || mail->isCollected);
    take->setTitle(mail->isCollected ? "已 收 取" : "收  取");
    setBtnState(take, !mail->isCollected);
}

void UIMail::clickGetBtn() {
    if (!mMails.isGetMail() || !mRows->selected()) return;
    mMails.sendRead(*mRows->selected());
}

void UIMail::clickAllGetBtn() {
    if (mMails.isGetMail()) mMails.sendReadAll();
}

void UIMail::deleteMail() {
    const MailRecord* mail = mailOf(mRows->selected());
    if (mail == nullptr) return showRedNotice("没有邮件可以删除");
    if (mail->read_state != 0 && mail->hasAttachments()) return showRedNotice("请先收取附件");
    if (mMails.deletable().empty()) return;
    mMails.sendDelete(*mRows->selected());
}

void UIMail::deleteAllMail() {
    // The first tap after new mail only warns and clears the flag; a second one goes on to delete.
    if (std::exchange(mHasJustCome, false)) return showNotice("有刚到的信，看过再删");
    if (!mMails.deletable().empty()) mMails.sendDeleteAll();
}

}  // namespace game
