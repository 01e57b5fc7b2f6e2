#pragma once

#include <optional>

#include "src/state/social/CacheMail.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The mailbox: letters from the newest down, and beside them the one that is selected with what
/// hangs on it. The list is made at the opening and after a deletion; a letter that comes meanwhile
/// waits for that.
class UIMail : public UIBase {
protected:
    void onEnter() override;

private:
    /// None when it has left the box.
    MailRecord* mailOf(std::optional<RowList::Id> id) const;
    /// That letter is open then, or else the newest.
    void updateAndCreateData(std::optional<RowList::Id> open = {});
    void onMailboxTold(const NotifyEvent&) { updateAndCreateData(mRows->selected()); }
    void fillMailRow(engine::Widget& row, RowList::Id id) const;
    void select(RowList::Id id);
    void showLetter() const;
    void showAttachments() const;

    void clickGetBtn();
    void clickAllGetBtn();
    void onCollected(const engine::Value& answer);
    void deleteMail();
    void deleteAllMail();
    void onDeleted(const engine::Value& answer);

    CacheMail& mMails = engine::the<CacheMail>();
    CacheMail::Mails& mBox = mMails.getInstance();
    std::optional<RowList> mRows;
};

}  // namespace game
