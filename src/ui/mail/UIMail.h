#pragma once

#include <optional>

#include "src/state/social/CacheMail.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The mailbox: letters from the newest down, and beside them the one that is selected with what
/// hangs on it.
class UIMail : public UIBase {
protected:
    void onEnter() override;

private:
    /// None when it has left the box.
    const MailRecord* mailOf(std::optional<RowList::Id> id) const;
    void listMails();
    /// That letter is open then, or else the newest.
    void updateAndCreateData(std::optional<RowList::Id> open = {});
    void onMailboxTold() { updateAndCreateData(mRows->selected()); }
    /// The letter that is being read stays open as long as it is in the box.
    void followBox();
    void onNewMail();
    void fillMailRow(engine::Widget& row, RowList::Id id) const;
    void select(RowList::Id id);
    void showLetter() const;
    void showAttachments() const;

    void clickGetBtn();
    void clickAllGetBtn();
    void deleteMail();
    void deleteAllMail();

    CacheMail& mMails = engine::the<CacheMail>();
    const CacheMail::Mails& mBox = mMails.getInstance();
    std::optional<RowList> mRows;
    /// A letter that the player may not have seen yet.
    bool mHasJustCome = false;
};

}  // namespace game
