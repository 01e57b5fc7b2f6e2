#pragma once

#include "engine/scene/Scheduler.h"
#include "engine/widget/EditBox.h"

namespace game {

/// The help desk's panel on which a problem is reported: its kind is chosen first, then it is
/// described and sent. After a report a countdown stands in the place of the button.
class ReportForm : public engine::Owner {
public:
    explicit ReportForm(engine::Widget& panel);
    ReportForm(const ReportForm&) = delete;

    /// From 1; 0 for none. What was written so far stays.
    void chooseType(int type);
    /// For the next form.
    void keepWritten() const;

private:
    engine::Widget& part(const char* name) const;
    void onEdit(engine::EditEvent event);
    void reqSubmitProblem();
    void reqSubmitProblemCallback(const std::string& sent, bool isTaken);
    void updateCDTime();

    engine::Widget& mPanel;
    /// Holds the description while it is being written or too long; else `mDescription` does.
    engine::EditBox& editBox;
    engine::Text& mDescription;
    engine::Widget& mSubmit;
    int curProblemType = 0;
    engine::Timer mWatch;
};

}  // namespace game
